/*
 * Tests how stays are billed, refunded and billed again, from the lease form down to invoices and
 * the cash book. Each test inserts a stay directly into the records, so nothing is billed until it
 * is saved through the form, and then changes it step by step. Refunds are negative invoices, so
 * the sum of the standing invoices is what the stay costs at that point. The expected amounts
 * depend on nights counted from today and on the order of the saves, since each save settles what
 * earlier ones left behind.
 */
import { addDays, type Day, daysBetween } from '#core/dates/day';
import { sumMoney } from '#core/money/money';
import { duplicateOf, type Invoice } from '#invoices/invoice';
import { fillLease, type Lease, type LeaseTermination } from '#leases/lease';
import { fillLeaseItem, type LeaseItem } from '#leases/lease-item';
import { withEnd } from '#leases/wizard/terms/lease-term';
import { transactionsOfInvoice } from '#local/financial/cash-book';
import { invoiceRecords, isOpen, STANDING, type StoredInvoice } from '#local/invoices/invoice-records';
import { coverOlderLines } from '#local/invoices/older-lines';
import { agencyDay } from '#local/settings/agency-day';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';
import { leaseRecords, type StoredLease } from '../lease-records.ts';
import { withIds } from './coverage.ts';
import { saveInForm } from './test-form.ts';

const database = 'serra-azul';
/**
 * Read once, so that the dates of stays, installments and payments all count from the same day.
 */
const today = agencyDay();
let server: TestServer;
let ana: TestClient;
/** A stay whose home has no other guests. */
let some: StoredLease;
beforeAll(async () => {
  server = await startTestServer();
  ana = server.as('ana');
  const leases = leaseRecords(server.services);
  // The template is read before the loop removes the stored stays, as nothing would be left to
  // copy afterwards.
  some = leases.all(database, { stay: true, status: 'active' })[0]!;
  for (const { db_id } of leases.all(database, { stay: true })) leases.remove(database, db_id);
});
afterAll(() => server.close());

const CLEANING = fillLeaseItem({
  ...{ description: 'Limpeza', value: 220, behavior: 'charge_tenant_and_real_estate_manage' },
});

interface Stay {
  /** The first night, counted from today. */
  from: number;
  nights: number;
  value: number;
  items?: LeaseItem[];
  /** The number of installments. */
  parts?: number;
}

/**
 * The id of the lease that `afterEach` removes. A test that creates a second lease must remove the
 * first one itself and put the new id here.
 */
let last = 0;
afterEach(() => leaseRecords(server.services).remove(database, last));

/**
 * Inserts a stay without invoices. Arrival is at 14:00 and departure at 12:00, so `nights` is the
 * difference between the two days.
 */
function newStay({ from, nights, value, items = [], parts = 1 }: Stay): number {
  const [start, end] = [addDays(today, from), addDays(today, from + nights)];
  // The first installment is due in five days and each further one a day later: 2,800.00 in two
  // parts gives 1,400.00 on day 5 and 1,400.00 on day 6. The shares aren't rounded, so choose
  // values that divide into whole cents.
  const installments = Array.from({ length: parts }, (_, i) => ({
    ...{ value: value / parts, due_date: addDays(today, 5 + i), description: '', invoice_id: null },
  }));
  // The code carries the id of the previous lease, because its own isn't known before the insert.
  // `restore` finds revisions by this code, so it has to differ between tests.
  last = leaseRecords(server.services).insert(database, {
    ...some,
    ...{ start_at: `${start}T14:00:00.000Z`, end_at: `${end}T12:00:00.000Z`, duration: nights },
    ...{ value, daily_value: value / nights, has_invoice: false, items: withIds(items) },
    code: `stay ${last}`,
    vacation_rental_receipt_option: { method: 'installments', installments },
  }).db_id;
  return last;
}

const stored = (id: number): StoredLease => leaseRecords(server.services).get(database, id)!;
const invoicesOf = (id: number): StoredInvoice[] =>
  invoiceRecords(server.services).all(database, { lease: id, status: STANDING });
