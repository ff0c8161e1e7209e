import { inject, Injectable } from '@angular/core';
import { ParametersService } from '#core/agency/parameters.service';
import { UserSettingsService } from '#core/language/user-settings.service';
import { hasHalfDays } from '#core/dates/date-format';
import { readTypedDay } from '#core/dates/typed-day';
import { formatNumber, numberStyle, type NumberStyle, parseNumber } from './number-format';
import { buildPhoneMask } from './phone-format';

/** How a money field takes its amount. */
export interface CurrencyMask extends NumberStyle {
  decimalDigits: number;
  allowNegative: boolean;
}

/** Writes money, numbers and phones the way the agency and the user write them, and reads them back. */
@Injectable({ providedIn: 'root' })
export class MasksService {
  readonly #parameters = inject(ParametersService);
  readonly #settings = inject(UserSettingsService);

  currency(allowNegative = false): CurrencyMask {
    return { ...this.#style(), decimalDigits: 2, allowNegative };
  }

  currencyOptionsWithoutPrefix(): CurrencyMask {
    return { ...this.currency(), prefix: '' };
  }

  /** Percentages and plain numbers have the decimal sign of the user's language. */
  floatDecimal(): string {
    return this.#settings.getLanguage().startsWith('pt') ? ',' : '.';
  }

  /** Whether the user's clock shows "09:30 PM" rather than "21:30". */
  hasHalfDays(): boolean {
    return hasHalfDays(this.#settings.getLanguage());
  }

  /** The phone as it is written in the user's language; nothing for a text that is no phone. */
  buildPhoneMask(text: string): string {
    return buildPhoneMask(text, this.#settings.getLanguage());
  }

  /** The number that a masked text shows. A number stays as it is. */
  unmaskCurrency(text: string | number): number {
    return typeof text === 'number' ? text : (parseNumber(text, this.#style()) ?? 0);
  }

  maskFloatFormat(value: number | string): string {
    return formatNumber(Number(value), this.#style());
  }

  /** The same for percentages and other numbers, which may have more than two decimals. */
  unmaskFloatFormat(text: string | number): number {
    return typeof text === 'number' ? text : (parseNumber(text, this.#style(), Infinity) ?? 0);
  }

  /** A stored or shown date text in the one form that every date constructor reads alike. */
  dateStringToDateIso(text: string): string {
    const [date = '', time = '00:00:00'] = text.trim().split(/[T ]/);
    const day = readTypedDay(date.replace(/^(\d{4})\/(\d{2})\//, '$1-$2-'));
    return day ? `${day}T${time}` : text;
  }

  #style(): NumberStyle {
    return numberStyle(this.#parameters.getCurrencyCode());
  }
}
