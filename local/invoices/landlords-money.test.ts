/*
 * Checks what landlords get, owe and declare while invoices are issued, paid, reversed, copied and
 * corrected. The tests share one server and one lease whose home has two owners with half each.
 * `billed` resets the terms of that lease and issues an invoice, `act` sends what a user does with
 * it, and the result is read from the reply or from the landlords' entries. With the usual terms,
 * each landlord has 500 of the rent, pays a fee of 50 and gets 450. Entries and invoices pile up
 * from test to test, so several tests first clear an account or compare with the sums from before.
 */
import { addDays, addMonths, type Day, firstOfMonth, lastOfMonth } from '#core/dates/day';
import type { UserProfile } from '#core/user/user-profile';
import { newBankAccount } from '#contacts/contact';
import { fillContract } from '#contracts/contract';
import { sumMoney, toCents } from '#core/money/money';
import type { Dimob, LandlordIncomeReport, SaleIncome } from '#invoices/federal-income';
import { isFee, isPayout } from '#financial/landlords/entry-kinds';
import type { LandlordAccount } from '#financial/landlords/landlord-account';
import { duplicateOf, fillInvoiceItem, type Invoice, type InvoiceItem } from '#invoices/invoice';
import { fillLease } from '#leases/lease';
import { fillLeaseItem, type LeaseItem } from '#leases/lease-item';
import { contactRecords, type StoredContact } from '#local/contacts/contact-records';
import { contractRecords } from '#local/contracts/contract-records';
import { financialAccounts } from '#local/financial/account-records';
import { bookTransaction, changeTransaction, transactionsOfInvoice } from '#local/financial/cash-book';
import { linkLine } from '#local/financial/conciliation/statement-links';
import { addLines } from '#local/financial/conciliation/statement-records';
import { sendDuePayouts } from '#local/financial/landlords/due-payouts';
import {
  bookLandlordEntry,
  changeLandlordEntry,
  entriesOfInvoice,
  landlordAccountOf,
  landlordBalance,
  removeLandlordEntry,
} from '#local/financial/landlords/landlord-book';
import { landlordEntries, type StoredLandlordEntry } from '#local/financial/landlords/landlord-records';
import { transactionRecords } from '#local/financial/transaction-records';
import { writeNextInvoice } from '#local/leases/billing/invoice-writing';
import type { NotificationListReply } from '#notifications/notification';
import { nextInvoiceOf } from '#local/leases/billing/next-invoice';
import { settleLease } from '#local/leases/lease-ending';
import { leaseRecords, type StoredBeneficiary, type StoredLease } from '#local/leases/lease-records';
import { writesInvoices } from '#local/leases/lease-hooks';
import { propertyRecords } from '#local/properties/property-records';
import { agencyDay } from '#local/settings/agency-day';
import { revisionRecords } from '#local/timeline/revisions';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';
import { invoiceRecords, type StoredInvoice } from './invoice-records.ts';

const database = 'serra-azul';
const today = agencyDay();
let server: TestServer;
let ana: TestClient;
/**
 * Assigned once, in `beforeAll`. Tests that need the current terms read the record again, while
 * this one serves to put back tenants and to supply the onlending settings from which the changes
 * start.
 */
let lease: StoredLease;

beforeAll(async () => {
  server = await startTestServer();
  ana = server.as('ana');
  // The amounts below assume exactly two owners. Their shares are then set to 50 % each, whatever
  // they were before, so that the landlords' parts are equal unless an item or a correction
  // concerns only one of them.
  lease = leaseRecords(server.services)
    .all(database, { status: 'active', stay: false })
    .find((one) => propertyRecords(server.services).get(database, one.property_id!)?.owners.length === 2)!;
  const { owners } = propertyRecords(server.services).get(database, lease.property_id!)!;
  propertyRecords(server.services).update(database, lease.property_id!, {
    owners: owners.map((owner) => ({ ...owner, percentage: 50 })),
  });
});
afterAll(() => server.close());

/**
 * An empty `action` saves the invoice itself, with `body` as its new content. The status isn't
 * checked here, so a refused request shows up only in what the test compares afterwards.
 */
const act = async ({ invoice_id }: Invoice, action: string, body = {}): Promise<Invoice> =>
  (await ana.post<Invoice>(`/invoice/${invoice_id}${action}`, body)).body;

/** Creates the next invoice of a lease with two landlords, a rent of 1,000 and a fee of 10 %. */
async function billed(changes: Partial<StoredLease> = {}): Promise<Invoice> {
  const { services } = server;
  const plain = {
    value: 1000,
    create_onlending_item: false,
    guarantee_amount_months: 0,
    items: [],
    beneficiaries: [],
    irrf: false,
    guaranteed: false,
    readjustments: [],
  };
  const management_fee = { ...fillLease().management_fee, management_type: 'administration' as const, percent: 10 };
  // The period is the whole previous month, but the invoice falls due in three days. A payment
  // made today is therefore in time, and a test that needs a late one has to move the due date.
  // Each call sets the same period again, so repeated calls bill the same month unless `changes`
  // say otherwise.
  const month = firstOfMonth(addMonths(today, -1));
  const period = {
    next_invoice_start_at: month,
    next_invoice_end_at: lastOfMonth(month),
    next_invoice_due_date: addDays(today, 3),
  };
  // The order of the spreads matters: `changes` come last and replace whole fields, so a test that
  // passes `onlending` or `management_fee` must give the complete object. Payouts are manual by
  // default, which keeps the account free of planned payouts unless a test asks for them.
  const stored = leaseRecords(services).update(database, lease.db_id, {
    ...{ ...plain, ...period, management_fee, has_invoice: true, first_rental_installment: [] },
    ...{ fine_charge: false, interest_charge: false, include_in_dimob: true, onlending_charge: false },
    onlending: { ...lease.onlending, onlending_type: 'manual' },
    ...changes,
  })!;
  // The invoice is calculated from the stored lease and written by the function that is registered
  // for these services. It is then read through the API, so that tests get the form which users
  // would edit and send back.
  const asked = nextInvoiceOf(services, database, stored)!;
  return (await ana.get<Invoice>(`/invoice/${writesInvoices.get(services)!(database, asked, '')}`)).body;
}
const fees = ({ onlendings }: Invoice): number[] => onlendings.map((one) => one.fee);
const totals = ({ onlendings }: Invoice): number[] => onlendings.map((one) => one.total);

/**
 * Negative because it lowers what the tenant pays, while the landlords bear it: 30 each. The
 * `discount` below works the same way, but only until the due date, and it also lowers the base of
 * the fee: 100 cost each landlord 50 and save 5 of the fee.
 */
const repair = fillInvoiceItem({ description: 'Conserto', value: -60, behavior: 'credit_tenant_and_charge_landlord' });
const discount = fillLeaseItem({
  ...{ description: 'Pontualidade', value: -100, behavior: 'credit_tenant_and_charge_landlord' },
  ...{ until_due_date: true, charge_management_fee: true },
});

it('keeps the fee and shares of a rent that is edited or duplicated', async () => {
  // The agency takes the whole first rent, so the landlords still owe their part of the repair: 500 − 500 − 30.
  const first = await billed({
    has_invoice: false,
    management_fee: { ...fillLease().management_fee, first_rent_percent: 100 },
  });
  expect([fees(first), totals(first)]).toEqual([
    [500, 500],
    [0, 0],
  ]);
  // Saving sends the complete invoice back, with one more item. The fee must stay at 500 each,
  // although the repair has changed the total. Each landlord is left with −30, which is a debt and
  // not a payout.
  const corrected = await act(first, '', { ...first, items: [...first.items, repair] });
  expect([fees(corrected), totals(corrected)]).toEqual([
    [500, 500],
    [-30, -30],
  ]);
  await act(corrected, '/cancel');
  // The copy has the same period as the canceled invoice, so it is still a first rent and has to
  // take the fee of 500 again.
  const copy = duplicateOf(corrected, addDays(today, 5));
  const copied = (await ana.post<Invoice>('/invoices', copy)).body;
  expect(fees(copied)).toEqual([500, 500]);
  // The regular fee applies in other months: 10 % of 500.
  const later = { ...copy, start_at: firstOfMonth(today), end_at: lastOfMonth(today) };
  await leaseRecords(server.services).update(database, lease.db_id, {
    management_fee: { ...fillLease().management_fee, percent: 10 },
  });
  // Only the period differs from the copy before. Because it isn't the first month, the percentage
  // of the lease applies, which was set to 10 % just above.
  const usual = (await ana.post<Invoice>('/invoices', later)).body;
  expect(fees(usual)).toEqual([50, 50]);
  // The kind of the fee is recorded in the landlords' entries, apart from its amount, so both have
  // to survive a copy and an edit. There is one entry for each landlord.
  const kindsIn = ({ invoice_id }: Invoice): string[] =>
    entriesOfInvoice(server.services, database, invoice_id!).flatMap((one) => (isFee(one) ? one.transaction_type : []));
  // The second part of a first rent's fee: 600 + 10 % of 1,000
  const second = await billed({
    first_rental_installment: ['1', null].map((invoice_id) => ({ value: 600, invoice_id })),
  });
  // Of the two installments, the first already names an invoice, so the second is charged now. 600
  // + 100 make 700, half for each landlord.
  expect(fees(second)).toEqual([350, 350]);
  const edited = await act(second, '', { ...second, items: [...second.items, repair] });
  expect([copied, usual, second, edited].map(kindsIn)).toEqual([
    ['first_management_fee', 'first_management_fee'],
    ['management_fee', 'management_fee'],
    ['first_management_fee', 'first_management_fee'],
    ['first_management_fee', 'first_management_fee'],
  ]);
});

it('guarantees a duplicated rent too, and pays it out once', async () => {
  const { services } = server;
  const onlending = {
    ...lease.onlending,
    onlending_type: 'automatic_on_receipt',
    mode: 'amount_days',
    amount_days: 2,
  } as const;
  // A guaranteed rent has its payouts planned when it is issued, without a payment. If canceling
  // left them in place, or if the copy weren't guaranteed, the copy would have none or the wrong
  // ones.
  const guaranteed = await billed({ guaranteed: true, onlending });
  await act(guaranteed, '/cancel');
  const copy = (await ana.post<Invoice>('/invoices', duplicateOf(guaranteed, addDays(today, 5)))).body;
  expect(invoiceRecords(services).get(database, copy.invoice_id!)).toMatchObject({ guaranteed: true });
  const payouts = entriesOfInvoice(services, database, copy.invoice_id!).filter(
    (one) => one.transaction_type === 'onlending',
  );
  expect(payouts.map((one) => one.value)).toEqual([-450, -450]);
});

