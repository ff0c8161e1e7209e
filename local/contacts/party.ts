/*
 * Reduces a contact to the fields that a lease or contract shows of its parties, with a fallback
 * for each if the contact is gone.
 */
import type { ContactKind } from '#contacts/contact-enums';
import { emailsOf, type StoredContact } from './contact-records.ts';

interface Party {
  db_id: string;
  code: string;
  type: ContactKind;
  name: string;
  fullname: string;
  email: string;
  profile_image_url: string | null;
  cpf?: string;
  cnpj?: string;
}

/** The contact's data for a lease or a contract. A deleted contact keeps its place as "contact_not_found". */
export function partyOf(id: number, contact: StoredContact | undefined): Party {
  const {
    type = 'person',
    code = '',
    name = 'contact_not_found',
    profile_image_url = null,
    values = {},
  } = contact ?? {};
  // Only organizations carry a `cnpj`, with `fullname` empty; persons, leads and deleted contacts
  // get a `cpf`, which may be empty.
  return {
    db_id: String(id),
    code,
    type,
    name,
    fullname: type === 'organization' ? '' : name,
    email: (contact && emailsOf(contact)[0]) ?? '',
    profile_image_url,
    ...(type === 'organization' ? { cnpj: String(values['cnpj'] ?? '') } : { cpf: String(values['cpf'] ?? '') }),
  };
}
