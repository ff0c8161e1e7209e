/*
 * Turns a raw table value into display text, by the kind of its column. Dates and month names come
 * from the dates service, and the currency from the agency's parameters. The pipe is impure, so
 * Angular calls `transform` on every change detection, not only when an input changes: a new
 * language or currency shows up at once, but each branch must stay cheap.
 */
import { inject, Pipe, type PipeTransform } from '@angular/core';
import { ParametersService } from '#core/agency/parameters.service';
import { Dates } from '#core/dates/dates.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { isNumericValue } from '#core/masks/phone-format';

export type ValueKind = 'currency' | 'date' | 'date_at_time' | 'birthday' | 'percentage' | 'period' | 'link' | 'number';

/**
 * A text of 66 characters stays whole; one of 67 is cut to 66 and gets three dots.
 */
const LINK_LENGTH = 66;
/**
 * Shared by all instances and keyed by language and currency, as in "pt-BR BRL", because creating
 * a formatter costs far more than using it.
 */
const amounts = new Map<string, Intl.NumberFormat>();

/** Formats a table's value by the type of its column. Values that don't fit the type are shown unchanged. */
@Pipe({ name: 'valueFormat', pure: false })
export class ValueFormatPipe implements PipeTransform {
  readonly #dates = inject(Dates);
  readonly #parameters = inject(ParametersService);
  readonly #translate = inject(TranslateUtils);

  /** `language` replaces the user's for amounts in texts that leave the agency. */
  transform<T>(value: T, kind: ValueKind | (string & {}), language?: string): T | string {
    switch (kind) {
      case 'currency':
        return isNumericValue(value) ? this.#amount(Number(value), language) : value;
      case 'date':
        return this.#date(withoutUtcMidnight(value), 'dd/MM/yyyy') || value;
      case 'birthday':
        return this.#date(withoutUtcMidnight(value), 'dd/MM') || value;
      case 'date_at_time': {
        // An empty result splits into one empty part, so `day` is falsy and the raw value is
        // shown.
        const [day, time] = this.#date(value, 'dd/MM/yyyy HH:mm').split(' ');
        return day ? `${day} ${this.#translate.getTranslation('at')} ${time}` : value;
      }
      case 'percentage':
        // Without this check, an empty cell would show a lone percent sign.
        if (value === null || value === undefined || value === '') return value;
        return `${isNumericValue(value) ? Number(value).toLocaleString(this.#dates.style().language) : (value as string)}%`;
      case 'period': {
        // "3-2024" gives month 3, so index 2, and the year "2024". Without a match the index is
        // NaN, which finds no name, just as month 13 does.
        const [, month, year] = (typeof value === 'string' && /^(\d+)-(.*)$/.exec(value)) || [];
        const name = this.#dates.monthNames()[Number(month) - 1];
        return name ? `${name} ${year}` : value;
      }
      case 'link':
        return typeof value === 'string' && value.length > LINK_LENGTH ? `${value.slice(0, LINK_LENGTH)}...` : value;
      // In BRL, 12.5 becomes "12,50", and 12 becomes "12" because ".00" is dropped.
      case 'number':
        // A missing number counts as 0.
        return this.#parameters.getCurrencyCode() === 'BRL' && (value === null || value === '' || isNumericValue(value))
          ? Number(value).toFixed(2).replace(/\.00$/, '').replace('.', ',')
          : value;
      default:
        return value;
    }
  }

  #date(value: unknown, pattern: string): string {
    return this.#dates.format(value as string | number | Date | null, pattern);
  }

  #amount(value: number, language = this.#dates.style().language): string {
    const currency = this.#parameters.getCurrencyCode();
    const key = `${language} ${currency}`;
    const format =
      amounts.get(key) ??
      new Intl.NumberFormat(language, { style: 'currency', currency, currencyDisplay: 'narrowSymbol' });
    amounts.set(key, format);
    return format.format(value);
  }
}

/** Some date fields come with a midnight in UTC, which is still the day before in Brazil. */
function withoutUtcMidnight(value: unknown): unknown {
  // "2024-03-05T00:00:00.000Z" becomes "2024-03-05"; a string with any other time stays as it is.
  return typeof value === 'string' ? value.replace(/T00:00:00(\.0+)?Z$/, '') : value;
}
