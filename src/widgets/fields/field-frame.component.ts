import { Component, input } from '@angular/core';
import type { TextFieldBase } from './text-field-base';

/** What the frame needs to know of its field, whatever kind of value that holds. */
export type FramedField = Pick<
  TextFieldBase<never>,
  'focus' | 'focused' | 'id' | 'label' | 'message' | 'required' | 'showsError'
>;

/**
 * The box that all text fields stand in, with the label, the line below and the sentence under it.
 * What is marked `aside` stands beside the text.
 */
@Component({
  selector: 'field-frame',
  template: `
    <div class="field-box" (mousedown)="toNative($event)">
      <div class="field-text">
        @if (field().label(); as label) {
          <label
            class="mdc-floating-label"
            [class.mdc-floating-label--float-above]="field().focused() || filled()"
            [for]="nativeId()"
            [title]="hint()"
            >{{ label }}{{ field().required() ? ' *' : '' }}</label
          >
        }
        <ng-content />
      </div>
      <ng-content select="[aside]" />
      <span class="mdc-line-ripple" [class.mdc-line-ripple--active]="field().focused()"></span>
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
  /** Something stands where the label would, so it moves above. */
  readonly filled = input(false);
  /** The label's tooltip. */
  readonly hint = input('');

  /** The whole box belongs to the field, its padding and its unit included. */
  protected toNative(event: MouseEvent): void {
    if ((event.target as Element).closest('input, textarea, button, [role=button]')) return;
    event.preventDefault();
    this.field().focus();
  }
}
