/*
 * Checks what the lease services calculate, first straight from the demo records and then over
 * HTTP as a signed-in user. One server is started for the whole run and shared by the tests, so a
 * lease that one test saves stays changed for those after it. The wizard tests send a draft built
 * around the agency's current day and derive the expected days from the same day. The others load
 * one active lease of a company, post it with small changes and compare the answer with the stored
 * lease.
 */
import { addDays, addMonths, firstOfMonth, lastOfMonth } from '#core/dates/day';
import { sumMoney } from '#core/money/money';
import { contactRecords } from '#local/contacts/contact-records';
import { leases as told } from '#local/demo/story';
import { agencyDay } from '#local/settings/agency-day';
import { propertyRecords } from '#local/properties/property-records';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';
import { nextInvoiceBody } from '#leases/calculation-bodies';
import type { Lease } from '#leases/lease';
import type { LeaseItem } from '#leases/lease-item';
import type { NextInvoiceAnswer } from '#leases/lease-answers';
import { isOver, leaseRecords, type StoredLease } from '../lease-records.ts';
import { nextInvoiceOf, ownersOf, pastInvoicesOf } from './next-invoice.ts';

const database = 'serra-azul';
const today = agencyDay();
let server: TestServer;
let leticia: TestClient;
let company: StoredLease;

beforeAll(async () => {
  server = await startTestServer();
  leticia = server.as('leticia');
  // The tests below read a withheld tax and a next invoice from this lease, hence the conditions.
  // If the demo data has no match, the assertion hides an undefined that fails only where
  // `company` is first used.
  company = leaseRecords(server.services)
    .all(database, { status: 'active' })
    .find((lease) => lease.irrf && lease.has_invoice && lease.value > 9000)!;
});
afterAll(() => server.close());

it('has demo data in which contacts, properties and money are consistent', () => {
  const { services } = server;
  const [contacts, homes, leases] = [
    contactRecords(services),
    propertyRecords(services),
    leaseRecords(services).all(database),
  ];
  expect(leases.length).toBeGreaterThan(told.length + 25);
  // Maps a home to the code of the lease that occupies it. It is filled while the leases are
  // checked, and read at the end for the opposite direction.
  const held = new Map<number, string>();
  for (const lease of leases) {
    const { code, status, property_id, tenants, guarantee, beneficiaries, lease_type } = lease;
    const home = homes.get(database, property_id!)!;
    for (const id of [...tenants, ...beneficiaries, ...ownersOf(services, database, lease)].map((party) => party.id))
      expect(contacts.get(database, id), code).toBeDefined();
    for (const id of guarantee.sponsors) expect(contacts.get(database, id), code).toBeDefined();
    // Vacation rentals and leases that are over don't occupy a home, so many of them may share
    // one.
    if (lease_type !== 'vacation_rental' && !isOver(lease)) {
      expect(held.get(home.db_id), `two leases of ${home.address}`).toBeUndefined();
      held.set(home.db_id, code);
      expect(home.status, code).toBe('rented');
    }
    const next = nextInvoiceOf(services, database, lease);
    // Days are compared as text, which works because year, month and day come in that order with
    // leading zeros.
    if (status === 'active' && next)
      expect(next.generate_in > today || lease_type === 'vacation_rental', code).toBe(true);
    // The next invoice may be missing, so it is added only if there is one.
    for (const invoice of [...pastInvoicesOf(services, database, lease, 3), ...(next ? [next] : [])]) {
      expect(sumMoney(invoice.payees.map((payee) => payee.percent)), code).toBe(100);
      expect(invoice.payer).toBe(tenants[0]!.id);
    }
  }
  // So far each running lease has a rented home. This proves the reverse: no home is marked as
  // rented without a lease.
  for (const home of homes.all(database, { status: 'rented', building: false }))
    expect(held.has(home.db_id), home.address).toBe(true);
});

const ask = async (body: object): Promise<NextInvoiceAnswer> =>
  (await leticia.post<NextInvoiceAnswer>('/lease/calculate?type=invoice', body)).body;
/**
 * The start lies nine days before the end of the month, so the first period has ten days with both
 * ends counted, such as the 21st to the 30th.
 */
const draft = {
  start_at: addDays(lastOfMonth(today), -9),
  end_at: addMonths(today, 30),
  due_day: '5',
  value: 3100,
  items: [],
  tenants: [],
};

it('calculates the first invoice of a lease in the wizard', async () => {
  const answer = await ask({ ...draft, items: [{ behavior: 'credit_tenant', value: 100, description: 'Desconto' }] });
  // Five days after the end of this month is the 5th of the next one, which is the draft's
  // `due_day`.
  const due = addDays(lastOfMonth(today), 5);
  expect(answer).toMatchObject({
    next_invoice_start_at: draft.start_at,
    next_invoice_end_at: lastOfMonth(today),
    next_invoice_due_date: due,
  });
  expect(answer.next_invoice_generate_in).toBe(addDays(due, -10));
  // The characters from position 8 on are the last day's number, which is the length of the month.
  // With 30 days, ten of them cost 3100 / 30 * 10 = 1033.33, and the discount leaves 933.33.
  expect(answer.next_invoice_value).toBeCloseTo((3100 / Number(lastOfMonth(today).slice(8))) * 10 - 100, 2);
});

