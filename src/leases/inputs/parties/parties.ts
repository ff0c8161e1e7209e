import type { Contact } from '#contacts/contact';
import type { ContactKind } from '#contacts/contact-enums';
import type { FoundContact } from '#contacts/inputs/found-contact.component';
import { findField } from '#core/fields/custom-field';
import type { LeaseOwner, LeaseParty, LeaseProperty } from '../../lease';

/** Which number the tax authority knows this kind of contact by. */
export const documentKind = (type: string): 'cpf' | 'cnpj' => (type === 'organization' ? 'cnpj' : 'cpf');

/** The CPF of a person or the CNPJ of an organization; empty where there is none. */
export function documentOf({ type, fields }: Pick<Contact, 'type' | 'fields'>): string {
  return String(findField(fields, documentKind(type))?.value ?? '');
}

/** A contact as leases and contracts name it. Only a whole contact tells its document; of others it stays unknown. */
export function toParty(contact: Contact | FoundContact): LeaseParty {
  const { db_id, code = '', name = '', fullname = '', profile_image_url = null, emails = [], phone = null } = contact;
  const type = contact.type as ContactKind;
  return {
    db_id: String(db_id),
    code,
    type,
    name: name || fullname,
    fullname,
    profile_image_url,
    emails,
    phone,
    email: contact.email || (emails[0] ?? ''),
    ...('fields' in contact && contact.fields && { [documentKind(type)]: documentOf(contact) }),
  };
}

/** Whether the property is known to have no owner; a user may be kept from seeing those it has. */
export const lacksOwners = ({ owners, withheld }: LeaseProperty): boolean => !owners?.length && !withheld?.owners;

/** The key of the contact who owns the share; empty while the row has none. */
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

/** Exactly one pays: the one at the given place, else the first who is marked, else the first of all. */
export function withOnePayer<T extends { payer?: boolean }>(contacts: readonly T[], place?: number): T[] {
  const first = contacts.findIndex(({ payer }) => payer);
  const paying = place ?? Math.max(first, 0);
  return contacts.map((contact, i) =>
    contact.payer === (i === paying) ? contact : { ...contact, payer: i === paying },
  );
}
