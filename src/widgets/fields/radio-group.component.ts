/*
 * Draws native radio buttons for a signal form and keeps the value of the chosen one. A change
 * writes `value`, which decides in turn which radio is checked. Leaving a radio emits `touch`, and
 * errors stay hidden until the form sets `touched`.
 */
import { booleanAttribute, Component, computed, input, model, output } from '@angular/core';
import type { FormValueControl, ValidationError } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';

export interface RadioOption<T = string> {
  /**
   * Compared with `===` and used to track the rows, so it should differ between options; an object
   * must be the same instance as in `value`.
   */
  value: T;
  /** A translation key or a text. */
  name: string;
}

/**
 * Shared by all groups: the first gets `radios-0`, the next `radios-1`. Radios of two groups with
 * one `name` would uncheck each other.
 */
let nextId = 0;

/** Chooses one of a few visible options. With `segments` it is a bar that switches a view. */
@Component({
  selector: 'radio-group',
  imports: [TranslatePipe],
  template: `
    <span class="label" [class.visually-hidden]="segments()" [id]="id">{{ label() }}{{ required() ? ' *' : '' }}</span>
    <div class="options">
      @for (option of options(); track option.value) {
        <label>
          <input
            type="radio"
            [name]="id"
            [checked]="option.value === value()"
            [disabled]="disabled()"
            (change)="value.set(option.value)"
            (blur)="touch.emit()"
          />
          {{ option.name | translate }}
        </label>
      }
    </div>
    @if (showsError()) {
      <p
        class="mdc-text-field-helper-text mdc-text-field-helper-text--validation-msg"
        role="alert"
        [id]="id + '-error'"
      >
        {{ errors()[0]!.message ?? 'field_required' | translate }}
      </p>
    }
  `,
  styleUrl: './radio-group.component.css',
  host: {
    role: 'radiogroup',
    '[attr.aria-labelledby]': 'id',
    '[attr.aria-required]': 'required() || null',
    '[attr.aria-invalid]': 'showsError() || null',
    '[attr.aria-describedby]': 'showsError() ? id + "-error" : null',
    '[class.segments]': 'segments()',
  },
})
export class RadioGroupComponent<T = string> implements FormValueControl<T | null> {
  /**
   * With null no radio is checked, unless an option has null as its value.
   */
  readonly value = model<T | null>(null);
  readonly options = input.required<readonly RadioOption<T>[]>();
  /** Already in the user's language. */
  readonly label = input.required<string>();
  readonly segments = input(false, { transform: booleanAttribute });
  readonly disabled = input(false, { transform: booleanAttribute });
  /**
   * Adds only the asterisk and `aria-required`; the check itself must come from the form through
   * `errors`.
   */
  readonly required = input(false, { transform: booleanAttribute });
  /**
   * Only the first error is shown, with `field_required` where it has no message.
   */
  readonly errors = input<readonly ValidationError.WithOptionalFieldTree[]>([]);
  readonly touched = input(false);
  readonly touch = output<void>();

  protected readonly id = `radios-${nextId++}`;
  /**
   * The template reads `errors()[0]` without a check of its own and relies on the length test
   * here.
   */
  protected readonly showsError = computed(() => this.touched() && !this.disabled() && this.errors().length > 0);
}
