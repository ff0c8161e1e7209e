/*
 * Books payouts on a running test server and checks what the landlord gets: the mail, the receipt
 * that it links to and the statement. The tests share one server, lease and landlord, and nothing
 * is reset between them, so their order matters: a switch set by wish stays until its next call,
 * and payouts reported once stay reported. Tests that need exact balances take a person without a
 * landlord account instead.
 */
import { addDays, addMonths, type Day, firstOfMonth } from '#core/dates/day';
import { wordsOf } from '#core/markup/words-of';
import { sumMoney } from '#core/money/money';
import { contactRecords } from '#local/contacts/contact-records';
import { usualAccount } from '#local/financial/account-records';
import { changeTransaction } from '#local/financial/cash-book';
import {
  bookLandlordEntry,
  changeLandlordEntry,
  knownLandlordAccount,
  landlordAccountOf,
  removeLandlordEntry,
  settleInvoiceEntries,
} from '#local/financial/landlords/landlord-book';
import { landlordEntries, type StoredLandlordEntry } from '#local/financial/landlords/landlord-records';
import { accountOfPayout } from '#local/financial/landlords/payout-account';
import { leaseRecords, type StoredLease } from '#local/leases/lease-records';
import { emailRecords } from '#local/mail/mail-records';
import { propertyRecords } from '#local/properties/property-records';
import { agencyDay, writtenDay } from '#local/settings/agency-day';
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

/**
 * Names the lease by default, so that its own switch decides on the mail. The changes come last
 * and can replace a default, such as the lease with null.
 */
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
  // Mails of former tests stay in the records, so the new ones are told apart by their ids.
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
  // Without a lease, the switch is read from one of the landlord's leases. The payout still joins
  // the other in one mail, as both are on the same account.
  book(449.95, { lease: null });
  const open = book(80);
  // An unsettled payout is neither mailed nor marked as reported, which is why settling it later
  // still leads to its mail.
  changeLandlordEntry(services, AGENCY, open.db_id, { settled: false });
  const mails = mailed();
  // 1,350.10 + 449.95
  expect(mails).toEqual([
    expect.stringMatching(
      /^Repasse: R\$ 1\.800,05 .*1\.350,10.*449,95.*Total: R\$ 1\.800,05 Serra Azul Imóveis \(11\) 3062-9000/,
    ),
  ]);

  // The mark outlasts a change of the amount, so the correction to 1,300 isn't mailed.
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
  // Only the state at the time of the run counts, so paid, unpaid and paid again makes a single
  // mail.
  for (const paid of [true, false, true]) changeTransaction(services, AGENCY, payout.transaction!, { paid });
  expect(mailed()).toEqual([expect.stringContaining('Repasse: R$ 500,00')]);
  changeTransaction(services, AGENCY, payout.transaction!, { paid: false });
  changeTransaction(services, AGENCY, payout.transaction!, { paid: true, paid_at: agencyDay() });
  expect(mailed()).toEqual([]);
  wish(false);
  // The run marks this payout as reported although no mail goes out. It therefore stays silent
  // when the next test switches the notice on again.
  book(70);
  expect(mailed()).toEqual([]);
});

it("doesn't mail payouts that are entered for a past month", () => {
  wish(true);
  // The fourth of last month lies before both limits, the first of this month and seven days ago,
  // on whatever day the test runs.
  book(61, { paid_at: addDays(addMonths(firstOfMonth(agencyDay()), -1), 3) });
  // Six days ago is within the limit even at the start of a month, when that day belongs to the
  // month before.
  book(62, { paid_at: addDays(agencyDay(), -6) });
  expect(mailed()).toEqual([expect.stringMatching(/^Repasse: R\$ 62,00/)]);
});

