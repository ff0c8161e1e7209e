const digits = (text: string): string => text.replace(/\D/g, '');

/** The check digit by modulo 11: each digit counts by its weight. */
function checkDigit(numbers: string, weights: readonly number[]): number {
  const rest = weights.reduce((sum, weight, i) => sum + weight * Number(numbers[i]), 0) % 11;
  return rest < 2 ? 0 : 11 - rest;
}

const CPF_WEIGHTS = [11, 10, 9, 8, 7, 6, 5, 4, 3, 2];
const CNPJ_WEIGHTS = [6, 5, 4, 3, 2, 9, 8, 7, 6, 5, 4, 3, 2];

function hasCheckDigits(text: string, length: number, weights: readonly number[]): boolean {
  const numbers = digits(text);
  // One digit repeated passes the arithmetic and belongs to nobody.
  if (numbers.length !== length || /^(\d)\1*$/.test(numbers)) return false;
  const first = checkDigit(numbers, weights.slice(1));
  return Number(numbers[length - 2]) === first && Number(numbers[length - 1]) === checkDigit(numbers, weights);
}

/** A person's taxpayer number, with or without its points. */
export function isCpf(text: string): boolean {
  return hasCheckDigits(text, 11, CPF_WEIGHTS);
}

/** A company's taxpayer number, with or without its points. */
export function isCnpj(text: string): boolean {
  return hasCheckDigits(text, 14, CNPJ_WEIGHTS);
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
