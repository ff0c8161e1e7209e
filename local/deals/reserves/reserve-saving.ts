/*
 * Creates, changes and deletes property reserves inside database transactions. Creating and
 * updating both pass what was sent through one check, which fills gaps from the earlier reserve or
 * from defaults, normalizes the times and refuses conflicts before anything is written. After the
 * write come the histories, then the takeover by a deal that is already won, and last the state of
 * the homes concerned. Properties given up by brokers with limits are remembered in separate
 * records, so that the waiting time can still be worked out once the reserve is gone or has moved.
 */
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
import type { StoredDeal } from '../deal-records.ts';
import { clientOf } from '../deal-rights.ts';
import { changeDeal, wonPrice } from '../deal-saving.ts';
import { expireReserves, removeReserve, updateReserves } from './reserve-changes.ts';
import { letHistoriesFollow, tellOfReserve } from './reserve-histories.ts';
import { dealOf, givenUpReserves, HOLDING, pricedAt, reserveRecords, type StoredReserve } from './reserve-records.ts';
import { keepLimits, limitsOf } from './reserve-rules.ts';

/**
 * A field left undefined keeps its earlier value on an update and gets its default on creation.
 */
export type SentReserve = Partial<Omit<PropertyReserve, 'db_id'>>;
type Saved = Pick<StoredReserve, 'db_id' | 'code'>;

export function createReserve(services: Services, call: Call, sent: SentReserve | undefined): Saved {
  const { database, user } = call;
  return services.db.transaction(() => {
    // Runs before checked, which counts the user's reserves by their status.
    expireReserves(services, database);
    const stored = reserveRecords(services).insert(database, {
      ...checked(services, call, sent),
      status: 'active',
      created_at: new Date().toISOString(),
    });
    tellOfReserve(services, database, stored, user.uid);
    takeIfWon(services, call, stored);
    applyHomeState(services, database, stored.property_id);
    return { db_id: stored.db_id, code: stored.code };
  });
}

export function updateReserve(
  services: Services,
  call: Call,
  before: StoredReserve,
  sent: SentReserve | undefined,
): Saved {
  // Rights and the settled state are checked before the transaction starts, so a refusal here
  // touches nothing.
  const { database } = call;
  requireOnReserve(call, before);
  if (isSettled(before)) refuse(409, 'reserveHasEnded');
  services.db.transaction(() => {
    const after = checked(services, call, sent, before);
    // Only an expired reserve whose new end lies in the future becomes active; otherwise the
    // status stays as it was, so editing the description of an expired reserve doesn't revive it.
    const status = activates(after, before) ? 'active' : before.status;
    const now = new Date().toISOString();
    // Compares by identity, which is enough because PRICED and OFFERED list only plain values,
    // with times already normalized by checked.
    const differs = (field: keyof typeof after): boolean => before[field] !== after[field];
    // A new offer date comes from a change of property, price or period, a new price date only
    // from the first two. Moving just the end sets offered_at to now and keeps pricedAt(before);
    // changing the value sets both to now. A new description or contact touches neither.
    const stored = reserveRecords(services).update(database, before.db_id, {
      ...after,
      status,
      ...(OFFERED.some(differs) && { offered_at: now, priced_at: PRICED.some(differs) ? now : pricedAt(before) }),
    })!;
    letHistoriesFollow(services, database, before, stored);
    // Moving a reserve to another property gives up the former one, just as deleting it would.
    if (after.property_id !== before.property_id) keepGivenUp(services, call, before);
    takeIfWon(services, call, stored);
    // The set holds one id if the property stayed the same and two if it changed, so the home left
    // behind is refreshed as well as the new one.
    for (const id of new Set([before.property_id, after.property_id])) applyHomeState(services, database, id);
  });
  return { db_id: before.db_id, code: before.code };
}

export function deleteReserve(services: Services, call: Call, reserve: StoredReserve): object {
  const { database } = call;
  requireOnReserve(call, reserve);
  // Without this reserve, the property of a won deal would be offered again.
  if (reserve.status === 'deal_win' && dealOf(services, database, reserve)?.status === 'win') refuse(409, 'dealIsWon');
  services.db.transaction(() => {
    removeReserve(services, database, reserve);
    // Deleting removes the row that lastEnd would have read, so the end has to be kept separately.
    keepGivenUp(services, call, reserve);
  });
  return {};
}

