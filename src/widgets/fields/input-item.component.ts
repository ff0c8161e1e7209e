import { Component, computed, effect, inject, input, model, output } from '@angular/core';
import type { FormValueControl, ValidationError } from '@angular/forms/signals';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { TextFieldHelperTextDirective } from './helper-text.directive';
import { type FieldValue, InputFieldComponent } from './input-field.component';
import { InputIconComponent } from './input-icon.component';
import { InputTextareaComponent } from './input-textarea.component';
import { toPatterns } from './patterns';

const TAXPAYER_NUMBERS = ['cpf', 'cnpj'];

/** The message for each kind of error. */
const KEYS: Record<string, string> = {
  required: 'field_required',
  pattern: 'field_invalid',
  cpf_invalid: 'cpf_invalid',
  cnpj_invalid: 'cnpj_invalid',
};

/**
 * A labelled text with a counter, on one line or several, as used in wizards. The field types "cpf" and "cnpj" are
 * validated. Any other `fieldType` may be the prefix of translation keys for its own error messages.
 */
@Component({
  selector: 'input-item',
  imports: [
    InputFieldComponent,
    InputIconComponent,
    InputTextareaComponent,
    TextFieldHelperTextDirective,
    TranslatePipe,
  ],
  template: `
    @if (inputType() === 'textArea') {
      <input-textarea
        [name]="name()"
        [label]="labelName() | translate"
        [placeholder]="placeholder()"
        [rows]="rows()"
        [required]="required()"
        [disabled]="disabled()"
        [helperText]="line"
        [errors]="shownErrors()"
        [touched]="isChecked()"
        [value]="value()"
        (valueChange)="update($event)"
        (input)="eventInput($event)"
        (focus)="gotFocus.emit()"
        (blur)="onBlur()"
      >
        @if (showsErrors()) {
          <input-icon trailing>warning</input-icon>
        }
      </input-textarea>
    } @else {
      <input-field
        [type]="inputType()"
        [name]="name()"
        [label]="labelName() | translate"
        [placeholder]="placeholder()"
        [validation]="rule()"
        [required]="required()"
        [disabled]="disabled()"
        [helperText]="line"
        [errors]="shownErrors()"
        [touched]="isChecked()"
        [value]="value()"
        (valueChange)="update($event)"
        (input)="eventInput($event)"
        (focus)="gotFocus.emit()"
        (blur)="onBlur()"
      >
        @if (showsErrors()) {
          <input-icon trailing>warning</input-icon>
        }
      </input-field>
    }
    <p #line="inputHelperText" inputHelperText validation class="error-field"></p>
    @if (value() && maxLength(); as limit) {
      <p class="text-area-length" [class.color-danger]="value().length > limit || shownErrors().length > 0">
        {{ value().length }}/{{ limit }}
      </p>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    .text-area-length {
      margin: 4px 12px 0;
      color: var(--ink-second);
      font-size: 12px;
      line-height: 16px;
      text-align: end;
    }
    .color-danger {
      color: var(--danger);
    }
  `,
})
export class InputItemComponent implements FormValueControl<string> {
  readonly value = model('');
  /** For screens that keep the text themselves and listen to `fieldValueUpdated`. */
  readonly fieldValue = input<string>();
  readonly fieldType = input('');
  readonly inputType = input('text');
  readonly name = input('inputItem');
  readonly pattern = input([], { transform: toPatterns });
  readonly placeholder = input('');
  readonly rows = input(1);
  /** A translation key. */
  readonly labelName = input('');
  /** The limit of the counter. Longer texts are kept and marked as invalid. */
  readonly maxLength = input<number>();
  readonly required = input(false);
  readonly disabled = input(false);
  readonly errors = input<readonly ValidationError.WithOptionalFieldTree[]>([]);
  readonly touched = input(false);
  /** Shows errors before the user has touched the field. */
  readonly showFieldWIthError = input(false);
  readonly typed = output<Event>({ alias: 'input' });
  /** Not emitted when the user empties the field. */
  readonly fieldValueUpdated = output<string>();
  readonly touch = output<void>();
  readonly blurred = output<void>({ alias: 'blur' });
  readonly gotFocus = output<void>({ alias: 'focus' });

  readonly #translate = inject(TranslateService);
  protected readonly rule = computed(() => (TAXPAYER_NUMBERS.includes(this.fieldType()) ? this.fieldType() : ''));
  protected readonly shownErrors = computed(() => {
    const errors = this.errors().length ? this.errors() : this.#patternErrors();
    return errors.map((error) => ({ ...error, message: error.message ?? this.#textKey(KEYS[error.kind]) }));
  });
  protected readonly isChecked = computed(() => this.touched() || this.showFieldWIthError());
  protected readonly showsErrors = computed(() => this.isChecked() && this.shownErrors().length > 0);
  readonly #patternErrors = computed((): readonly ValidationError.WithOptionalFieldTree[] => {
    const fits = !this.value() || this.pattern().every((pattern) => pattern.test(this.value()));
    return fits ? [] : [{ kind: 'pattern' }];
  });

  constructor() {
    effect(() => {
      const given = this.fieldValue();
      if (given !== undefined) this.value.set(given);
    });
  }

  protected update(value: FieldValue): void {
    this.value.set(String(value ?? ''));
    if (this.value()) this.fieldValueUpdated.emit(this.value());
  }

  protected eventInput(event: Event): void {
    // Otherwise the host would get this event twice: as the output and as the native event.
    event.stopPropagation();
    this.typed.emit(event);
  }

  protected onBlur(): void {
    this.touch.emit();
    this.blurred.emit();
  }

  /** The message of the field type where there is one, such as "network_name_field_required". */
  #textKey(key = 'field_invalid'): string {
    const own = this.fieldType() + key;
    return this.#translate.hasTranslationKey(own) ? own : key;
  }
}
