/*
 * Checks through the API and the stored records that the cash book, the landlords' accounts and
 * the leases follow what happens to an invoice: copying, editing, paying, reversing and canceling.
 * The tests share one server, one database and one paid rent, which the setup looks up, and a
 * typical test copies that rent, acts on the copy and then reads the entries that should have
 * followed. Changes to leases, categories and accounts stay in place for the tests below, so their
 * order matters and a test sets the terms it depends on. Some tests call the billing and payout
 * jobs directly with a chosen day instead of waiting for it.
 */
import { addDays, addMonths, type Day, partsOf } from '#core/dates/day';
import { instantOf } from '#core/dates/instant';
import { sumMoney, toCents } from '#core/money/money';
import { pick } from '#core/utils/pick';
import type { FinancialCategory, FinancialCategoryList } from '#financial/financial-category';
import type { LandlordAccount } from '#financial/landlords/landlord-account';
import { duplicateOf, fillInvoiceItem, type Invoice, type InvoiceItem } from '#invoices/invoice';
import { lastOverdueDate } from '#invoices/invoice-amounts';
import type { InvoiceList } from '#invoices/invoice.service';
import type { OnlendingMode } from '#leases/lease-enums';
import { fillLeaseItem, type LeaseItem } from '#leases/lease-item';
import { AGENCY_ZONE, agencyDay } from '#local/settings/agency-day';
import { agencyParameters } from '#local/settings/parameters';
import { financialAccounts } from '#local/financial/account-records';
import { addLines } from '#local/financial/conciliation/statement-records';
import { linkLine } from '#local/financial/conciliation/statement-links';
import { financial } from '#local/financial/financial';
import { changeTransaction, transactionsOfInvoice } from '#local/financial/cash-book';
import { sendDuePayouts } from '#local/financial/landlords/due-payouts';
import { entriesOfInvoice } from '#local/financial/landlords/landlord-book';
import { landlordEntries, type StoredLandlordEntry } from '#local/financial/landlords/landlord-records';
import { writeDueInvoices } from '#local/leases/billing/invoice-writing';
import { nextInvoiceOf } from '#local/leases/billing/next-invoice';
import { transactionRecords } from '#local/financial/transaction-records';
import { leaseRecords } from '#local/leases/lease-records';
import { writesInvoices } from '#local/leases/lease-hooks';
import { invoiceRecords } from './invoice-records.ts';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';

const database = 'serra-azul';
const today = agencyDay();
let server: TestServer;
let ana: TestClient;
let rent: Invoice;

const list = async (query: string): Promise<InvoiceList> => (await ana.get<InvoiceList>(`/invoices?${query}`)).body;
/**
 * The copy is due in five days, so it starts out open while the rent itself is already paid. The
 * response's status isn't checked here, so a refused copy shows up as a failure further on in the
 * test.
 */
const copyOfRent = async (): Promise<Invoice> =>
  (await ana.post<Invoice>('/invoices', duplicateOf(rent, addDays(today, 5)))).body;
/**
 * An empty action posts to the invoice itself, which saves an edit; the others, such as '/cancel',
 * are appended to the same address. Of the invoice, nothing but its id is used, so a partial
 * object is enough.
 */
const act = async ({ invoice_id }: Invoice, action: string, body = {}): Promise<Invoice> =>
  (await ana.post<Invoice>(`/invoice/${invoice_id}${action}`, body)).body;
/**
 * A function rather than a constant, because the rent is unknown until the setup has run.
 */
const account = (): string => `/financial/landlord/account/${rent.onlendings[0]!.landlord_account_id}`;

beforeAll(async () => {
  server = await startTestServer();
  ana = server.as('ana');
  // The tests need a rent that has a lease, a payment and a landlord's share, and they read all
  // three from this one.
  rent = (await list('search_text=Caio+Ferreira+Aluguel&status=paid')).invoices[0]!;
});
afterAll(() => server.close());

it('charges the fee on a copied rent, and on a changed one', async () => {
  const copy = await copyOfRent();
  expect(copy.onlendings).toEqual(rent.onlendings);
  // Halving the first item alone must halve the fee. With a fee of 200, for example, the edited
  // copy has to show 100.
  const items = copy.items.map((item, i) => (i ? item : { ...item, value: item.value / 2 }));
  expect((await act(copy, '', { ...copy, items })).onlendings[0]!.fee).toBe(rent.onlendings[0]!.fee / 2);
});