/**
 * The net cost: a paid invoice of 3,000.00 and a refund of -1,800.00 give 1,200.00.
 */
const billedOf = (id: number): number => sumMoney(invoicesOf(id).map(({ original_value }) => original_value));
/**
 * Saves without a change, which makes the form bill what is still missing.
 */
const bill = (id: number): Promise<unknown> => saveInForm(ana, id, {});
async function pay(id: number): Promise<void> {
  for (const { db_id } of invoicesOf(id).filter(isOpen))
    expect(await ana.post(`/invoice/${db_id}/pay-off`, { paid_at: today })).toMatchObject({ status: 200 });
}

/**
 * Pays a single invoice, by its place in the list. With `place` 1, the later of two installments
 * is paid while the first stays open.
 */
async function payFirst(id: number, place = 0): Promise<void> {
  const { db_id } = invoicesOf(id)[place]!;
  expect(await ana.post(`/invoice/${db_id}/pay-off`, { paid_at: today })).toMatchObject({ status: 200 });
}

type Change = (lease: Lease) => Partial<Lease>;
/**
 * Returns a function of the lease, so that the other fields of the termination are taken from the
 * lease as it is when saved. `more` comes last and can override the day, too.
 */
const leaving =
  (move_out_date: Day, more: Partial<LeaseTermination> = {}): Change =>
  ({ termination }) => ({ status: 'canceled', termination: { ...termination, move_out_date, ...more } });
/** "Sim": the end of the stay is moved to now. */
const leavingNow: Change = (lease) => ({
  ...leaving(today)(lease),
  ...withEnd(lease, `${today}T09:30:00.000Z`, true),
});

/** Saves, and compares what the form has shown with the invoices. Returns what the stay costs now. */
async function save(id: number, change: Parameters<typeof saveInForm>[2]): Promise<number> {
  // Invoices are told apart by id. One that is lowered keeps its id and so doesn't count as new;
  // the amount in the form is compared only with invoices that this save has added.
  const before = invoicesOf(id);
  const { shown } = await saveInForm(ana, id, change);
  const now = invoicesOf(id);
  const isNew = ({ db_id }: StoredInvoice): boolean => !before.some((one) => one.db_id === db_id);
  if (shown) expect(sumMoney(now.filter(isNew).map(({ original_value }) => original_value))).toBe(shown.value);
  return billedOf(id);
}

const FEE = { ...fillLeaseItem({ description: 'Taxa de cancelamento', value: 1500 }), action: 'POST' as const };
const withFee: Change = ({ items }) => ({ items: [...items, FEE] });
/**
 * `back` counts from the newest revision, which is 0. Restoring adds a revision itself, so calling
 * this twice with 1 leads back to the state before the first call.
 */
const restore = async (id: number, back: number): Promise<void> => {
  const { body } = await ana.get<{ revisions: { revision_key: string }[] }>(`/revision/lease?code=${stored(id).code}`);
  expect(await ana.post(`/revision/lease/${body.revisions[back]!.revision_key}`)).toMatchObject({ status: 200 });
};

