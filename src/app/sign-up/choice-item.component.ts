/*
 * Draws a button that looks like a form field, with the label above the current value, and leaves
 * the choosing to the parent. A click goes out through `choose`; no selection is kept here, so the
 * shown text changes only when the parent binds another `value`.
 */
import { Component, input, output } from '@angular/core';

/** A field whose value is chosen from a list beside it. */
@Component({
  selector: 'choice-item',
  template: `
    <button
      type="button"
      aria-haspopup="dialog"
      [class.invalid]="message()"
      [attr.aria-invalid]="!!message()"
      [attr.aria-describedby]="message() ? id : null"
      (click)="choose.emit($event)"
    >
      <span class="label">{{ label() }}</span>
      <span class="value">{{ value() }}</span>
      <i class="icon" aria-hidden="true">arrow_drop_down</i>
    </button>
    @if (message()) {
      <p role="alert" [id]="id">{{ message() }}</p>
    }
  `,
  styles: `
    :host {
      display: block;
      min-inline-size: 0;
    }
    button {
      position: relative;
      display: flex;
      flex-direction: column;
      justify-content: center;
      inline-size: 100%;
      min-block-size: var(--field-height);
      padding: 4px 36px 4px 12px;
      border-block-end: 1px solid color-mix(in srgb, var(--ink-quiet) 55%, var(--field));
      border-radius: var(--corner) var(--corner) 0 0;
      background: var(--field);
      text-align: start;
    }
    .label {
      color: var(--ink-quiet);
      font-size: 12px;
      line-height: 16px;
    }
    .icon {
      position: absolute;
      inset-inline-end: 12px;
      color: var(--ink-quiet);
    }
    .invalid {
      border-color: var(--danger);
      background: var(--danger-ground);
    }
    .invalid .label,
    p {
      color: var(--danger);
    }
    p {
      margin: 4px 12px 0;
      font-size: 12px;
      line-height: 16px;
    }
  `,
})
export class ChoiceItemComponent {
  /** Texts in the user's language. */
  readonly label = input.required<string>();
  readonly value = input.required<string>();
  /**
   * An empty text means no error: the alert paragraph is then absent, and `aria-describedby` is
   * removed with it, so that the button doesn't refer to a missing element.
   */
  readonly message = input('');
  readonly choose = output<Event>();
  /**
   * Several of these fields can stand on one page, so each instance needs its own id; with a
   * shared one, `aria-describedby` could name another field's error.
   */
  protected readonly id = `choice-item-${crypto.randomUUID()}`;
}
