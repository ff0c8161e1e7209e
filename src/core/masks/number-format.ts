/** How an amount is written: in front of it, between thousands and before the cents. */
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

/** Any other currency is written like the dollar. */
export function numberStyle(currency: string): NumberStyle {
  return STYLES[currency] ?? STYLES['USD']!;
}

/** The digits of a whole number with a separator between thousands. */
export function groupThousands(digits: string, separator: string): string {
  return digits.replace(/\B(?=(\d{3})+$)/g, separator);
}

/** The amount with its separators: 1234.5 becomes "1.234,50" in reais. */
export function formatNumber(value: number, { thousands, decimal }: Pick<NumberStyle, 'thousands' | 'decimal'>, decimals = 2): string {
  const rounded = value.toFixed(decimals);
  const [whole = '', cents] = rounded.replace('-', '').split('.');
  return `${Number(rounded) < 0 ? '-' : ''}${groupThousands(whole, thousands)}${cents ? decimal + cents : ''}`;
}

const GROUPED = /^[1-9]\d{0,2}([.,])\d{3}(\1\d{3})*$/;

/**
 * The number that a person means by what they typed or pasted: "R$ 1.234,56", "1234.56" and
 * "1,234.56" are the same amount. One kind of separator before groups of exactly three digits
 * divides thousands; for a single such group that holds only where the style writes thousands so, or
 * where the value can't have three decimals. In any other place the last separator begins the decimals.
 */
export function parseNumber(text: string, { thousands }: Pick<NumberStyle, 'thousands'>, decimals = 2): number | null {
  const plain = text.replace(/\u2212/g, '-').replace(/[^\d.,-]/g, '');
  const digits = plain.replace(/-/g, '').replace(/[.,]+$/, '');
  if (!/\d/.test(digits)) return null;
  const [, separator] = GROUPED.exec(digits) ?? [];
  const severalGroups = digits.split(/[.,]/).length > 2;
  const isWhole = !!separator && (severalGroups || separator === thousands || (!!thousands && decimals < 3));
  const last = isWhole ? -1 : Math.max(digits.lastIndexOf('.'), digits.lastIndexOf(','));
  const whole = (last < 0 ? digits : digits.slice(0, last)).replace(/[.,]/g, '') || '0';
  const value = Number(`${whole}.${last < 0 ? '0' : digits.slice(last + 1)}`);
  return plain.startsWith('-') && value ? -value : value;
}
