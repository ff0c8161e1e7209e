import { plainTaxNumber } from '#core/validation/tax-number';

/** Modulo 11 check digit. The value of a letter is its ASCII code minus that of "0". */
function checkDigit(numbers: string, weights: readonly number[]): number {
  const rest = weights.reduce((sum, weight, i) => sum + weight * (numbers.charCodeAt(i) - 48), 0) % 11;
  return rest < 2 ? 0 : 11 - rest;
}

const CPF_WEIGHTS = [11, 10, 9, 8, 7, 6, 5, 4, 3, 2];
const CNPJ_WEIGHTS = [6, 5, 4, 3, 2, 9, 8, 7, 6, 5, 4, 3, 2];

function hasCheckDigits(text: string, form: RegExp, weights: readonly number[]): boolean {
  const numbers = plainTaxNumber(text);
  // Numbers with a single repeated digit have valid check digits, but are never issued.
  if (!form.test(numbers) || /^(\d)\1*$/.test(numbers)) return false;
  return numbers.endsWith(`${checkDigit(numbers, weights.slice(1))}${checkDigit(numbers, weights)}`);
}

/** With or without punctuation. */
export function isCpf(text: string): boolean {
  return hasCheckDigits(text, /^\d{11}$/, CPF_WEIGHTS);
}

/** With or without letters and punctuation. */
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
