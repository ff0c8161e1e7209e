import { findField } from '#core/fields/custom-field';
import type { PhoneEntry } from '#core/user/user-profile';
import type { Contact, PixKey, PixKeyType } from '../../contact';
import { plainTaxNumber, writeTaxNumber } from '#core/validation/tax-number';
import { documentNumber } from '../../contact-fields';

export const pixKeyTypes: readonly PixKeyType[] = ['phone', 'email', 'cpf_cnpj', 'key_random'];

/** What the contact's own data say for a key of this kind. */
function knownKey(contact: Contact, type: PixKeyType): string {
  const first = (fieldId: string): unknown =>
    (findField(contact.fields, fieldId, 'group_contact')?.value as unknown[] | null | undefined)?.[0];
  switch (type) {
    case 'cpf_cnpj':
      return writeTaxNumber(documentNumber(contact));
    case 'email':
      return (first('email') as string | undefined) || contact.email;
    case 'phone':
      return (first('phone') as PhoneEntry | undefined)?.number ?? '';
    case 'key_random':
      return '';
  }
}

/** The entry with another kind, filled from the contact where that is possible. */
export function withPixKeyType(entry: PixKey, type: PixKeyType, contact: Contact): PixKey {
  const known = knownKey(contact, type);
  const keeps = type === 'cpf_cnpj' || type === 'phone';
  return { ...entry, pix_key_type: type, pix_key: keeps ? known || entry.pix_key : known };
}

/** The order in which new keys are suggested. */
const SUGGESTED: readonly PixKeyType[] = ['cpf_cnpj', 'phone', 'email'];

/** Another key, of the first kind that the list lacks: the same one again couldn't be saved. */
export function newPixKey(keys: readonly PixKey[], contact: Contact): PixKey {
  const type = SUGGESTED.find((kind) => !keys.some((key) => key.pix_key_type === kind)) ?? 'key_random';
  return withPixKeyType({ pix_key: '', pix_key_type: type, default: !keys.length }, type, contact);
}

/** The entry with the key that the contact's data say now; without one it stays. */
export function refilled(entry: PixKey, contact: Contact): PixKey {
  return { ...entry, pix_key: knownKey(contact, entry.pix_key_type) || entry.pix_key };
}

/** One key is the default: the first that is marked, else the first of all. */
export function withDefaultKey(keys: readonly PixKey[]): PixKey[] {
  const at = Math.max(
    0,
    keys.findIndex((key) => key.default),
  );
  return keys.map((key, i) => ({ ...key, default: i === at }));
}

/** The keys as they are saved: without blanks around them, and without those that were left empty. */
export function preparePixKeys(keys: readonly PixKey[]): PixKey[] {
  return withDefaultKey(
    keys.map((key) => ({ ...key, pix_key: (key.pix_key ?? '').trim() })).filter((key) => key.pix_key),
  );
}

/** The signs that numbers are written with make no other key. */
const comparable = ({ pix_key, pix_key_type }: PixKey): string =>
  pix_key_type === 'cpf_cnpj'
    ? plainTaxNumber(pix_key)
    : pix_key_type === 'phone'
      ? pix_key.replace(/\D/g, '')
      : pix_key.trim().toLowerCase();

/** The places of the keys that stand in the list already. */
export function repeatedKeys(keys: readonly PixKey[]): number[] {
  const known = keys.map(comparable);
  return known.flatMap((key, i) => (key && known.indexOf(key) < i ? i : []));
}

/** A payment by taxpayer number reaches only the account of whom the number belongs to. */
export function differsFromDocument({ pix_key }: Pick<PixKey, 'pix_key'>, contact: Contact): boolean {
  const own = plainTaxNumber(documentNumber(contact));
  return !!own && own !== plainTaxNumber(pix_key);
}
