import { toDocumentContact } from '#documents/document';
import { hasGoneOut } from '#documents/form/document-rules';
import { calendarRecords } from '#local/calendar/calendar-records';
import { knownTexts } from '#local/calendar/calendar-rights';
import { contactRecords, emailsOf, phonesOf } from '#local/contacts/contact-records';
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
  const named = contactsOf(after).filter((id) => !there.includes(id) && exists(id));
  requireLinkableProperties(services, call, [after.property?.db_id], [before?.property?.db_id]);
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
  const withAddress = <T extends { db_id?: string; address: string }>(linked: T): T => {
    const home = linked.db_id ? propertyRecords(services).get(database, linked.db_id) : undefined;
    return home ? { ...linked, address: knownProperty(call, home).address } : linked;
  };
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
 * The signers of the document. Before it goes out, they follow their contacts' present e-mails and phones, unless others
 * were typed for this document.
 */
export function presentSigners(
  services: Services,
  call: Pick<Call, 'user' | 'rules' | 'database'>,
  document: StoredDocument,
): StoredSigner[] {
  if (hasGoneOut(document) && document.status !== 'pending_safe_creation') return document.signers;
  return document.signers.map((signer) => {
    const { contact_id, contact_type, signer_email, signer_number } = signer;
    const contact = contact_type === 'user' ? undefined : contactRecords(services).get(call.database, contact_id);
    if (!contact || !seesContact(call, contact)) return signer;
    const { email, phone } = toDocumentContact(signer.signer);
    const [emails, phones] = [emailsOf(contact), phonesOf(contact)];
    const newEmail = signer_email === email && !emails.includes(email) && emails[0];
    const number = phone?.number ?? '';
    const newPhone = signer_number?.number === number && !phones.some((one) => one.number === number) && phones[0];
    return {
      ...signer,
      ...(newEmail && { signer_email: newEmail }),
      ...(newPhone && { signer_number: newPhone }),
      signer: { ...signer.signer, ...(newEmail && { email: newEmail }), ...(newPhone && { phone: newPhone }) },
    };
  });
}

function partiesOf(
  services: Services,
  call: Pick<Call, 'user' | 'rules' | 'database'>,
  { deal, lease, contract, property }: Links,
): number[] {
  const { database, rules } = call;
  const traded = deal && dealRecords(services).get(database, deal.deal_key);
  const agreements = allows(levelOn(rules, 'lease_management'), 'read');
  const home = property && propertyRecords(services).get(database, property.db_id);
  const agreed = agreements && lease ? leaseRecords(services).get(database, lease.db_id) : undefined;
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
