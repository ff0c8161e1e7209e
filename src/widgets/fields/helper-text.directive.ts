import { booleanAttribute, Component, computed, input, type Signal, signal } from '@angular/core';

/** What the helper text reads from its field. */
export interface HelpedField {
  readonly focused: Signal<boolean>;
  readonly showsError: Signal<boolean>;
  /** The message of the field's error; empty if the error has none. */
  readonly ownMessage: Signal<string>;
}

let nextId = 0;

/**
 * The helper text of a screen: `<p inputHelperText #hint="inputHelperText">…</p>`, passed to the field as
 * `[helperText]="hint"`. It shows while the field has the focus; with `persistent` always; with `validation` while the
 * field is invalid, where the error's own message replaces it.
 */
@Component({
  selector: '[inputHelperText]',
  exportAs: 'inputHelperText',
  template: `@if (validation() && !shown()) {
      <!-- Empty, so that it takes no room. -->
    } @else if (validation() && field()?.ownMessage(); as message) {
      {{ message }}
    } @else {
      <ng-content />
    }`,
  host: {
    class: 'mdc-text-field-helper-text',
    '[class.mdc-text-field-helper-text--persistent]': 'persistent()',
    '[class.mdc-text-field-helper-text--validation-msg]': 'validation()',
    '[id]': 'id',
    '[attr.role]': 'validation() && shown() ? "alert" : null',
    '[attr.aria-hidden]': '!shown()',
  },
})
export class TextFieldHelperTextDirective {
  readonly persistent = input(false, { transform: booleanAttribute });
  readonly validation = input(false, { transform: booleanAttribute });
  readonly id = `helper-text-${nextId++}`;
  /** Set by the field. */
  readonly field = signal<HelpedField | undefined>(undefined);
  protected readonly shown = computed(() => {
    const field = this.field();
    if (this.validation()) return !!field?.showsError();
    return this.persistent() || !!field?.focused();
  });
}
