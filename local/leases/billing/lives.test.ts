/*
 * Puts sixty long leases and sixty short stays through random events, then checks that what was
 * billed, shared, booked and paid adds up to what was agreed. The number of a case seeds its
 * random choices, so a failing one can be run again with the same draws. Events go through the
 * lease form, the HTTP routes or the record functions of one shared server. Each of them reads the
 * lease and its invoices anew, since the event before may have cancelled or replaced some. A case
 * ends on a known last day or number of nights, from which the expected sums follow.
 */
import { addDays, type Day, lastOfMonth, partsOf } from '#core/dates/day';
import { instantOf } from '#core/dates/instant';
import { sumMoney, toCents } from '#core/money/money';
import { randomNumbers } from '#local/demo/book';
import { contactRecords } from '#local/contacts/contact-records';
import { changeTransaction, transactionsOfInvoice } from '#local/financial/cash-book';
import { entriesOfInvoice } from '#local/financial/landlords/landlord-book';
import { isPayout } from '#financial/landlords/entry-kinds';
import { duplicateOf, type Invoice, rentItemOf } from '#invoices/invoice';
import { owedOn } from '#invoices/invoice-amounts';
import { invoiceRecords, isOpen, STANDING, type StoredInvoice } from '#local/invoices/invoice-records';
import { coverOlderLines } from '#local/invoices/older-lines';
import { propertyRecords } from '#local/properties/property-records';
import { AGENCY_ZONE, agencyDay } from '#local/settings/agency-day';
import { revisionRecords } from '#local/timeline/revisions';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';
import type { Lease, LeaseTenant } from '#leases/lease';
import { fillLeaseItem } from '#leases/lease-item';
import { withEnd } from '#leases/wizard/terms/lease-term';
import { usualLastDay } from '../lease-ending.ts';
import { leaseRecords, type StoredLease } from '../lease-records.ts';
import { withIds } from './coverage.ts';
import { writeNextInvoice } from './invoice-writing.ts';
import { saveInForm } from './test-form.ts';

const database = 'serra-azul';
let server: TestServer;
let ana: TestClient;
beforeAll(async () => {
  server = await startTestServer();
  ana = server.as('ana');
});
afterAll(() => server.close());

/** A day of any month costs whole cents, so that no rounding hides a fault. */
const RENT = 7551.6;
/**
 * It costs as much as the rent, so the final check can expect twice the price of the days lived.
 * Its description later finds its bills in the cash book.
 */
const CONDOMINIUM = fillLeaseItem({
  ...{ description: 'Condomínio', value: RENT, behavior: 'charge_tenant_and_real_estate_manage' },
  ...{ recurrent: true, ongoing: true },
});
/**
 * All ten parts of 50 are expected in the end, however early the lease stops.
 */
const INSURANCE = fillLeaseItem({ description: 'Seguro incêndio', value: 50, recurrent: true, repeat_total: 10 });
const FEE = fillLeaseItem({ description: 'Taxa de contrato', value: 200 });

/** What was agreed for the days from `start` to `last`: a month costs its price, and each day its part. */
function priceOf(start: Day, last: Day): number {
  // Both ends count. A day costs 7551.6 / 31 = 243.6 in January and 7551.6 / 28 = 269.7 in
  // February 2026, so ten days of January cost 2436.
  let price = 0;
  for (let day = start; day <= last; day = addDays(day, 1)) price += RENT / partsOf(lastOfMonth(day)).day;
  return sumMoney([price]);
}

