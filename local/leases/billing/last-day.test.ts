/*
 * Ends leases in many ways against a test server and checks that every day of rent and every
 * monthly item is billed once. `billedLease` makes a lease whose invoices reach the end of
 * February 2026; the helpers then write, pay or cancel invoices, move the last day, or restore an
 * earlier version. Most cases compare `billedOf`, the sum of all standing invoices, with what the
 * days cost, so a refund counts against the invoice that it corrects. The amounts are chosen for
 * March's 31 days: 3,100.00 of rent is 100.00 a day. All cases share one server and its records,
 * so the hook after each case has to free the home again.
 */
import type { Day } from '#core/dates/day';
import type { UserProfile } from '#core/user/user-profile';
import { sumMoney } from '#core/money/money';
import { isFee } from '#financial/landlords/entry-kinds';
import { contactRecords } from '#local/contacts/contact-records';
import { changeTransaction, transactionsOfInvoice } from '#local/financial/cash-book';
import { type StoredTransaction, transactionRecords } from '#local/financial/transaction-records';
import { entriesOfInvoice } from '#local/financial/landlords/landlord-book';
import { invoiceRecords, STANDING, type StoredInvoice } from '#local/invoices/invoice-records';
import { propertyRecords } from '#local/properties/property-records';
import { agencyDay } from '#local/settings/agency-day';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';
import { addDays } from '#core/dates/day';
import { duplicateOf, type Invoice } from '#invoices/invoice';
import { fillLease, type Lease, type LeaseTenant } from '#leases/lease';
import type { LeaseEndAnswer } from '#leases/lease-answers';
import { fillLeaseItem, type LeaseItem } from '#leases/lease-item';
import { leaseRecords, type StoredLease } from '../lease-records.ts';
import { linesOf, settleLease, settlementOf, usualLastDay } from '../lease-ending.ts';
import { writeNextInvoice } from './invoice-writing.ts';
import { saveInForm } from './test-form.ts';

/**
 * Direct reads and writes of records name this database, while `ana` works through requests. Both
 * have to reach the same data, because cases mix the two freely.
 */
const database = 'serra-azul';
let server: TestServer;
let ana: TestClient;
beforeAll(async () => {
  server = await startTestServer();
  ana = server.as('ana');
});
afterAll(() => server.close());

/**
 * With the second of ten parts next, 10 − 2 + 1 = 9 parts are open. Taxes and insurance share
 * these counts and still end differently: ten days of March cost a share of one part of the taxes,
 * but all nine parts of the insurance, which is a debt.
 */
const parts = { recurrent: true, repeat_total: 10, repeat_index: 2 };
const IPTU = fillLeaseItem({ description: 'IPTU', value: 150, ...parts });
/** Nine parts of 50.00 are open. */
const INSURANCE = fillLeaseItem({ description: 'Seguro incêndio', value: 50, ...parts });
/**
 * This is 10.00 for each day of March. The agency pays this bill for whole months, so a month that
 * is cut shows the full 310.00 and a second line that moves the empty days to the landlord.
 */
const CONDOMINIUM = fillLeaseItem({
  ...{ description: 'Condomínio', value: 310, behavior: 'charge_tenant_and_real_estate_manage', ...parts },
});
/**
 * A monthly discount of 20.00 for each day of March. It is borne by the landlord, so returning a
 * part of it gives the landlord money back.
 */
const DISCOUNT = fillLeaseItem({
  ...{ description: 'Desconto combinado', value: -620, behavior: 'credit_tenant_and_charge_landlord', ...parts },
});
/**
 * The counts come after the spread, so they replace those of `DISCOUNT` and leave one single part.
 */
const ONCE = { ...DISCOUNT, recurrent: false, repeat_total: 1, repeat_index: 1 };
/**
 * The description has to equal `BOND_ITEM`, and the total has to exceed twelve. Then `withMonths`
 * makes it a monthly item with an end, which costs 9.00 for each day of March. With twelve parts
 * or fewer it stays a debt that is owed in full.
 */
const BOND = fillLeaseItem({ description: 'Seguro fiança', value: 279, recurrent: true, repeat_total: 30 });
/**
 * A single credit that isn't monthly, so it is owed in full even if the lease has no days left to
 * bill.
 */
const REPAIR = fillLeaseItem({ description: 'Reparo', value: -800, behavior: 'credit_tenant_and_charge_landlord' });
/**
 * A lease with this term stops at its agreed end. Without it, the cases below bill up to the given
 * day, even if `end_at` has passed.
 */
const fixed = { indeterminate: false };

/** A lease of 3,100.00 a month that is billed until the end of February. */
async function billedLease(more: Partial<Lease> = {}): Promise<StoredLease> {
  // The home must be available, without any lease, and have exactly one owner. Cases that expect a
  // single entry in `shares` depend on that one owner.
  const leases = leaseRecords(server.services);
  const home = propertyRecords(server.services)
    .all(database, { status: 'available', active: true, for_rent: true, vacation: false, building: false })
    .find(({ db_id, owners }) => !leases.count(database, { property: db_id }) && owners.length === 1)!;
  const [tenant] = contactRecords(server.services).all(database, { type: 'person', tags: { has: 'renter' } });
  // The lease is posted as suspended and is made active last. In between, the records are set as
  // if January and February had been billed, so the activation finds March as the next month.
  const { body } = await ana.post<{ db_id: string }>(
    '/leases',
    fillLease({
      start_at: '2026-01-01',
      end_at: '2028-06-30',
      value: 3100,
      status: 'suspended',
      tenants: [{ db_id: String(tenant!.db_id), type: 'person', payer: true } as LeaseTenant],
      property: { db_id: String(home.db_id), owners: [] },
    }),
  );
  // `more` is spread first, so a case can't move the next invoice by accident: `has_invoice` and
  // the March dates win. With an invoice in the past and a start in January, March doesn't count
  // as the month of moving in, which `itemsCharged` would charge differently.
  leases.update(database, body.db_id, {
    ...(more as Partial<StoredLease>),
    has_invoice: true,
    next_invoice_start_at: '2026-03-01',
    next_invoice_end_at: '2026-03-31',
    next_invoice_due_date: '2026-04-05',
  });
  expect((await ana.post(`/lease/${body.db_id}`, { status: 'active' })).status).toBe(200);
  // Callers get the record as it is after the activation, not the answer to the first request.
  return leases.get(database, body.db_id)!;
}

// The next case needs a free home.
afterEach(() => {
  // The greatest `db_id` is taken as the lease that the case has just made. A case that makes a
  // second lease has to remove the first one itself.
  const lease = leaseRecords(server.services)
    .all(database)
    .reduce((one, other) => (other.db_id > one.db_id ? other : one));
  leaseRecords(server.services).remove(database, lease.db_id);
  // `billedLease` looks for homes with this status, so removing the lease alone wouldn't make the
  // home usable again.
  propertyRecords(server.services).update(database, lease.property_id!, { status: 'available' });
});

/**
 * Canceled invoices are left out, which is why cases can expect an empty list after a
 * cancellation. Cases also rely on the order: the first entry is the oldest invoice and the last
 * one the newest.
 */
const invoicesOf = ({ db_id }: Pick<StoredLease, 'db_id'>): StoredInvoice[] =>
  invoiceRecords(server.services).all(database, { lease: db_id, status: STANDING });
/**
 * Refunds have negative lines and are added like the rest. March paid with 3,100.00 and 2,100.00
 * returned gives 1,000.00, the same as ten days billed at once.
 */
