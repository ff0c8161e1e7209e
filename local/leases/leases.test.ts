/*
 * Runs the lease area against a test server: leases are created, changed, listed and removed over
 * HTTP as users with different rights, then checked through the answers, the stored records and
 * the histories. One server and one database serve the whole run, so a lease that one test leaves
 * behind is still there for the next. Invoices go to a hook that collects them in `written`, which
 * is emptied before each test. Some tests write a state straight to the records first and then let
 * the billing functions or the routes work on it.
 */
import { addDays, addMonths, lastOfMonth } from '#core/dates/day';
import { percentOf, sumMoney, toCents } from '#core/money/money';
import { contactRecords, phonesOf, type StoredContact } from '#local/contacts/contact-records';
import { agencyDay } from '#local/settings/agency-day';
import { integrationOf, saveIntegration } from '#local/integrations/entries';
import { propertyRecords, type StoredProperty } from '#local/properties/property-records';
import { historyOf } from '#local/timeline/history';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';
import { fillLease, type Lease, type LeaseTenant, type ManagementFee } from '#leases/lease';
import type { LeaseList } from '#leases/lease-answers';
import { fillLeaseInsurance } from '#leases/lease-guarantee';
import { fillLeaseItem } from '#leases/lease-item';
import { writeDueInvoices, writeNextInvoice } from './billing/invoice-writing.ts';
import { nextReadjustment } from '#leases/readjustment-day';
import { leaseRecords, type StoredLease } from './lease-records.ts';
import { type LeaseInvoice, nextInvoiceOf, pastInvoicesOf } from './billing/next-invoice.ts';
import { accumulatedIn, readjustLease } from './billing/readjustment.ts';
import { writesInvoices } from './lease-hooks.ts';

const database = 'serra-azul';
/**
 * Read once while the file loads, so the start, end and due dates derived from it agree with each
 * other throughout a run.
 */
const today = agencyDay();
let server: TestServer;
let leticia: TestClient;
/**
 * Invoices in the order in which billing handed them to the hook. Tests read periods, rents,
 * totals and fees from here.
 */
const written: LeaseInvoice[] = [];

beforeAll(async () => {
  server = await startTestServer();
  leticia = server.as('leticia');
  // The returned string becomes the invoice's id. `push` gives the new length, so ids run '1', '2'
  // and so on from the last time the list was emptied; the test of the stay in installments
  // expects just these.
  writesInvoices.set(server.services, (_, invoice) => String(written.push(invoice)));
});
afterAll(() => server.close());
// Emptying the list also restarts the ids at '1'. `void` keeps the callback from returning the
// removed invoices to the test runner.
beforeEach(() => void written.splice(0));

const leases = (): ReturnType<typeof leaseRecords> => leaseRecords(server.services);
/**
 * Reads the record directly, while `read` below gets the view that the API gives out. That route
 * also runs due readjustments before it answers, so a call of `read` can itself change the stored
 * lease.
 */
const stored = (id: string | null): StoredLease => leases().get(database, id!)!;
const read = async (id: string | null): Promise<Lease> => (await leticia.get<Lease>(`/lease/${id}`)).body;

/** An available home and a contact who can rent it. */
function parties(): { home: StoredProperty; tenant: LeaseTenant } {
  // Takes the first home that no lease refers to, so a home is passed over once a test has created
  // a lease for it. The single owner matters to tests that look at `owners[0]`.
  const home = propertyRecords(server.services)
    .all(database, { status: 'available', active: true, for_rent: true, vacation: false, building: false })
    .find((property) => !leases().count(database, { property: property.db_id }) && property.owners.length === 1)!;
  // Needs at least ten people with the tag 'renter', as the tenth is taken. The tenant carries
  // just an id, a type and the payer flag; name and document are left for the server to fill in.
  const { db_id } = contactRecords(server.services).all(database, { type: 'person', tags: { has: 'renter' } })[9]!;
  return { home, tenant: { db_id: String(db_id), type: 'person', payer: true } as LeaseTenant };
}

/**
 * A valid lease over 30 months at 3,000, in which `more` comes last and so overrides the defaults.
 * `parties()` runs even if the caller brings a property of its own, so a free home has to exist in
 * that case too.
 */
function newLease(more: Partial<Lease> = {}): Lease {
  const { home, tenant } = parties();
  const property = { db_id: String(home.db_id), owners: [] };
  return fillLease({
    start_at: today,
    end_at: addMonths(today, 30),
    value: 3000,
    tenants: [tenant],
    property,
    ...more,
  });
}

/**
 * Doesn't check the status, so that the same helper serves the tests of refusals, which read
 * `message` from the body.
 */
const create = async (
  more: Partial<Lease> & { owners?: object[] } = {},
): Promise<{ status: number; body: { db_id: string; code: string; message?: string } }> =>
  leticia.post('/leases', newLease(more));

