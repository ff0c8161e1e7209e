/*
 * Plays out months of a lease against a test server, and compares what each invoice paid out with
 * what should be left after costs were kept back. A case creates its own landlord, home and lease,
 * moves a fake clock with `go`, and then enters debts, invoices and payments in a given order. The
 * final comparison reads the payouts only after the whole history has run, so that later steps
 * which change an earlier invoice count too. With a rent of 2,000 and a fee of 200, a payout
 * without costs is 1,800.
 */
import { addDays, addMonths, type Day, firstOfMonth, lastOfMonth } from '#core/dates/day';
import { instantOf } from '#core/dates/instant';
import { sumMoney } from '#core/money/money';
import { isPayout } from '#financial/landlords/entry-kinds';
import { fillLease } from '#leases/lease';
import { fillLeaseItem, type LeaseItem } from '#leases/lease-item';
import { duplicateOf, type Invoice } from '#invoices/invoice';
import { contactRecords } from '#local/contacts/contact-records';
import { changeTransaction } from '#local/financial/cash-book';
import { entriesOfInvoice, landlordAccountOf } from '#local/financial/landlords/landlord-book';
import { landlordEntries } from '#local/financial/landlords/landlord-records';
import { writeNextInvoice } from '#local/leases/billing/invoice-writing';
import { leaseRecords, type StoredLease } from '#local/leases/lease-records';
import { propertyRecords } from '#local/properties/property-records';
import { AGENCY_ZONE, agencyDay } from '#local/settings/agency-day';
import { startTestServer, type TestServer } from '#local/test-client';
import { invoiceRecords, type StoredInvoice } from './invoice-records.ts';

const database = 'serra-azul';
/** The first day of the first month. */
const START = firstOfMonth(addMonths(agencyDay(), 1));
let server: TestServer;
beforeAll(async () => void (server = await startTestServer()));
afterAll(() => server.close());
afterEach(() => vi.useRealTimers());

