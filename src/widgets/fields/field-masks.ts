import type { MaskitoOptions } from '@maskito/core';
import { formatNumber, type NumberStyle, parseNumber } from '#core/masks/number-format';
import type { MasksService } from '#core/masks/masks.service';

/** How a kind of value stands in a field while the form holds it plain. */
export interface FieldMask {
  inputMode: 'decimal' | 'numeric' | 'tel';
  prefix?: string;
  /** The plain value of what was typed or pasted; null for nothing. */
  read: (text: string) => string | number | null;
  show: (value: string | number) => string;
  /** Guides the typing; it loads with the first field that needs it. */
  options: () => Promise<MaskitoOptions>;
}

const onlyDigits = (text: string): string => text.replace(/\D/g, '');

/** Digits with fixed signs between them; "0" stands for a digit. */
function pattern(inputMode: FieldMask['inputMode'], form: (digits: string) => string): FieldMask {
  const show = (value: string | number): string => {
    const digits = onlyDigits(String(value));
    let at = 0;
    let text = '';
    for (const sign of form(digits)) {
      if (at === digits.length) break;
      text += sign === '0' ? digits[at++] : sign;
    }
    return text;
  };
  return {
    inputMode,
    read: (text) => onlyDigits(text).slice(0, form(onlyDigits(text)).replace(/[^0]/g, '').length) || null,
    show,
    options: async () => ({ mask: ({ value }) => [...form(onlyDigits(value))].map((sign) => (sign === '0' ? /\d/ : sign)) }),
  };
}

function amount(style: NumberStyle, decimals: number, allowNegative = false, prefix = ''): FieldMask {
  return {
    inputMode: 'decimal',
    ...(prefix && { prefix }),
    read: (text) => parseNumber(text, style),
    show: (value) => {
      const number = typeof value === 'number' ? value : (parseNumber(value, style) ?? 0);
      return formatNumber(number, style, Math.max(decimals, 0));
    },
    options: async () => {
      const { maskitoNumberOptionsGenerator } = await import('@maskito/kit');
      return maskitoNumberOptionsGenerator({
        thousandSeparator: style.thousands,
        decimalSeparator: style.decimal,
        maximumFractionDigits: decimals,
        min: allowNegative ? -(10 ** style.integerDigits) : 0,
        max: 10 ** style.integerDigits - 1,
      });
    },
  };
}

/** The mask that a field names, in the agency's way of writing numbers; nothing for a plain text. */
export function fieldMask(name: string, masks: MasksService): FieldMask | undefined {
  switch (name) {
    case 'currency':
    case 'currencyNegative': {
      const style = masks.currency(name === 'currencyNegative');
      return amount(style, 2, style.allowNegative, style.prefix.trim());
    }
    case 'percentage':
      return amount(masks.currencyOptionsWithoutPrefix(), 2);
    case 'percentageWithoutDecimalLimit':
      return amount(masks.currencyOptionsWithoutPrefix(), 6);
    case 'propertyArea':
      return amount(masks.currencyOptionsWithoutPrefix(), 2);
    case 'cpf':
      return pattern('numeric', () => '000.000.000-00');
    case 'cnpj':
      return pattern('numeric', () => '00.000.000/0000-00');
    case 'phoneBr':
      return pattern('tel', (digits) => (digits.length > 10 ? '(00) 00000-0000' : '(00) 0000-0000'));
    case 'postalCode':
      return pattern('numeric', () => '00000-000');
    default:
      return undefined;
  }
}
