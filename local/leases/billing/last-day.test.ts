import type { Day } from '#core/dates/day';
import { sumMoney } from '#core/money/money';
import { contactRecords } from '#local/contacts/contact-records';
import { invoiceRecords, STANDING, type StoredInvoice } from '#local/invoices/invoice-records';
import { propertyRecords } from '#local/properties/property-records';
import { agencyDay } from '#local/settings/agency-day';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';
import { addDays } from '#core/dates/day';
import { duplicateOf, type Invoice } from '#invoices/invoice';
import { fillLease, type Lease, type LeaseTenant } from '#leases/lease';
import { fillLeaseItem } from '#leases/lease-item';
import { leaseRecords, type StoredLease } from '../lease-records.ts';
import { writeLastInvoices, writeNextInvoice } from './invoice-writing.ts';

const database = 'serra-azul';
let server: TestServer;
let ana: TestClient;
beforeAll(async () => {
  server = await startTestServer();
  ana = server.as('ana');
});
afterAll(() => server.close());

const IPTU = fillLeaseItem({ description: 'IPTU', value: 150, recurrent: true, repeat_total: 10, repeat_index: 2 });

/** A lease of 3,100.00 a month that is billed until the end of February. */
async function billedLease(more: Partial<Lease> = {}): Promise<StoredLease> {
  const leases = leaseRecords(server.services);
  const home = propertyRecords(server.services)
    .all(database, { status: 'available', active: true, for_rent: true, vacation: false, building: false })
    .find(({ db_id, owners }) => !leases.count(database, { property: db_id }) && owners.length === 1)!;
  const [tenant] = contactRecords(server.services).all(database, { type: 'person', tags: { has: 'renter' } });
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
  leases.update(database, body.db_id, {
    ...(more as Partial<StoredLease>),
    has_invoice: true,
    next_invoice_start_at: '2026-03-01',
    next_invoice_end_at: '2026-03-31',
    next_invoice_due_date: '2026-04-05',
  });
  expect((await ana.post(`/lease/${body.db_id}`, { status: 'active' })).status).toBe(200);
  return leases.get(database, body.db_id)!;
}

// The next case needs a free home.
afterEach(() => {
  const lease = leaseRecords(server.services)
    .all(database)
    .reduce((one, other) => (other.db_id > one.db_id ? other : one));
  leaseRecords(server.services).remove(database, lease.db_id);
  propertyRecords(server.services).update(database, lease.property_id!, { status: 'available' });
});

const invoicesOf = ({ db_id }: Pick<StoredLease, 'db_id'>): StoredInvoice[] =>
  invoiceRecords(server.services).all(database, { lease: db_id, status: STANDING });
const billedOf = (lease: Pick<StoredLease, 'db_id'>): number =>
  sumMoney(invoicesOf(lease).flatMap(({ items }) => items.map((item) => item.value)));

it.each<[string, Partial<Lease>, Day, number]>([
  ['that ended yesterday', { indeterminate: false, end_at: '2026-03-20' }, '2026-03-21', 2000],
  ['with an item', { end_at: '2026-03-20', items: [IPTU] }, '2026-03-21', 2150],
  ['that is ended early', {}, '2026-03-10', 1000],
  ['that had gone on after its term', { end_at: '2025-06-30' }, '2026-03-21', 2100],
  ['that nothing has billed for two months', {}, '2026-04-15', 4650],
  ['that is billed to its end', { indeterminate: false, end_at: '2026-02-28' }, '2026-03-21', 0],
])('bills a lease %s to its last day', async (_, terms, today, total) => {
  const lease = await billedLease(terms);
  const ended = leaseRecords(server.services).update(database, lease.db_id, { status: 'ended' })!;
  writeLastInvoices(server.services, database, ended, '', today);
  expect(billedOf(lease)).toBe(total);
});

/** Changes the lease as the wizard does. */
async function save({ db_id }: StoredLease, changes: object): Promise<void> {
  expect((await ana.post(`/lease/${db_id}`, changes)).status).toBe(200);
}

const installment = (value: number): Lease['termination']['installments'][number] => ({
  value,
  due_date: addDays(agencyDay(), 5),
  description: '',
  invoice_id: null,
});

/** Ten days of March and nine parts of the item: 1,000.00 + 1,350.00. */
async function cancel(lease: StoredLease): Promise<void> {
  const termination = {
    ...fillLease().termination,
    move_out_date: '2026-03-10',
    calculate_proportional_days: true,
    installments: [installment(2350)],
  };
  await save(lease, { status: 'canceled', termination });
  expect(billedOf(lease)).toBe(2350);
}

