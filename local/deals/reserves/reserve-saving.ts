import { isSettled, type PropertyReserve } from '#deals/property-reserve';
import { contactRecords } from '#local/contacts/contact-records';
import { requireLinkable } from '#local/contacts/contact-rights';
import type { Claim } from '#local/homes/claims';
import { claimOfReserve } from '#local/homes/home-claims';
import { applyHomeState, requireFree } from '#local/homes/home-state';
import { propertyRecords } from '#local/properties/property-records';
import { requireLinkableProperties } from '#local/properties/property-rights';
import { type Reason, refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import { allows } from '#local/rest/rights';
import type { Services } from '#local/services';
import { requireDeal } from '../deal-access.ts';
import { findDeal } from '../deal-codes.ts';
import { clientOf } from '../deal-rights.ts';
import { expireReserves, removeReserve, updateReserves } from './reserve-changes.ts';
import { letHistoriesFollow, tellOfReserve } from './reserve-histories.ts';
import { dealOf, HOLDING, reserveRecords, type StoredReserve } from './reserve-records.ts';
import { keepLimits, limitsOf } from './reserve-rules.ts';

export type SentReserve = Partial<Omit<PropertyReserve, 'db_id'>>;
type Saved = Pick<StoredReserve, 'db_id' | 'code'>;

export function createReserve(services: Services, call: Call, sent: SentReserve | undefined): Saved {
  const { database, user } = call;
  return services.db.transaction(() => {
    expireReserves(services, database);
    const stored = reserveRecords(services).insert(database, {
      ...checked(services, call, sent),
      status: 'active',
      created_at: new Date().toISOString(),
    });
    tellOfReserve(services, database, stored, user.uid);
    // If the deal is already won, it takes the property now.
    const deal = dealOf(services, database, stored);
    if (deal?.status === 'win') updateReserves(services, call, deal);
    else applyHomeState(services, database, stored.property_id);
    return { db_id: stored.db_id, code: stored.code };
  });
}

export function updateReserve(
  services: Services,
  call: Call,
  before: StoredReserve,
  sent: SentReserve | undefined,
): Saved {
  const { database } = call;
  requireOnReserve(call, before);
  if (isSettled(before)) refuse(409, 'reserveHasEnded');
  services.db.transaction(() => {
    const after = checked(services, call, sent, before);
    // Extending an expired reserve activates it again.
    const status = before.status === 'expired' && Date.parse(after.end) > Date.now() ? 'active' : before.status;
    const stored = reserveRecords(services).update(database, before.db_id, { ...after, status })!;
    letHistoriesFollow(services, database, before, stored);
    for (const id of new Set([before.property_id, after.property_id])) applyHomeState(services, database, id);
  });
  return { db_id: before.db_id, code: before.code };
}

export function deleteReserve(services: Services, call: Call, reserve: StoredReserve): object {
  const { database } = call;
  requireOnReserve(call, reserve);
  // Without this reserve, the property of a won deal would be offered again.
  if (reserve.status === 'deal_win' && dealOf(services, database, reserve)?.status === 'win') refuse(409, 'dealIsWon');
  services.db.transaction(() => removeReserve(services, database, reserve));
  return {};
}

/** Brokers may change their own reserves, users with full access to reserves all. */
function requireOnReserve({ user, rules }: Pick<Call, 'user' | 'rules'>, { user: owner }: StoredReserve): void {
  if (owner !== user.uid && !rules.admin && !allows(rules.reserve?.own, 'read_write_delete'))
    refuse(403, 'notPermitted');
}

const KEPT = ['property_id', 'contact_id', 'start', 'end', 'proposal'] as const;

function refusalOf(holder: Claim['by'], proposal: boolean): [status: number, reason: Reason] {
  if (holder === 'proposal' && proposal) return [422, 'Property has an active proposal'];
  return [409, holder === 'proposal' || holder === 'reserve' ? 'Property is reserved in this period' : 'homeIsHeld'];
}

type Content = Omit<StoredReserve, 'db_id' | 'code' | 'status' | 'created_at'>;

/**
 * Checks a sent reserve and returns it as it is stored. Refuses it if it conflicts with other claims or with the
 * agency's limits.
 */
function checked(
  services: Services,
  call: Pick<Call, 'database' | 'user' | 'rules'>,
  sent: SentReserve | undefined,
  before?: StoredReserve,
): Content {
  const { database, user, rules } = call;
  const records = reserveRecords(services);
  if (!sent) refuse(400, 'Invalid request');
  const property =
    propertyRecords(services).get(database, sent.property_id ?? before?.property_id ?? '') ??
    refuse(404, 'propertyNotFound');
  const deal =
    sent.deal_id === undefined
      ? before && dealOf(services, database, before)
      : findDeal(services, database, sent.deal_id);
  const contact = contactRecords(services).get(
    database,
    (sent.contact_id === undefined ? before?.contact_id : sent.contact_id) ?? '',
  );
  if (deal && deal.db_id !== before?.deal_id) requireDeal(services, call, deal, 'read');
  requireLinkable(services, call, [contact?.db_id], [before?.contact_id, clientOf(call, deal)]);
  requireLinkableProperties(services, call, [property.db_id], [before?.property_id]);
  const reserve: Content = {
    proposal: sent.proposal ?? before?.proposal ?? false,
    finality: sent.finality ?? before?.finality ?? '',
    start: instant(sent.start ?? before?.start),
    end: instant(sent.end ?? before?.end),
    value: Number(sent.value ?? before?.value ?? 0),
    guarantee: sent.guarantee ?? before?.guarantee ?? {},
    description: sent.description ?? before?.description ?? '',
    property_id: property.db_id,
    contact_id: contact?.db_id ?? null,
    deal_id: deal?.db_id ?? null,
    user: sent.user_id ?? before?.user ?? user.uid,
  };
  if (reserve.proposal && !reserve.deal_id) refuse(400, 'Deal is required');
  if (reserve.proposal && !(reserve.value > 0)) refuse(400, 'valueMissing');
  if (reserve.end < reserve.start) refuse(400, 'Invalid period');

  const isSame = before?.status !== 'expired' && KEPT.every((field) => before?.[field] === reserve[field]);
  if (!isSame) {
    const claim = claimOfReserve(services, database, property, { ...reserve, status: 'active', db_id: before?.db_id });
    requireFree(services, call, property, claim, { refusal: ({ by }) => refusalOf(by, reserve.proposal) });
  }
  const limits = limitsOf(rules);
  if (limits && !reserve.proposal) {
    const own = records
      .all(database, { user: reserve.user, proposal: false })
      .filter((other) => other.db_id !== before?.db_id);
    const last = own
      .filter((other) => other.property_id === property.db_id && other.status !== 'canceled')
      .sort((a, b) => (a.end < b.end ? 1 : -1))[0];
    keepLimits(limits, reserve, {
      before,
      last,
      holding: own.filter((other) => HOLDING.includes(other.status)).length,
    });
  }
  return reserve;
}

function instant(text: string | undefined): string {
  const time = Date.parse(text ?? '');
  return Number.isNaN(time) ? refuse(400, 'Invalid period') : new Date(time).toISOString();
}