const billedOf = (lease: Pick<StoredLease, 'db_id'>): number =>
  sumMoney(invoicesOf(lease).flatMap(({ items }) => items.map((item) => item.value)));

// Each row has the changed terms, the day of the settlement and the expected sum. A discount of
// 620.00 gives 620 × 10 / 31 = 200.00 for ten days, and a bond 279 × 10 / 31 = 90.00. The last of
// a bond's 30 parts costs the whole 279.00, because `isLastMonth` finds one month begun and 30 −
// 30 = 0 parts after it. Bills from June on are left out, since they begin more than a month after
// 10 March. Two unbilled months are 3,100.00 and half of April, 1,550.00.
it.each<[string, Partial<Lease>, Day, number]>([
  ['that ended yesterday', { ...fixed, end_at: '2026-03-20' }, '2026-03-21', 2000],
  // 21 of March's 31 days: 2,100.00 + 150.00 × 21 / 31
  ['with monthly taxes', { end_at: '2026-03-20', items: [IPTU] }, '2026-03-21', 2201.61],
  ['with bills that begin later', { items: [{ ...CONDOMINIUM, start_date: '2026-06-01' }] }, '2026-03-10', 1000],
  ['with a discount', { items: [DISCOUNT] }, '2026-03-10', 1000 - 200],
  ['with a debt in parts', { items: [INSURANCE] }, '2026-03-10', 1000 + 450],
  ['with a bond', { items: [BOND] }, '2026-03-10', 1000 + 90],
  ['with the last part of a bond', { items: [{ ...BOND, repeat_index: 30 }] }, '2026-03-10', 1000 + 279],
  ["with a year's bond", { items: [{ ...BOND, repeat_total: 12 }] }, '2026-03-10', 1000 + 12 * 279],
  ['with a debt, billed to its end', { ...fixed, end_at: '2026-02-28', items: [INSURANCE, IPTU] }, '2026-03-21', 450],
  ['with a credit, billed to its end', { ...fixed, end_at: '2026-02-28', items: [REPAIR] }, '2026-03-21', -800],
  ['that is ended early', {}, '2026-03-10', 1000],
  ['that had gone on for days', { end_at: '2026-03-08' }, '2026-03-28', 2800],
  ['that had gone on after its term', { end_at: '2025-06-30' }, '2026-03-21', 2100],
  ['that nothing has billed for two months', { items: [CONDOMINIUM] }, '2026-04-15', 4650 + 310 + 155],
  ['that is billed to its end', { ...fixed, end_at: '2026-02-28' }, '2026-03-21', 0],
])('bills a lease %s to its last day', async (_, terms, today, total) => {
  const lease = await billedLease(terms);
  // The usual last day is found while the lease is still active, before the next line sets its
  // status to ended.
  const last = usualLastDay(server.services, database, lease, today);
  const ended = leaseRecords(server.services).update(database, lease.db_id, { status: 'ended' })!;
  const call = { database, user: { uid: '' } as UserProfile };
  // The ended record is passed, not `lease`, which still has the old status. The invoice that is
  // summed below comes from this direct call and not from a request.
  settleLease(server.services, call, ended, { last, byDays: true, charges: true });
  expect(billedOf(lease)).toBe(total);
});

it.each([
  // 10 or 25 of March's 31 days: 1,000.00 or 2,500.00, and their part of 150.00
  ['ends as agreed', '2026-03-10', 1048.39],
  ['goes on after its agreed end', '2026-03-25', 2620.97],
])('bills the days of a month in which a lease %s, and leaves the others', async (_, last, total) => {
  // This is the last of ten parts. If the cut month used it up, nothing would be left to charge
  // for the other days of March, so the unbilled items must still hold part 10.
  const taxes = { ...IPTU, repeat_index: 10 };
  const lease = await billedLease({ ...fixed, end_at: '2026-03-10', items: [taxes] });
  const settlement = settlementOf(server.services, database, lease, { last, byDays: true, charges: true });
  // The sum is taken from the lines of the settlement, as this case has no invoice to read: 150 ×
  // 25 / 31 = 120.97 on top of 2,500.00 in the second row.
  expect(sumMoney(linesOf(settlement).map(({ value }) => value))).toBe(total);
  // What is left begins on the day after the last one and keeps the end of the month: 11 to 31
  // March in the first row, 26 to 31 March in the second.
  const next = { next_invoice_start_at: addDays(last, 1), next_invoice_end_at: '2026-03-31' };
  expect(settlement.unbilled).toMatchObject({ ...next, items: [{ repeat_index: 10 }] });
});

/** Changes the lease as the wizard does. */
async function save({ db_id }: StoredLease, changes: object): Promise<void> {
  // A refused request fails here, and not later as a sum that is hard to explain.
  expect((await ana.post(`/lease/${db_id}`, changes)).status).toBe(200);
}

/**
 * An installment of what the tenant pays at the end. Its `invoice_id` is null because no invoice
 * has charged it yet.
 */
const installment = (value: number): Lease['termination']['installments'][number] => ({
  value,
  due_date: addDays(agencyDay(), 5),
  description: '',
  invoice_id: null,
});

/** Ten days of March: 1,000.00 of rent and 48.39 of the taxes. */
async function cancel(lease: StoredLease, total = 1048.39, tax = 0): Promise<void> {
  // `total` has to be what ten days of March cost with the items of the lease, since it becomes
  // the single installment. `tax` is the income tax that a company withholds: it is a negative
  // line of the invoice but no part of the installment, so the check below adds it.
  const termination = {
    ...fillLease().termination,
    move_out_date: '2026-03-10',
    calculate_proportional_days: true,
    installments: [installment(total)],
  };
  await save(lease, { status: 'canceled', termination });
  expect(billedOf(lease)).toBe(sumMoney([total, tax]));
}

/**
 * This acts on the oldest standing invoice, so a case with several invoices has to pick another
 * one by itself.
 */
const act = (lease: StoredLease, name: string): Promise<unknown> =>
  ana.post(`/invoice/${invoicesOf(lease)[0]!.db_id}/${name}`, { paid_at: agencyDay() });
const replace = async (lease: StoredLease): Promise<void> => {
  // The `db_id` is kept before the copy exists, so the cancellation below hits the original. The
  // copy then stands alone for the same days.
  const [{ db_id }] = invoicesOf(lease) as [StoredInvoice];
  const { body } = await ana.get<Invoice>(`/invoice/${db_id}`);
  expect((await ana.post('/invoices', duplicateOf(body, addDays(agencyDay(), 9)))).status).toBe(200);
  await ana.post(`/invoice/${db_id}/cancel`);
};
const restore = async ({ code }: StoredLease, back = 1): Promise<void> => {
  // Revisions come with the newest first. Entry 1 is the lease before its latest change, so a
  // lease that was canceled and then given another last day needs 2 to become active again.
  const { body } = await ana.get<{ revisions: { revision_key: string }[] }>(`/revision/lease?code=${code}`);
  expect((await ana.post(`/revision/lease/${body.revisions[back]!.revision_key}`)).status).toBe(200);
};

