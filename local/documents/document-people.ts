import { requireLinkable } from '#local/contacts/contact-rights';
import { contractRecords } from '#local/contracts/contract-records';
import { leaseRecords } from '#local/leases/lease-records';
import { propertyRecords } from '#local/properties/property-records';
import { hiddenFrom, levelOnProperty } from '#local/properties/property-rights';
import type { Call } from '#local/rest/api';
import { allows, levelOn } from '#local/rest/rights';
import type { Services } from '#local/services';
import type { StoredDocument } from './document-records.ts';

type People = Pick<StoredDocument, 'contacts' | 'signers'>;
type Links = Pick<StoredDocument, 'lease' | 'contract' | 'property'>;

const contactsOf = ({ contacts, signers }: People): string[] =>
  [...contacts, ...signers.map(({ contact_id, contact_type }) => ({ db_id: contact_id, contact_type }))]
    .filter(({ contact_type }) => contact_type !== 'user')
    .map(({ db_id }) => db_id);

/** Nobody names a contact whom they may not see, unless a linked record shows them its people. */
export function requireSeen(
  services: Services,
  call: Pick<Call, 'user' | 'rules' | 'database'>,
  after: People & Links,
  before?: People,
): void {
  const there = before ? contactsOf(before) : [];
  const named = contactsOf(after).filter((id) => !there.includes(id));
  if (named.length) requireLinkable(services, call, named, partiesOf(services, call, after));
}

function partiesOf(
  services: Services,
  call: Pick<Call, 'user' | 'rules' | 'database'>,
  { lease, contract, property }: Links,
): number[] {
  const { database, rules } = call;
  const agreements = allows(levelOn(rules, 'lease_management'), 'read');
  const home = property && propertyRecords(services).get(database, property.db_id);
  const showsOwners = home && allows(levelOnProperty(call, home), 'read') && !hiddenFrom(call, home).owners;
  return [
    ...((agreements && lease && leaseRecords(services).get(database, lease.db_id)?.tenants) || []),
    ...((agreements && contract && contractRecords(services).get(database, contract.db_id)?.contacts) || []),
    ...(showsOwners ? home.owners : []),
  ].map(({ id }) => id);
}
