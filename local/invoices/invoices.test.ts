/*
 * Tests the life of invoices against a running server with demo data: creating, sending, paying,
 * reversing and canceling them, and what follows for landlords, notas fiscais and yearly reports.
 * Tests act through HTTP as named users, or call the local services directly, and then compare
 * replies with stored records. All of them share one server and its data, so changes by one test
 * are still there for the later ones. Some therefore restore contacts, settings or lease items at
 * their end.
 */
import { addDays, daysBetween } from '#core/dates/day';
import { sumMoney, toCents } from '#core/money/money';
import type { Contract } from '#contracts/contract';
import type { Dimob, LandlordIncomeReport } from '#invoices/federal-income';
import { duplicateOf, fillInvoice, fillInvoiceItem, type Invoice } from '#invoices/invoice';
import { lastOverdueDate, openOn } from '#invoices/invoice-amounts';
import type { InvoiceList } from '#invoices/invoice.service';
import { fillNotaFiscal, netValueOf, type NotaFiscal } from '#invoices/nota-fiscal';
import { contactRecords, type StoredContact } from '#local/contacts/contact-records';
import { nextInvoiceOf } from '#local/contracts/contract-invoices';
import { contractRecords } from '#local/contracts/contract-records';
import { writesContractInvoices } from '#local/contracts/contract-hooks';
import { agencyDay } from '#local/settings/agency-day';
import { leases as storyLeases } from '#local/demo/story';
import { changeTransaction, transactionsOfInvoice } from '#local/financial/cash-book';
import { landlordEntries } from '#local/financial/landlords/landlord-records';
import { type StoredTransaction, transactionRecords } from '#local/financial/transaction-records';
import { integrationOf, saveIntegration } from '#local/integrations/entries';
import type { Lease } from '#leases/lease';
import { leaseRecords, type StoredLease } from '#local/leases/lease-records';
import { emailRecords } from '#local/mail/mail-records';
import { propertyRecords, type StoredProperty } from '#local/properties/property-records';
import { agencyParameters } from '#local/settings/parameters';
import { historyOf } from '#local/timeline/history';
import type { NotificationListReply } from '#notifications/notification';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';
import { clientOf, notaRecords, showNota } from './fiscal/nota-fiscal-records.ts';
import { transfersOf } from './onlending.ts';
import { earnsDiscount, feeOf, incomeOf, invoiceRecords } from './invoice-records.ts';
import { sendAsAgreed } from './invoice-sending.ts';

const database = 'serra-azul';
/**
 * The invoice code asks the same function for the day, so both sides agree on what is overdue.
 */
const today = agencyDay();
let server: TestServer;
let leticia: TestClient;

beforeAll(async () => {
  server = await startTestServer();
  leticia = server.as('leticia');
});
afterAll(() => server.close());

/** A lease of the demo story, by its key. */
function leaseOf(key: string): StoredLease {
  // The story has no ids of stored records, so the lease is found through its tenant. The
  // comparison with `>=` at the end also accepts a rent that is higher than in the story, and
  // skips a cheaper lease of the same tenant.
  const { rent, tenant } = storyLeases.find((lease) => lease.key === key)!;
  // Tenants are keys in the story. A lease of another tenant needs its name here, or the search
  // below gets `undefined`.
  const name = { caio: 'Caio Ferreira', luiza: 'Luiza Sampaio' }[tenant]!;
  const payer = contactRecords(server.services).page(database, { search: name }).rows[0]!;
  return leaseRecords(server.services)
    .all(database, { tenants: { has: String(payer.db_id) } })
    .find((lease) => lease.value >= rent)!;
}
/**
 * `more` is appended to the query, so it has to start with `&`, as in `&status=expired`.
 */
const invoicesOf = async (lease: StoredLease, more = ''): Promise<Invoice[]> =>
  (await leticia.get<InvoiceList>(`/invoices?lease_id=${lease.db_id}${more}`)).body.invoices;
/**
 * Entries can exist before the invoice is paid, but aren't settled then. The filter leaves an
 * empty list until the landlords are credited. Fees are negative, so the sum is what the landlords
 * get.
 */
const entriesOf = (invoice: Invoice): number[] =>
  landlordEntries(server.services)
    .all(database, { invoice: invoice.invoice_id! })
    .filter((entry) => entry.settled)
    .map((entry) => entry.value);
/**
 * Doesn't filter by type, so a refund would show up here too. An expected `[1000]` thus also
 * proves that nothing was paid back.
 */
const income = (invoice: Invoice): number[] =>
  transactionsOfInvoice(server.services, database, invoice.invoice_id!).map((one) => one.value);

// Has to run before the tests below: some of them write amounts straight to the store, after which
// the items of an invoice no longer add up to its value.
it.each(['serra-azul', 'porto-servicos'])('has consistent figures in the demo data of %s', (agency) => {
  const { services } = server;
  const all = invoiceRecords(services).all(agency);
  // With few or no invoices, the rules below would pass without having checked anything.
  expect(all.length).toBeGreaterThan(60);
  const income = new Map<string, number>();
  // Adds up the income of each invoice, since part payments are separate transactions. The keys
  // are strings, while invoices have numeric ids, hence `String(db_id)` below.
  for (const { invoice_id, transaction_type, value } of transactionRecords(services).all(agency, { type: 'income' }))
    if (invoice_id && transaction_type === 'income') income.set(invoice_id, sumMoney([income.get(invoice_id), value]));
  // Entries without an invoice gather under the empty key, which matches no id.
  const entries = Map.groupBy(landlordEntries(services).all(agency), (entry) => entry.invoice_id ?? '');
  const wrong = all.flatMap((invoice) => {
    const {
      db_id,
      payments,
      items,
      original_value,
      discount,
      shares,
      interest_value,
      lease,
      contract,
      payer,
      property_id,
    } = invoice;
    const received = sumMoney(payments.map((payment) => payment.value));
    const own = entries.get(String(db_id)) ?? [];
    // A payout takes money out of the landlord's balance for this invoice. The balance can thus be
    // compared with the shares only while there is no payout.
    const passedOn = own.filter((entry) => entry.transaction_type.startsWith('onlending'));
    const balance = sumMoney(own.map((entry) => entry.value));
    const inTime = earnsDiscount(invoice);
    // A flag is true if its rule is broken, and its key labels the failure. For `sum`, items of
    // 1000 and -50 give 950, which is the original value of 1000 less the discount of 50. For
    // `paid`, a late payer loses the discount: 1122 received with 122 of interest has to match
    // 1000, while a payer in time has to match 950.
    const faults = {
      payer: !contactRecords(services).get(agency, payer ?? 0),
      property: property_id !== null && !propertyRecords(services).get(agency, property_id),
      lease: lease !== null && !leaseRecords(services).get(agency, lease.db_id),
      contract: contract !== null && !contractRecords(services).get(agency, contract.db_id),
      sum: sumMoney(items.map((item) => item.value)) !== toCents(original_value - discount),
      booked: received !== (income.get(String(db_id)) ?? 0),
      paid:
        invoice.status === 'paid' &&
        toCents(received - interest_value) !== toCents(original_value - (interest_value > 0 ? 0 : discount)),
      landlords:
        shares.length > 0 &&
        !passedOn.length &&
        balance !== sumMoney(shares.map((share) => incomeOf(share, inTime) - feeOf(share, inTime))),
      // The payout is lower only if the landlord had debts.
      passedOn: passedOn.length > 0 && balance < 0,
    };
    // Writes the broken rule, the invoice and its shares into one string, so that a failure can be
    // traced without running the test again.
    return Object.entries(faults).flatMap(([fault, is]) =>
      is ? `${fault} ${db_id} ${invoice.description} ${balance} ${JSON.stringify(shares)}` : [],
    );
  });
  // Comparing a list instead of its length makes the failure show the first five faults.
  expect(wrong.slice(0, 5)).toEqual([]);
});