it('stores a lease, marks its property as rented, and writes their histories', async () => {
  // The sent lease carries an item 'IRRF - antigo', yet the stored one is expected with `items:
  // []`: an item like this isn't taken over from a client.
  const lease = newLease({
    items: [
      {
        ...fillLease().items[0]!,
        description: 'IRRF - antigo',
        value: -9,
        behavior: 'credit_tenant_and_charge_landlord',
      },
    ],
  });
  const { body } = await leticia.post<{ db_id: string; code: string }>('/leases', lease);
  const saved = await read(body.db_id);
  expect(saved).toMatchObject({
    code: body.code,
    status: 'active',
    value: 3000,
    items: [],
    has_invoice: false,
    next_invoice_start_at: today,
  });
  // The first period ends with the calendar month, however late in the month the lease starts.
  // Later periods then begin on the first.
  expect(saved.next_invoice_end_at).toBe(lastOfMonth(today));
  // The lease was sent with `owners: []` and a tenant without a document. Both are present in the
  // answer because the server took them from the property and the contact.
  const [tenant, owner] = [saved.tenants[0]!, saved.property!.owners[0]!];
  expect(tenant).toMatchObject({ payer: true, cpf: expect.stringMatching(/\d/) as string });
  expect(owner.landlord_account_id).toMatch(/^\d+$/);
  const home = Number(saved.property!.db_id);
  expect(propertyRecords(server.services).get(database, home)!.status).toBe('rented');
  // One change of status is written to three histories. The entry with this lease's code has to
  // stand first in each, even if the home or the tenant had entries before.
  for (const [kind, id] of [
    ['property', home],
    ['person', tenant.db_id],
    ['lease', body.db_id],
  ] as const)
    expect(historyOf(server.services, database, kind, id)[0]).toMatchObject({
      type: 'lease_status',
      details: { status: 'active', lease_code: body.code },
    });
  expect((await server.as('ana').delete(`/property/${home}`)).body).toEqual({ message: 'property_has_lease_error' });

  // Ending a lease frees its home and stops billing, so the next period becomes null, but the
  // owner stays on the ended lease. No invoice was written for it, so it can still be deleted
  // afterwards.
  await leticia.post(`/lease/${body.db_id}`, { ...saved, status: 'ended' });
  expect(propertyRecords(server.services).get(database, home)!.status).toBe('available');
  expect(await read(body.db_id)).toMatchObject({
    status: 'ended',
    next_invoice_start_at: null,
    property: { owners: [{ id: owner.id }] },
  });
  expect((await leticia.delete(`/lease/${body.db_id}`)).status).toBe(200);
  expect((await leticia.get(`/lease/${body.db_id}`)).status).toBe(404);
});

// Each row alters the valid lease from `newLease` and names the message that must come back. The
// alterations are functions because the table is built before `beforeAll` has started the server;
// calling `leases()` or `parties()` at that point would fail.
it.each<[string, () => Partial<Lease>]>([
  [
    'Property not available',
    () => ({
      property: {
        db_id: String(leases().all(database, { status: 'active', stay: false })[0]!.property_id),
        owners: [],
      },
    }),
  ],
  ['Property not available', () => ({ property: null })],
  ["Params 'end_at' is invalid", () => ({ end_at: 'logo' })],
  ['CPF/CNPJ is required', () => ({ tenants: [] })],
  [
    'Beneficiary bank account is required',
    () => ({
      onlending: { ...fillLease().onlending, onlending_type: 'automatic_on_receipt' },
      beneficiaries: [{ ...parties().tenant, percent: 100, bank_data: null, split_pix: null }],
    }),
  ],
  [
    'installment due date must be greater than current date',
    () => ({
      status: 'canceled',
      termination: {
        ...fillLease().termination,
        installments: [{ value: 9, due_date: today, description: '', invoice_id: null }],
      },
    }),
  ],
])('refuses a lease: %s', async (message, more) => {
  // For the last row this means that an installment due today is refused as well: its date has to
  // lie after today.
  expect((await create(more())).body).toMatchObject({ message });
});

it('refuses a vacation rental on days that are taken', async () => {
  // Asks for exactly the days of a stored active stay at the same property, so the periods overlap
  // in full. `held_by` in the answer tells the client what occupies the days.
  const stay = leases().all(database, { stay: true, status: 'active' })[0]!;
  const property = { db_id: String(stay.property_id), owners: [] };
  const { body } = await create({
    lease_type: 'vacation_rental',
    property,
    start_at: stay.start_at,
    end_at: stay.end_at,
  });
  expect(body).toMatchObject({ message: 'Property unavailable in this date', held_by: { kind: 'stay' } });
});

