import { addDays, type Day, lastOfMonth, partsOf } from '#core/dates/day';
import { sumMoney } from '#core/money/money';
import { randomNumbers } from '#local/demo/book';
import { contactRecords } from '#local/contacts/contact-records';
import { changeTransaction, transactionsOfInvoice } from '#local/financial/cash-book';
import { owedOn } from '#invoices/invoice-amounts';
import { isManaged } from '#leases/item-kinds';
import { invoiceRecords, isOpen, STANDING, type StoredInvoice } from '#local/invoices/invoice-records';
import { propertyRecords } from '#local/properties/property-records';
import { agencyDay } from '#local/settings/agency-day';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';
import { fillLease, type Lease, type LeaseTenant } from '#leases/lease';
import { fillLeaseItem } from '#leases/lease-item';
import { leaseRecords, type StoredLease } from '../lease-records.ts';
import { writeNextInvoice } from './invoice-writing.ts';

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
const CONDOMINIUM = fillLeaseItem({
  ...{ description: 'Condomínio', value: RENT, behavior: 'charge_tenant_and_real_estate_manage' },
  ...{ recurrent: true, ongoing: true },
});
const INSURANCE = fillLeaseItem({ description: 'Seguro incêndio', value: 50, recurrent: true, repeat_total: 10 });
const FEE = fillLeaseItem({ description: 'Taxa de contrato', value: 200 });

/** What was agreed for the days from `start` to `last`: a month costs its price, and each day its part. */
function priceOf(start: Day, last: Day): number {
  let price = 0;
  for (let day = start; day <= last; day = addDays(day, 1)) price += RENT / partsOf(lastOfMonth(day)).day;
  return sumMoney([price]);
}

async function newLease(start_at: Day): Promise<number> {
  const leases = leaseRecords(server.services);
  const home = propertyRecords(server.services)
    .all(database, { status: 'available', active: true, for_rent: true, vacation: false, building: false })
    .find(({ db_id, owners }) => !leases.count(database, { property: db_id }) && owners.length === 1)!;
  const [tenant] = contactRecords(server.services).all(database, { type: 'person', tags: { has: 'renter' } });
  const { body } = await ana.post<{ db_id: string }>(
    '/leases',
    fillLease({
      ...{ start_at, end_at: '2029-06-30', value: RENT, indeterminate: true, items: [CONDOMINIUM, INSURANCE, FEE] },
      tenants: [{ db_id: String(tenant!.db_id), type: 'person', payer: true } as LeaseTenant],
      property: { db_id: String(home.db_id), owners: [] },
      management_fee: { ...fillLease().management_fee, percent: 10 },
    }),
  );
  return Number(body.db_id);
}

const invoicesOf = (id: number): StoredInvoice[] =>
  invoiceRecords(server.services).all(database, { lease: id, status: STANDING });

