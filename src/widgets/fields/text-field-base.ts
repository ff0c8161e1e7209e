import { computed, Directive, type ElementRef, inject, input, model, output, signal, viewChild } from '@angular/core';
import { FORM_FIELD, type FormUiControl, type ValidationError } from '@angular/forms/signals';
import { TranslateService } from '@ngx-translate/core';

let nextId = 0;

/** What the line under a field says for each kind of error, unless the error brings its own text. */
const MESSAGES: Record<string, string> = {
  required: 'field_required',
  email: 'email_invalid',
  validateInput: 'field_invalid',
};

/**
 * What all text fields share: the label that gives way to the text, the line that grows on focus,
 * and the sentence below that says what to do when something is wrong. A field edits `value`,
 * through a form's `[formField]` or a plain `[(value)]`.
 */
@Directive({
  host: {
    class: 'mdc-text-field',
    '[class.mdc-text-field--focused]': 'focused()',
    '[class.mdc-text-field--invalid]': 'showsError()',
    '[class.mdc-text-field--disabled]': 'disabled()',
    '[class.mdc-text-field--no-label]': '!label()',
    '[class.mdc-text-field--fullwidth]': 'fullwidth()',
  },
})
export abstract class TextFieldBase<T> implements FormUiControl<T> {
  readonly value = model.required<T>();
  readonly id = input(`field-${nextId++}`);
  readonly name = input('');
  /** Already in the user's language. */
  readonly label = input('');
  readonly placeholder = input('');
  readonly required = input(false);
  readonly disabled = input(false);
  readonly readonly = input(false);
  readonly fullwidth = input(false);
  /** A quiet line below the field; an error takes its place. */
  readonly helperText = input('');
  readonly errors = input<readonly ValidationError.WithOptionalFieldTree[]>([]);
  readonly touched = input(false);
  readonly touch = output<void>();
  /** The current value, when the field is left. */
  readonly blurred = output<T>({ alias: 'blur' });
  readonly gotFocus = output<void>({ alias: 'focus' });

  readonly #translate = inject(TranslateService);
  readonly #inForm = !!inject(FORM_FIELD, { optional: true, self: true });
  protected readonly native = viewChild<ElementRef<HTMLInputElement | HTMLTextAreaElement>>('native');
  protected readonly focused = signal(false);
  readonly #left = signal(false);
  /** Errors that the field finds by itself, where no form does. */
  protected readonly ownErrors = signal<readonly ValidationError.WithoutFieldTree[]>([]);

  readonly #allErrors = computed(() => {
    if (this.#inForm) return this.errors();
    return this.required() && isEmpty(this.value()) ? [{ kind: 'required' }] : this.ownErrors();
  });
  readonly valid = computed(() => this.#allErrors().length === 0);
  /** A mistake shows once the person has left the field, and goes as soon as it is mended. */
  protected readonly showsError = computed(() => !this.valid() && !this.disabled() && (this.touched() || this.#left()));
  readonly #errorText = this.#translate.translate(() => {
    const [error] = this.#allErrors();
    return error?.message ?? MESSAGES[error?.kind ?? ''] ?? 'field_invalid';
  });
  protected readonly message = computed(() => (this.showsError() ? String(this.#errorText()) : this.helperText()));

  focus(options?: FocusOptions): void {
    this.native()?.nativeElement.focus(options);
  }

  protected onFocus(): void {
    this.focused.set(true);
    this.gotFocus.emit();
  }

  protected onBlur(): void {
    this.focused.set(false);
    this.#left.set(true);
    this.touch.emit();
    this.blurred.emit(this.value());
  }
}

export function isEmpty(value: unknown): boolean {
  return value === null || value === undefined || value === '' || (Array.isArray(value) && !value.length);
}
