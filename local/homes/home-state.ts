import { reserveRecords } from '#local/deals/reserves/reserve-records';
import type { StoredLease } from '#local/leases/lease-records';
import { countPending } from '#local/properties/property-lists';
import { propertyRecords, type StoredProperty } from '#local/properties/property-records';
import { type Reason, Refusal } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { type Claim, holderOf, isSameParty, stateOf } from './claims.ts';
import { agreedEnd, claimOfLease, claimsOn } from './home-claims.ts';
import { showHolder } from './holder-view.ts';

type Caller = Pick<Call, 'database' | 'user' | 'rules'>;

/**
 * Updates a property's `status` and the days that stays block, from all its claims. Call it in the transaction that
 * changes a claim.
 */
export function applyHomeState(services: Services, database: string, id: number | null | undefined): void {
  const home = id ? propertyRecords(services).get(database, id) : undefined;
  if (!home) return;
  const claims = claimsOn(services, database, home);
  const status = stateOf(claims, home.set_status);
  const property_calendar = [
    ...home.property_calendar.filter((period) => !period.taken),
    ...claims.filter(({ by, use }) => use === 'stay' && by !== 'calendar').map(({ start, end }) => taken(start, end!)),
  ];
  if (status !== home.status) {
    const sold_value = status === 'solded' ? home.sale_value : null;
    propertyRecords(services).update(database, home.db_id, {
      status,
      sold_value,
      updated_at: new Date().toISOString(),
    });
  }
  if (JSON.stringify(property_calendar) !== JSON.stringify(home.property_calendar))
    propertyRecords(services).update(database, home.db_id, { property_calendar });
  countPending(services, database, home, { status });
}

const taken = (start: string, end: string): StoredProperty['property_calendar'][number] => ({
  initial_date: `${start}:00.000Z`,
  final_date: `${end}:00.000Z`,
  taken: true,
});

/** Refuses a claim that another one excludes, and says who holds the property. `where` selects the claims that count. */
export function requireFree(
  services: Services,
  call: Caller,
  home: StoredProperty,
  wanted: Claim,
  {
    where = () => true,
    refusal,
  }: { where?: (claim: Claim) => boolean; refusal: (holder: Claim) => [status: number, reason: Reason] },
): void {
  const holder = holderOf(wanted, claimsOn(services, call.database, home).filter(where));
  if (holder) throw heldBy(services, call, holder, ...refusal(holder));
}

function heldBy(services: Services, call: Caller, holder: Claim, status: number, reason: Reason): Refusal {
  return new Refusal(status, reason, undefined, undefined, { held_by: showHolder(services, call, holder) });
}

/**
 * Sets a property's state by hand. Deals that were won before no longer hold it. If another claim demands a stronger
 * state, the change is refused with the holder. A pending property is only approved: its claims decide the new state.
 */
export function markHome(
  services: Services,
  call: Caller,
  before: StoredProperty,
  status: StoredProperty['status'],
): void {
  const { database } = call;
  const home = propertyRecords(services).update(database, before.db_id, { set_status: status })!;
  if (before.status === 'pending') return applyHomeState(services, database, home.db_id);
  const won = claimsOn(services, database, home).filter(({ by, use }) => by === 'deal' && use !== 'stay');
  for (const { record } of won) reserveRecords(services).update(database, record, { over: true });
  const stronger = claimsOn(services, database, home).find((claim) => stateOf([claim], status) !== status);
  if (stronger) throw heldBy(services, call, stronger, 409, 'homeIsHeld');
  applyHomeState(services, database, home.db_id);
}

/** Call it when a lease ends: the won deal behind it no longer holds the property or the days of the stay. */
export function leaveHome(services: Services, database: string, lease: StoredLease): void {
  const home = propertyRecords(services).get(database, lease.property_id ?? 0);
  if (!home) return;
  const left = claimOfLease(lease);
  // A deal that begins after the lease belongs to the next tenant, or to another stay of the same guest.
  const isOver = ({ by, use, start }: Claim): boolean => by === 'deal' && use === left.use && start < agreedEnd(lease);
  for (const claim of claimsOn(services, database, home))
    if (isOver(claim) && (left.use === 'rent' || isSameParty(claim, left)))
      reserveRecords(services).update(database, claim.record, { over: true });
}
