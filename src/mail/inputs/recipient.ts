import { contactName } from '#contacts/contact';
import { isEmail } from '#core/validation/validation-rules';

/** The type of recipients whose address was typed and belongs to no record. */
export const TYPED = 'newContact';

export type RecipientKind = 'to' | 'cc' | 'bcc';

export interface Recipient {
  type: string;
  db_id?: string;
  name?: string;
  profile_image_url?: string | null;
  /** The main address. */
  email: string;
  /** All addresses, the main one first. */
  emails: string[];
}

export interface RecipientChange {
  /** The recipient who was added or removed. */
  contactLastSelected: Recipient;
  /** The recipients after the change. */
  contacts: readonly Recipient[];
}

/** What contacts and users have in common. */
export interface Addressable {
  db_id: string;
  type: string;
  name?: string;
  fullname?: string;
  profile_image_url?: string | null;
  email?: string;
  emails?: readonly string[];
}

export function hasAddress(addresses: readonly string[], address: string): boolean {
  return addresses.some((other) => other.toLowerCase() === address.toLowerCase());
}

/** Removes duplicates and empty addresses. */
export function addressList(...given: (string | readonly string[] | null | undefined)[]): string[] {
  const all = given.flat().flatMap((address) => address?.trim() || []);
  return all.filter((address, at) => !hasAddress(all.slice(0, at), address));
}

export function toRecipient(contact: Addressable): Recipient {
  const { db_id, type, profile_image_url = null } = contact;
  const emails = addressList(contact.emails, contact.email);
  return { db_id, type, name: contactName(contact), profile_image_url, email: emails[0] ?? '', emails };
}

export const typedRecipient = (email: string): Recipient => ({ type: TYPED, email, emails: [email] });

/** Reads typed or pasted addresses, such as `Ana <ana@casa.com>; bia@casa.com`. Returns none if one is invalid. */
export function readAddresses(text: string): string[] {
  // Names may hold a comma without quotes: "Prado, Helena <helena@…>".
  const words = text
    .replace(/"[^"]*"(?=\s*<)/g, '')
    .replace(/([^;<>]*)<([^<>]*)>/g, (_, before: string, address: string) =>
      [...before.split(/[\s,]+/).filter((word) => word.includes('@')), address, ''].join(' '),
    )
    .split(/[\s,;]+/);
  const addresses = addressList(words);
  return addresses.every(isEmail) ? addresses : [];
}

/** One chip for each address. Addresses of the same known person share one. */
export function chipsFor(addresses: readonly string[], known: readonly Recipient[]): Recipient[] {
  const chipOf = (address: string): Recipient =>
    known.find(({ emails }) => hasAddress(emails, address)) ?? typedRecipient(address);
  return [...new Set(addressList(addresses).map(chipOf))];
}
