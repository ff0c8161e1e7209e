import { Component, input, model } from '@angular/core';
import type { FormCheckboxControl } from '@angular/forms/signals';

/** A setting that is on or off. */
@Component({
  selector: 'switch-field',
  template: `
    <label>
      <span>
        {{ label() }}
        @if (description()) {
          <small>{{ description() }}</small>
        }
      </span>
      <input #native type="checkbox" role="switch" [name]="name()" [checked]="checked()" [disabled]="disabled()" (change)="checked.set(native.checked)" />
    </label>
  `,
  styles: `
    :host {
      display: block;
    }
    label {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: 16px;
      min-block-size: var(--button);
      cursor: pointer;
    }
    small {
      display: block;
      color: var(--ink-second);
      font-size: 12px;
      line-height: 16px;
    }
    input {
      appearance: none;
      flex: none;
      inline-size: 40px;
      block-size: 22px;
      margin: 0;
      border: 2px solid transparent;
      border-radius: 11px;
      background: #8298a7;
      transition: background 120ms;
      cursor: pointer;
    }
    input::before {
      content: '';
      display: block;
      inline-size: 18px;
      block-size: 18px;
      border-radius: 50%;
      background: #fff;
      transition: transform 120ms;
    }
    input:checked {
      background: var(--brand);
    }
    input:checked::before {
      transform: translateX(18px);
    }
  `,
})
export class SwitchFieldComponent implements FormCheckboxControl {
  readonly checked = model(false);
  /** Already in the user's language. */
  readonly label = input.required<string>();
  readonly description = input('');
  readonly name = input('');
  readonly disabled = input(false);
}
