import { writeTaxNumber } from '#core/validation/tax-number';
import { contactLinks, contactRecords, type StoredContact } from '#local/contacts/contact-records';
import { seesContact } from '#local/contacts/contact-rights';
import type { StoredLease } from '#local/leases/lease-records';
import { propertyRecords, type StoredProperty } from '#local/properties/property-records';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import type { Values } from './template-fields.ts';
import { listed, type Role, type TemplateWords } from './template-words.ts';

type Caller = Pick<Call, 'database' | 'user' | 'rules'>;

export const addressOf = ({ values }: StoredContact): string =>
  [values['address'], values['address_complement'], values['neighborhood'], values['city']].filter(Boolean).join(', ');

/** Stands in the text like a field that nothing has filled, so that the sender is asked for it. */
const gap = (what: string): string => `{{${what.replace(/[{}<>\n]/g, '')}}}`;

/** The parties of a lease as its contract introduces them: everyone with their data, a firm with who represents it. */
export function partyValues(
  services: Services,
  call: Caller,
  words: TemplateWords,
  lease: StoredLease | undefined,
  property: StoredProperty | undefined,
  linked: readonly (string | number)[],
): Values {
  const { database } = call;
  const contacts = contactRecords(services);
  const found = (ids: readonly (string | number)[]): StoredContact[] =>
    ids.flatMap((id) => contacts.get(database, id) ?? []);

  const representatives = ({ db_id }: StoredContact): StoredContact[] => {
    const [from, to] = [{ from: db_id }, { to: db_id }].map((side) => contactLinks(services).all(database, side));
    const ids = [...from!.map((link) => ({ ...link, id: link.to })), ...to!.map((link) => ({ ...link, id: link.from }))]
      .filter(({ associate_type }) => /^representa(tive|nte)$/i.test(associate_type))
      .map(({ id }) => id);
    return found([...new Set(ids)]).filter(({ type }) => type !== 'organization');
  };
  const introduce = (contact: StoredContact, withAddress = true): string => {
    const { name, type, values } = contact;
    const firm = type === 'organization';
    const paper = firm ? 'CNPJ' : 'CPF';
    // A lease names its parties to all who read it; their data are for those who may see the contact.
    const sees = seesContact(call, contact);
    const known = (value: string, what: string): string => (sees && value ? value : gap(words.missing(what, name)));
    const parts = [name, `${paper} ${known(writeTaxNumber(values[firm ? 'cnpj' : 'cpf']), paper)}`];
    if (withAddress) parts.push(`${firm ? words.basedAt : words.livesAt} ${known(addressOf(contact), words.address)}`);
    if (firm) {
      const people = representatives(contact).map((person) => introduce(person, false));
      parts.push(`${words.representedBy} ${known(listed(people, words), words.representative)}`);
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
    return `${title}: ${people.length ? people.map((one) => introduce(one)).join('; ') : gap(title)}.`;
  };

  const home = lease ? propertyRecords(services).get(database, lease.property_id ?? 0) : property;
  const owners = found((lease?.owners ?? home?.owners ?? []).map(({ id }) => id));
  // Before there is a lease, whoever else is linked is going to be the tenant.
  const others = linked.filter((id) => !owners.some(({ db_id }) => db_id === Number(id)));
  const tenants = lease ? found(lease.tenants.map(({ id }) => id)) : found(others);
  const known = lease || [...owners, ...tenants].every((one) => seesContact(call, one));
  const guaranteed = lease?.guarantee.guarantee_type === 'guarantor';
  const sponsors = guaranteed ? found(lease.guarantee.sponsors) : [];
  const names = listed(
    sponsors.map(({ name }) => name),
    words,
  );
  return {
    ...(known &&
      (lease || (home && tenants.length)) && {
        'locacao.partes': [
          paragraph('owners', owners),
          paragraph('tenants', tenants),
          ...(guaranteed ? [paragraph('sponsors', sponsors)] : []),
        ].join('\n\n'),
      }),
    ...(names && { 'locacao.fiadores': names, 'locacao.garantia': `${words.sponsoredBy} ${names}` }),
  };
}