// Both runs expect mostly the same totals, reached in different ways: paid invoices stay and a
// refund is added, while open ones are lowered or canceled.
describe.each([true, false])('a stay that is paid: %s', (isPaid) => {
  const booked = async (stay: Stay): Promise<number> => {
    const id = newStay(stay);
    await bill(id);
    if (isPaid) await pay(id);
    return id;
  };

  it('costs the nights that the guests have stayed, also if its end has moved to now', async () => {
    const id = await booked({ from: -4, nights: 10, value: 3000 });
    const { end_at } = stored(id);
    // A night costs 300.00, and four have passed. They still count as 4 of 10 although the end has
    // moved to now, because `partOwed` measures against the agreed end. Leaving tomorrow makes it
    // 5 of 10, or 1,500.00.
    expect(await save(id, leavingNow)).toBe(1200);
    expect(stored(id).end_at).toBe(`${today}T09:30:00.000Z`);
    expect(await save(id, leaving(addDays(today, 1)))).toBe(1500);
    expect(await save(id, { status: 'active' })).toBe(3000);
    expect(stored(id)).toMatchObject({ end_at, duration: 10, value: 3000 });
    // The newest revision is the present state.
    await restore(id, 1);
    expect(billedOf(id)).toBe(1500);
    expect(await save(id, leaving(today))).toBe(1200);
    // The list now begins with this last save, then the restored revision, then the active stay,
    // hence 2. For a paid stay, the refund is called off and 3,000.00 stands again; an open
    // invoice that was lowered to 1,200.00 isn't raised by restoring.
    await restore(id, 2);
    expect(stored(id).end_at).toBe(end_at);
    // The form's question bills the rest of a lowered invoice.
    expect(billedOf(id)).toBe(isPaid ? 3000 : 1200);
    await bill(id);
    expect(billedOf(id)).toBe(3000);
  });

  // Both changes lead to the same price: a night costs 400.00, and moving the end from day 17 to
  // day 14 leaves four nights.
  it.each<[string, number, Change]>([
    ['cheaper', 1600, () => ({ value: 1600 })],
    ['three nights shorter', 1600, (lease) => withEnd(lease, `${addDays(today, 14)}T12:00:00.000Z`)],
  ])('lowers the invoice or returns money at once if the stay becomes %s', async (_, price, change) => {
    const id = await booked({ from: 10, nights: 7, value: 2800 });
    expect(await save(id, change)).toBe(price);
    const ends = invoicesOf(id).map(({ original_value, end_at, due_date }) => [original_value, end_at, due_date]);
    const end = stored(id).end_at.slice(0, 10);
    // A refund is a new invoice that is due tomorrow. An open invoice is lowered in place and
    // keeps its due date on day 5. Both take the new end of the stay.
    expect(ends.at(-1)).toEqual(isPaid ? [-1200, end, addDays(today, 1)] : [1600, end, addDays(today, 5)]);
  });

  it('costs landlords nothing if the guests never come', async () => {
    const id = await booked({ from: 10, nights: 7, value: 2800, items: [CLEANING] });
    expect(billedOf(id)).toBe(3020);
    expect(await save(id, leaving(today))).toBe(0);
    const shares = invoicesOf(id).flatMap((invoice) => invoice.shares);
    // Checks the landlords' side as well: a refund that balances for the guests could still leave
    // the landlords with a part of the fee or of the cleaning.
    expect(sumMoney(shares.flatMap(({ rent, items, fee }) => [rent, items, -fee]))).toBe(0);
    const books = invoicesOf(id).flatMap(({ db_id }) => transactionsOfInvoice(server.services, database, db_id));
    expect(books.filter(({ description }) => description === 'Limpeza')).toEqual([]);
    // If they come after all, the agency has to pay the bill.
    await save(id, { status: 'active' });
    const again = invoicesOf(id).flatMap(({ db_id }) => transactionsOfInvoice(server.services, database, db_id));
    expect(again.filter(({ description }) => description === 'Limpeza')).toMatchObject([{ value: 220, paid: false }]);
  });

  it('lowers the invoice or returns money also if the stay has ended', async () => {
    const id = await booked({ from: -12, nights: 7, value: 2800 });
    await save(id, { status: 'ended' });
    expect(await save(id, { value: 1600 })).toBe(1600);
    // A save that leaves the price alone must not return the 1,200.00 a second time.
    expect(await save(id, { guests: 2 })).toBe(1600);
    expect(await save(id, { value: 2000 })).toBe(2000);
  });

  it.each([10, -3])('stays owed if no refund was agreed, and it begins in %d days', async (from) => {
    const id = await booked({ from, nights: 7, value: 2800, items: [CLEANING] });
    expect(await save(id, leaving(today, { calculate_proportional_days: false }))).toBe(3020);
    // Three of seven nights are 1,200.00, and the cleaning is owed in full once the stay has
    // begun: 1,420.00. Before the first night, neither is owed, as the agency hasn't paid the
    // cleaning yet.
    const owed = from > 0 ? 0 : 1420;
    expect(await save(id, leaving(today, { calculate_proportional_days: true }))).toBe(owed);
    // A refund can be called off, but invoices that were lowered stay so.
    expect(await save(id, leaving(today, { calculate_proportional_days: false }))).toBe(isPaid ? 3020 : owed);
  });

  it('charges each part of an item once if the guests stay after all', async () => {
    // The 200.00 are the whole price of the linen, spread over both installments. It is owed in
    // full after three nights, so the stay costs 1,200.00 + 200.00 = 1,400.00.
    const linen = fillLeaseItem({ description: 'Roupa de cama', value: 200, recurrent: true, repeat_total: 2 });
    const id = await booked({ from: -3, nights: 7, value: 2800, items: [linen], parts: 2 });
    expect(await save(id, leaving(today))).toBe(1400);
    expect(await save(id, { status: 'active' })).toBe(3000);
  });

  it('charges a fee for canceling, as long as the stay is canceled', async () => {
    const id = await booked({ from: 10, nights: 10, value: 3000, items: [CLEANING] });
    expect(await save(id, (lease) => ({ ...leaving(today)(lease), ...withFee(lease) }))).toBe(1500);
    // Four of ten nights, the cleaning and the fee. The fee doesn't depend on the days, because
    // `owedOf` returns the full value of an added item before it looks at them.
    expect(await save(id, leaving(addDays(today, 14)))).toBe(1200 + 220 + 1500);
    expect(await save(id, leaving(today))).toBe(1500);
    expect(await save(id, { status: 'active' })).toBe(3220);
    expect(stored(id).items).toMatchObject([{ description: 'Limpeza' }]);
    await restore(id, 1);
    expect(billedOf(id)).toBe(1500);
    await restore(id, 1);
    await bill(id);
    expect(billedOf(id)).toBe(3220);
    expect(stored(id).items).toMatchObject([{ description: 'Limpeza' }]);
  });

  it('keeps half of the price, whether days count or a credit is added', async () => {
    const id = await booked({ from: 10, nights: 10, value: 3000 });
    // A negative item added with the cancellation. Nothing has billed it, so `compare` reports
    // -1,500.00 as missing, and the stay costs 3,000.00 - 1,500.00.
    const credit = { ...FEE, value: -1500, behavior: 'credit_tenant_and_charge_landlord' as const };
    const end = leaving(today, { calculate_proportional_days: false });
    expect(await save(id, (lease) => ({ ...end(lease), items: [...lease.items, credit] }))).toBe(1500);
  });
});