it('continues a guarantee under new landlords, and books payouts that users make by hand', async () => {
  const { services } = server;
  // One month is guaranteed. The payouts stay manual, as `billed` sets them, and yet entries of
  // 450 are expected: they wait unsettled on the due date until a user makes them.
  const guaranteed = { guaranteed: true, create_onlending_item: true, guarantee_amount_months: 1 };
  const first = await billed(guaranteed);
  const payouts = entriesOfInvoice(services, database, first.invoice_id!).filter(
    (one) => one.transaction_type === 'onlending',
  );
  expect(payouts).toMatchObject(
    [450, 450].map((value) => ({ value: -value, settled: false, paid_at: first.due_date })),
  );
  // The previous lease, which this one continues, has used up the guaranteed month.
  const [other] = invoiceRecords(services)
    .all(database, { lease: { not: 0 } })
    .filter((one) => one.lease!.db_id !== lease.db_id);
  // Takes the flag from the lease's own invoices, so that they can't use up the guaranteed month.
  // Only the invoice of the other lease, marked below, can then be the reason why the next rent
  // isn't guaranteed.
  for (const { db_id } of invoiceRecords(services).all(database, { lease: lease.db_id }))
    invoiceRecords(services).update(database, db_id, { guaranteed: false });
  invoiceRecords(services).update(database, other!.db_id, { guaranteed: true, due_date: addDays(today, -40) });
  // `continues` joins the two leases. The month counts for both together, and the earlier lease
  // has used it, so the new invoice must not be guaranteed.
  const next = await billed({ ...guaranteed, continues: other!.lease!.db_id });
  expect(invoiceRecords(services).get(database, next.invoice_id!)!.guaranteed).toBe(false);
  invoiceRecords(services).update(database, other!.db_id, { guaranteed: false });
});

it.each([
  // (1,000 − 100) × 10 % = 90: each landlord gets 500 − 50 − 45
  ['in time', 0, [45, 45], [405, 405]],
  // 1,000 × 10 % = 100: each gets 500 − 50
  ['late', 30, [50, 50], [450, 450]],
])("calculates the landlords' payouts if the tenant pays %s", async (_, days, fee, total) => {
  const { services } = server;
  // Both kinds must end with the same payouts, though they get there differently. Without a
  // guarantee, they are booked when the tenant pays. With one, they were planned before it was
  // known whether the discount would be earned, and have to be made up or lowered on payment.
  for (const guaranteed of [false, true]) {
    const onlending = {
      ...lease.onlending,
      onlending_type: 'automatic_on_receipt',
      mode: 'amount_days',
      amount_days: 2,
    } as const;
    const open = await billed({ items: [discount], guaranteed, onlending });
    expect(fees(open)).toEqual([50, 50]);
    // The due date is written straight to the record, after the invoice was issued. Nothing is
    // planned anew, and a payment today becomes either punctual, with 0 days, or 30 days late.
    invoiceRecords(services).update(database, Number(open.invoice_id), { due_date: addDays(today, -days) });
    const paid = await act(open, '/pay-off', { paid_at: today });
    expect([fees(paid), totals(paid)]).toEqual([fee, total]);
    const entries = entriesOfInvoice(services, database, open.invoice_id!);
    // Adds up the payouts for each account instead of expecting one entry, as a guaranteed rent
    // may have one payout from before the payment and another for the difference. `toCents` keeps
    // rounding noise out of the comparison.
    const paidOut = paid.onlendings.map(({ landlord_account_id }) =>
      entries
        .filter((one) => one.transaction_type === 'onlending' && String(one.account) === landlord_account_id)
        .reduce((sum, one) => toCents(sum - one.value), 0),
    );
    // `guaranteed` is compared along with the amounts only so that a failure shows which round of
    // the loop it came from.
    expect({ guaranteed, paidOut }).toEqual({ guaranteed, paidOut: total });
  }
});

it('carries a credit above the rent to the next invoices, and returns the rest when the lease ends', async () => {
  const { services } = server;
  const [value, behavior] = [-2500, 'credit_tenant_and_charge_landlord'] as const;
  await billed({ indeterminate: true, items: [fillLeaseItem({ description: 'Benfeitoria', value, behavior })] });
  // Unlike `billed`, this goes on from where the lease stands and leaves its period and items to
  // `writeNextInvoice`. Each invoice can take 1,000 of the credit, as much as its rent. After two
  // of them, 500 of the 2,500 are left on the lease, which is checked below.
  const next = (changes: Partial<StoredLease> = {}): StoredInvoice => {
    const stored = leaseRecords(services).update(database, lease.db_id, changes)!;
    writeNextInvoice(services, database, stored, '');
    return invoiceRecords(services).all(database, { lease: lease.db_id }).at(-1)!;
  };
  const bill = ({ original_value, status, shares }: StoredInvoice): unknown => [
    original_value,
    status,
    sumMoney(shares.map((share) => share.items)),
  ];
  expect([bill(next()), bill(next())]).toEqual([
    [0, 'paid', -1000],
    [0, 'paid', -1000],
  ]);
  const { next_invoice_end_at, items } = leaseRecords(services).get(database, lease.db_id)!;
  expect(items).toMatchObject([{ description: 'Benfeitoria', value: -500 }]);

  // In the last month, a returned deposit of 3,000 is added.
  const deposit = fillLeaseItem({ description: 'Caução', value: -3000, behavior: 'credit_tenant' });
  // The lease ends on the last day of the next period, so no later invoice could take the rest of
  // the credit. The total is 1,000 − 500 − 3,000 = −2,500. The landlords bear only the 500, since
  // the deposit is credited to the tenant without being charged to them.
  const last = next({ indeterminate: false, end_at: next_invoice_end_at!, items: [...items, deposit] });
  expect(bill(last)).toEqual([-2500, 'paid', -500]);
  // A negative invoice counts as paid, but the money still has to go back. It is booked as an
  // expense of 2,500 to the payer that isn't paid yet.
  const refund = { transaction_type: 'expense', value: 2500, paid: false, contact: { db_id: String(last.payer) } };
  expect(transactionsOfInvoice(services, database, last.db_id)).toMatchObject([refund]);
  const { url } = (await ana.get<{ url: string }>(`/invoice/${last.db_id}/document`)).body;
  // The bytes are read as Latin-1, which maps each byte to one character, so that the labels can
  // be searched in the raw document. It must speak of an amount to be returned and not of a total.
  const paper = (await server.app.inject(url)).rawPayload.toString('latin1');
  expect([paper.includes('Valor a devolver'), paper.includes('Total')]).toEqual([true, false]);
});

it('calculates the withheld tax again when the rent or the payer of an open invoice changes', async () => {
  const firm = contactRecords(server.services).all(database, { type: 'organization' })[0]!;
  // The tax is expected only if an organization pays the rent, so a firm takes the place of the
  // first tenant. The lease is changed by this, and the last line of the test puts the tenants
  // back.
  const tenants = [{ ...lease.tenants[0]!, id: firm.db_id, payer: true }];
  const rent = await billed({ value: 20_000, irrf: true, tenants });
  const taxes = ({ items }: Invoice): number[] =>
    items.flatMap(({ description, value }) => (description.startsWith('IRRF') ? value : []));
  // 10,000 × 27.5 % − 908.73 for each of the two landlords.
  expect(taxes(rent)).toEqual([-1841.27, -1841.27]);
  // The rent is the first item. The tax items keep their old amounts in what is sent, so the
  // server has to calculate them anew from the changed rent.
  const withRent = ({ items }: Invoice, value: number): InvoiceItem[] =>
    items.map((item, i) => (i ? item : { ...item, value }));
  // 8,000 × 27.5 % − 908.73 = 1,291.27 for each landlord. The tenant pays 16,000 less both taxes,
  // 13,417.46.
  const lower = await act(rent, '', { ...rent, items: withRent(rent, 16_000) });
  expect([taxes(lower), lower.original_value]).toEqual([[-1291.27, -1291.27], 13_417.46]);
  // 8,000 − 500 for each: a discount on the rent lowers the tax too.
  const cheaper = fillInvoiceItem({ ...repair, description: 'Desconto', value: -1000, include_in_dimob: true });
  const lowest = await act(lower, '', { ...lower, items: [...lower.items, cheaper] });
  // 7,500 × 27.5 % − 908.73 = 1,153.77. The next line sends the items without the discount, and
  // the tax must rise again to what it was.
  expect(taxes(lowest)).toEqual([-1153.77, -1153.77]);
  expect(taxes(await act(lower, '', { ...lowest, items: lower.items }))).toEqual([-1291.27, -1291.27]);
  // A tax that a user has typed in is an agreed amount. The rent of 15,000 would give 1,153.77 for
  // each, but the 1,000 must stay.
  const byHand = lower.items.map((item) => (item.value === -1291.27 ? { ...item, value: -1000 } : item));
  const agreed = await act(lower, '', { ...lower, items: withRent({ ...lower, items: byHand }, 15_000) });
  expect(taxes(agreed)).toEqual([-1000, -1000]);
  const [someone] = contactRecords(server.services).all(database, { type: 'person' });
  const person = { db_id: String(someone!.db_id) } as Invoice['contact'];
  // A person as payer withholds nothing. Even the amounts that were entered by hand have to go
  // then.
  expect(taxes(await act(agreed, '', { ...agreed, contact: person }))).toEqual([]);
  leaseRecords(server.services).update(database, lease.db_id, { tenants: lease.tenants });
});

it('gives landlords nothing for a first rent that the discount covers, and takes nothing from them', async () => {
  // A day's rent is less than the discount of 100.
  const next_invoice_start_at = lastOfMonth(addMonths(today, -1));
  // The period is a single day, so the rent is at most 1,000 / 28, about 36. The discount is cut
  // to that amount. Nothing is left to pay, and the invoice is paid from the start, without a
  // payment.
  const first = await billed({ items: [discount], next_invoice_start_at, next_invoice_end_at: next_invoice_start_at });
  expect(first).toMatchObject({ status: 'paid', discount: first.original_value, payments: [] });
  expect([first.original_value < 100, fees(first), totals(first)]).toEqual([true, [0, 0], [0, 0]]);
  // The entries may exist, but they must cancel each other out. Otherwise the landlords would owe
  // the part of the discount that exceeds the rent.
  expect(sumMoney(entriesOfInvoice(server.services, database, first.invoice_id!).map(({ value }) => value))).toBe(0);
});

