/*
 * Lets the user tick options in a dialog and hands the result to whoever opened it. The ticks live
 * in `ticked`, a copy that starts from `chosen`, so the caller's selection stays untouched until
 * the form is saved and `screen.close` returns the new one.
 */
import { Component, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import { InputCheckboxComponent } from '#widgets/fields/input-checkbox.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';

export interface CheckOption {
  /** Already in the user's language. */
  name: string;
  /**
   * Identifies the option in the selection and in the template's loop, so it must be unique within
   * a list.
   */
  reference: string;
}

/** A dialog to tick several options. Closes with the references of the ticked ones, in the order of the list. */
@Component({
  selector: 'checks-dialog',
  imports: [FormFrameComponent, InputCheckboxComponent, TranslatePipe],
  template: `
    <form-frame saveLabel="ok" [title]="heading() | translate" (save)="screen.close(ticked())">
      @for (option of options(); track option.reference) {
        <input-checkbox
          [label]="option.name"
          [checked]="ticked().includes(option.reference)"
          (checkedChange)="tick(option.reference, $event)"
        />
      }
    </form-frame>
  `,
})
export class ChecksComponent {
  /** A translation key. */
  readonly heading = input.required<string>();
  readonly options = input.required<readonly CheckOption[]>();
  readonly chosen = input<readonly string[]>([]);
  readonly screen = inject<Screen<readonly string[]>>(Screen);

  /**
   * Starts again from `chosen` whenever that or the options change, which discards ticks made
   * before. Chosen references without an option are dropped.
   */
  protected readonly ticked = linkedSignal(() => this.#those((one) => this.chosen().includes(one)));

  protected tick(reference: string, wanted: boolean): void {
    // Filters the whole list again instead of appending, which keeps its order and prevents
    // duplicates. With options a, b, c and only c ticked, ticking a gives a, c.
    this.ticked.update((ticked) => this.#those((one) => (one === reference ? wanted : ticked.includes(one))));
  }

  #those(wanted: (reference: string) => boolean): string[] {
    return this.options()
      .map(({ reference }) => reference)
      .filter(wanted);
  }
}
