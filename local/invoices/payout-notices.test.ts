import { wordsOf } from '#core/markup/words-of';
import { contactRecords } from '#local/contacts/contact-records';
import { usualAccount } from '#local/financial/account-records';
import { changeTransaction } from '#local/financial/cash-book';
import { bookLandlordEntry, changeLandlordEntry, landlordAccountOf } from '#local/financial/landlords/landlord-book';
import type { StoredLandlordEntry } from '#local/financial/landlords/landlord-records';
import { leaseRecords, type StoredLease } from '#local/leases/lease-records';
import { emailRecords } from '#local/mail/mail-records';
import { propertyRecords } from '#local/properties/property-records';
import { agencyDay } from '#local/settings/agency-day';
import { startTestServer, type TestServer } from '#local/test-client';
import { invoices } from './invoices.ts';

const AGENCY = 'serra-azul';
let server: TestServer;
let lease: StoredLease;
let landlord: number;

beforeAll(async () => {
  server = await startTestServer();
  const { services } = server;
  lease = leaseRecords(services).all(AGENCY, { status: 'active', stay: false })[0]!;
  landlord = propertyRecords(services).get(AGENCY, lease.property_id!)!.owners[0]!.id;
  const { values } = contactRecords(services).get(AGENCY, landlord)!;
  contactRecords(services).update(AGENCY, landlord, { values: { ...values, email: ['dona@correio.exemplo'] } });
});
afterAll(() => server.close());

const book = (value: number, changes: Partial<StoredLandlordEntry> = {}): StoredLandlordEntry =>
  bookLandlordEntry(server.services, AGENCY, landlordAccountOf(server.services, AGENCY, landlord).db_id, {
    transaction_type: 'onlending',
    value,
    description: `Repasse ${value}`,
    lease: { db_id: lease.db_id, code: lease.code },
    ...changes,
  });
const wish = (send_onlending_to_landlord: boolean): void =>
  void leaseRecords(server.services).update(AGENCY, lease.db_id, {
    notification: { ...lease.notification, send_onlending_to_landlord },
  });
/** Runs the minute's tasks and returns the mails to the landlord. */
function mailed(): string[] {
  const mails = emailRecords(server.services);
  const before = mails.all(AGENCY).map(({ db_id }) => db_id);
  invoices.everyMinute!(server.services);
  return mails
    .all(AGENCY)
    .filter(({ db_id }) => !before.includes(db_id))
    .map(({ subject, body }) => `${subject} ${wordsOf(body)}`);
}

it('mails a landlord once about payouts, several in one mail', async () => {
  const { services } = server;
  wish(true);
  expect(mailed()).toEqual([]);
  const rent = book(1350.1);
  book(449.95, { lease: null });
  const open = book(80);
  changeLandlordEntry(services, AGENCY, open.db_id, { settled: false });
  const mails = mailed();
  // 1,350.10 + 449.95
  expect(mails).toEqual([expect.stringMatching(/^Repasse: R\$ 1\.800,05 .*1\.350,10.*449,95.*Total: R\$ 1\.800,05$/)]);

  changeLandlordEntry(services, AGENCY, rent.db_id, { value: 1300 });
  expect(mailed()).toEqual([]);
  changeLandlordEntry(services, AGENCY, open.db_id, { settled: true });
  expect(mailed()).toEqual([expect.stringContaining('Repasse: R$ 80,00')]);
});

it('mails only after the payment, and not if the lease has the notice switched off', () => {
  const { services } = server;
  const payout = book(500, { debit: usualAccount(services, AGENCY)!.db_id });
  changeTransaction(services, AGENCY, payout.transaction!, { paid: false });
  expect(mailed()).toEqual([]);
  for (const paid of [true, false, true]) changeTransaction(services, AGENCY, payout.transaction!, { paid });
  expect(mailed()).toEqual([expect.stringContaining('Repasse: R$ 500,00')]);
  changeTransaction(services, AGENCY, payout.transaction!, { paid: false });
  changeTransaction(services, AGENCY, payout.transaction!, { paid: true, paid_at: agencyDay() });
  expect(mailed()).toEqual([]);
  wish(false);
  book(70);
  expect(mailed()).toEqual([]);
});

it('shows the notice and its receipt only to those who may read landlord accounts', async () => {
  wish(true);
  book(33);
  mailed();
  const mail = emailRecords(server.services)
    .all(AGENCY)
    .find(({ subject }) => subject.includes('33,00'))!;
  const address = /href="https?:\/\/[^/]+([^"]+)"/.exec(mail.body)![1]!.replaceAll('&amp;', '&');
  expect((await server.app.inject(address)).body).toContain('R$ 33,00');
  const open = async (who: string): Promise<number> => (await server.as(who).get(`/email/told-${mail.code}`)).status;
  expect([await open('ana'), await open('bruno')]).toEqual([200, 404]);
});
