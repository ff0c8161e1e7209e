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

/** What the line under a field says for each kind of error, unless the error brings its own text. */
const MESSAGES: Record<string, string> = {
  required: 'field_required',
  email: 'email_invalid',
  min: 'value_too_small',
  max: 'value_too_large',
  minLength: 'text_too_short',
  maxLength: 'text_too_long',
};

/**
 * What all text fields share: the label that gives way to the text, the line that grows on focus,
 * and the sentence below that says what to do when something is wrong. A field edits `value`,
 * through a form's `[formField]` or a plain `[(value)]`.
 *
 * A subclass brings the template: a `<field-frame>` around a native control that is named `#native`
 * and calls `onFocus`, `onBlur` and, where a person types, `onTyped`.
 */
@Directive({
  host: {
    class: 'mdc-text-field',
    // The native control has it, and no two elements may.
    '[attr.id]': 'null',
    '[class.mdc-text-field--focused]': 'focused()',
    '[class.mdc-text-field--invalid]': 'showsError()',
    '[class.mdc-text-field--disabled]': 'isDisabled()',
    '[class.mdc-text-field--readonly]': 'readonly()',
    '[class.mdc-text-field--no-label]': '!label()',
    '[class.mdc-text-field--fullwidth]': 'fullwidth()',
    // Sent by a form that checks its fields before it saves.
    '(invalid)': 'revealErrors()',
  },
})
export abstract class TextFieldBase<T> implements FormUiControl<T> {
  readonly value = model.required<T>();
  readonly id = input(`field-${nextId++}`);
  readonly name = input('');
  /** Already in the user's language. */
  readonly label = input('');
  readonly placeholder = input('');
  readonly required = input(false, { transform: booleanAttribute });
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly readonly = input(false, { transform: booleanAttribute });
  readonly fullwidth = input(false, { transform: booleanAttribute });
  /** A quiet text below the field, whose place an error takes; or a line of the screen's own. */
  readonly helperText = input<string | TextFieldHelperTextDirective>('');
  readonly errors = input<readonly ValidationError.WithOptionalFieldTree[]>([]);
  readonly touched = input(false);
  readonly touch = output<void>();
  /** The current value, when the field is left. */
  readonly blurred = output<T>({ alias: 'blur' });
  readonly gotFocus = output<void>({ alias: 'focus' });

  readonly #translate = inject(TranslateService);
  readonly #disableControl = inject(DisableControlDirective, { optional: true, self: true });
  protected readonly inForm = !!inject(FORM_FIELD, { optional: true, self: true });
  protected readonly native = viewChild<ElementRef<HTMLInputElement | HTMLTextAreaElement>>('native');
  readonly focused = signal(false);
  readonly #revealed = signal(false);
  protected readonly isDisabled = computed(() => this.disabled() || !!this.#disableControl?.disableControl());
  /** Errors that the field finds by itself; a form hears of them and hands them back in `errors`. */
  protected readonly ownErrors: Signal<readonly ValidationError.WithoutFieldTree[]> = signal([]);
  /** A translation key for what the field has to say of a value that is right. */
  protected readonly note: Signal<string> = signal('');

  readonly #allErrors = computed((): readonly ValidationError.WithOptionalFieldTree[] => {
    if (this.inForm) return this.errors();
    const missing = this.required() && isEmpty(this.value());
    return [...this.errors(), ...(missing ? [{ kind: 'required' }] : this.ownErrors())];
  });
  readonly valid = computed(() => this.#allErrors().length === 0);
  /** A mistake shows once the person has left the field, and goes as soon as it is mended. */
  readonly showsError = computed(() => !this.valid() && !this.isDisabled() && (this.touched() || this.#revealed()));
  readonly #error = computed(() => this.#allErrors()[0]);
  /** What the first error itself says. */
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
  /** The sentence that the field shows by itself. */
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

  /** Called when the form goes back to where it was. */
  reset(): void {
    this.#revealed.set(false);
  }

  /** Shows what is wrong, though the person hasn't been here yet. */
  revealErrors(): void {
    this.#revealed.set(true);
  }

  /**
   * Puts a text in place of the typed one. The template alone wouldn't, where a person types and
   * leaves so fast that the new text is the one that was drawn last.
   */
  protected writeNow(text: string): void {
    const native = this.native()?.nativeElement;
    if (native && native.value !== text) native.value = text;
  }

  protected onFocus(): void {
    this.focused.set(true);
    this.gotFocus.emit();
  }

  /** Emptying a required field shows at once that it is required. */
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
