import {
  afterNextRender,
  Component,
  computed,
  effect,
  input,
  linkedSignal,
  model,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { type FormValueControl, transformedValue, type ValidationError } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { isEmail } from '#core/validation/validation-rules';
import { TextFieldHelperTextDirective } from './helper-text.directive';
import { type FieldValue, InputFieldComponent } from './input-field.component';
import { InputIconComponent } from './input-icon.component';
import { toPatterns } from './patterns';

/**
 * A text field that validates itself: required, `pattern`, the length of a password or the form of an e-mail address;
 * the first rule that applies counts. Errors show when the user leaves the field or sends the form.
 */
@Component({
  selector: 'validated-text-input',
  imports: [InputFieldComponent, InputIconComponent, TextFieldHelperTextDirective, TranslatePipe],
  template: `
    <input-field
      [type]="type()"
      [name]="name()"
      [label]="labelName() | translate"
      [placeholder]="placeholder()"
      [helperText]="line"
      [required]="required() && !text()"
      [disabled]="disabled()"
      [showPasswordEye]="showPasswordEye()"
      [errors]="faults()"
      [touched]="showsFaults()"
      [value]="text()"
      (valueChange)="inputEvent($event)"
      (keydown)="onKey($event)"
      (focus)="focusEvent()"
      (blur)="blurEvent()"
    >
      @if (showsFaults() && faults().length) {
        <input-icon class="warning-icon" trailing>{{ icon() }}</input-icon>
      }
    </input-field>
    <p #line="inputHelperText" inputHelperText validation class="warning-field">
      {{ (required() && !text() ? 'field_required' : 'field_invalid') | translate }}
    </p>
  `,
  styles: `
    :host {
      display: block;
    }
  `,
  host: { '[style.--danger]': 'warningColor() || null' },
})
export class ValidatedTextInputComponent implements FormValueControl<string> {
  /** A text in the field stays when the screen sets this to an empty one. */
  readonly value = model('');
  readonly name = input('');
  /** A translation key. */
  readonly labelName = input('');
  readonly type = input('text');
  readonly required = input(false);
  readonly disabled = input(false);
  readonly pattern = input([], { transform: toPatterns });
  /** The minimum length of a password. */
  readonly minLength = input<number>();
  /** The translation key of the error for a short password, or for a text that `validText` refuses. */
  readonly message = input('');
  readonly icon = input('info');
  readonly placeholder = input('');
  readonly autofocus = input(false);
  /** The first keystroke after the focus clears the old text, as usual for passwords. */
  readonly clearOnEdit = input(false);
  readonly showPasswordEye = input(false);
  /** Replaces the theme's color for errors. */
  readonly warningColor = input('');
  /** False if the screen refuses the text. */
  readonly validText = input(true);
  readonly showWarning = input(false);
  /** Set by a form that is being sent, to show all errors. */
  readonly showFieldWithError = input(false);
  readonly errors = input<readonly ValidationError.WithOptionalFieldTree[]>([]);
  readonly touched = input(false);
  readonly touch = output<void>();
  readonly blurEmitter = output<true>();
  readonly focusEmitter = output<true>();
  readonly fieldValueUpdated = output<string>();

  protected readonly field = viewChild.required(InputFieldComponent);
  readonly #left = signal(false);
  readonly #focused = signal(false);
  /** The screen's warning, until the field gets the focus or the user types. */
  readonly #warns = linkedSignal(this.showWarning);
  /** Shows errors after Enter sent the form, while the field still has the focus. */
  readonly #asked = linkedSignal(this.showFieldWithError);
  #untouchedSinceFocus = false;
  #lastText = '';

  protected readonly text = transformedValue<string, string>(this.value, {
    parse: (text) => {
      this.#lastText = text;
      const error = this.#fault(text);
      return { value: text, ...(error && { error }) };
    },
    format: (value) => value || this.#lastText,
  });
  protected readonly faults = computed(() => {
    if (this.#warns() && this.message()) return [{ kind: 'warning', message: this.message() }];
    return this.errors().length ? this.errors() : this.text.parseErrors();
  });
  protected readonly showsFaults = computed(
    () =>
      (this.#warns() && !!this.message()) ||
      this.#asked() ||
      (!this.#focused() &&
        (this.#left() || this.touched() || this.showWarning() || this.showFieldWithError() || !this.validText())),
  );

  constructor() {
    effect(() => {
      // Read the inputs of the rules, so that the text is validated again when one changes.
      this.#fault(this.value());
      untracked(() => this.text.set(this.text()));
    });
    afterNextRender(() => this.autofocus() && this.field().focus());
  }

  protected inputEvent(value: FieldValue): void {
    this.#warns.set(false);
    this.#asked.set(false);
    this.text.set(String(value ?? ''));
    this.fieldValueUpdated.emit(this.text());
  }

  protected onKey(event: KeyboardEvent): void {
    const changesText = event.key.length === 1 || event.key === 'Backspace' || event.key === 'Delete';
    if (this.clearOnEdit() && this.#untouchedSinceFocus && changesText && !event.ctrlKey && !event.metaKey)
      this.inputEvent('');
    if (changesText) this.#untouchedSinceFocus = false;
  }

  protected focusEvent(): void {
    this.#untouchedSinceFocus = true;
    this.#focused.set(true);
    this.#warns.set(false);
    this.#asked.set(false);
    this.field().reset();
    this.focusEmitter.emit(true);
  }

  protected blurEvent(): void {
    this.#focused.set(false);
    this.#left.set(true);
    this.touch.emit();
    this.blurEmitter.emit(true);
  }

  #fault(text: string): ValidationError.WithoutFieldTree | undefined {
    const shortest = this.minLength();
    if (!this.validText()) return { kind: 'refused', message: this.message() || 'field_invalid' };
    if (this.required() && !text) return { kind: 'field_required', message: 'field_required' };
    if (this.pattern().length)
      return this.pattern().every((pattern) => pattern.test(text))
        ? undefined
        : { kind: 'field_invalid', message: 'field_invalid' };
    if (this.type() === 'password' && shortest) {
      return text.length >= shortest
        ? undefined
        : { kind: 'min_length', message: this.message() || 'password_too_short' };
    }
    return this.type() === 'email' && !isEmail(text.trim())
      ? { kind: 'email_not_valid', message: 'email_not_valid' }
      : undefined;
  }
}
