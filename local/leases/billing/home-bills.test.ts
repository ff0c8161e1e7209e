/*
 * Checks that the agency pays a home's monthly condominium bill once, and that the landlord bears
 * it just for the days without a tenant, when tenants leave, stay longer or are replaced. The
 * tests store leases for one home on a test server, write invoices with `bill` or settle with
 * `leave` and `settle`, and compare the totals from `bornBy`. Server and home are shared, and the
 * order of calls matters, because the bills already stored decide what the next invoice pays.
 */
import type { Day } from '#core/dates/day';
import type { UserProfile } from '#core/user/user-profile';
import { sumMoney } from '#core/money/money';
import { propertyRecords } from '#local/properties/property-records';
import { invoiceRecords, STANDING, type StoredInvoice } from '#local/invoices/invoice-records';
import { startTestServer, type TestServer } from '#local/test-client';
import { isManaged } from '#leases/item-kinds';
import { fillLease } from '#leases/lease';
import { fillLeaseItem } from '#leases/lease-item';
import { leaseRecords, type StoredLease } from '../lease-records.ts';
import { GOES_ON, settleLease } from '../lease-ending.ts';
import { billAfter } from './invoice-periods.ts';
import { writeNextInvoice } from './invoice-writing.ts';

const database = 'serra-azul';
let server: TestServer;
/**
 * Has exactly one owner, so `shares[0]` in `bornBy` is the landlords' whole part, and starts
 * without leases, whose bills could count as paid for the same months.
 */
let home: number;
beforeAll(async () => {
  server = await startTestServer();
  home = propertyRecords(server.services)
    .all(database)
    .find(
      ({ owners, db_id }) => owners.length === 1 && !leaseRecords(server.services).count(database, { property: db_id }),
    )!.db_id;
});
afterAll(() => server.close());
// `billsToPay` looks at the other leases of the property too, so one left over from an earlier
// test could make March look paid already.
afterEach(() => {
  for (const { db_id } of leasesOfHome()) leaseRecords(server.services).remove(database, db_id);
});

const leasesOfHome = (): StoredLease[] => leaseRecords(server.services).all(database, { property: home });

/**
 * At 310, a day of a 31-day month costs 10, so the expected sums can be read as days: -110 is 11
 * days borne by the landlord.
 */
const fee = fillLeaseItem({
  ...{ description: 'Condomínio', value: 310, behavior: 'charge_tenant_and_real_estate_manage' },
  ...{ recurrent: true, ongoing: true },
});

type Days = [start: Day, end: Day | null, nextStart: Day, nextEnd: Day];

/** A lease of the home, billed up to the day before `nextStart`. */
function leaseOf([start_at, end_at, from, to]: Days, more: Partial<StoredLease> = {}): StoredLease {
  const [some] = leaseRecords(server.services).all(database, { status: 'active', stay: false });
  // A lease without an end still gets an `end_at`, but `indeterminate` makes it count as open. If
  // the next period begins on the lease's first day, nothing was billed before, hence
  // `has_invoice`. The termination is reset because a move-out date copied from the sample lease
  // would count as the last day. `more` comes last, so tests can override all of this.
  return leaseRecords(server.services).insert(database, {
    ...some!,
    ...{ property_id: home, owners: null, start_at, end_at: end_at ?? '2028-06-30', indeterminate: !end_at },
    ...{ value: 3100, irrf: false, in_progress: false, has_invoice: start_at !== from, items: [fee] },
    ...{ next_invoice_start_at: from, next_invoice_end_at: to, next_invoice_due_date: '2026-04-05' },
    termination: fillLease().termination,
    ...more,
  });
}

/**
 * Looks up by `db_id` alone, so a lease object from before an update serves as well.
 */
const invoicesOf = ({ db_id }: StoredLease): StoredInvoice[] =>
  invoiceRecords(server.services).all(database, { lease: db_id, status: STANDING });

/** The bills that the agency pays, and what the landlords bear of them. */
function bornBy(...leases: StoredLease[]): [bills: number, landlords: number] {
  const invoices = leases.flatMap(invoicesOf);
  // The bill itself is counted whole, 310 for each month paid, while the credit for empty days
  // shows up in the landlord's share.
  const bills = invoices.flatMap(({ items }) => items.filter(isManaged));
  return [sumMoney(bills.map(({ value }) => value)), sumMoney(invoices.map(({ shares }) => shares[0]!.items))];
}

const bill = (lease: StoredLease): StoredLease => writeNextInvoice(server.services, database, lease, '');

const call = { database, user: { uid: '' } as UserProfile };
const settle = (lease: StoredLease, last: Day): StoredLease =>
  settleLease(server.services, call, lease, { last, byDays: true, charges: true });

/** Cancels the lease, or corrects its last day. */
function leave(lease: StoredLease, move_out_date: Day): StoredLease {
  const termination = { ...lease.termination, move_out_date, calculate_proportional_days: true };
  // Stored before settling, so that the records already hold the new last day when bills are
  // looked up.
  const canceled = leaseRecords(server.services).update(database, lease.db_id, { status: 'canceled', termination })!;
  return settle(canceled, move_out_date);
}