/** A landlord whose homes are let for 2,000.00 each, with a fee of 10 %. The payouts deduct only the costs of their lease. */
class Landlord {
  /**
   * The case gets a contact of its own, copied from an existing owner, so that its account starts
   * without the debts of other cases, which stay in the shared database. Field initializers run on
   * `new Landlord()`, so this needs `server` and works only inside a test.
   */
  readonly #id = contactRecords(server.services).insert(database, {
    ...contactRecords(server.services).all(database, { type: 'person', tags: { has: 'property-owner' } })[0]!,
    bank_data: [],
  }).db_id;
  readonly #account = landlordAccountOf(server.services, database, this.#id).db_id;

  /** Goes to a day, counted from the first. The payouts until then are made. */
  go(month: number, day: number): Day {
    const now = addDays(addMonths(START, month - 1), day - 1);
    // Only `Date` is replaced, so that the timers which HTTP calls may need go on. Noon in the
    // agency's time zone keeps the instant clear of midnight, where another zone could already
    // have a different day.
    vi.useFakeTimers({ toFake: ['Date'], now: instantOf(now, '12:00', AGENCY_ZONE) });
    // Payouts that are due by then count as sent on their own day, not on `now`: `go(1, 15)` books
    // a payout of the 7th as paid on the 7th. Going back in time undoes nothing. Only this
    // landlord's account is touched, so payouts to co-owners stay planned.
    for (const { transaction, settled, paid_at } of landlordEntries(server.services).all(database, {
      account: this.#account,
    }))
      if (transaction && !settled && paid_at <= now)
        changeTransaction(server.services, database, transaction, { paid: true, paid_at });
    return now;
  }

  lease(changes: Partial<StoredLease> = {}, others: readonly Landlord[] = []): StoredLease {
    const leases = leaseRecords(server.services);
    const homes = propertyRecords(server.services);
    const some = leases.all(database, { status: 'active', stay: false })[0]!;
    const all = [this, ...others];
    const owners = all.map((one) => ({ id: one.#id, type: 'person' as const, percentage: 100 / all.length }));
    const home = homes.insert(database, { ...homes.get(database, some.property_id!)!, owners });
    const onlending_type = 'automatic_on_receipt';
    // `changes` come last and win over these terms. If the tenant pays on the 5th, the payout
    // follows two days later, on the 7th. The constant `onlyRelated` is declared below the class,
    // which works because this method runs only after the module has loaded.
    return leases.insert(database, {
      ...some,
      ...{ property_id: home.db_id, value: 2000, items: [], beneficiaries: [], readjustments: [], irrf: false },
      ...{ start_at: START, end_at: addDays(addMonths(START, 30), -1), has_invoice: true, guaranteed: false },
      ...{ first_rental_installment: [], fine_charge: false, interest_charge: false, guarantee_amount_months: 0 },
      management_fee: { ...fillLease().management_fee, percent: 10 },
      ...{ next_invoice_start_at: START, next_invoice_end_at: lastOfMonth(START) },
      ...{ next_invoice_due_date: addDays(START, 4), next_invoice_generate_in: START, due_day: '5' },
      onlending: { ...fillLease().onlending, onlending_type, mode: 'amount_days', amount_days: 2, ...onlyRelated },
      ...changes,
    });
  }

  /**
   * Reads the lease anew from the database, because the caller's object may be older than the
   * stored record. The newest invoice is the last in the list.
   */
  bill({ db_id }: StoredLease): StoredInvoice {
    writeNextInvoice(server.services, database, leaseRecords(server.services).get(database, db_id)!, '');
    return invoiceRecords(server.services).all(database, { lease: db_id }).at(-1)!;
  }

  pay = ({ db_id }: StoredInvoice): Promise<void> => this.#send(`/invoice/${db_id}/pay-off`, { paid_at: agencyDay() });
  reverse = ({ db_id }: StoredInvoice): Promise<void> => this.#send(`/invoice/${db_id}/reverse`);
  cancel = ({ db_id }: StoredInvoice): Promise<void> => this.#send(`/invoice/${db_id}/cancel`);
  async duplicate({ db_id, lease }: StoredInvoice): Promise<StoredInvoice> {
    const { body } = await server.as('ana').get<Invoice>(`/invoice/${db_id}`);
    await this.#send('/invoices', duplicateOf(body, addDays(agencyDay(), 9)));
    return invoiceRecords(server.services).all(database, { lease: lease!.db_id }).at(-1)!;
  }

  /** Bills a month, and lets the tenant pay it on the 5th. */
  async month(month: number, lease: StoredLease): Promise<StoredInvoice> {
    this.go(month, 1);
    const invoice = this.bill(lease);
    this.go(month, 5);
    await this.pay(invoice);
    return invoice;
  }

  /** Enters a debit today. Returns its key, or those of its parts. */
  async owes(value: number, lease?: StoredLease, more: object = {}): Promise<number[]> {
    // Keys are compared before and after the request, since a debit in three parts creates several
    // entries at once.
    const entries = (): number[] =>
      landlordEntries(server.services)
        .all(database, { account: this.#account })
        .map(({ db_id }) => db_id);
    const known = entries();
    await this.#send(`/financial/landlord/account/${this.#account}/transactions`, {
      ...{ transaction_type: 'expense', value, paid_at: agencyDay(), description: 'Conserto' },
      ...(lease && { lease: { db_id: lease.db_id, code: lease.code } }),
      ...more,
    });
    return entries().filter((id) => !known.includes(id));
  }

  change = (entry: number | undefined, changes: object, query = ''): Promise<void> =>
    this.#send(`/financial/landlord/account/${this.#account}/transaction/${entry}${query}`, changes);
  async remove(entry: number | undefined): Promise<void> {
    const { status } = await server
      .as('ana')
      .delete(`/financial/landlord/account/${this.#account}/transaction/${entry}`);
    expect(status).toBe(200);
  }

  async #send(path: string, body = {}): Promise<void> {
    expect([path, await server.as('ana').post(path, body)]).toEqual([path, expect.objectContaining({ status: 200 })]);
  }
}

const onlyRelated = { onlending_mode: 'debit_only_related_expense' } as const;
const fixedDay = { onlending_type: 'automatic_with_fixed_day', mode: 'fixed_day', fixed_day: '10' } as const;
/**
 * A guaranteed rent is paid out whether or not the tenant pays, so its payout is planned as soon
 * as `bill` runs. Cases with these terms therefore never call `pay`.
 */
const fixed = { guaranteed: true, onlending: { ...fillLease().onlending, ...fixedDay, ...onlyRelated } };
const inParts = { repeat_type: 'installment', repeat_frequency: 'monthly', repeat_total: 3 };
const linkTo = ({ db_id }: StoredInvoice): object => ({ invoice_id: String(db_id) });
const discount = (value: number, more: Partial<LeaseItem> = {}): LeaseItem =>
  fillLeaseItem({ description: 'Desconto', value, behavior: 'credit_tenant_and_charge_landlord', ...more });

const histories: [string, number[], (landlord: Landlord) => Promise<StoredInvoice[]>][] = [
  [
    'a repair in three parts, whose first month is paid, reversed and paid again',
    [1600, 1600, 1600],
    async (one) => {
      const lease = one.lease();
      // `go` runs while the arguments are built, so the clock stands on the 3rd before the debit
      // is sent. Each part is 200, so each month pays 1,800 − 200 = 1,600. Reversing the first
      // payment and paying again must not deduct the first part twice.
      await one.owes(200, lease, { ...inParts, paid_at: one.go(1, 3) });
      const first = await one.month(1, lease);
      await one.reverse(first);
      await one.pay(first);
      return [first, await one.month(2, lease), await one.month(3, lease)];
    },
  ],
  [
    'a repair that is dated two days after the payout',
    [1800, 1200],
    async (one) => {
      const lease = one.lease();
      await one.owes(600, lease, { paid_at: one.go(1, 9) });
      return [await one.month(1, lease), await one.month(2, lease)];
    },
  ],
  [
    'a repair that turns out to cost more after it was deducted',
    [1500, 1600, 1800],
    async (one) => {
      const lease = one.lease();
      one.go(1, 1);
      const [repair] = await one.owes(300, lease);
      const first = await one.month(1, lease);
      one.go(1, 15);
      // The first payout has kept back 300 and has left by the 15th. Of the new 500, only 200 are
      // still open, hence 1,600 and then 1,800 again.
      await one.change(repair, { value: 500 });
      return [first, await one.month(2, lease), await one.month(3, lease)];
    },
  ],
  [
    'a later part that is linked to an earlier invoice',
    [1800, 1200, 1800],
    async (one) => {
      const lease = one.lease({ ...fixed, billing_mode: 'early' });
      one.go(1, 1);
      const first = one.bill(lease);
      one.go(1, 3);
      const parts = await one.owes(200, lease, inParts);
      one.go(2, 1);
      const second = one.bill(lease);
      // The third part is dated in month 3 but now belongs to the second invoice, whose payout
      // becomes 1,800 − 3 × 200 = 1,200. The third invoice must not deduct it again.
      await one.change(parts[2], linkTo(second));
      one.go(3, 1);
      return [first, second, one.bill(lease)];
    },
  ],
  [
    'all parts linked to one invoice, although the lease deducts nothing by itself',
    [1200],
    async (one) => {
      const { onlending } = fixed;
      const mode = 'without_debit_balance_discount';
      const lease = one.lease({ ...fixed, onlending: { ...onlending, onlending_mode: mode } });
      one.go(1, 1);
      const invoice = one.bill(lease);
      const [first] = await one.owes(200, lease, inParts);
      // In this mode `keptBack` returns nothing, so only the links lower the payout. `update_all`
      // links the other two parts along with the first: 1,800 − 600.
      await one.change(first, linkTo(invoice), '?update_all=true');
      return [invoice];
    },
  ],
  [
    'a repair that a planned payout has kept back, and that is then linked and deleted',
    [1800],
    async (one) => {
      const lease = one.lease(fixed);
      one.go(1, 1);
      const [repair] = await one.owes(300, lease);
      const invoice = one.bill(lease);
      await one.change(repair, linkTo(invoice));
      // The link must not deduct the 300 a second time, which would leave 1,200. Once the debit is
      // deleted, the payout is 1,800 again.
      expect(paidOut(invoice)).toBe(1500);
      await one.remove(repair);
      return [invoice];
    },
  ],
  [
    'a repair, and tenants who may still pay a guaranteed rent in time',
    [1600, 1300],
    async (one) => {
      // The payout reckons with this discount: 1,800 − 200 = 1,600. The 200 that stay in the
      // account must not hide the repair from the second payout, which is 1,600 − 300.
      const inTime = discount(-200, { until_due_date: true, recurrent: true, ongoing: true });
      const lease = one.lease({ guaranteed: true, items: [inTime] });
      one.go(1, 1);
      const first = one.bill(lease);
      one.go(1, 10);
      await one.owes(300, lease);
      one.go(2, 1);
      return [first, one.bill(lease)];
    },
  ],
  [
    'a discount in a first month whose rent is the fee',
    [0, 1500],
    async (one) => {
      const bill = fillLeaseItem({ description: 'Condomínio', value: 500, recurrent: true, ongoing: true });
      const management_fee = { ...fillLease().management_fee, percent: 10, first_rent_percent: 100 };
      const lease = one.lease({ has_invoice: false, management_fee, items: [discount(-300), bill] });
      return [await one.month(1, lease), await one.month(2, lease)];
    },
  ],
  [
    'a fee that exceeds the first rent, which stays',
    [0, 1800],
    async (one) => {
      const management_fee = { ...fillLease().management_fee, percent: 10, first_rent_value: 2000 };
      // The first period starts on the 20th, so its rent is far below the fee of 2,000. Unlike a
      // debt, the excess of the fee isn't carried over to the second payout; see `stayingIn`.
      const start = addDays(START, 19);
      const lease = one.lease({ has_invoice: false, management_fee, start_at: start, next_invoice_start_at: start });
      return [await one.month(1, lease), await one.month(2, lease)];
    },
  ],
  [
    'a repair above the rent, and a higher debt for something else',
    [0, 1100, 1800],
    async (one) => {
      const lease = one.lease();
      one.go(1, 1);
      await one.owes(5000);
      // 1,800 of the 2,500 use up the first payout, and the other 700 come off the second. The
      // 5,000 name no lease and are never deducted here.
      await one.owes(2500, lease);
      return [await one.month(1, lease), await one.month(2, lease), await one.month(3, lease)];
    },
  ],
  [
    'a linked debit for one home, and a later repair for another',
    [1600, 1800, 1800, 1500],
    async (one) => {
      const [home, other] = [one.lease(fixed), one.lease(fixed)];
      one.go(1, 1);
      const first = [one.bill(home), one.bill(other)];
      await one.owes(200, home, linkTo(first[0]!));
      one.go(1, 9);
      await one.owes(300, other);
      one.go(2, 1);
      return [...first, one.bill(home), one.bill(other)];
    },
  ],
  [
    'a repair that was deducted and is then linked to the next invoice, and another debt',
    [1500, 1800, 1800],
    async (one) => {
      const lease = one.lease();
      one.go(1, 1);
      await one.owes(1000);
      const [repair] = await one.owes(300, lease);
      const first = await one.month(1, lease);
      one.go(2, 1);
      const second = one.bill(lease);
      // The first payout has already taken these 300, so the link must leave the second at 1,800.
      // `lackingOf` adds back what other invoices have settled of a linked debit.
      await one.change(repair, linkTo(second));
      await one.pay(second);
      return [first, second, await one.month(3, lease)];
    },
  ],
  [
    'a repair that a planned payout has kept back, and that is linked, costs less, and is unlinked',
    [1700, 1800],
    async (one) => {
      const lease = one.lease(fixed);
      one.go(1, 1);
      const [repair] = await one.owes(300, lease);
      const invoice = one.bill(lease);
      await one.change(repair, linkTo(invoice));
      await one.change(repair, { value: 100 });
      await one.change(repair, { invoice_id: null });
      one.go(2, 1);
      return [invoice, one.bill(lease)];
    },
  ],
];

/**
 * Payouts are booked as negative amounts, hence the minus. If there is none, the negated sum would
 * be −0, which `toEqual` tells apart from 0, so `|| 0` replaces it.
 */
const paidOut = ({ db_id }: StoredInvoice): number =>
  -sumMoney(entriesOfInvoice(server.services, database, db_id).map((one) => (isPayout(one) ? one.value : 0))) || 0;

it.each(histories)("deducts a lease's costs once: %s", async (_, expected, live) => {
  expect((await live(new Landlord())).map(paidOut)).toEqual(expected);
});

it.each<[string, { copiesFirst?: boolean; isOlder?: boolean; others?: number }]>([
  ['canceled and duplicated', {}],
  ['duplicated and canceled', { copiesFirst: true }],
  ['canceled and duplicated before the other landlord is paid', { others: 1 }],
  ['canceled and duplicated, from before payouts remembered costs', { isOlder: true }],
  ['duplicated and canceled, from before payouts remembered costs', { isOlder: true, copiesFirst: true }],
])('pays nothing again for a rent that is %s', async (_, { copiesFirst, isOlder, others = 0 }) => {
  const one = new Landlord();
  const lease = one.lease(
    fixed,
    Array.from({ length: others }, () => new Landlord()),
  );
  one.go(1, 1);
  await one.owes(300, lease);
  const first = one.bill(lease);
  one.go(2, 1);
  const second = one.bill(lease);
  // Without `settled_costs`, `openCosts` has to infer from the order and the days of the payouts
  // what they had deducted.
  for (const { db_id } of isOlder ? [first, second] : [])
    invoiceRecords(server.services).update(database, db_id, { settled_costs: undefined });
  await one.owes(200, lease);
  if (!copiesFirst) await one.cancel(first);
  const copy = await one.duplicate(first);
  if (copiesFirst) await one.cancel(first);
  one.go(3, 1);
  // The copy takes the place of the first invoice with the same 1,800 − 300. The 200, entered
  // before the copy was made, must wait for the third invoice: 1,800 − 200. A co-owner doesn't
  // change the sums, because `paidOut` adds up the payouts to both.
  expect([copy, second, one.bill(lease)].map(paidOut)).toEqual([1500, 1800, 1600]);
});