it('charges only a fee if a stay without invoices is canceled before it begins', async () => {
  const id = newStay({ from: 10, nights: 10, value: 3000, items: [CLEANING] });
  expect(await save(id, (lease) => ({ ...leaving(today)(lease), ...withFee(lease) }))).toBe(1500);
  expect(await save(id, leaving(addDays(today, 14)))).toBe(1200 + 220 + 1500);
});

it('bills a stay that ends without invoices if the user says so', async () => {
  const id = newStay({ from: -7, nights: 7, value: 2000 });
  await saveInForm(ana, id, {}, { generate: false });
  expect(billedOf(id)).toBe(0);
  await saveInForm(ana, id, { status: 'ended' });
  expect(billedOf(id)).toBe(2000);
});

it('bills nothing more of a canceled stay that is called ended', async () => {
  const id = newStay({ from: -4, nights: 10, value: 3000 });
  expect(await save(id, leavingNow)).toBe(1200);
  // Calling the stay ended must not bring back the 1,800.00 for the six nights that fell away.
  await saveInForm(ana, id, { status: 'ended' });
  await saveInForm(ana, id, { guests: 3 });
  expect(billedOf(id)).toBe(1200);
});

it.each([false, true])('never bills a stay that is entered as ended (priced before: %s)', async (priced) => {
  // The inserted stay only serves as a source for the form's data. It is removed and saved again
  // without an id, so that the lease is entered with its status instead of changing to it.
  const { body } = await ana.get<Lease>(`/lease/${newStay({ from: -20, nights: 7, value: 2000 })}`);
  leaseRecords(server.services).remove(database, last);
  const { id } = await saveInForm(ana, null, { ...body, db_id: null, status: priced ? 'in_progress' : 'ended' });
  last = id;
  if (priced) await ana.post(`/lease/${id}`, { status: 'ended' });
  await saveInForm(ana, id, { value: 2100 });
  expect(billedOf(id)).toBe(0);
  // Canceling makes the stay billable at its current price. Going on afterwards adds no second
  // invoice.
  expect(await save(id, { status: 'canceled' })).toBe(2100);
  await saveInForm(ana, id, { status: 'active' });
  expect(billedOf(id)).toBe(2100);
});

