import { digitsOf } from '#core/texts/digits';
import { searchWords } from '#core/texts/search-words';
import type { PhoneEntry } from '#core/user/user-profile';
import { plainTaxNumber } from '#core/validation/tax-number';

/** What a search compares. The index keeps `wordsOfContact`. */
export interface SearchedContact {
  name: string;
  code: string;
  /** Values of the configurable fields, by field key. */
  values: Record<string, unknown>;
}

/** Texts with more digits can't be a contact's code; with fewer, they match too many phones. */
const LONGEST_CODE = 7;
const SHORTEST_PHONE = 3;
/** Captures the last eight digits: older notes may lack the country, the area code and the ninth digit of mobiles. */
const WHOLE_PHONE = /^(?:(?:55)?[1-9]{2})?9?(\d{8})$/;

const listOf = <T>(value: unknown): T[] => (Array.isArray(value) ? value : []);
const backwards = (digits: string): string => [...digits].reverse().join('');
const siteOf = (text: unknown): string => String(text ?? '').replace(/^(https?:\/\/)?(www\.)?/i, '');

/** All ways to write the number: with and without country and area code, and without the ninth digit. */
export function formsOfPhone({ country_code, number }: PhoneEntry): string[] {
  const [country, local] = [digitsOf(country_code), digitsOf(number)];
  const short = local.slice(2);
  const withoutNinth = short.length === 9 ? short.slice(1) : '';
  // Some countries write a leading zero that is left out after the country code.
  const fromAbroad = local.startsWith('0') ? country + local.slice(1) : '';
  return [country + local, local, short, withoutNinth, fromAbroad].filter(Boolean);
}

/**
 * The words of the search index. A search matches the beginning of words, so phones are also stored reversed to match
 * their end.
 */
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

/** A contact is found if it has all words of one of these texts. An empty list finds no contact. */
export function wantedWords(type: string | undefined, text: string): string[] {
  switch (type) {
    case 'phone_number':
      return wantedPhone(digitsOf(text));
    case 'cpf':
    case 'cnpj': {
      const document = plainTaxNumber(text);
      // One in a hundred mobile numbers is also a valid CPF.
      return document ? [`document:${document}`, ...(type === 'cpf' ? wantedPhone(document) : [])] : [];
    }
    case 'site':
      // Some firms are named like their site.
      return siteOf(text).trim() ? [`site:${siteOf(text).trim()}`, text] : [];
    default:
      return searchWords(text).length ? [text.trim().replace(/^@/, '')] : [];
  }
}

function wantedPhone(digits: string): string[] {
  if (digits.length < SHORTEST_PHONE) return digits ? [digits] : [];
  const forms = new Set([digits, WHOLE_PHONE.exec(digits)?.[1] ?? digits]);
  const found = [...forms].flatMap((form) => [`phone:${form}`, `phone-end:${backwards(form)}`]);
  found.push(`document:${digits}`);
  // A few digits may also be a contact's code, or begin a name.
  return digits.length > LONGEST_CODE ? found : [...found, digits];
}

export function matchesSearch(contact: SearchedContact, type: string | undefined, text: string): boolean {
  const wanted = wantedWords(type, text);
  const words = wanted.length ? wordsOfContact(contact) : [];
  return wanted.some((all) => searchWords(all).every((one) => words.some((word) => word.startsWith(one))));
}
