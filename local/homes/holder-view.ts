/*
 * Describes the claim that stands in the way on a property, for a caller who may not be allowed to
 * see its details. The claim's origin decides in which store its key is looked up, and the record
 * found there decides which right is checked. Kind, user and last day are given regardless of that
 * right, while the contact's name and the code depend on it.
 */
import { addDays } from '#core/dates/day';
import type { UserProfile } from '#core/user/user-profile';
import { contactRecords } from '#local/contacts/contact-records';
import { seesContact } from '#local/contacts/contact-rights';
import { contractRecords } from '#local/contracts/contract-records';
import { seesClient } from '#local/deals/deal-access';
import { reserveRecords } from '#local/deals/reserves/reserve-records';
import { leaseRecords } from '#local/leases/lease-records';
import type { Call } from '#local/rest/api';
import { allows, levelOn } from '#local/rest/rights';
import type { Services } from '#local/services';
import type { HomeHolder } from '#properties/home-holder';
import type { Claim } from './claims.ts';

type Caller = Pick<Call, 'database' | 'user' | 'rules'>;

/** Describes the claim that holds a property, without what the caller may not see. */
export function showHolder(services: Services, call: Caller, claim: Claim): HomeHolder {
  const { database, rules } = call;
  const { by, use, end, people, record } = claim;
  const lease = by === 'lease' ? leaseRecords(services).get(database, record) : undefined;
  const contract = by === 'contract' ? contractRecords(services).get(database, record) : undefined;
  const agreement = lease ?? contract;
  const reserve = by === 'lease' || by === 'contract' ? undefined : reserveRecords(services).get(database, record);
  const contact = people[0] ? contactRecords(services).get(database, people[0]) : undefined;
  // Leases and contracts need the right to read lease management; anything else needs a reserve
  // whose client the caller may see. Without a record nothing counts as known, and the name stays
  // empty.
  const isKnown = agreement
    ? allows(levelOn(rules, 'lease_management'), 'read')
    : !!reserve && seesClient(services, call, reserve);
  return {
    kind: kindOf(by, use),
    contact: contact && isKnown && seesContact(call, contact) ? contact.name : '',
    user:
      services.documents.get<UserProfile>('usersProfile', reserve?.user ?? contract?.created_by ?? '')?.fullname ?? '',
    code: agreement && isKnown ? agreement.code : '',
    until: lastDay(end),
  };
}

/** The last day of a claim; one that ends at midnight doesn't include the next day. */
function lastDay(end: string | null): string {
  // An end of 2026-03-10T00:00 gives 2026-03-09, but 2026-03-10T11:00 gives 2026-03-10. A claim
  // without an end gives an empty text.
  const [day = '', time] = end?.split('T') ?? [];
  return time === '00:00' ? addDays(day, -1) : day;
}

/**
 * Only won or leased stays are shown as "stay"; a reserve or proposal for one keeps its own kind.
 */
function kindOf(by: Claim['by'], use: Claim['use']): HomeHolder['kind'] {
  if (use === 'stay' && (by === 'deal' || by === 'lease')) return 'stay';
  if (by === 'deal') return use === 'sale' ? 'sale' : 'rental';
  return by;
}
