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

/** The amount with its separators: 1234.5 becomes "1.234,50" in reais. */
export function formatNumber(value: number, { thousands, decimal }: NumberStyle, decimals = 2): string {
  const [whole = '', cents] = Math.abs(value).toFixed(decimals).split('.');
  const grouped = whole.replace(/\B(?=(\d{3})+$)/g, thousands);
  return `${value < 0 ? '-' : ''}${grouped}${cents ? decimal + cents : ''}`;
}

/**
 * The number that a person means by what they typed or pasted: "R$ 1.234,56", "1234.56" and
 * "1,234.56" are the same amount. A single separator before exactly three digits groups thousands
 * where that is the style's way, else it begins the cents.
 */
export function parseNumber(text: string, { thousands, decimal }: Pick<NumberStyle, 'thousands' | 'decimal'>): number | null {
  const plain = text.replace(/[^\d.,-]/g, '');
  const digits = plain.replace(/-/g, '');
  if (!/\d/.test(digits)) return null;
  const last = Math.max(digits.lastIndexOf('.'), digits.lastIndexOf(','));
  const sign = digits[last];
  const separators = digits.match(/[.,]/g) ?? [];
  const mixed = new Set(separators).size === 2;
  const groups = separators.length > 1 && !mixed;
  const isDecimal = last >= 0 && !groups && (mixed || sign === decimal || !(sign === thousands && digits.length - last === 4));
  const whole = (isDecimal ? digits.slice(0, last) : digits).replace(/[.,]/g, '') || '0';
  const value = Number(`${whole}.${isDecimal ? digits.slice(last + 1) || '0' : '0'}`);
  return plain.startsWith('-') ? -value : value;
}
