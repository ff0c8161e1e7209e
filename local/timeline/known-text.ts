import { contactRecords, emailsOf, type StoredContact } from '#local/contacts/contact-records';
import { seesContact } from '#local/contacts/contact-rights';
import { propertyRecords, type StoredProperty } from '#local/properties/property-records';
import { knownProperty } from '#local/properties/property-rights';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { sayFor } from '#local/settings/parameters';
import { addressLine } from '#properties/address-line';

type Key = string | number | null;

/** Replaces names and streets that the user may not see. */
export const UNNAMED = '...';

/** The contact's name, or the code if the name is hidden from the user. */
export const nameOrCode = (services: Services, database: string, { name, code }: StoredContact): string =>
  name || `${sayFor(services, database)('Código')} ${code}`;

export const namesOf = (contact: StoredContact): string[] => [contact.name, ...emailsOf(contact)];

/** The longest first: "Rua Harmonia, 77 - Apto. 12", "Rua Harmonia, 77", "Rua Harmonia". */
export function streetsOf(property: StoredProperty): string[] {
  const { address, address_complement } = property;
  if (!address) return [];
  const whole = [address, address_complement].filter(Boolean).join(', ');
  return [whole, addressLine(property), address, address.split(',')[0]!];
}

/** The names, addresses and streets of these records that the user may not see. */
export function hiddenWords(
  services: Pick<Services, 'db'>,
  call: Pick<Call, 'database' | 'user' | 'rules'>,
  about: { contacts: readonly Key[]; properties: readonly Key[] },
): string[] {
  const { database, rules } = call;
  if (rules.admin) return [];
  const names = about.contacts.flatMap((id) => {
    const contact = id ? contactRecords(services).get(database, id) : undefined;
    return contact && !seesContact(call, contact) ? namesOf(contact) : [];
  });
  const streets = about.properties.flatMap((id) => {
    const property = id ? propertyRecords(services).get(database, id) : undefined;
    return property && !knownProperty(call, property).address ? streetsOf(property) : [];
  });
  return [...names, ...streets];
}

/** Replaces these words in all texts of the value. */
export function withoutWords<T>(value: T, words: readonly string[]): T {
  const filled = words.filter(Boolean);
  if (!filled.length) return value;
  const escaped = filled.map((word) => word.replace(/[.*+?^${}()|[\]\\]/g, '\\$&'));
  // Match whole words: "Rua A" isn't part of "Rua Augusta".
  const found = new RegExp(`(?<![\\p{L}\\d])(?:${escaped.join('|')})(?![\\p{L}\\d])`, 'gu');
  const shown = (part: unknown): unknown => {
    if (typeof part === 'string') return part.replace(found, UNNAMED);
    if (Array.isArray(part)) return part.map(shown);
    if (part === null || typeof part !== 'object') return part;
    return Object.fromEntries(Object.entries(part).map(([name, inner]) => [name, shown(inner)]));
  };
  return shown(value) as T;
}
