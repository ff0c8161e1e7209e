import { findField } from '#core/fields/custom-field';
import type { PhoneEntry } from '#core/user/user-profile';
import type { Contact, PixKey, PixKeyType } from '../../contact';
import { plainTaxNumber, writeTaxNumber } from '#core/validation/tax-number';
import { documentNumber } from '../../contact-fields';

export const pixKeyTypes: readonly PixKeyType[] = ['phone', 'email', 'cpf_cnpj', 'key_random'];

/** The contact's own document, phone or e-mail address, as a Pix key. */
function knownKey(contact: Contact, type: PixKeyType): string {
  const phones = findField(contact.fields, 'phone', 'group_contact')?.value as PhoneEntry[] | null | undefined;
  switch (type) {
    case 'cpf_cnpj':
      return writeTaxNumber(documentNumber(contact));
    case 'email':
      return contact.email;
    case 'phone':
      return phones?.[0]?.number ?? '';
    case 'key_random':
      return '';
  }
}

/** Changes the type of a key, and fills it from the contact's data if possible. */
export function withPixKeyType(entry: PixKey, type: PixKeyType, contact: Contact): PixKey {
  const known = knownKey(contact, type);
  const keeps = type === 'cpf_cnpj' || type === 'phone';
  return { ...entry, pix_key_type: type, pix_key: keeps ? known || entry.pix_key : known };
}

/** Types of new keys, in this order. */
const SUGGESTED: readonly PixKeyType[] = ['cpf_cnpj', 'phone', 'email'];

/** A new key of the first type that isn't in the list, because repeated keys can't be saved. */
export function newPixKey(keys: readonly PixKey[], contact: Contact): PixKey {
  const type = SUGGESTED.find((kind) => !keys.some((key) => key.pix_key_type === kind)) ?? 'key_random';
  return withPixKeyType({ pix_key: '', pix_key_type: type, default: !keys.length }, type, contact);
}

/** Updates a key from the contact's data, if they have one. */
export function refilled(entry: PixKey, contact: Contact): PixKey {
  return { ...entry, pix_key: knownKey(contact, entry.pix_key_type) || entry.pix_key };
}

/** Makes exactly one key the default: the first marked one, else the first. */
export function withDefaultKey(keys: readonly PixKey[]): PixKey[] {
  const at = Math.max(
    0,
    keys.findIndex((key) => key.default),
  );
  return keys.map((key, i) => ({ ...key, default: i === at }));
}

/**
 * For a list that was merged from the user's keys and a colleague's `latest`. If both have chosen another default than
 * `before`, the user's counts.
 */
export function withOneDefault(
  keys: readonly PixKey[],
  own: readonly PixKey[],
  before: readonly PixKey[],
  latest: readonly PixKey[],
): PixKey[] {
  const defaultOf = (list: readonly PixKey[]): string | undefined => list.find((key) => key.default)?.pix_key;
  const chosen = defaultOf(own) === defaultOf(before) ? defaultOf(latest) : defaultOf(own);
  const isKept = keys.some(({ pix_key }) => pix_key === chosen);
  return withDefaultKey(isKept ? keys.map((key) => ({ ...key, default: key.pix_key === chosen })) : keys);
}

/** Prepares the keys for saving: trims them and removes empty ones. */
export function preparePixKeys(keys: readonly PixKey[]): PixKey[] {
  return withDefaultKey(
    keys.map((key) => ({ ...key, pix_key: (key.pix_key ?? '').trim() })).filter((key) => key.pix_key),
  );
}

/** Compares numbers without punctuation. */
const comparable = ({ pix_key, pix_key_type }: PixKey): string =>
  pix_key_type === 'cpf_cnpj'
    ? plainTaxNumber(pix_key)
    : pix_key_type === 'phone'
      ? pix_key.replace(/\D/g, '')
      : pix_key.trim().toLowerCase();

/** The indexes of keys that repeat an earlier one. */
export function repeatedKeys(keys: readonly PixKey[]): number[] {
  const known = keys.map(comparable);
  return known.flatMap((key, i) => (key && known.indexOf(key) < i ? i : []));
}

/** Whether a CPF or CNPJ key isn't the contact's own. A payment to it would reach another person. */
export function differsFromDocument({ pix_key }: Pick<PixKey, 'pix_key'>, contact: Contact): boolean {
  const own = plainTaxNumber(documentNumber(contact));
  return !!own && own !== plainTaxNumber(pix_key);
}