/**
 * Fields that make up the price offer. A change to one of them renews both priced_at and
 * offered_at.
 */
const PRICED = ['property_id', 'proposal', 'value'] as const;
const OFFERED = [...PRICED, 'start', 'end'] as const;

/**
 * If the deal of a new or extended reserve is already won, it takes the property now, at the proposal's price unless the
 * deal's value was changed after it.
 */
function takeIfWon(services: Services, call: Call, reserve: StoredReserve): void {
  // Does nothing unless the deal is won and the reserve has one of the HOLDING statuses. The price
  // is read before updateReserves runs, and an undefined price leaves the deal's value alone.
  const deal = dealOf(services, call.database, reserve);
  if (deal?.status !== 'win' || !HOLDING.includes(reserve.status)) return;
  const price = wonPrice(services, call.database, deal);
  updateReserves(services, call, deal);
  if (price !== undefined) changeDeal(services, call, deal, { value: price });
}

/** Extending an expired reserve activates it again. */
const activates = ({ end }: Pick<StoredReserve, 'end'>, before: StoredReserve): boolean =>
  before.status === 'expired' && Date.parse(end) > Date.now();

/** Refuses a reserve for a lost deal, and a second property for a won one. */
function requireOpen(services: Services, database: string, deal: StoredDeal): void {
  // A won deal without a reserve in deal_win may still get one, which takeIfWon then settles. Once
  // such a reserve exists, further ones are refused.
  const isSettled = reserveRecords(services).count(database, { deal: deal.db_id, status: 'deal_win' }) > 0;
  if (deal.status === 'lost' || (deal.status === 'win' && isSettled)) refuse(409, 'dealHasEnded');
}

/** Remembers when a broker with limits has given up a property, because they must wait before reserving it again. */
function keepGivenUp(services: Services, { database, rules }: Call, reserve: StoredReserve): void {
  // Proposals are exempt from the limits, and users without limits have no waiting time to keep.
  if (reserve.proposal || !limitsOf(rules)) return;
  const { user, property_id: property } = reserve;
  // A reserve given up before its end counts up to now; one that had already run out counts up to
  // its own end.
  const end = earlier(reserve.end, new Date().toISOString());
  // Keeps one record for each user and property and only moves its end forward, so giving up an
  // older reserve later can't shorten the wait.
  const [known] = givenUpReserves(services).all(database, { user, property });
  if (!known) givenUpReserves(services).insert(database, { user, property, end });
  else if (known.end < end) givenUpReserves(services).update(database, known.db_id, { end });
}

/**
 * Compares text, which matches the order in time because both sides are ISO strings in UTC from
 * toISOString.
 */
const earlier = (one: string, other: string): string => (one < other ? one : other);

/** When the user's last reserve of the property ended. Reserves that another deal has ended don't count. */
function lastEnd(services: Services, database: string, user: string, property: number, own: StoredReserve[]): string {
  // A canceled reserve counts only if its own deal ended it, and then up to the cancellation if
  // that came first: with an end on the 10th and a cancellation on the 5th, the 5th counts.
  // Otherwise it yields an empty string, which sorts before any date and so loses to every real
  // end.
  const ends = own.map(({ end, status, deal_id, ended }) => {
    if (status !== 'canceled') return end;
    return ended?.at && ended.by === deal_id ? earlier(end, ended.at) : '';
  });
  const givenUp = givenUpReserves(services).all(database, { user, property });
  // Returns an empty string if the user has neither earlier reserves nor given-up records for the
  // property.
  return [...ends, ...givenUp.map(({ end }) => end)].sort().at(-1) ?? '';
}

/** Brokers may change their own reserves, users with full access to reserves all. */
function requireOnReserve({ user, rules }: Pick<Call, 'user' | 'rules'>, { user: owner }: StoredReserve): void {
  if (owner !== user.uid && !rules.admin && !allows(rules.reserve?.own, 'read_write_delete'))
    refuse(403, 'notPermitted');
}