it.each<[string, (lease: StoredLease) => Promise<unknown>]>([
  ['made active', (lease) => save(lease, { status: 'active' })],
  [
    'ended, and then active again',
    (lease) => save(lease, { status: 'ended' }).then(() => save(lease, { status: 'active' })),
  ],
  ['restored', restore],
  ['restored twice', (lease) => restore(lease).then(() => restore(lease, 2))],
  ['restored after its last invoice was paid', (lease) => act(lease, 'pay-off').then(() => restore(lease))],
  [
    'made active after its last invoice was canceled',
    (lease) => act(lease, 'cancel').then(() => save(lease, { status: 'active' })),
  ],
  ['restored after its last invoice was canceled', (lease) => act(lease, 'cancel').then(() => restore(lease))],
  [
    'made active after a copy has replaced its last invoice',
    (lease) => replace(lease).then(() => save(lease, { status: 'active' })),
  ],
  ['restored after a copy has replaced its last invoice', (lease) => replace(lease).then(() => restore(lease))],
])('bills nothing twice and loses nothing when a canceled lease is %s', async (_, again) => {
  // In the plain case the parts add up as 1,048.39 for ten days, 2,201.61 for the other 21 and
  // 3,250.00 for April, which makes 6,500.00. If the last invoice was canceled, its ten days have
  // to be billed again, and the sum stays the same.
  const lease = await billedLease({ items: [IPTU] });
  await cancel(lease);
  await again(lease);
  // A function, because each invoice moves the lease's next start. A lease that was read once
  // would leave the loop below comparing an old date without end.
  const stored = (): StoredLease => leaseRecords(server.services).get(database, lease.db_id)!;
  // Days are ISO strings, so `<` compares them by date. The loop stops once the next invoice would
  // be for May.
  while (stored().next_invoice_start_at! < '2026-05-01') writeNextInvoice(server.services, database, stored(), '');
  // March and April
  expect(billedOf(lease)).toBe(2 * (3100 + 150));
});

/** The tenant has paid March, and leaves on the 10th or the given day. */
async function leaveInPaidMonth(items: Lease['items'], move_out_date: Day = '2026-03-10'): Promise<StoredLease> {
  const lease = await billedLease({ items });
  // The invoice for all of March is written and paid before the lease is canceled. A paid invoice
  // keeps its lines, so days after the move-out go back on an invoice of their own with a negative
  // value.
  writeNextInvoice(server.services, database, lease, '');
  await act(lease, 'pay-off');
  const termination = {
    ...fillLease().termination,
    ...{ move_out_date, calculate_proportional_days: true },
  };
  await save(lease, { status: 'canceled', termination });
  return leaseRecords(server.services).get(database, lease.db_id)!;
}
const changeEnd = (lease: StoredLease, move_out_date: Day): Promise<void> => {
  // The stored termination is read first, so that its installments and other fields are sent back
  // unchanged and the last day is the one thing that moves.
  const { termination } = leaseRecords(server.services).get(database, lease.db_id)!;
  return save(lease, { termination: { ...termination, move_out_date } });
};
const payRefunds = (lease: StoredLease): void => {
  // A refund is known by its negative value. Whether its transactions are paid decides what a
  // later change may do: money that has gone back stays on record, while an open refund can still
  // be replaced by one for other days.
  for (const { db_id } of invoicesOf(lease).filter((one) => one.original_value < 0))
    for (const bill of transactionsOfInvoice(server.services, database, db_id))
      changeTransaction(server.services, database, bill.db_id, { paid: true });
};
const refundOf = (lease: StoredLease): StoredInvoice => invoicesOf(lease).find((one) => one.original_value < 0)!;

// Insurance had nine open parts and March took one, so 8 × 50.00 are charged against what goes
// back. The discount returns as a charge of 620 × 21 / 31 = 420.00, because the tenant earned it
// for ten days.
it('returns what was paid of monthly items for days after the move-out, and still charges debts', async () => {
  // 21 of 31 days of 3,100.00, 310.00, 150.00 and −620.00, and eight parts of 50.00
  const lease = await leaveInPaidMonth([CONDOMINIUM, IPTU, DISCOUNT, INSURANCE]);
  const refund = refundOf(lease);
  expect(refund.items.map(({ value, behavior }) => [value, behavior])).toEqual([
    [-2100, 'charge_tenant_and_onlend'],
    [400, 'charge_tenant'],
    // The agency has paid the condominium, so the landlord bears the days without a tenant.
    [-210, 'credit_tenant_and_charge_landlord'],
    [-101.61, 'credit_tenant'],
    [420, 'charge_tenant_and_onlend'],
  ]);
  // The landlord gets 420.00 of the discount back and bears 210.00 of the condominium. The taxes
  // don't concern the landlord, so 210.00 remain.
  expect(refund.shares).toMatchObject([{ rent: -2100, items: 210 }]);
});

it.each([
  ['a discount', -310, [900, 1800, 5890], (lease: StoredLease) => restore(lease, 2)],
  ['a free month', -3100, [0, 0, 3100], (lease: StoredLease) => save(lease, { status: 'active' })],
])('takes the days of %s for a single month off the rent, wherever the lease ends', async (_, value, totals, goOn) => {
  // `include_in_dimob` makes this credit a change of the rent, see `changesRent`. So it is divided
  // by days: ten days give 1,000.00 − 100.00 = 900.00, and twenty 1,800.00. Over March and April
  // the single month counts once: 2,790.00 + 3,100.00 = 5,890.00.
  const lease = await leaveInPaidMonth([fillLeaseItem({ ...ONCE, id: 'discount', value, include_in_dimob: true })]);
  const stored = (): StoredLease => leaseRecords(server.services).get(database, lease.db_id)!;
  const billed = [billedOf(lease)];
  // The first refund is paid, so moving the end to the 20th must charge ten more days with their
  // part of the discount.
  payRefunds(lease);
  await changeEnd(lease, '2026-03-20');
  billed.push(billedOf(lease));
  await goOn(lease);
  while (stored().next_invoice_start_at! < '2026-05-01') writeNextInvoice(server.services, database, stored(), '');
  // 10 and 20 of March's 31 days, then March and April
  expect([...billed, billedOf(lease)]).toEqual(totals);
});

// Without proportional days, no rent or monthly item is settled for the days in March. What isn't
// tied to a month still counts: a single discount that was promised and never billed, and nine
// parts of 50.00.
it.each<[string, Partial<LeaseItem>, number]>([
  ['a discount that nothing has billed', { ...ONCE, include_in_dimob: true, value: -3100 }, -3100],
  ['no monthly discount', DISCOUNT, 0],
  ['the rest of a debt', INSURANCE, 450],
])('announces and bills %s if a lease ends without proportional days', async (_, item, total) => {
  const lease = await billedLease({ items: [fillLeaseItem(item)] });
  const termination = { ...fillLease().termination, move_out_date: '2026-03-10', calculate_proportional_days: false };
  // `shown` is what the form announces before it saves. It has to agree with the invoice that the
  // same change writes.
  const { shown } = await saveInForm(ana, lease.db_id, { status: 'canceled', termination });
  expect([shown!.value, billedOf(lease)]).toEqual([total, total]);
});

/** The example above `settle` */
it.each<['paid' | 'open' | 'unbilled', number[][]]>([
  [
    'paid',
    [
      [3100, 310, 50],
      [-2100, 400, -210],
    ],
  ],
  ['open', [[1000, 310, -210, 50], [400]]],
  ['unbilled', [[1000, 310, -210, 450]]],
])('charges 1,550.00 if the last month is %s', async (month, values) => {
  // The month decides how 1,550.00 is spread, not the sum. Paid: 3,460.00 less 1,910.00. Open: the
  // invoice is lowered to 1,150.00 and the other eight parts of the insurance get an invoice for
  // 400.00. Unbilled: one invoice has it all, with the nine parts together.
  const lease = await billedLease({ items: [CONDOMINIUM, INSURANCE] });
  if (month !== 'unbilled') writeNextInvoice(server.services, database, lease, '');
  if (month === 'paid') await act(lease, 'pay-off');
  const termination = { ...fillLease().termination, move_out_date: '2026-03-10', calculate_proportional_days: true };
  await save(lease, { status: 'canceled', termination });
  expect(invoicesOf(lease).map(({ items }) => items.map(({ value }) => value))).toEqual(values);
  expect(billedOf(lease)).toBe(1550);
});

