import { digitsOf } from '#core/texts/digits';
import { searchWords } from '#core/texts/search-words';
import type { PhoneEntry } from '#core/user/user-profile';
import { plainTaxNumber } from '#core/validation/tax-number';

/**
 * What a search sees of a contact. The server keeps the words of `wordsOfContact` in an index, the device
 * compares them one by one; both find the contacts that have a word for each of the wanted ones.
 */
export interface SearchedContact {
  name: string;
  code: string;
  /** What the configurable fields hold, by field. */
  values: Record<string, unknown>;
}

/** More digits than this are no contact's code, and fewer no part of a phone that tells one from others. */
const LONGEST_CODE = 7;
const SHORTEST_PHONE = 3;
/** Without its country and area, which older notes lack, and without the ninth digit of mobiles. */
const WHOLE_PHONE = /^(?:(?:55)?[1-9]{2})?9?(\d{8})$/;

const listOf = <T>(value: unknown): T[] => (Array.isArray(value) ? value : []);
const backwards = (digits: string): string => [...digits].reverse().join('');
const siteOf = (text: unknown): string => String(text ?? '').replace(/^(https?:\/\/)?(www\.)?/i, '');

/** The ways in which people write a number: with and without its country and area, and without the ninth digit. */
export function formsOfPhone({ country_code, number }: PhoneEntry): string[] {
  const [country, local] = [digitsOf(country_code), digitsOf(number)];
  const short = local.slice(2);
  const withoutNinth = short.length === 9 ? short.slice(1) : '';
  // From abroad nobody dials the zero that some countries put first.
  const fromAbroad = local.startsWith('0') ? country + local.slice(1) : '';
  return [country + local, local, short, withoutNinth, fromAbroad].filter(Boolean);
}

/** Everything that a contact is found by. A search matches the beginnings; the end of a phone stands backwards. */
export function wordsOfContact({ name, code, values }: SearchedContact): string[] {
  const phones = listOf<PhoneEntry>(values['phone']).map(formsOfPhone);
  const documents = [values['cpf'], values['cnpj']].map(plainTaxNumber).filter(Boolean);
  const site = siteOf(values['site']);
  return [
    name,
    code,
    ...listOf<string>(values['email']).flatMap((email) => [email, email.split('@')[1] ?? '']),
    ...phones.flat().map((form) => `phone:${form}`),
    ...phones.flatMap(([whole]) => (whole ? `phone-end:${backwards(whole)}` : [])),
    ...documents.map((document) => `document:${document}`),
    site && `site:${site}`,
  ].flatMap(searchWords);
}

/** What a search looks for: a contact that has all words of one of these texts is found. None finds nobody. */
export function wantedWords(type: string | undefined, text: string): string[] {
  switch (type) {
    case 'phone_number':
      return wantedPhone(digitsOf(text));
    case 'cpf':
    case 'cnpj':
      return plainTaxNumber(text) ? [`document:${plainTaxNumber(text)}`] : [];
    case 'site':
      return siteOf(text).trim() ? [`site:${siteOf(text).trim()}`] : [];
    default:
      return searchWords(text).length ? [text.trim().replace(/^@/, '')] : [];
  }
}

function wantedPhone(digits: string): string[] {
  if (digits.length < SHORTEST_PHONE) return digits ? [digits] : [];
  const forms = new Set([digits, WHOLE_PHONE.exec(digits)?.[1] ?? digits]);
  const found = [...forms].flatMap((form) => [`phone:${form}`, `phone-end:${backwards(form)}`]);
  // A few digits may as well be a contact's code, or begin a name.
  return digits.length > LONGEST_CODE ? found : [...found, digits];
}

export function matchesSearch(contact: SearchedContact, type: string | undefined, text: string): boolean {
  const wanted = wantedWords(type, text);
  const words = wanted.length ? wordsOfContact(contact) : [];
  return wanted.some((all) => searchWords(all).every((one) => words.some((word) => word.startsWith(one))));
}
