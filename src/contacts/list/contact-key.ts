import { findField } from '#core/fields/custom-field';
import type { PhoneEntry } from '#core/user/user-profile';
import type { Contact, ContactSummary } from '../contact';
import type { ContactKind } from '../contact-enums';

type Keys = Pick<ContactSummary, 'type' | 'code' | 'db_id' | '_id'>;

/**
 * The contact's key in lists and addresses, such as "person-12". Contacts that the server doesn't know yet have the
 * device's key instead of the code.
 */
export function contactKey({ type, code, db_id, _id }: Keys): string {
  return `${type}-${code && code !== '0' ? code : _id || db_id}`;
}

/** The contact to open, known by its code, the server's key or the device's key. */
export interface ChosenContact {
  type: ContactKind;
  code: string;
  db_id: string;
  _id: string;
  /** The tapped row, shown until the whole contact has been read. */
  row?: ContactSummary;
}

/** Page parameters that can name the contact to open. */
export interface ChosenBy {
  /** A key such as "person-12", or "all" for the list alone. */
  show?: string | undefined;
  contactId?: string | number | undefined;
  _id?: string | undefined;
  contactType?: string | undefined;
  contact?: ContactSummary | undefined;
}

export function chosenContact({
  show = '',
  contactId = '',
  _id = '',
  contactType = '',
  contact,
}: ChosenBy): ChosenContact | undefined {
  const [, kind, named = ''] = /^(person|organization|lead)-(.*)$/i.exec(show) ?? [];
  const type = (kind ?? contactType).toLowerCase() as ContactKind;
  // Callers may pass the device's key as code or server key.
  const code = named === _id ? '' : named;
  const db_id = String(contactId) === _id ? '' : String(contactId);
  if (!type || !(code || db_id || _id)) return undefined;
  return { type, code, db_id, _id, ...(contact && { row: contact }) };
}

/** Makes a list row from a whole contact. */
export function toRow(contact: Contact): ContactSummary {
  const {
    _id,
    db_id,
    code,
    type,
    fullname,
    name,
    profile_image_url,
    birthday,
    tags,
    active,
    favorite,
    emails,
    created_at,
    action,
    refused,
  } = contact;
  const phones = findField(contact.fields, 'phone')?.value as PhoneEntry[] | undefined;
  return {
    ...(_id && { _id }),
    db_id,
    code,
    type,
    fullname,
    name: fullname || name,
    profile_image_url,
    birthday,
    tags,
    active,
    favorite,
    private: contact.private,
    phone: phones?.[0] ?? contact.phone ?? contact.cellphone,
    emails,
    ...(created_at && { created_at }),
    ...((action === 'ERROR' || refused) && { isRefused: true }),
  };
}
