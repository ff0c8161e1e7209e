import { brazilianPhone } from '#core/masks/phone-format';
import { plainTaxNumber } from '#core/validation/tax-number';
import { isCnpj, isCpf } from '#core/validation/validation-rules';
import type { ContactSearchType } from '../../contact';

/** Names may contain a point too, so only known endings count as a site. */
const SITE = /^(https?:\/\/|www\.)|\.(com|net|org|gov|edu|br|pt|io|app|dev)([/:?#]|$)/i;
const FIGURES = /^[+(]?\d[\d\s().+/-]*$/;
const CNPJ_WITH_LETTERS = /^[\dA-Z]{2}\.[\dA-Z]{3}\.[\dA-Z]/i;
/** Length of a phone without its area code. Contact codes are shorter. */
const PHONE = 8;

/**
 * The possible types of a search text, the most likely first. Digits can be a phone, the beginning of a CPF or CNPJ, or
 * a contact's code. The search tries the next type if one finds no contact.
 */
export function searchTypes(typed: string): ContactSearchType[] {
  const text = typed.trim();
  if (text.includes('@')) return ['email', 'name_begins_with'];
  if (SITE.test(text)) return ['site', 'name_begins_with'];
  if (!FIGURES.test(text) && (CNPJ_WITH_LETTERS.test(text) || isCnpj(text))) return ['cnpj', 'name_begins_with'];
  if (!FIGURES.test(text)) return ['name_begins_with'];
  const digits = text.replace(/\D/g, '');
  const document = digits.length > 11 ? 'cnpj' : 'cpf';
  // One in a hundred mobile numbers is also a valid CPF, so a number formatted as a phone is a phone.
  const isDocument = /^\d{2,3}\.\d/.test(text) || (text === digits && (isCpf(digits) || isCnpj(digits)));
  if (isDocument) return [document, 'phone_number'];
  return text === digits && digits.length < PHONE
    ? ['phone_number', document, 'name_begins_with']
    : ['phone_number', document];
}

/** Normalizes the text: a phone without country and carrier code, a document without punctuation. */
export function searchText(typed: string, type: ContactSearchType): string {
  if (type === 'phone_number') return brazilianPhone(typed);
  if (type === 'cpf' || type === 'cnpj') return plainTaxNumber(typed);
  return typed.trim();
}
