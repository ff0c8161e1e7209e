import { type Contact, fillContact } from '../contact';
import type { ContactKind } from '../contact-enums';

/** What an opener may know of a contact that doesn't exist yet. */
export interface KnownOfContact {
  firstname?: string | undefined;
  lastname?: string | undefined;
  name?: string | undefined;
  email?: string | undefined;
}

/** A new record. Leads are persons until they are saved. */
export function newContact(type: Exclude<ContactKind, 'lead'>, known: KnownOfContact = {}): Contact {
  const given = Object.fromEntries(Object.entries(known).filter(([, value]) => value));
  return fillContact({ ...given, type });
}

/** A new record with the data of another; what belongs to that one alone stays behind. */
export function cloneOf(contact: Contact): Contact {
  const { _id, _rev, action, last_updated_at, created_at, landlord_account_id, network, ...shared } = contact;
  return {
    ...fillContact(shared),
    db_id: '0',
    code: '0',
    private: false,
    review_pending: false,
    managers_shared: [],
    bank_data: [],
    persons_associated: [],
    persons: [],
    organizations_associated: [],
    associated_with: [],
    properties: [],
  };
}
