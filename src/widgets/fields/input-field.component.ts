import { Component, computed, inject, input, signal } from '@angular/core';
import { transformedValue } from '@angular/forms/signals';
import { MasksService } from '#core/masks/masks.service';
import { TextFieldBase } from './text-field-base';
import { NamedRules } from '#core/validation/named-rules';
import { fieldMask } from './field-masks';
import { MaskDirective } from './mask.directive';

export type FieldValue = string | number | null;

/**
 * The single-line field of every form. It shows numbers, money and documents the way people write
 * them and hands on plain values: a number, digits, a text.
 */
@Component({
  selector: 'input-field',
  imports: [MaskDirective],
  template: `
    <div class="field-box" (mousedown)="toNative($event)">
      @if (label()) {
        <label class="mdc-floating-label" [class.mdc-floating-label--float-above]="floats()" [for]="nativeId()" [title]="placeholderHint()"
          >{{ label() }}{{ required() ? ' *' : '' }}</label
        >
      }
      @if (prefix() && floats()) {
        <span class="prefix" aria-hidden="true">{{ prefix() }}</span>
      }
      <input
        #native
        class="mdc-text-field__input"
        [appMask]="fieldMask()"
        [id]="nativeId()"
        [type]="nativeType()"
        [attr.name]="name() || null"
        [attr.inputmode]="fieldMask()?.inputMode ?? null"
        [attr.autocomplete]="autocomplete() || null"
        [attr.data-lpignore]="dataLpignore()"
        [attr.aria-label]="label() ? null : placeholder() || null"
        [attr.aria-invalid]="showsError()"
        [attr.aria-required]="required()"
        [attr.aria-describedby]="message() ? nativeId() + '-help' : null"
        [style.inline-size.px]="inputWidth()"
        [style.flex]="inputWidth() ? 'none' : null"
        [placeholder]="placeholder()"
        [disabled]="disabled()"
        [readOnly]="readonly()"
        [value]="text()"
        (input)="onInput($event)"
        (focus)="onFocus()"
        (blur)="leave()"
        (click)="onSelect()"
      />
      @if (placeholderFixed()) {
        <span class="placeholder-fixed">{{ placeholderFixed() }}</span>
      }
      <ng-content />
      @if (type() === 'password') {
        <button
          type="button"
          class="icon-button"
          [attr.aria-label]="revealed() ? hideLabel() : revealLabel()"
          [attr.aria-pressed]="revealed()"
          (click)="revealed.set(!revealed())"
        >
          <i class="icon" aria-hidden="true">{{ revealed() ? 'visibility_off' : 'visibility' }}</i>
        </button>
      }
      <span class="mdc-line-ripple" [class.mdc-line-ripple--active]="focused()"></span>
    </div>
    @if (message()) {
      <p
        class="mdc-text-field-helper-text"
        [class.mdc-text-field-helper-text--validation-msg]="showsError()"
        [id]="nativeId() + '-help'"
        [attr.role]="showsError() ? 'alert' : null"
      >
        {{ message() }}
      </p>
    }
  `,
})
export class InputFieldComponent extends TextFieldBase<FieldValue> {
  readonly type = input('text');
  /** The name of a mask: "currency", "percentage", "percentageWithoutDecimalLimit", "propertyArea", "cpf", "cnpj", "phoneBr", "postalCode", "date". */
  readonly mask = input('');
  /** The name of a rule; see `NamedRules`. */
  readonly validation = input('');
  readonly regex = input('');
  readonly defaultValue = input<FieldValue>(null);
  readonly placeholderHint = input('');
  /** A fixed text right behind what is typed, such as a unit; already translated. */
  readonly placeholderFixed = input('');
  readonly inputId = input('');
  readonly select = input(false);
  readonly dataLpignore = input(true);
  readonly autocomplete = input('');
  readonly revealLabel = input('');
  readonly hideLabel = input('');

  readonly #masks = inject(MasksService);
  readonly #rules = inject(NamedRules);
  protected readonly revealed = signal(false);
  protected readonly nativeId = computed(() => this.inputId() || this.id());
  protected readonly fieldMask = computed(() => fieldMask(this.mask(), this.#masks));
  protected readonly prefix = computed(() => this.fieldMask()?.prefix ?? '');
  protected readonly nativeType = computed(() => (this.type() === 'number' || (this.type() === 'password' && this.revealed()) ? 'text' : this.type()));

  /** What stands in the field, as opposed to the value it stands for. */
  protected readonly text = transformedValue<FieldValue, string>(this.value, {
    parse: (text) => {
      const value = this.#read(text);
      const error = this.validation() ? this.#rules.check(this.validation(), value, this.regex()) : undefined;
      this.ownErrors.set(error ? [error] : []);
      return { value, ...(error && { error }) };
    },
    format: (value) => this.#write(value ?? this.defaultValue()),
  });
  protected readonly floats = computed(() => this.focused() || this.text() !== '');
  /** With a fixed unit behind it the field is as wide as its text, so that the two read as one. */
  protected readonly inputWidth = computed(() => (this.placeholderFixed() ? (this.text() ? this.text().length * 10 + 5 : 11) : undefined));

  protected onInput(event: Event): void {
    const typed = (event.target as HTMLInputElement).value;
    this.text.set(this.validation() === 'invalidZero' && Number(typed) === 0 ? '' : typed);
  }

  protected leave(): void {
    // A number is written out in full once the person is done with it, and an empty field takes its default.
    const written = this.#write(this.value() ?? this.defaultValue());
    if (written !== this.text()) this.text.set(written);
    this.onBlur();
  }

  protected onSelect(): void {
    if (this.select()) (this.native()?.nativeElement as HTMLInputElement).select();
  }

  /** The whole box belongs to the field, its padding and its unit included. */
  protected toNative(event: MouseEvent): void {
    const native = this.native()?.nativeElement;
    if (!native || event.target === native || (event.target as Element).closest('button, input-icon')) return;
    event.preventDefault();
    native.focus();
  }

  #read(text: string): FieldValue {
    const mask = this.fieldMask();
    if (mask) return mask.read(text);
    if (this.type() !== 'number') return text;
    const number = Number(text.replace(',', '.'));
    return text.trim() === '' || Number.isNaN(number) ? null : number;
  }

  #write(value: FieldValue): string {
    if (value === null || value === undefined || value === '') return '';
    return this.fieldMask()?.show(value) ?? String(value);
  }
}