async function newLease(start_at: Day): Promise<number> {
  const leases = leaseRecords(server.services);
  // A home without any lease on record can't bring in invoices or an occupant of its own, and a
  // single owner keeps the shares undivided.
  const home = propertyRecords(server.services)
    .all(database, { status: 'available', active: true, for_rent: true, vacation: false, building: false })
    .find(({ db_id, owners }) => !leases.count(database, { property: db_id }) && owners.length === 1)!;
  const [tenant] = contactRecords(server.services).all(database, { type: 'person', tags: { has: 'renter' } });
  // A null id makes a new lease. The end lies years after the days that are lived here, so only
  // the random events end it. The other settings of the fee are kept, and its 10 percent is what
  // the final check expects.
  const { id } = await saveInForm(ana, null, ({ management_fee }) => ({
    ...{ start_at, end_at: '2029-06-30', value: RENT, items: [CONDOMINIUM, INSURANCE, FEE] },
    tenants: [{ db_id: String(tenant!.db_id), type: 'person', payer: true } as LeaseTenant],
    property: { db_id: String(home.db_id), owners: [] },
    management_fee: { ...management_fee, percent: 10 },
  }));
  return id;
}

const invoicesOf = (id: number): StoredInvoice[] =>
  invoiceRecords(server.services).all(database, { lease: id, status: STANDING });

/** Cancels a lease by days. Bills what the form has shown before. */
async function cancel(
  id: number,
  move_out_date: Day,
  count = 1,
  more: (lease: Lease) => Partial<Lease> = () => ({}),
): Promise<void> {
  // The ids from before the save tell the invoices it made from the older ones.
  const known = new Set(invoicesOf(id).map(({ db_id }) => db_id));
  // `more` comes last, so a caller can replace the end of the lease or any other field set here.
  const end = (lease: Lease): Partial<Lease> => ({
    ...{ status: 'canceled', termination: { ...lease.termination, move_out_date } },
    ...more(lease),
  });
  const { shown } = await saveInForm(ana, id, end, { count });
  const made = invoicesOf(id).filter(({ db_id }) => !known.has(db_id));
  // If the form showed no invoice, those that were made must cancel each other out to 0.
  expect(sumMoney(made.map(({ original_value }) => original_value))).toBe(shown?.value ?? 0);
}

/** Makes the lease's records as they were before lines and items said what they are for, and starts the services with them. */
function age(id: number): void {
  const { services } = server;
  // Removes the ids of the items and what they cover, and leaves the record it was given as it is.
  const plain = <T extends Pick<Lease, 'items'>>(record: T): T => ({
    ...record,
    items: record.items.map(({ id: _, covers: __, ...item }) => item),
  });
  for (const invoice of invoicesOf(id))
    invoiceRecords(services).update(database, invoice.db_id, {
      items: invoice.items.map(({ covers: _, ...line }) => line),
    });
  leaseRecords(services).update(database, id, plain(leaseRecords(services).get(database, id)!));
  // The revisions are stripped as well, or restoring one would bring back items that already say
  // what they cover.
  const revisions = revisionRecords(services);
  for (const { db_id, state } of revisions.all(database, { kind: 'lease', record: String(id) }))
    revisions.update(database, db_id, { state: { ...plain(state as unknown as Lease) } });
  // The mark of the finished upgrade has to go before the call, so that the upgrade runs again on
  // the stripped records.
  services.documents.delete('upgrades', 'lines');
  coverOlderLines(services);
}