it("lets users edit the description of an invoice's payment in the cash book, but not its amount", async () => {
  const address = `/financial/transaction/${rent.payments[0]!.transaction_id}`;
  // Each change is sent on its own, so that one refused field can't hide another that is wrongly
  // accepted.
  for (const change of [{ value: 1 }, { paid: false }, { paid_at: '2020-01-01' }])
    expect((await ana.post(address, change)).status).toBe(400);
  expect((await ana.delete(address)).status).toBe(400);
  // The amount is sent along unchanged here and the request still succeeds: what is refused is a
  // different amount, not the presence of the field.
  expect((await ana.post(address, { description: 'Aluguel do Caio', value: rent.payments[0]!.value })).status).toBe(
    200,
  );
});

it('moves open and future invoices to the new name of their category', async () => {
  const lines = async (): Promise<FinancialCategory[]> =>
    (await ana.get<FinancialCategoryList>('/financial/categories')).body.revenue['Locação']!;
  const rents = (await lines()).find(({ subcategory }) => subcategory === 'Aluguel recebido')!;
  // The copy is made before the renaming, so it has stored the old name and shows whether existing
  // invoices are updated.
  const open = await copyOfRent();
  // An expense category with the same names isn't renamed.
  await ana.post('/financial/categories', { ...rents, category_type: 'expense' });
  await ana.post(`/financial/category/${rents.db_id}`, { ...rents, subcategory: 'Aluguéis' });
  expect(invoiceRecords(server.services).get(database, open.invoice_id!)).toMatchObject({ subcategory: 'Aluguéis' });
  // The agency's parameters refer to categories by name too. The receipt of rents has to follow
  // the new name, while the category for payouts keeps its own.
  const { rental } = agencyParameters(server.services, database);
  expect(rental!.categories).toMatchObject({
    rent_receipt: { name: 'Locação', subcategory: 'Aluguéis' },
    rent_onlending: { subcategory: 'Repasse ao proprietário' },
  });
  // Puts the old name back, since the following tests use the same database.
  await ana.post(`/financial/category/${rents.db_id}`, rents);
});

it('keeps a debit that is linked to an invoice when that is changed or canceled, and deducts it from the payout', async () => {
  const leases = leaseRecords(server.services);
  const { onlending } = leases.get(database, rent.lease!.db_id)!;
  // With payouts made automatically on receipt, paying the invoice is enough to create the
  // landlord's payout, due two days later.
  leases.update(database, rent.lease!.db_id, {
    onlending: { ...onlending, onlending_type: 'automatic_on_receipt', amount_days: 2 },
  });
  // A day in the past, so that the last check can tell the debit's own date from the day of the
  // payment.
  const day = addDays(today, -3);
  const debitOf = async ({ invoice_id }: Invoice): Promise<number> => {
    await ana.post(`${account()}/transactions`, {
      transaction_type: 'expense',
      value: 70.07,
      paid_at: day,
      invoice_id,
    });
    // The debit was posted a moment ago, so it is taken from the end of the invoice's entries.
    return entriesOfInvoice(server.services, database, invoice_id!).at(-1)!.db_id;
  };
  // Another open copy would take over the debit.
  const copies = invoiceRecords(server.services).all(database, { copy_of: Number(rent.invoice_id) });
  // Sets the status in the records directly instead of canceling through the API, as these copies
  // just have to be out of the way.
  for (const { db_id } of copies) invoiceRecords(server.services).update(database, db_id, { status: 'canceled' });
  const canceled = await copyOfRent();
  const debit = await debitOf(canceled);
  // Saving an edit may rebuild what belongs to the invoice, but this debit was entered by a user
  // and must survive it unsettled.
  await act(canceled, '', { ...canceled, description: 'Outra' });
  expect(landlordEntries(server.services).get(database, debit)).toMatchObject({ settled: false });
  // Canceling lets go of the debit instead of deleting it: the entry becomes settled and loses its
  // link to the invoice.
  await act(canceled, '/cancel');
  expect(landlordEntries(server.services).get(database, debit)).toMatchObject({ settled: true, invoice_id: null });

  // What is in the landlord's balance but not available yet. The test compares differences of this
  // amount, so entries from elsewhere in the account don't matter.
  const scheduled = async (): Promise<number> => {
    const { balance, available } = (await ana.get<LandlordAccount>(account())).body;
    return toCents(balance - available!);
  };
  // This copy replaces the canceled one, so it deducts both debits.
  const [paid, before] = [await copyOfRent(), await scheduled()];
  const kept = await debitOf(paid);
  // The payment schedules the landlord's share less the two debits of 70.07. A share of 1000, for
  // example, raises the scheduled amount by 859.86.
  await act(paid, '/pay-off', { paid_at: today });
  expect(await scheduled()).toBe(toCents(before + paid.onlendings[0]!.total - 2 * 70.07));
  // Reversing the payment makes the debit unsettled again, with the date it was entered with and
  // not the day of the payment.
  await act(paid, '/reverse');
  expect(landlordEntries(server.services).get(database, kept)).toMatchObject({ settled: false, paid_at: day });
});