it.each([
  // Each gets 500 − 550, and pays a fee of 50. The discount of 100 costs each another 50, and lowers the fee by 5.
  ['higher than the rent', -1100, [-50, -50, -50, -50], [-100, -45, -100, -45]],
  ['almost as high as the rent', -950, [25, -50, 25, -50], [-25, -45, -25, -45]],
])('charges landlords the discount for paying in time if their costs are %s', async (_, value, open, inTime) => {
  const behavior = 'credit_tenant_and_charge_landlord';
  const improvement = fillLeaseItem({ description: 'Benfeitoria', value, behavior });
  // The deposit of 500 doesn't reach the landlords. It keeps the invoice above zero although their
  // costs exceed the rent: 1,000 + 500 − 1,100 = 400, less the discount of 100 if paid in time.
  // Without it, there would be nothing for the tenant to pay.
  const rent = await billed({ items: [discount, improvement, fillLeaseItem({ description: 'Caução', value: 500 })] });
  const values = (): number[] =>
    entriesOfInvoice(server.services, database, rent.invoice_id!).map((entry) => entry.value);
  // The values are rent and fee for the first landlord, then for the second. With costs of 950,
  // each has 500 − 475 = 25 and a fee of 50. Paying in time turns this into 25 − 50 = −25 and 45.
  expect(values()).toEqual(open);
  expect((await act(rent, '/pay-off', { paid_at: today })).total_value).toBe(1400 + value);
  expect(values()).toEqual(inTime);
  await act(rent, '/reverse');
  // Reversing the payment must take back both effects of the discount, its cost and the lower fee.
  expect(values()).toEqual(open);
});

describe('rent that goes back at the end of a lease', () => {
  const month = firstOfMonth(addMonths(today, -1));
  // The last day of the month is also its number of days. A rent of 100 a day lets the tests count
  // in days, whatever month it is.
  const length = Number(lastOfMonth(month).slice(8));

  // Marks the invoices of earlier tests as deleted. The settlement looks at the rents of the
  // lease, and others for the same month would be returned as well.
  beforeEach(() => {
    const invoices = invoiceRecords(server.services);
    for (const { db_id } of invoices.all(database, { lease: lease.db_id }))
      invoices.update(database, db_id, { status: 'deleted' });
  });
  // Later payouts would deduct the returned rent.
  afterAll(() => {
    for (const { db_id, invoice_id } of landlordEntries(server.services).all(database, { type: 'expense' }))
      if (invoice_id) removeLandlordEntry(server.services, database, db_id);
  });

  /** The only invoice of the lease: a month for 100.00 a day. */
  async function billedMonth(changes: Partial<StoredLease> = {}): Promise<Invoice> {
    const rent = await billed({ value: 100 * length, ...changes });
    // The rent was issued without moving the lease on, so this says that the month is billed. Only
    // then does leaving before its end mean that rent goes back.
    leaseRecords(server.services).update(database, lease.db_id, { next_invoice_start_at: firstOfMonth(today) });
    return act(rent, '/pay-off', { paid_at: today });
  }

  // Does what ending a lease would do, but calls the settlement directly so that the test can
  // choose the last day. `byDays` counts the used part of the month in days. The lease gets the
  // new items first, because the settlement bills them together with the returned rent.
  function end(last: Day, items: LeaseItem[] = []): void {
    const { services } = server;
    const leaving = leaseRecords(services).update(database, lease.db_id, { status: 'canceled', items })!;
    const call = { database, user: { uid: '' } as UserProfile };
    settleLease(services, call, leaving, { last, byDays: true, charges: true });
  }

  /** The tenant leaves some days before the end of the month. */
  async function leave(days: number, items: LeaseItem[] = []): Promise<Invoice> {
    const { services } = server;
    end(addDays(lastOfMonth(month), -days), items);
    // The settlement returns nothing that is used here, so the newest invoice of the lease is
    // taken. The list is in ascending order, hence the reversal.
    const [invoice] = invoiceRecords(services).all(database, { lease: lease.db_id }).toReversed();
    return (await ana.get<Invoice>(`/invoice/${invoice!.db_id}`)).body;
  }

  // The other tests in the file bill the same lease and expect it to be active.
  afterEach(() => leaseRecords(server.services).update(database, lease.db_id, { status: 'active' }));

  it('returns the fee, too', async () => {
    await billedMonth();
    // Six days are returned, −600, and the painting adds 800, so the tenant pays 200. The painting
    // doesn't reach the landlords. They lose 300 each and get back 30 of the fee.
    const last = await leave(6, [fillLeaseItem({ description: 'Pintura', value: 800 })]);
    // −600 + 10 %, for two landlords
    expect([last.original_value, fees(last), totals(last)]).toEqual([200, [-30, -30], [-270, -270]]);
    await act(last, '/pay-off', { paid_at: today });
    const entries = entriesOfInvoice(server.services, database, last.invoice_id!);
    // Once the invoice is paid, the returned rent and the returned fee are separate, settled
    // entries for each landlord: −300 and 30.
    expect(entries.map(({ value, settled }) => [value, settled])).toEqual([
      [-300, true],
      [30, true],
      [-300, true],
      [30, true],
    ]);
  });

  it('lowers payouts that have not left yet', async () => {
    const { services } = server;
    const onlending = { ...lease.onlending, onlending_type: 'automatic_on_receipt', mode: 'amount_days' } as const;
    const rent = await billedMonth({ onlending: { ...onlending, amount_days: 2 } });
    // Counts the payouts of the rent, not those of the invoice that returns it. The refund is to
    // be taken off while the money is still with the agency, instead of becoming a debt.
    const payouts = (): number =>
      -sumMoney(entriesOfInvoice(services, database, rent.invoice_id!).map((one) => (isPayout(one) ? one.value : 0)));
    // 100 − 10 % a day
    const left = (days: number): number => 90 * days;
    expect(payouts()).toBe(left(length));
    await leave(3);
    expect(payouts()).toBe(left(length - 3));
    // The same after a payment that was entered by mistake.
    await act(rent, '/reverse');
    await act(rent, '/pay-off', { paid_at: today });
    expect(payouts()).toBe(left(length - 3));
    // The lease is settled a second time with an earlier last day. Three of the ten days were
    // returned before, so only seven more may be taken off.
    const more = await leave(10);
    expect(payouts()).toBe(left(length - 10));
    // The first refund still stands.
    await act(more, '/cancel');
    expect(payouts()).toBe(left(length - 3));
    // The cancellation has already given back what the second refund had taken. Deleting the
    // canceled invoice must not give it back again.
    await ana.delete(`/invoice/${more.invoice_id}`);
    expect(payouts()).toBe(left(length - 3));

    // The tenant owes the agency as much as the landlords owe the tenant.
    await leave(3, [
      fillLeaseItem({ description: 'Chaves', value: 180, behavior: 'charge_tenant' }),
      fillLeaseItem({ description: 'Reparo', value: -180, behavior: 'credit_tenant_and_charge_landlord' }),
    ]);
    // The days were returned before and count no more. The two new items cancel each other out for
    // the tenant, but the landlords bear 180, as much as two days at 90. That makes 3 + 2 = 5 days
    // less.
    expect(payouts()).toBe(left(length - 5));
  });

  // Half of 24,000 for each landlord, with a fee of 10 %. A company withholds 12,000 × 27.5 % − 908.73, but nothing from 4,000.
  const [whole, third] = [
    [12_000, 1200, 2391.27],
    [4000, 400, 0],
  ];
  // Each triple is rent, fee and withheld tax of a month for one landlord. Leaving on 10 November
  // uses 10 of 30 days: 8,000 of 24,000, and 4,000 for each. Leaving on 10 September leaves a
  // third of that month and nothing of the two that follow.
  it.each<[last: string, months: Record<number, number[] | undefined>]>([
    ['11-10', { 9: whole, 10: whole, 11: third }],
    ['09-10', { 9: third }],
  ])('is taken off the year in which it was paid, if the tenant left on %s', async (last, months) => {
    // The rents were paid last year, but the lease is settled today. This shows that the refund
    // lowers the year of the payment and doesn't appear as a negative income in the year after.
    const year = Number(today.slice(0, 4)) - 1;
    const firm = contactRecords(server.services).all(database, { type: 'organization' })[0]!;
    const tenants = [{ ...lease.tenants[0]!, id: firm.db_id, payer: true }];
    // Each month is billed for its own period and paid on its 5th, so that the declaration has
    // three separate months to correct.
    for (const month of ['09', '10', '11']) {
      const start = `${year}-${month}-01`;
      const period = { next_invoice_start_at: start, next_invoice_end_at: lastOfMonth(start) };
      const rent = await billed({ value: 24_000, irrf: true, tenants, ...period });
      await act(rent, '/pay-off', { paid_at: addDays(start, 4) });
    }
    leaseRecords(server.services).update(database, lease.db_id, { next_invoice_start_at: `${year}-12-01` });
    end(`${year}-${last}`);
    // The tenants are put back before the declaration is read. It must still show the tax, which
    // depends on who paid then and not on who rents now.
    leaseRecords(server.services).update(database, lease.db_id, { tenants: lease.tenants });

    // Gives one object for each landlord, with the number of the month as key. A month whose rent
    // was returned completely must be missing, not zero.
    const declared = async (one: number): Promise<unknown> => {
      const { incomes } = (await ana.get<Dimob>(`/dimob/${one}`)).body;
      return incomes
        .filter((income) => income.lease.db_id === lease.db_id)
        .map((income) =>
          Object.fromEntries(income.months.map((sum) => [sum.month, [sum.rent, sum.fee, sum.withheld]])),
        );
    };
    expect([await declared(year), await declared(year + 1)]).toEqual([[months, months], []]);
  });
});

