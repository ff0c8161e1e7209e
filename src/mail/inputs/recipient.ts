import { contactName } from '#contacts/contact';
import { isEmail } from '#core/validation/validation-rules';

/** The kind of an address that was typed, and belongs to no record. */
export const TYPED = 'newContact';

export type RecipientKind = 'to' | 'cc' | 'bcc';

/** Somebody whom an e-mail goes to. */
export interface Recipient {
  type: string;
  db_id?: string;
  name?: string;
  profile_image_url?: string | null;
  /** The main address. */
  email: string;
  /** All of them, the main one first. */
  emails: string[];
}

export interface RecipientChange {
  /** Who was added or removed. */
  contactLastSelected: Recipient;
  /** Who is there now. */
  contacts: readonly Recipient[];
}

/** A contact or a user, as any screen may hold one. */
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

/** The addresses in their order, each once. */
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

/** The addresses of a typed or pasted text, also as in `Ana <ana@casa.com>; bia@casa.com`; none when one is wrong. */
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

/** One chip for each of the addresses, except where they belong to the same known person. */
export function chipsFor(addresses: readonly string[], known: readonly Recipient[]): Recipient[] {
  const chipOf = (address: string): Recipient =>
    known.find(({ emails }) => hasAddress(emails, address)) ?? typedRecipient(address);
  return [...new Set(addressList(addresses).map(chipOf))];
}