it('sends payouts by bank on their day, and leaves others for users to pay', async () => {
  const { services } = server;
  // Sets how the lease pays its landlords, then pays a copy of the rent and returns the payout
  // that results. The bank account is cleared in both cases, so the Pix key alone decides whether
  // the payout can go by bank.
  const payoutOf = async (bank: boolean, amount_days: number): Promise<StoredLandlordEntry> => {
    const { onlending, beneficiaries } = leaseRecords(services).get(database, rent.lease!.db_id)!;
    leaseRecords(services).update(database, rent.lease!.db_id, {
      onlending: { ...onlending, onlending_type: 'automatic_on_receipt', amount_days },
      beneficiaries: beneficiaries.map((one) => ({
        ...one,
        bank_account: null,
        split_pix: bank ? { pix_key: 'dona@correio.exemplo', pix_key_type: 'email' } : null,
      })),
    });
    const copy = await copyOfRent();
    await act(copy, '/pay-off', { paid_at: today });
    return entriesOfInvoice(services, database, copy.invoice_id!).find((one) => one.transaction_type === 'onlending')!;
  };
  // Without a Pix key the payout is due today as well, but it stays unsettled and has no bank
  // operation until a user pays it.
  expect(await payoutOf(false, 0)).toMatchObject({ settled: false, operation_id: null });
  // With a key and no days to wait, the payout has its bank operation as soon as the rent is paid.
  expect((await payoutOf(true, 0)).operation_id).toBeTruthy();

  const later = await payoutOf(true, 2);
  expect(later).toMatchObject({ settled: false, operation_id: null });
  const { paid_at } = later;
  // Runs the payout job at a given local time and tells whether the payout has been sent by then.
  // Just the date is faked, so the server's timers keep working. A sent payout stays sent, so
  // calls have to go from the earlier time to the later one.
  const sentAt = (day: Day, time: string): boolean => {
    vi.useFakeTimers({ toFake: ['Date'], now: instantOf(day, time, AGENCY_ZONE) });
    sendDuePayouts(services, database);
    vi.useRealTimers();
    const payout = landlordEntries(services).get(database, later.db_id)!;
    // Sending the payout must not move its date, whatever the clock says.
    expect(payout.paid_at).toBe(paid_at);
    return payout.settled && !!payout.operation_id;
  };
  // 23:30 in Brazil is the next day in UTC.
  expect([sentAt(addDays(paid_at, -1), '23:30'), sentAt(paid_at, '00:30')]).toEqual([false, true]);
});