it('creates the next invoice at once on request, and the others on their day', async () => {
  // 'Condomínio' is to be billed three times, 'Chave' once. Together they show how an item
  // advances or drops out as invoices are written.
  const items = [{ ...newItem('Condomínio', 400), recurrent: true, repeat_total: 3 }, newItem('Chave', 50)];
  const { body } = await create({
    start_at: '2026-01-10',
    end_at: '2028-07-09',
    items,
    next_invoice: 'generate_now',
    next_invoice_generate_days_before: 10,
  });
  // 3,000 × 22 / 31 + 400 + 50
  expect(written).toMatchObject([
    { start: '2026-01-10', end: '2026-01-31', due: today, rent: 2129.03, total: 2579.03, lease: { code: body.code } },
  ]);
  // Writing the invoice moved the lease on: the next period starts on February 1, the repeated
  // item stands at 2 of 3, and the single item is gone because it has been billed.
  expect(stored(body.db_id)).toMatchObject({
    has_invoice: true,
    next_invoice_start_at: '2026-02-01',
    items: [{ description: 'Condomínio', repeat_index: 2 }],
  });

  // One call catches up on several months, writing February, March and April in order. May isn't
  // expected yet on April 26, although this lease has its invoices written 10 days ahead.
  writeDueInvoices(server.services, database, '2026-04-26');
  // The call covers the whole database, so invoices of other leases can land in `written` too. The
  // code picks out those of this lease.
  const own = written.filter((invoice) => invoice.lease.code === body.code).map(({ start, total }) => [start, total]);
  // February and March are 3,000 + 400 = 3,400. March has the third and last repeat of the 400, so
  // April falls back to the bare rent of 3,000.
  expect(own).toEqual([
    ['2026-01-10', 2579.03],
    ['2026-02-01', 3400],
    ['2026-03-01', 3400],
    ['2026-04-01', 3000],
  ]);
  // The same four periods come back with the latest first, the reverse of the order of writing. A
  // lease with invoices can't be deleted any more.
  const past = pastInvoicesOf(server.services, database, stored(body.db_id));
  expect(past.map((invoice) => invoice.start)).toEqual(['2026-04-01', '2026-03-01', '2026-02-01', '2026-01-10']);
  expect((await leticia.delete(`/lease/${body.db_id}`)).body).toEqual({ message: 'lease_delete_error_invoice' });
});

/**
 * Gives a single charge to the tenant; the caller above spreads the result and overrides the
 * repeat fields. The cast lets it pass without the remaining fields of the type.
 */
function newItem(description: string, value: number): Lease['items'][number] {
  return {
    description,
    value,
    behavior: 'charge_tenant',
    recurrent: false,
    repeat_index: 1,
    repeat_total: 1,
  } as Lease['items'][number];
}

it('skips a rent that was billed elsewhere, and bills a stay in installments', async () => {
  // The lease began in 2025 and is entered while it runs, so the months since then must not be
  // billed here.
  const { body } = await create({ in_progress: true, start_at: '2025-03-01', next_invoice: 'not_generate' });
  expect(written).toEqual([]);
  // Compares text with a prefix such as '2026-05-'. '2026-05-01' is greater because it's longer
  // with the same beginning, while '2026-04-01' is smaller. So the next period starts in the
  // current month or later.
  expect(stored(body.db_id).next_invoice_start_at! > today.slice(0, 8)).toBe(true);

  // The stay needs more than one installment, or there would be nothing to split. The expected
  // values below fit a stay with two.
  const stay = leases()
    .all(database, { stay: true, status: 'active' })
    .find((one) => one.vacation_rental_receipt_option.installments.length > 1)!;
  // The 100 is the price for the whole stay, divided by three repeats. There are just two
  // installments, so the first invoice takes 33.33 and the last takes the other two thirds, 66.67.
  const cleaning = fillLeaseItem({ description: 'Limpeza', value: 100, recurrent: true, repeat_total: 3 });
  await leticia.post(`/lease/${stay.db_id}`, { items: [cleaning], next_invoice: 'generate_now' });
  expect(written.map((invoice) => invoice.items[0]!.value)).toEqual([33.33, 66.67]);
  // The invoices have to add up to the stay plus the cleaning to the cent, so no rounding
  // difference may get lost in the split.
  expect(sumMoney(written.map((invoice) => invoice.total))).toBe(stay.value + 100);
  // Each installment keeps the id of its invoice, here the ids that the hook gave out.
  expect(stored(String(stay.db_id)).vacation_rental_receipt_option.installments.map((one) => one.invoice_id)).toEqual([
    '1',
    '2',
  ]);
});