// 620 stands for the bills of March and April. After 6 April, 24 of 30 days are empty: 310 × 24 /
// 30 = 248. After 21 April it is 9 days: 310 × 9 / 30 = 93.
it.each([
  // The landlord bears 11 of March's 31 days.
  ['in the same month', '2026-03-20', 310, -110],
  ['up to a day in the next month', '2026-04-06', 620, -248],
  ['for more than a month', '2026-04-21', 620, -93],
])('pays the bill of each month once if a tenant who leaves stays longer %s', (_, last, bills, landlords) => {
  const lease = leaseOf(['2025-01-01', null, '2026-03-01', '2026-03-31']);
  // The outer call takes the lease returned by the inner one, so it corrects a settlement that
  // already exists.
  expect(bornBy(leave(leave(lease, '2026-03-10'), last))).toEqual([bills, landlords]);
});

it.each([
  ['extended within the month', bill],
  ['ended', (lease: StoredLease) => settle({ ...lease, status: 'ended' }, '2026-03-20')],
])('pays one bill for the last month of a lease that is %s', (_, end) => {
  const lease = bill(leaseOf(['2025-01-01', '2026-03-10', '2026-03-01', '2026-03-10']));
  // `bill` has moved the next period past 10 March, so just its end is set. The second invoice
  // covers the 11th to the 20th without a new bill, and 11 empty days remain.
  const next = { next_invoice_end_at: '2026-03-20', end_at: '2026-03-20' };
  end(leaseRecords(server.services).update(database, lease.db_id, next)!);
  expect(bornBy(lease)).toEqual([310, -110]);
});

it('pays the bill of the month after a lease that was billed from the 10th to the 9th', () => {
  // `monthsPaid` sees February and March here, but the period from 10 February to 9 March has one
  // bill and takes February's. March's is left to the next tenants, whose landlord bears the 11
  // days before the 12th.
  const former = bill(leaseOf(['2024-03-10', '2026-03-09', '2026-02-10', '2026-03-09']));
  const next = bill(leaseOf(['2026-03-12', null, '2026-03-12', '2026-03-31']));
  expect(bornBy(former, next)).toEqual([620, -110]);
});

it.each([
  ['previous', 'Condomínio'],
  ['next', 'Condomínio'],
  ['previous', 'Taxa de condomínio '],
])(
  'pays one bill in the month of new tenants if the %s ones are billed first, under the name "%s"',
  (first, description) => {
    const former = leaseOf(['2025-01-01', '2026-03-10', '2026-03-01', '2026-03-10']);
    const next = leaseOf(['2026-03-13', null, '2026-03-13', '2026-03-31'], { items: [{ ...fee, description }] });
    const both = [former, next];
    // Both leases are stored before either is billed, so whichever comes second must find the
    // other's bill.
    for (const lease of first === 'next' ? both.toReversed() : both) bill(lease);
    // The landlord bears two empty days.
    expect(bornBy(...both)).toEqual([310, -20]);
  },
);

/** A lease whose tenant has paid March, and leaves on that day. */
function leaveAfterPaying(last: Day): StoredLease {
  const lease = bill(leaseOf(['2025-01-01', null, '2026-03-01', '2026-03-31']));
  const [{ db_id, original_value }] = invoicesOf(lease) as [StoredInvoice];
  const payments = [{ paid_at: '2026-03-05', value: original_value, payment_method: '', transaction_id: '' }];
  // A paid bill still counts when the lease bills the same days again; see the `isPaid` condition
  // in `billsToPay`.
  invoiceRecords(server.services).update(database, db_id, { status: 'paid', payments });
  return leave(lease, last);
}

it('pays one bill for a month that was returned and is billed again', () => {
  // Leaving before March returns the whole month to the tenant, but its bill is paid, so the
  // landlord bears all 310 until March is billed again.
  const lease = leaveAfterPaying('2026-02-28');
  expect(bornBy(lease)).toEqual([310, -310]);
  bill(leaseRecords(server.services).update(database, lease.db_id, { status: 'active' })!);
  expect(bornBy(lease)).toEqual([310, 0]);
});

it('expects the bill of the next month if a tenant who has paid this one stays after all', () => {
  const lease = leaveAfterPaying('2026-03-10');
  const { items } = settleLease(server.services, call, { ...lease, status: 'active' }, GOES_ON);
  const [paid] = invoicesOf(lease)[0]!.items.filter(isManaged);
  expect(items[0]!.due_date).toBe(billAfter({ due_date: paid!.due_date! }).due_date);
});

it('charges the landlord for the days between a tenant who had paid the month and the next one', () => {
  const former = leaveAfterPaying('2026-03-10');
  // The bill paid with the former tenant's invoice covers March, so this invoice adds none. Empty
  // are the 11th to the 20th, 10 days.
  const next = bill(leaseOf(['2026-03-21', null, '2026-03-21', '2026-03-31']));
  expect(bornBy(former, next)).toEqual([310, -100]);
});

it.each([
  ['is canceled', (lease: StoredLease) => leave(lease, '2026-03-25')],
  [
    'ends',
    (lease: StoredLease) => {
      const termination = { ...lease.termination, move_out_date: '2026-03-25' };
      return settle({ ...lease, status: 'ended', termination }, '2026-03-25');
    },
  ],
])(
  'charges the landlord only for the days after a lease that %s and was billed elsewhere up to mid-month',
  (_, end) => {
    // Nothing was billed here, yet the days up to 15 March were charged elsewhere. Just the 26th
    // to the 31st are the landlord's: 6 × 10 = 60, not 60 + 150.
    const lease = leaseOf(['2025-01-01', null, '2026-03-16', '2026-03-31'], { in_progress: true, has_invoice: false });
    expect(bornBy(end(lease))).toEqual([310, -60]);
  },
);