// Three days cost 300.00 of rent, 30.00, 14.52 and −60.00. If the first refund was paid, the new
// invoice holds just these three days. If it was still open, it gives way to a refund for all days
// after the 13th: 18 days, or −1,800.00 of rent.
it.each<[string, boolean, Day, number[]]>([
  ['later', true, '2026-03-13', [300, 30, 14.52, -60]],
  ['later, before anybody has got money back', false, '2026-03-13', [-1800, -180, -87.1, 360]],
  ['earlier', true, '2026-03-07', [-300, -30, -14.52, 60]],
])('settles rent and monthly items of three days if the tenant then leaves %s', async (_, isPaid, day, values) => {
  const lease = await leaveInPaidMonth([CONDOMINIUM, IPTU, DISCOUNT]);
  if (isPaid) payRefunds(lease);
  await changeEnd(lease, day);
  const [last] = invoicesOf(lease).toReversed();
  expect(last!.items.map(({ value }) => value)).toEqual(values);
  // The landlord's items are the condominium and the discount. Taxes are in the lines but not in
  // the share.
  expect(last!.shares).toMatchObject([{ rent: values[0], items: values[1]! + values[3]! }]);
});

it.each<[Day, number]>([
  ['2026-03-31', 310],
  ['2026-04-05', 310],
  ['2026-03-20', 200],
])('charges no more than the last part of taxes if the last day moves to %s', async (day, taxes) => {
  // Part 2 of 2 is the last one, and ten days of it cost 100.00. Up to 31 March the other 210.00
  // follow. Five days of April add rent but no taxes, because no part is left.
  const lease = await billedLease({ items: [{ ...IPTU, value: 310, repeat_total: 2 }] });
  await cancel(lease, 1100);
  await act(lease, 'pay-off');
  await changeEnd(lease, day);
  // Lines for an item name it in `covers`, which separates the taxes from the rent in the same
  // invoices.
  const lines = invoicesOf(lease).flatMap(({ items }) => items.filter(({ covers }) => covers?.item));
  expect(sumMoney(lines.map(({ value }) => value))).toBe(taxes);
});

it('still charges a debt after the refund with it was canceled', async () => {
  const lease = await leaveInPaidMonth([INSURANCE], '2026-02-28');
  // Eight parts of 50.00 are open.
  expect(refundOf(lease).items.map(({ value }) => value)).toEqual([-3100, 400]);
  // Canceling the refund also cancels the charge of the eight parts that was on it. The next
  // change has to charge them again: with the part on March's invoice they make 450.00.
  await ana.post(`/invoice/${refundOf(lease).db_id}/cancel`);
  await changeEnd(lease, '2026-03-10');
  expect(billedOf(lease)).toBe(1000 + 450);
});

it('lowers a last invoice that also returns a paid month', async () => {
  const { services } = server;
  const lease = await billedLease({ items: [CONDOMINIUM] });
  // `writeNextInvoice` returns the lease with its next dates, so the outer call writes April.
  writeNextInvoice(services, database, writeNextInvoice(services, database, lease, ''), '');
  const april = invoicesOf(lease).find(({ start_at }) => start_at === '2026-04-01')!;
  // April is paid while March stays open, and `act` would take March as the oldest. The lease then
  // has one invoice to lower and one to refund.
  await ana.post(`/invoice/${april.db_id}/pay-off`, { paid_at: agencyDay() });
  const termination = { ...fillLease().termination, move_out_date: '2026-03-10', calculate_proportional_days: true };
  await save(lease, { status: 'canceled', termination });
  await ana.post(`/invoice/${refundOf(lease).db_id}/cancel`);
  await changeEnd(lease, '2026-05-10');
  // March, April and ten days of May are 7,200.00 of rent, with 310.00 + 310.00 + 100.00 for the
  // condominium. One day less takes off 100.00 and 10.00.
  expect(billedOf(lease)).toBe(7200 + 720);
  await changeEnd(lease, '2026-05-09');
  expect(billedOf(lease)).toBe(7100 + 710);
});

// Two installments stand for March and April, and `act` pays the first. After the end has moved
// back and forth, both months have to be billed in full, although one invoice was canceled and the
// other refunded.
it('charges days again of which only one installment was paid', async () => {
  const lease = await billedLease();
  await save(lease, {
    status: 'canceled',
    termination: {
      ...fillLease().termination,
      ...{ move_out_date: '2026-04-30', calculate_proportional_days: true },
      installments: [installment(3100), installment(3100)],
    },
  });
  await act(lease, 'pay-off');
  // The other installment is canceled, and what was paid goes back.
  await changeEnd(lease, '2026-02-28');
  expect(billedOf(lease)).toBe(0);
  await changeEnd(lease, '2026-04-30');
  expect(billedOf(lease)).toBe(6200);
});

it('returns days once that were returned before, and then charged again', async () => {
  const lease = await leaveInPaidMonth([CONDOMINIUM]);
  payRefunds(lease);
  await changeEnd(lease, '2026-03-13');
  const [added] = invoicesOf(lease).toReversed();
  await ana.post(`/invoice/${added!.db_id}/pay-off`, { paid_at: agencyDay() });
  await changeEnd(lease, '2026-03-08');
  const [last] = invoicesOf(lease).toReversed();
  // The tenant got 11 to 31 March back and then paid again up to the 13th. Leaving on the 8th
  // returns the five days from the 9th to the 13th, and not the days that went back the first
  // time.
  expect(last!.items.map(({ value }) => value)).toEqual([-500, -50]);
});

it.each<[string, boolean, (lease: StoredLease) => Promise<unknown>]>([
  ['made active', true, (lease) => save(lease, { status: 'active' })],
  ['restored', true, restore],
  [
    'made active after the tenant has stayed longer',
    true,
    (lease) => changeEnd(lease, '2026-03-13').then(() => save(lease, { status: 'active' })),
  ],
  ['made active before the refund is paid', false, (lease) => save(lease, { status: 'active' })],
  [
    'made active after its refund was canceled',
    false,
    (lease) => ana.post(`/invoice/${refundOf(lease).db_id}/cancel`).then(() => save(lease, { status: 'active' })),
  ],
])('charges returned items once when a canceled lease is %s', async (_, isPaid, again) => {
  const { services } = server;
  const lease = await leaveInPaidMonth([CONDOMINIUM, IPTU]);
  if (isPaid) payRefunds(lease);
  await again(lease);
  const stored = (): StoredLease => leaseRecords(services).get(database, lease.db_id)!;
  while (stored().next_invoice_start_at! < '2026-05-01') writeNextInvoice(services, database, stored(), '');
  // Parts of a day's taxes may leave a cent.
  expect(billedOf(lease)).toBeCloseTo(2 * (3100 + 310 + 150), 1);
});