it('takes the fee on the first rent after the rent-free months', () => {
  const behavior = 'credit_tenant_and_charge_landlord' as const;
  // Three times 3,000 is more than the tenant owes in a shortened first month, so the credit has
  // to carry over into later invoices. That is what this item tests.
  const grace = { behavior, value: -3000, recurrent: true, repeat_total: 3, charge_management_fee: true };
  const [some] = leases().all(database, { status: 'active', stay: false });
  // Rewrites a stored lease so that the sums don't depend on the current day. Without a previous
  // invoice and with no next period set, billing begins at `start_at`, which leaves 18 of
  // January's 31 days.
  let lease = leases().update(database, some!.db_id, {
    ...{ start_at: '2026-01-14', indeterminate: true, first_rental_in_next_invoice: false, irrf: false },
    ...{ has_invoice: false, in_progress: false, next_invoice_start_at: null, value: 3000, readjustments: [] },
    items: [fillLeaseItem(grace)],
    management_fee: { ...fillLease().management_fee, percent: 10, first_rent_percent: 100, first_rent_value: 3000 },
    first_rental_installment: [],
  })!;
  // Each call returns the lease as its invoice left it, with the next period and the remaining
  // credit. The following call has to work on that one, not on the lease from before.
  for (let month = 0; month < 5; month++) lease = writeNextInvoice(server.services, database, lease, '');
  // 9,000 are waived: 3,000 × 18 / 31 = 1,741.94 of January, 2 × 3,000, and 1,258.06 of April. From May on 10 % of 3,000
  expect(written.map(({ rent, total, fee }) => [rent, total, fee])).toEqual([
    [1741.94, 0, 0],
    [3000, 0, 0],
    [3000, 0, 0],
    [3000, 1741.94, 3000],
    [3000, 3000, 300],
  ]);
  // Writes the old fields back, because the tests that follow read the same database.
  leases().update(database, some!.db_id, some!);
});

it('bills the end of a lease in the installments that a user has chosen', async () => {
  const items = [fillLeaseItem({ description: 'Multa rescisória', value: 1000 })];
  // The fee on the first rent is split in two: 300 already belongs to an invoice, 700 is still
  // open.
  const parts = [
    { value: 300, invoice_id: '1' },
    { value: 700, invoice_id: null },
  ];
  const { body } = await create({ items, first_rental_installment: parts });
  // Both installments carry the value 1, which isn't the amount to be billed. What is due at the
  // end, the item of 1,000, is shared out between them.
  const installments = [40, 70].map((days) => ({
    ...{ value: 1, due_date: addDays(today, days), description: 'Rescisão', invoice_id: null },
  }));
  // Moving out today without proportional days keeps rent out of the final sum, so 1,000 / 2 = 500
  // falls on each installment.
  const end = { move_out_date: today, calculate_proportional_days: false, installments };
  const termination = { ...fillLease().termination, ...end };
  await leticia.post(`/lease/${body.db_id}`, { ...(await read(body.db_id)), status: 'canceled', termination });
  expect(written).toMatchObject(installments.map(({ due_date }) => ({ due: due_date, total: 500 })));
  // The rest of the fee on the first rent
  expect(written.map((invoice) => invoice.fee_terms.amount)).toEqual([350, 350]);
  // Saving the canceled lease again must not bill its end a second time.
  await leticia.post(`/lease/${body.db_id}`, await read(body.db_id));
  expect(written).toHaveLength(2);
  // Making the lease active again clears the installments of its termination, so they can't be
  // taken for a later end.
  await leticia.post(`/lease/${body.db_id}`, { ...(await read(body.db_id)), status: 'active' });
  expect((await read(body.db_id)).termination.installments).toEqual([]);
});

it('continues as a new lease if the landlords of a lease with invoices change', async () => {
  // The invoice matters: it makes this a lease that already has billing under its present
  // landlord.
  const { body } = await create({ next_invoice: 'generate_now' });
  const before = await read(body.db_id);
  const [one, other] = contactRecords(server.services).all(database, {
    type: 'person',
    tags: { has: 'property-owner' },
  });
  // Two contacts with equal halves make up the full 100 percent. The new owners are sent in a
  // field of their own next to `property`, which still names the old one.
  const owners = [one!, other!].map((owner) => ({ id: String(owner.db_id), percentage: 50 }));
  const answer = await server.as('ana').post<{ db_id: string }>(`/lease/${body.db_id}`, { ...before, owners });
  expect(answer.body.db_id).not.toBe(body.db_id);
  // The old lease ends and keeps its landlord. The new one has no invoices yet but takes over
  // `next_invoice_start_at`, so no month is billed twice or left out between the two.
  expect(await read(body.db_id)).toMatchObject({
    status: 'ended',
    property: { owners: [{ id: before.property!.owners[0]!.id }] },
  });
  const after = await read(answer.body.db_id);
  expect(after).toMatchObject({
    status: 'active',
    has_invoice: false,
    next_invoice_start_at: before.next_invoice_start_at,
  });
  expect(after.property!.owners.map((owner) => owner.id)).toEqual(owners.map((owner) => owner.id));
});

