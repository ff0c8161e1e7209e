import { inject, Injectable } from '@angular/core';
import { ParametersService } from '#core/agency/parameters.service';
import { UserSettingsService } from '#core/language/user-settings.service';
import { hasHalfDays } from '#core/dates/date-format';
import { readTypedDay } from '#core/dates/typed-day';
import { formatNumber, numberStyle, type NumberStyle, parseNumber } from './number-format';
import { buildPhoneMask } from './phone-format';

/** The format of a money field. */
export interface CurrencyMask extends NumberStyle {
  decimalDigits: number;
  allowNegative: boolean;
}

/** Formats money, numbers and phones for the agency's currency and the user's language, and parses them. */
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

  /** The decimal separator of the user's language, for percentages and other numbers. */
  floatDecimal(): string {
    return this.#settings.getLanguage().startsWith('pt') ? ',' : '.';
  }

  /** Whether the user's language has a 12-hour clock, such as "09:30 PM". */
  hasHalfDays(): boolean {
    return hasHalfDays(this.#settings.getLanguage());
  }

  /** Formats a phone for the user's language; '' if the text is not a phone. */
  buildPhoneMask(text: string): string {
    return buildPhoneMask(text, this.#settings.getLanguage());
  }

  /** Parses a formatted amount; returns numbers unchanged. */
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

  /** Converts a stored or displayed date to ISO format, which `new Date` reads the same way in every browser. */
  dateStringToDateIso(text: string): string {
    const [date = '', time = '00:00:00'] = text.trim().split(/[T ]/);
    const day = readTypedDay(date.replace(/^(\d{4})\/(\d{2})\//, '$1-$2-'));
    return day ? `${day}T${time}` : text;
  }

  #style(): NumberStyle {
    return numberStyle(this.#parameters.getCurrencyCode());
  }
}
