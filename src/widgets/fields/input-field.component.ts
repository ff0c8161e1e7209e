import {
  booleanAttribute,
  ChangeDetectorRef,
  Component,
  computed,
  effect,
  forwardRef,
  inject,
  input,
  signal,
  untracked,
} from '@angular/core';
import { maxError, minError, transformedValue, type ValidationError } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { MasksService } from '#core/masks/masks.service';
import { NamedRules } from '#core/validation/named-rules';
import { FieldFrameComponent } from './field-frame.component';
import { type FieldMask, fieldMask } from './masks/field-masks';
import { MaskDirective } from './masks/mask.directive';
import { isEmpty, TextFieldBase } from './text-field-base';

export type FieldValue = string | number | null;

/** Types that use a mask instead of a type of the native input. */
const TYPE_MASKS: Record<string, string> = { number: 'number', currency: 'currency' };

/**
 * The single-line text field. It shows numbers, money and documents formatted; its value is plain: a number, digits, a
 * day, a text.
 */
@Component({
  selector: 'input-field',
  imports: [FieldFrameComponent, MaskDirective, TranslatePipe],
  templateUrl: './input-field.component.html',
  providers: [{ provide: TextFieldBase, useExisting: forwardRef(() => InputFieldComponent) }],
})
export class InputFieldComponent extends TextFieldBase<FieldValue> {
  /** "number" and "currency" give numbers; others are types of the native input. */
  readonly type = input('text');
  /**
   * A mask made by `phoneMask`, or the name of one: "currency", "percentage", "percentageDay",
   * "percentageWithoutDecimalLimit", "propertyArea", "integer", "numberText", "decimal", "days",
   * "wholeNumber", "cpf", "cnpj", "cpfCnpj", "postalCode", "date", "time".
   */
  readonly mask = input<string | FieldMask>('');
  /** The name of a rule; see `NamedRules`. */
  readonly validation = input('');
  /** The pattern of the rule "regex". */
  readonly regex = input('');
  /** Shown while the field is empty, and its value once the user leaves it. */
  readonly defaultValue = input<FieldValue>(null);
  /** The label's tooltip. */
  readonly placeholderHint = input('');
  /** A fixed text after the typed one, such as a unit: a translation key or a text. */
  readonly placeholderFixed = input('');
  readonly min = input<string | number>();
  readonly max = input<string | number>();
  readonly inputId = input('');
  /** Selects the whole text when a click focuses the field. */
  readonly select = input(false, { transform: booleanAttribute });
  /** Tells password managers to ignore the field, unless it sets `autocomplete`. */
  readonly dataLpignore = input(true);
  readonly autocomplete = input('');
  readonly showPasswordEye = input(true);

