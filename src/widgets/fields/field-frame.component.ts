import { Component, input } from '@angular/core';
import { LineRippleDirective } from './line-ripple.directive';
import type { TextFieldBase } from './text-field-base';

/** What the frame reads from its field. */
export type FramedField = Pick<
  TextFieldBase<never>,
  'focus' | 'focused' | 'id' | 'label' | 'message' | 'required' | 'showsError'
>;

/**
 * The box of all text fields: the label, the line below and the helper text. Content marked `aside` stands beside the
 * text.
 */
@Component({
  selector: 'field-frame',
  imports: [LineRippleDirective],
  template: `
    <div class="field-box" (mousedown)="toNative($event)">
      <div class="field-text">
        @if (field().label(); as label) {
          <label
            floatingLabel
            class="mdc-floating-label"
            [class.mdc-floating-label--shake]="field().showsError()"
            [class.mdc-floating-label--float-above]="field().focused() || filled()"
            [for]="nativeId()"
            [title]="hint()"
            >{{ label }}{{ field().required() ? ' *' : '' }}</label
          >
        }
        <ng-content />
      </div>
      <ng-content select="[aside]" />
      <mdc-line-ripple [active]="field().focused()" />
    </div>
    @if (field().message(); as message) {
      <p
        class="mdc-text-field-helper-text mdc-text-field-helper-text--persistent"
        [class.mdc-text-field-helper-text--validation-msg]="field().showsError()"
        [id]="field().id() + '-help'"
        [attr.role]="field().showsError() ? 'alert' : null"
      >
        {{ message }}
      </p>
    }
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class FieldFrameComponent {
  readonly field = input.required<FramedField>();
  readonly nativeId = input.required<string>();
  /** The field has a text, so the label moves up. */
  readonly filled = input(false);
  /** The label's tooltip. */
  readonly hint = input('');

  /** A click anywhere in the box focuses the field. */
  protected toNative(event: MouseEvent): void {
    if ((event.target as Element).closest('input, textarea, button, [role=button]')) return;
    event.preventDefault();
    this.field().focus();
  }
}
