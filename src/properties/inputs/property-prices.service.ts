/*
 * Formats numbers with `Intl.NumberFormat`. The public methods differ just in the options they
 * pass to `#format`, which looks up a formatter for the language and options, or creates it.
 */
import { inject, Injectable } from '@angular/core';
import { ParametersService } from '#core/agency/parameters.service';
import { Dates } from '#core/dates/dates.service';

/** Formats prices and areas in the agency's currency and the user's language. */
@Injectable({ providedIn: 'root' })
export class PropertyPrices {
  readonly #dates = inject(Dates);
  readonly #parameters = inject(ParametersService);
  /**
   * Grows by one entry per combination of language and options, and is never emptied.
   */
  readonly #formats = new Map<string, Intl.NumberFormat>();

  /** "R$ 1.250.000" */
  whole(value: number): string {
    // Cents are dropped just for whole amounts; 1250000.5 keeps two decimals.
    return this.#format(value, { ...this.#money(), trailingZeroDisplay: 'stripIfInteger' });
  }

  /** "R$ 1.250.000,00" */
  exact(value: number): string {
    return this.#format(value, this.#money());
  }

  /** "R$ 1,25 mi" */
  short(value: number): string {
    return this.#format(value, { ...this.#money(), notation: 'compact', maximumSignificantDigits: 3 });
  }

  /**
   * For areas and counts, without a currency: 72.456 is rounded to 72.46, and 3 stays 3.
   */
  number(value: number): string {
    return this.#format(value, { maximumFractionDigits: 2 });
  }

  #money(): Intl.NumberFormatOptions {
    return { style: 'currency', currency: this.#parameters.getCurrencyCode(), currencyDisplay: 'narrowSymbol' };
  }

  /** Reuses the formatters: creating one takes longer than rendering a row. */
  #format(value: number, options: Intl.NumberFormatOptions): string {
    const { language } = this.#dates.style();
    // The options include the currency, so a change of currency or language leads to another
    // formatter.
    const key = language + JSON.stringify(options);
    if (!this.#formats.has(key)) this.#formats.set(key, new Intl.NumberFormat(language, options));
    return this.#formats.get(key)!.format(value);
  }
}
