import { escapeHtml } from '#core/markup/escape-html';
import { finalityOf } from '#deals/property-reserve';
import { holderOf, isEndedBy } from '#local/homes/claims';
import { claimOfReserve, claimsOn } from '#local/homes/home-claims';
import { applyHomeState, requireFree } from '#local/homes/home-state';
import type { Services } from '#local/services';
import { notify } from '#local/notifications/notifications';
import { placeFor } from '#local/properties/place-for';
import { propertyRecords } from '#local/properties/property-records';
import type { Call } from '#local/rest/api';
import type { StoredDeal } from '../deal-records.ts';
import { pipelineStages } from '../pipelines/pipeline-records.ts';
import { notifyBroker } from './reserve-notices.ts';
import { forgetReserve, letHistoriesFollow } from './reserve-histories.ts';
import { dealOf, HOLDING, reserveRecords, type StoredReserve } from './reserve-records.ts';

type Caller = Pick<Call, 'database' | 'user' | 'rules'>;

function cancelReserve(services: Services, database: string, reserve: StoredReserve, by: number): void {
  const ended = { by, was: reserve.status, at: new Date().toISOString() };
  const after = reserveRecords(services).update(database, reserve.db_id, { status: 'canceled', ended })!;
  letHistoriesFollow(services, database, reserve, after);
}

/** Whether a reserve that had ended can hold its property again, because no other claim has taken it. */
export function isFree(services: Services, database: string, reserve: StoredReserve): boolean {
  const home = propertyRecords(services).get(database, reserve.property_id);
  const deal = dealOf(services, database, reserve);
  if (!home || (deal && deal.status !== 'in progress')) return false;
  return !holderOf(claimOfReserve(services, database, home, reserve), claimsOn(services, database, home));
}

/** Restores the reserves that the end of a deal has canceled: first the deal's own, then those of others. */
function restoreReserves(services: Services, call: Caller, deal: StoredDeal, properties: number[]): void {
  const { database } = call;
  const ended = reserveRecords(services)
    .all(database, { property: properties, status: ['deal_win', 'canceled'] }, ['start'])
    .filter((one) => (one.ended?.by ?? (one.status === 'deal_win' && one.deal_id)) === deal.db_id);
  const isOwn = (reserve: StoredReserve): boolean => reserve.deal_id === deal.db_id;
  for (const reserve of [...ended.filter(isOwn), ...ended.filter((one) => !isOwn(one))]) {
    const hasExpired = isTimeOver(services, database, reserve);
    const back: StoredReserve = {
      ...reserve,
      status: hasExpired ? 'expired' : (reserve.ended?.was ?? 'active'),
      ended: undefined,
      over: undefined,
    };
    const after = hasExpired || isFree(services, database, back) ? back : { ...reserve, status: 'canceled' as const };
    reserveRecords(services).update(database, reserve.db_id, after);
    letHistoriesFollow(services, database, reserve, after);
    if (after === back && !isOwn(reserve) && !hasExpired) notifyBroker(services, call, reserve, 'reserve_restored');
  }
}

/** Chooses the reserve with which a deal is won: an accepted one first, then a proposal, then the latest. */
export function chooseWinning(reserves: readonly StoredReserve[]): StoredReserve | undefined {
  const rank = ({ proposal, status }: StoredReserve): number => (status === 'accepted' ? 2 : 0) + (proposal ? 1 : 0);
  return reserves.reduce<StoredReserve | undefined>(
    (best, reserve) => (!best || rank(reserve) >= rank(best) ? reserve : best),
    undefined,
  );
}

/** The reserve with which the deal would be won now. */
export const winningReserve = (services: Services, database: string, deal: number): StoredReserve | undefined =>
  chooseWinning(reserveRecords(services).all(database, { deal, status: HOLDING }, ['offered']));

/**
 * Updates the reserves after the status of their deal has changed. A won deal takes its property, a lost one releases
 * it, and a reopened one reserves it again. `wonWith` is the key of the reserve with which a restored deal was won.
 */
