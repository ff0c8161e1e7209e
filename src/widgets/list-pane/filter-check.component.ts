import { Component, input, output } from '@angular/core';

/** A filter criterion that is on or off. It looks like an option of `filter-choice`. */
@Component({
  selector: 'filter-check',
  template: `
    <label [class.type-selected]="checked()">
      <input class="visually-hidden" type="checkbox" [checked]="checked()" (change)="checkedChange.emit(!checked())" />
      <span>{{ label() }}</span>
      @if (checked()) {
        <i class="icon" aria-hidden="true">done</i>
      }
    </label>
  `,
  styleUrl: './filter-choice.css',
})
export class FilterCheckComponent {
  /** A translated text. */
  readonly label = input.required<string>();
  readonly checked = input(false);
  readonly checkedChange = output<boolean>();
}