it('readjusts the rent after a year', async () => {
  const index = { name: 'IGP-M', db_id: '1' };
  // Puts the start 25 months and a day back, so the yearly dates after 12 and 24 months have
  // passed and the one after 36 hasn't.
  const start_at = addDays(addMonths(today, -25), -1);
  const terms = { start_at, last_annual_readjustment_at: start_at, annual_readjustment: index };
  const management_fee: ManagementFee = { ...fillLease().management_fee, percent: 10, value: 300 };
  const { body } = await create({ ...terms, management_fee });
  // `accumulatedIn` gives percent, hence the division: 5 would become 0.05.
  const [first, second] = [12, 24].map((months) => accumulatedIn('IGP-M', addMonths(start_at, months)) / 100);
  const { value, initial_value, management_fee: fee } = await read(body.db_id);
  // The first rent stays on record as 3,000, while the fee's value follows the current rent at 10
  // %.
  expect([initial_value, fee.value]).toEqual([3000, percentOf(value, 10)]);
  // The second readjustment applies to the rent that the first one had already raised, so the
  // factors are multiplied. The comparison is loose because amounts are rounded to cents.
  expect(value).toBeCloseTo(3000 * (1 + first!) * (1 + second!), 1);
  const changes = historyOf(server.services, database, 'lease', body.db_id).filter(
    (entry) => entry.details['title'] === 'lease_readjusted',
  );
  expect(changes).toHaveLength(2);
  // No invoice has been written, so the next one is still for the period at the start, 25 months
  // ago, and has the rent from before both readjustments.
  expect(nextInvoiceOf(server.services, database, stored(body.db_id))!.rent).toBeLessThan(3000.01);
  // A lease entered while it runs keeps the rent that was typed: the two past dates don't raise
  // it, and the next readjustment comes after 36 months.
  const running = (await create({ ...terms, in_progress: true })).body.db_id;
  expect([(await read(running)).value, nextReadjustment(stored(running))]).toEqual([3000, addMonths(start_at, 36)]);
  // The lease ends before the next readjustment.
  const ends = { ...stored(running), indeterminate: false, end_at: addMonths(start_at, 35) };
  expect(nextReadjustment(ends)).toBeNull();
  // The readjustment falls within the next period, which still has the old rent unless a user types another one.
  const lease = await read(body.db_id);
  // The change lies five days into the next period. From 2,400 to 3,000 is 25 %, so index, percent
  // and amounts fit together.
  const change = { day: addDays(lease.next_invoice_start_at!, 5), index: 'IGP-M', percent: 25, from: 2400, to: 3000 };
  const changed = { value: 3000, has_invoice: true, readjustments: [change] };
  leases().update(database, body.db_id, changed);
  const { next_invoice_value } = await read(body.db_id);
  // The wizard's preview gets the unsaved form together with the code of the lease and has to
  // arrive at the same rent as the stored lease.
  const ask = { ...lease, ...changed, lease_code: lease.code };
  const preview = await leticia.post<{ next_invoice_value: number }>('/lease/calculate?type=invoice', ask);
  expect(preview.body.next_invoice_value).toBe(next_invoice_value);
  await leticia.post(`/lease/${body.db_id}`, { value: 3100 });
  const rent = nextInvoiceOf(server.services, database, stored(body.db_id))!.rent;
  // A typed rent replaces the 2,400 that the period would still have had. The test compares the
  // ratio, 3,100 / 2,400, so the number of days in the period doesn't matter.
  expect(rent / next_invoice_value!).toBeCloseTo(3100 / 2400, 4);
});

it('bills a new rent from the next invoice on', async () => {
  // The first rent is 2,500 and the current one 3,000. The expected factor below, 3,300 / 3,000 =
  // 1.1, shows that billing starts from the current one.
  const { body } = await create({ in_progress: true, start_at: addMonths(today, -35), initial_value: 2500 });
  const { code } = stored(body.db_id);
  const next = async (): Promise<number | null> => (await read(body.db_id)).next_invoice_value;
  const before = (await next())!;
  const ask = { ...(await read(body.db_id)), value: 3300, lease_code: code };
  const preview = await leticia.post<{ next_invoice_value: number }>('/lease/calculate?type=invoice', ask);
  await leticia.post(`/lease/${body.db_id}`, { value: 3300 });
  // Preview and saved lease must agree. Scaling the earlier amount instead of expecting 3,300 also
  // holds if the next period is shorter than a month.
  expect([preview.body.next_invoice_value, await next()]).toEqual([toCents(before * 1.1), toCents(before * 1.1)]);

  // The rent is agreed for the yearly date, so no index comes on top.
  const day = `${addMonths(today, 1).slice(0, 8)}01`;
  const end = lastOfMonth(day);
  leases().update(database, body.db_id, {
    ...{ next_invoice_start_at: day, next_invoice_end_at: end, next_invoice_due_date: end, readjustments: [] },
    ...{ last_annual_readjustment_at: addMonths(day, -12), annual_readjustment: { name: 'IGP-M', db_id: '1' } },
  });
  expect(nextReadjustment(stored(body.db_id))).toBe(day);
  // The user changes the rent while a readjustment is due on `day`. That readjustment then leaves
  // the 3,400 as they are but still counts as done, so the next one moves on by 12 months.
  await leticia.post(`/lease/${body.db_id}`, { value: 3400 });
  expect(readjustLease(server.services, database, stored(body.db_id), day).value).toBe(3400);
  expect(nextReadjustment(stored(body.db_id))).toBe(addMonths(day, 12));
});