it('pays out a guaranteed rent once, on its day, whether the tenant pays or not', async () => {
  const { services } = server;
  const lease = leaseRecords(services).get(database, rent.lease!.db_id)!;
  // The next invoice is worked out before the lease becomes guaranteed, so the guarantee has to be
  // taken from the lease when the invoice is written.
  const asked = nextInvoiceOf(services, database, lease)!;
  leaseRecords(services).update(database, lease.db_id, {
    guaranteed: true,
    onlending: { ...lease.onlending, onlending_type: 'automatic_on_receipt', mode: 'amount_days', amount_days: 2 },
  });
  const id = writesInvoices.get(services)!(database, asked, '');
  // Payouts are negative in the landlord's book. The sign is turned here so that they compare
  // directly with the totals on the invoice.
  const payouts = (): unknown[] =>
    entriesOfInvoice(services, database, id)
      .filter((one) => one.transaction_type === 'onlending')
      .map((one) => [one.paid_at, one.settled, -one.value]);
  const { onlendings, due_date, invoice_id } = (await ana.get<Invoice>(`/invoice/${id}`)).body;
  // The payout's day counts from the due date, not from a payment: an invoice due on the 10th is
  // paid out on the 12th, before the tenant has paid anything.
  const expected = [[addDays(due_date, 2), false, onlendings[0]!.total]];
  expect(payouts()).toEqual(expected);
  // Neither the payment nor its reversal may add, move or remove the payout, so the same
  // expectation is used after both.
  await act({ invoice_id } as Invoice, '/pay-off', { paid_at: today });
  expect(payouts()).toEqual(expected);
  const open = await act({ invoice_id } as Invoice, '/reverse');
  expect([open.payments, payouts()]).toEqual([[], expected]);

  // A payout that was sent is neither sent again nor removed.
  const sent = entriesOfInvoice(services, database, id).find((one) => one.transaction_type === 'onlending')!;
  // Marks the payout as paid in the cash book, as a user would who paid it by hand.
  changeTransaction(services, database, sent.transaction!, { paid: true, paid_at: today });
  // Raises the first item by 100, so that the landlord's share grows after the payout has gone
  // out.
  const items = open.items.map((item, i) => (i ? item : { ...item, value: item.value + 100 }));
  const { onlendings: more } = await act(open, '', { ...open, items });
  const paidOut = payouts().map((payout) => (payout as number[])[2]!);
  // The sent payout keeps its old amount, and the difference is booked apart from it. If the share
  // rose from 1800 to 1890, the entries would be 1800 and 90.
  expect([paidOut[0], sumMoney(paidOut)]).toEqual([onlendings[0]!.total, more[0]!.total]);
  // Money that has left can't be taken back by canceling, so the payout stays settled and merely
  // loses its link.
  await act(open, '/cancel');
  expect(landlordEntries(services).get(database, sent.db_id)).toMatchObject({ settled: true, invoice_id: null });
});

it("deducts all debts of a landlord, or only the lease's expenses", async () => {
  const leases = leaseRecords(server.services);
  const lease = { db_id: rent.lease!.db_id, code: rent.lease!.code };
  // Returns how much was deducted from the payout under a mode. The payout's value is negative, so
  // a share of 1000 and a payout of -950 give 50. The guarantee is switched off because the test
  // above left it on, and a guaranteed rent is paid out differently.
  const payoutWith = async (onlending_mode: OnlendingMode): Promise<number> => {
    const { onlending } = leases.get(database, lease.db_id)!;
    const terms = { onlending_type: 'automatic_on_receipt', mode: 'amount_days', amount_days: 2 } as const;
    leases.update(database, lease.db_id, { guaranteed: false, onlending: { ...onlending, ...terms, onlending_mode } });
    const copy = await copyOfRent();
    await act(copy, '/pay-off', { paid_at: today });
    const payout = entriesOfInvoice(server.services, database, copy.invoice_id!).find(
      (one) => one.transaction_type === 'onlending',
    );
    return toCents(copy.onlendings[0]!.total + payout!.value);
  };
  const { available } = (await ana.get<LandlordAccount>(account())).body;
  const debit = { transaction_type: 'expense', paid_at: today, description: 'Conserto' };
  // A debit of 80 more than the landlord has available leaves the account at -80, and the lease's
  // own expense of 50 below brings it to -130.
  await ana.post(`${account()}/transactions`, { ...debit, value: toCents(available! + 80) });
  await ana.post(`${account()}/transactions`, { ...debit, value: 50, lease });
  // The order of these three calls matters. The first one deducts the lease's 50 and leaves a debt
  // of 80, the second deducts nothing, and the last one finds exactly those 80.
  expect(await payoutWith('debit_only_related_expense')).toBe(50);
  expect(await payoutWith('without_debit_balance_discount')).toBe(0);
  expect(await payoutWith('debit_balance_discount')).toBe(80);
});

it('gives fine and interest to the landlords if the lease says so, and reverses them', async () => {
  leaseRecords(server.services).update(database, rent.lease!.db_id, { onlending_charge: true });
  const copy = await copyOfRent();
  // Reads the first of the invoice's entries, which is the credit of the rent; a payout would come
  // after it.
  const credited = (): number => entriesOfInvoice(server.services, database, copy.invoice_id!)[0]!.value;
  const before = credited();
  await act(copy, '/pay-off', { paid_at: today, interest_value: 12.34 });
  // The landlord gets the whole interest on top of the rent, and the reversal has to take back
  // precisely that.
  expect(credited()).toBe(toCents(before + 12.34));
  await act(copy, '/reverse');
  expect(credited()).toBe(before);
});