/** Lives a lease with random events, and returns its last day. */
async function live(id: number, start: Day, random: () => number): Promise<Day> {
  const { services } = server;
  const stored = (): StoredLease => leaseRecords(services).get(database, id)!;
  // An empty list gives undefined, but a random number is drawn all the same.
  const pick = <T>(list: readonly T[]): T | undefined => list[Math.floor(random() * list.length)];
  // Days of the month on which a billing period may begin: that of the start, and later the one
  // after each end.
  const begins = new Set([start.slice(8)]);
  // From the 6th to the 5th is a whole month, which costs no more or less in shorter ones. So is one from 31 March.
  const isWhole = (last: Day): boolean => {
    // Such ends are avoided because `priceOf` counts days. From 6 February to 5 March a month is
    // billed at 7551.6, but its days add up to 23 * 269.7 + 5 * 243.6 = 7421.1. A period that ends
    // with the calendar month has no such gap, so '01' is fine.
    const next = addDays(last, 1).slice(8);
    return next !== '01' && (begins.has(next) || next > '28');
  };
  const dayWithin = (): Day => {
    let day = addDays(start, Math.floor(random() * 150));
    // This stops at the end of the month at the latest, since the last day of a month never counts
    // as whole here.
    while (isWhole(day)) day = addDays(day, 1);
    return day;
  };
  const end = async (): Promise<Day> => {
    const move_out_date = dayWithin();
    // If the lease goes on after this end, its next period may begin the day after, so later ends
    // must avoid that day as well.
    begins.add(addDays(move_out_date, 1).slice(8));
    await cancel(id, move_out_date, 1 + Math.floor(random() * 2));
    return move_out_date;
  };
  /** Ends the lease on that day, or on the last one that is paid. */
  const endOn = async (today: Day): Promise<void> => {
    const last = usualLastDay(services, database, stored(), today);
    // The service chooses this day, not the test, so an end that `priceOf` can't match is skipped
    // instead of moved.
    if (isWhole(last)) return;
    begins.add(addDays(last, 1).slice(8));
    // Only `Date` is faked, so timers still run while the server answers. Noon in the agency's
    // zone makes sure that the day is `today` there, and the real clock returns even if the save
    // fails.
    vi.useFakeTimers({ toFake: ['Date'], now: instantOf(today, '12:00', AGENCY_ZONE) });
    await saveInForm(ana, id, { status: 'ended' }, { generate: random() < 0.8 }).finally(() => vi.useRealTimers());
  };
  const payRefunds = (): void => {
    // An invoice below zero is money owed to the tenant. Its open entries in the cash book are
    // marked as paid.
    for (const { db_id, original_value } of invoicesOf(id))
      for (const bill of original_value < 0 ? transactionsOfInvoice(services, database, db_id) : [])
        if (!bill.paid) changeTransaction(services, database, bill.db_id, { paid: true });
  };
  const pay = async (): Promise<void> => {
    const invoice = pick(invoicesOf(id).filter(isOpen));
    if (!invoice) return;
    // Now and then half is paid, but only as the first payment. Without a value the body leaves
    // the amount to the service.
    const value = random() < 0.3 && !invoice.payments.length ? Math.round(invoice.original_value / 2) : undefined;
    const body = { paid_at: agencyDay(), ...(value && { value, interest_value: 0 }) };
    expect(await ana.post(`/invoice/${invoice.db_id}/pay-off`, body)).toMatchObject({ status: 200 });
  };
  /** The tenant stays after all, and gets nothing back. */
  const goOn = async (): Promise<void> => {
    // Counts the invoices that give money back. Going on may remove some of them but must not add
    // one.
    const returned = (): number => invoicesOf(id).filter(({ original_value }) => original_value < 0).length;
    const before = returned();
    await saveInForm(ana, id, { status: 'active' });
    expect(returned()).toBeLessThanOrEqual(before);
  };
  const cancelLast = async (): Promise<void> => {
    const invoices = invoicesOf(id);
    // A period can have more than one invoice, so all with the dates of the last one are taken.
    // Without invoices the filter never runs its callback, and nothing happens.
    const last = invoices.filter(
      ({ start_at, end_at }) => start_at === invoices.at(-1)!.start_at && end_at === invoices.at(-1)!.end_at,
    );
    // One payment keeps the whole period, so it is never cancelled by halves.
    if (last.some(({ payments }) => payments.length)) return;
    for (const { db_id } of last) expect(await ana.post(`/invoice/${db_id}/cancel`)).toMatchObject({ status: 200 });
  };
  const restore = async (): Promise<void> => {
    const { body } = await ana.get<{ revisions: { revision_key: string }[] }>(`/revision/lease?code=${stored().code}`);
    const revision = pick(body.revisions);
    if (revision) expect(await ana.post(`/revision/lease/${revision.revision_key}`)).toMatchObject({ status: 200 });
  };
  // Some lives begin with up to three invoices and are then turned into older records. A draw of
  // 3.4 gives three rounds (3.4, 2.4 and 1.4), and one of 1 or less gives none.
  if (random() < 0.3) {
    for (let months = random() * 4; months > 1; months--) {
      writeNextInvoice(services, database, stored(), '');
      await pay();
    }
    age(id);
  }
  // The limit is drawn again before each round. At least three events happen, and at most
  // thirteen.
  for (let i = 0; i < 3 + random() * 10; i++) {
    const event = random();
    // A branch that needs an active lease is passed over once it has ended, and the number falls
    // through to a later one. With 0.2, an active lease gets its next invoice, while an ended one
    // has a payment.
    const isOver = stored().status !== 'active';
    if (event < 0.1) payRefunds();
    else if (event < 0.35 && !isOver) writeNextInvoice(services, database, stored(), '');
    else if (event < 0.45 && !isOver) await endOn(dayWithin());
    else if (event < 0.65) await pay();
    else if (event < 0.75) await end();
    else if (event < 0.8) await restore();
    // A wrong click on "canceled" or "ended", corrected at once
    else if (!isOver) await (random() < 0.5 ? end() : endOn(dayWithin())).then(goOn);
    else if (event < 0.93) await goOn();
    else await cancelLast();
  }
  // The last event is always an end on a chosen day, because the expected price needs to know it.
  return end();
}