it.each<[string, (lease: StoredLease) => Promise<unknown>]>([
  ['made active', (lease) => save(lease, { status: 'active' })],
  ['restored', (lease) => restore(lease)],
])('bills months again whose open invoices were canceled with a lease that is %s', async (_, again) => {
  const { services } = server;
  const before = await billedLease({ items: [IPTU, CONDOMINIUM] });
  const lease = writeNextInvoice(services, database, before, '');
  const termination = { ...fillLease().termination, move_out_date: '2026-02-28' };
  await save(lease, { status: 'canceled', termination });
  // March was still open and lies wholly after the move-out, so its invoice is canceled and no
  // refund is needed.
  expect(invoicesOf(lease)).toEqual([]);
  await again(lease);
  const stored = (): StoredLease => leaseRecords(services).get(database, lease.db_id)!;
  // The next start and the counts of the items have to go back together. With part 3 next, the
  // part on the canceled invoice would be lost.
  expect(stored()).toMatchObject({
    next_invoice_start_at: '2026-03-01',
    items: [{ repeat_index: 2 }, { repeat_index: 2 }],
  });
  while (stored().next_invoice_start_at! < '2026-05-01') writeNextInvoice(services, database, stored(), '');
  expect(billedOf(lease)).toBe(2 * (3100 + 150 + 310));
});

it.each<[string, Partial<LeaseItem>, number]>([
  ['a discount that a canceled invoice had given', { ...ONCE, include_in_dimob: true, value: -310 }, 2790 + 3100],
  ['the charge of a bond that was hired since then', BOND, 2 * (3100 + 279)],
])('still bills %s after restoring an earlier version', async (_, item, total) => {
  const { services } = server;
  const lease = await billedLease();
  const stored = (): StoredLease => leaseRecords(services).get(database, lease.db_id)!;
  // The item goes straight into the records, after the lease was saved by request. The version
  // restored below may not drop it: a discount still has its one month to give, and a bond still
  // costs 279.00 a month.
  leaseRecords(services).update(database, lease.db_id, { items: [fillLeaseItem({ ...item, id: 'since' })] });
  writeNextInvoice(services, database, stored(), '');
  await save(lease, { status: 'canceled', termination: { ...fillLease().termination, move_out_date: '2026-02-28' } });
  expect(invoicesOf(lease)).toEqual([]);
  await restore(lease);
  while (stored().next_invoice_start_at! < '2026-05-01') writeNextInvoice(services, database, stored(), '');
  expect(billedOf(lease)).toBe(total);
});

it('goes on with the parts of items when a version is restored whose items have no ids', async () => {
  const lease = await billedLease({ items: [IPTU, INSURANCE] });
  const stored = (): StoredLease => leaseRecords(server.services).get(database, lease.db_id)!;
  for (let months = 0; months < 3; months++) writeNextInvoice(server.services, database, stored(), '');
  // The newest revision, 0, is from before the three invoices were written. Its parts must not
  // fall back to 2, and without ids the items have to be recognized by something else.
  await restore(lease, 0);
  expect(stored().items.map((item) => [item.description, item.repeat_index])).toEqual([
    ['IPTU', 5],
    ['Seguro incêndio', 5],
  ]);
});

it('bills a stay again that is no longer canceled, if its invoices were canceled', async () => {
  const { services } = server;
  const stays = leaseRecords(services).all(database, { stay: true, status: 'active' });
  // This stay comes from the server's own data and isn't made by `billedLease`. It has more than
  // one installment.
  const [stay] = stays.filter((one) => one.vacation_rental_receipt_option.installments.length > 1);
  // The same request bills a stay for the first time and again after a cancellation. It is often
  // sent twice below, and the sum must hold the price once all the same.
  const bill = (): Promise<void> => save(stay!, { status: 'active', next_invoice: 'generate_now' });
  const before = billedOf(stay!);
  const behavior = 'charge_tenant_and_real_estate_manage';
  // The items add up to 450.00. The agency pays the bills for the last two, so these have
  // transactions of their own, while the bed linen has none.
  const charged = [
    fillLeaseItem({ description: 'Roupa de cama', value: 150 }),
    fillLeaseItem({ description: 'Limpeza', value: 220, behavior }),
    fillLeaseItem({ description: 'Translado', value: 80, behavior }),
  ];
  const price = stay!.value + 450;
  await save(stay!, { items: charged });
  await bill();
  await bill();
  expect(billedOf(stay!)).toBe(before + price);
  await save(stay!, { status: 'canceled', termination: { ...fillLease().termination, move_out_date: agencyDay() } });
  // The loop cancels the invoices that the canceled stay still has, so nothing stands and the
  // whole price is open again.
  for (const { db_id } of invoicesOf(stay!)) await ana.post(`/invoice/${db_id}/cancel`);
  expect(billedOf(stay!)).toBe(0);
  await bill();
  expect(billedOf(stay!)).toBe(price);

  // Guests who get back what they have paid pay it again if they come after all. The transfer is paid and stays.
  for (const { db_id } of invoicesOf(stay!)) await ana.post(`/invoice/${db_id}/pay-off`, { paid_at: agencyDay() });
  const billsOf = (): StoredTransaction[] =>
    invoicesOf(stay!)
      .flatMap(({ db_id }) => transactionsOfInvoice(services, database, db_id))
      .filter(({ description }) => charged.some((item) => item.description === description));
  expect(billsOf().map(({ value }) => value)).toEqual([220, 80]);
  changeTransaction(services, database, billsOf()[1]!.db_id, { paid: true });
  const { body } = await ana.get<{ invoices: Invoice[] }>(`/invoices?lease_id=${stay!.db_id}`);
  // `paid_bills` holds places in the invoice's `items`, so it is turned into values here. It must
  // name the transfer, whose bill was just paid.
  expect(body.invoices.flatMap(({ items, paid_bills }) => paid_bills!.map((place) => items[place]!.value))).toEqual([
    80,
  ]);
  // Moving out on the day of arrival means that no night is owed. All goes back except the 80.00
  // that the agency has already paid on.
  const move_out_date = stay!.start_at.slice(0, 10);
  const termination = { ...fillLease().termination, move_out_date, calculate_proportional_days: true };
  await save(stay!, { status: 'canceled', termination });
  expect(billedOf(stay!)).toBe(80);
  expect(billsOf().map(({ value }) => value)).toEqual([80]);
  await bill();
  await bill();
  // The 80.00 that stayed on the books are part of the price and may not be charged a second time.
  expect(billedOf(stay!)).toBe(price);
  const rents = invoicesOf(stay!).flatMap(({ shares }) => shares.map(({ rent }) => rent));
  // The landlords' rents are checked apart from the total, since refunds and new invoices could
  // add up for the guest and still pay the landlords wrongly.
  expect(sumMoney(rents)).toBe(stay!.value);
});

