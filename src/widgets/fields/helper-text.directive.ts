import { booleanAttribute, Component, computed, input, type Signal, signal } from '@angular/core';

/** What a line of help follows of its field. */
export interface HelpedField {
  readonly focused: Signal<boolean>;
  readonly showsError: Signal<boolean>;
  /** What the field itself has to say of its error, if it knows more than the line. */
  readonly ownMessage: Signal<string>;
}

let nextId = 0;

/**
 * A screen's own line under a field: `<p inputHelperText #hint="inputHelperText">…</p>`, handed to
 * the field as `[helperText]="hint"`. It shows while the field is focused, or always (`persistent`),
 * or while the field is wrong (`validation`); then the field may put a more exact sentence in its place.
 */
@Component({
  selector: '[inputHelperText]',
  exportAs: 'inputHelperText',
  template: `@if (validation() && field()?.ownMessage(); as message) {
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