it('bills the readjusted rent from the first period of a new year, even if billed early', () => {
  const { services } = server;
  const lease = Number(rent.lease!.db_id);
  const renewed = addDays(today, 9);
  // The last readjustment was twelve months before the next period, so that period opens a new
  // year. Its invoice is due to be written today, nine days earlier, when the old year is still
  // running. Other items and readjustments are cleared, so nothing but the yearly one can raise
  // the 1000.
  leaseRecords(services).update(database, lease, {
    value: 1000,
    billing_mode: 'early',
    in_progress: false,
    items: [],
    readjustments: [],
    annual_readjustment: { name: 'IGP-M', db_id: '1' },
    last_annual_readjustment_at: addMonths(renewed, -12),
    due_day: String(partsOf(renewed).day),
    next_invoice_start_at: renewed,
    next_invoice_end_at: addDays(addMonths(renewed, 1), -1),
    next_invoice_due_date: renewed,
    next_invoice_generate_in: today,
  });
  writeDueInvoices(services, database, today);
  // The lease has invoices from earlier tests, so the new one is found by the start of its period.
  const invoice = invoiceRecords(services)
    .all(database, { lease })
    .find((one) => one.start_at === renewed);
  // The index sets the rate, so the test requires an increase but no particular amount.
  expect(invoice!.items[0]!.value).toBeGreaterThan(1000);
});

it('guarantees the rent for the agreed number of months', () => {
  const { services } = server;
  const lease = rent.lease!.db_id;
  const guaranteed = { guaranteed: true, guarantee_amount_months: 2, status: 'active' } as const;
  leaseRecords(services).update(database, lease, guaranteed);
  // Running the job as if it were four months from now writes several months in one go, enough to
  // pass the end of the guarantee.
  writeDueInvoices(services, database, addMonths(today, 4));
  // Leaves out the invoices that the demo data dated before today.
  const later = invoiceRecords(services)
    .all(database, { lease: Number(lease), due: { from: today } })
    .filter((invoice) => invoice.created_at.slice(0, 10) >= today);
  // Invoices from the tests above may come first, so the last four are compared: two months with
  // the guarantee and two after it has run out.
  expect(later.map((invoice) => invoice.guaranteed).slice(-4)).toEqual([true, true, false, false]);
});

it('calculates the totals regardless of the status filter', async () => {
  // Asks for canceled invoices on purpose. The totals must still cover those with other statuses.
  const totals = async (): Promise<unknown> => (await list('search_text=Zeta&status=canceled&with_totals=true')).totals;
  const write = async (value: number, due_date: Day): Promise<Invoice> =>
    (
      await ana.post<Invoice>('/invoices', {
        contact: rent.contact,
        due_date,
        items: [{ description: 'Zeta', value }],
      })
    ).body;
  // One date that is still open and the latest one that already counts as overdue, which tests the
  // boundary between the two.
  const [soon, late] = [addDays(today, 3), lastOverdueDate(today)];
  await act(await write(100, soon), '/pay-off', { paid_at: today, value: 30.1 });
  // This amount may not appear in any total, although the filter asks for canceled invoices.
  await act(await write(500, soon), '/cancel');
  await write(20.2, late);
  await act(await write(80, late), '/pay-off', { paid_at: today, value: 15 });
  // Received is 30.1 + 15. Open is what is left of the 100, 69.9. Overdue is the unpaid 20.2 plus
  // the 65 left of the 80.
  expect(await totals()).toEqual({ received: 45.1, open: 69.9, overdue: 85.2 });
  // An overdue invoice that was paid in part still counts as overdue, next to the unpaid one.
  expect((await list('search_text=Zeta&status=expired')).count).toBe(2);
});

