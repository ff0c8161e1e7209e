import { addDays } from '#core/dates/day';
import { readClock } from '#core/dates/instant';
import { contractRecords, type StoredContract } from '#local/contracts/contract-records';
import { dealRecords } from '#local/deals/deal-records';
import { HOLDING, reserveRecords, type StoredReserve } from '#local/deals/reserves/reserve-records';
import { isOver, leaseRecords, type StoredLease } from '#local/leases/lease-records';
import type { StoredProperty } from '#local/properties/property-records';
import type { Services } from '#local/services';
import { AGENCY_ZONE } from '#local/settings/agency-day';
import { type Claim, confirms, isLeaseOf, isSameReserve } from './claims.ts';

type Db = Pick<Services, 'db'>;
type Home = Pick<StoredProperty, 'db_id' | 'vacation_rental' | 'rental_value' | 'set_status' | 'property_calendar'>;

/** Claims use local time at the property, because stays are stored so. */
export function clockAtHome(instant: string | Date = new Date()): string {
  const { day, time } = readClock(instant, AGENCY_ZONE)!;
  return `${day}T${time.slice(0, 5)}`;
}

/**
 * All claims on a property, without a mark that a deal, lease or contract has confirmed. Open proposals and reserves come
 * last.
 */
export function claimsOn(services: Db, database: string, home: Home): Claim[] {
  const property = home.db_id;
  const leases = leaseRecords(services)
    .all(database, { property })
    .filter((lease) => !isOver(lease) || lease.tenant_stays || leavesLater(lease))
    .map((lease) => claimOfLease(lease));
  const won = wonDealsOn(services, database, home);
  const contracts = sellingContracts(services, database, property).map((contract) => claimOfContract(contract));
  const isConfirmed = [...won, ...leases, ...contracts].some((claim) =>
    confirms(claim, home.set_status, clockAtHome()),
  );
  const open = reserveRecords(services).all(database, { property, status: HOLDING }, ['start']);
  return [
    ...won.filter((deal) => !leases.some((lease) => !lease.leaving && replaces(lease, deal))),
    ...leases,
    ...contracts,
    ...(isConfirmed ? [] : markOf(home)),
    ...closedTimes(home),
    ...open.map((reserve) => claimOfReserve(services, database, home, reserve)),
  ];
}

/** Whether a lease takes the place of its won deal. A guest may have several stays, so a stay's lease must name the deal. */
const replaces = (lease: Claim, deal: Claim): boolean =>
  isSameReserve(lease, deal) || (!deal.end && isLeaseOf(lease, deal));

/** The claims of won deals, also of those that have a lease by now. */
export const wonDealsOn = (services: Db, database: string, home: Home): Claim[] =>
  reserveRecords(services)
    .all(database, { property: home.db_id, status: 'deal_win' }, ['start'])
    .filter(({ over }) => !over)
    .map((reserve) => claimOfReserve(services, database, home, reserve));

/** The claim of a reserve, a proposal or a won deal. */
export function claimOfReserve(
  services: Db,
  database: string,
  home: Pick<Home, 'vacation_rental' | 'rental_value'>,
  reserve: Omit<StoredReserve, 'db_id' | 'code' | 'created_at'> & { db_id?: number },
): Claim {
  const { db_id = null, status, proposal, finality, contact_id, deal_id } = reserve;
  const [start, end] = [clockAtHome(reserve.start), clockAtHome(reserve.end)];
  const deal = deal_id ? dealRecords(services).get(database, deal_id) : undefined;
  const use = useOf(finality || (deal?.interest === 'buy' ? 'sale' : (deal?.interest ?? '')), home);
  const by = status === 'deal_win' ? 'deal' : proposal ? 'proposal' : 'reserve';
  // Sales and rentals have no end. Reserves may hold beyond theirs, depending on the deal's stage. Stays always end.
  const isOpen = use !== 'stay' && (by === 'deal' || (!!db_id && end <= clockAtHome()));
  return {
    by,
    use,
    start,
    end: isOpen ? null : end,
    people: [
      contact_id,
      deal?.contact_id,
      ...(deal?.participants ?? []).map((one) => Number(one.participant_id)),
    ].filter((id) => !!id) as number[],
    reserve: db_id,
    record: db_id ?? 0,
  };
}

