import { contractRecords } from '#local/contracts/contract-records';
import { notifyBroker } from '#local/deals/reserves/reserve-notices';
import { HOLDING, reserveRecords } from '#local/deals/reserves/reserve-records';
import { tellOfSale } from '#local/leases/lease-notices';
import { leaseRecords, type StoredLease } from '#local/leases/lease-records';
import { sameOwners, tellsHosts } from '#local/properties/property-hooks';
import { countPending } from '#local/properties/property-lists';
import { propertyRecords, type StoredProperty } from '#local/properties/property-records';
import { type Reason, Refusal } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { type Claim, confirms, holderOf, isEndedBy, isSameParty, isSameReserve, stateOf } from './claims.ts';
import {
  agreedEnd,
  claimOfContract,
  claimOfLease,
  claimsOn,
  clockAtHome,
  isMarked,
  sellingContracts,
  wonDealsOn,
} from './home-claims.ts';
import { showHolder } from './holder-view.ts';

type Caller = Pick<Call, 'database' | 'user' | 'rules'>;

/**
 * Updates a property's `status` and the days that stays block, from all its claims. Call it in the transaction that
 * changes a claim. Set `isTransferred` if that transaction has also changed the owners.
 */
export function applyHomeState(
  services: Services,
  database: string,
  id: number | null | undefined,
  isTransferred = false,
): void {
  const home = id ? propertyRecords(services).get(database, id) : undefined;
  if (!home) return;
  const claims = claimsOn(services, database, home);
  const status = stateOf(claims, home.set_status);
  const property_calendar = [
    ...home.property_calendar.filter((period) => !period.taken),
    ...claims.filter(({ by, use }) => use === 'stay' && by !== 'calendar').map(({ start, end }) => taken(start, end!)),
  ];
  // From now on the deal or lease decides when the property is free again.
  if (isMarked(home) && !claims.some(({ by }) => by === 'mark'))
    propertyRecords(services).update(database, home.db_id, { set_status: 'available' });
  if (status !== home.status) {
    const sold_value = status === 'solded' ? home.sale_value : null;
    propertyRecords(services).update(database, home.db_id, {
      status,
      sold_value,
      updated_at: new Date().toISOString(),
    });
    const buyers = claims.flatMap(({ use, people }) => (use === 'sale' ? people : []));
    const owners = home.owners.map(({ id }) => id);
    const isBuyers = isTransferred || owners.some((id) => buyers.includes(id));
    if (status === 'solded') tellOfSale(services, database, home.db_id, isBuyers ? owners : buyers, isBuyers);
    const takers = claims.filter((claim) => stateOf([claim]) === status).flatMap(({ people }) => people);
    const isGone = isTaken({ ...home, status });
    if ((isGone || status === 'rented') && !isTaken(home))
      tellsHosts.get(services)?.(database, home, takers, { stillForSale: !isGone });
  }
  if (JSON.stringify(property_calendar) !== JSON.stringify(home.property_calendar))
    propertyRecords(services).update(database, home.db_id, { property_calendar });
  countPending(services, database, home, { status });
}

/** Whether nobody else can get the property. One that is let may still be for sale. */
const isTaken = ({ status, sale_value }: Pick<StoredProperty, 'status' | 'sale_value'>): boolean =>
  status === 'solded' || (status === 'rented' && !sale_value);

const taken = (start: string, end: string): StoredProperty['property_calendar'][number] => ({
  initial_date: `${start}:00.000Z`,
  final_date: `${end}:00.000Z`,
  taken: true,
});

/** Refuses a claim that another one excludes, and says who holds the property. */
export function requireFree(
  services: Services,
  call: Caller,
  home: StoredProperty,
  wanted: Claim,
  refusal: (holder: Claim) => [status: number, reason: Reason],
): void {
  const holder = holderOf(wanted, claimsOn(services, call.database, home));
  if (holder) throw heldBy(services, call, holder, ...refusal(holder));
}