it('lists the invoices of the demo story, only for users who may read them', async () => {
  const ways = async (lease: string): Promise<string[]> => {
    // Pending invoices are left out, because the expected lists describe how the tenants have paid
    // so far.
    const due = (await invoicesOf(leaseOf(lease))).filter((invoice) => invoice.status !== 'pending');
    return due
      .slice(0, 5)
      .map((invoice) => (invoice.status === 'paid' && invoice.interest_value ? 'late' : invoice.status));
  };
  // `late` isn't a status. It marks a paid invoice that had interest, so that late payers can be
  // told from punctual ones.
  expect(await ways('pinheiros')).toEqual(['paid', 'paid', 'late', 'paid', 'paid']);
  expect(await ways('bela-vista')).toEqual(['expired', 'paid', 'paid', 'paid', 'paid']);
  expect((await server.as('bruno').get('/invoices')).status).toBe(403);
});

it('books partial payments, and reverses them all', async () => {
  // Relies on the story, in which this lease has an overdue invoice, as the test above has
  // checked.
  const [invoice] = await invoicesOf(leaseOf('bela-vista'), '&status=expired');
  const id = `/invoice/${invoice!.invoice_id}`;
  // An interest of 0 waives the late charges, so the whole 1000 lowers the amount of the invoice
  // itself.
  const { body: part } = await leticia.post<Invoice>(`${id}/pay-off`, {
    paid_at: today,
    value: 1000,
    interest_value: 0,
  });
  // The cash book has the 1000 at once, but the landlords are credited only after the invoice is
  // fully paid.
  expect([part.status, income(part), entriesOf(part)]).toEqual(['partially_paid', [1000], []]);
  // An overdue invoice with a part payment is still found by the filter `expired`, although its
  // own status is `partially_paid`.
  expect((await invoicesOf(leaseOf('bela-vista'), '&status=expired'))[0]!.invoice_id).toBe(part.invoice_id);
  // A colleague's outdated copy still shows the whole amount as open.
  const late = { paid_at: today, value: invoice!.original_value, open_before: invoice!.original_value };
  // `open_before` is the open amount that the user saw. It is 1000 too high here, so the server
  // refuses the payment instead of booking money that isn't owed.
  expect((await leticia.post(`${id}/pay-off`, late)).body).toEqual({ message: 'invoice_error_changed_meanwhile' });
  // The waived interest isn't charged again.
  const last = { paid_at: today, open_before: toCents(invoice!.original_value - 1000) };
  // Without a `value`, the payment covers all that is open, which is the original value less 1000.
  const { body: paid } = await leticia.post<Invoice>(`${id}/pay-off`, last);
  expect(paid).toMatchObject({
    status: 'paid',
    total_value: invoice!.original_value,
    interest_value: 0,
    bank_slip: { status: 'paid' },
  });
  // The shares were read before any payment. Paying in two parts has to credit the landlords with
  // exactly the same totals.
  expect(sumMoney(entriesOf(paid))).toBe(sumMoney(invoice!.onlendings.map((one) => one.total)));
  // A paid invoice can be neither paid again nor deleted. Its payments have to be reversed first.
  expect((await leticia.post(`${id}/pay-off`, { paid_at: today })).body).toEqual({ message: 'invoice_error_paid' });
  expect((await leticia.delete(id)).body).toEqual({ message: 'invoice_error_paid' });

  // One reversal removes both payments, so the invoice is overdue again rather than partially
  // paid, and the cash book and the landlords' entries are empty.
  const { body: open } = await leticia.post<Invoice>(`${id}/reverse`);
  expect([open.status, income(open), entriesOf(open)]).toEqual(['expired', [], []]);
  // The history lists the newest event first. The payments stay in it after they were reversed.
  const told = historyOf(server.services, database, 'lease', invoice!.lease!.db_id).map(
    (entry) => entry.details['title'],
  );
  expect(told.slice(0, 3)).toEqual(['invoice_event_reversed', 'invoice_event_paid', 'invoice_event_partially_paid']);
});

it.each([
  ['on the due date', 0, 0],
  // The fine of 10 % and 10 days of interest are the agency's, the rest is the tenant's.
  ['late', 10, 1],
])('credits what a tenant pays above the amount due %s to the next invoice', async (_, days, late) => {
  // The lease has to be active, because the credit is passed to its next invoice, which an ended
  // lease might not have.
  const stored = invoiceRecords(server.services)
    .all(database, { status: 'pending', lease: { not: 0 } })
    .find(({ lease }) => leaseRecords(server.services).get(database, lease!.db_id)?.status === 'active')!;
  // Writes the terms straight to the store, so that both cases start from the same round amounts,
  // whatever the demo invoice was worth. The items aren't adjusted, as the payment is checked
  // against `original_value`.
  invoiceRecords(server.services).update(database, stored.db_id, {
    ...{ due_date: addDays(today, -days), original_value: 900, discount: 0, fine_percent: 10, interest_percent: 0.1 },
  });
  // The fine is 10 % of 900, which is 90. Interest is 0.1 % of 900 per day, so 0.90 for each of 10
  // days, which is 9. The late payer owes 999, the punctual one 900.
  const due = 900 + late * (90 + 9);
  const id = `/invoice/${stored.db_id}`;
  // Asks the server each time, because the credit becomes visible as a lower value of the lease's
  // next invoice.
  const next = async (): Promise<number> =>
    (await leticia.get<Lease>(`/lease/${stored.lease!.db_id}`)).body.next_invoice_value!;
  const before = await next();
  const { body: paid } = await leticia.post<Invoice>(`${id}/pay-off`, { paid_at: today, value: due + 100 });
  // The late payer hands over 1099. The invoice counts 999 of it as received and 99 as interest,
  // and keeps the other 100 apart as overpaid.
  expect(paid).toMatchObject({ status: 'paid', total_value: due, interest_value: due - 900, overpaid_value: 100 });
  expect(await next()).toBe(toCents(before - 100));
  const { body: open } = await leticia.post<Invoice>(`${id}/reverse`);
  // While the credit is still unused, the reversal simply removes it, so the next invoice has its
  // former value.
  expect([open.payments, open.overpaid_value, await next()]).toEqual([[], undefined, before]);

  // An invoice has granted the credit before the payment is reversed. The tenant then reads why they owe it.
  await leticia.post<Invoice>(`${id}/pay-off`, { paid_at: today, value: due + 100 });
  // The credit is an item of the lease. Emptying the list has the same effect as an invoice that
  // has used it up.
  leaseRecords(server.services).update(database, stored.lease!.db_id, { items: [] });
  await leticia.post<Invoice>(`${id}/reverse`);
  const { items } = leaseRecords(server.services).get(database, stored.lease!.db_id)!;
  // The credit can no longer be withdrawn, so the lease gets a charge of the same 100. Its
  // description names the invoice, whose code tells the tenant where the charge comes from.
  expect(items).toMatchObject([{ description: `Crédito estornado da fatura ${stored.code}`, value: 100 }]);
  // Removes the charge again, or it would raise the next invoice of this lease in later tests.
  leaseRecords(server.services).update(database, stored.lease!.db_id, { items: [] });
});

