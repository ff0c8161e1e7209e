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
import { type FieldValue, InputFieldComponent } from './input-field.component';
import { InputIconComponent } from './input-icon.component';
import { toPatterns } from './patterns';

/**
 * A text that checks itself: that it is there, fits a pattern, is a long enough password or an
 * e-mail address, whichever applies first. What is wrong shows when the field is left or its form is
 * sent, and not while a person types.
 */
@Component({
  selector: 'validated-text-input',
  imports: [InputFieldComponent, InputIconComponent, TranslatePipe],
  template: `
    <input-field
      [type]="type()"
      [name]="name()"
      [label]="labelName() | translate"
      [placeholder]="placeholder()"
      [required]="required()"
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
  `,
  styles: `
    :host {
      display: block;
    }
  `,
  host: { '[style.--danger]': 'warningColor() || null' },
})
export class ValidatedTextInputComponent implements FormValueControl<string> {
  readonly value = model('');
  readonly name = input('');
  /** A translation key. */
  readonly labelName = input('');
  readonly type = input('text');
  readonly required = input(false);
  readonly disabled = input(false);
  readonly pattern = input([], { transform: toPatterns });
  /** The shortest password. */
  readonly minLength = input<number>();
  /** A translation key for a password that is too short, or for a text that the host finds wrong. */
  readonly message = input('');
  readonly icon = input('info');
  readonly placeholder = input('');
  readonly autofocus = input(false);
  /** The first key pressed in the field takes the old text away, as for passwords. */
  readonly clearOnEdit = input(false);
  readonly showPasswordEye = input(false);
  /** In place of the theme's colour for mistakes. */
  readonly warningColor = input('');
  /** False when the host has found the text to be wrong. */
  readonly validText = input(true);
  readonly showWarning = input(false);
  /** Set by a form that is being sent, to show what is wrong everywhere. */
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
  /** The host's warning stands until somebody goes into the field, or types. */
  readonly #warns = linkedSignal(this.showWarning);
  /** Enter sends the form without leaving the field. */
  readonly #asked = linkedSignal(this.showFieldWithError);
  #untouchedSinceFocus = false;

  protected readonly text = transformedValue<string, string>(this.value, {
    parse: (text) => {
      const error = this.#fault(text);
      return { value: text, ...(error && { error }) };
    },
    format: (value) => value,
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
      // The rules read their inputs here, so that the text is checked again when one changes.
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
    if (!text) return undefined;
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
