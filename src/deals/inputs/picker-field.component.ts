import { Component, ElementRef, inject, input, output } from '@angular/core';
import { InputFieldComponent } from '#widgets/fields/input-field.component';

/** A field that tells what has been chosen elsewhere; a tap or a key asks its host for the picker. */
@Component({
  selector: 'picker-field',
  imports: [InputFieldComponent],
  template: `
    <input-field readonly [label]="label()" [required]="required()" [helperText]="helperText()" [value]="text()">
      <i class="icon" aria-hidden="true">arrow_drop_down</i>
    </input-field>
  `,
  styles: `
    :host {
      display: block;
    }
    /* It can be changed, though not by typing. */
    input-field:not(.mdc-text-field--invalid) {
      --field-line: color-mix(in srgb, var(--ink-quiet) 55%, var(--field));
      --field-ground: var(--field);
    }
    input-field ::ng-deep :is(.field-box, input) {
      cursor: pointer;
    }
    .icon {
      margin-inline: -6px 10px;
      color: var(--field-ink);
    }
  `,
  host: {
    '(click)': 'ask($event)',
    '(keydown.enter)': 'ask($event)',
    '(keydown.space)': 'ask($event)',
    '(keydown.arrowdown)': 'ask($event)',
  },
})
export class PickerFieldComponent {
  /** All three already in the user's language. */
  readonly label = input.required<string>();
  readonly text = input.required<string>();
  readonly helperText = input('');
  readonly required = input(false);
  /** With the element that a popover stands at. */
  readonly asked = output<Element>();

  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected ask(event: Event): void {
    event.preventDefault();
    this.asked.emit(this.#host.querySelector('.field-box')!);
  }
}