/** The use of a reserve. One without a deal may have no finality; then the property's prices decide. */
function useOf(
  finality: string,
  { vacation_rental, rental_value }: Pick<Home, 'vacation_rental' | 'rental_value'>,
): Claim['use'] {
  if (finality === 'sale' || finality === 'rent') return finality;
  if (finality === 'vacation_rental' || vacation_rental) return 'stay';
  return rental_value ? 'rent' : 'sale';
}

/** The contracts that have sold a property, until a user offers it again. */
export const sellingContracts = (services: Db, database: string, property: number): StoredContract[] =>
  contractRecords(services)
    .all(database, { property })
    .filter((contract) => hasSold(contract));

/** Whether a contract holds its property as sold. A canceled sale doesn't. */
export const hasSold = ({ contract_type, property_id, status, offered_again }: StoredContract): boolean =>
  contract_type === 'sale' && !!property_id && status !== 'canceled' && !offered_again;

/** The claim of a sale's contract. After the last payment it only marks the property as sold: the buyer may sell it. */
export function claimOfContract({ db_id, status, contacts }: Omit<StoredContract, 'code'>): Claim {
  const sold = { use: 'sale', start: '', end: null } as const;
  if (status === 'ended') return { ...WITHOUT_RECORD, ...sold, by: 'mark' };
  return { ...sold, by: 'contract', people: contacts.map(({ id }) => id), reserve: null, record: db_id };
}

type LeaseTerm = Pick<StoredLease, 'status' | 'lease_type' | 'start_at' | 'end_at' | 'indeterminate' | 'termination'>;

/** The claim of a lease. A rental holds beyond its last day until it is ended, or until the tenant leaves after notice. */
export function claimOfLease(
  lease: LeaseTerm & Pick<StoredLease, 'tenants' | 'reserve_id'> & { db_id?: number },
): Claim {
  const use = lease.lease_type === 'vacation_rental' ? 'stay' : 'rent';
  const leaving = hasNotice(lease);
  const end = leaving ? moveOut(lease) : agreedEnd(lease);
  return {
    by: 'lease',
    use,
    start: written(lease.start_at),
    end: use === 'rent' && !leaving && (lease.indeterminate || end <= clockAtHome()) ? null : end,
    people: lease.tenants.map((tenant) => tenant.id),
    reserve: lease.reserve_id ?? null,
    record: lease.db_id ?? 0,
    ...(leaving && { leaving }),
  };
}

/** Whether the lease is canceled, or was ended before its tenant leaves. */
const hasNotice = ({ status, termination }: Pick<LeaseTerm, 'status' | 'termination'>): boolean =>
  status === 'canceled' || (status === 'ended' && (termination.move_out_date ?? '') > clockAtHome().slice(0, 10));

/** When the tenant of a canceled or ended lease leaves; guests leave at the agreed time of day. */
function moveOut({ termination: { move_out_date: day }, end_at }: LeaseTerm): string {
  if (!day) return '';
  return end_at.length > 10 ? `${day}${end_at.slice(10, 16)}` : written(day, 1);
}

/** Whether the tenant still lives in the property, although the lease is canceled or ended. */
export function leavesLater(lease: LeaseTerm): boolean {
  const end = hasNotice(lease) ? moveOut(lease) : '';
  return end > clockAtHome() && end > written(lease.start_at);
}

/** Local time from a stored text. Stays and blocked times have a local time in spite of a "Z"; other leases only days. */
const written = (at: string, days = 0): string => (at.length > 10 ? at.slice(0, 16) : `${addDays(at, days)}T00:00`);

export const agreedEnd = ({ end_at }: Pick<StoredLease, 'end_at'>): string => written(end_at, 1);

const WITHOUT_RECORD = { people: [], reserve: null, record: 0 };

/** Whether a user has set the property's state by hand to sold or rented. */
export const isMarked = ({ set_status }: Pick<Home, 'set_status'>): boolean =>
  set_status === 'solded' || set_status === 'rented';

const markOf = (home: Home): Claim[] =>
  isMarked(home)
    ? [{ ...WITHOUT_RECORD, by: 'mark', use: home.set_status === 'solded' ? 'sale' : 'rent', start: '', end: null }]
    : [];

function closedTimes({ property_calendar }: Home): Claim[] {
  return property_calendar
    .filter((period) => !period.taken)
    .map(({ initial_date, final_date }) => ({
      ...WITHOUT_RECORD,
      by: 'calendar',
      use: 'stay',
      start: written(initial_date),
      end: written(final_date, 1),
    }));
}