it('tells what a payout consists of, in the mail, the receipt and the statement', async () => {
  const { services } = server;
  // A new landlord, whose account has no other entries
  const person = contactRecords(services)
    .all(AGENCY, { type: 'person' })
    .find(({ db_id }) => !knownLandlordAccount(services, AGENCY, db_id))!;
  const { db_id: account } = landlordAccountOf(services, AGENCY, person.db_id);
  const add = (transaction_type: StoredLandlordEntry['transaction_type'], value: number, more = {}): number =>
    bookLandlordEntry(services, AGENCY, account, { transaction_type, value, ...more }).db_id;
  // Books a paid invoice as one entry worth the sum of its parts, 1,000 − 80 = 920 for the first,
  // and a fixed fee of 100.
  const rent = (invoice_id: string, parts: [string, number][]): void => {
    const paid = { invoice_id, invoice_is_paid: true };
    const value = sumMoney(parts.map(([, part]) => part));
    add('invoice', value, { ...paid, parts: parts.map(([description, part]) => ({ description, value: part })) });
    add('management_fee', 100, paid);
  };
  const linesIn = async (query: string): Promise<string[]> => {
    const path = `/financial/landlord/account/${account}/onlending-statement?${query}`;
    const { body } = (await server.as('ana').get<{ body: string }>(path)).body;
    // Skips rows that start with a header cell. The description is in the last cell but one,
    // without its small print, and the amount in the last. Splitting removes the start of the
    // cell's tag, so it is put back before the markup is stripped.
    return [...body.matchAll(/<tr>(?!<th).*?<\/tr>/gs)].map(([row]) => {
      const cells = row.split('<td').slice(1);
      return `${wordsOf(`<td${cells.at(-2)!.replace(/<small>.*/, '')}`)} ${wordsOf(`<td${cells.at(-1)}`)}`;
    });
  };
  // A rent of 1,000 less a repair of 80, and a fee of 100. The window of 120 is deducted from the payout: 700.
  rent('901', [
    ['Aluguel', 1000],
    ['Chuveiro', -80],
  ]);
  add('expense', 120, { description: 'Vidro' });
  // The parts add up to 920 − 100 − 120 = 700, so nothing is left over and the statement has no
  // balance line.
  const automatic = add('onlending', 700, { invoice_id: '901', invoice_is_paid: true });
  const rentLines = ['Aluguel R$ 1.000,00', 'Chuveiro -R$ 80,00', 'Taxa de administração -R$ 100,00'];
  expect(await linesIn(`landlord_transaction_id=${automatic}`)).toEqual([
    ...rentLines,
    'Débito -R$ 120,00',
    'Repasse -R$ 700,00',
    'Valor do repasse R$ 700,00',
  ]);
  // The next rent is paid by hand, but for 50.
  rent('902', [['Aluguel', 1000]]);
  // This payout names no invoice. Its statement runs on from the first payout, which left 0, and
  // ends with 1,000 − 100 − 850 = 50.
  const byHand = add('onlending', 850);
  expect(await linesIn(`landlord_transaction_id=${byHand}`)).toEqual([
    ...rentLines,
    'Débito -R$ 120,00',
    'Repasse -R$ 700,00',
    'Aluguel R$ 1.000,00',
    'Taxa de administração -R$ 100,00',
    'Repasse -R$ 850,00',
    `Saldo em ${writtenDay(agencyDay())} R$ 50,00`,
    'Valor do repasse R$ 850,00',
  ]);
  expect(await linesIn('')).toEqual(expect.arrayContaining(rentLines));

  const { values } = person;
  contactRecords(services).update(AGENCY, person.db_id, { values: { ...values, email: ['dono@correio.exemplo'] } });
  wish(true);
  // The entry was booked without a lease. Naming the one that is switched on lets the notice
  // through, since only the switch is read from a named lease.
  landlordEntries(services).update(AGENCY, automatic, { lease: { db_id: lease.db_id, code: lease.code } });
  expect(mailed()).toEqual([expect.stringMatching(/700,00 ?Aluguel: R\$ 1\.000,00.*Débito: -R\$ 120,00 \(Vidro\)/)]);
});

it('names rent and fee that went back to a tenant in the payout of another home', () => {
  const { services } = server;
  // The persons used by former tests have an account by now, so this finds another one.
  const contact = contactRecords(services)
    .all(AGENCY, { type: 'person' })
    .find(({ db_id }) => !knownLandlordAccount(services, AGENCY, db_id))!;
  const { db_id: account } = landlordAccountOf(services, AGENCY, contact.db_id);
  const add = (
    transaction_type: StoredLandlordEntry['transaction_type'],
    value: number,
    days: number,
    invoice?: string,
  ): StoredLandlordEntry =>
    bookLandlordEntry(services, AGENCY, account, {
      ...{ transaction_type, value, paid_at: addDays(agencyDay(), -days) },
      ...(invoice && { invoice_id: invoice, invoice_is_paid: true }),
    });
  add('invoice', 3100, 30, '904');
  add('management_fee', 310, 30, '904');
  // Pays out 3,100 − 310 = 2,790, which brings the account back to zero. These three entries
  // therefore don't show up in the later payout.
  add('onlending', 2790, 28, '904');
  // 11 of 31 days go back, and the agency returns its fee on them. A repair of 80 is deducted, too.
  add('expense', 1100, 10, '905');
  add('income', 110, 10, '905');
  add('expense', 80, 9);
  add('invoice', 2000, 1, '906');
  add('management_fee', 200, 1, '906');
  // 2,000 − 200 − 1,100 + 110 − 80
  const { opening, entries, closing } = accountOfPayout(services, AGENCY, add('onlending', 730, 0, '906'));
  // Invoice 906, which the payout names, comes first although its day is later than those of the
  // other deductions. Those follow by day, even if they belong to another invoice. An opening and
  // closing of 0 show that the lines explain the payout in full.
  expect([opening, entries.map(({ value }) => value), closing]).toEqual([0, [2000, -200, -1100, 110, -80, -730], 0]);
});

