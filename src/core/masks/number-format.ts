/** Currency symbol, thousands separator and decimal separator. */
export interface NumberStyle {
  prefix: string;
  thousands: string;
  decimal: string;
  integerDigits: number;
}

const STYLES: Record<string, NumberStyle> = {
  USD: { prefix: '$ ', thousands: ',', decimal: '.', integerDigits: 10 },
  BRL: { prefix: 'R$ ', thousands: '.', decimal: ',', integerDigits: 12 },
  EUR: { prefix: '€ ', thousands: '.', decimal: ',', integerDigits: 10 },
};

/** The dollar's style for unknown currencies. */
export function numberStyle(currency: string): NumberStyle {
  return STYLES[currency] ?? STYLES['USD']!;
}

/** Groups the digits of a whole number: "1234567" becomes "1.234.567". */
export function groupThousands(digits: string, separator: string): string {
  return digits.replace(/\B(?=(\d{3})+$)/g, separator);
}

/** 1234.5 becomes "1.234,50" in reais. */
export function formatNumber(
  value: number,
  { thousands, decimal }: Pick<NumberStyle, 'thousands' | 'decimal'>,
  decimals = 2,
): string {
  const rounded = value.toFixed(decimals);
  const [whole = '', cents] = rounded.replace('-', '').split('.');
  return `${Number(rounded) < 0 ? '-' : ''}${groupThousands(whole, thousands)}${cents ? decimal + cents : ''}`;
}

/** The first number in a text. Spaces may separate thousands, and a unit may follow, as in "85,5 m2". */
const AMOUNT = /(?:\d(?:[.,]|\s(?=\d{3}(?!\d)))?|[.,](?=\d))+/;
/** "mil" and "milhão", as in "350 mil" or "1,2 milhão". */
const MULTIPLES: [RegExp, number][] = [
  [/^\s*mil\b/i, 1e3],
  [/^\s*(?:mi|milh(?:ão|ões))(?![\p{L}\d])/iu, 1e6],
];

const GROUPED = /^[1-9]\d{0,2}([.,])\d{3}(\1\d{3})*$/;

/**
 * Reads a typed or pasted number: "R$ 1.234,56", "1234.56" and "1,234.56" are the same amount.
 *
 * The last separator starts the decimals, unless it separates thousands. It does so if only one kind of separator is
 * used, and exactly three digits follow each. With a single group, as in "1.234", the style must also use this
 * separator for thousands, or the value can't have three decimals.
 */
export function parseNumber(text: string, { thousands }: Pick<NumberStyle, 'thousands'>, decimals = 2): number | null {
  const found = AMOUNT.exec(text);
  if (!found) return null;
  const [before, behind] = [text.slice(0, found.index), text.slice(found.index + found[0].length)];
  const digits = found[0].replace(/\s/g, '').replace(/[.,]+$/, '');
  const [, separator] = GROUPED.exec(digits) ?? [];
  const severalGroups = digits.split(/[.,]/).length > 2;
  const isWhole =
    !!separator && (severalGroups || separator === thousands || (decimals < 3 && (!!thousands || !decimals)));
  const last = isWhole ? -1 : Math.max(digits.lastIndexOf('.'), digits.lastIndexOf(','));
  const whole = (last < 0 ? digits : digits.slice(0, last)).replace(/[.,]/g, '') || '0';
  const times = MULTIPLES.find(([word]) => word.test(behind))?.[1] ?? 1;
  const value = Number((Number(`${whole}.${last < 0 ? '0' : digits.slice(last + 1)}`) * times).toPrecision(15));
  return /[-\u2212]/.test(before) && value ? -value : value;
}

/** Digits with signs between them, such as the registration number "12.345-6". */
export const isNumberText = (text: string): boolean => /^[\d._-]+$/.test(text);
