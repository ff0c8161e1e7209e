/*
 * Each test puts stored records into a state that coverOlderLines has to correct, deletes the
 * upgrade's key from the 'upgrades' documents and runs coverOlderLines again. The deletion has to
 * come before the call, because an upgrade whose key is stored is skipped. The results are then
 * read back from the records, since the call itself returns nothing.
 */
import { pick } from '#core/utils/pick';
import { fillInvoiceItem } from '#invoices/invoice';
import { fillLeaseItem } from '#leases/lease-item';
import { NEXT_DATES } from '#local/leases/lease-ending';
import { leaseRecords } from '#local/leases/lease-records';
import { startTestServer } from '#local/test-client';
import { invoiceRecords, STANDING } from './invoice-records.ts';
import { coverOlderLines } from './older-lines.ts';

const database = 'serra-azul';

it('says of the lines of older invoices what they are for, as new ones do', async () => {
  const { services, close } = await startTestServer();
  const invoices = invoiceRecords(services);
  const leases = leaseRecords(services).all(database, { stay: false, status: 'active' });
  // These copies are read before the lines are stripped, so they serve as the expected result
  // further down.
  const billed = leases.flatMap(({ db_id }) => invoices.all(database, { lease: db_id, status: STANDING }));
  for (const { db_id, items } of billed)
    invoices.update(database, db_id, { items: items.map(({ covers: _, ...line }) => line) });
  services.documents.delete('upgrades', 'lines');
  coverOlderLines(services);
  // Compares descriptions, days and item ids only; amounts and instalment numbers in `covers` may
  // differ unnoticed.
  const days = ({ items }: (typeof billed)[number]): unknown[] =>
    items.map(({ description, covers }) => [description, covers?.from, covers?.until, covers?.item?.id]);
  // Without invoices the next comparison would hold between two empty lists.
  expect(billed.length).toBeGreaterThan(50);
  expect(billed.map(({ db_id }) => days(invoices.get(database, db_id)!))).toEqual(billed.map(days));
  await close();
});

it.each(['', 'unknown'])('names the items of a stay on older lines with the key "%s"', async (key) => {
  const { services, close } = await startTestServer();
  const [stay] = leaseRecords(services).all(database, { stay: true, status: 'active' });
  const { id: _, ...cleaning } = fillLeaseItem({ description: 'Limpeza', value: 150 });
  // Two items alike in everything and without ids: storing the lease gives each its own key.
  leaseRecords(services).update(database, stay!.db_id, { items: [cleaning, cleaning] });
  const [invoice] = invoiceRecords(services).all(database, { lease: stay!.db_id });
  // The id 'unknown' matches no item of the lease, so coverStay drops it and looks the item up by
  // description.
  const covers = key && { covers: { item: { id: key, each: 150, part: 1, of: 1, ends: true } } };
  const line = fillInvoiceItem({ description: 'Limpeza', value: 150, ...covers });
  const items = [...invoice!.items, line, line];
  invoiceRecords(services).update(database, invoice!.db_id, { items });
  services.documents.delete('upgrades', 'stay-lines');
  coverOlderLines(services);
  const lines = invoiceRecords(services).get(database, invoice!.db_id)!.items;
  const ids = leaseRecords(services)
    .get(database, stay!.db_id)!
    .items.map(({ id }) => id);
  // The rent line stays without an item. The two equal lines get different ids, in the order of
  // the items, because coverStay uses up each item it has matched.
  expect(lines.map(({ covers }) => covers?.item?.id)).toEqual([undefined, ...ids]);
  await close();
});

it.each([
  ['lets an ended lease begin again after its last invoice', 1],
  ['leaves a lease alone that had gone on after a former end', 2],
])('%s', async (_, back) => {
  const { services, close } = await startTestServer();
  const leases = leaseRecords(services);
  const lease = leases.all(database, { stay: false, status: 'active' }).find(({ has_invoice }) => has_invoice);
  const billed = invoiceRecords(services).all(database, { lease: lease!.db_id, status: STANDING });
  const wrong = { next_invoice_start_at: billed.at(-1)!.start_at };
  // With 1 the lease ends on the last billed day, so its next dates are computed anew. With 2 a
  // later invoice exists, the last billed day differs from the end, and nothing may change.
  const termination = { ...lease!.termination, move_out_date: billed.at(-back)!.end_at };
  leases.update(database, lease!.db_id, { status: 'ended', termination, ...(back === 1 && wrong) });
  services.documents.delete('upgrades', 'ended-leases');
  coverOlderLines(services);
  expect(leases.get(database, lease!.db_id)).toMatchObject(pick(lease!, NEXT_DATES));
  await close();
});
