import { type Contact, fillContact } from '../contact';
import type { ContactKind } from '../contact-enums';

/** Values that callers may already have for a new contact. */
export interface KnownOfContact {
  firstname?: string | undefined;
  lastname?: string | undefined;
  fullname?: string | undefined;
  name?: string | undefined;
  email?: string | undefined;
}

/** Leads have the type "person" until they are saved. */
export function newContact(type: Exclude<ContactKind, 'lead'>, known: KnownOfContact = {}): Contact {
  const given = Object.fromEntries(Object.entries(known).filter(([, value]) => value));
  return fillContact({ ...given, type });
}

/** Copies a contact without its keys, dates and links that belong to the original only. */
export function cloneOf(contact: Contact): Contact {
  const { _id, _rev, action, last_updated_at, created_at, landlord_account_id, network, ...shared } = contact;
  return {
    ...fillContact(shared),
    db_id: '0',
    code: '0',
    private: false,
    bank_data: [],
    persons_associated: [],
    persons: [],
    organizations_associated: [],
    associated_with: [],
    properties: [],
  };
}