export function updateReserves(services: Services, call: Caller, deal: StoredDeal, wonWith?: number): void {
  const { database } = call;
  const own = reserveRecords(services).all(database, { deal: deal.db_id }, ['offered']);
  const holding = own.filter((reserve) => HOLDING.includes(reserve.status));
  const won =
    deal.status === 'win' ? (holding.find(({ db_id }) => db_id === wonWith) ?? chooseWinning(holding)) : undefined;
  for (const reserve of deal.status === 'in progress' ? [] : holding)
    if (reserve !== won) cancelReserve(services, database, reserve, deal.db_id);
  if (won) takeProperty(services, call, deal, won);
  const properties = [...new Set(own.map((reserve) => reserve.property_id))];
  if (deal.status !== 'win') restoreReserves(services, call, deal, properties);
  for (const id of properties) applyHomeState(services, database, id);
}

/** Gives the property to the deal and ends other reserves and proposals. Refuses if the property is taken. */
function takeProperty(services: Services, call: Caller, deal: StoredDeal, reserve: StoredReserve): void {
  const { database } = call;
  const after: StoredReserve = {
    ...reserve,
    status: 'deal_win',
    finality: finalityOf(deal.interest),
    ended: { by: deal.db_id, was: reserve.status },
  };
  const home = propertyRecords(services).get(database, reserve.property_id);
  if (home) {
    const claim = claimOfReserve(services, database, home, after);
    requireFree(services, call, home, claim, () => [409, 'homeIsHeld']);
    for (const other of reserveRecords(services).all(database, { property: home.db_id, status: HOLDING }))
      if (other.db_id !== reserve.db_id && isEndedBy(claimOfReserve(services, database, home, other), claim)) {
        cancelReserve(services, database, other, deal.db_id);
        notifyBroker(services, call, other, 'reserve_taken');
      }
  }
  reserveRecords(services).update(database, reserve.db_id, after);
  letHistoriesFollow(services, database, reserve, after);
}

/** Whether the reserve expires now. In some stages of deals, reserves hold beyond their end. */
function isTimeOver(services: Services, database: string, reserve: StoredReserve, now = new Date()): boolean {
  if (reserve.end > now.toISOString()) return false;
  const deal = dealOf(services, database, reserve);
  return !deal || !pipelineStages(services).get(database, deal.stage)?.not_expires_reserves;
}

/** Ends reserves whose time is over. Call it before reading reserves. */
export function expireReserves(services: Services, database: string, now = new Date()): void {
  const over = reserveRecords(services).all(database, { status: HOLDING, end: { to: now.toISOString() } });
  services.db.forEach(over, (reserve) => {
    if (!isTimeOver(services, database, reserve, now)) return;
    reserveRecords(services).update(database, reserve.db_id, { status: 'expired' });
    applyHomeState(services, database, reserve.property_id);
    const property = propertyRecords(services).get(database, reserve.property_id);
    if (reserve.user)
      notify(services, database, reserve.user, {
        type: 'reserve_expired',
        title: reserve.proposal ? 'proposal_expired' : 'reserve_expired',
        description: escapeHtml(property ? placeFor(services, database, reserve.user, property) : ''),
        link: { type: 'PropertyReserve', db_id: reserve.db_id },
      });
  });
}

/** Gives the client of a deal to its reserves and proposals, if the deal had another client before. */
export function letReservesFollow(
  services: Services,
  database: string,
  { db_id: deal, contact_id }: StoredDeal,
  before: StoredDeal,
): void {
  if (contact_id === before.contact_id) return;
  for (const reserve of reserveRecords(services).all(database, { deal, contact: before.contact_id ?? 0 }))
    letHistoriesFollow(
      services,
      database,
      reserve,
      reserveRecords(services).update(database, reserve.db_id, { contact_id })!,
    );
}

/**
 * Gives the former user's reserves and proposals of a deal to the deal's present user: the open ones, and those that
 * come back if a deal is reopened.
 */
export function passOnReserves(services: Services, database: string, { db_id, user }: StoredDeal, from: string): void {
  for (const reserve of reserveRecords(services).all(database, { deal: db_id, user: from }))
    if (reserve.status !== 'canceled' || reserve.ended)
      reserveRecords(services).update(database, reserve.db_id, { user });
}

export function removeReserve(services: Services, database: string, reserve: StoredReserve): void {
  forgetReserve(services, database, reserve);
  reserveRecords(services).remove(database, reserve.db_id);
  applyHomeState(services, database, reserve.property_id);
}
