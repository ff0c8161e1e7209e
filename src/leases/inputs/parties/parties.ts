import { type Contact, phoneOf } from '#contacts/contact';
import type { ContactKind } from '#contacts/contact-enums';
import type { FoundContact } from '#contacts/inputs/found-contact.component';
import { findField } from '#core/fields/custom-field';
import type { LeaseOwner, LeaseParty, LeaseProperty } from '../../lease';

/** Persons have a CPF, organizations a CNPJ. */
export const documentKind = (type: string): 'cpf' | 'cnpj' => (type === 'organization' ? 'cnpj' : 'cpf');

/** The CPF or CNPJ of a contact; '' if it has none. */
export function documentOf({ type, fields }: Pick<Contact, 'type' | 'fields'>): string {
  return String(findField(fields, documentKind(type))?.value ?? '');
}

/** Converts a contact for a lease or contract. Search results lack `fields`, so their CPF or CNPJ stays undefined. */
export function toParty(contact: Contact | FoundContact): LeaseParty {
  const { db_id, code = '', name = '', fullname = '', profile_image_url = null, emails = [] } = contact;
  const type = contact.type as ContactKind;
  return {
    db_id: String(db_id),
    code,
    type,
    name: name || fullname,
    fullname,
    profile_image_url,
    emails,
    phone: phoneOf(contact),
    email: contact.email || (emails[0] ?? ''),
    ...('fields' in contact && contact.fields && { [documentKind(type)]: documentOf(contact) }),
  };
}

/** False if the user may not see the owners. */
export const lacksOwners = ({ owners, withheld }: LeaseProperty): boolean => !owners?.length && !withheld?.owners;

/** The key of the owner's contact; '' if none has been chosen yet. */
export const ownerKey = ({ id, db_key, db_id }: LeaseOwner): string => String(id ?? db_key ?? db_id ?? '');

export function ownerAsParty(owner: LeaseOwner): LeaseParty {
  const { code, name, profile_image_url, email, phone } = owner;
  return toParty({
    db_id: ownerKey(owner),
    type: owner.type as ContactKind,
    code,
    name,
    profile_image_url,
    email,
    phone,
  });
}

/** Makes exactly one contact the payer: the one at `place`, else the first payer, else the first contact. */
export function withOnePayer<T extends { payer?: boolean }>(contacts: readonly T[], place?: number): T[] {
  const first = contacts.findIndex(({ payer }) => payer);
  const paying = place ?? Math.max(first, 0);
  return contacts.map((contact, i) =>
    contact.payer === (i === paying) ? contact : { ...contact, payer: i === paying },
  );
}

/**
 * Chooses the payer of a merged list: the one that the user has chosen since `known`, else the one of the latest record,
 * whom a colleague may have chosen.
 */
export function withPayerOf<T extends { db_id: string; payer?: boolean }>(
  contacts: readonly T[],
  own: readonly T[],
  known: readonly T[],
  latest: readonly T[],
): T[] {
  const [chosen, before, now] = [own, known, latest].map((people) => people.find(({ payer }) => payer)?.db_id);
  const payer = chosen === before ? now : chosen;
  const place = contacts.findIndex(({ db_id }) => db_id === payer);
  return withOnePayer(contacts, place < 0 ? undefined : place);
}
