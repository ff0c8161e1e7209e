import { brazilianPhone } from '#core/masks/phone-format';
import { plainTaxNumber } from '#core/validation/tax-number';
import { isCnpj, isCpf } from '#core/validation/validation-rules';
import type { ContactSearchType } from '../../contact';

/** A name may hold a point as well; what ends like these doesn't. */
const SITE = /^(https?:\/\/|www\.)|\.(com|net|org|gov|edu|br|pt|io|app|dev)([/:?#]|$)/i;
const FIGURES = /^[+(]?\d[\d\s().+/-]*$/;
const CNPJ_WITH_LETTERS = /^[\dA-Z]{2}\.[\dA-Z]{3}\.[\dA-Z]/i;
/** As many digits as a phone has without its area; a contact's code has fewer. */
const PHONE = 8;

/**
 * What a typed text may be, the likeliest first. Digits alone can be a phone, the beginning of a CPF or
 * CNPJ, or a contact's code; a search goes on to the next when one finds nobody.
 */
export function searchTypes(typed: string): ContactSearchType[] {
  const text = typed.trim();
  if (text.includes('@')) return ['email', 'name_begins_with'];
  if (SITE.test(text)) return ['site', 'name_begins_with'];
  if (!FIGURES.test(text) && (CNPJ_WITH_LETTERS.test(text) || isCnpj(text))) return ['cnpj', 'name_begins_with'];
  if (!FIGURES.test(text)) return ['name_begins_with'];
  const digits = text.replace(/\D/g, '');
  const document = digits.length > 11 ? 'cnpj' : 'cpf';
  // Every hundredth mobile number could be a CPF, too, so a number that is written like a phone is one.
  const isDocument = /^\d{2,3}\.\d/.test(text) || (text === digits && (isCpf(digits) || isCnpj(digits)));
  if (isDocument) return [document, 'phone_number'];
  return text === digits && digits.length < PHONE
    ? ['phone_number', document, 'name_begins_with']
    : ['phone_number', document];
}

/** The text as the search takes it: a phone without its country and carrier, a document without its points. */
export function searchText(typed: string, type: ContactSearchType): string {
  if (type === 'phone_number') return brazilianPhone(typed);
  if (type === 'cpf' || type === 'cnpj') return plainTaxNumber(typed);
  return typed.trim();
}