/** Lives a lease with random events, and returns its last day. */
async function live(id: number, start: Day, random: () => number, log: unknown[]): Promise<Day> {
  const { services } = server;
  const stored = (): StoredLease => leaseRecords(services).get(database, id)!;
  const pick = <T>(list: readonly T[]): T | undefined => list[Math.floor(random() * list.length)];
  const save = async (changes: Partial<Lease>): Promise<void> => {
    expect(await ana.post(`/lease/${id}`, changes)).toMatchObject({ status: 200 });
  };
  const begins = new Set([start.slice(8)]);
  const end = async (): Promise<Day> => {
    let move_out_date = addDays(start, Math.floor(random() * 150));
    // From the 6th to the 5th is a whole month, which costs no more or less in shorter ones.
    while (begins.has(addDays(move_out_date, 1).slice(8))) move_out_date = addDays(move_out_date, 1);
    begins.add(addDays(move_out_date, 1).slice(8));
    log.push(['ends', move_out_date]);
    const due_date = addDays(agencyDay(), 5);
    const installments = Array.from({ length: 1 + Math.floor(random() * 2) }, () => ({
      ...{ value: 1, due_date, description: '', invoice_id: null },
    }));
    await save({
      status: 'canceled',
      termination: {
        ...stored().termination,
        move_out_date,
        calculate_proportional_days: true,
        installments: [...stored().termination.installments, ...installments],
      },
    });
    return move_out_date;
  };
  for (let i = 0; i < 3 + random() * 10; i++) {
    const event = random();
    if (event < 0.1) {
      log.push(['pays refunds']);
      for (const { db_id, original_value } of invoicesOf(id))
        for (const bill of original_value < 0 ? transactionsOfInvoice(services, database, db_id) : [])
          if (!bill.paid) changeTransaction(services, database, bill.db_id, { paid: true });
    } else if (event < 0.45 && stored().status === 'active') {
      log.push(['bills', stored().next_invoice_start_at]);
      writeNextInvoice(services, database, stored(), '');
    } else if (event < 0.75) {
      const invoice = pick(invoicesOf(id).filter(isOpen));
      if (!invoice) continue;
      const value = random() < 0.3 && !invoice.payments.length ? Math.round(invoice.original_value / 2) : undefined;
      log.push(['pays', invoice.start_at, invoice.original_value, value]);
      expect(
        await ana.post(`/invoice/${invoice.db_id}/pay-off`, {
          paid_at: agencyDay(),
          ...(value && { value, interest_value: 0 }),
        }),
      ).toMatchObject({ status: 200 });
    } else if (event < 0.85) await end();
    else if (stored().status === 'canceled') {
      const invoices = invoicesOf(id);
      const last = invoices.filter(
        ({ start_at, end_at }) => start_at === invoices.at(-1)!.start_at && end_at === invoices.at(-1)!.end_at,
      );
      const way = random();
      if (way < 0.4) {
        log.push(['goes on']);
        await save({ status: 'active' });
      } else if (way < 0.7) {
        if (last.some(({ payments }) => payments.length)) continue;
        log.push(['cancels', last[0]?.start_at, last[0]?.original_value]);
        for (const { db_id } of last) expect(await ana.post(`/invoice/${db_id}/cancel`)).toMatchObject({ status: 200 });
      } else {
        const { body } = await ana.get<{ revisions: { revision_key: string }[] }>(
          `/revision/lease?code=${stored().code}`,
        );
        const revision = pick(body.revisions);
        if (revision) expect(await ana.post(`/revision/lease/${revision.revision_key}`)).toMatchObject({ status: 200 });
        log.push(['restores', stored().status, stored().termination.move_out_date]);
      }
    }
  }
  return end();
}

const LIVES = Array.from({ length: 60 }, (_, i) => i + 1);

it.each(LIVES)('charges what was agreed in life %d', async (seed) => {
  const { services } = server;
  const random = randomNumbers(seed * 7919);
  const start = addDays('2026-01-01', Math.floor(random() * 40));
  const id = await newLease(start);
  const log: unknown[] = [[start]];
  const last = await live(id, start, random, log);

  const invoices = invoicesOf(id);
  const charged = sumMoney(invoices.map(({ original_value }) => original_value));
  const rent = priceOf(start, last);
  expect(charged).toBe(sumMoney([2 * rent, 10 * 50, 200]));

  const shares = invoices.flatMap((invoice) => invoice.shares);
  expect(sumMoney(shares.map((share) => share.rent))).toBe(rent);
  expect(sumMoney(shares.map(({ fee }) => fee))).toBeCloseTo(rent / 10, 1);
  // The landlord bears the days of the months' bills on which nobody lived there.
  const bills = sumMoney(invoices.flatMap(({ items }) => items.filter(isManaged).map(({ value }) => value)));
  expect(sumMoney([bills, ...shares.map(({ items }) => items)])).toBe(rent);

  const paid = sumMoney(invoices.flatMap(({ payments }) => payments.map(({ value }) => value)));
  const open = sumMoney(
    invoices.filter(isOpen).map((invoice) => owedOn({ ...invoice, fine_percent: 0, interest_percent: 0 }, agencyDay())),
  );
  const refunds = sumMoney(
    invoices
      .flatMap(({ db_id }) => transactionsOfInvoice(services, database, db_id))
      .map(({ transaction_type, description, value }) =>
        transaction_type === 'expense' && description.startsWith('Devolução') ? value : 0,
      ),
  );
  expect(sumMoney([paid, open, -refunds])).toBe(charged);
  leaseRecords(services).remove(database, id);
});