it('books a bill with its own due date, and later ones without the old bar code', () => {
  const { services } = server;
  const leases = leaseRecords(services);
  // Takes a different lease, because the tests above have changed the terms and items of the
  // rent's own.
  const { db_id } = leases
    .all(database, { status: 'active', stay: false })
    .find((one) => one.has_invoice && one.db_id !== rent.lease!.db_id)!;
  const [past, later] = [addDays(today, -1), addDays(today, 3)];
  // The bill repeats twice and pays itself on its due date by its bar code. A bar code belongs to
  // a single bill, so it must not pass to the next month.
  const bill = (description: string, due_date: Day): LeaseItem =>
    fillLeaseItem({
      ...{ description, due_date, value: 50, behavior: 'charge_tenant_and_real_estate_manage' },
      ...{ bar_code: '8'.repeat(48), autopay_on_due_date: true, recurrent: true, repeat_total: 2 },
    });
  const items = [bill('IPTU 1/2', past), bill('Luz', later)];
  leases.update(database, db_id, { items, next_invoice_start_at: today, next_invoice_generate_in: today });
  writeDueInvoices(services, database, today);
  // Runs the job by hand instead of waiting for the minute to pass.
  financial.everyMinute!(services);
  const bills = transactionRecords(services).all(database, {
    type: 'expense',
    due_date: [past, later],
    method: 'Boleto',
  });
  // Other leases may have bills with the same dates, so the list is narrowed to this one.
  const own = bills.filter((one) => one.lease?.db_id === db_id);
  // The bill that was due yesterday is paid today, with a bank operation, and the one due in three
  // days waits.
  expect(own.map((one) => [one.description, one.paid_at, !!one.operation_id])).toEqual([
    ['IPTU 1/2', today, true],
    ['Luz', null, false],
  ]);
  // Each item has moved on by a month from its own due date. Automatic payment is off, as there is
  // no bar code to pay with yet.
  expect(leases.get(database, db_id)!.items).toMatchObject(
    [past, later].map((day) => ({ due_date: addMonths(day, 1), bar_code: '', autopay_on_due_date: false })),
  );
});

it('books each managed bill once, even if the invoice is edited or replaced', async () => {
  const { services } = server;
  const bills = (values: number[]): InvoiceItem[] =>
    values.map((value) =>
      fillInvoiceItem({ description: 'Condomínio', value, behavior: 'charge_tenant_and_real_estate_manage' }),
    );
  // Pairs of amount and payment show both duplicates and a bill that has lost its payment.
  const booked = ({ invoice_id }: Invoice): [number, boolean][] =>
    transactionsOfInvoice(services, database, invoice_id!).map(({ value, paid }) => [value, paid]);
  const asked = { lease: rent.lease, contact: rent.contact, due_date: today, items: bills([100, 50]) };
  const { body: first } = await ana.post<Invoice>('/invoices', asked);
  const [paid] = transactionsOfInvoice(services, database, first.invoice_id!).filter(({ value }) => value === 100);
  // From here on the bill of 100 has been paid, so booking it again would count the same expense
  // twice.
  changeTransaction(services, database, paid!.db_id, { paid: true });
  // The paid bill stays as it is, and the unpaid 50 is replaced with 60 instead of being left
  // beside it.
  const corrected = await act(first, '', { ...first, items: bills([100, 60]) });
  expect(booked(corrected)).toEqual([
    [100, true],
    [60, false],
  ]);
  // The copy takes over the paid bill, whether it is made before or after the original is canceled.
  await act(corrected, '/cancel');
  const second = (await ana.post<Invoice>('/invoices', duplicateOf(corrected))).body;
  // A bill that was taken over may come in another place, so the pairs are sorted. The default
  // sort compares them as text, which puts 100 before 60.
  expect(booked(second).toSorted()).toEqual([
    [100, true],
    [60, false],
  ]);
  // The second invoice is still open and keeps its paid bill, so the third one gets an unpaid 100
  // of its own.
  const third = (await ana.post<Invoice>('/invoices', duplicateOf(second))).body;
  expect(booked(third)).toEqual([
    [100, false],
    [60, false],
  ]);
  // Once the second is canceled, its paid bill replaces the unpaid 100 of the third, and there is
  // still one of each.
  await act(second, '/cancel');
  expect(booked(third).toSorted()).toEqual([
    [100, true],
    [60, false],
  ]);
  // An edit after the takeover must treat the paid bill like one that was booked for this invoice
  // from the start.
  await act(third, '', { ...third, items: bills([100, 70]) });
  expect(booked(third).toSorted()).toEqual([
    [100, true],
    [70, false],
  ]);
});

