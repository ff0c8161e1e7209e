/*
 * Turns the stored value of a configurable field into what is shown. A numeric currency amount
 * goes straight to the currency pipe; any other value becomes text first, and that text is
 * rendered as markup only if linking it produced an anchor. The steps are computed signals, so a
 * new field runs through them again.
 */
import { CurrencyPipe } from '@angular/common';
import { Component, computed, inject, input } from '@angular/core';
import { Dates } from '#core/dates/dates.service';
import type { CustomField } from '#core/fields/custom-field';
import { fitsInput, oldValueText } from '#core/fields/field-input';
import { TextsService } from '#core/language/texts.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { MasksService } from '#core/masks/masks.service';
import { isNumericValue } from '#core/masks/phone-format';
import { linkifyPlain } from '#core/pipes/linkify.pipe';
import { SafeHtmlPipe } from '#core/pipes/safe-html.pipe';
import { getCheckboxFieldText } from '#core/utils/contact-entries';

/** Whether a field has a value to show. 0 counts as none. */
export function checkFieldValue(value: unknown): boolean {
  // An empty array is truthy, so it needs the length check: [] has no value, while ['a'] has one.
  return Array.isArray(value) ? value.length > 0 : !!value;
}

/** The value of a configurable field, formatted by its type. Web and e-mail addresses become links. */
@Component({
  selector: 'field-value',
  imports: [CurrencyPipe, SafeHtmlPipe],
  template: `
    @if (isAmount()) {
      {{ $any(field().value) | currency: currencyCode() : 'symbol-narrow' : undefined : locale() }}
    } @else if (markup(); as markup) {
      <span [innerHTML]="markup | safeHtml"></span>
    } @else {
      {{ text() }}
    }
  `,
  styles: `
    :host {
      white-space: pre-line;
    }
  `,
})
export class FieldValueComponent {
  readonly field = input.required<CustomField>();
  readonly currencyCode = input.required<string>();

  readonly #dates = inject(Dates);
  readonly #masks = inject(MasksService);
  readonly #texts = inject(TranslateUtils);
  protected readonly locale = inject(TextsService).locale;

  /**
   * A currency field whose value isn't numeric falls through to the text below instead of reaching
   * the pipe.
   */
  protected readonly isAmount = computed(
    () => this.field().configuration.type === 'Currency' && isNumericValue(this.field().value),
  );
  protected readonly text = computed(() => {
    const { field_id, value, configuration } = this.field();
    // Must come first, because the casts below rely on a value that suits the field's type.
    if (!fitsInput(this.field())) return oldValueText(this.field(), (day) => this.#dates.format(day));
    if (configuration.type === 'Date') return this.#dates.format(value as string);
    if (configuration.typevalue === 'float') return this.formatFloat(value as number);
    if (configuration.multiple) return getCheckboxFieldText(this.field());
    // Chosen options are stored in the words of contracts; show their translation.
    const chosen = field_id === 'marital_status' || configuration.values?.includes(String(value));
    // For a value that isn't a chosen option, null and undefined give empty text instead of the
    // word.
    return chosen ? this.#texts.translateKnown(String(value)) : String(value ?? '');
  });
  /** Markup for a text with addresses; empty for any other. */
  protected readonly markup = computed(() => {
    // The empty result is falsy, which sends the template on to plain interpolation.
    const linked = linkifyPlain(this.text());
    return linked.includes('<a ') ? linked : '';
  });

  /**
   * The mask only gets numeric values; anything else is shown unchanged as text.
   */
  protected formatFloat(value: number | string): string {
    return isNumericValue(value) ? this.#masks.maskFloatFormat(value) : String(value);
  }
}
