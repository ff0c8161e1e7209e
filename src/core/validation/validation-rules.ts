import { plainTaxNumber } from '#core/validation/tax-number';

/** The check digit by modulo 11: each sign counts by its weight, letters by their place behind the digits in ASCII. */
function checkDigit(numbers: string, weights: readonly number[]): number {
  const rest = weights.reduce((sum, weight, i) => sum + weight * (numbers.charCodeAt(i) - 48), 0) % 11;
  return rest < 2 ? 0 : 11 - rest;
}

const CPF_WEIGHTS = [11, 10, 9, 8, 7, 6, 5, 4, 3, 2];
const CNPJ_WEIGHTS = [6, 5, 4, 3, 2, 9, 8, 7, 6, 5, 4, 3, 2];

function hasCheckDigits(text: string, form: RegExp, weights: readonly number[]): boolean {
  const numbers = plainTaxNumber(text);
  // One digit repeated passes the arithmetic and belongs to nobody.
  if (!form.test(numbers) || /^(\d)\1*$/.test(numbers)) return false;
  return numbers.endsWith(`${checkDigit(numbers, weights.slice(1))}${checkDigit(numbers, weights)}`);
}

/** A person's taxpayer number, with or without its points. */
export function isCpf(text: string): boolean {
  return hasCheckDigits(text, /^\d{11}$/, CPF_WEIGHTS);
}

/** A company's taxpayer number, of digits alone or with letters, with or without its points. */
export function isCnpj(text: string): boolean {
  return hasCheckDigits(text, /^[\dA-Z]{12}\d{2}$/, CNPJ_WEIGHTS);
}

export function isEmail(text: string): boolean {
  return /^[^\s@,;<>()"]+@[^\s@,;<>()".]+(\.[^\s@,;<>()".]+)+$/.test(text);
}

export function isUrl(text: string): boolean {
  try {
    const { protocol, hostname } = new URL(/^[a-z]+:\/\//i.test(text) ? text : `https://${text}`);
    return ['http:', 'https:'].includes(protocol) && hostname.includes('.');
  } catch {
    return false;
  }
}