it('pays out the amounts that a user has corrected in the landlord accounts', async () => {
  const { services } = server;
  const onlending = { ...lease.onlending, onlending_type: 'automatic_on_receipt', mode: 'amount_days' } as const;
  const open = await billed({ onlending });
  const [fee] = entriesOfInvoice(services, database, open.invoice_id!).filter(
    (one) => one.transaction_type === 'management_fee',
  );
  // The amount is given without a sign, though a fee is booked as a negative entry. Only the first
  // landlord's fee changes.
  changeLandlordEntry(services, database, fee!.db_id, { value: 20 });
  // Editing the invoice and paying it are both occasions to calculate the entries anew. The
  // corrected 20 must survive them and reach the payout.
  const changed = await act(open, '', { ...open, due_date: addDays(today, 4) });
  await act(changed, '/pay-off', { paid_at: today });
  const entries = entriesOfInvoice(services, database, open.invoice_id!);
  const payouts = entries.filter((one) => one.transaction_type === 'onlending').map((one) => one.value);
  // 500 − 20 instead of 500 − 50
  expect(payouts).toEqual([-480, -450]);
});

it.each([
  // Each landlord has a rent of 500 and a fee of 50. The discount of 100 costs each 50, and lowers the fee by 5.
  ['late', 30, [-430, -450]],
  ['in time', 0, [-385, -405]],
])('pays out what is left of corrected amounts if the tenant pays %s', async (_, days, expected) => {
  const { services } = server;
  const onlending = { ...lease.onlending, onlending_type: 'automatic_on_receipt', mode: 'amount_days' } as const;
  const open = await billed({ onlending, items: [discount] });
  const entries = (): StoredLandlordEntry[] => entriesOfInvoice(services, database, open.invoice_id!);
  // The entries start with rent and fee of the first landlord. Corrected to 470 and 40, they leave
  // 430 if the tenant pays late. In time, the discount takes 50 and gives back 5 of the fee, hence
  // 385. The second landlord shows the amounts without corrections.
  const [rent, fee] = entries();
  changeLandlordEntry(services, database, rent!.db_id, { value: 470 });
  changeLandlordEntry(services, database, fee!.db_id, { value: 40 });
  const before = entries().map(({ value }) => value);
  invoiceRecords(services).update(database, Number(open.invoice_id), { due_date: addDays(today, -days) });
  await act(open, '/pay-off', { paid_at: today });
  expect(entries().flatMap((entry) => (isPayout(entry) ? entry.value : []))).toEqual(expected);
  // The payouts and the effect of the discount must go, but the corrections must stay. `before`
  // was therefore read after them, not when the invoice was issued.
  await act(open, '/reverse');
  expect(entries().map(({ value }) => value)).toEqual(before);
});

it('declares the fee that a user has corrected in the landlord account', async () => {
  const feesOf = async (): Promise<number> => {
    const path = `/landlord-income-reports/${today.slice(0, 4)}`;
    const { reports } = (await ana.get<{ reports: LandlordIncomeReport[] }>(path)).body;
    const own = reports.flatMap(({ incomes }) => incomes).filter((income) => income.lease.db_id === lease.db_id);
    return sumMoney(own.map((income) => income.fee));
  };
  // Paid rents from earlier tests are declared for the same lease, so only the difference counts.
  // The fees are 30 for the first landlord and 0 for the second, instead of 50 each. A waived fee
  // of 0 must not be mistaken for one without a correction.
  const before = await feesOf();
  const open = await billed();
  const [corrected, waived] = entriesOfInvoice(server.services, database, open.invoice_id!).filter(isFee);
  changeLandlordEntry(server.services, database, corrected!.db_id, { value: 30 });
  changeLandlordEntry(server.services, database, waived!.db_id, { value: 0 });
  await act(open, '/pay-off', { paid_at: today });
  expect(toCents((await feesOf()) - before)).toBe(30);
});

it('takes a discount from the landlords also if an invoice only charges for the agency', async () => {
  await billed();
  const key = fillInvoiceItem({ description: 'Chaves', value: 300, behavior: 'charge_tenant' });
  // The invoice is entered by hand and has no rent. It is due and paid today, so the discount is
  // earned. The keys are the agency's income, and yet the landlords bear the discount with 50
  // each.
  const asked = { lease: { db_id: lease.db_id }, contact: { db_id: lease.tenants[0]!.id }, due_date: today };
  const { body } = await ana.post<Invoice>('/invoices', { ...asked, items: [key, fillInvoiceItem(discount)] });
  await act(body, '/pay-off', { paid_at: today });
  const entries = entriesOfInvoice(server.services, database, body.invoice_id!).filter((one) => !isFee(one));
  expect(entries.map(({ value }) => value)).toEqual([-50, -50]);
});

it('counts incomes in the year in which the tenant paid', async () => {
  // Taken from yesterday, so that 2 January of this year is never in the future. On 1 January, the
  // test still uses the year that has just ended.
  const year = Number(addDays(today, -1).slice(0, 4));
  // Gives four numbers: rent and fee of the year before, then of this year. Without incomes of the
  // lease, the reduction starts and ends with zeros.
  const earned = async (): Promise<number[]> => {
    const sums = [year - 1, year].map(async (one) => {
      const { reports } = (await ana.get<{ reports: LandlordIncomeReport[] }>(`/landlord-income-reports/${one}`)).body;
      const own = reports.flatMap((report) => report.incomes).filter((income) => income.lease.db_id === lease.db_id);
      return own.map((income) => [income.rent, income.fee]).reduce(([a, b], [c, d]) => [a! + c!, b! + d!], [0, 0]);
    });
    return (await Promise.all(sums)).flat();
  };
  // Returns only what the payment has added, since other tests have paid rents of this lease too.
  // `pay` carries the partial amount or the interest.
  const more = async (day: Day, open: Invoice, pay: object): Promise<number[]> => {
    const before = await earned();
    await act(open, '/pay-off', { paid_at: day, ...pay });
    return (await earned()).map((sum, i) => toCents(sum - before[i]!));
  };
  const open = await billed({ onlending_charge: true });
  // 400 of 1,000 in December, with 4 tenths of the fee of 100; then the rest, with 25 for paying late.
  expect(await more(`${year - 1}-12-30`, open, { value: 400 })).toEqual([400, 40, 0, 0]);
  // The second payment brings the other 600 and 25 for paying late, which go to the landlords
  // because of `onlending_charge`. The fee is the rest of the 100: it isn't taken from the
  // interest.
  expect(await more(`${year}-01-02`, open, { interest_value: 25 })).toEqual([0, 0, 625, 60]);
});

it('tells how much paid rent the DIMOB leaves out, and declares them once their lease is included', async () => {
  // The first number concerns only this lease, the second everything that the declaration leaves
  // out. Only differences of the second can be compared, because other leases may contribute to
  // it.
  const rents = async (): Promise<number[]> => {
    const { incomes, left_out } = (await ana.get<Dimob>(`/dimob/${today.slice(0, 4)}`)).body;
    const own = incomes.filter((income) => income.lease.db_id === lease.db_id);
    return [sumMoney(own.map((income) => income.rent)), left_out];
  };
  const rent = await billed({ include_in_dimob: false });
  const [, before] = await rents();
  await act(rent, '/pay-off', { paid_at: today });
  // The paid rent adds its 1,000 to what is left out, while the lease itself declares nothing.
  expect(await rents()).toEqual([0, toCents(before! + 1000)]);
  expect((await ana.post(`/lease/${lease.db_id}`, { include_in_dimob: true })).status).toBe(200);
  const [declared, left] = await rents();
  // Earlier rents of the lease may appear as well once it is included, so only a minimum is
  // certain. What can be checked exactly is the sum: a rent moves from one number to the other and
  // is neither lost nor counted twice.
  expect(declared).toBeGreaterThanOrEqual(1000);
  expect(toCents(declared! + left!)).toBe(toCents(before! + 1000));
});

it('pays the next rent to new owners, and older invoices to the previous ones', async () => {
  const { services } = server;
  const homes = propertyRecords(services);
  const { owners } = homes.get(database, lease.property_id!)!;
  const account = { id: 'b1', bank_name: 'Banco', agency: '1', account: '2' };
  // The buyer must not be an owner yet. The contact gets exactly one account, so that it is clear
  // which one the lease should use after the sale.
  const [buyer] = contactRecords(services)
    .all(database, { type: 'person' })
    .filter((one) => !owners.some((owner) => owner.id === one.db_id));
  contactRecords(services).update(database, buyer!.db_id, {
    pix: [],
    bank_data: [account as StoredContact['bank_data'][number]],
  });
  const beneficiaries = owners.map(({ id, percentage: percent }) => ({
    id,
    percent,
    bank_account: 'old',
    split_pix: null,
  }));
  // Issued before the sale and paid only after it. The payees have to come from the invoice, not
  // from the lease as it is by then.
  const before = await billed({ beneficiaries });
  const sell = async (to: object[]): Promise<unknown> =>
    (await ana.post(`/property/${lease.property_id}`, { property: { owners: to } })).body;
  // A home that is let can't be left without owners, since nobody would be there to receive the
  // rent.
  expect(await sell([])).toEqual({ message: 'Property is let' });
  await sell([{ id: buyer!.db_id, type: 'person', percentage: 100 }]);
  const { beneficiaries: now } = leaseRecords(services).get(database, lease.db_id)!;
  // The buyer replaces both sellers as beneficiary, with the whole rent and the account `b1`
  // instead of the sellers' `old` one.
  expect(now).toEqual([{ id: buyer!.db_id, percent: 100, bank_account: 'b1', split_pix: null }]);
  const after = await billed({ beneficiaries: now });
  expect(after.onlendings).toMatchObject([{ name: buyer!.name, total: 900 }]);
  const paidTo = async (invoice: Invoice): Promise<number[]> => {
    await act(invoice, '/pay-off', { paid_at: today });
    // The payees are read after the payment, when the server has had its chance to replace them.
    return invoiceRecords(services)
      .get(database, invoice.invoice_id!)!
      .payees.map(({ id }) => id);
  };
  expect([await paidTo(before), await paidTo(after)]).toEqual([owners.map(({ id }) => id), [buyer!.db_id]]);
  // Beneficiaries other than the owners stay.
  leaseRecords(services).update(database, lease.db_id, { beneficiaries });
  // At this moment the buyer owns the home, but the beneficiaries are others. A change of owners
  // replaces only beneficiaries who were owners, so this one must leave them alone.
  await sell(owners.map(({ id, percentage }) => ({ id, percentage, type: 'person' })));
  expect(leaseRecords(services).get(database, lease.db_id)!.beneficiaries).toEqual(beneficiaries);
  // One of the couple gets the whole rent, but not the buyer's.
  leaseRecords(services).update(database, lease.db_id, { beneficiaries: [{ ...beneficiaries[0]!, percent: 100 }] });
  await sell([{ id: buyer!.db_id, type: 'person', percentage: 100 }]);
  expect(leaseRecords(services).get(database, lease.db_id)!.beneficiaries).toEqual(now);
  // Gives the home back to the two owners, on whom the following tests rely.
  await sell(owners.map(({ id, percentage }) => ({ id, percentage, type: 'person' })));
});