it('calculates the period that the user has chosen, and after an invoice the next one', async () => {
  // A start on the 21st gives an end on the 20th of the next month. That is a whole month, so the
  // full 3100 is due although it spans two calendar months.
  const [start, end] = [draft.start_at, addDays(addMonths(draft.start_at, 1), -1)];
  const chosen = { ...draft, next_invoice_start_at: start, next_invoice_end_at: end };
  expect(await ask(chosen)).toMatchObject({ next_invoice_value: 3100, next_invoice_end_at: end });
  // With the chosen period passed as already invoiced, the answer has to move on to the day after
  // it.
  const next = await ask({ ...chosen, reference_date: end, next_invoice_due_date: end, in_progress: true });
  expect(next).toMatchObject({ next_invoice_start_at: addDays(end, 1), next_invoice_value: 3100 });
  expect(await ask({ ...draft, start_at: '2025-01-10', in_progress: true })).toMatchObject({
    next_invoice_value: 3100,
  });
});

it('calculates the same next invoice for a saved lease as the lease itself shows', async () => {
  const lease = (await leticia.get<Lease>(`/lease/${company.db_id}`)).body;
  // Only the id of the property is sent, so the answer can't draw on other fields of it from the
  // request.
  const answer = await ask({
    ...lease,
    lease_code: lease.code,
    start_at: lease.start_at,
    property: { db_id: lease.property!.db_id },
  });
  expect(answer).toMatchObject({
    next_invoice_value: lease.next_invoice_value,
    next_invoice_start_at: lease.next_invoice_start_at,
  });
  expect(answer.next_invoice_start_at >= firstOfMonth(addMonths(today, -1))).toBe(true);
  const [tax] = answer.federal_income_tax;
  expect(lease.items.find((item) => item.description === tax!.description)?.value).toBe(tax!.value);
  expect((await ask({ ...lease, lease_code: lease.code, irrf: false })).federal_income_tax).toEqual([]);
  // A discount on the rent lowers the tax like a lower rent. A repair doesn't, since the landlord pays for it.
  const taxOn = async (value: number, item: Partial<LeaseItem>): Promise<number[]> => {
    // `item` comes last and overrides these defaults. Without a description no credit is sent at
    // all, which gives the tax on the bare rent.
    const credit = {
      value: -1000,
      behavior: 'credit_tenant_and_charge_landlord',
      charge_management_fee: true,
      ...item,
    };
    // The lease's own items are replaced, so nothing but the rent and the credit can move the tax.
    const asked = { ...lease, lease_code: lease.code, value, items: item.description ? [credit] : [] };
    return (await ask(asked)).federal_income_tax.map((one) => one.value);
  };
  const lower = await taxOn(lease.value - 1000, {});
  expect(await taxOn(lease.value, { description: 'Desconto', include_in_dimob: true })).toEqual(lower);
  expect(await taxOn(lease.value, { description: 'Conserto' })).not.toEqual(lower);
  // No tax is withheld for a company as the new landlord.
  const owners = [{ id: company.tenants[0]!.id, percentage: 100 }];
  expect((await ask({ ...lease, lease_code: lease.code, owners })).federal_income_tax).toEqual([]);
});

it('bills only the last days of a lease that ends, and whole months if it continues', async () => {
  const lease = (await leticia.get<Lease>(`/lease/${company.db_id}`)).body;
  // An end one day before the next period leaves nothing to bill, while nine days after its start
  // leaves ten days. Both rounds edit the lease as first loaded, not the one saved by the round
  // before.
  for (const days of [-1, 9]) {
    const end_at = addDays(lease.next_invoice_start_at!, days);
    const edited = { ...lease, indeterminate: false, end_at };
    const { next_invoice_value, next_invoice_end_at } = await ask(nextInvoiceBody(edited, false, true));
    await leticia.post(`/lease/${company.db_id}`, edited);
    const saved = (await leticia.get<Lease>(`/lease/${company.db_id}`)).body;
    // A calculated value of 0 is shown as null by the saved lease.
    expect([next_invoice_value > 0, saved.next_invoice_value]).toEqual([days > 0, next_invoice_value || null]);
    if (days > 0) expect([next_invoice_end_at, saved.next_invoice_end_at]).toEqual([end_at, end_at]);
  }
  // The stored lease still has the early end from the loop. The unedited one must give its old
  // figures all the same, so the request's own fields decide.
  const { next_invoice_value, next_invoice_end_at } = lease;
  expect(await ask(nextInvoiceBody(lease, false, false))).toMatchObject({ next_invoice_value, next_invoice_end_at });
});

it('says whether an invoice is due to be written, and what it needs to know', async () => {
  const now = async (days: number): Promise<unknown> =>
    (
      await leticia.post('/lease/calculate?type=generate_next_invoice_now', {
        next_invoice_due_date: addDays(today, days),
      })
    ).body;
  // Ten days before the due date is the last distance that counts as due, which agrees with
  // `next_invoice_generate_in` above.
  expect(await now(10)).toEqual({ generate_next_invoice_now: true });
  expect(await now(11)).toEqual({ generate_next_invoice_now: false });
  expect((await leticia.post('/lease/calculate?type=invoice', {})).body).toEqual({
    message: "Params 'start_at' is required",
  });
  // Each plain object inherits a property of this name, so a type must be refused even if a simple
  // lookup would find something.
  expect((await leticia.post('/lease/calculate?type=constructor', {})).status).toBe(400);
});
