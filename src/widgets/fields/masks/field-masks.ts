import { isDay, partsOf } from '#core/dates/day';
import { readTypedDay } from '#core/dates/typed-day';
import { readTypedTime, writeTime } from '#core/dates/typed-time';
import type { MasksService } from '#core/masks/masks.service';
import { formatNumber, isNumberText, parseNumber } from '#core/masks/number-format';
import { isCnpjLike, plainTaxNumber, writeTaxNumber } from '#core/validation/tax-number';
import {
  type AmountForm,
  amountTyping,
  dayTyping,
  fillForm,
  formTyping,
  roomIn,
  timeTyping,
  type Typing,
} from '#core/masks/typing';

/** Converts between the plain value of a form and the formatted text in the field. */
export interface FieldMask {
  inputMode: 'decimal' | 'numeric' | 'tel' | 'text';
  prefix?: string;
  /** The plain value of a typed or pasted text; null if it has none. */
  read: (text: string) => string | number | null;
  show: (value: string | number) => string;
  /** Without it, the text stays as typed until the user leaves the field. */
  typing?: Typing;
  /** Called when the field gets the focus. */
  prepare?: () => void;
  /** Whether the text is incomplete. It has no value until the user leaves the field. */
  unfinished?: (text: string) => boolean;
  /** The translation key of the error for a text without a value. */
  fault?: string;
}

/** A CNPJ, or a CPF as well. Shows the keyboard with letters, because a CNPJ may contain them. */
function taxNumber(formFor: (plain: string) => string): FieldMask {
  const plain = (text: string): string => text.replace(/[^\dA-Z]/gi, '').toUpperCase();
  return {
    inputMode: 'text',
    read: (text) => plainTaxNumber(text) || null,
    show: (value) =>
      /^\d+$/.test(String(value)) ? fillForm(formFor(String(value)), String(value)) : writeTaxNumber(value),
    typing: formTyping(formFor, plain, /[\dA-Z]/),
  };
}

/** Digits with fixed separators. Shows stored texts that don't fit unchanged. */
function digits(formFor: (digits: string) => string): FieldMask {
  const plain = (text: string): string => text.replace(/\D/g, '');
  return {
    inputMode: 'numeric',
    read: (text) => plain(text) || null,
    show: (value) => {
      const text = plain(String(value));
      const fits = text && text.length <= roomIn(formFor(text)) && !/\p{L}/u.test(String(value));
      return fits ? fillForm(formFor(text), text) : String(value);
    },
    typing: formTyping(formFor),
  };
}

const CPF_FORM = '000.000.000-00';
const CNPJ_FORM = '00.000.000/0000-00';

interface AmountMask extends AmountForm {
  prefix?: string;
  /** Always shows the cents. */
  fixed?: boolean;
}

function amount(mask: AmountMask): FieldMask {
  const { thousands, decimal, decimals, allowNegative, prefix = '', fixed } = mask;
  return {
    // Some number keyboards of phones lack the minus sign, so use the text keyboard where negative amounts are common.
    inputMode: allowNegative && fixed ? 'text' : decimals ? 'decimal' : 'numeric',
    prefix: prefix.trim(),
    read: (text) => {
      const value = parseNumber(text, { thousands }, decimals);
      return value === null ? null : Number((allowNegative ? value : Math.abs(value)).toFixed(decimals));
    },
    show: (value) => {
      const number = typeof value === 'number' ? value : parseNumber(value, { thousands }, decimals);
      if (number === null) return String(value);
      const text = formatNumber(number, { thousands, decimal }, decimals);
      return fixed || !decimals ? text : text.replace(/0+$/, '').replace(/[.,]$/, '');
    },
    typing: amountTyping(mask),
  };
}

const day: FieldMask = {
  inputMode: 'numeric',
  read: (text) => readTypedDay(text),
  show: (value) => {
    const text = String(value).slice(0, 10);
    if (!isDay(text)) return String(value);
    const { year, month, day } = partsOf(text);
    return [String(day).padStart(2, '0'), String(month).padStart(2, '0'), String(year).padStart(4, '0')].join('/');
  },
  typing: dayTyping,
  // "01/03/20" may be a date in 2020 or the start of one in 2026.
  unfinished: (text) => text.length < 10,
  fault: 'date_invalid',
};