it.each([
  ['an open last invoice', false, 'canceled', 500, 1500],
  ['an open last invoice of an ended lease', false, 'ended', 500, 3600],
  ['a refund', true, 'canceled', 500, 1500],
  ['an open last invoice that also returns rent', true, 'canceled', 3000, 4000],
  ['a refund of the deposit', false, 'canceled', -3000, -2000],
])('takes a penalty or deposit off %s if the lease goes on', async (_, isPaid, status, value, owed) => {
  // Ten days and a penalty make 1,500.00. The ended lease runs to the faked date, 31 March, so it
  // owes all of the month and 3,600.00. In the paid month 3,100.00 − 2,100.00 + 3,000.00 gives
  // 4,000.00, so a refund turns into a charge.
  const lease = await billedLease();
  if (isPaid) writeNextInvoice(server.services, database, lease, '');
  if (isPaid) await act(lease, 'pay-off');
  const termination = { ...fillLease().termination, move_out_date: '2026-03-10', calculate_proportional_days: true };
  const items = [fillLeaseItem({ description: 'Multa rescisória', value })];
  // Just `Date` is faked. Real timers keep running, so the request to the server can finish, and
  // `finally` restores the clock even if it fails.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.parse('2026-03-31T15:00:00Z') });
  await save(lease, { status, termination, items, next_invoice: 'generate_now' }).finally(() => vi.useRealTimers());
  expect(billedOf(lease)).toBe(owed);
  await saveInForm(ana, lease.db_id, { status: 'active' });
  const stored = (): StoredLease => leaseRecords(server.services).get(database, lease.db_id)!;
  while (stored().next_invoice_start_at! < '2026-05-01') writeNextInvoice(server.services, database, stored(), '');
  // The penalty or deposit is gone in every row. An open invoice for ten days keeps its 1,000.00,
  // and the other 21 days follow as 2,100.00. Where March was billed whole, or the invoice with
  // the deposit was negative, March stands as one 3,100.00.
  expect(invoicesOf(lease).flatMap(({ items }) => items.map((item) => item.value))).toEqual(
    isPaid || status === 'ended' || value < 0 ? [3100, 3100] : [1000, 2100, 3100],
  );
});

it.each<[string, (lease: StoredLease) => Promise<unknown>]>([
  ['restored', restore],
  ['made active', (lease) => save(lease, { status: 'active' })],
])('keeps what the services have added to a lease that is canceled and %s', async (_, again) => {
  const lease = await billedLease();
  const stored = (): StoredLease => leaseRecords(server.services).get(database, lease.db_id)!;
  const credit = fillLeaseItem({ description: 'Pago a mais', value: -500, behavior: 'credit_tenant' });
  // Bond and credit are written to the records without a request, as a service would. The penalty
  // is added by the user in the cancellation itself. Going on with the lease has to tell them
  // apart: the penalty of 800.00 goes, the other two stay.
  leaseRecords(server.services).update(database, lease.db_id, { items: [fillLeaseItem(BOND), credit] });
  const termination = { ...fillLease().termination, move_out_date: '2026-03-10', calculate_proportional_days: true };
  const { body } = await ana.get<Lease>(`/lease/${lease.db_id}`);
  const items = [...body.items, fillLeaseItem({ description: 'Multa rescisória', value: 800 })];
  await save(lease, { status: 'canceled', termination, items });
  await again(lease);
  while (stored().next_invoice_start_at! < '2026-05-01') writeNextInvoice(server.services, database, stored(), '');
  expect(billedOf(lease)).toBeCloseTo(2 * (3100 + 279) - 500, 1);
});

it('drops a penalty also if the lease was restored to an earlier end', async () => {
  const lease = await billedLease();
  await save(lease, { status: 'ended' });
  const items = [fillLeaseItem({ description: 'Multa rescisória', value: 500 })];
  const termination = { ...fillLease().termination, move_out_date: '2026-03-10', calculate_proportional_days: true };
  await save(lease, { status: 'canceled', termination, items });
  expect(billedOf(lease)).toBe(1500);
  // Restoring leads to the ended lease, not to the active one. The penalty must come off at one of
  // the two steps, which leaves the ten days of rent.
  await restore(lease);
  await save(lease, { status: 'active' });
  expect(billedOf(lease)).toBe(1000);
});

it('charges a tenant who stays longer than announced for the added days', async () => {
  const lease = await billedLease({ items: [IPTU, CONDOMINIUM, INSURANCE] });
  // The installment is 1,000.00 + 48.39 + 100.00 + 450.00. The one added below pays for the other
  // 21 days: 2,100.00 + 101.61 + 210.00.
  await cancel(lease, 1598.39);
  const { termination } = leaseRecords(server.services).get(database, lease.db_id)!;
  const installments = [...termination.installments, installment(2411.61)];
  await save(lease, { termination: { ...termination, move_out_date: '2026-03-31', installments } });
  const billed = invoicesOf(lease).map(({ start_at, end_at, items }) => [
    ...[start_at, end_at],
    ...items.map((item) => item.value),
  ]);
  expect(billed).toEqual([
    ['2026-03-01', '2026-03-10', 1000, 48.39, 310, -210, 450],
    ['2026-03-11', '2026-03-31', 2100, 101.61, 210],
  ]);
  // The landlords have borne a part of the month's bill, which they get back.
  expect(sumMoney(invoicesOf(lease).flatMap(({ shares }) => shares.map((share) => share.items)))).toBe(0);
});

it('bills the end of a lease again if its invoice was canceled', async () => {
  const lease = await billedLease({ items: [IPTU, INSURANCE] });
  await cancel(lease, 1498.39);
  await act(lease, 'cancel');
  const { termination } = leaseRecords(server.services).get(database, lease.db_id)!;
  await save(lease, { termination: { ...termination, reason: 'Mudança' } });
  // A change of the reason leaves the days as they were, so it must not bring the canceled invoice
  // back. A new last day does, and then all of March and the nine parts are charged.
  expect(billedOf(lease)).toBe(0);
  await save(lease, {
    termination: { ...termination, move_out_date: '2026-03-31', installments: [installment(3700)] },
  });
  expect(invoicesOf(lease)[0]!.items.map(({ value }) => value)).toEqual([3100, 150, 450]);
});

it('pays back a credit whose invoice is canceled because the tenant leaves', async () => {
  const { services } = server;
  const lease = writeNextInvoice(services, database, await billedLease(), '');
  const [march] = invoicesOf(lease) as [StoredInvoice];
  // The tenant pays 100.00 too much, which lowers April to 3,000.00. When April is canceled, that
  // credit has no invoice left to be used on and has to be returned as −100.00.
  await ana.post(`/invoice/${march.db_id}/pay-off`, { paid_at: agencyDay(), value: 3200 });
  // The lease is read again after the payment, so that April is written from the record as the
  // payment left it.
  const stored = leaseRecords(services).get(database, lease.db_id)!;
  writeNextInvoice(services, database, stored, '');
  const april = invoicesOf(lease).find(({ start_at }) => start_at === '2026-04-01')!;
  expect(april.original_value).toBe(3000);
  await save(lease, { status: 'canceled', termination: { ...fillLease().termination, move_out_date: '2026-03-31' } });
  expect(invoicesOf(lease).map(({ original_value }) => original_value)).toEqual([3100, -100]);
});

it.each([
  ['covers exactly', 1300, []],
  ['exceeds', 1800, [500]],
])('pays the landlord if the deposit %s what the tenant owes', async (_, deposit, refunds) => {
  const repair = fillLeaseItem({ description: 'Reparo', value: 300, behavior: 'charge_tenant_and_onlend' });
  const back = fillLeaseItem({ description: 'Caução', value: -deposit, behavior: 'credit_tenant' });
  const lease = await billedLease({ items: [repair, back] });
  // Rent and repair make 1,300.00. A deposit of 1,800.00 turns the installment into −500.00, the
  // amount that the tenant gets back.
  await cancel(lease, 1300 - deposit);
  const [invoice] = invoicesOf(lease) as [StoredInvoice];
  expect(invoice.items.map(({ value }) => value)).toEqual([1000, 300, -deposit]);
  // With nothing left to pay, the invoice counts as paid at once. The landlord's share doesn't
  // shrink with the deposit, as that is the tenant's own money used for the debt.
  expect(invoice).toMatchObject({ status: 'paid', shares: [{ rent: 1000, items: 300 }] });
  const paidBack = transactionRecords(server.services).all(database, {
    invoice: String(invoice.db_id),
    type: 'expense',
  });
  expect(paidBack.map(({ value }) => value)).toEqual(refunds);
});