// The first status is the one the stay is entered with, and the others follow in order. None of
// these saves bills anything, so the amount comes from the last save alone.
it.each<[string, Lease['status'][], number]>([
  ['bills no older stay that was entered as ended', ['ended'], 0],
  ['bills an older stay that has ended', ['active', 'ended'], 2000],
  ['bills an older stay that was entered as ended by mistake', ['ended', 'active', 'ended'], 2000],
])('%s', async (_, [status, ...later], billed) => {
  const { body } = await ana.get<Lease>(`/lease/${newStay({ from: -20, nights: 7, value: 2000 })}`);
  leaseRecords(server.services).remove(database, last);
  const { id } = await saveInForm(ana, null, { ...body, db_id: null, status: status! }, { generate: false });
  last = id;
  for (const next of later) await saveInForm(ana, id, { status: next }, { generate: false });
  // The termination is emptied and the upgrade's record deleted before `coverOlderLines` runs, so
  // that it meets the stay as one stored earlier.
  leaseRecords(server.services).update(database, id, { termination: fillLease().termination });
  server.services.documents.delete('upgrades', 'recorded-stays');
  coverOlderLines(server.services);
  await saveInForm(ana, id, {});
  expect(billedOf(id)).toBe(billed);
});

it('bills a stay that has ended without invoices', async () => {
  const id = newStay({ from: -7, nights: 7, value: 2000 });
  await saveInForm(ana, id, { status: 'ended' }, { generate: false });
  expect(billedOf(id)).toBe(0);
  await saveInForm(ana, id, {});
  expect(billedOf(id)).toBe(2000);
});

/** What is still to be paid of a stay, with its days counted from today. */
const openOf = (id: number): unknown[] =>
  invoicesOf(id)
    .filter(isOpen)
    .map(({ original_value, due_date }) => [original_value, daysBetween(today, due_date)]);

it('bills on the agreed day again if guests stay after all who have paid the other half', async () => {
  const id = newStay({ from: 10, nights: 7, value: 2800, parts: 2 });
  await bill(id);
  await payFirst(id);
  expect(await save(id, leaving(today))).toBe(0);
  expect(await save(id, { status: 'active' })).toBe(2800);
  // The paid half counts again once its refund is called off. The canceled half is billed anew, on
  // its own date and not tomorrow.
  expect(openOf(id)).toEqual([[1400, 6]]);
});

it('charges items again if a later installment was paid first', async () => {
  const id = newStay({ from: 10, nights: 7, value: 2800, parts: 2, items: [CLEANING] });
  await bill(id);
  await payFirst(id, 1);
  expect(await save(id, leaving(today))).toBe(0);
  expect(await save(id, { status: 'active' })).toBe(3020);
  // The new invoice takes the place of the first installment, with its date and the cleaning:
  // 1,400.00 + 220.00.
  expect(openOf(id)).toEqual([[1620, 5]]);
});

it('bills only another night, and not an invoice that was canceled', async () => {
  const id = newStay({ from: 10, nights: 7, value: 2100, parts: 2, items: [CLEANING] });
  await bill(id);
  expect(await ana.post(`/invoice/${invoicesOf(id)[0]!.db_id}/cancel`)).toMatchObject({ status: 200 });
  // A price that is restored before another is billed
  await saveInForm(ana, id, { value: 2400 }, { generate: false });
  await restore(id, 1);
  // The canceled invoice still holds its installment. If restoring freed it, the next save would
  // bill it again.
  expect(stored(id).vacation_rental_receipt_option.installments.filter((part) => !part.invoice_id)).toEqual([]);
  // The canceled invoice of 1,050.00 + 220.00 counts as waived. What remains is the other half and
  // the 300.00 added to the price, which are due tomorrow.
  expect(await save(id, { value: 2400 })).toBe(1350);
  expect(openOf(id)).toEqual([
    [1050, 6],
    [300, 1],
  ]);
  expect(await save(id, { value: 2700 })).toBe(1650);
});