describe('after payees or their accounts have changed', () => {
  const key = (pix_key: string): StoredBeneficiary['split_pix'] => ({ pix_key, pix_key_type: 'email' });
  /** Each landlord gets 450 of a rent of 1,000. */
  const payoutsOf = ({ invoice_id }: Invoice): string[] =>
    entriesOfInvoice(server.services, database, invoice_id!)
      .filter(isPayout)
      .map((one) => `${one.contact?.name ?? 'own'} ${one.pix_key} ${-one.value}`)
      .sort();
  let owners: number[];
  // Saves the payees through the API, because the effect on open payouts belongs to saving a
  // lease. Writing to the records directly would skip it.
  const save = async (payees: [id: number, percent: number, pix: string][]): Promise<void> => {
    const beneficiaries = payees.map(([db_id, percent, pix]) => ({ db_id, percent, split_pix: key(pix) }));
    expect((await ana.post(`/lease/${lease.db_id}`, { beneficiaries })).status).toBe(200);
  };
  const issue = (guaranteed: boolean): Promise<Invoice> =>
    billed({
      beneficiaries: owners.map((id) => ({ id, percent: 50, bank_account: null, split_pix: key('old@a.b') })),
      onlending: { ...lease.onlending, onlending_type: 'automatic_on_receipt', mode: 'amount_days', amount_days: 2 },
      guaranteed,
    });
  beforeAll(() => {
    owners = propertyRecords(server.services)
      .get(database, lease.property_id!)!
      .owners.map(({ id }) => id);
  });

  it.each(['issued', 'paid', 'guaranteed', 'sent', 'unlinked'])(
    'pays where the lease says if the rent is %s',
    async (state) => {
      const invoice = await issue(state === 'guaranteed');
      const pay = (): Promise<Invoice> => act(invoice, '/pay-off', { paid_at: today });
      // A guaranteed rent has its payouts already, and an issued one is paid only after the lease
      // has changed. The other states need the payment first.
      if (state !== 'issued' && state !== 'guaranteed') await pay();
      // Only two states have changes. `sent` marks the money as gone, and `unlinked` leaves open
      // whether it has gone. In both cases the payout must keep its old account, as the next save
      // could otherwise redirect money that has already left.
      const changes = { sent: { paid: true, paid_at: today }, unlinked: { unlinked: true } }[state];
      for (const { transaction } of entriesOfInvoice(server.services, database, invoice.invoice_id!).filter(isPayout))
        if (changes) changeTransaction(server.services, database, transaction!, changes);
      await save(owners.map((id) => [id, 50, 'new@a.b']));
      if (state === 'issued') await pay();
      const pix = changes ? 'old@a.b' : 'new@a.b';
      expect(payoutsOf(invoice)).toEqual([`own ${pix} 450`, `own ${pix} 450`]);
    },
  );

  it.each([
    ['pays the new account if other payments explained those lines before', true, ['new@a.b', 'new@a.b']],
    ['leaves it to users if that happens later', false, []],
  ])('after payouts were unlinked from a statement, %s', async (_title, isExplainedBefore, expected) => {
    const { services } = server;
    const invoice = await issue(false);
    await act(invoice, '/pay-off', { paid_at: today });
    const payouts = (): StoredLandlordEntry[] =>
      entriesOfInvoice(services, database, invoice.invoice_id!).filter(isPayout);
    const debit = payouts()[0]!.debit!;
    // Makes each payout due today, links it to a line of the bank statement, and then links the
    // line to nothing. This leaves payouts that looked as if they had been sent.
    const lines = payouts().flatMap(({ db_id, transaction }) => {
      changeLandlordEntry(services, database, db_id, { paid_at: today });
      const key = `payout-${db_id}`;
      const [line] = addLines(services, database, debit, [{ key, day: today, value: -450, description: '' }]);
      return linkLine(services, database, linkLine(services, database, line!, [transaction!]), []);
    });
    // Links each line to another expense of the same amount. The line then proves nothing about
    // the payout, which can't have left with it.
    const explain = (): void => {
      for (const line of lines) {
        const other = { transaction_type: 'expense', value: 450, debit, paid: true } as const;
        linkLine(services, database, line, [bookTransaction(services, database, other).db_id]);
      }
    };
    if (isExplainedBefore) explain();
    await save(owners.map((id) => [id, 50, 'new@a.b']));
    if (!isExplainedBefore) explain();
    // Only payouts that were sent have an `operation_id`. If the lines were explained before the
    // account changed, both payouts go to the new key. If not, they may have gone to the old one,
    // so nothing is sent automatically.
    sendDuePayouts(services, database);
    expect(payouts().flatMap(({ operation_id, pix_key }) => (operation_id ? pix_key : []))).toEqual(expected);
  });

  it("follows accounts that are replaced or edited in a landlord's contact", async () => {
    const [first, second] = owners.map((id) => contactRecords(server.services).get(database, id)!);
    const bank = { ...newBankAccount(), id: 'b1', bank_name: 'Banco', account: '1' };
    contactRecords(server.services).update(database, second!.db_id, { bank_data: [bank] });
    const invoice = await issue(true);
    // From here on the lease points to accounts of the contacts: a key for the first landlord and
    // the bank account `b1` for the second. The payouts of the guaranteed rent are planned already
    // and have to follow.
    await ana.post(`/lease/${lease.db_id}`, {
      beneficiaries: [
        { db_id: first!.db_id, percent: 50, split_pix: key('used@a.b') },
        { db_id: second!.db_id, percent: 50, bank_data: bank },
      ],
      onlending: { ...lease.onlending, onlending_type: 'automatic_with_fixed_day', mode: 'fixed_day' },
    });
    const pix = [{ ...key('new@a.b'), default: true }];
    await ana.post(`/${first!.type}/${first!.db_id}`, { [first!.type]: { pix } });
    // The account keeps its `id` and changes only its number, so the lease still refers to it, and
    // the planned payout must show the new number.
    await ana.post(`/${second!.type}/${second!.db_id}`, { [second!.type]: { bank_data: [{ ...bank, account: '2' }] } });
    const payouts = entriesOfInvoice(server.services, database, invoice.invoice_id!).filter(isPayout);
    expect(payouts.map((one) => one.pix_key || one.payee?.name)).toEqual(['new@a.b', 'Banco  2']);
    // The contact ends up with the new key alone, and the key is marked as used by the lease. The
    // replaced one must not linger.
    expect(contactRecords(server.services).get(database, first!.db_id)!.pix).toEqual([
      { ...key('new@a.b'), default: true, linked_to_lease: true },
    ]);
  });

  it('says that a payee lacks an account, and pays into the first one that the contact gets', async () => {
    const heir = contactRecords(server.services).get(database, lease.tenants[0]!.id)!;
    // Without a key or a bank account, nothing says where the payout should go.
    contactRecords(server.services).update(database, heir.db_id, { pix: [], bank_data: [] });
    await issue(false);
    const invoice = await billed({
      beneficiaries: [{ id: heir.db_id, percent: 100, bank_account: null, split_pix: null }],
      // Sofia may no longer read leases, so the administrator is told.
      created_by: 'sofia-camargo',
      onlending: { ...lease.onlending, onlending_type: 'automatic_with_fixed_day', mode: 'fixed_day' },
    });
    await act(invoice, '/pay-off', { paid_at: today });
    const notices = (await ana.get<NotificationListReply>('/notifications')).body.notifications;
    expect(notices).toContainEqual(expect.objectContaining({ title: 'payout_without_account', action: 'open_lease' }));
    await ana.post(`/${heir.type}/${heir.db_id}`, { [heir.type]: { pix: [{ ...key('heir@a.b'), default: true }] } });
    // The single payee gets the parts of both landlords, which stay two payouts of 450, one for
    // each account. Saving the contact must be enough to complete them, without another change of
    // the lease.
    expect(payoutsOf(invoice)).toEqual([`${heir.name} heir@a.b 450`, `${heir.name} heir@a.b 450`]);
  });

  it('shares planned payouts with an heir, and keeps amounts and days that users have corrected', async () => {
    const invoice = await issue(false);
    await act(invoice, '/pay-off', { paid_at: today });
    const [planned] = entriesOfInvoice(server.services, database, invoice.invoice_id!).filter(isPayout);
    const paid_at = addDays(today, 9);
    // Only the first landlord's payout is corrected, in amount and day. The new shares give that
    // landlord the same 50 % as before, so nothing asks for another amount.
    changeLandlordEntry(server.services, database, planned!.db_id, { value: 400, paid_at });
    const heir = contactRecords(server.services).get(database, lease.tenants[0]!.id)!;
    await save([
      [owners[0]!, 50, 'new@a.b'],
      [owners[1]!, 25, 'new@a.b'],
      [heir.db_id, 25, 'heir@a.b'],
    ]);
    // The second landlord's half is now shared equally with the heir, 25 % each of the whole, so
    // 450 becomes 225 and 225. The corrected 400 must neither return to 450 nor be divided.
    expect(payoutsOf(invoice)).toEqual([`${heir.name} heir@a.b 225`, 'own new@a.b 225', 'own new@a.b 400'].sort());
    const days = entriesOfInvoice(server.services, database, invoice.invoice_id!).filter(isPayout);
    expect(days.find(({ value }) => value === -400)).toMatchObject({ paid_at });
  });

  it.each([
    ['follow the lease', 9, null, 9],
    ['keep a day that a user has chosen', 9, 7, 7],
    ["aren't sent immediately if the new day is over", 1, null, 5],
  ])('after a change of the payout day, planned payouts %s', async (_title, days, chosen, expected) => {
    const onlending = { ...lease.onlending, onlending_type: 'automatic_on_receipt', mode: 'amount_days' } as const;
    const invoice = await billed({ guaranteed: false, onlending: { ...onlending, amount_days: 5 } });
    // The payment was two days ago. With one day instead of five, the payout would have been due
    // yesterday, so it keeps its fifth day and users have time to notice the change.
    const paid_at = addDays(today, -2);
    await act(invoice, '/pay-off', { paid_at });
    const planned = (): StoredLandlordEntry[] =>
      entriesOfInvoice(server.services, database, invoice.invoice_id!).filter(isPayout);
    for (const { db_id } of chosen ? planned() : [])
      changeLandlordEntry(server.services, database, db_id, { paid_at: addDays(paid_at, chosen!) });
    await ana.post(`/lease/${lease.db_id}`, { onlending: { ...onlending, amount_days: days } });
    // Both landlords' payouts must have the same day, so the set has one element.
    expect([...new Set(planned().map((payout) => payout.paid_at))]).toEqual([addDays(paid_at, expected)]);
  });

  it('holds planned payouts while the lease says that users pay by hand', async () => {
    const invoice = await issue(false);
    await act(invoice, '/pay-off', { paid_at: today });
    const { onlending } = leaseRecords(server.services).get(database, lease.db_id)!;
    const become = (onlending_type: string): Promise<unknown> =>
      ana.post(`/lease/${lease.db_id}`, { onlending: { ...onlending, onlending_type } });
    await become('manual');
    // The payouts stay with their amounts but lose their key, so nothing can be sent. Once payouts
    // are automatic again, they get the key that the lease has kept.
    expect(payoutsOf(invoice)).toEqual(['own  450', 'own  450']);
    await become('automatic_on_receipt');
    expect(payoutsOf(invoice)).toEqual(['own old@a.b 450', 'own old@a.b 450']);
  });
});

