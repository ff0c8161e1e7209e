import { isSameParty } from '#local/homes/claims';
import { claimOfLease, claimOfReserve } from '#local/homes/home-claims';
import { leaseRecords } from '#local/leases/lease-records';
import { propertyRecords } from '#local/properties/property-records';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { successorOf } from '#local/users/hand-over';
import type { StoredDeal } from '../deal-records.ts';
import { chooseWinning, isFree, updateReserves } from './reserve-changes.ts';
import { letHistoriesFollow, tellOfReserve } from './reserve-histories.ts';
import { HOLDING, reserveRecords, type StoredReserve } from './reserve-records.ts';

type Caller = Pick<Call, 'database' | 'user' | 'rules'>;

/** Restores the reserves and proposals of a deleted deal. Returns those that no longer hold their property. */
export function putReservesBack(
  services: Services,
  database: string,
  deal: StoredDeal,
  reserves: readonly StoredReserve[],
): StoredReserve[] {
  const records = reserveRecords(services);
  return reserves.filter((reserve) => {
    const now = records.get(database, reserve.db_id);
    if (now) {
      // Reserves remain when their deal is deleted, and may belong to another deal now.
      const after = now.deal_id ? now : records.update(database, now.db_id, { deal_id: deal.db_id })!;
      if (after !== now) letHistoriesFollow(services, database, now, after);
      return after.deal_id !== deal.db_id;
    }
    if (!propertyRecords(services).get(database, reserve.property_id)) return true;
    const ends = HOLDING.includes(reserve.status) && !isFree(services, database, reserve);
    const ended = { by: deal.db_id, was: reserve.status };
    tellOfReserve(
      services,
      database,
      records.putBack(database, {
        ...reserve,
        user: successorOf(services, database, reserve.user),
        ...(ends && { status: 'canceled', ended }),
      }),
      reserve.user,
    );
    return ends && deal.status === 'in progress';
  });
}

/**
 * Updates the reserves after a deal was restored with another status. A won deal takes its property again, or is
 * refused if the property is taken. `then` are the deal's reserves at the time of the restored state.
 */
export function letReservesReturn(
  services: Services,
  call: Caller,
  deal: StoredDeal,
  then: readonly StoredReserve[] | undefined,
): void {
  const { database } = call;
  if (deal.status !== 'win') return updateReserves(services, call, deal);
  const own = reserveRecords(services).all(database, { deal: deal.db_id }, ['offered']);
  const won =
    then?.find(({ status }) => status === 'deal_win') ??
    chooseWinning(own.filter(({ status, ended }) => status === 'deal_win' || ended?.by === deal.db_id));
  if (won && !hasMovedOut(services, database, won, then)) {
    const { status, ended } = won;
    const before = status === 'deal_win' ? (ended?.was ?? 'accepted') : status;
    reserveRecords(services).putBack(database, {
      ...won,
      status: HOLDING.includes(before) ? before : 'accepted',
      ended: undefined,
      over: undefined,
    });
  }
  updateReserves(services, call, deal, won?.db_id);
}

/** Whether the tenant or guest of the won deal has moved out. */
function hasMovedOut(
  services: Services,
  database: string,
  won: StoredReserve,
  then: readonly StoredReserve[] | undefined,
): boolean {
  const home = propertyRecords(services).get(database, won.property_id);
  if (!home || (then && won.over)) return true;
  const claim = claimOfReserve(services, database, home, won);
  const now = reserveRecords(services).get(database, won.db_id);
  const ended = leaseRecords(services).all(database, { property: won.property_id, over: true });
  return !!now?.over && claim.use !== 'sale' && ended.some((lease) => isSameParty(claimOfLease(lease), claim));
}
