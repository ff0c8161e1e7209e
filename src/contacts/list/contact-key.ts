import { findField } from '#core/fields/custom-field';
import type { PhoneEntry } from '#core/user/user-profile';
import type { Contact, ContactSummary } from '../contact';
import type { ContactKind } from '../contact-enums';

type Keys = Pick<ContactSummary, 'type' | 'code' | 'db_id' | '_id'>;

/** What lists and addresses call a contact, "person-12". One that only this device knows goes by its key here. */
export function contactKey({ type, code, db_id, _id }: Keys): string {
  return `${type}-${code && code !== '0' ? code : _id || db_id}`;
}

/** A contact that a page opens: by its code, its key on the server or its key on this device. */
export interface ChosenContact {
  type: ContactKind;
  code: string;
  db_id: string;
  _id: string;
  /** The row that was tapped. It shows until the whole record is there. */
  row?: ContactSummary;
}

/** What the parameters of a page may say of the contact that it opens. */
export interface ChosenBy {
  /** "person-12"; "all" opens nobody. */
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
  // What the device made is named by its key here, also where a server key is expected.
  const code = named === _id ? '' : named;
  const db_id = String(contactId) === _id ? '' : String(contactId);
  if (!type || !(code || db_id || _id)) return undefined;
  return { type, code, db_id, _id, ...(contact && { row: contact }) };
}

/** The row of a contact that has been read or edited as a whole. */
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
  } = contact;
  // Lists show the first phone, whatever its kind.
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
  };
}