describe('what can be paid out by hand', () => {
  // Returns what the landlord's page offers for a payout: the whole amount, and the part of each
  // payee under a name or, for the landlord, under the key.
  const shown = async (account: number): Promise<[available: number, payees: Record<string, number>]> => {
    const { body } = await ana.get<LandlordAccount>(`/financial/landlord/account/${account}`);
    const payees = body.payees!.map((payee) => [payee.contact?.name ?? payee.pix_key, payee.value] as const);
    return [body.available!, Object.fromEntries(payees)];
  };
  /** Pays a rent of 1,000 of which each landlord gets 450. Returns the first one's account, which was empty. */
  const received = async (beneficiaries: StoredLease['beneficiaries'], repairs: object[] = []): Promise<number> => {
    const { services } = server;
    const { owners } = propertyRecords(services).get(database, lease.property_id!)!;
    const account = landlordAccountOf(services, database, owners[0]!.id).db_id;
    // Planned entries go first, because they would change the balance later. What is left is then
    // booked away, as a payout if the balance is positive and as an income if it isn't, so that
    // the amounts below start at zero.
    for (const { db_id, transaction } of landlordEntries(services).all(database, { account, settled: false }))
      if (transaction) removeLandlordEntry(services, database, db_id);
    const { balance } = landlordBalance(services, database, account);
    const transaction_type = balance > 0 ? 'onlending' : 'income';
    bookLandlordEntry(services, database, account, { transaction_type, value: balance });
    const invoice = await billed({ beneficiaries });
    const [agency] = financialAccounts(services).all(database, { active: true });
    for (const repair of repairs)
      await ana.post(`/financial/landlord/account/${account}/transactions`, {
        ...{ transaction_type: 'expense', value: 100, description: 'Telhado', paid_at: today },
        ...{ invoice_id: invoice.invoice_id, account_debit: { db_id: String(agency!.db_id), name: '' } },
        ...repair,
      });
    // The repairs are entered before the tenant pays, so nothing may be available yet.
    if (repairs.length) expect((await shown(account))[0]).toBeLessThanOrEqual(0);
    // Payouts are manual here, so the payment leaves the 450 in the account for users to pay out.
    await act(invoice, '/pay-off', { paid_at: today });
    return account;
  };

  it.each([
    ['paid today and linked to the rent', {}, true],
    ['due, but not paid yet', { invoice_id: null }, false],
  ])('leaves out a repair that is %s', async (_, repair, paid) => {
    const account = await received([], [repair]);
    const entry = landlordEntries(server.services).all(database, { account, type: 'expense' }).at(-1)!;
    const booked = transactionRecords(server.services).get(database, entry.transaction!)!;
    expect(booked).toMatchObject({ paid: true, paid_at: today });
    // The repair was booked as paid, since it is dated today. The second case makes it open again.
    // It has to be kept back nevertheless, because it is due: 450 − 100 in both cases.
    if (!paid) changeTransaction(server.services, database, booked.db_id, { paid: false });
    expect((await shown(account))[0]).toBe(350);
  });

  it('leaves out guaranteed rents that are due later, unless they were paid out already', async () => {
    const account = await received([]);
    const onlending = { ...lease.onlending, onlending_type: 'automatic_with_fixed_day' } as const;
    const { invoice_id } = await billed({ guaranteed: true, onlending });
    // The second rent is guaranteed, but its day hasn't come, so the 450 of the first rent are
    // still all that can be paid out.
    expect((await shown(account))[0]).toBe(450);
    const payout = entriesOfInvoice(server.services, database, invoice_id!).find(isPayout)!;
    changeTransaction(server.services, database, payout.transaction!, { paid: true, paid_at: today });
    // The payout for the second rent has now left early and used the money of the first. Leaving
    // out only the rent would count it as 450 available, and the landlord would be paid too much.
    expect((await shown(account))[0]).toBe(0);
  });

  it("names the lease's payees, and what each of them still has to get", async () => {
    const { owners } = propertyRecords(server.services).get(database, lease.property_id!)!;
    const heir = contactRecords(server.services).get(database, lease.tenants[0]!.id)!;
    const payee = (id: number, percent: number, pix_key: string): StoredBeneficiary => ({
      ...{ id, percent, bank_account: null },
      split_pix: { pix_key, pix_key_type: 'email' },
    });
    // The account is the first landlord's, who has half of the rent. The second landlord's 50 %
    // are covered by the other account. This half is shared by the landlord with 30 and the heir
    // with 20, which is 60 % and 40 %: 270 and 180 of 450.
    const payees = [payee(owners[0]!.id, 30, 'own'), payee(owners[1]!.id, 50, 'b'), payee(heir.db_id, 20, 'heir')];
    const account = await received(payees);
    expect(await shown(account)).toEqual([450, { own: 270, [heir.name]: 180 }]);
    const contact = { db_id: String(heir.db_id), type: heir.type, name: heir.name };
    bookLandlordEntry(server.services, database, account, {
      ...{ transaction_type: 'onlending_beneficiary', value: 100, contact },
    });
    // What the heir has received counts only against the heir's part, 180 − 100, and doesn't
    // change the landlord's 270.
    expect(await shown(account)).toEqual([350, { own: 270, [heir.name]: 80 }]);
    // 60 and 40 % of 450 − 50
    bookLandlordEntry(server.services, database, account, { transaction_type: 'expense', value: 50 });
    // The shares are taken from everything that was to be paid out, 400, and only then less what
    // each has got: 240 for the landlord, and 160 − 100 = 60 for the heir.
    expect(await shown(account)).toEqual([300, { own: 240, [heir.name]: 60 }]);
    bookLandlordEntry(server.services, database, account, { transaction_type: 'onlending', value: 240 });
    expect(await shown(account)).toEqual([60, { [heir.name]: 60 }]);
  });

  it("proposes a landlord's usual account if the lease names none", async () => {
    const { owners } = propertyRecords(server.services).get(database, lease.property_id!)!;
    const pix = [{ pix_key: 'usual', pix_key_type: 'email', default: true } as const];
    contactRecords(server.services).update(database, owners[0]!.id, { pix });
    // Without beneficiaries on the lease, the landlord gets everything, into the default key of
    // the contact.
    expect(await shown(await received([]))).toEqual([450, { usual: 450 }]);
  });
});

it('declares a sale for the previous owners, even after the buyer became the owner', async () => {
  const { services } = server;
  // The year of the first installment, which was paid in the last weeks.
  const year = Number(addMonths(today, -1).slice(0, 4));
  const sales = async (): Promise<SaleIncome[]> => (await ana.get<Dimob>(`/dimob/${year}`)).body.sales;
  const [sale] = await sales();
  const { property_id } = contractRecords(services).get(database, sale!.contract.db_id)!;
  const owners = [{ id: sale!.buyer.db_id, type: sale!.buyer.type, percentage: 100 }];
  const { owners: sellers } = propertyRecords(services).get(database, property_id!)!;
  expect((await ana.post(`/property/${property_id}`, { property: { owners } })).status).toBe(200);
  // The home now belongs to the buyer. The sale must be declared exactly as before, so its sellers
  // can't be taken from the present owners.
  expect(await sales()).toContainEqual(sale);
  // The sale's contract, created afterwards, still names the previous owners.
  const { body } = await ana.post<{ code: string }>('/contracts', {
    ...fillContract({
      contract_type: 'sale',
      in_progress: true,
      start_at: today,
      due_day: '10',
      duration: 1,
      monthly_value: 900,
      value: 900,
    }),
    ...{ contacts: [{ db_id: String(sale!.buyer.db_id), payer: true }], property: { db_id: String(property_id) } },
  });
  // Even a contract that is entered after the change of owners has to find out who sold the home,
  // or the buyer would appear on both sides.
  expect(contractRecords(services).byCode(database, body.code)).toMatchObject({ sellers });
});

it('gives an item to a single landlord if the invoice says so', async () => {
  const { owners } = propertyRecords(server.services).get(database, lease.property_id!)!;
  await billed();
  const garage = fillInvoiceItem({
    ...{ description: 'Garagem', value: 400, behavior: 'charge_tenant_and_onlend', charge_management_fee: true },
    landlords: [String(owners[0]!.id)],
  });
  const { id } = lease.tenants[0]!;
  const asked = { lease: { db_id: lease.db_id }, contact: { db_id: id }, due_date: today, items: [garage] };
  // The item names one landlord by key, so the usual halves don't apply, and the fee of 40 is
  // charged to that landlord alone.
  const { body } = await ana.post<Invoice>('/invoices', asked);
  // 400 − 10 %
  expect([fees(body), totals(body)]).toEqual([
    [40, 0],
    [360, 0],
  ]);
});

