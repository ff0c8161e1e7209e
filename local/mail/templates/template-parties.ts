/*
 * Writes the paragraphs that introduce the owners, tenants and guarantors of a lease, and the
 * fields about its guarantors. partyValues decides who the parties are, from the lease or else
 * from the property and the linked contacts, and hands them to Introductions. Each piece of
 * personal data passes a check of the caller's rights there, and whatever is missing or withheld
 * becomes a visible field in the text.
 */
import { writeTaxNumber } from '#core/validation/tax-number';
import { contactRecords, linksOf, type StoredContact } from '#local/contacts/contact-records';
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

/**
 * Picks the form of the role by number and gender. Firms count as feminine, so a firm and a woman
 * are "Locadoras", while one man or one person of unknown gender makes it "Locadores". Nobody at
 * all gives "Locador(a)".
 */
function headingOf(role: Role, people: readonly StoredContact[], words: TemplateWords): string {
  const [man, woman, unknown, many, women] = words.roles[role];
  const isWoman = ({ type, values }: StoredContact): boolean =>
    type === 'organization' || values['gender'] === 'Feminino';
  if (people.length > 1) return people.every(isWoman) ? women : many;
  const [one] = people;
  return !one ? unknown : isWoman(one) ? woman : one.values['gender'] === 'Masculino' ? man : unknown;
}

/**
 * Ids without a contact are skipped, so the result can be shorter than the list of ids. The order
 * stays.
 */
const contactsWith = (services: Services, database: string, ids: readonly (string | number)[]): StoredContact[] =>
  ids.flatMap((id) => contactRecords(services).get(database, id) ?? []);

/** The people who represent a firm. */
function representativesOf(services: Services, database: string, { db_id }: StoredContact): StoredContact[] {
  // A link may point either way, so the end that isn't the firm is taken. The Set below merges
  // several links to the same person.
  const ids = linksOf(services, database, db_id)
    .filter(({ associate_type }) => /^representa(tive|nte)$/i.test(associate_type))
    .map(({ from, to }) => (from === db_id ? to : from));
  // Leaving out organizations also ends the recursion in #introduce, which asks for
  // representatives of firms only. Two firms that represent each other would otherwise never
  // finish.
  return contactsWith(services, database, [...new Set(ids)]).filter(({ type }) => type !== 'organization');
}

/** A missing value stays as a field, such as "{{CPF de Bia Sá}}", so that the sender sees it. */
export const valueOrField = (value: string, field: string): string => value || `{{${field.replace(/[{}<>\n]/g, '')}}}`;

/** Introduces parties with their data. */
class Introductions {
  readonly #services: Services;
  readonly #call: Caller;
  readonly #words: TemplateWords;

  constructor(services: Services, call: Caller, words: TemplateWords) {
    this.#services = services;
    this.#call = call;
    this.#words = words;
  }

  /** "Fiadora: Bia Sá, CPF 999.888.777-66, residente em …" */
  paragraph(role: Role, people: readonly StoredContact[]): string {
    const heading = headingOf(role, people, this.#words);
    // Without people the joined text is empty, and the paragraph reads "Locador(a):
    // {{Locador(a)}}."
    return `${heading}: ${valueOrField(people.map((one) => this.#introduce(one)).join('; '), heading)}.`;
  }

  #introduce(contact: StoredContact, withAddress = true): string {
    const words = this.#words;
    const { name, type, values } = contact;
    const isFirm = type === 'organization';
    const paper = isFirm ? 'cnpj' : 'cpf';
    // The label stands before the field as well: without a number this gives "CPF {{CPF de Bia
    // Sá}}".
    const parts = [name, `${words.data[paper]} ${this.#data(contact, paper, writeTaxNumber(values[paper]))}`];
    if (withAddress)
      parts.push(`${isFirm ? words.basedAt : words.livesAt} ${this.#data(contact, 'address', addressOf(contact))}`);
    if (isFirm) {
      const people = representativesOf(this.#services, this.#call.database, contact);
      const introduced = people.map((person) => this.#introduce(person, false));
      // The right to see the firm decides whether its representatives are named at all. Their own
      // data was already checked one by one in the calls above.
      parts.push(`${words.representedBy} ${this.#data(contact, 'representative', listed(introduced, words))}`);
    }
    return parts.join(', ');
  }

  /** All users who may read a lease see its parties' names. Other data needs the right to see the contact. */
  #data(contact: StoredContact, label: keyof TemplateWords['data'], value: string): string {
    const { data, missing } = this.#words;
    return valueOrField(seesContact(this.#call, contact) ? value : '', missing(data[label], contact.name));
  }
}

/** Introduces the parties of a lease contract with their data, and firms with their representatives. */
export function partyValues(
  services: Services,
  call: Caller,
  words: TemplateWords,
  lease: StoredLease | undefined,
  property: StoredProperty | undefined,
  linked: readonly (string | number)[],
): Values {
  const found = (ids: readonly (string | number)[]): StoredContact[] => contactsWith(services, call.database, ids);
  // A lease brings its own property, and the one passed in counts only without a lease.
  const home = lease ? propertyRecords(services).get(call.database, lease.property_id ?? 0) : property;
  const owners = found((lease?.owners ?? home?.owners ?? []).map(({ id }) => id));
  // Without a lease, the linked contacts who aren't owners are the future tenants.
  const others = linked.filter((id) => !owners.some(({ db_id }) => db_id === Number(id)));
  const tenants = found(lease ? lease.tenants.map(({ id }) => id) : others);
  // Undefined drops the paragraph about guarantors. An empty list, for a lease that requires a
  // guarantor but has none on record, keeps it with a field to complete.
  const guarantors = lease?.guarantee.guarantee_type === 'guarantor' ? found(lease.guarantee.sponsors) : undefined;
  const names = listed(guarantors?.map(({ name }) => name) ?? [], words);

  const introductions = new Introductions(services, call, words);
  const introduce = (): string =>
    [
      introductions.paragraph('owners', owners),
      introductions.paragraph('tenants', tenants),
      ...(guarantors ? [introductions.paragraph('guarantors', guarantors)] : []),
    ].join('\n\n');
  // Before a lease exists, the paragraphs need a property, at least one tenant and the right to
  // see every party. With a lease they are written in any case, and #data hides what the caller
  // may not see.
  const isPlanned = !!home && !!tenants.length && [...owners, ...tenants].every((one) => seesContact(call, one));
  return {
    ...((lease || isPlanned) && { 'locacao.partes': introduce() }),
    ...(names && { 'locacao.fiadores': names, 'locacao.garantia': `${words.sponsoredBy} ${names}` }),
  };
}
