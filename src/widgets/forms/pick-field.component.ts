/*
 * Shows a value in a read-only input and turns clicks and opening keys into one request to the
 * owner. The picker and its result are the owner's business: `pick` hands over the element to
 * anchor it to, and the owner then sets `value`. Providing itself as `TextFieldBase` lets others
 * inject the field by its base class.
 */
import { Component, ElementRef, forwardRef, inject, input, model, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { FieldFrameComponent } from '#widgets/fields/field-frame.component';
import { TextFieldBase } from '#widgets/fields/text-field-base';

/** A field that shows a choice. A click emits `pick` with the field's box, at which the screen opens its picker. */
@Component({
  selector: 'pick-field',
  imports: [FieldFrameComponent, TranslatePipe],
  template: `
    <field-frame [field]="this" [nativeId]="id()" [filled]="!!value() || !!placeholder()">
      <input
        #native
        class="mdc-text-field__input"
        aria-haspopup="dialog"
        readonly
        [id]="id()"
        [attr.name]="nativeName()"
        [value]="value()"
        [placeholder]="placeholder()"
        [disabled]="isDisabled()"
        [attr.aria-describedby]="describedBy()"
        [attr.aria-required]="required()"
        [attr.aria-invalid]="showsError()"
        (focus)="onFocus()"
        (blur)="focused.set(false)"
        (click)="open($event)"
        (keydown.enter)="open($event)"
        (keydown.space)="open($event)"
        (keydown.arrowdown)="open($event)"
      />
      <ng-container ngProjectAs="[aside]"><ng-content /></ng-container>
      @if (clearable() && !isDisabled()) {
        <button
          aside
          type="button"
          class="icon-button"
          [attr.aria-label]="('clear' | translate) + ' ' + label()"
          (click)="cleared.emit()"
        >
          <i class="icon" aria-hidden="true">close</i>
        </button>
      }
      @if (busy()) {
        <span aside class="spinner dots" role="status" [attr.aria-label]="'loading' | translate"></span>
      } @else if (!isDisabled()) {
        <i aside class="icon" aria-hidden="true" (click)="open($event)">arrow_drop_down</i>
      }
    </field-frame>
  `,
  styles: `
    input:enabled,
    .icon {
      cursor: pointer;
    }
    .icon,
    .spinner {
      margin-inline: -6px 10px;
      color: var(--field-ink);
    }
    :host(.danger) input {
      color: var(--danger);
    }
  `,
  providers: [{ provide: TextFieldBase, useExisting: forwardRef(() => PickFieldComponent) }],
})
export class PickFieldComponent extends TextFieldBase<string> {
  /**
   * Shown exactly as given, without translation. When it and the placeholder are both empty, the
   * frame is told that the field isn't filled.
   */
  override readonly value = model('');
  /** The options are still loading. */
  readonly busy = input(false);
  /** Shows the button that clears the choice. */
  readonly clearable = input(false);
  readonly pick = output<Element>();
  /**
   * Only announces the click on the clear button; `value` stays until the owner changes it.
   */
  readonly cleared = output();
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected open(event: Event): void {
    // Runs even while the options load, so that Enter doesn't submit the surrounding form and the
    // space bar doesn't scroll the page.
    event.preventDefault();
    // The box is looked up at each opening, because the frame isn't rendered yet when this class's
    // fields are initialized.
    if (!this.busy() && !this.isDisabled()) this.pick.emit(this.#host.querySelector('.field-box')!);
  }
}
