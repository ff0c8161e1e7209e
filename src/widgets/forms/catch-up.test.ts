/*
 * Checks that a block which merges late data into its record keeps an edit made by its owner. The
 * two share the record through a two-way binding, but the block receives the owner's changes only
 * with change detection.
 */
import { Component, model, signal, viewChild } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { catchUp } from './catch-up';

@Component({ selector: 'form-block', template: '' })
class FormBlock {
  readonly record = model.required<{ note: string; place: string }>();
  readonly #catchUp = catchUp();

  arrived(place: string): void {
    this.#catchUp();
    this.record.update((record) => ({ ...record, place }));
  }
}

@Component({ imports: [FormBlock], template: '<form-block [(record)]="record" />' })
class Owner {
  readonly record = signal({ note: '', place: '' });
  readonly block = viewChild.required(FormBlock);
}

it('keeps edits that another block made since the last change detection', async () => {
  const owner = TestBed.createComponent(Owner);
  await owner.whenStable();
  const { record, block } = owner.componentInstance;
  // The block's model still has the empty note here. Without the `#catchUp` call in `arrived`, its
  // spread would write that note back over this one.
  record.update((before) => ({ ...before, note: 'Bring the keys' }));
  block().arrived('Rua Girassol, 40');
  expect(record()).toEqual({ note: 'Bring the keys', place: 'Rua Girassol, 40' });
});
