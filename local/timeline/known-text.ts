import { contactRecords, emailsOf, type StoredContact } from '#local/contacts/contact-records';
import { seesContact } from '#local/contacts/contact-rights';
import { propertyRecords } from '#local/properties/property-records';
import { knownProperty } from '#local/properties/property-rights';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { sayFor } from '#local/settings/parameters';

type Key = string | number | null;

/** Stands in texts for a name or a street that the user may not see. */
export const UNNAMED = '...';

/** A contact's name where one must stand. Whose name is kept from the user goes by their code. */
export const nameOrCode = (services: Services, database: string, { name, code }: StoredContact): string =>
  name || `${sayFor(services, database)('Código')} ${code}`;

/** Names, addresses and streets that texts about these records may tell, and that are kept from the user. */
export function hiddenWords(
  services: Pick<Services, 'db'>,
  call: Pick<Call, 'database' | 'user' | 'rules'>,
  about: { contacts: readonly Key[]; properties: readonly Key[] },
): string[] {
  const { database, rules } = call;
  if (rules.admin) return [];
  const names = about.contacts.flatMap((id) => {
    const contact = id ? contactRecords(services).get(database, id) : undefined;
    return contact && !seesContact(call, contact) ? [contact.name, ...emailsOf(contact)] : [];
  });
  const streets = about.properties.flatMap((id) => {
    const property = id ? propertyRecords(services).get(database, id) : undefined;
    if (!property?.address || knownProperty(call, property).address) return [];
    const { address, address_complement } = property;
    // The longest first: "Rua Harmonia, 77, Apto. 12", "Rua Harmonia, 77", "Rua Harmonia".
    return [[address, address_complement].filter(Boolean).join(', '), address, address.split(',')[0]!];
  });
  return [...names, ...streets].filter(Boolean);
}

/** The value without these words, in whatever text it holds. */
export function withoutWords<T>(value: T, words: readonly string[]): T {
  if (!words.length) return value;
  const escaped = words.map((word) => word.replace(/[.*+?^${}()|[\]\\]/g, '\\$&'));
  // "Rua A" doesn't stand in "Rua Augusta".
  const found = new RegExp(`(?<![\\p{L}\\d])(?:${escaped.join('|')})(?![\\p{L}\\d])`, 'gu');
  const shown = (part: unknown): unknown => {
    if (typeof part === 'string') return part.replace(found, UNNAMED);
    if (Array.isArray(part)) return part.map(shown);
    if (part === null || typeof part !== 'object') return part;
    return Object.fromEntries(Object.entries(part).map(([name, inner]) => [name, shown(inner)]));
  };
  return shown(value) as T;
}
