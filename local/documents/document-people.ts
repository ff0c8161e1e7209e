/*
 * Decides which people and links of a document a user may add, and how they look when read. On
 * saving, `requireSeen` checks only what is new, and lets people through whom `partiesOf` finds in
 * the linked records. On reading, `knownLinks` and `presentPeople` put current names and addresses
 * over the document's own copies. They return new objects and store nothing; where a record is
 * gone, the copy stands.
 */
import { pick } from '#core/utils/pick';
import { toDocumentContact } from '#documents/document';
import { hasGoneOut } from '#documents/form/document-rules';
import { calendarRecords } from '#local/calendar/calendar-records';
import { knownTexts } from '#local/calendar/calendar-rights';
import { contactRecords, emailsOf, phonesOf, type StoredContact } from '#local/contacts/contact-records';
import { requireLinkable, seesContact } from '#local/contacts/contact-rights';
import { contractRecords } from '#local/contracts/contract-records';
import { seesDeal } from '#local/deals/deal-access';
import { dealRecords } from '#local/deals/deal-records';
import { leaseRecords } from '#local/leases/lease-records';
import { propertyRecords } from '#local/properties/property-records';
import { knownProperty, requireLinkableProperties } from '#local/properties/property-rights';
import type { Call } from '#local/rest/api';
import { allows, levelOn } from '#local/rest/rights';
import type { Services } from '#local/services';
import { UNNAMED } from '#local/timeline/known-text';
import { peopleOf, type StoredDocument, type StoredSigner } from './document-records.ts';

type People = Pick<StoredDocument, 'contacts' | 'signers'>;
type Links = Pick<StoredDocument, 'deal' | 'lease' | 'contract' | 'property'>;

/**
 * Users can sign too, but their ids don't belong to contact records, so they are left out before
 * any lookup.
 */
const contactsOf = (document: People): string[] =>
  peopleOf(document)
    .filter(({ contact_type }) => contact_type !== 'user')
    .map(({ db_id }) => db_id);

/**
 * Refuses newly named contacts and properties that the user may not see. The people of a linked deal, lease, contract or
 * property are allowed.
 */
export function requireSeen(
  services: Services,
  call: Pick<Call, 'user' | 'rules' | 'database'>,
  after: People & Links,
  before?: People & Links,
): void {
  const there = before ? contactsOf(before) : [];
  // Documents have their own copy of names and addresses, so a contact may have been deleted.
  const exists = (id: string): boolean => !!contactRecords(services).get(call.database, id);
  // Only additions are checked, so a user can still save a document that already names a contact
  // hidden from them. With 5 and 7 before and 7 and 9 after, only 9 is checked.
  const named = contactsOf(after).filter((id) => !there.includes(id) && exists(id));
  requireLinkableProperties(services, call, [after.property?.db_id], [before?.property?.db_id]);
  // The linked records are read only when there is somebody to check.
  if (named.length) requireLinkable(services, call, named, partiesOf(services, call, after));
}

/** The linked deal, property and visit with their present names and addresses, as far as the user may see them. */
export function knownLinks(
  services: Services,
  call: Pick<Call, 'user' | 'rules' | 'database'>,
  { deal, property, visit }: Pick<StoredDocument, 'deal' | 'property' | 'visit'>,
): Pick<StoredDocument, 'deal' | 'property' | 'visit'> {
  const { database } = call;
  const agreed = deal && dealRecords(services).get(database, deal.deal_key);
  const item = visit && calendarRecords(services).get(database, visit.db_id);
  // A property without an id, or one that has been deleted, keeps the address stored in the
  // document.
  const withAddress = <T extends { db_id?: string; address: string }>(linked: T): T => {
    const home = linked.db_id ? propertyRecords(services).get(database, linked.db_id) : undefined;
    return home ? { ...linked, address: knownProperty(call, home).address } : linked;
  };
  // A deal that no longer exists keeps its stored title, while one that the user may not see is
  // shown as `UNNAMED`.
  return {
    deal: agreed ? { ...deal, title: seesDeal(services, call, agreed) ? agreed.title : UNNAMED } : deal,
    property: property && withAddress(property),
    visit: visit && {
      ...visit,
      ...(item && { title: knownTexts(services, call, item).title }),
      properties: visit.properties.map(withAddress),
    },
  };
}

