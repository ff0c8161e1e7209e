/*
 * Draws a real `LongListComponent` over up to 500 fake people, read in pages of 50. The tests wait
 * for the drawn rows, because pages arrive in later tasks.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { delay, of } from 'rxjs';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { ListRowDirective } from './list-templates';
import type { ListPlace } from './rows/list-view';
import { LongListComponent } from './long-list.component';
import { pagedList } from './paged-list';

/**
 * Keys are one above the index, so the key 130 and the index 129 in `place` mean the same row, on
 * the third page.
 */
const people = Array.from({ length: 500 }, (_, index) => ({ db_id: index + 1, name: `Person ${index + 1}` }));

@Component({
  imports: [ListRowDirective, LongListComponent],
  template: `<long-list label="People" [rows]="people" [(place)]="place"
    ><b *listRow="let person of people">{{ person.name }}</b></long-list
  >`,
})
class PeoplePage {
  /** How many people the user may see. */
  allowed = people.length;
  readonly place = signal<ListPlace | undefined>({ key: 130, index: 129, top: -12 });
  readonly people = pagedList({
    // The cursor is the start index as text: '50' reads persons 51 to 100. Only a page without
    // rows ends the list.
    load: (cursor) => {
      const from = Number(cursor);
      const rows = people.slice(0, this.allowed).slice(from, from + 50);
      return of({ rows, cursor: rows.length ? String(from + 50) : '' }).pipe(delay(0));
    },
  });
}

function open(allowed = people.length) {
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  const fixture = TestBed.createComponent(PeoplePage);
  // Must be set before the first read, since `load` looks at it each time.
  fixture.componentInstance.allowed = allowed;
  const rows = (): string[] =>
    [...fixture.nativeElement.querySelectorAll('.row')].map((row: HTMLElement) => row.textContent.trim());
  return { page: fixture.componentInstance, rows };
}

it('loads pages up to the given place and starts there', async () => {
  const { rows } = open();
  await vi.waitFor(() => expect(rows()).toContain('Person 130'));
  // `toContain` compares whole texts, so "Person 130" doesn't count as "Person 1".
  expect(rows()).not.toContain('Person 1');
});

it('reads an empty list again when the user may see more', async () => {
  const { page, rows } = open(0);
  // A rules change during the first read wouldn't restart the list.
  await vi.waitFor(() => expect(page.people.ended()).toBe(true));
  page.allowed = 3;
  TestBed.inject(PermissionStoreService).rulesChanged.next();
  await vi.waitFor(() => expect(rows()).toHaveLength(3));
});
