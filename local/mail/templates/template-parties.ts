import { writeTaxNumber } from '#core/validation/tax-number';
import { contactRecords, linksOf, type StoredContact } from '#local/contacts/contact-records';
import { seesContact } from '#local/contacts/contact-rights';
import type { StoredLease } from '#local/leases/lease-records';
import { propertyRecords, type StoredProperty } from '#local/properties/property-records';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import type { TextRecord } from '#mail/text-template';
import type { Values } from './template-fields.ts';
import { contactRecord, leaseRecord, propertyRecord } from './text-records.ts';
import { listed, type Role, type TemplateWords } from './template-words.ts';

type Caller = Pick<Call, 'database' | 'user' | 'rules'>;

export const addressOf = ({ values }: StoredContact): string =>
  [values['address'], values['address_complement'], values['neighborhood'], values['city']].filter(Boolean).join(', ');

/** A value that a lease contract needs from one of its parties. While it is missing, the text contains {{field}}. */
export interface PartyField {
  field: string;
  /** The translation key of its label. */
  label: string;
  value: string;
  record: TextRecord | undefined;
}

/** Introduces the parties of a lease contract with their data, and firms with their representatives. */
export function partyFields(
  services: Services,
  call: Caller,
  words: TemplateWords,
  lease: StoredLease | undefined,
  property: StoredProperty | undefined,
  linked: readonly (string | number)[],
): { values: Values; fields: PartyField[] } {
  const { database } = call;
  const fields: PartyField[] = [];
  const known = (what: string, more: Omit<PartyField, 'field'>): string => {
    const field = what.replace(/[{}<>\n]/g, '');
    fields.push({ field, ...more });
    return more.value || `{{${field}}}`;
  };
  const contacts = contactRecords(services);
  const found = (ids: readonly (string | number)[]): StoredContact[] =>
    ids.flatMap((id) => contacts.get(database, id) ?? []);

  const representatives = ({ db_id }: StoredContact): StoredContact[] => {
    const ids = linksOf(services, database, db_id)
      .filter(({ associate_type }) => /^representa(tive|nte)$/i.test(associate_type))
      .map(({ from, to }) => (from === db_id ? to : from));
    return found([...new Set(ids)]).filter(({ type }) => type !== 'organization');
  };
  const introduce = (contact: StoredContact, withAddress = true): string => {
    const { name, type, values } = contact;
    const firm = type === 'organization';
    const paper = firm ? 'cnpj' : 'cpf';
    const record = contactRecord(call, contact);
    // All users who may read a lease see its parties' names. Other data needs the right to see the contact.
    const say = (label: keyof TemplateWords['data'], value: string): string =>
      known(words.missing(words.data[label], name), { label, record, value: seesContact(call, contact) ? value : '' });
    const parts = [name, `${words.data[paper]} ${say(paper, writeTaxNumber(values[paper]))}`];
    if (withAddress) parts.push(`${firm ? words.basedAt : words.livesAt} ${say('address', addressOf(contact))}`);
    if (firm) {
      const people = representatives(contact).map((person) => introduce(person, false));
      parts.push(`${words.representedBy} ${say('representative', listed(people, words))}`);
    }
    return parts.join(', ');
  };
  const heading = (role: Role, people: readonly StoredContact[]): string => {
    const [man, woman, unknown, many, women] = words.roles[role];
    const isWoman = ({ type, values }: StoredContact): boolean =>
      type === 'organization' || values['gender'] === 'Feminino';
    if (people.length > 1) return people.every(isWoman) ? women : many;
    const [one] = people;
    return !one ? unknown : isWoman(one) ? woman : one.values['gender'] === 'Masculino' ? man : unknown;
  };
  const paragraph = (role: Role, people: readonly StoredContact[]): string => {
    const title = heading(role, people);
    const record = (role !== 'owners' && lease && leaseRecord(call, lease)) || (home && propertyRecord(call, home));
    const introduced = people.map((one) => introduce(one)).join('; ');
    return `${title}: ${introduced || known(title, { label: role, value: '', record })}.`;
  };

  const home = lease ? propertyRecords(services).get(database, lease.property_id ?? 0) : property;
  const owners = found((lease?.owners ?? home?.owners ?? []).map(({ id }) => id));
  // Without a lease, the linked contacts who aren't owners are the future tenants.
  const others = linked.filter((id) => !owners.some(({ db_id }) => db_id === Number(id)));
  const tenants = lease ? found(lease.tenants.map(({ id }) => id)) : found(others);
  const knows = lease || [...owners, ...tenants].every((one) => seesContact(call, one));
  const guaranteed = lease?.guarantee.guarantee_type === 'guarantor';
  const sponsors = guaranteed ? found(lease.guarantee.sponsors) : [];
  const names = listed(
    sponsors.map(({ name }) => name),
    words,
  );
  const values = {
    ...(knows &&
      (lease || (home && tenants.length)) && {
        'locacao.partes': [
          paragraph('owners', owners),
          paragraph('tenants', tenants),
          ...(guaranteed ? [paragraph('guarantors', sponsors)] : []),
        ].join('\n\n'),
      }),
    ...(names && { 'locacao.fiadores': names, 'locacao.garantia': `${words.sponsoredBy} ${names}` }),
  };
  return { values, fields };
}