const act = (lease: StoredLease, name: string): Promise<unknown> =>
  ana.post(`/invoice/${invoicesOf(lease)[0]!.db_id}/${name}`, { paid_at: agencyDay() });
const replace = async (lease: StoredLease): Promise<void> => {
  const [{ db_id }] = invoicesOf(lease) as [StoredInvoice];
  const { body } = await ana.get<Invoice>(`/invoice/${db_id}`);
  expect((await ana.post('/invoices', duplicateOf(body, addDays(agencyDay(), 9)))).status).toBe(200);
  await ana.post(`/invoice/${db_id}/cancel`);
};
const restore = async ({ code }: StoredLease, back = 1): Promise<void> => {
  const { body } = await ana.get<{ revisions: { revision_key: string }[] }>(`/revision/lease?code=${code}`);
  expect((await ana.post(`/revision/lease/${body.revisions[back]!.revision_key}`)).status).toBe(200);
};

// The rest of March costs 2,100.00, and April 3,100.00. If the last invoice is gone, March costs 3,250.00 and April too.
it.each<[string, (lease: StoredLease) => Promise<unknown>, number]>([
  ['made active', (lease) => save(lease, { status: 'active' }), 2350 + 2100 + 3100],
  [
    'ended, and then active again',
    (lease) => save(lease, { status: 'ended' }).then(() => save(lease, { status: 'active' })),
    7550,
  ],
  ['restored', restore, 2350 + 2100 + 3100],
  ['restored twice', (lease) => restore(lease).then(() => restore(lease, 2)), 2350 + 2100 + 3100],
  ['restored after its last invoice was paid', (lease) => act(lease, 'pay-off').then(() => restore(lease)), 7550],
  [
    'made active after its last invoice was canceled',
    (lease) => act(lease, 'cancel').then(() => save(lease, { status: 'active' })),
    3250 + 3250,
  ],
  ['restored after its last invoice was canceled', (lease) => act(lease, 'cancel').then(() => restore(lease)), 6500],
  [
    'made active after a copy has replaced its last invoice',
    (lease) => replace(lease).then(() => save(lease, { status: 'active' })),
    7550,
  ],
  ['restored after a copy has replaced its last invoice', (lease) => replace(lease).then(() => restore(lease)), 7550],
])('bills nothing twice when a canceled lease is %s', async (_, again, total) => {
  const lease = await billedLease({ items: [IPTU] });
  await cancel(lease);
  await again(lease);
  for (let i = 0; i < 2; i++)
    writeNextInvoice(server.services, database, leaseRecords(server.services).get(database, lease.db_id)!, '');
  expect(billedOf(lease)).toBe(total);
});

it('bills a stay again that is no longer canceled, if its invoices were canceled', async () => {
  const { services } = server;
  const stays = leaseRecords(services).all(database, { stay: true, status: 'active' });
  const [stay] = stays.filter((one) => one.vacation_rental_receipt_option.installments.length > 1);
  const bill = (): Promise<void> => save(stay!, { status: 'active', next_invoice: 'generate_now' });
  const before = billedOf(stay!);
  await bill();
  await bill();
  expect(billedOf(stay!)).toBe(before + stay!.value);
  await save(stay!, { status: 'canceled', termination: { ...fillLease().termination, move_out_date: agencyDay() } });
  for (const { db_id } of invoicesOf(stay!)) await ana.post(`/invoice/${db_id}/cancel`);
  expect(billedOf(stay!)).toBe(0);
  await bill();
  expect(billedOf(stay!)).toBe(stay!.value);
});

it('charges only rent to a tenant who stays longer than announced', async () => {
  const lease = await billedLease({ items: [IPTU] });
  await cancel(lease);
  const { termination } = leaseRecords(server.services).get(database, lease.db_id)!;
  const installments = [...termination.installments, installment(2100)];
  await save(lease, { termination: { ...termination, move_out_date: '2026-03-31', installments } });
  const billed = invoicesOf(lease).map((one) => [one.start_at, one.end_at, one.items.length, one.shares[0]!.rent]);
  expect(billed).toEqual([
    ['2026-03-01', '2026-03-10', 2, 1000],
    ['2026-03-11', '2026-03-31', 1, 2100],
  ]);
});