it.each([true, false])('pays back once what a customer paid too much, if the refund has left: %s', async (hasLeft) => {
  const { services } = server;
  // The invoice belongs to no lease, so there is no next invoice that could take the credit. The
  // excess has to be paid back.
  const [payer] = contactRecords(services).all(database, { type: 'person' });
  const contact = { db_id: String(payer!.db_id) } as Invoice['contact'];
  const items = [fillInvoiceItem({ description: 'Vistoria', value: 900 })];
  const { body } = await leticia.post<Invoice>('/invoices', fillInvoice({ contact, items, due_date: today }));
  // Pays 1000 for an invoice of 900, so 100 is too much.
  const pay = (): Promise<unknown> =>
    leticia.post(`/invoice/${body.invoice_id}/pay-off`, { paid_at: today, value: 1000 });
  // A refund is an expense of the same invoice, while the payment itself is income.
  const refunds = (): StoredTransaction[] =>
    transactionsOfInvoice(services, database, Number(body.invoice_id)).filter(
      ({ transaction_type }) => transaction_type === 'expense',
    );
  await pay();
  // Marks the refund as paid, which means that the money has left the agency.
  if (hasLeft) changeTransaction(services, database, refunds()[0]!.db_id, { paid: true });
  // The payment was booked on a wrong day.
  await leticia.post(`/invoice/${body.invoice_id}/reverse`);
  // `Number(hasLeft)` is 1 or 0. A refund that has left survives the reversal, while one that is
  // still planned is removed with the payment.
  expect(refunds().length).toBe(Number(hasLeft));
  await pay();
  // There is one refund of 100 in both cases. If the first has left, the second payment must not
  // create another; if it was removed, the second payment has to book it anew.
  expect(refunds().map(({ value }) => value)).toEqual([100]);
});

describe('an invoice of 2000.00 that was paid in part', () => {
  // Starts from the latest due date that counts as overdue today, which depends on the day of the
  // run, and goes back nine more days.
  const due_date = addDays(lastOverdueDate(today), -9);
  // Counted instead of written as a number, since the days between the due date and today vary
  // with the day of the run.
  const paidLate = daysBetween(due_date, today);
  /** 10% fine and 0.1% interest per day. */
  const create = async (paid: number, paid_at = today): Promise<Invoice> => {
    // Borrows a tenant as payer, but names no lease, so the late charges can be tested without a
    // landlord's share.
    const [{ contact }] = (await invoicesOf(leaseOf('pinheiros'))) as [Invoice];
    const items = [fillInvoiceItem({ description: 'Projeto', value: 2000 })];
    const terms = { fine_percent: 10, interest_percent: 0.1 };
    const { body } = await leticia.post<Invoice>('/invoices', fillInvoice({ contact, items, due_date, ...terms }));
    return (await leticia.post<Invoice>(`/invoice/${body.invoice_id}/pay-off`, { paid_at, value: paid })).body;
  };
  // Works out the open amount from the client's copy, with the same function that the server uses.
  const open = (invoice: Invoice, day = today): number => openOn(invoice, day).open;
  const edit = (invoice: Invoice, changes: Partial<Invoice>): ReturnType<typeof leticia.post<Invoice>> =>
    leticia.post<Invoice>(`/invoice/${invoice.invoice_id}`, { ...invoice, ...changes });
  // Adds a negative item to the present ones. The client sends the whole list, so leaving out the
  // old items would remove the charge of 2000.
  const less = (invoice: Invoice, value: number): Partial<Invoice> => ({
    items: [...invoice.items, fillInvoiceItem({ description: 'Desconto', value: -value, behavior: 'credit_tenant' })],
  });

  it('can be paid later, without more late charges until then', async () => {
    // The fine is 10 % of 2000, which is 200, and the interest is 0.1 % of it, which is 2 per day.
    // With 10 days of delay, the charges are 220.
    const charges = 200 + 2 * paidLate;
    const invoice = await create(1000);
    // Until today nothing was paid, so the charges are based on the whole 2000, not on the 1000
    // that remains.
    expect([invoice.status, open(invoice)]).toEqual(['partially_paid', 1000 + charges]);
    const later = addDays(today, 20);
    const { body: postponed } = await edit(invoice, { due_date: later });
    // Postponing keeps the charges so far, but adds none until the new due date: with 10 days of
    // delay, 1220 is open both today and 20 days from now.
    expect([postponed.due_date, open(postponed), open(postponed, later)]).toEqual([
      later,
      ...Array(2).fill(1000 + charges),
    ]);
    expect(postponed.bank_slip).toMatchObject({ status: 'registered' });
    // The line of the new bank slip ends with its amount in cents, so 1220.00 has to appear as
    // 122000. A slip for the original 2000 would fail here.
    expect(postponed.bank_slip!.digitable_line).toMatch(new RegExp(`${(1000 + charges) * 100}$`));
    const { body: paid } = await leticia.post<Invoice>(`/invoice/${invoice.invoice_id}/pay-off`, { paid_at: today });
    // The total counts both payments: the 1000 from before and the rest with its charges.
    expect(paid).toMatchObject({ status: 'paid', total_value: 2000 + charges, interest_value: charges });
  });

  it("is paid once a discount covers the rest, and can't be lower than what was paid", async () => {
    // Paid yesterday, so that the date below shows whether the invoice takes its last payment's
    // day or the day of the edit.
    const invoice = await create(1000, addDays(today, -1));
    const rest = open(invoice);
    // One cent more than the open amount would leave the invoice worth less than the payer has
    // already handed over.
    expect((await edit(invoice, less(invoice, rest + 0.01))).body).toEqual({ message: 'invoice_error_below_paid' });
    const other = (await invoicesOf(leaseOf('bela-vista')))[0]!.contact;
    // The money came from the first payer, so the invoice can't be moved to another contact after
    // a payment.
    expect((await edit(invoice, { contact: other })).body).toEqual({ message: 'invoice_error_paid' });
    // The discount equals the open amount, so no further payment is needed. `settleIfCovered` then
    // settles the invoice with a payment of 0, dated like the last real one.
    const { body: paid } = await edit(invoice, less(invoice, rest));
    expect(paid).toMatchObject({ status: 'paid', total_value: 1000, paid_at: addDays(today, -1), bank_slip: null });
    // Settling adds no income: the cash book still has just the 1000 that was received.
    expect(income(paid)).toEqual([1000]);
  });
});

it('pays the landlords in full if a rent is short by a small difference', async () => {
  const [original] = await invoicesOf(leaseOf('pinheiros'), '&status=paid');
  // The copy is due today, so no late charges blur the small difference that is tested.
  const { body: copy } = await leticia.post<Invoice>('/invoices', duplicateOf(original!, today));
  const pay = async (missing: number): Promise<Invoice> => {
    const value = toCents(copy.original_value - missing);
    const { body } = await leticia.post<Invoice>(`/invoice/${copy.invoice_id}/pay-off`, { paid_at: today, value });
    return body;
  };
  // The limit is 1.00: a payment that is 1.01 short leaves the invoice open, while one that is
  // 1.00 short settles it.
  const part = await pay(1.01);
  expect([part.status, entriesOf(part)]).toEqual(['partially_paid', []]);
  // Reversed so that the same copy can be paid again with the other amount.
  await leticia.post(`/invoice/${copy.invoice_id}/reverse`);
  const paid = await pay(1);
  const [{ value, fee }] = copy.onlendings as [Invoice['onlendings'][number]];
  expect(paid).toMatchObject({ status: 'paid', total_value: copy.original_value - 1, interest_value: 0 });
  // The tenant paid 1.00 less, but the landlord is credited with the full rent and charged the
  // full fee. Later entries may follow, so the first two are compared.
  expect(entriesOf(paid).slice(0, 2)).toEqual([value, -fee]);
});