it('protects a bank account that a lease pays into', async () => {
  // Picks a running lease whose first beneficiary has a bank account, as the refusal depends on
  // that link.
  const lease = leases()
    .all(database, { status: 'active', stay: false })
    .find((one) => one.beneficiaries[0]?.bank_account)!;
  const { id } = lease.beneficiaries[0]!;
  const contact = { bank_data: [{ id: '1', action: 'DELETE' }] };
  expect((await leticia.post(`/person/${id}`, { person: contact })).body).toEqual({
    message: 'Bank account is linked to a lease',
  });
  // The person may be paid by several leases, so each that isn't over gives up its beneficiaries
  // before the second attempt to delete the account.
  for (const one of leases().all(database, { payees: { has: String(id) }, over: false }))
    await leticia.post(`/lease/${one.db_id}`, { status: 'suspended', beneficiaries: [] });
  expect((await leticia.post(`/person/${id}`, { person: contact })).status).toBe(200);
});

it('lists and searches leases', async () => {
  const list = async (query: string): Promise<LeaseList> => (await leticia.get<LeaseList>(`/leases${query}`)).body;
  // Without a query the list fits on one page, so the total can be compared with the sum over the
  // leases it returns.
  const usual = await list('');
  // One of them has a rent that was agreed for later.
  expect(usual.leases.length).toBe(usual.count);
  expect(usual.value_total).toBe(sumMoney(usual.leases.map((lease) => lease.value)));
  // The cursor of the first page fetches the second. The sum is right only while the leases fit on
  // two pages, and leases left by the tests above may count too.
  const all = await list('?smart_list=all');
  const more = await list(`?smart_list=all&cursor=${all.cursor}`);
  expect(all.leases.length + more.leases.length).toBe(all.count);

  const names = async (query: string): Promise<string[]> =>
    (await list(`/search?${query}`)).leases.map((lease) => lease.tenants[0]!.name);
  // An empty `search_type` searches across names, documents and phone numbers. URLSearchParams
  // takes care of spaces and punctuation in the text.
  const find = (search_text: string, search_type = ''): string =>
    new URLSearchParams({ search_text, search_type }).toString();
  const named = (search: string): StoredContact => contactRecords(server.services).page(database, { search }).rows[0]!;
  const [helena, caio] = [named('helena prado'), named('caio ferreira')];
  // The number is reduced to digits, so the search has to match it without the punctuation it's
  // stored with.
  const phone = phonesOf(caio)[0]!.number.replace(/\D/g, '');
  // Several ways to find the same tenant: by part of the name, by document with and without
  // punctuation, by phone, by address and together with an owner. The query is passed as the
  // message, so a failure tells which one it was.
  for (const query of [
    find('ferreira', 'tenants.fullname'),
    find('862.883.667-57', 'tenants.cpf'),
    find('86288366757'),
    find(phone),
    find('Capote Valente', 'property.address'),
    find('caio ferr'),
    `owner_id=${helena.db_id}&${find('caio ferr')}`,
  ])
    expect(await names(query), query).toEqual(['Caio Ferreira']);
  // Searching for the owner's document must give the same leases as the filter by the owner's id.
  expect(await names(find('52998224725', 'owners.cpf_cnpj'))).toEqual(await names(`owner_id=${helena.db_id}`));
  // Filters have to match together: a tenant's name doesn't help if the owner is another, and a
  // name isn't found in the field for company documents.
  for (const query of [`owner_id=${helena.db_id}&${find('luiza')}`, find('ferreira', 'tenants.cnpj')])
    expect(await names(query), query).toEqual([]);
  expect((await server.as('bruno').get('/leases')).status).toBe(403);
});