const LIVES = Array.from({ length: 60 }, (_, i) => i + 1);

it.each(LIVES)('charges what was agreed in life %d', async (seed) => {
  const { services } = server;
  const random = randomNumbers(seed * 7919);
  // Starts range from 1 January to 9 February 2026, so first periods of many lengths occur, in
  // months of 31 and 28 days.
  const start = addDays('2026-01-01', Math.floor(random() * 40));
  const id = await newLease(start);
  // Without the removal, `newLease` would pass over this home in later cases and could run out of
  // them.
  onTestFinished(() => void leaseRecords(services).remove(database, id));
  const last = await live(id, start, random);

  const invoices = invoicesOf(id);
  const charged = sumMoney(invoices.map(({ original_value }) => original_value));
  const rent = priceOf(start, last);
  // Rent and condominium cost the same for the days lived, and insurance and contract fee are due
  // in full. Ten days of January come to 2 * 2436 + 500 + 200 = 5572.
  expect(charged).toBe(sumMoney([2 * rent, 10 * 50, 200]));

  const shares = invoices.flatMap((invoice) => invoice.shares);
  expect(sumMoney(shares.map((share) => share.rent))).toBe(rent);
  const fee = sumMoney(shares.map((share) => share.fee));
  // The fee is worked out for each share, so rounding may add up to a few cents over a life.
  expect(fee).toBeCloseTo(rent / 10, 1);
  const books = invoices.flatMap(({ db_id }) => transactionsOfInvoice(services, database, db_id));
  const bills = books.flatMap(({ description, value }) => (description === CONDOMINIUM.description ? value : []));
  // Payouts are left out, since they hand over what was earned before and would take it off again.
  const earned = invoices
    .flatMap(({ db_id }) => entriesOfInvoice(services, database, db_id))
    .flatMap((entry) => (isPayout(entry) ? [] : entry.value));
  // The landlord bears the days of the months' bills on which nobody lived there.
  expect(sumMoney([...earned, fee, ...bills])).toBe(toCents(2 * rent));

  const paid = sumMoney(invoices.flatMap(({ payments }) => payments.map(({ value }) => value)));
  // Fine and interest are set to 0, because overdue invoices would otherwise owe more than was
  // charged.
  const open = sumMoney(
    invoices.filter(isOpen).map((invoice) => owedOn({ ...invoice, fine_percent: 0, interest_percent: 0 }, agencyDay())),
  );
  // Money given back is an expense in the cash book, found by the start of its description, and
  // comes off what was paid.
  const refunds = sumMoney(
    books.map(({ transaction_type, description, value }) =>
      transaction_type === 'expense' && description.startsWith('Devolução') ? value : 0,
    ),
  );
  expect(sumMoney([paid, open, -refunds])).toBe(charged);
});

