import type { Contact } from '#contacts/contact';
import { type FieldGroups, findField } from '#core/fields/custom-field';
import { LinkTargetType } from '#core/utils/enumerations';
import { pick } from '#core/utils/pick';
import type { Property } from '#properties/property';
import type { ChatMessage, ChatMessageItem } from '../chat-message';

/** Splits a text at the matches of a search. Every second part is a match, written as in the search. */
export function highlightText(content: string, search: string): string[] {
  const wanted = search.replace(/[|/\\[\]{}()]/g, '');
  if (!wanted) return [content];
  const parts = content.split(new RegExp(wanted.replace(/[.*+?^$]/g, '\\$&'), 'i'));
  return parts.flatMap((part, index) => (index ? [wanted, part] : [part]));
}

/** Returns '' for addresses outside our file store. The sender could have written any address. */
export function storedFile(address: string | undefined, filesUrl: string, base: string): string {
  if (!address || !URL.canParse(address, base)) return '';
  const [file, store] = [new URL(address, base), new URL(`${filesUrl}/`, base)];
  return file.origin === store.origin && file.pathname.startsWith(store.pathname) ? file.href : '';
}

const isText = (value: unknown): value is string => typeof value === 'string';

const textsOf = (from: unknown, fields: string[]): Record<string, string> =>
  Object.fromEntries(Object.entries(from ?? {}).filter(([field, value]) => fields.includes(field) && isText(value)));

const SHARED = [
  'name',
  'fullname',
  'firstname',
  'lastname',
  'profile_image_url',
  'cellphone',
  'phone',
  'emails',
] as const;

/** What a message carries of a contact: only what its receiver reads. The record also has tax numbers and bank accounts. */
export function sharedContact(contact: Partial<Omit<Contact, 'type'>>): string {
  const phones = findField(contact.fields, 'phone');
  const fields = phones && { group_contact: [[{ field_id: 'phone', value: phones.value }]] };
  return JSON.stringify({ ...pick(contact, SHARED), ...(fields && { fields }) });
}

/** Reads name and contact data from a contact that the other member has sent. Ignores keys, owners and shares. */
export function readSharedContact(object: string | undefined): Partial<Contact> | undefined {
  try {
    const sent = JSON.parse(object ?? '') as Record<string, unknown>;
    // The main phone is also one of the list, or the cellphone.
    const listed = findField(sent['fields'] as FieldGroups | undefined, 'phone')?.value;
    const phones = [listed ?? [sent['cellphone'], sent['phone']]]
      .flat()
      .map((phone) => textsOf(phone, ['number', 'type', 'country_code', 'alpha2Code']))
      .filter(({ number }, at, all) => number && all.findIndex((other) => other['number'] === number) === at);
    return {
      ...textsOf(sent, ['name', 'fullname', 'firstname', 'lastname', 'profile_image_url']),
      field_values: [
        { field_id: 'phone', value: phones },
        { field_id: 'email', value: [sent['emails']].flat().filter(isText) },
      ],
    };
  } catch {
    return undefined;
  }
}

export type MessageCard = Pick<
  ChatMessageItem,
  'title' | 'profile_image_url' | 'sale_value' | 'rental_value' | 'vacation_rental'
>;

type Shown = Pick<
  Property,
  'neighborhood' | 'city' | 'cover_photo' | 'sale_value' | 'rental_value' | 'vacation_rental'
>;

export function cardOf({
  neighborhood,
  city,
  cover_photo,
  sale_value,
  rental_value,
  vacation_rental,
}: Shown): MessageCard {
  return {
    title: `${neighborhood ?? ''} ${city ?? ''}`.trim(),
    profile_image_url: cover_photo?.url ?? '',
    sale_value: sale_value ?? 0,
    rental_value: rental_value ?? 0,
    ...(vacation_rental && { vacation_rental }),
  };
}

/** The item of a message that shares a property. */
export function propertyItem(property: Property, database: string): ChatMessageItem {
  return {
    ...cardOf(property),
    type: 'property',
    itemId: String(property.db_id),
    itemCode: String(property.code),
    network_group_database: property.database || database,
    key_id: property.key_id || String(property.db_id),
  };
}

export const getProposalMemberType = ({ type }: ChatMessageItem): LinkTargetType =>
  type === 'deal' ? LinkTargetType.Deal : LinkTargetType.Property;

/** A proposal is sent by the proposer; its result by the owner of the property or deal. */
export const isProposer = ({ type, userFrom }: ChatMessage, uid: string | undefined): boolean =>
  (userFrom === uid) === (type === 'proposal');