it('quotes and hires insurances, and passes on refusals', async () => {
  const { services } = server;
  const { home } = parties();
  const quote = {
    lease_value: 3000,
    safe_start_at: today,
    safe_end_at: addMonths(today, 30),
    tenant_document: '862.883.667-57',
  };
  const bruno = server.as('bruno');
  // The switched-off integration is tested first. Its message reaches the client as it is, and the
  // same quote succeeds once the integration is active.
  saveIntegration(services, database, 'migraSeguros', { active: false });
  expect((await bruno.post('/lease/calculate?type=guarantee', quote)).body).toEqual({
    message: 'migraseguros_not_enabled!',
  });
  saveIntegration(services, database, 'migraSeguros', { active: true });
  expect(integrationOf(services, database, 'migraSeguros')?.active).toBe(true);
  expect((await bruno.post('/lease/calculate?type=guarantee', quote)).body).toMatchObject({
    simulated: true,
    payment_options: [{ recurrent_total: 1 }, {}, {}],
  });
  // The same tenant at ten times the rent is turned down, and the reason comes back in the body
  // for the user to read.
  expect((await bruno.post('/lease/calculate?type=guarantee', { ...quote, lease_value: 30_000 })).body).toEqual({
    message: 'Recusado pela Análise de Risco',
  });

  // The first insurance claims an id and an active status that no hiring has given it. Both are
  // dropped on saving, so a lease can't pretend to be insured.
  const insurances = [
    fillLeaseInsurance({ description: 'Antigo', insurance_id: 'forged', status: 'active' }),
    fillLeaseInsurance({ source: 'migra' }),
  ];
  const { body } = await create({ insurances, property: { db_id: String(home.db_id), owners: [] } });
  expect(stored(body.db_id).insurances[0]).toMatchObject({ insurance_id: null, status: '' });
  // `index_to_save` counts from zero, so the policy goes into the second insurance of the lease.
  const hire = {
    lease_id: body.db_id,
    insurance_type: 'fire_insurance',
    index_to_save: 1,
    installments_number: 11,
    installment_value: 24.5,
  };
  // Hiring also adds the charge to the lease: 24.50 repeated 11 times, without a separate request
  // for the item.
  const { insurance_id } = (await leticia.post<{ insurance_id: string }>('/lease/hire', hire)).body;
  const hired = await read(body.db_id);
  expect(hired.insurances[1]).toMatchObject({ insurance_id, status: 'active' });
  const charge = [{ description: 'Seguro incêndio', value: 24.5, repeat_total: 11 }];
  expect(hired.items).toMatchObject(charge);
  // A hired insurance stays when an earlier revision is restored.
  await leticia.post(`/lease/${body.db_id}`, { value: 3100 });
  const ana = server.as('ana');
  // Revisions come with the latest first, so `at(-1)` is the lease as created. The list is fetched
  // once and used again further down, after the insurance has been canceled.
  const states = await ana.get<{ revisions: { revision_key: string }[] }>(`/revision/lease?code=${body.code}`);
  await ana.post(`/revision/lease/${states.body.revisions.at(-1)!.revision_key}`);
  // The rent returns to 3,000, but the insurance and its charge remain, although neither existed
  // in the restored revision.
  expect(stored(body.db_id)).toMatchObject({ value: 3000, insurances: [{ insurance_id }, {}], items: charge });
  expect((await leticia.delete(`/lease/${body.db_id}`)).body).toEqual({ message: 'lease_delete_error_insurance' });
  // Canceling keeps the policy on the lease with its id and a new status, and removes the charge
  // that came with it.
  await leticia.delete(`/lease/${body.db_id}/insurance/${insurance_id}`);
  const isCanceled = { insurances: [{ insurance_id, status: 'canceled' }, {}], items: [] };
  expect(stored(body.db_id)).toMatchObject(isCanceled);
  // The form adds this to the description.
  const [policy, other] = stored(body.db_id).insurances;
  const insurances_ = [{ ...policy, description: `${policy!.description} - Cancelado` }, other];
  await leticia.post(`/lease/${body.db_id}`, { insurances: insurances_ });
  // This revision dates from when the policy was active. Restoring it brings back the rent of
  // 3,100 but must not revive the canceled insurance or its charge.
  await ana.post(`/revision/lease/${states.body.revisions[0]!.revision_key}`);
  expect(stored(body.db_id)).toMatchObject({ ...isCanceled, value: 3100 });
  const bond = { lease_id: body.db_id, insurance_type: 'bail_insurance' };
  expect((await leticia.post('/lease/hire', bond)).body).toEqual({ message: 'tenant_mother_name_Principal' });
});

it('counts the incomplete leases for the menu', async () => {
  // The counter is kept per user and database. The expectation below covers a second user, without
  // rights on leases, whose value stays null.
  const count = (uid: string): unknown => server.services.values.get(`leases_in_progress/${uid}/${database}`);
  const before = Number(count('leticia-prado'));
  await create({ status: 'in_progress' });
  expect([count('leticia-prado'), count('bruno-nakamura')]).toEqual([before + 1, null]);
});

it('blocks the days of a stay in the calendars, and frees them again', async () => {
  const home = propertyRecords(server.services).all(database, { vacation: true })[2]!;
  // Three nights, two months ahead, with times of day as stays have them. `taken` looks for the
  // exact start text, so the calendar has to keep the time too.
  const [start_at, end_at] = [`${addDays(today, 60)}T14:00:00.000Z`, `${addDays(today, 63)}T12:00:00.000Z`];
  const taken = (): boolean =>
    propertyRecords(server.services)
      .get(database, home.db_id)!
      .property_calendar.some((period) => period.initial_date === start_at);
  const { body } = await create({
    lease_type: 'vacation_rental',
    property: { db_id: String(home.db_id), owners: [] },
    start_at,
    end_at,
  });
  expect(taken()).toBe(true);
  // Saving the stay unchanged must work: the days it blocks itself don't count as taken.
  expect((await leticia.post(`/lease/${body.db_id}`, await read(body.db_id))).status).toBe(200);
  const [year, month, day] = start_at.slice(0, 10).split('-').map(Number);
  const query = `/calendar-items?year=${year}&month=${month}&day=${day}&calendar_type=vacation&lease_status=active`;
  // Searches the answer as text for the code, so the test doesn't depend on how the calendar nests
  // its items.
  expect(JSON.stringify((await leticia.get(query)).body)).toContain(`"code":"${body.code}"`);
  await leticia.delete(`/lease/${body.db_id}`);
  expect(taken()).toBe(false);
  const ana = server.as('ana');
  const list = await ana.get<{ revisions: { revision_key: string }[] }>(`/revision/lease?code=${body.code}`);
  // The revisions are still there after the lease is deleted. Restoring the latest one brings back
  // the lease and blocks its days again.
  await ana.post(`/revision/lease/${list.body.revisions[0]!.revision_key}`);
  expect(taken()).toBe(true);
});

