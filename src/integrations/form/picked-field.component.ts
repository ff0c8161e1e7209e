import { booleanAttribute, Component, input, output } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { PickFieldComponent } from '#widgets/forms/pick-field.component';

/** A form field whose value, such as an account, is chosen in another dialog. It shows the name of the value. */
@Component({
  selector: 'picked-field',
  imports: [PickFieldComponent, TranslatePipe],
  template: `
    @let state = holds()();
    <pick-field
      [name]="name()"
      [label]="label()"
      [helperText]="helperText()"
      [placeholder]="'none' | translate"
      [value]="text()"
      [busy]="loading()"
      [required]="state.required()"
      [disabled]="state.disabled()"
      [touched]="state.touched()"
      (pick)="pick.emit($event)"
    >
      @if (removable() && text() && !state.disabled()) {
        <button
          type="button"
          class="icon-button"
          [attr.aria-label]="('remove' | translate) + ': ' + label()"
          (click)="remove.emit()"
        >
          <i class="icon" aria-hidden="true">remove_circle_outline</i>
        </button>
      }
    </pick-field>
  `,
})
export class PickedFieldComponent<T> {
  readonly holds = input.required<FieldTree<T>>();
  readonly name = input('');
  /** Already in the user's language. */
  readonly label = input.required<string>();
  readonly helperText = input('');
  /** Empty while nothing is chosen. */
  readonly text = input.required<string>();
  /** The choices are still loading. */
  readonly loading = input(false);
  readonly removable = input(false, { transform: booleanAttribute });
  /** Emits the element at which a popover should open. */
  readonly pick = output<Element>();
  readonly remove = output<void>();
}
