import { contactRecords, type StoredContact } from '#local/contacts/contact-records';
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

/** Names and streets of records, as texts about them may tell them, that are kept from the user. */
export function hiddenWords(
  services: Pick<Services, 'db'>,
  call: Pick<Call, 'database' | 'user' | 'rules'>,
  about: { contacts: readonly Key[]; properties: readonly Key[] },
): string[] {
  const { database } = call;
  const names = about.contacts.flatMap((id) => {
    const contact = id ? contactRecords(services).get(database, id) : undefined;
    return contact && !seesContact(call, contact) ? contact.name : [];
  });
  const streets = about.properties.flatMap((id) => {
    const property = id ? propertyRecords(services).get(database, id) : undefined;
    if (!property?.address || knownProperty(call, property).address) return [];
    const { address, address_complement } = property;
    return [[address, address_complement].filter(Boolean).join(', '), address];
  });
  return [...names, ...streets].filter(Boolean);
}

export const withoutWords = (text: string, words: readonly string[]): string =>
  words.reduce((shown, word) => shown.replaceAll(word, UNNAMED), text);