it('restores a revision, but keeps invoices and history since then', async () => {
  const ana = server.as('ana');
  // 13 months and a day back, so exactly one yearly date has passed.
  const start_at = addDays(addMonths(today, -13), -1);
  const items = [fillLeaseItem({ description: 'IPTU', value: 90, recurrent: true, repeat_total: 10 })];
  const terms = { start_at, last_annual_readjustment_at: start_at, annual_readjustment: { name: 'IGP-M', db_id: '1' } };
  const { body } = await create({ ...terms, items });
  // The rent here already includes that readjustment. The 9,000 saved next is a change by a user,
  // and restoring has to tell the two apart.
  const readjusted = await read(body.db_id);
  await leticia.post(`/lease/${body.db_id}`, { ...readjusted, value: 9000, next_invoice: 'generate_now' });
  const { next_invoice_start_at } = stored(body.db_id);
  // One item is a single credit, the other a monthly charge. `action: 'POST'` marks them as new
  // next to the items that the lease already has.
  const repair = fillLeaseItem({ description: 'Conserto', value: -300, behavior: 'credit_tenant', action: 'POST' });
  const condominium = fillLeaseItem({ description: 'Condomínio', value: 500, recurrent: true, action: 'POST' });
  const { items: billed } = await read(body.db_id);
  await leticia.post(`/lease/${body.db_id}`, { items: [...billed, repair, condominium] });
  const { revisions } = (
    await ana.get<{ revisions: { revision_key: string; action: string }[] }>(`/revision/lease?code=${body.code}`)
  ).body;
  // Two saves and the creation make three revisions; the readjustment doesn't add one of its own.
  expect(revisions.map((revision) => revision.action)).toEqual(['updated', 'updated', 'created']);
  const answer = await ana.post(`/revision/lease/${revisions[2]!.revision_key}`);
  expect(answer.body).toMatchObject({ details: { remarks: [{ text: 'revision_items_kept', names: ['Conserto'] }] } });
  // The 9,000 are undone, while the readjusted rent and the progress of billing stay. Going back
  // to the first period would bill the same month again.
  expect(stored(body.db_id)).toMatchObject({ value: readjusted.value, has_invoice: true, next_invoice_start_at });
  // The tenant still gets the credit. Monthly amounts are terms, like the rent.
  expect(stored(body.db_id).items).toMatchObject([
    { description: 'IPTU', repeat_index: 2 },
    { description: 'Conserto', value: -300 },
  ]);
  // Restoring must not run the readjustment again, so the history still has a single entry for it.
  const told = historyOf(server.services, database, 'lease', body.db_id).map(({ details }) => details['title']);
  expect(told.filter((title) => title === 'lease_readjusted')).toHaveLength(1);
});

it("doesn't bill a month twice if an outdated copy is saved", async () => {
  const repeating = { description: 'IPTU', value: 90, recurrent: true, repeat_total: 10 };
  const { db_id } = (await create({ items: [fillLeaseItem(repeating)] })).body;
  // Taken before the invoice exists, so this copy holds the old period and the item at its first
  // repeat.
  const copy = await read(db_id);
  await leticia.post(`/lease/${db_id}`, { ...copy, next_invoice: 'generate_now' });
  const { next_invoice_start_at } = stored(db_id);

  const items = [...copy.items, fillLeaseItem({ description: 'Chaves', value: 20, action: 'POST' })];
  // Sends the outdated copy and asks for an invoice again. The new item and `nota_fiscal` are
  // accepted, but the period and the repeat count stay as billing left them, and no second invoice
  // follows.
  await leticia.post(`/lease/${db_id}`, { ...copy, items, nota_fiscal: false, next_invoice: 'generate_now' });
  expect(written).toHaveLength(1);
  expect(stored(db_id)).toMatchObject({
    next_invoice_start_at,
    nota_fiscal: false,
    items: [{ repeat_index: 2 }, { description: 'Chaves' }],
  });
  // Editing the item from the outdated copy is different: it has been billed since, so the change
  // is refused with 409 instead of silently setting its count back.
  const changed = await leticia.post(`/lease/${db_id}`, { ...copy, items: [{ ...copy.items[0], action: 'PUT' }] });
  expect(changed.status).toBe(409);
  const { has_invoice } = copy;
  // The same protection has to hold if only a few fields are sent: `has_invoice` is still false
  // here, and the change of `due_day` goes through.
  await leticia.post(`/lease/${db_id}`, { has_invoice, due_day: '12', next_invoice: 'generate_now' });
  expect(written).toHaveLength(1);
  expect(stored(db_id)).toMatchObject({ due_day: '12', next_invoice_start_at, items: [{}, {}] });
});
