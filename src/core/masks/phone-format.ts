import { fillForm } from './typing';

type Cut = (phone: string) => string;

/** Formats of phones with ten and with eleven digits, by language. */
const FORMS: Record<string, [ten: Cut, eleven: Cut]> = {
  'pt-BR': [
    (p) => `(${p.slice(0, 2)}) ${p.slice(2, 6)}-${p.slice(6)}`,
    (p) => `(${p.slice(0, 2)}) ${p.slice(2, 7)}-${p.slice(7)}`,
  ],
  'en-US': same((p) => `(${p.slice(0, 3)}) ${p.slice(3, 7)}-${p.slice(7)}`),
  'pt-PT': same((p) => `${p.slice(0, 3)} ${p.slice(3, 7)} ${p.slice(7)}`),
  'it-IT': [(p) => `${p.slice(0, 2)} ${p.slice(2, 6)}.${p.slice(6)}`, (p) => `${p.slice(0, 4)}.${p.slice(4)}`],
  'es-ES': same((p) => `${p.slice(0, 2)} ${p.slice(2, 4)} ${p.slice(4, 7)} ${p.slice(7, 9)} ${p.slice(9)}`),
  'fr-FR': same((p) => `${p[0]} ${p[1]} ${p.slice(2, 4)} ${p.slice(4, 6)} ${p.slice(6, 8)} ${p.slice(8)}`),
  'lu-LU': same((p) => `${p.slice(0, 3)} ${p.slice(3, 6)} ${p.slice(6)}`),
  'gb-GB': [
    (p) => `${p.slice(0, 4)} ${p.slice(4, 7)} ${p.slice(7)}`,
    (p) => `${p.slice(0, 2)} ${p.slice(2, 6)} ${p.slice(6, 9)} ${p.slice(9)}`,
  ],
};

function same(cut: Cut): [Cut, Cut] {
  return [cut, cut];
}

export function buildPhoneMask(text: string, language: string): string {
  if (text.length < 10 || text.length > 11 || !isNumericValue(text)) return '';
  return FORMS[language]?.[text.length - 10]?.(text) ?? '';
}

/** Whether the value is a number or the text of one. */
export function isNumericValue(value: unknown): boolean {
  if (typeof value === 'number') return Number.isFinite(value);
  return typeof value === 'string' && value.trim() !== '' && Number.isFinite(Number(value));
}

/**
 * Area code and number of a Brazilian phone. Removes the country code, which WhatsApp copies, and the zero and carrier
 * code of a long-distance call.
 */
export function brazilianPhone(text: string): string {
  return text.replace(/\D/g, '').replace(/^(?:(?:00)?55|0(?:\d{2})?)(?=[1-9]{2}\d{8,9}$)/, '');
}

/** Formats of Brazilian numbers by their count of digits. The short ones have no area code. */
const BRAZILIAN: Record<number, string> = {
  8: '0000-0000',
  9: '00000-0000',
  10: '(00) 0000-0000',
  11: '(00) 00000-0000',
};

/** A stored number as lists show it: Brazilian numbers are formatted, others stay as they are stored. */
export function writePhone(number: string, countryCode: string): string {
  const digits = number.replace(/\D/g, '');
  const form = /^0[3589]00\d{7}$/.test(digits) ? '0000 000 0000' : BRAZILIAN[digits.length];
  return countryCode === '+55' && form && !/[+\p{L}]/u.test(number) ? fillForm(form, digits) : number;
}
