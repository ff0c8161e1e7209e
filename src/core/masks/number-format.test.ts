import { formatNumber, numberStyle, parseNumber } from './number-format';

describe('amounts', () => {
  const real = numberStyle('BRL');
  const dollar = numberStyle('USD');

  it.each([
    ['R$ 1.234,56', real, 1234.56],
    ['1234.56', real, 1234.56],
    ['1,234.56', real, 1234.56],
    ['1.234', real, 1234],
    ['1.234.567', real, 1234567],
    ['12,5', real, 12.5],
    ['12.5', real, 12.5],
    ['-5,00', real, -5],
    ['1,234', dollar, 1234],
    ['$ 1,234.50', dollar, 1234.5],
    ['', real, null],
    ['R$', real, null],
  ])('reads %j', (text, style, value) => {
    expect(parseNumber(text, style)).toBe(value);
  });

  it('writes them with the separators of the currency', () => {
    expect(formatNumber(1234567.5, real)).toBe('1.234.567,50');
    expect(formatNumber(-1234.5, dollar)).toBe('-1,234.50');
    expect(numberStyle('CHF')).toBe(dollar);
  });
});