it("doesn't reverse the payment of a rent that the landlord has received", async () => {
  const paid = (await invoicesOf(leaseOf('pinheiros'), '&status=paid')).at(-2)!;
  // The client gets the reason along with the invoice, before anyone tries the reversal. The
  // request below has to refuse with the same reason.
  expect(paid.reversal_obstacle).toBe('invoice_error_onlent');
  expect((await leticia.post(`/invoice/${paid.invoice_id}/reverse`)).body).toEqual({ message: 'invoice_error_onlent' });
});

it("stores an invoice by a user, and updates its bank slip and the landlords' entries", async () => {
  const lease = leaseOf('pinheiros');
  const contact = { db_id: String(lease.tenants[0]!.id) } as Invoice['contact'];
  // Fills in the fields of an empty item. With this behavior, the tenant's 500 goes on to the
  // landlord without a fee, so the share's total equals the item's value.
  const item = {
    ...fillInvoice().items[0]!,
    description: 'Pintura',
    value: 500,
    behavior: 'charge_tenant_and_onlend' as const,
  };
  const draft = fillInvoice({
    lease: { db_id: lease.db_id, code: lease.code },
    contact,
    items: [item],
    due_date: addDays(today, 5),
  });
  const { body: made } = await leticia.post<Invoice>('/invoices', draft);
  expect(made).toMatchObject({
    status: 'pending',
    original_value: 500,
    bank_slip: { status: 'registered', simulated: true },
    onlendings: [{ total: 500 }],
  });
  const id = `/invoice/${made.invoice_id}`;
  // Changes the amount and moves the due date into the past in one step. The share follows to 620,
  // but no bank slip is registered with a past due date.
  const { body: changed } = await leticia.post<Invoice>(id, {
    ...made,
    items: [{ ...item, value: 620 }],
    due_date: lastOverdueDate(today),
  });
  expect(changed).toMatchObject({
    status: 'expired',
    original_value: 620,
    bank_slip: { status: 'refused' },
    onlendings: [{ total: 620 }],
  });
  // The refusal isn't final: when the overdue invoice is saved again with another description, it
  // gets a registered bank slip.
  const { body: overdue } = await leticia.post<Invoice>(id, { ...changed, description: 'Pintura da sala' });
  expect([overdue.status, overdue.bank_slip?.status]).toEqual(['expired', 'registered']);
  expect((await leticia.post<Invoice>(`${id}/send`, { channel: 'email' })).body.sent_at).toBeTruthy();
  expect((await leticia.post<Invoice>(`${id}/cancel`)).body.status).toBe('canceled');
  // Canceling also removes the landlords' entries, or they would still expect money that nobody
  // owes.
  expect(landlordEntries(server.services).all(database, { invoice: made.invoice_id! })).toEqual([]);
  expect((await leticia.post(`${id}/pay-off`, { paid_at: today })).body).toEqual({ message: 'invoice_error_canceled' });
  expect((await leticia.post('/invoices', { ...draft, items: [] })).body).toEqual({ message: 'invoice_error_items' });
});

it('marks an invoice as paid if a discount covers all of it', async () => {
  const { services } = server;
  const agency = 'porto-servicos';
  // Looks for a contract that is billed by bank slip, so that the missing slip below is due to the
  // amount of zero and not to the payment method.
  const asked = contractRecords(services)
    .all(agency)
    .flatMap((one) => nextInvoiceOf(one) ?? [])
    .find((one) => one.receipt_method === 'bank_slip')!;
  // A credit as high as the invoice brings the sum to zero.
  const bonus = { description: 'Bonificação', value: -asked.value, until_due_date: false };
  const items = [bonus as (typeof asked.items)[number]];
  // Creates the invoice through the hook that contracts use, instead of the HTTP route for users.
  const id = writesContractInvoices.get(services)!(agency, { ...asked, items, send_by_email: true }, '');
  // Nothing is left to pay, so the invoice is paid without a payment and has no bank slip. It
  // isn't sent either, although `send_by_email` is set.
  expect(invoiceRecords(services).get(agency, id)).toMatchObject({
    status: 'paid',
    payments: [],
    interest_value: 0,
    bank_slip: null,
    sent_at: null,
  });

  // The same for an invoice by a user: a new one, an edited one, and a copy. It can still be canceled.
  const payer = { db_id: String(asked.payer) } as Invoice['contact'];
  const charge = fillInvoiceItem({ description: 'Visita técnica', value: 90 });
  // This credit of -90 depends on payment by the due date, yet it makes the invoice free too.
  const gift = fillInvoiceItem({
    description: 'Cortesia',
    value: -90,
    behavior: 'credit_tenant',
    until_due_date: true,
  });
  const ana = server.as('ana', agency);
  const write = async (path: string, invoice: object): Promise<Invoice> =>
    (await ana.post<Invoice>(path, invoice)).body;
  const open = await write('/invoices', { contact: payer, due_date: today, items: [charge] });
  expect(open.status).toBe('pending');
  // The edit turns a pending invoice of 90 into a free one, which has to be settled at once, like
  // one that was free from the start.
  const free = await write(`/invoice/${open.invoice_id}`, { ...open, items: [charge, gift] });
  const copy = await write('/invoices', duplicateOf(free, addDays(today, 3)));
  expect([free, copy]).toMatchObject([
    { status: 'paid', payments: [] },
    { status: 'paid', payments: [] },
  ]);
  // `paid` alone doesn't prevent canceling here: the invoice has no payments that would have to be
  // reversed first.
  expect((await write(`/invoice/${copy.invoice_id}/cancel`, {})).status).toBe('canceled');
});

it('bills the days of a daily contract again on request after their invoice was deleted', async () => {
  const ana = server.as('ana', 'porto-servicos');
  const records = contractRecords(server.services);
  // Takes a contract without invoices, so that the invoice found below can only come from this
  // test.
  const daily = records
    .all('porto-servicos')
    .find((one) => one.contract_type === 'daily_signature' && !one.has_invoice)!;
  const address = `/contract/code/${daily.code}`;
  // Kept to compare the contract with its state before it was billed.
  const before = (await ana.get<Contract>(address)).body;
  const contact = before.contacts[0] as unknown as Invoice['contact'];
  const items = [fillInvoiceItem({ description: 'Material', value: 90 })];
  // An invoice that a user adds to the contract bills material, not days. It still keeps the
  // contract from being deleted.
  const extra = fillInvoice({ contract: { db_id: before.db_id!, code: before.code! }, contact, items });
  const { invoice_id } = (await ana.post<Invoice>('/invoices', extra)).body;
  expect((await ana.delete(`/contract/${before.db_id}`)).body).toEqual({ message: 'Contract has invoice' });
  await ana.delete(`/invoice/${invoice_id}`);
  // Asks for the invoice right away, which bills the days that have gathered so far.
  await ana.post(address, { ...before, next_invoice: 'generate_now' });
  const invoice = invoiceRecords(server.services)
    .all('porto-servicos', { contract: daily.db_id })
    .find((one) => one.status === 'pending');
  await ana.delete(`/invoice/${invoice!.db_id}`);
  const { next_invoice_generate_in: _, ...same } = before;
  // After the deletion, the days have to be open again as before. Just the date of the next
  // automatic invoice is gone, so they are billed again when a user asks for it.
  expect((await ana.get<Contract>(address)).body).toMatchObject({ ...same, next_invoice_generate_in: null });
});