/**
 * Both extras are charged once for a stay, 220 + 150 = 370 in all. Only this one is expected to
 * leave a bill in the cash book.
 */
const CLEANING = fillLeaseItem({
  description: 'Limpeza',
  value: 220,
  behavior: 'charge_tenant_and_real_estate_manage',
});
const LINEN = fillLeaseItem({ description: 'Roupa de cama', value: 150 });

/** Turns a stay and its invoices into records of a version whose lines didn't say what they are for. */
function makeOlder(id: number): void {
  const { services } = server;
  const items = leaseRecords(services)
    .get(database, id)!
    .items.map(({ id: _, ...item }) => item);
  leaseRecords(services).update(database, id, { items });
  for (const { db_id, items: lines } of invoicesOf(id))
    invoiceRecords(services).update(database, db_id, { items: lines.map(({ covers: _, ...line }) => line) });
  // As in `age`, the mark is removed after the records are stripped and before the upgrade runs.
  services.documents.delete('upgrades', 'stay-lines');
  coverOlderLines(services);
}

it.each(LIVES)('charges the price of the nights that guests stay in life %d', async (seed) => {
  const { services } = server;
  const random = randomNumbers(seed * 104_729);
  const leases = leaseRecords(services);
  const [some] = leases.all(database, { stay: true, status: 'active' });
  // No other guests are in the home then.
  const start = addDays(agencyDay(), 400);
  // The price is split into one or two installments, 2800 or twice 1400.
  const parts = 1 + Math.floor(random() * 2);
  const installments = Array.from({ length: parts }, (_, i) => ({
    ...{ value: 2800 / parts, due_date: addDays(agencyDay(), 5 + i), description: '', invoice_id: null },
  }));
  // An existing stay serves as the pattern. The new one has ten nights at 280 each and counts as
  // not yet invoiced, so its first save in the form has to bill it.
  const { db_id: id } = leases.insert(database, {
    ...some!,
    ...{ start_at: `${start}T14:00:00.000Z`, end_at: `${addDays(start, 10)}T12:00:00.000Z`, value: 2800 },
    ...{ code: `stay ${seed}`, has_invoice: false, irrf: false, items: withIds([CLEANING, LINEN]) },
    vacation_rental_receipt_option: { method: 'installments', installments },
  });
  onTestFinished(() => void leases.remove(database, id));
  const stored = (): StoredLease => leases.get(database, id)!;
  /** Guests who leave early. With "Sim", the end of the stay moves to that day, too. */
  const leave = async (): Promise<number> => {
    // From 0 to 10 nights. With 0 the end of the stay can't move along, as it would fall before
    // its own start at 14:00.
    const nights = Math.floor(random() * 11);
    const last = addDays(start, nights);
    const isMoved = nights > 0 && random() < 0.5;
    await cancel(id, last, 1, (lease) => (isMoved ? withEnd(lease, `${last}T09:30:00.000Z`, true) : {}));
    return nights;
  };
  const billed = (): number => sumMoney(invoicesOf(id).map(({ original_value }) => original_value));
  /** A user cancels an invoice, replaces it by a copy, or lowers its rent. */
  const changeInvoice = async (): Promise<void> => {
    // Only open invoices without payments and above zero are changed. If there are none, the
    // fallback below leaves `db_id` undefined and the step does nothing.
    const open = invoicesOf(id).filter((one) => isOpen(one) && !one.payments.length && one.original_value > 0);
    const { db_id } = open[Math.floor(random() * open.length)] ?? {};
    if (!db_id) return;
    const { body: invoice } = await ana.get<Invoice>(`/invoice/${db_id}`);
    const act = random();
    if (act < 0.3) {
      const rent = rentItemOf(invoice.items);
      // The rent line is found by identity, so other lines with the same text stay as they are.
      // Subtracting a tenth of the absolute value lowers negative lines, too: 1400 becomes 1260,
      // and -1400 becomes -1540.
      const items = invoice.items.map((line) =>
        line === rent ? { ...line, value: toCents(line.value - Math.abs(line.value) / 10) } : line,
      );
      expect(await ana.post(`/invoice/${db_id}`, { ...invoice, items })).toMatchObject({ status: 200 });
      return;
    }
    expect(await ana.post(`/invoice/${db_id}/cancel`)).toMatchObject({ status: 200 });
    // Below 0.7 a copy takes the place of the cancelled invoice. Above that nothing does, and the
    // amount is waived.
    if (act < 0.7) expect(await ana.post('/invoices', duplicateOf(invoice))).toMatchObject({ status: 200 });
  };
  const isOlder = random() < 0.3;
  for (let i = 0; i < 2 + random() * 8; i++) {
    if (random() < 0.2) await changeInvoice();
    const event = random();
    if (event < 0.4) {
      // Read before the save, which may write the first invoices. Only right after those are the
      // records made older.
      const isFirst = !stored().has_invoice;
      await saveInForm(ana, id, { status: 'active' });
      if (isFirst && isOlder) makeOlder(id);
    } else if (event < 0.7) {
      const open = invoicesOf(id).filter(isOpen);
      const invoice = open[Math.floor(random() * open.length)];
      if (!invoice) continue;
      const value = random() < 0.5 && !invoice.payments.length ? Math.round(invoice.original_value / 2) : undefined;
      const body = { paid_at: agencyDay(), ...(value && { value }) };
      expect(await ana.post(`/invoice/${invoice.db_id}/pay-off`, body)).toMatchObject({ status: 200 });
    } else if (event < 0.85 && stored().status === 'active') {
      // Prices go from 2600 to 3000 in steps of 100.
      const value = 2800 + Math.round(random() * 4 - 2) * 100;
      await saveInForm(ana, id, { value });
    } else if (event < 0.9) await saveInForm(ana, id, { status: 'ended' });
    else await leave();
  }
  // Whatever the events have left behind, the stay is active again before the guests leave, so the
  // nights that count are those of this last departure.
  await saveInForm(ana, id, { status: 'active' });
  let nights = await leave();
  // A wrong click, or guests who come after all
  if (random() < 0.5) {
    await saveInForm(ana, id, { status: 'active' });
    nights = 10;
  }
  const invoices = invoicesOf(id);
  const { value, management_fee, status } = stored();
  // The price is for ten nights. With 2800 and 4 nights the rent is 1120, and with the extras 1490
  // is billed. Without a single night nothing is due, not even the cleaning.
  const rent = (value * nights) / 10;
  expect(sumMoney(invoices.map(({ original_value }) => original_value))).toBe(nights && rent + 370);
  const shares = invoices.flatMap((invoice) => invoice.shares);
  const earned = sumMoney(shares.flatMap((share) => [share.rent, share.items, -share.fee]));
  expect(earned).toBeCloseTo(rent * (1 - management_fee.percent / 100), 1);
  const entries = invoices.flatMap(({ db_id }) => entriesOfInvoice(services, database, db_id));
  // The landlord's book must show exactly what the shares gave, with payouts counted as 0.
  expect(sumMoney(entries.map((entry) => (isPayout(entry) ? 0 : entry.value)))).toBe(earned);
  const books = invoices.flatMap(({ db_id }) => transactionsOfInvoice(services, database, db_id));
  const bills = books.filter(({ description }) => description === CLEANING.description);
  // The cleaning is booked once in total, no matter how many invoices were cancelled or copied.
  expect(sumMoney(bills.map((bill) => bill.value))).toBe(nights ? CLEANING.value : 0);

  // Whatever users have waived, another night costs its price.
  for (let i = 0; status === 'active' && i < 3; i++) {
    await changeInvoice();
    // Taken after the user's change, so the sum must grow by exactly one night. It would grow by
    // more if the save billed a waived amount again.
    const before = billed();
    await saveInForm(ana, id, ({ value, duration }) => ({ value: value + 280, duration: duration + 1 }));
    expect(billed()).toBe(toCents(before + 280));
  }
});