/**
 * Fields that decide whether an update needs a new conflict check. Value, description and
 * guarantee aren't among them, so they can be edited without testing the claim again.
 */
const KEPT = ['property_id', 'contact_id', 'start', 'end', 'proposal'] as const;

/**
 * Chooses the reply by who holds the home and by what is being asked for: a proposal against a
 * proposal gets 422, every other clash 409 with a reason that tells reserved days from other
 * holds.
 */
function refusalOf(holder: Claim['by'], proposal: boolean): [status: number, reason: Reason] {
  if (holder === 'proposal' && proposal) return [422, 'Property has an active proposal'];
  return [409, holder === 'proposal' || holder === 'reserve' ? 'reserveDaysTaken' : 'homeIsHeld'];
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
  // An undefined deal_id keeps the earlier deal; any other value is looked up anew.
  const deal =
    sent.deal_id === undefined
      ? before && dealOf(services, database, before)
      : findDeal(services, database, sent.deal_id);
  // Null is a real value here: it removes the contact, while undefined keeps the former one.
  const contact = contactRecords(services).get(
    database,
    (sent.contact_id === undefined ? before?.contact_id : sent.contact_id) ?? '',
  );
  // Access to the deal is required only when the reserve is newly linked to it, so somebody who
  // may edit the reserve can do so without seeing its existing deal.
  if (deal && deal.db_id !== before?.deal_id) requireDeal(services, call, deal, 'read');
  const moves = property.db_id !== before?.property_id;
  requireLinkable(services, call, [sent.contact_id], [before?.contact_id, clientOf(call, deal)]);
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
  const kept = moves ? undefined : before;
  // Holds the end from before the first extension. Extending from the 10th to the 15th stores the
  // 10th, and a further extension to the 20th keeps the 10th. Moving to another property drops it,
  // because kept is then undefined.
  reserve.agreed_end = kept?.agreed_end ?? (kept && reserve.end > kept.end ? kept.end : undefined);
  // An ended deal blocks new links and reactivations, but other edits to a reserve that already
  // belongs to it still pass.
  if (deal && (deal.db_id !== before?.deal_id || activates(reserve, before))) requireOpen(services, database, deal);
  if (reserve.proposal && !reserve.deal_id) refuse(400, 'Deal is required');
  // The negated comparison also catches NaN, which Number gives for text that isn't a number.
  if (reserve.proposal && !(reserve.value > 0)) refuse(400, 'valueMissing');
  if (reserve.end < reserve.start) refuse(400, 'Invalid period');

  // With no earlier reserve the fields can't all match, so a new one is always tested. An expired
  // reserve is tested even if nothing changed, as others may have claimed the days since.
  const isSame = before?.status !== 'expired' && KEPT.every((field) => before?.[field] === reserve[field]);
  if (!isSame) {
    // The claim is built as active whatever the stored status, so an expired reserve is tested as
    // the live one it may become.
    const claim = claimOfReserve(services, database, property, { ...reserve, status: 'active', db_id: before?.db_id });
    requireFree(services, call, property, claim, ({ by }) => refusalOf(by, reserve.proposal));
  }
  const limits = limitsOf(rules);
  if (limits && !reserve.proposal) {
    // Leaves out the reserve being changed, so it counts neither towards its own waiting time nor
    // towards the number held.
    const own = records
      .all(database, { user: reserve.user, proposal: false })
      .filter((other) => other.db_id !== before?.db_id);
    const same = own.filter((other) => other.property_id === property.db_id);
    keepLimits(limits, reserve, {
      before: kept,
      last: { end: lastEnd(services, database, reserve.user, property.db_id, same) },
      holding: own.filter((other) => HOLDING.includes(other.status)).length,
    });
  }
  return reserve;
}

/**
 * Turns any parseable time into a UTC ISO string. The text comparisons of start, end and KEPT
 * fields depend on this one format; missing or unreadable times are refused with 400.
 */
function instant(text: string | undefined): string {
  const time = Date.parse(text ?? '');
  return Number.isNaN(time) ? refuse(400, 'Invalid period') : new Date(time).toISOString();
}