it('pays the landlord of an ended lease for a repair that the deposit covers', async () => {
  const repair = fillLeaseItem({ description: 'Reparo', value: 300, behavior: 'charge_tenant_and_onlend' });
  const back = fillLeaseItem({ description: 'Caução', value: -300, behavior: 'credit_tenant' });
  const lease = await billedLease({ ...fixed, end_at: '2026-02-28', items: [repair, back] });
  await save(lease, { status: 'ended', next_invoice: 'generate_now' });
  // The lease was billed to its end, and repair and deposit cancel out. An invoice of 0.00 is
  // needed all the same, because the landlord's 300.00 are paid through it.
  expect(invoicesOf(lease)).toMatchObject([{ status: 'paid', original_value: 0, shares: [{ items: 300 }] }]);
});

it.each<[string, Day, number]>([['after a new rent counts', '2026-03-31', 6000]])(
  'settles the rent of a tenant who leaves %s',
  async (_, rescission_date, owed) => {
    const lease = await billedLease();
    await save(lease, { value: 6000 });
    // The request asks for the value and leaves the lease as it is. The whole of March is
    // unbilled, so it is settled at the new rent.
    const ask = { lease_code: lease.code, value: 6000, next_invoice_start_at: '2026-03-01', rescission_date };
    const { body } = await ana.post<LeaseEndAnswer>('/lease/calculate?type=lease_rescission_value', ask);
    expect(body.value).toBe(owed);
  },
);

it('withholds income tax from the last rent that a company pays', async () => {
  const [company] = contactRecords(server.services).all(database, { type: 'organization' });
  const [landlord] = contactRecords(server.services).all(database, { type: 'person' });
  // Stored leases keep contacts as `id`, unlike the type `Lease`, hence the cast to `object`.
  const lease = await billedLease({
    ...{ value: 31_000, irrf: true },
    ...({
      tenants: [{ id: company!.db_id, payer: true }],
      owners: [{ id: landlord!.db_id, percentage: 100 }],
    } as object),
  });
  // 10,000.00 for ten days: 27.5 % − 908.73
  await cancel(lease, 10_000, -1841.27);
  // The tax is a negative line of the invoice but a positive amount in the share, since `sharesOf`
  // turns the sign of what is withheld.
  expect(invoicesOf(lease)[0]!.shares).toMatchObject([{ rent: 10_000, withheld: 1841.27 }]);
});

it('counts the income tax of a company anew if it leaves in a paid month', async () => {
  const [company] = contactRecords(server.services).all(database, { type: 'organization' });
  const [landlord] = contactRecords(server.services).all(database, { type: 'person' });
  const parties = { tenants: [{ id: company!.db_id, payer: true }] };
  const lease = await billedLease({ value: 31_000, irrf: true, ...(parties as object) });
  propertyRecords(server.services).update(database, lease.property_id!, {
    owners: [{ id: landlord!.db_id, percentage: 100 }],
  });
  writeNextInvoice(server.services, database, lease, '');
  await act(lease, 'pay-off');
  const termination = { ...fillLease().termination, move_out_date: '2026-03-10', calculate_proportional_days: true };
  // The tax isn't proportional to the days, so it is counted anew for ten days. The difference,
  // 7,616.27 − 1,841.27 = 5,775.00, goes back.
  await save(lease, { status: 'canceled', termination });
  // 7,616.27 for 31,000.00, and 1,841.27 for the 10,000.00 of ten days
  expect(refundOf(lease).items.map(({ value }) => value)).toEqual([-21_000, 5775]);
  expect(refundOf(lease).shares).toMatchObject([{ rent: -21_000, withheld: -5775 }]);
});

it.each<[string, number[], Lease['items'], number]>([
  // 10,000.00 for ten days: 27.5 % − 908.73
  ['', [100], [], 10_000 - 1841.27],
  // 1,000.00 off for ten days. The tax is on 60 % of 9,000.00, as 40 % are free of it.
  [' with a discount on the rent', [60, 40], [{ ...REPAIR, value: -3100, include_in_dimob: true }], 9000 - 316.63],
  [' with a repair', [60, 40], [{ ...REPAIR, value: -3100 }], 6900 - 561.52],
  [' with a discount for paying in time', [100], [{ ...REPAIR, value: -3100, until_due_date: true }], 10_000 - 1841.27],
])('announces to what an open invoice of a company%s is lowered', async (_, percentages, items, value) => {
  const [company] = contactRecords(server.services).all(database, { type: 'organization' });
  const landlords = contactRecords(server.services).all(database, { type: 'person' });
  const parties = { tenants: [{ id: company!.db_id, payer: true }] };
  // A discount on the rent is divided by days and lowers the taxed amount. A repair takes off all
  // 3,100.00 and leaves the rent at 10,000.00, so the tax is on 60 % of that, 6,000.00. A discount
  // for paying in time isn't part of the invoice's value until it is earned.
  const lease = await billedLease({ value: 31_000, irrf: true, items, ...(parties as object) });
  propertyRecords(server.services).update(database, lease.property_id!, {
    owners: percentages.map((percentage, i) => ({ id: landlords[i]!.db_id, percentage })),
  });
  writeNextInvoice(server.services, database, lease, '');
  // The question is asked while the invoice is still open and unchanged. Its answer must match
  // what the cancellation then makes of the same invoice.
  const ask = { lease_code: lease.code, value: 31_000, rescission_date: '2026-03-10' };
  const { body } = await ana.post<LeaseEndAnswer>('/lease/calculate?type=lease_rescission_value', ask);
  const termination = { ...fillLease().termination, move_out_date: '2026-03-10', calculate_proportional_days: true };
  await save(lease, { status: 'canceled', termination });
  expect([body.invoices![0]!.value, invoicesOf(lease)[0]!.original_value]).toEqual([value, value]);
});

it('charges the landlord for the days that a monthly bill covers after the tenant has left', async () => {
  const lease = await billedLease({ items: [CONDOMINIUM] });
  await cancel(lease, 1100);
  const [{ items, shares }] = invoicesOf(lease) as [StoredInvoice];
  expect(items.map(({ value, behavior }) => [value, behavior])).toEqual([
    [1000, 'charge_tenant_and_onlend'],
    [310, 'charge_tenant_and_real_estate_manage'],
    [-210, 'credit_tenant_and_charge_landlord'],
  ]);
  // The 310.00 go to the agency, which pays the bill, so the landlord's items hold the 210.00 for
  // the empty days and nothing else.
  expect(shares).toMatchObject([{ rent: 1000, items: -210 }]);
});