describe('after a landlord was paid', () => {
  const automatic = { onlending_type: 'automatic_on_receipt', mode: 'amount_days', amount_days: 2 } as const;
  /** The accounts of both landlords, with the given balance and no scheduled payouts. */
  const levelled = (balance: number): number[] =>
    propertyRecords(server.services)
      .get(database, lease.property_id!)!
      .owners.map(({ id }) => {
        const { services } = server;
        const account = landlordAccountOf(services, database, id).db_id;
        for (const { db_id } of payoutsOf(account).filter((one) => !one.settled))
          removeLandlordEntry(services, database, db_id);
        const value = toCents(landlordBalance(services, database, account, addDays(today, 60)).balance - balance);
        const transaction_type = value > 0 ? 'expense' : 'income';
        bookLandlordEntry(services, database, account, { transaction_type, value });
        return account;
      });
  const payoutsOf = (account: number): StoredLandlordEntry[] =>
    landlordEntries(server.services).all(database, { account, type: 'onlending' });
  // Counts planned payouts as well as those already made. A rent that is paid out twice would
  // therefore show up even before the second payout leaves.
  const paidOut = (accounts: number[]): number[] =>
    accounts.map((account) => -sumMoney(payoutsOf(account).map(({ value }) => value)));
  const copyOf = async (invoice: Invoice): Promise<Invoice> =>
    (await ana.post<Invoice>('/invoices', duplicateOf(invoice, addDays(today, 5)))).body;
  const sendPayouts = ({ invoice_id }: Invoice): void => {
    for (const { transaction } of entriesOfInvoice(server.services, database, invoice_id!))
      if (transaction) changeTransaction(server.services, database, transaction, { paid: true, paid_at: today });
  };
  /** Deletes the scheduled payouts, and books others by hand. */
  const payByHand = async ({ invoice_id }: Invoice): Promise<void> => {
    for (const { db_id, account, value, transaction_type } of entriesOfInvoice(server.services, database, invoice_id!))
      if (transaction_type === 'onlending') {
        await ana.delete(`/financial/landlord/account/${account}/transaction/${db_id}`);
        bookLandlordEntry(server.services, database, account, { transaction_type, value, paid_at: today });
      }
  };
  const pay = (invoice: Invoice): Promise<Invoice> => act(invoice, '/pay-off', { paid_at: today });

  // The number is other money in the account. It matters only if the payout was made by hand.
  const cases: [string, boolean, number, (invoice: Invoice) => Promise<unknown>][] = [
    [
      'canceled, then duplicated and edited',
      true,
      5000,
      async (invoice) => {
        sendPayouts(invoice);
        await act(invoice, '/cancel');
        const copy = await copyOf(invoice);
        return act(copy, '', { ...copy, description: 'Aluguel' });
      },
    ],
    [
      'duplicated, then canceled',
      true,
      -300,
      async (invoice) => {
        sendPayouts(invoice);
        const copy = await copyOf(invoice);
        await act(invoice, '/cancel');
        return pay(copy);
      },
    ],
    [
      'edited after its payout was made by hand',
      true,
      0,
      async (invoice) => {
        await payByHand(invoice);
        return act(invoice, '', { ...invoice, due_date: addDays(today, 4) });
      },
    ],
    [
      'reversed and paid again after its payout was made by hand',
      false,
      0,
      async (invoice) => {
        await payByHand(await pay(invoice));
        await act(invoice, '/reverse');
        return pay(invoice);
      },
    ],
    [
      'reversed, canceled and replaced after its payout was made by hand',
      false,
      0,
      async (invoice) => {
        await payByHand(await pay(invoice));
        const copy = await copyOf(invoice);
        await act(invoice, '/reverse');
        await pay(copy);
        return act(invoice, '/cancel');
      },
    ],
  ];
  // In each history the tenant's rent is due to the landlords once, however many invoices stand
  // for it. The sums from before are subtracted, since the accounts keep the payouts of earlier
  // cases.
  it.each(cases)('pays a rent once that is %s', async (_, guaranteed, balance, then) => {
    const accounts = levelled(balance);
    const before = paidOut(accounts);
    await then(await billed({ guaranteed, onlending: { ...lease.onlending, ...automatic } }));
    // 1,000 − 10 %, for two landlords
    expect(paidOut(accounts).map((sum, i) => toCents(sum - before[i]!))).toEqual([450, 450]);
  });

  it('pays no third time if one of two paid copies is canceled and duplicated again', async () => {
    const accounts = levelled(0);
    const before = paidOut(accounts);
    const first = await billed({ guaranteed: true, onlending: { ...lease.onlending, ...automatic } });
    const second = await copyOf(first);
    for (const invoice of [first, second]) sendPayouts(invoice);
    await act(second, '/cancel');
    await copyOf(second);
    // Both invoices were paid out, so 900 are right at first. The copy of the canceled one takes
    // over its payout. A third would make 1,350.
    expect(paidOut(accounts).map((sum, i) => toCents(sum - before[i]!))).toEqual([900, 900]);
  });

  it('deducts a debt once if a guaranteed rent that is due later was planned first', async () => {
    const accounts = levelled(-100);
    const before = paidOut(accounts);
    const next_invoice_due_date = addDays(today, 90);
    const onlending = { ...lease.onlending, ...automatic, onlending_mode: 'debit_balance_discount' } as const;
    await billed({ guaranteed: true, next_invoice_due_date, onlending });
    // This rent is planned second but paid out earlier, in 60 days, while the guaranteed one is
    // due only in 90. The debt was already kept back from the later payout, so this one must leave
    // it alone: 900 − 100 = 800 altogether.
    await pay(await billed({ onlending: { ...onlending, amount_days: 60 } }));
    // Two rents of 450 without the debt of 100
    expect(paidOut(accounts).map((sum, i) => toCents(sum - before[i]!))).toEqual([800, 800]);
  });

  it('lets planned payouts follow linked debits, and keeps older debts back only once', async () => {
    const [account] = levelled(0);
    const debt = { transaction_type: 'expense', value: 30 } as const;
    const { db_id: older } = bookLandlordEntry(server.services, database, account!, debt);
    const path = `/financial/landlord/account/${account}/transaction`;
    const onlending = { ...lease.onlending, ...automatic, onlending_mode: 'debit_balance_discount' } as const;
    const { invoice_id } = await billed({ guaranteed: true, onlending });
    const planned = (): number[] =>
      entriesOfInvoice(server.services, database, invoice_id!).flatMap((one) => (isPayout(one) ? -one.value : []));
    const [agency] = financialAccounts(server.services).all(database, { active: true });
    const account_debit = { db_id: String(agency!.db_id), name: '' };
    const repair = { transaction_type: 'expense', value: 100, paid_at: today, account_debit, invoice_id };
    // The older debt of 30 comes off the first landlord's payout: 450 − 30. The repair of 100 is
    // linked afterwards, and the planned payout follows at once.
    expect(planned()).toEqual([420, 450]);
    await ana.post(`${path}s`, repair);
    expect(planned()).toEqual([320, 450]);
    const { db_id, transaction } = entriesOfInvoice(server.services, database, invoice_id!).at(-1)!;
    const [own, booked] = [`${path}/${db_id}`, `/financial/transaction/${transaction}`];
    // Each step starts from the one before. The amount can be changed in the landlord's account or
    // in the cash book, and both must reach the payout: 420 − 120, then 420 − 130. Unlinking gives
    // the 130 back, and linking again takes them off.
    const steps: [address: string, changes: object, payout: number][] = [
      [own, { value: 120 }, 300],
      [booked, { value: 130 }, 290],
      [own, { invoice_id: null }, 420],
      [own, { invoice_id }, 290],
    ];
    for (const [address, changes, payout] of steps) {
      await ana.post(address, changes);
      expect([changes, planned()]).toEqual([changes, [payout, 450]]);
    }
    // 450 would exceed the 420 that the payout has without the repair, so both ways of changing
    // the amount must refuse it.
    for (const address of [own, booked])
      expect((await ana.post(address, { value: 450 })).body).toEqual({
        message: 'The debit leaves nothing of the planned payout',
      });
    await ana.delete(booked);
    expect(planned()).toEqual([420, 450]);
    // The older debt is already contained in the 420. Linking it must not deduct it again, and
    // unlinking must not give it back.
    for (const link of [invoice_id, null]) {
      await ana.post(`${path}/${older}`, { invoice_id: link });
      expect(planned()).toEqual([420, 450]);
    }
  });

  const refused = 'The payout of this invoice was already made';
  it.each([
    // Each landlord gets 450, and one of them owes a repair of 100.
    ['planned', 450, 0, 350],
    ['planned, and lowered by the repair', 350, 0, 350],
    ['planned, and lowered by half of the repair', 400, 0, 350],
    ['planned, and lowered by another repair of 100', 350, 100, 250],
    ['made', 450, 0, refused],
    ['made, and was lowered by the repair', 350, 0, 350],
    ['made, and was lowered by half of the repair', 400, 0, refused],
  ])('deducts a linked repair once if the payout is %s', async (state, value, other, expected) => {
    const { services } = server;
    const [account] = levelled(0);
    const invoice = await billed({ guaranteed: true, onlending: { ...lease.onlending, ...automatic } });
    const payout = (): StoredLandlordEntry =>
      entriesOfInvoice(services, database, invoice.invoice_id!).find(
        (one) => isPayout(one) && one.account === account,
      )!;
    // In the case with another repair, this debt explains why the payout was lowered to 350. The
    // linked repair then has to come off as well, which leaves 250. Without such a debt, the same
    // 350 are taken as a sign that the user has already deducted the repair.
    if (other) bookLandlordEntry(services, database, account!, { transaction_type: 'expense', value: other });
    changeLandlordEntry(services, database, payout().db_id, { value });
    if (state.startsWith('made')) sendPayouts(invoice);
    const repair = { transaction_type: 'expense', value: 100, paid_at: today, invoice_id: invoice.invoice_id };
    const { body } = await ana.post<{ message?: string }>(
      `/financial/landlord/account/${account}/transactions`,
      repair,
    );
    // If the link is refused, there is a message instead of an amount. A payout that has left
    // can't be lowered, so a repair is accepted only if the payout already lacks its full amount.
    expect(body.message ?? -payout().value).toBe(expected);
    if (state.startsWith('made')) return;
    const { db_id } = entriesOfInvoice(services, database, invoice.invoice_id!).at(-1)!;
    await ana.post(`/financial/landlord/account/${account}/transaction/${db_id}`, { invoice_id: null });
    // Unlinking returns to what the user had entered, not to the calculated 450.
    expect(-payout().value).toBe(value);
  });

  it('restores a payout that was planned anew after a user had taken the linked repair off by hand', async () => {
    const { services } = server;
    const [account] = levelled(0);
    const invoice = await billed({ guaranteed: true, onlending: { ...lease.onlending, ...automatic } });
    const payout = (): StoredLandlordEntry =>
      entriesOfInvoice(services, database, invoice.invoice_id!).find(
        (one) => isPayout(one) && one.account === account,
      )!;
    changeLandlordEntry(services, database, payout().db_id, { value: 350 });
    const repair = { transaction_type: 'expense', value: 100, paid_at: today, invoice_id: invoice.invoice_id };
    await ana.post(`/financial/landlord/account/${account}/transactions`, repair);
    const { db_id } = entriesOfInvoice(services, database, invoice.invoice_id!).at(-1)!;
    const garage = fillInvoiceItem({ description: 'Garagem', value: 400, behavior: 'charge_tenant_and_onlend' });
    await act(invoice, '', { ...invoice, items: [...invoice.items, garage] });
    // The garage adds 200 for each landlord, so the payout is planned anew: 450 + 200 − 100. The
    // user's 350 no longer apply, and unlinking must give back the whole repair, which leads to
    // 650.
    expect(-payout().value).toBe(550);
    await ana.post(`/financial/landlord/account/${account}/transaction/${db_id}`, { invoice_id: null });
    expect(-payout().value).toBe(650);
  });

  it.each([
    ['debit_balance_discount', [350, 350, 350]],
    ['debit_only_related_expense', [450, 350, 450]],
  ] as const)('restores the payout when an older debt is linked and unlinked: %s', async (onlending_mode, expected) => {
    const { services } = server;
    // Landlords still owe the lease something from other cases.
    for (const { db_id } of invoiceRecords(services).all(database, { lease: lease.db_id }))
      invoiceRecords(services).update(database, db_id, { status: 'canceled' });
    const [account] = levelled(0);
    const { db_id } = bookLandlordEntry(services, database, account!, { transaction_type: 'expense', value: 100 });
    const { invoice_id } = await billed({
      guaranteed: true,
      onlending: { ...lease.onlending, ...automatic, onlending_mode },
    });
    const payouts: number[] = [];
    // The first round changes nothing and shows the payout as it was planned. If all debts are
    // kept back, the 100 are deducted with or without the link. If only costs of the lease are,
    // they count just while they are linked.
    for (const link of [null, invoice_id, null]) {
      await ana.post(`/financial/landlord/account/${account}/transaction/${db_id}`, { invoice_id: link });
      const own = entriesOfInvoice(services, database, invoice_id!).find(
        (one) => isPayout(one) && one.account === account,
      );
      payouts.push(-own!.value);
    }
    expect(payouts).toEqual(expected);
  });
});

