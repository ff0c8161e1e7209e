import { brazilianPhone } from '#core/masks/phone-format';
import { plainTaxNumber } from '#core/validation/tax-number';
import { isCnpj, isCpf } from '#core/validation/validation-rules';
import type { ContactSearchType } from '../../contact';

/** Names may contain a point too, so only known endings count as a site. */
const SITE = /^(https?:\/\/|www\.)|\.(com|net|org|gov|edu|br|pt|io|app|dev)([/:?#]|$)/i;
const CNPJ_WITH_LETTERS = /^[\dA-Z]{2}\.[\dA-Z]{3}\.[\dA-Z]/i;

/** The type of a search text. A few digits count as a phone; the search also finds the code or document they begin. */
export function getSearchType(typed: string): ContactSearchType {
  const text = typed.trim();
  if (text.includes('@')) return 'email';
  if (SITE.test(text)) return 'site';
  // Copied phones may have other signs than those on the keyboard.
  const digits = text.replace(/[^a-z\d]/gi, '');
  if (!/^\d+$/.test(digits)) return CNPJ_WITH_LETTERS.test(text) || isCnpj(text) ? 'cnpj' : 'name_begins_with';
  // One in a hundred mobile numbers is also a valid CPF, so a number formatted as a phone is a phone.
  const isDocument = /^\d{2,3}\.\d/.test(text) || (text === digits && (isCpf(digits) || isCnpj(digits)));
  if (!isDocument) return 'phone_number';
  return digits.length > 11 ? 'cnpj' : 'cpf';
}

/** Normalizes the text: a phone without country and carrier code, a document without punctuation. */
export function searchText(typed: string, type: ContactSearchType): string {
  if (type === 'phone_number') return brazilianPhone(typed);
  if (type === 'cpf' || type === 'cnpj') return plainTaxNumber(typed);
  return typed.trim();
}