it('updates `has_invoice` of a contract after its last invoice was deleted', async () => {
  const ana = server.as('ana', 'porto-servicos');
  const records = contractRecords(server.services);
  const invoices = invoiceRecords(server.services).all('porto-servicos', { contract: { not: 0 } });
  // Takes the contract with the fewest invoices, which keeps the loop below short.
  const [contract, own] = [...Map.groupBy(invoices, (invoice) => invoice.contract!.db_id)].sort(
    (one, other) => one[1].length - other[1].length,
  )[0]!;
  // Checks the flag before each deletion, so it has to stay true as long as one invoice is left.
  for (const { db_id, payments } of own) {
    expect(records.get('porto-servicos', contract)!.has_invoice).toBe(true);
    // An invoice with payments can't be deleted, so these are reversed first.
    if (payments.length) await ana.post(`/invoice/${db_id}/reverse`);
    expect((await ana.delete(`/invoice/${db_id}`)).status).toBe(200);
  }
  expect(records.get('porto-servicos', contract)!.has_invoice).toBe(false);
});

it('lets users delete a lease and its home after its last invoice was deleted', async () => {
  const homes = propertyRecords(server.services);
  // Copies an available home without its id and code, so that the new record gets its own and the
  // demo home stays untouched.
  const [{ db_id: _, code: __, ...home }] = homes.all(database, { status: 'available' }) as [StoredProperty];
  const { db_id } = homes.insert(database, home);
  const [known] = leaseRecords(server.services).all(database, { status: 'active', stay: false });
  const lease = (await leticia.get<Lease>(`/lease/${known!.db_id}`)).body;
  // Without id and code, the server creates a new lease. `generate_now` makes it write the first
  // invoice at once, which is needed to test the obstacle.
  const { property, insurances: ___, ...terms } = { ...lease, db_id: null, code: null, next_invoice: 'generate_now' };
  const copy = { ...terms, has_invoice: false, start_at: agencyDay(), property: { ...property, db_id: String(db_id) } };
  const made = (await leticia.post<Lease>('/leases', copy)).body;
  const remove = async (): Promise<unknown> => (await leticia.delete(`/lease/${made.db_id}`)).body;
  const { invoices } = (await leticia.get<InvoiceList>(`/invoices?lease_id=${made.db_id}`)).body;
  // A canceled invoice still prevents the deletion of the lease. It has to be deleted as well.
  for (const { invoice_id } of invoices) {
    await leticia.post(`/invoice/${invoice_id}/cancel`);
    expect(await remove()).toEqual({ message: 'lease_delete_error_invoice' });
    await leticia.delete(`/invoice/${invoice_id}`);
  }
  // The count of 1 makes sure that the loop has run. Without an invoice, the refusal inside it
  // wouldn't have been tested.
  expect([invoices.length, await remove()]).toEqual([1, {}]);
  expect((await server.as('ana').delete(`/property/${db_id}`)).body).toEqual({});
});

it('stops sending invoices if a contract is overdue for too long', async () => {
  const { services } = server;
  const [agency, records] = ['porto-servicos', invoiceRecords(services)];
  // Needs a contract that can be billed again and already has an invoice, which then plays the
  // overdue one.
  const contract = contractRecords(services)
    .all(agency)
    .find((one) => nextInvoiceOf(one) && records.count(agency, { contract: one.db_id }))!;
  const [old] = records.all(agency, { contract: contract.db_id });
  const asked = { ...nextInvoiceOf(contract)!, send_by_email: true };
  // Creates a new invoice with each call and tells whether it was sent.
  const isSent = (by = ''): boolean =>
    !!records.get(agency, writesContractInvoices.get(services)!(agency, asked, by))!.sent_at;
  // Moves all older invoices to today, so that none of them is overdue and one alone decides the
  // outcome.
  for (const { db_id } of records.all(agency, { contract: contract.db_id }))
    records.update(agency, db_id, { due_date: today });
  // Keeps the other contract settings, because the whole group is posted.
  const terms = { ...agencyParameters(services, agency).contract, invoice_sending_suspend_days: 30 };
  await server.as('ana', agency).post('/parameters', { contract: terms });
  // `isSuspended` looks for due dates up to 30 days before today. With a limit of 30, a delay of
  // 29 days is still tolerated.
  records.update(agency, old!.db_id, { status: 'pending', due_date: addDays(today, -29) });
  expect(isSent()).toBe(true);
  records.update(agency, old!.db_id, { due_date: addDays(today, -30) });
  // At exactly 30 days, automatic sending stops. The same invoice is sent if a user has asked for
  // it.
  expect([isSent(), isSent('ana-martins')]).toEqual([false, true]);
  // An overdue invoice that was never sent doesn't count, since its payer may not know of it.
  records.update(agency, old!.db_id, { sent_at: null });
  expect(isSent()).toBe(true);
  // Sent and overdue again, but owed by another payer, so the present payer still gets invoices.
  records.update(agency, old!.db_id, { sent_at: today, payer: asked.payer! + 1 });
  expect(isSent()).toBe(true);
});

it('notifies one user once if the e-mail with an automatic invoice comes back', async () => {
  const { services } = server;
  const contract = contractRecords(services)
    .all(database, { status: 'active' })
    .find((one) => nextInvoiceOf(one))!;
  const asked = { ...nextInvoiceOf(contract)!, send_by_email: true };
  const payer = contactRecords(services).get(database, asked.payer!)!;
  const told = async (email: string[], by: string): Promise<string[]> => {
    // Changes the address alone and keeps the contact's other values.
    contactRecords(services).update(database, payer.db_id, { values: { ...payer.values, email } });
    const id = Number(writesContractInvoices.get(services)!(database, asked, by));
    // Sends the invoice a second time, without `onReturn`. The e-mail comes back again, but that
    // must not lead to a second notification.
    sendAsAgreed(services, database, invoiceRecords(services).get(database, id)!);
    // Collects a name for each notification about this invoice. A user who was told twice would be
    // listed twice.
    const lists = ['ana', 'leticia'].map(async (person) => {
      const { notifications } = (await server.as(person).get<NotificationListReply>('/notifications')).body;
      return notifications.flatMap(({ link }) => (link?.type === 'Invoice' && link.db_id === id ? person : []));
    });
    return (await Promise.all(lists)).flat();
  };
  // Nobody generated this invoice by hand, so the user who entered the contract is told. In the
  // next case, it is the user who generated the invoice.
  expect(await told(['inexistente@correio.exemplo'], '')).toEqual(['ana']);
  expect(await told(['inexistente@correio.exemplo'], 'leticia-prado')).toEqual(['leticia']);
  // Without an address, the sending is refused before any e-mail exists. Nothing can come back, so
  // nobody is notified.
  expect(await told([], '')).toEqual([]);
  // Restores the address, as later tests send e-mails to contacts of the same agency.
  contactRecords(services).update(database, payer.db_id, { values: payer.values });
});