it.each(['reconciled with', 'moved to'])(
  "keeps a landlord's repair in the account that it was %s, whatever happens to the invoice",
  async (way) => {
    const { services } = server;
    // The repair is planned for the first account, and the test then brings it to the second.
    const [planned, other] = financialAccounts(services).all(database, { active: true });
    const copy = await copyOfRent();
    const sent = { transaction_type: 'expense', value: 81.35, paid_at: today, invoice_id: copy.invoice_id };
    await ana.post(`${account()}/transactions`, {
      ...sent,
      account_debit: { db_id: String(planned!.db_id), name: '' },
    });
    const repair = entriesOfInvoice(services, database, copy.invoice_id!).at(-1)!.transaction!;
    const day = addDays(today, -1);
    // Either a user moves the transaction and gives it another category, or a line of the second
    // account's statement is linked to it. The line is from yesterday, a day before the planned
    // payment.
    if (way === 'moved to') changeTransaction(services, database, repair, { debit: other!.db_id, category: 'Obras' });
    else {
      const line = { key: 'repair', day, value: -81.35, description: 'PIX' };
      linkLine(services, database, addLines(services, database, other!.db_id, [line])[0]!, [repair]);
    }
    // Taken after the move and before the invoice is touched, so it holds what has to stay
    // unchanged.
    const expected = transactionRecords(services).get(database, repair)!;
    expect(expected).toMatchObject({ debit: other!.db_id });
    // The actions build on one another: a payment has to exist before it can be reversed, and the
    // invoice is canceled last.
    for (const [action, body] of [
      ['/pay-off', { paid_at: today }],
      ['/reverse', {}],
      ['/cancel', {}],
    ] as const) {
      const { status } = await ana.post(`/invoice/${copy.invoice_id}${action}`, body);
      const { debit, category, paid, paid_at } = transactionRecords(services).get(database, repair)!;
      // The action and the status are compared too, so that a failure names the step that caused
      // it.
      expect([action, status, { debit, category, paid, paid_at }]).toEqual([
        action,
        200,
        pick(expected, ['debit', 'category', 'paid', 'paid_at']),
      ]);
    }
  },
);

it('creates an invoice with a managed bill for an agency without accounts', async () => {
  const { services } = server;
  const lease = Number(rent.lease!.db_id);
  const bill = fillLeaseItem({ description: 'IPTU', value: 50, behavior: 'charge_tenant_and_real_estate_manage' });
  leaseRecords(services).update(database, lease, { items: [bill], next_invoice_generate_in: today });
  // The accounts aren't restored, so tests that need one have to come before this.
  for (const { db_id } of financialAccounts(services).all(database))
    financialAccounts(services).remove(database, db_id);
  // The test doesn't run the billing job itself. It expects the new invoice first in the list that
  // the API returns.
  const { invoices } = await list(`lease_id=${lease}`);
  expect(invoices[0]!.items.map((item) => item.description)).toContain('IPTU');
});

it("stores an invoice and its lease's next period together, and continues with other leases after an error", () => {
  const { services } = server;
  const records = leaseRecords(services);
  const billed = (lease: number): number => invoiceRecords(services).count(database, { lease });
  const [stuck, free] = records
    .all(database, { status: 'active', stay: false, invoice_in: { from: '1' } })
    .slice(0, 2)
    .map(({ db_id }) => db_id) as [number, number];
  // Earlier tests have billed these leases too, so the counts are compared with those from before
  // the run.
  const before = [billed(stuck), billed(free)] as const;
  // Keeps the expected error out of the test's output.
  const log = vi.spyOn(console, 'error').mockReturnValue();
  // The trigger makes each update of the first lease fail, so its next period can't be stored. An
  // invoice that was written for it must then be undone as well, or the same period would be
  // billed again.
  services.db.exec(`CREATE TRIGGER stuck BEFORE UPDATE ON records_lease WHEN OLD.db_id = ${stuck}
    BEGIN SELECT RAISE(ABORT, 'stuck'); END`);
  writeDueInvoices(services, database, addMonths(today, 6));
  // Removed before the checks, so that a failed expectation can't leave the lease locked.
  services.db.exec('DROP TRIGGER stuck');
  log.mockRestore();
  expect(billed(stuck)).toBe(before[0]);
  // The second lease shows that the error didn't stop the run.
  expect(billed(free)).toBeGreaterThan(before[1]);
});