  readonly #masks = inject(MasksService);
  readonly #rules = inject(NamedRules);
  readonly #view = inject(ChangeDetectorRef);
  protected readonly revealed = signal(false);
  #justEntered = false;
  readonly #wasEntered = signal(false);
  /** With a label, the placeholder goes for good when the user enters the field. */
  protected readonly hint = computed(() => (this.label() && this.#wasEntered() ? '' : this.placeholder()));
  protected readonly nativeId = computed(() => this.inputId() || this.id());
  protected readonly maskName = computed(() => {
    const mask = this.mask() || TYPE_MASKS[this.type()] || '';
    return mask === 'number' && !(Number(this.min()) >= 0) ? 'numberNegative' : mask;
  });
  protected readonly fieldMask = computed(() => {
    const mask = this.maskName();
    return typeof mask === 'string' ? fieldMask(mask, this.#masks) : mask;
  });
  protected readonly prefix = computed(() => this.fieldMask()?.prefix ?? '');
  protected readonly nativeType = computed(() => {
    if (this.type() === 'password') return this.revealed() ? 'text' : 'password';
    return this.fieldMask() || this.type() === 'string' ? 'text' : this.type();
  });

  /** The formatted text in the field. */
  protected readonly text = transformedValue<FieldValue, string>(this.value, {
    parse: (text) => {
      // An unchanged text keeps the exact value, which may have more digits than the field shows.
      const value = text === this.#shown() ? this.value() : this.#read(text);
      const error = this.#fault(text, value);
      return { value, ...(error && { error }) };
    },
    format: (value) => this.#shown(value),
  });
  readonly hasText = computed(() => !!this.text());
  protected override readonly ownErrors = computed(() => this.text.parseErrors());
  /** The text has no value, such as a date without its year. */
  protected readonly isUnread = computed(() => isEmpty(this.value()) && this.text.parseErrors().length > 0);
  /** With `placeholderFixed`, the field is as wide as its text, so that the unit follows directly. */
  protected readonly inputWidth = computed(() =>
    this.placeholderFixed() ? (this.text() ? this.text().length * 10 + 5 : 11) : undefined,
  );
  protected override readonly note = computed(() => {
    const { validated, message } = this.#rules.verdict(this.validation(), this.value(), this.regex());
    return validated ? message : '';
  });

  constructor() {
    super();
    // Validate values from the form like typed ones.
    effect(() => {
      this.value();
      this.validation();
      this.regex();
      untracked(() => this.text.set(this.text()));
    });
  }

  protected onInput(event: Event): void {
    const native = event.target as HTMLInputElement;
    const isZero = this.validation() === 'invalidZero' && native.value !== '' && Number(native.value) === 0;
    this.text.set(isZero ? '' : native.value);
    if (isZero) native.value = '';
    this.onTyped(native.value);
  }

  /** Formats the typed text, and fills an empty field with `defaultValue`. */
  #finish(): void {
    const text = this.text();
    const mask = this.fieldMask();
    const value = mask?.unfinished?.(text) ? (mask.read(text) ?? this.value()) : this.value();
    const lacksDefault =
      !isEmpty(this.defaultValue()) && (value === 0 || (isEmpty(value) && (!text || text === this.#shown())));
    this.value.set(lacksDefault ? this.#read(this.#write(this.defaultValue())) : value);
    if (!this.text.parseErrors().length) {
      this.text.set(this.#shown());
      this.writeNow(this.text());
    }
  }

  /** Enter may save the form before the next rendering, while "15/12/26" would still count as unread. */
  protected onEnter(): void {
    this.#finish();
    this.#view.detectChanges();
  }

  protected leave(): void {
    this.#finish();
    this.onBlur();
  }

  protected onSelect(): void {
    if (this.select() && this.#justEntered) this.native()?.nativeElement.select();
    this.#justEntered = false;
  }

  protected override onFocus(): void {
    this.#justEntered = true;
    this.#wasEntered.set(true);
    this.fieldMask()?.prepare?.();
    super.onFocus();
  }

  /** The formatted text for a value. */
  #shown(value = this.value()): string {
    return this.#write(isEmpty(value) ? this.defaultValue() : value);
  }

  #read(text: string): FieldValue {
    const mask = this.fieldMask();
    if (mask) return mask.unfinished?.(text) ? null : mask.read(text);
    return this.validation() === 'email' || this.type() === 'email' ? text.trim() : text;
  }

  #write(value: FieldValue): string {
    return isEmpty(value) ? '' : (this.fieldMask()?.show(value!) ?? String(value));
  }

  #fault(text: string, value: FieldValue): ValidationError.WithoutFieldTree | undefined {
    if (isEmpty(value))
      return text && text !== this.#shown()
        ? { kind: 'validateInput', message: this.fieldMask()?.fault ?? 'field_invalid' }
        : undefined;
    if (!this.inForm && Number(value) < Number(this.min())) return minError(Number(this.min()));
    if (!this.inForm && Number(value) > Number(this.max())) return maxError(Number(this.max()));
    return this.#rules.check(this.validation(), value, this.regex());
  }
}