it('pays rents to their owners first, then to other beneficiaries', () => {
  const payee = (id: number, percent: number): Parameters<typeof transfersOf>[1][number] => ({
    id,
    percent,
    bank_account: null,
    split_pix: null,
  });
  // Two landlords own 60 % and 40 % of a rent of 1000. `account` tells from whose share the money
  // is taken, `contact` who that landlord is.
  const shares = [
    { account: 1, contact: 11, percentage: 60, total: 600 },
    { account: 2, contact: 12, percentage: 40, total: 400 },
  ];
  const moved = (...payees: ReturnType<typeof payee>[]): [number, number, number][] =>
    transfersOf(shares, payees).map((one) => [one.account, one.payee.id, one.value]);
  // Each payee is a landlord with the same percentage, so both get their own share and nothing
  // crosses over.
  expect(moved(payee(11, 60), payee(12, 40))).toEqual([
    [1, 11, 600],
    [2, 12, 400],
  ]);
  // Payee 11 should get 80 %, but owns 60 %. The 600 of the first account come first, then half of
  // the second account, which is 20 of its 40 %. The other half goes to payee 13.
  expect(moved(payee(11, 80), payee(13, 20))).toEqual([
    [1, 11, 600],
    [2, 11, 200],
    [2, 13, 200],
  ]);
  // A repair or withheld tax of the first landlord doesn't affect the second one.
  shares[0]!.total = 300.01;
  // Percentages refer to the share of each landlord, not to the sum of 700.01. Otherwise the
  // second landlord would pay for the first one's repair.
  expect(moved(payee(11, 60), payee(12, 40))).toEqual([
    [1, 11, 300.01],
    [2, 12, 400],
  ]);
  // None of the payees is a landlord, so the accounts are used up in order. Payee 13 gets 33.33 of
  // the first 60 %, so 300.01 × 33.33 / 60 = 166.66, and payee 14 the remaining 133.35. Payee 14
  // still lacks 6.66 of the 40 % of the second account, which is 66.60, and payee 15 gets the
  // other 333.40. Taking the remainder keeps the cents of each account complete.
  expect(moved(payee(13, 33.33), payee(14, 33.33), payee(15, 33.34)).map(([, , value]) => value)).toEqual([
    166.66, 133.35, 66.6, 333.4,
  ]);
});

it('issues notas fiscais, and allows changing denied ones', async () => {
  // The number is too short for a CPF or CNPJ, so the nota fiscal is denied.
  const cliente = { ...fillNotaFiscal().cliente, nome: 'Helena Prado', cpfCnpj: '123' };
  const { body: denied } = await leticia.post<NotaFiscal>(
    '/notas-fiscais',
    fillNotaFiscal({ cliente, valorTotal: 300, numero: '9' }),
  );
  // The number 9 from the draft is dropped, as a denied nota fiscal has none.
  expect(denied).toMatchObject({
    status: 'Negada',
    numero: '',
    motivoStatus: 'CPF ou CNPJ do tomador inválido',
    simulated: true,
  });
  const path = `/nota-fiscal/${denied.db_key}`;
  const settings = integrationOf(server.services, database, 'eNotas')!;
  // Test and production have separate settings with their own counters. The test has to change the
  // group that is in use.
  const group = settings.producao ? 'configuracoesNFSeProducao' : 'configuracoesNFSeHomologacao';
  const nextNota = (): number => integrationOf(server.services, database, 'eNotas')![group].sequencialNFe;
  // Sets the counter to a known value, so that the issued number can be predicted.
  saveIntegration(server.services, database, 'eNotas', { [group]: { ...settings[group], sequencialNFe: 900 } });
  const { body: issued } = await leticia.post<NotaFiscal>(path, {
    ...denied,
    cliente: { ...cliente, cpfCnpj: '52998224725', email: 'helena@correio.exemplo' },
  });
  // The corrected nota fiscal keeps its key, so it replaces the denied one instead of being added
  // to it.
  expect(issued).toMatchObject({ status: 'Autorizada', db_key: denied.db_key, numero: '900' });
  // The counter moves on by one. If it didn't, the next nota fiscal would get the same number.
  expect(nextNota()).toBe(901);
  const mails = emailRecords(server.services)
    .all(database)
    .filter(({ subject }) => subject === 'Nota fiscal 900');
  expect(mails).toHaveLength(1);
  expect((await leticia.get<NotaFiscal>(path)).body.linkDownloadPDF).toContain('/files/');
  // Once issued, a nota fiscal can't be changed, not even by saving it without changes.
  expect((await leticia.post(path, issued)).body).toEqual({ message: 'nota_fiscal_error_issued' });
});

it.each([
  // [the city hall cancels notas fiscais, the copy is made first]
  [true, false],
  [true, true],
  [false, false],
  [false, true],
])('has one valid nota fiscal for an invoice and its copy (cancelable: %s, copied first: %s)', async (...given) => {
  const { services } = server;
  const [permiteCancelamento, copiedFirst] = given;
  // Sets the capability anew for each case, since the setting outlives the test.
  saveIntegration(services, database, 'eNotas', { permiteCancelamento });
  // An empty `action` posts to the invoice itself, which saves it.
  const act = async ({ invoice_id }: Invoice, action: string, body = {}): Promise<Invoice> =>
    (await leticia.post<Invoice>(`/invoice/${invoice_id}${action && `/${action}`}`, body)).body;
  const write = async (invoice: Invoice): Promise<Invoice> => (await leticia.post<Invoice>('/invoices', invoice)).body;
  // Searches several invoices at once, so that a second valid nota fiscal is noticed no matter
  // which of them it belongs to.
  const valid = (...all: Invoice[]): NotaFiscal[] =>
    notaRecords(services)
      .all(database, { invoice: all.map((one) => one.invoice_id!), status: 'Autorizada' })
      .map(showNota);
  const { lease, contact, onlendings, ...rent } = (await invoicesOf(leaseOf('pinheiros'))).at(-1)!;

  // A single charge is billed at once.
  const items = [fillInvoiceItem({ description: 'Laudo', value: 300 })];
  const single = await write(fillInvoice({ contact, items, nota_fiscal: true }));
  expect(valid(single)).toMatchObject([{ valorTotal: 300 }]);
  await act(single, '', { ...single, items: [{ ...items[0], value: 290 }] });
  // If the city hall allows canceling, the nota fiscal is replaced by one for 290. If not, the one
  // for 300 has to stay, as a second one would bill the customer twice.
  expect(valid(single)).toMatchObject([{ valorTotal: permiteCancelamento ? 290 : 300 }]);
  // Saves the original items again, so both cases continue with 300.
  await act(single, '', single);
  // Depending on the case, the copy is made while the first invoice is still valid or after it was
  // canceled.
  let copy = copiedFirst ? await write(duplicateOf(single)) : single;
  await act(single, 'cancel');
  if (!copiedFirst) copy = await write(duplicateOf(single));
  // The city hall has canceled the first one, or it now belongs to the copy.
  expect(valid(single, copy)).toHaveLength(1);
  await act(copy, 'pay-off', { paid_at: today });
  // Paying the copy issues no second nota fiscal. The valid one states 300 and is linked to the
  // copy, not to the canceled invoice.
  expect(valid(single, copy)).toMatchObject([{ valorTotal: 300, invoice_id: copy.invoice_id }]);

  // The fee on a rent is billed when the tenant has paid.
  const again = await write(duplicateOf({ ...rent, lease, contact, onlendings, nota_fiscal: true }));
  expect(valid(again)).toEqual([]);
  // If a user has billed it before, that counts, also after the invoice was edited.
  const byHand = await write(duplicateOf({ ...rent, lease, contact, onlendings, nota_fiscal: true }));
  // The fee is already entered before the payment. Its id links the nota fiscal that the user
  // writes to what it bills.
  const [fee] = landlordEntries(services).all(database, {
    invoice: byHand.invoice_id!,
    type: ['management_fee', 'first_management_fee'],
  });
  const cliente = clientOf(services, database, Number(contact!.db_id))!;
  const nota = fillNotaFiscal({ cliente, valorTotal: 100, transactions: [String(fee!.db_id)] });
  expect((await leticia.post<NotaFiscal>('/notas-fiscais', nota)).body.status).toBe('Autorizada');
  const [first, ...others] = byHand.items;
  // Raises the rent by 10 after the fee was billed. The link to the fee has to survive this, or
  // the payment would bill it again.
  await act(byHand, '', { ...byHand, items: [{ ...first!, value: first!.value + 10 }, ...others] });
  await act(byHand, 'pay-off', { paid_at: today });
  // The user's nota fiscal isn't stored under this invoice, so an empty list shows that the
  // payment has issued none of its own.
  expect(valid(byHand)).toEqual([]);
  await act(again, 'pay-off', { paid_at: today });
  // The counterpart without a nota fiscal by hand: the payment issues one, for the agency's fee
  // and not for the rent.
  expect(valid(again)).toMatchObject([{ valorTotal: onlendings[0]!.fee, invoice_id: again.invoice_id }]);
});

