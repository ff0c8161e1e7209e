/*
 * Checks how amounts are read from loosely written text and written back. Each reading row names a
 * style, since the same text can mean different values: "1,234" is 1234 in reais but 1.234 as a
 * percentage.
 */
import { formatNumber, numberStyle, parseNumber } from './number-format';

describe('amounts', () => {
  const real = numberStyle('BRL');
  const dollar = numberStyle('USD');
  // Without a thousands separator, a single separator starts the decimals even if three digits
  // follow.
  const percentage = { thousands: '' };

  it.each([
    ['R$ 1.234,56', real, 1234.56],
    ['1234.56', real, 1234.56],
    ['1,234.56', real, 1234.56],
    ['1.234', real, 1234],
    ['1,234', real, 1234],
    ['1.234.567', real, 1234567],
    ['1.234.5', real, 1234.5],
    ['R$\u00a01.250.000,00', real, 1250000],
    ['12,5', real, 12.5],
    ['12.5', real, 12.5],
    ['12,', real, 12],
    ['-5,00', real, -5],
    ['R$ \u22125,00', real, -5],
    ['-0', real, 0],
    ['85,5 m2', real, 85.5],
    ['R$ 350 mil', real, 350000],
    ['1,2 milhão', real, 1200000],
    ['1 234 567,89', real, 1234567.89],
    ['3 quartos, 2 vagas', real, 3],
    [',5', real, 0.5],
    ['1,234', dollar, 1234],
    ['$ 1,234.50', dollar, 1234.5],
    ['1234,5', dollar, 1234.5],
    ['0.033', percentage, 0.033],
    ['1,234', percentage, 1.234],
    ['', real, null],
    ['R$', real, null],
  ])('reads %j', (text, style, value) => {
    // `toBe` tells 0 from -0, so "-0" passes only because the parser leaves a zero without its
    // sign.
    expect(parseNumber(text, style)).toBe(value);
  });

  it('writes them with the separators of the currency', () => {
    expect(formatNumber(1234567.5, real)).toBe('1.234.567,50');
    expect(formatNumber(-1234.5, dollar)).toBe('-1,234.50');
    // The sign is taken from the rounded text: "-0.00" isn't below zero, so no minus is written.
    expect(formatNumber(-0.001, real)).toBe('0,00');
    // An unknown currency gets the very same object, not a copy.
    expect(numberStyle('CHF')).toBe(dollar);
  });
});