/**
 * The people of the document. Before it goes out, they follow their contacts' present names, e-mails and phones, unless
 * other addresses were typed for this document.
 */
export function presentPeople(
  services: Services,
  call: Pick<Call, 'user' | 'rules' | 'database'>,
  document: StoredDocument,
): People {
  const { contacts, signers, status } = document;
  // Once sent, the document keeps the people as they were at that time. The status
  // `pending_safe_creation` is the exception and still follows the contacts.
  if (hasGoneOut(document) && status !== 'pending_safe_creation') return { contacts, signers };
  // Gives nothing for users, deleted contacts and contacts hidden from the caller. In all three
  // cases the stored copy is shown.
  const find = (type: string, id: string): StoredContact | undefined => {
    const contact = type === 'user' ? undefined : contactRecords(services).get(call.database, id);
    return contact && seesContact(call, contact) ? contact : undefined;
  };
  return {
    contacts: contacts.map((one) => ({ ...one, name: find(one.contact_type, one.db_id)?.name ?? one.name })),
    signers: signers.map((signer) => {
      const contact = find(signer.contact_type, signer.contact_id);
      return contact ? presentSigner(signer, contact) : signer;
    }),
  };
}

/**
 * An address counts as typed for this document when it differs from the one in the signer's own
 * contact copy; such an address is left alone.
 */
function presentSigner(stored: StoredSigner, contact: StoredContact): StoredSigner {
  const { signer, signer_email, signer_number } = stored;
  const { email, phone } = toDocumentContact(signer);
  const [emails, phones] = [emailsOf(contact), phonesOf(contact)];
  // Replaced only if it equals the copy, the contact no longer has it and there is another to
  // take. If the contact merely gained a second e-mail, the signer keeps the first.
  const newEmail = signer_email === email && !emails.includes(email) && emails[0];
  const number = phone?.number ?? '';
  // A missing phone in the copy counts as an empty number, so an empty signer number is filled
  // with the contact's first phone.
  const isOutdated = signer_number?.number === number && !phones.some((one) => one.number === number);
  // Signers have no type of phone. With one, clients would take them for changed by a colleague.
  const newPhone = isOutdated && phones[0] && pick(phones[0], ['country_code', 'number']);
  // The address changes in both places, the signer and the contact copy. If only one changed, the
  // next read would take the address for a typed one and stop following the contact.
  return {
    ...stored,
    ...(newEmail && { signer_email: newEmail }),
    ...(newPhone && { signer_number: newPhone }),
    signer: {
      ...signer,
      name: contact.name,
      ...(newEmail && { email: newEmail }),
      ...(newPhone && { phone: newPhone }),
    },
  };
}

/**
 * Gathers the ids of people whom the linked records name, as far as the caller may read those
 * records. The list may hold an id twice.
 */
function partiesOf(
  services: Services,
  call: Pick<Call, 'user' | 'rules' | 'database'>,
  { deal, lease, contract, property }: Links,
): number[] {
  const { database, rules } = call;
  const traded = deal && dealRecords(services).get(database, deal.deal_key);
  // Tenants, owners and sponsors of a lease and the contacts of a contract count only for callers
  // who may read lease management. Without that right those links allow nobody.
  const agreements = allows(levelOn(rules, 'lease_management'), 'read');
  const home = property && propertyRecords(services).get(database, property.db_id);
  const agreed = agreements && lease ? leaseRecords(services).get(database, lease.db_id) : undefined;
  // The sources hold people in different shapes, so each is brought to an object with an `id`
  // first. Ids from deals are also turned into numbers.
  return [
    ...(traded && seesDeal(services, call, traded)
      ? [traded.contact_id, ...traded.participants.map((one) => one.participant_id)].map((id) => ({ id: Number(id) }))
      : []),
    ...(agreed?.tenants ?? []),
    ...(agreed?.owners ?? []),
    ...(agreed?.guarantee.sponsors ?? []).map((id) => ({ id })),
    ...((agreements && contract && contractRecords(services).get(database, contract.db_id)?.contacts) || []),
    ...(home ? knownProperty(call, home).owners : []),
  ].map(({ id }) => id);
}
