import { Component, ElementRef, inject, input, output } from '@angular/core';
import { InputFieldComponent } from '#widgets/fields/input-field.component';

/** A field that shows a choice. A click or a key asks the parent component to open the picker. */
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
    /* Don't look read-only: the value can be changed, but not by typing. */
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
  /** These three are translated texts. */
  readonly label = input.required<string>();
  readonly text = input.required<string>();
  readonly helperText = input('');
  readonly required = input(false);
  /** Emits the element that anchors the popover. */
  readonly asked = output<Element>();

  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected ask(event: Event): void {
    event.preventDefault();
    this.asked.emit(this.#host.querySelector('.field-box')!);
  }
}