function heldBy(services: Services, call: Caller, holder: Claim, status: number, reason: Reason): Refusal {
  return new Refusal(status, reason, undefined, undefined, { held_by: showHolder(services, call, holder) });
}

/**
 * Sets a property's state by hand. Won deals, contracts of sales, and tenants whom the agency only found, no longer hold
 * it against that state. If other claims keep the property in its former state, the change is refused with the holder. A pending
 * property is only approved: its claims decide the new state.
 */
export function markHome(
  services: Services,
  call: Caller,
  before: StoredProperty,
  status: StoredProperty['status'],
): void {
  const { database } = call;
  const id = before.db_id;
  const home = propertyRecords(services).update(database, id, { set_status: status })!;
  const isStronger = (claim: Claim): boolean => stateOf([claim], status) !== status;
  if (before.status !== 'pending') {
    for (const { record } of wonDealsOn(services, database, home).filter(isStronger))
      reserveRecords(services).update(database, record, { over: true });
    for (const contract of sellingContracts(services, database, id))
      if (isStronger(claimOfContract(contract)))
        contractRecords(services).update(database, contract.db_id, { offered_again: true });
    for (const lease of leaseRecords(services).all(database, { property: id, status: 'ended' }))
      if (lease.tenant_stays && isStronger(claimOfLease(lease)))
        leaseRecords(services).update(database, lease.db_id, { tenant_stays: undefined });
  }
  applyHomeState(services, database, id, !sameOwners(before.owners, home.owners));
  if (isMarked(home)) tellOfMark(services, call, home);
  const now = propertyRecords(services).get(database, id)!.status;
  const holder = claimsOn(services, database, home).find((claim) => isStronger(claim) && stateOf([claim]) === now);
  if (holder && now === before.status) throw heldBy(services, call, holder, 409, 'homeIsHeld');
}

/** Notifies the brokers whose reserves and proposals are worth nothing if the property is sold or rented. */
function tellOfMark(services: Services, call: Caller, home: StoredProperty): void {
  const claims = claimsOn(services, call.database, home);
  const mark = claims.find(({ by }) => by === 'mark');
  for (const claim of claims)
    if (mark && (claim.by === 'reserve' || claim.by === 'proposal') && isEndedBy(claim, mark))
      notifyBroker(services, call, reserveRecords(services).get(call.database, claim.record)!, 'reserved_home_marked');
}

/**
 * Notifies the brokers who have reserved a property, have a proposal for it or are going to show it that it was
 * inactivated, unless they know already that it is sold or rented.
 */
export function tellOfInactivation(services: Services, call: Caller, home: StoredProperty): void {
  if (isTaken(home)) return;
  tellsHosts.get(services)?.(call.database, home, []);
  const where = { property: home.db_id, status: HOLDING, end: { from: new Date().toISOString() } };
  for (const reserve of reserveRecords(services).all(call.database, where))
    notifyBroker(services, call, reserve, 'reserved_home_inactivated');
}

/**
 * Call it when a lease ends: the won deal behind it, and a state set by hand, no longer hold the property or the days of
 * the stay.
 */
export function leaveHome(services: Services, database: string, lease: StoredLease): void {
  const home = propertyRecords(services).get(database, lease.property_id ?? 0);
  if (!home) return;
  const left = claimOfLease(lease);
  if (confirms(left, home.set_status, clockAtHome()))
    propertyRecords(services).update(database, home.db_id, { set_status: 'available' });
  // A deal for another time belongs to the next tenant, or to another stay of the same guest.
  const isOver = ({ use, start, end }: Claim): boolean =>
    use === left.use && start < agreedEnd(lease) && (!end || end > left.start);
  for (const claim of wonDealsOn(services, database, home))
    if (isSameReserve(claim, left) || (isOver(claim) && (left.use === 'rent' || isSameParty(claim, left))))
      reserveRecords(services).update(database, claim.record, { over: true });
}