it.each([
  ['', false],
  [', and cancels the next month', true],
])('returns rent of a month in which the home was sold, from the landlord who got it%s', async (_, isBilled) => {
  const lease = writeNextInvoice(server.services, database, await billedLease(), '');
  await act(lease, 'pay-off');
  const { owners } = propertyRecords(server.services).get(database, lease.property_id!)!;
  const buyer = contactRecords(server.services)
    .all(database, { type: 'person', tags: { has: 'property-owner' } })
    .find(({ db_id }) => db_id !== owners[0]!.id);
  // Changing the owners answers with the `db_id` of a new lease. March stays with the old lease
  // and the seller, while April would be the buyer's.
  const { body } = await ana.post<{ db_id: string }>(`/lease/${lease.db_id}`, {
    owners: [{ id: String(buyer!.db_id), percentage: 100 }],
  });
  const next = leaseRecords(server.services).get(database, body.db_id)!;
  if (isBilled) writeNextInvoice(server.services, database, next, '');
  const termination = { ...fillLease().termination, move_out_date: '2026-03-20', calculate_proportional_days: true };
  await save(next, { status: 'canceled', termination });
  expect(invoicesOf(next)).toEqual([]);
  // Eleven days after the 20th are returned on the seller's lease, where March was paid. An open
  // invoice for April on the buyer's lease is canceled.
  expect(invoicesOf(lease).map(({ original_value }) => original_value)).toEqual([3100, -1100]);
  expect(invoicesOf(lease)[1]!.shares).toMatchObject([{ contact: owners[0]!.id, rent: -1100 }]);
  await save(next, { status: 'active' });
  expect(leaseRecords(server.services).get(database, next.db_id)!.next_invoice_start_at).toBe('2026-04-01');
  // The hook after each case removes the newer lease. With this one left, the home would still
  // have a lease and couldn't be used again.
  leaseRecords(server.services).remove(database, lease.db_id);
});

/** March is 3,100.00, paid in time with a discount of 310.00. */
it('returns rent with an earned discount, whatever credit has paid it', async () => {
  const discount = { until_due_date: true, charge_management_fee: true, recurrent: true, ongoing: true };
  const items = [
    fillLeaseItem({ ...DISCOUNT, repeat_index: 1, ...discount, description: 'Pontualidade', value: -310 }),
    fillLeaseItem({ description: 'Caução', value: -1000, behavior: 'credit_tenant' }),
  ];
  // March was paid in time, so the tenant earned the 310.00, and 310 × 21 / 31 = 210.00 are taken
  // off the returned rent. The deposit has paid a part of March and doesn't come back.
  const lease = await leaveInPaidMonth(items);
  // 21 of 31 days: the deposit stays used.
  expect(refundOf(lease).items.map(({ value }) => value)).toEqual([-2100, 210]);
});

it.each([
  ['as a discount', [], [1000, -100], 100],
  ['at once if the deposit covers the rent', [-1300], [1000, -100, -1300], 0],
])('grants the last discount for paying in time %s', async (_, deposit, values, discount) => {
  const terms = { until_due_date: true, charge_management_fee: true, recurrent: true, ongoing: true };
  const credits = deposit.map((value) => fillLeaseItem({ description: 'Caução', value, behavior: 'credit_tenant' }));
  const lease = await billedLease({
    items: [fillLeaseItem({ ...DISCOUNT, ...terms, description: 'Pontualidade', value: -310 }), ...credits],
  });
  const termination = { ...fillLease().termination, move_out_date: '2026-03-10', calculate_proportional_days: true };
  await save(lease, { status: 'canceled', termination });
  // A tenant who still has to pay can still miss the due date, so the 100.00 are kept as a
  // discount. If the deposit covers everything, there is no payment to wait for, and the discount
  // counts at once.
  const [last] = invoicesOf(lease);
  // Both lists are sorted as strings in the same way, so the order of the lines doesn't matter.
  expect(last!.items.map(({ value }) => value).toSorted()).toEqual(values.toSorted());
  expect(last!.discount).toBe(discount);
});

/** The fee on a penalty of 9,300.00 is 930.00. */
it.each([
  ['a penalty', [], ['first_management_fee', -3100], ['management_fee', -930]],
  ['the rest of a first fee', [1550, 1550], ['first_management_fee', -1550], ['first_management_fee', -2480]],
])('names the last fee after %s', async (_, parts, ...expected) => {
  const { services } = server;
  // Without an earlier invoice, March is the first one and bears the fee on the first rent. With
  // two parts of 1,550.00 the second is still open at the end, so it joins the 930.00 and the sum
  // of 2,480.00 takes the name of the first fee.
  const first = leaseRecords(services).update(database, (await billedLease()).db_id, {
    management_fee: { ...fillLease().management_fee, percent: 10, first_rent_percent: 100 },
    first_rental_installment: parts.map((value) => ({ value, invoice_id: null })),
    has_invoice: false,
  });
  const lease = writeNextInvoice(services, database, first!, '');
  await act(lease, 'pay-off');
  const termination = { ...fillLease().termination, move_out_date: '2026-03-10', calculate_proportional_days: true };
  const penalty = fillLeaseItem({ description: 'Multa rescisória', value: 9300, charge_management_fee: true });
  await save(lease, { status: 'canceled', termination, items: [penalty] });
  const entries = invoicesOf(lease).flatMap(({ db_id }) => entriesOfInvoice(services, database, db_id));
  expect(entries.filter(isFee).map((one) => [one.transaction_type, one.value])).toEqual(expected);
});

it('charges the rest of the fee on the first rent, also if nothing else is due', async () => {
  const lease = writeNextInvoice(server.services, database, await billedLease(), '');
  await act(lease, 'pay-off');
  const first_rental_installment = [
    { value: 300, invoice_id: '1' },
    { value: 700, invoice_id: null },
  ];
  // The parts are set after March was written, so its invoice can't have taken the open 700.00.
  // The final invoice has to, even though the tenant owes 0.00.
  leaseRecords(server.services).update(database, lease.db_id, { first_rental_installment });
  const termination = { ...fillLease().termination, move_out_date: '2026-03-31', calculate_proportional_days: true };
  await save(lease, { status: 'canceled', termination });
  expect(invoicesOf(lease).at(-1)).toMatchObject({ original_value: 0, status: 'paid', shares: [{ fee: 700 }] });
  await save(lease, { termination: { ...termination, reason: 'Mudança' } });
  // Saving again must not add another invoice for a fee that is already charged.
  expect(invoicesOf(lease)).toHaveLength(2);
});

it.each([
  ['canceled', 0],
  // It is lowered to 0.00, and the payment goes back.
  ['partly paid', 1500],
])('charges a part of the fee on the first rent once if the invoice after the end is %s', async (_, value) => {
  const { services } = server;
  const lease = await billedLease();
  const stored = (): StoredLease => leaseRecords(services).get(database, lease.db_id)!;
  // Sums of zero become empty lists, which `flatMap` drops, so invoices without a fee don't show
  // up in the result.
  const feesOf = (): number[] =>
    invoicesOf(lease).flatMap(({ shares }) => sumMoney(shares.map(({ fee }) => fee)) || []);
  const part = { value: 1000, invoice_id: null };
  // One part is already charged and two are open: March takes one and April the other. Ending the
  // lease with March voids April's rent but not its part of the fee, which has to stay charged.
  leaseRecords(services).update(database, lease.db_id, {
    first_rental_installment: [{ value: 1000, invoice_id: '1' }, part, part],
  });
  writeNextInvoice(services, database, stored(), '');
  await act(lease, 'pay-off');
  writeNextInvoice(services, database, stored(), '');
  const april = invoicesOf(lease)[1]!.db_id;
  if (value) await ana.post(`/invoice/${april}/pay-off`, { paid_at: agencyDay(), value, interest_value: 0 });
  const termination = { ...fillLease().termination, move_out_date: '2026-03-31', calculate_proportional_days: true };
  await save(lease, { status: 'canceled', termination });
  expect(feesOf()).toEqual([1000, 1000]);
  // In the first row the invoice that then bears the fee is canceled too, so the part is open
  // again. Moving the end to April has to charge it, and in the second row must not charge it
  // twice.
  if (!value) await ana.post(`/invoice/${invoicesOf(lease)[1]!.db_id}/cancel`);
  await changeEnd(lease, '2026-04-30');
  expect(feesOf()).toEqual([1000, 1000]);
});