it('names a rent whose payment was entered only after a payout, for a day before it', async () => {
  const { services } = server;
  const contact = contactRecords(services)
    .all(AGENCY, { type: 'person' })
    .find(({ db_id }) => !knownLandlordAccount(services, AGENCY, db_id))!;
  const { db_id: account } = landlordAccountOf(services, AGENCY, contact.db_id);
  const daysAgo = (days: number): Day => addDays(agencyDay(), -days);
  const add = (
    transaction_type: StoredLandlordEntry['transaction_type'],
    value: number,
    paid_at: Day,
    invoice_id?: string,
  ): StoredLandlordEntry =>
    bookLandlordEntry(services, AGENCY, account, {
      transaction_type,
      value,
      paid_at,
      ...(invoice_id && { invoice_id }),
    });
  // Rent and fee aren't marked as paid yet, so the payout of 1,000 is covered by the income alone.
  add('invoice', 800, daysAgo(9), '903');
  add('management_fee', 50, daysAgo(9), '903');
  add('income', 1000, daysAgo(5));
  add('onlending', 1000, daysAgo(4));
  // The times of both are compared.
  await new Promise((resolve) => setTimeout(resolve, 2));
  // The payment is entered now, but for the day of the former payout. By the day alone, rent and
  // fee could pass as covered by that payout, and the next one would leave them out.
  settleInvoiceEntries(services, AGENCY, '903', daysAgo(4));
  const { opening, entries, closing } = accountOfPayout(services, AGENCY, add('onlending', 750, daysAgo(0)));
  expect([opening, entries.map(({ value }) => value), closing]).toEqual([0, [800, -50, -750], 0]);
});

/** The address of the receipt in the mail about the payout of this amount. */
function receiptOf(amount: string): string {
  const mail = emailRecords(server.services)
    .all(AGENCY)
    .findLast(({ subject }) => subject.includes(amount))!;
  // Drops the host, because the test asks the app by path, and turns the escaped ampersands of the
  // markup back.
  return /href="https?:\/\/[^/]+([^"]+)"/.exec(mail.body)![1]!.replaceAll('&amp;', '&');
}

it('shows in a mailed receipt what has become of the payout', async () => {
  const { services, app } = server;
  wish(true);
  const payout = book(1131, { debit: usualAccount(services, AGENCY)!.db_id });
  mailed();
  // The address is read only once, so it is the page behind it that has to follow the changes.
  const address = receiptOf('1.131,00');
  const opened = async (): Promise<string> => wordsOf((await app.inject(address)).body);
  expect(await opened()).toMatch(/Valor do repasse R\$ 1\.131,00/);
  changeLandlordEntry(services, AGENCY, payout.db_id, { value: 1000 });
  expect(await opened()).toMatch(/Valor do repasse R\$ 1\.000,00/);
  changeTransaction(services, AGENCY, payout.transaction!, { paid: false });
  expect(await opened()).toContain('não consta mais como pago');
  changeTransaction(services, AGENCY, payout.transaction!, { paid: true, paid_at: agencyDay() });
  expect(await opened()).toMatch(/Valor do repasse R\$ 1\.000,00/);
  removeLandlordEntry(services, AGENCY, payout.db_id);
  expect(await opened()).toContain('não consta mais como pago');
});

it('shows the notice and its receipt only to those who may read landlord accounts', async () => {
  wish(true);
  book(33);
  mailed();
  const mail = emailRecords(server.services)
    .all(AGENCY)
    .find(({ subject }) => subject.includes('33,00'))!;
  expect((await server.app.inject(receiptOf('33,00'))).body).toContain('R$ 33,00');
  const open = async (who: string): Promise<number> => (await server.as(who).get(`/email/told-${mail.code}`)).status;
  // The receipt opens without a user, but the mail in the agency's view needs one with the right
  // to read it. Others get 404.
  expect([await open('ana'), await open('bruno')]).toEqual([200, 404]);
});