it('states the price before withheld taxes on the nota fiscal, but after discounts', async () => {
  saveIntegration(server.services, database, 'eNotas', { permiteCancelamento: true, valorIr: 1.5 });
  const [payer] = contactRecords(server.services).all(database, { type: 'organization' });
  const contact = { db_id: String(payer!.db_id) } as Invoice['contact'];
  // The price is 1000 - 100 = 900, and the tax is 1.5 % of it, so 13.50. The word `ir` in the
  // discount's description is an ordinary verb, so it must not be taken for the tax of that name.
  const charges = { Limpeza: 1000, 'Desconto para ir à feira': -100, 'IR (1,5%)': -13.5 };
  const items = Object.entries(charges).map(([description, value]) => fillInvoiceItem({ description, value }));
  const { body } = await leticia.post<Invoice>('/invoices', fillInvoice({ contact, items, nota_fiscal: true }));
  const notas = notaRecords(server.services).all(database, { invoice: body.invoice_id! });
  const values = notas.map(({ nota }) => [nota.valorTotal, netValueOf(nota)]);
  // The invoice asks for 886.50. The nota fiscal states 900 as its price and 886.50 as its net
  // value.
  expect([body.original_value, values]).toEqual([886.5, [[900, 886.5]]]);
  // Turns the withheld tax off, or it would apply to the notas fiscais of later tests.
  saveIntegration(server.services, database, 'eNotas', { valorIr: 0 });
});

it('has one valid nota fiscal for an invoice whose first one was refused', async () => {
  const { services } = server;
  const contacts = contactRecords(services);
  const { db_id: _, ...known } = contacts.all(database, { type: 'person' })[0]!;
  // Has neither a CPF nor an e-mail address, so the first notas fiscais are denied.
  const payer = contacts.insert(database, { ...known, name: 'Sem Documento', values: {} });
  const contact = { db_id: String(payer.db_id) } as Invoice['contact'];
  const items = [fillInvoiceItem({ description: 'Laudo', value: 300 })];
  const draft = fillInvoice({ contact, items, nota_fiscal: true, receipt_method: 'money' });
  const notas = ({ invoice_id }: Invoice): NotaFiscal[] =>
    notaRecords(services).all(database, { invoice: invoice_id! }).map(showNota);
  // Two equal invoices take two ways: the first is just paid after the contact was corrected,
  // while a user corrects the nota fiscal of the second before it is paid.
  const [paid, corrected] = [
    (await leticia.post<Invoice>('/invoices', draft)).body,
    (await leticia.post<Invoice>('/invoices', draft)).body,
  ];
  expect([notas(paid), notas(corrected)]).toMatchObject([[{ status: 'Negada' }], [{ status: 'Negada' }]]);
  // Corrects the contact. The denied notas fiscais still have the old data of the customer.
  contacts.update(database, payer.db_id, { values: { cpf: '52998224725' } });
  const [refused] = notas(corrected);
  const cliente = { ...refused!.cliente, cpfCnpj: '52998224725' };
  await leticia.post(`/nota-fiscal/${refused!.db_key}`, { ...refused, cliente });
  for (const invoice of [paid, corrected]) {
    await leticia.post(`/invoice/${invoice.invoice_id}/pay-off`, { paid_at: today });
    // The list has one entry in both cases: the denied nota fiscal doesn't stay beside a valid
    // one, and the one corrected by hand isn't issued twice.
    expect(notas(invoice)).toMatchObject([{ status: 'Autorizada' }]);
  }
});

it("declares the same rents as the landlords' reports", async () => {
  // In January and February, the previous year is used, as two months of rents might not reach the
  // amount expected below.
  const year = Number(today.slice(0, 4)) - (today.slice(5) < '03-01' ? 1 : 0);
  const { body: dimob } = await leticia.post<Dimob>(`/dimob/${year}/generate`);
  expect(dimob.url).toContain('/files/');
  expect(dimob.rent).toBeGreaterThan(100_000);
  // Sales are declared by paid installments, picked by the day of payment and not by the due date.
  // Invoices that were excluded from the declaration don't count.
  const installments = invoiceRecords(server.services)
    .all(database, { status: 'paid', contract: { not: 0 }, paid: { from: `${year}-01-01`, to: `${year}-12-31` } })
    .filter((invoice) => invoice.include_in_dimob);
  expect(sumMoney(dimob.sales.map((sale) => sale.value))).toBe(
    sumMoney(installments.map((invoice) => invoice.original_value)),
  );
  const { reports } = (await leticia.get<{ reports: LandlordIncomeReport[] }>(`/landlord-income-reports/${year}`)).body;
  // Both reports are built from the same rents, so their sums have to agree to the cent, for the
  // fees as well.
  expect([sumMoney(reports.map((one) => one.rent)), sumMoney(reports.map((one) => one.fee))]).toEqual([
    dimob.rent,
    dimob.fee,
  ]);
  const { landlord } = reports[0]!;
  expect((await leticia.post(`/landlord-income-reports/${year}/send`, { landlords: [landlord.db_id] })).body).toEqual({
    sent: [landlord.db_id],
    failed: [],
  });

  // The landlord's history links to the report, which only users with rights on invoices may see.
  const kind = contactRecords(server.services).get(database, landlord.db_id)!.type;
  const path = `/timeline?parent_type=${kind}&parent_id=${landlord.db_id}`;
  const [told, hidden] = await Promise.all(['leticia', 'bruno'].map((name) => server.as(name).get(path)));
  // Both users may read the history. For the one without rights on invoices, the link is left out
  // instead of refusing the whole list.
  expect([told!.status, hidden!.status]).toEqual([200, 200]);
  expect(JSON.stringify(told!.body)).toContain('/files/income-reports/');
  expect(JSON.stringify(hidden!.body)).not.toContain('/files/income-reports/');
  // The newest entry is the e-mail that was just sent.
  const { details } = historyOf(server.services, database, kind, landlord.db_id)[0]!;
  expect(details['email_body']).toMatch(/href="http:\/\/[^"]+\/files\/income-reports/);
  const email = `/email/${String(details['user_mail_key'])}`;
  expect((await leticia.get(email)).status).toBe(200);
  // The e-mail contains the same link, so it is hidden from this user too. The reply is 404, as if
  // it didn't exist.
  expect((await server.as('bruno').get(email)).status).toBe(404);

  // The landlord opens the e-mail after the agency has corrected the records.
  const [, address = ''] = /href="http:\/\/[^/]+([^"]+)/.exec(String(details['email_body'])) ?? [];
  contactRecords(server.services).update(database, landlord.db_id, { name: 'Outro Nome' });
  // The report shows the new name, so it is written when it is opened and not when it is sent.
  // `inject` gets a path, hence the scheme and host were cut off above.
  expect((await server.app.inject(address)).body).toContain('Outro Nome');
});