const time = (hasHalves: boolean): FieldMask => ({
  inputMode: hasHalves ? 'text' : 'numeric',
  read: readTypedTime,
  show: (value) => writeTime(String(value), hasHalves),
  typing: timeTyping(hasHalves),
  // "12:30" may still get its "PM".
  unfinished: (text) => text.length < (hasHalves ? 8 : 5),
  fault: 'time_invalid',
});

const signsOfNumbers: Typing = ({ text, caret }) => {
  const clean = (part: string): string => part.replace(/[^\d.,-]/g, '');
  return { text: clean(text), caret: clean(text.slice(0, caret)).length };
};

/**
 * A whole number, or a text of digits and signs. "12.000" is a number, "12.345-6" and "007" stay as typed, and "2,5" is
 * refused. In English, comma and point change places.
 */
const numberText = (thousands: string): FieldMask => ({
  // The number keyboards of some phones have no signs.
  inputMode: 'text',
  read: (text) => {
    const typed = text.trim();
    const isGrouped = (thousands === '.' ? /^-?[1-9]\d{0,2}(\.\d{3})+$/ : /^-?[1-9]\d{0,2}(,\d{3})+$/).test(typed);
    const digits = isGrouped ? typed.replaceAll(thousands, '') : typed;
    const number = Number(digits);
    if (Number.isSafeInteger(number) && String(number) === digits) return number;
    const isDecimal = thousands === ',' && /^-?\d+\.\d+$/.test(typed);
    return isNumberText(typed) && !isDecimal ? typed : null;
  },
  show: String,
  fault: 'number_not_whole',
});

/** The mask with this name, in the formats of the agency and the user; undefined for plain text. */
export function fieldMask(name: string, masks: MasksService): FieldMask | undefined {
  const plain = { thousands: '', decimal: masks.floatDecimal(), allowNegative: false };
  const grouped = {
    thousands: plain.decimal === ',' ? '.' : ',',
    decimal: plain.decimal,
    integerDigits: 12,
    decimals: 4,
    allowNegative: true,
  };
  const swappable = (mask: AmountMask): AmountMask => ({ ...mask, swapped: mask.decimal !== plain.decimal });
  switch (name) {
    case 'currency':
    case 'currencyNegative':
      return amount(swappable({ ...masks.currency(name === 'currencyNegative'), decimals: 2, fixed: true }));
    case 'percentage':
    case 'percentageDay':
      // Interest per day needs four decimals: 1 % a month is 0.0333 % a day.
      return amount({ ...plain, integerDigits: 3, decimals: 4 });
    case 'percentageWithoutDecimalLimit':
      return amount({ ...plain, integerDigits: 3, decimals: 10 });
    case 'propertyArea':
      return amount(swappable({ thousands: '.', decimal: ',', integerDigits: 12, decimals: 2, allowNegative: false }));
    case 'number':
    case 'numberNegative':
      return amount({ ...plain, integerDigits: 15, decimals: 4, allowNegative: name === 'numberNegative' });
    case 'wholeNumber':
      return amount({ ...plain, integerDigits: 9, decimals: 0 });
    case 'integer':
      // Shows no thousands separators, because the number may be a year, but reads "12.000" as 12000. Keeps a typed
      // "2,5", so that the field can ask for a whole number.
      return {
        ...amount({ ...plain, integerDigits: 15, decimals: 4, allowNegative: true }),
        read: amount(grouped).read,
        typing: signsOfNumbers,
      };
    case 'numberText':
      return numberText(grouped.thousands);
    case 'decimal':
      return amount(grouped);
    case 'days':
      return amount({ ...plain, integerDigits: 3, decimals: 0 });
    case 'cpf':
      return digits(() => CPF_FORM);
    case 'cnpj':
      return taxNumber(() => CNPJ_FORM);
    case 'cpfCnpj':
      return taxNumber((plain) => (isCnpjLike(plain) ? CNPJ_FORM : CPF_FORM));
    case 'postalCode':
      return digits(() => '00000-000');
    case 'date':
      return day;
    case 'time':
      return time(masks.hasHalfDays());
    default:
      return undefined;
  }
}
