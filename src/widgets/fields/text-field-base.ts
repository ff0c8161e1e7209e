import {
  booleanAttribute,
  computed,
  Directive,
  effect,
  type ElementRef,
  inject,
  input,
  model,
  output,
  type Signal,
  signal,
  viewChild,
} from '@angular/core';
import { FORM_FIELD, type FormUiControl, type ValidationError } from '@angular/forms/signals';
import { TranslateService } from '@ngx-translate/core';
import { DisableControlDirective } from './disable-control.directive';
import type { TextFieldHelperTextDirective } from './helper-text.directive';

let nextId = 0;

/** The message for each kind of error, unless the error has its own. */
const MESSAGES: Record<string, string> = {
  required: 'field_required',
  email: 'email_invalid',
  min: 'value_too_small',
  max: 'value_too_large',
  minLength: 'text_too_short',
  maxLength: 'text_too_long',
};

/**
 * The base of all text fields: the label, the line that grows on focus, and the helper text, which an error replaces. A
 * field edits `value`, through `[formField]` or `[(value)]`.
 *
 * The template of a subclass needs a `<field-frame>` around a native control named `#native`, which calls `onFocus`,
 * `onBlur` and, where the user types, `onTyped`.
 */
@Directive({
  host: {
    class: 'mdc-text-field',
    // The native control gets the id instead.
    '[attr.id]': 'null',
    '[class.mdc-text-field--focused]': 'focused()',
    '[class.mdc-text-field--invalid]': 'showsError()',
    '[class.mdc-text-field--disabled]': 'isDisabled()',
    '[class.mdc-text-field--readonly]': 'readonly()',
    '[class.mdc-text-field--no-label]': '!label()',
    '[class.mdc-text-field--fullwidth]': 'fullwidth()',
    // Forms send this event when they check their fields before saving.
    '(invalid)': 'revealErrors()',
  },
})
export abstract class TextFieldBase<T> implements FormUiControl<T> {
  readonly value = model.required<T>();
  readonly id = input(`field-${nextId++}`);
  readonly name = input('');
  /** The native control's name in a form, where `formField` gives `name` a value of its own. */
  readonly controlName = input('');
  protected readonly nativeName = computed(() => this.controlName() || this.name() || null);
  /** Already in the user's language. */
  readonly label = input('');
  readonly placeholder = input('');
  readonly required = input(false, { transform: booleanAttribute });
  /** The translation key shown while a required value is missing, instead of the usual one. */
  readonly requiredText = input<string>();
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly readonly = input(false, { transform: booleanAttribute });
  readonly fullwidth = input(false, { transform: booleanAttribute });
  /** A text below the field, or a screen's own `inputHelperText`. An error replaces it. */
  readonly helperText = input<string | TextFieldHelperTextDirective>('');
  readonly errors = input<readonly ValidationError.WithOptionalFieldTree[]>([]);
  readonly touched = input(false);
  readonly touch = output<void>();
  /** Emits the value when the user leaves the field. */
  readonly blurred = output<T>({ alias: 'blur' });
  readonly gotFocus = output<void>({ alias: 'focus' });

  readonly #translate = inject(TranslateService);
  readonly #disableControl = inject(DisableControlDirective, { optional: true, self: true });
  protected readonly inForm = !!inject(FORM_FIELD, { optional: true, self: true });
  protected readonly native = viewChild<ElementRef<HTMLInputElement | HTMLTextAreaElement>>('native');
  readonly focused = signal(false);
  readonly #revealed = signal(false);
  protected readonly isDisabled = computed(() => this.disabled() || !!this.#disableControl?.disableControl());
  /** Errors that the field itself finds. Forms receive them and pass them back in `errors`. */
  protected readonly ownErrors: Signal<readonly ValidationError.WithoutFieldTree[]> = signal([]);
  /** The translation key of a note about a valid value. */
  protected readonly note: Signal<string> = signal('');

  readonly #missing = computed((): ValidationError => {
    const message = this.requiredText();
    return { kind: 'required', ...(message && { message }) };
  });
  readonly #allErrors = computed((): readonly ValidationError.WithOptionalFieldTree[] => {
    if (this.inForm) return this.errors();
    const missing = this.required() && this.isMissing();
    return [...this.errors(), ...(missing ? [this.#missing()] : this.ownErrors())];
  });
  readonly valid = computed(() => this.#allErrors().length === 0);
  /** An error shows after the user has left the field, and disappears once it is corrected. */
  readonly showsError = computed(() => !this.valid() && !this.isDisabled() && (this.touched() || this.#revealed()));
  readonly #error = computed(() => this.#allErrors()[0]);
  /** The message of the first error; empty if the error has none. */
  readonly ownMessage = computed(() => (this.#error()?.message ? this.#errorText() : ''));
  readonly #errorText = computed(() => {
    const error = this.#error();
    return error
      ? String(this.#translate.instant(error.message ?? MESSAGES[error.kind] ?? 'field_invalid', { ...error }))
      : '';
  });
  readonly #line = computed(() => {
    const help = this.helperText();
    return typeof help === 'string' ? undefined : help;
  });
  /** The text below the field. */
  readonly message = computed(() => {
    if (this.showsError()) return this.#line()?.validation() ? '' : this.#errorText();
    const help = this.helperText();
    return String(this.#translate.instant(this.note())) || (typeof help === 'string' ? help : '');
  });
  protected readonly describedBy = computed(() => {
    const ids = [this.message() && `${this.id()}-help`, this.#line()?.id];
    return ids.filter(Boolean).join(' ') || null;
  });

  constructor() {
    effect(() => this.#line()?.field.set(this));
  }

  focus(options?: FocusOptions): void {
    this.native()?.nativeElement.focus(options);
  }

  /** Called when the form is reset. */
  reset(): void {
    this.#revealed.set(false);
  }

  /** Shows errors even if the user hasn't been in the field. */
  revealErrors(): void {
    this.#revealed.set(true);
  }

  /**
   * Writes a text into the native control. A binding alone would skip it if Angular drew the same text last, as happens
   * when the user types and leaves quickly.
   */
  protected writeNow(text: string): void {
    const native = this.native()?.nativeElement;
    if (native && native.value !== text) native.value = text;
  }

  protected onFocus(): void {
    this.focused.set(true);
    this.gotFocus.emit();
  }

  protected isMissing(): boolean {
    return isEmpty(this.value());
  }

  /** Shows at once that an emptied field is required. */
  protected onTyped(text: string): void {
    if (!text && this.required()) this.revealErrors();
  }

  protected onBlur(): void {
    this.focused.set(false);
    this.revealErrors();
    this.touch.emit();
    this.blurred.emit(this.value());
  }
}

export function isEmpty(value: unknown): boolean {
  return value === null || value === undefined || value === '' || (Array.isArray(value) && !value.length);
}
