/*
 * Runs seeded random histories of a lease against a test server and checks that its invoices leave
 * no gap or overlap. Each run creates a lease, applies eight random actions in order and collects
 * what the invoice hook receives; the test then compares the periods and the lines for the item.
 * One random generator feeds all runs, so its draws repeat, while the dates move with the current
 * day. Runs share the server and its database, so each must clean up before the next.
 */
import { addDays, addMonths } from '#core/dates/day';
import { contactRecords } from '#local/contacts/contact-records';
import { randomNumbers } from '#local/demo/book';
import { propertyRecords } from '#local/properties/property-records';
import { agencyDay } from '#local/settings/agency-day';
import { startTestServer, type TestServer } from '#local/test-client';
import { nextInvoiceBody } from '#leases/calculation-bodies';
import { fillLease, type Lease, type LeaseTenant } from '#leases/lease';
import type { NextInvoiceAnswer } from '#leases/lease-answers';
import { fillLeaseItem } from '#leases/lease-item';
import { periodTerms, withAnswer } from '#leases/wizard/charges/next-invoice';
import { toEdit } from '#leases/wizard/opening';
import { leaseRecords } from '../lease-records.ts';
import { writesInvoices } from '../lease-hooks.ts';
import { writeDueInvoices } from './invoice-writing.ts';
import type { LeaseInvoice } from './next-invoice.ts';

const database = 'serra-azul';
const today = agencyDay();
let server: TestServer;
beforeAll(async () => void (server = await startTestServer()));
afterAll(() => server.close());

/** Runs random actions by users and passing days on a lease, and returns its invoices. */
async function live(random: () => number): Promise<{ steps: string[]; invoices: LeaseInvoice[] }> {
  const { services } = server;
  const ana = server.as('ana');
  const pick = <T>(...all: T[]): T => all[Math.floor(random() * all.length)]!;
  const invoices: LeaseInvoice[] = [];
  // Stands in for the writing of invoices: keeps each one and gives its count as the id, so the
  // first gets "1".
  writesInvoices.set(services, (_, invoice) => String(invoices.push(invoice)));
  // Two owners are needed because the shares below are split between two, and no lease may exist
  // whose invoices would mix with this one's.
  const home = propertyRecords(services)
    .all(database, { status: 'available', active: true, for_rent: true, vacation: false, building: false })
    .find((one) => one.owners.length === 2 && !leaseRecords(services).count(database, { property: one.db_id }))!;
  const { db_id } = contactRecords(services).all(database, { type: 'person', tags: { has: 'renter' } })[9]!;
  const start_at = addDays(addMonths(today, -pick(3, 12, 13, 24)), Math.floor(random() * 30));
  // The 900 days outlast even a start 24 months ago, about 730 days, so the agreed end stays in
  // the future.
  const begun = fillLease({
    ...{ start_at, end_at: addDays(start_at, 900), last_annual_readjustment_at: start_at, value: 3000 },
    ...{ annual_readjustment: { name: 'IGP-M', db_id: '1' }, in_progress: pick(true, false), initial_value: 900 },
    items: [fillLeaseItem({ description: 'IPTU', value: 90, recurrent: true, repeat_total: 5 })],
    tenants: [{ db_id: String(db_id), type: 'person', payer: true } as LeaseTenant],
    property: { db_id: String(home.db_id), owners: [] },
    next_invoice_generate_days_before: 10,
  });
  let { db_id: id, code } = (await ana.post<{ db_id: string; code: string }>('/leases', begun)).body;

  const read = async (): Promise<Lease> => toEdit((await ana.get<Lease>(`/lease/${id}`)).body);
  // Takes over the id and code from each answer, so that later steps address the lease the server
  // named last.
  const save = async (lease: Lease, more: object = {}): Promise<void> => {
    const saved = await ana.post<{ db_id: string; code: string }>(`/lease/${id}`, { ...lease, ...more });
    ({ db_id: id, code } = saved.body);
  };
  /** Edits the lease as the wizard does, which calculates the next invoice first. */
  const edit = async (changes: Partial<Lease>): Promise<void> => {
    const before = await read();
    const lease = { ...before, ...changes };
    if (lease.status !== 'active') return save(lease);
    // A lease without a next period counts as moved too, since it has no dates to keep.
    const moved = periodTerms(lease) !== periodTerms(before) || !before.next_invoice_start_at;
    const ask = nextInvoiceBody(lease, false, !moved);
    const { body: shown } = await ana.post<NextInvoiceAnswer>('/lease/calculate?type=invoice', ask);
    await save({ ...lease, ...withAnswer(lease, shown, moved, today) });
    // What the wizard showed must be what the server stored, after each edit of an active lease.
    expect((await read()).next_invoice_value).toBe(shown.next_invoice_value);
  };
  const happenings = {
    due: () => writeDueInvoices(services, database),
    terms: () => edit(pick<Partial<Lease>>({ due_day: '28' }, { billing_mode: 'early' }, { value: 3500 })),
    generate: async () => save(await read(), { next_invoice: 'generate_now' }),
    // The first edit is awaited before the second starts, because that one reads the lease as the
    // pause left it.
    pause: async () => (await edit({ status: pick('ended', 'suspended') }), edit({ status: 'active' })),
    owners: async () => {
      const first = pick(30, 40, 60);
      // The shares always add up to 100: a first share of 30 leaves 70 for the other owner.
      const owners = home.owners.map((owner, i) => ({ id: String(owner.id), percentage: i ? 100 - first : first }));
      await save(await read(), { owners });
    },
    restore: async () => {
      const { body } = await ana.get<{ revisions: { revision_key: string }[] }>(`/revision/lease?code=${code}`);
      await ana.post(`/revision/lease/${pick(...body.revisions).revision_key}`);
    },
  };
  // Drawn before any step runs, so a failure can list them; choices within a step are drawn later
  // from the same generator.
  const steps = Array.from({ length: 8 }, () => pick(...(Object.keys(happenings) as (keyof typeof happenings)[])));
  for (const step of steps) await happenings[step]();
  // Remove the lease, so that the next run can use the same home.
  for (const lease of leaseRecords(services).all(database, { property: home.db_id }))
    leaseRecords(services).remove(database, lease.db_id);
  // The search for a home accepts only available ones, and the steps may have changed its owners.
  propertyRecords(services).update(database, home.db_id, { status: 'available', owners: home.owners });
  // The hook collects invoices of the whole database, so those for other homes are dropped here.
  return { steps, invoices: invoices.filter((one) => one.property_id === home.db_id) };
}

it('bills every month once after any series of changes', async () => {
  const random = randomNumbers(1);
  for (let i = 0; i < 25; i++) {
    const { steps, invoices } = await live(random);
    const periods = invoices.map(({ start, end }) => ({ start, end })).sort((a, b) => a.start.localeCompare(b.start));
    // After a period that ends on 31 March the next must start on 1 April; a repeated or skipped
    // month fails.
    const follows = periods.every(({ start }, at) => !at || addDays(periods[at - 1]!.end, 1) === start);
    // The item has five parts, one per invoice: three invoices give 3, eight give 5.
    const charged = invoices.filter(({ items }) => items.length).length;
    // Steps and periods aren't compared; they are there to show the history when a run fails.
    expect({ steps, periods, follows, charged }).toMatchObject({
      follows: true,
      charged: Math.min(invoices.length, 5),
    });
  }
});
