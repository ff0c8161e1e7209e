import { booleanAttribute, Component, ElementRef, forwardRef, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { FieldFrameComponent } from '#widgets/fields/field-frame.component';
import { TextFieldBase } from '#widgets/fields/text-field-base';

/** A field that names a record which is chosen elsewhere, such as an account. Its host opens the picker. */
@Component({
  selector: 'picked-field',
  imports: [FieldFrameComponent, TranslatePipe],
  template: `
    <field-frame [field]="this" [nativeId]="id()" [filled]="true">
      <input
        #native
        class="mdc-text-field__input"
        readonly
        aria-haspopup="dialog"
        [id]="id()"
        [disabled]="isDisabled()"
        [placeholder]="'none' | translate"
        [value]="text()"
        [attr.aria-describedby]="describedBy()"
        [attr.aria-invalid]="showsError()"
        (click)="open($event)"
        (keydown.enter)="open($event)"
        (keydown.space)="open($event)"
      />
      @if (loading()) {
        <span aside class="spinner" role="status" [attr.aria-label]="'loading' | translate"></span>
      } @else if (removable() && text() && !isDisabled()) {
        <button aside type="button" class="icon-button" [attr.aria-label]="('remove' | translate) + ': ' + label()" (click)="remove.emit()">
          <i class="icon" aria-hidden="true">remove_circle_outline</i>
        </button>
      } @else if (!isDisabled()) {
        <i aside class="icon arrow" aria-hidden="true" (click)="open($event)">arrow_drop_down</i>
      }
    </field-frame>
  `,
  styles: `
    input:enabled,
    .arrow {
      cursor: pointer;
    }
    .arrow,
    .spinner {
      margin-inline-end: 10px;
      color: var(--field-ink);
    }
    :host(:focus-within) {
      --field-line: var(--brand);
      --field-ground: var(--chip);
    }
  `,
  providers: [{ provide: TextFieldBase, useExisting: forwardRef(() => PickedFieldComponent) }],
})
export class PickedFieldComponent<T> extends TextFieldBase<T> {
  /** What the chosen record is called; empty while there is none. */
  readonly text = input.required<string>();
  /** What there is to choose from is still being read. */
  readonly loading = input(false);
  readonly removable = input(false, { transform: booleanAttribute });
  /** With the place where a popover is to stand. */
  readonly pick = output<Element>();
  readonly remove = output<void>();
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected open(event: Event): void {
    event.preventDefault();
    if (!this.loading()) this.pick.emit(this.#host.querySelector('.field-box')!);
  }
}