it('returns what was paid above the price, also if days do not count', async () => {
  const id = newStay({ from: 10, nights: 7, value: 2100 });
  await bill(id);
  await pay(id);
  expect(await save(id, { value: 1500 })).toBe(1500);
  // Without counted days, the guests owe no more than the price, here 1,500.00 of the 2,100.00
  // paid. The open refund isn't part of the comparison, so the 600.00 are found again and returned
  // once.
  expect(await save(id, leaving(today, { calculate_proportional_days: false }))).toBe(1500);
});

describe('after users have changed the invoices of a stay', () => {
  type Act = (id: number) => Promise<unknown>;
  // Acts on the first standing invoice and returns it as it was before the act, which is what
  // `copy` needs to duplicate an invoice that it has just canceled.
  const change = async (id: number, act: (invoice: Invoice) => Promise<unknown>): Promise<Invoice> => {
    const { body } = await ana.get<Invoice>(`/invoice/${invoicesOf(id)[0]!.db_id}`);
    expect(await act(body)).toMatchObject({ status: 200 });
    return body;
  };
  const cancel = (id: number): Promise<Invoice> =>
    change(id, ({ invoice_id }) => ana.post(`/invoice/${invoice_id}/cancel`));
  const copy: Act = async (id) => ana.post('/invoices', duplicateOf(await cancel(id)));
  // Relies on the rent being the first item, and takes 200.00 off it: 3,020.00 becomes 2,820.00.
  const lower: Act = (id) =>
    change(id, ({ invoice_id, items: [rent, ...others] }) =>
      ana.post(`/invoice/${invoice_id}`, { items: [{ ...rent!, value: rent!.value - 200 }, ...others] }),
    );
  const to =
    (changes: Parameters<typeof save>[1]): Act =>
    (id) =>
      save(id, changes);
  // Counts from the current end, so that each call adds one more night for 400.00.
  const stayLonger = to((lease) => withEnd(lease, `${addDays(lease.end_at.slice(0, 10), 1)}T12:00:00.000Z`));
  const [leave, keepPrice] = [to(leaving(today)), to(leaving(today, { calculate_proportional_days: false }))];
  const goOn = to({ status: 'active' });

  // Amounts are listed per invoice, to show that a new night is billed alone. What users took off
  // stays waived while the stay goes on, but is owed again after a cancellation, hence the 200.00.
  // With the only invoice canceled, another price for the same nights bills everything anew, while
  // another night bills just itself.
  it.each<[string, Act[], number[]]>([
    ['another night after a copy', [copy, stayLonger], [3020, 400]],
    ['each other night after a lowered copy', [lower, copy, stayLonger, stayLonger], [2820, 400, 400]],
    ['another night after a lower rent', [lower, stayLonger], [2820, 400]],
    ['another night after the only invoice was canceled', [cancel, stayLonger], [400]],
    ['a corrected price after the only invoice was canceled', [cancel, to({ value: 3000 })], [3220]],
    ['a stay that was canceled by mistake after its invoice', [cancel, leave, goOn], [3020]],
    ['a stay that was canceled by mistake after a lower rent', [lower, leave, goOn], [2820, 200]],
    ['a stay that goes on after half of its price was kept', [keepPrice, lower, goOn, bill], [2820, 200]],
  ])('bills %s', async (_, acts, billed) => {
    const id = newStay({ from: 10, nights: 7, value: 2800, items: [CLEANING] });
    await bill(id);
    for (const act of acts) await act(id);
    expect(invoicesOf(id).map(({ original_value }) => original_value)).toEqual(billed);
  });
});
