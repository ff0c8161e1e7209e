import { leaseRecords } from '#local/leases/lease-records';
import { startTestServer } from '#local/test-client';
import { invoiceRecords, STANDING } from './invoice-records.ts';
import { coverOlderLines } from './older-lines.ts';

const database = 'serra-azul';

it('says of the lines of older invoices what they are for, as new ones do', async () => {
  const { services, close } = await startTestServer();
  const invoices = invoiceRecords(services);
  const leases = leaseRecords(services).all(database, { stay: false, status: 'active' });
  const billed = leases.flatMap(({ db_id }) => invoices.all(database, { lease: db_id, status: STANDING }));
  for (const { db_id, items } of billed)
    invoices.update(database, db_id, { items: items.map(({ covers: _, ...line }) => line) });
  services.documents.delete('upgrades', 'lines');
  coverOlderLines(services);
  const days = ({ items }: (typeof billed)[number]): unknown[] =>
    items.map(({ description, covers }) => [description, covers?.from, covers?.until, covers?.item?.id]);
  expect(billed.length).toBeGreaterThan(50);
  expect(billed.map(({ db_id }) => days(invoices.get(database, db_id)!))).toEqual(billed.map(days));
  await close();
});