describe('what users have decided about a payout', () => {
  const automatic = { onlending_type: 'automatic_on_receipt', mode: 'amount_days', amount_days: 2 } as const;
  const issue = (guaranteed: boolean): Promise<Invoice> =>
    billed({ guaranteed, onlending: { ...lease.onlending, ...automatic } });
  const payoutsOf = ({ invoice_id }: Invoice): StoredLandlordEntry[] =>
    entriesOfInvoice(server.services, database, invoice_id!).filter(isPayout);

  it('stays when a guaranteed rent gets another due date, and when the tenant pays', async () => {
    const invoice = await issue(true);
    const [corrected, other] = payoutsOf(invoice);
    changeLandlordEntry(server.services, database, corrected!.db_id, { value: 300 });
    const due_date = addDays(today, 8);
    await act(invoice, '', { ...invoice, due_date });
    await act(invoice, '/pay-off', { paid_at: today });
    // The keys show that the same entries were moved and not replaced by new ones, which would
    // have lost the corrected 300. The day comes from the new due date, though the tenant pays
    // earlier.
    expect(payoutsOf(invoice)).toMatchObject([
      { db_id: corrected!.db_id, value: -300, paid_at: addDays(due_date, 2) },
      { db_id: other!.db_id, value: -450, paid_at: addDays(due_date, 2) },
    ]);
  });

  it.each(['paid in part', 'paid out'])(
    'keeps its day when a tenant gets more time for a rent that is %s',
    async (state) => {
      const invoice = await issue(true);
      const daysOf = (): string[] =>
        entriesOfInvoice(server.services, database, invoice.invoice_id!).map(({ paid_at }) => paid_at);
      // Part of the rent has arrived, or the landlords have their money. Moving the entries along
      // with the due date would change days on which something has already happened.
      if (state === 'paid in part') await act(invoice, '/pay-off', { paid_at: today, value: 400 });
      else
        for (const { transaction } of payoutsOf(invoice))
          changeTransaction(server.services, database, transaction!, { paid: true, paid_at: today });
      const before = daysOf();
      const due_date = addDays(today, 30);
      expect(await act(invoice, '', { ...invoice, due_date })).toMatchObject({ due_date });
      expect(daysOf()).toEqual(before);
    },
  );

  it.each(['canceled first', 'duplicated first'])(
    'deducts a linked debit from the rent that replaces another, %s',
    async (order) => {
      const invoice = await issue(false);
      const account = invoice.onlendings[0]!.landlord_account_id;
      const debit = { transaction_type: 'expense', value: 50, paid_at: today, invoice_id: invoice.invoice_id };
      await ana.post(`/financial/landlord/account/${account}/transactions`, debit);
      const copy = async (): Promise<Invoice> =>
        (await ana.post<Invoice>('/invoices', duplicateOf(invoice, addDays(today, 5)))).body;
      let replacing: Invoice;
      // In the first order, the copy is paid when the debit is already free to move. In the
      // second, its payouts exist before the original is canceled, so they have to be lowered
      // afterwards. Both must end with 450 − 50 for the first landlord.
      if (order === 'canceled first') {
        await act(invoice, '/cancel');
        replacing = await copy();
        await act(replacing, '/pay-off', { paid_at: today });
      } else {
        replacing = await copy();
        await act(replacing, '/pay-off', { paid_at: today });
        await act(invoice, '/cancel');
      }
      expect(payoutsOf(replacing).map(({ value }) => value)).toEqual([-400, -450]);
    },
  );
});

describe('a lease whose home is sold', () => {
  // A function, because `server` doesn't exist yet when the body of `describe` runs.
  const records = (): ReturnType<typeof leaseRecords> => leaseRecords(server.services);
  const payees = (id: number): number[] =>
    records()
      .get(database, id)!
      .beneficiaries.map((payee) => payee.id);
  const save = async (path: string, body = {}): Promise<unknown> => {
    const answer = await ana.post(path, body);
    expect([path, answer.status]).toEqual([path, 200]);
    return answer.body;
  };
  let let_: StoredLease[];
  let seller: number;
  let buyer: { id: number; type: string; percentage: number };
  beforeAll(() => {
    const { services } = server;
    const ownerOf = ({ property_id }: StoredLease): number[] =>
      propertyRecords(services)
        .get(database, property_id!)!
        .owners.map(({ id }) => id);
    const all = records().all(database, { status: 'active', stay: false, invoice_in: { from: '1' } });
    // Takes leases whose only owner is also the only payee, so that a change of payees can come
    // only from the sale. The tests below need two leases of the same seller, one for each.
    const own = all.filter((one) => ownerOf(one).length === 1 && String(ownerOf(one)) === String(payees(one.db_id)));
    seller = ownerOf(own[0]!)[0]!;
    let_ = own.filter((one) => ownerOf(one)[0] === seller);
    const [other] = contactRecords(services)
      .all(database, { type: 'person' })
      .filter(({ db_id }) => db_id !== seller && !let_.some(({ tenants }) => tenants.some(({ id }) => id === db_id)));
    buyer = { id: other!.db_id, type: 'person', percentage: 100 };
  });

  it('pays the buyer after it is reactivated or restored', async () => {
    const { db_id, property_id } = let_[0]!;
    const sell = (id: number): Promise<unknown> =>
      save(`/property/${property_id}`, { property: { owners: [{ ...buyer, id }] } });
    await save(`/lease/${db_id}`, { status: 'ended' });
    await sell(buyer.id);
    // An ended lease keeps its payees when the home is sold. Only when it becomes active again
    // does the present owner take over.
    expect(payees(db_id)).toEqual([seller]);
    await save(`/lease/${db_id}`, { status: 'active' });
    expect(payees(db_id)).toEqual([buyer.id]);
    expect(contactRecords(server.services).get(database, buyer.id)!.tags).toContain('property-owner');
    await sell(seller);
    const [first] = revisionRecords(server.services).all(database, { kind: 'lease', record: String(db_id) }, ['at']);
    await sell(buyer.id);
    // The revision dates from before the last sale. Restoring it brings back old terms, but must
    // not bring back the seller as payee.
    await save(`/revision/lease/${first!.db_id}`);
    expect(payees(db_id)).toEqual([buyer.id]);
  });

  it('pays the seller if an invoice from before the sale is duplicated', async () => {
    const { db_id } = let_[1]!;
    const [known] = invoiceRecords(server.services).all(database, { lease: db_id });
    await save(`/lease/${db_id}`, { owners: [buyer], beneficiaries: [{ db_id: buyer.id, percent: 100 }] });
    // Naming the buyer as owner on the lease itself ends it, and the payees sent along aren't
    // applied, so the seller remains.
    expect([records().get(database, db_id)!.status, payees(db_id)]).toEqual(['ended', [seller]]);
    const original = (await ana.get<Invoice>(`/invoice/${known!.db_id}`)).body;
    const copy = (await save('/invoices', duplicateOf(original, addDays(today, 5)))) as Invoice;
    expect(
      invoiceRecords(server.services)
        .get(database, copy.invoice_id!)!
        .payees.map(({ id }) => id),
    ).toEqual([seller]);
  });
});