it('shows the state of today at an address that a payer has kept', async () => {
  // Due in five days or more, so the invoice is open and has no late charges.
  const sent = invoiceRecords(server.services).all(database, {
    status: 'pending',
    due: { from: addDays(today, 5) },
  })[0]!;
  const { url } = (await leticia.get<{ url: string }>(`/invoice/${sent.db_id}/document`)).body;
  const open = async (): Promise<string> => {
    // An added parameter must not keep the address from working.
    const reply = await server.app.inject(`${url}&v=3`);
    // Without this header, a browser could show the payer a copy from before the cancellation.
    expect(reply.headers['cache-control']).toContain('no-cache');
    // Turns each byte into one character, so that text can be found in a binary document as well.
    return reply.rawPayload.toString('latin1');
  };
  // This identifier is part of every Pix payment code, so it shows whether the document can still
  // be paid from.
  expect(await open()).toContain('br.gov.bcb.pix');
  expect((await leticia.post(`/invoice/${sent.db_id}/cancel`)).status).toBe(200);
  const canceled = await open();
  expect(canceled).toContain('Fatura cancelada');
  expect(canceled).not.toContain('br.gov.bcb.pix');
});

it('tells a payer of late charges and where to pay, and hides the invoice from a former payer', async () => {
  const { services } = server;
  const people = contactRecords(services).all(database, { type: 'person' });
  // Both payers need an e-mail address, as the invoice is sent to one after the other.
  const [ada, bea] = people.filter((one) => String(one.values['email'] ?? '').includes('@')).slice(0, 2) as [
    StoredContact,
    StoredContact,
  ];
  const contactOf = ({ db_id }: StoredContact): Invoice['contact'] => ({ db_id: String(db_id) }) as Invoice['contact'];
  const draft = fillInvoice({
    ...{ contact: contactOf(ada), receipt_method: 'transference', fine_percent: 10, interest_percent: 1 },
    ...{ items: [fillInvoiceItem({ description: 'Conserto', value: 300 })], due_date: addDays(today, 5) },
  });
  const act = async ({ invoice_id }: Invoice, action: string, body: object): Promise<Invoice> =>
    (await leticia.post<Invoice>(`/invoice/${invoice_id}${action}`, body)).body;
  // Fetches the address now and returns a function that opens it later, like a payer who has kept
  // the link.
  const open = async ({ invoice_id }: Invoice): Promise<() => Promise<string>> => {
    const { url } = (await leticia.get<{ url: string }>(`/invoice/${invoice_id}/document`)).body;
    return async () => (await server.app.inject(url)).rawPayload.toString('latin1');
  };
  // Takes the latest e-mail about the invoice. The space after the code keeps a code such as 12
  // from matching 123.
  const lastMail = ({ code }: Invoice): string =>
    emailRecords(services)
      .all(database)
      .findLast(({ subject }) => subject.startsWith(`Fatura ${code} `))!.body;

  const first = await act((await leticia.post<Invoice>('/invoices', draft)).body, '/send', {});
  expect(lastMail(first)).toContain('Dados para a transferência:</p><p>Pix:');
  const links = [await open(first)];
  // Ten days before the latest overdue date, so a fine and daily interest are due whatever the day
  // of the run.
  const due_date = addDays(lastOverdueDate(today), -10);
  const late = await act(first, '', { ...first, due_date });
  await act(late, '/send', {});
  // The second phrase appears only if tomorrow's amount is higher than today's, which the daily
  // interest ensures.
  expect(lastMail(first)).toMatch(/está vencida.*vale até/);

  // Changing the payer of an invoice that was already sent sends it to the new one without a
  // further request.
  const moved = await act(late, '', { ...late, contact: contactOf(bea) });
  expect(moved.sent_at).toBeTruthy();
  expect(lastMail(first)).toContain(`Olá, ${bea.name}!`);
  links.push(await open(moved));
  // Both addresses are opened after the change, so the former payer's link has to notice that it
  // no longer applies.
  const [former, present] = await Promise.all(links.map((link) => link()));
  expect(former).toContain('precisa mais pagar');
  // The former payer must learn neither what was billed nor how to pay it, as this now concerns
  // someone else.
  expect(former).not.toMatch(/Conserto|Pix/);
  expect(present).toContain('Conserto');
  await act(moved, '', { ...moved, contact: contactOf(ada) });
  // The first address works again once its payer is back, so links are bound to the payer rather
  // than used up.
  expect(await links[0]!()).toContain('Conserto');
  const mute = people.find(({ values }) => !String(values['email'] ?? '').includes('@'))!;
  // The new payer has no address, so the invoice can't reach them. The old sending date is
  // cleared, because it was for someone else.
  expect((await act(moved, '', { ...moved, contact: contactOf(mute) })).sent_at).toBeNull();
  expect((await act(moved, '', { ...moved, contact: contactOf(bea) })).sent_at).toBeTruthy();

  // Payers of several homes have to know which one it is.
  const rent = invoiceRecords(services)
    .all(database, { status: 'pending' })
    .find(({ lease, payer }) => lease && payer)!;
  const { address } = propertyRecords(services).get(database, rent.property_id!)!;
  const sent = (await leticia.post<Invoice>(`/invoice/${rent.db_id}/send`, {})).body;
  expect(lastMail(sent)).toContain(`Imóvel: ${address}`);
});

it("keeps an e-mail that wasn't delivered in the payer's history", async () => {
  const { services } = server;
  const invoice = invoiceRecords(services).all(database, { status: 'pending' })[0]!;
  const payer = contactRecords(services).get(database, invoice.payer!)!;
  contactRecords(services).update(database, payer.db_id, {
    values: { ...payer.values, email: ['inexistente@correio.exemplo'] },
  });
  // Counts the entries with a failed delivery in the payer's history. The contact's type is part
  // of the key.
  const failures = (): unknown[] =>
    historyOf(services, database, payer.type, payer.db_id).filter(
      ({ details }) => details['email_status'] === 'failed_permanent',
    );
  const { status, body } = await leticia.post<{ message: string }>(`/invoice/${invoice.db_id}/send`);
  // The user reads the mail server's own message, not a general error key.
  expect([status, body.message]).toEqual([400, 'O endereço inexistente@correio.exemplo não existe.']);
  // The failed sending is rolled back, which would also remove the e-mail. It is stored again
  // afterwards, so it stays in the history.
  expect(failures()).toHaveLength(1);
  // The automatic way catches the refusal, so no error reaches the caller. It has to keep the
  // e-mail itself, by running `afterRollback`, which gives the second entry.
  sendAsAgreed(services, database, { ...invoice, send_by_email: true, send_by_whatsapp: false });
  expect(failures()).toHaveLength(2);
});
