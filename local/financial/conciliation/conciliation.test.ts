/*
 * Tests how bank statements are reconciled with the agency's transactions, mostly through the REST
 * API of a test server and partly by calling the stores directly. A test imports statement lines,
 * links them to transactions or undoes that, and compares amounts, days of payment and balances.
 * All tests share one server and database, so each opens accounts of its own, and unusual amounts
 * such as 61.17 keep proposals apart from what other tests leave behind. Where the bank should pay
 * something, the test sets the date and runs the minute job itself.
 */
import { addDays, partsOf } from '#core/dates/day';
import { instantOf } from '#core/dates/instant';
import type { ConciliationList, ConciliationTransaction, ConciliationTransactionItem } from '#financial/conciliation';
import type { FinancialTransaction } from '#financial/financial-transaction';
import { commissionBooks } from '#local/deals/deal-hooks';
import { dealRecords } from '#local/deals/deal-records';
import { AGENCY_ZONE, agencyDay } from '#local/settings/agency-day';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';
import { financialAccounts, newAccount, saveAccount } from '../account-records.ts';
import { attachmentRecords } from '../attachments.ts';
import { type Booking, bookTransaction, changeTransaction, continueSeries } from '../cash-book.ts';
import { financial } from '../financial.ts';
import { bookLandlordEntry } from '../landlords/landlord-book.ts';
import { landlordAccounts, landlordEntries } from '../landlords/landlord-records.ts';
import { ledgerOf } from '../ledger.ts';
import { type StoredTransaction, transactionRecords } from '../transaction-records.ts';
import { linkLine } from './statement-links.ts';
import { addLines, changeStatement, type StatementLine, statementLines, statementOf } from './statement-records.ts';

let server: TestServer;
let rafael: TestClient;
/**
 * Its data has to contain a landlord account and a deal, as some tests take the first one they
 * find.
 */
const database = 'serra-azul';
// Days of the same month, whatever today is.
const last = addDays(`${agencyDay().slice(0, 8)}01`, -1);
/**
 * `last` is the final day of the previous month. Even in a February of 28 days the three fall on
 * the 19th, 23rd and 26th, so they share the month that `read` asks for, and they are always in
 * the past.
 */
const [first, second, third] = [addDays(last, -9), addDays(last, -5), addDays(last, -2)];
const { year, month } = partsOf(first);

beforeAll(async () => {
  server = await startTestServer();
  rafael = server.as('rafael');
});
afterAll(() => server.close());

/**
 * Starts with 500, well before the first statement line, so the balances expected below are 500
 * plus or minus what a test books.
 */
const newAccountId = (more = {}): number =>
  saveAccount(
    server.services,
    database,
    newAccount({ name: 'Teste', start_at: addDays(first, -40), initial_value: 500, ...more }),
  ).db_id;
/**
 * Lines come newest first. Tests that need them in the order of their import reverse the list.
 */
const read = async (id: number, query = ''): Promise<ConciliationList> =>
  (
    await rafael.get<ConciliationList>(
      `/financial/account/${id}/conciliation/transactions?page=1&month=${month}&year=${year}${query}`,
    )
  ).body;
/**
 * Sends the whole line back with the changes on top, and no `refresh_key` unless a test passes
 * one. Empty `transactions` undo the links.
 */
const save = async (
  id: number,
  line: ConciliationTransaction,
  changes: Partial<ConciliationTransaction>,
): Promise<{ refresh_key: string; reload: boolean }> =>
  (
    await rafael.post<{ refresh_key: string; reload: boolean }>(
      `/financial/account/${id}/conciliation/transaction/${line.id}`,
      { ...line, ...changes },
    )
  ).body;
const transaction = async (id: number | string): Promise<FinancialTransaction> =>
  (await rafael.get<FinancialTransaction>(`/financial/transaction/${id}`)).body;

/**
 * Imports an OFX file with just the tags needed here. The closing balance gets the day of the last
 * line, so `lines` must be in order of date and not empty. With `numbers` as "N" the lines have
 * the bank ids N0, N1 and so on; without it they have none, and the import can only compare their
 * content.
 */
async function upload(
  id: number,
  lines: [day: string, value: number, memo: string][],
  balance: number,
  numbers = '',
): Promise<number> {
  const plain = (day: string): string => day.replaceAll('-', '');
  const rows = lines.map(
    ([day, value, memo], i) =>
      `<STMTTRN><DTPOSTED>${plain(day)}<TRNAMT>${value}${numbers && `<FITID>${numbers}${i}`}<MEMO>${memo}</STMTTRN>`,
  );
  const form = new FormData();
  form.append(
    'uploadFile',
    new Blob([
      `<OFX>${rows.join('')}<LEDGERBAL><BALAMT>${balance}<DTASOF>${plain(lines.at(-1)![0])}</LEDGERBAL></OFX>`,
    ]),
    'extrato.ofx',
  );
  return (await rafael.post(`/financial/account/${id}/conciliation`, form)).status;
}

it('returns the balances of bank and agency by day, and imports no line twice', async () => {
  const id = newAccountId();
  // Paid but not linked to any line: it counts for the agency's balance, 500 - 30 = 470, whatever
  // the bank says.
  bookTransaction(server.services, database, {
    transaction_type: 'expense',
    value: 30,
    debit: id,
    paid: true,
    due_date: first,
  });
  const lines: Parameters<typeof upload>[1] = [
    [first, -30, 'PADARIA'],
    [first, 100, 'PIX'],
    [third, -7.5, 'TARIFA'],
  ];
  // The first file ends with 500 - 30 + 100 = 570. The second repeats its two lines and adds the
  // third, 570 - 7.5 = 562.5. If repeated lines were stored again, the list would have five items
  // instead of three.
  expect(await upload(id, lines.slice(0, 2), 570)).toBe(200);
  expect(await upload(id, lines, 562.5)).toBe(200);
  const list = await read(id);
  // `last_item` marks the last line shown for each day. On the first day that is PADARIA, because
  // later lines of a day are listed before earlier ones.
  expect(list.items.map((line) => [line.description, line.value, line.last_item])).toEqual([
    ['TARIFA', -7.5, true],
    ['PIX', 100, false],
    ['PADARIA', -30, true],
  ]);
  // The page expects the bank's balances in ascending order and the agency's in descending order.
  expect(list.conciliations).toEqual([
    { conciliation_paid_at: first, conciliation_balance: 570 },
    { conciliation_paid_at: third, conciliation_balance: 562.5 },
  ]);
  // The agency stays at 470 on both days, as statement lines without a link don't move its own
  // balance.
  expect(list.financial_values).toEqual([
    { financial_paid_at: third, financial_balance: 470 },
    { financial_paid_at: first, financial_balance: 470 },
  ]);
  // Nothing is booked before the first day, so the balance carried into the list is the initial
  // value.
  expect(list).toMatchObject({ last_financial_balance: 500, next_page: null, getting_more_transactions: false });
  expect((await rafael.post(`/financial/account/${id}/conciliation`, new FormData())).status).toBe(400);
});

it("proposes what a line may stand for, pays it by the bank's word and takes that back", async () => {
  const [id, other] = [newAccountId(), newAccountId()];
  await upload(id, [[second, -120, 'BOLETO']], 380);
  const book = (debit: number, due_date: string, value = 120): string =>
    String(bookTransaction(server.services, database, { transaction_type: 'expense', value, debit, due_date }).db_id);
  // Only this one is expected as a proposal: same account, same amount, due two days after the
  // line. Of the three below, one belongs to an account without such a line, one is due nine days
  // away, and one differs by 1.
  const wanted = book(id, addDays(second, 2));
  book(other, second);
  book(id, addDays(second, 9));
  book(id, second, 121);
  const match = await rafael.get<ConciliationTransactionItem[]>(
    `/financial/transactions/conciliation-match?due_date=${second}&value=-120`,
  );
  expect(match.body).toMatchObject([{ transaction_id: wanted, value: -120 }]);

  const [line] = (await read(id)).items;
  await save(id, line!, { transactions: match.body });
  // The line sets the day of payment, not the due date two days later.
  expect(await transaction(wanted)).toMatchObject({ paid: true, paid_at: second, conciliated: true });
  const refusal = { message: 'Not permitted, has conciliation transaction link' };
  // `value` is one of the fields that `changeTransaction` locks while statement lines are linked.
  expect((await rafael.post(`/financial/transaction/${wanted}`, { value: 1 })).body).toEqual(refusal);
  expect((await rafael.delete(`/financial/transaction/${wanted}`)).body).toEqual(refusal);
  // The line can't be deleted either, until its links are undone.
  expect((await rafael.delete(`/financial/account/${id}/conciliation/transaction/${line!.id}`)).status).toBe(400);

  await save(id, line!, { transactions: [] });
  // The link has paid the transaction, so undoing it also takes back the payment and its date.
  expect(await transaction(wanted)).toMatchObject({ paid: false, paid_at: null, conciliated: false });
  // The flag is true here although nothing is linked any more, so it can't serve as a test for
  // links.
  expect((await read(id)).items[0]).toMatchObject({ transactions: [], automatically_reconciled: true });
  await rafael.delete(`/financial/account/${id}/conciliation/transaction/${line!.id}`);
  // A deleted line stays in the list and only changes its status.
  expect((await read(id)).items[0]!.status).toBe('deleted');
});

// Linking one open transaction to a line of another amount changes the transaction: it takes the
// line's amount, and if the line covers only a part, the rest becomes an open transaction of its
// own. Undoing the links has to restore the original. The tests also cover the cases in which the
// agreed amount must stay.
describe('the amounts of linked transactions', () => {
  const bill = { transaction_type: 'expense', value: 500, due_date: first } as const;
  /** All transactions of an account: their amounts, and the day of payment if they are paid. */
  const booked = (account: number): string[] =>
    transactionRecords(server.services)
      .all(database, { accounts: { has: String(account) } })
      .map(({ value, paid, paid_at }) => `${value}${paid ? ` on ${paid_at}` : ''}`);
  /** Links each line, earliest first, to these of the account's open or own transactions. */
  async function link(id: number, values: number[], choose: (i: number) => number[]): Promise<void> {
    const days = [first, second, third];
    await upload(
      id,
      values.map((value, i) => [days[i]!, value, 'PIX']),
      0,
    );
    // The list is newest first, hence the reversal. `choose` is called just before each save, so
    // it can return the rest that the previous link has only just created.
    for (const [i, line] of (await read(id)).items.toReversed().entries()) {
      // The id is all that these tests send of a transaction, so the cast hides the other fields.
      const transactions = choose(i).map((key) => ({ transaction_id: String(key) }) as ConciliationTransactionItem);
      await save(id, line, { transactions });
    }
  }
  // After a partial payment, this finds the rest.
  const openIn = (account: number): number[] =>
    transactionRecords(server.services)
      .all(database, { accounts: { has: String(account) }, paid: false })
      .map((one) => one.db_id);
  // The agency's own balance at the end of the month. The closing balance of 0 that `link` imports
  // has no part in it.
  const balance = (account: number): number =>
    ledgerOf(server.services).balance(database, 'account', last, account).balance;

  // Each row names the booking, the lines, the transactions expected afterwards and the agency's
  // balance. For "a last part that is higher", the first line turns the 500 into 200 paid and 300
  // open. The second line of 350 then pays that rest, which takes the line's amount, and the
  // balance is 500 - 200 - 350 = -50. In the last two rows the amount stays 500 although the line
  // says 520, because the bill was already paid or belongs to an invoice.
  it.each<[string, Partial<Booking>, lines: number[], paid: string[], balance: number]>([
    ['a bill that costs more', { value: 600 }, [-702.1], [`702.1 on ${first}`], -202.1],
    ['a bill as expected', {}, [-500], [`500 on ${first}`], 0],
    ['a first part', {}, [-200], [`200 on ${first}`, '300'], 300],
    ['both parts', {}, [-200, -300], [`200 on ${first}`, `300 on ${second}`], 0],
    ['a last part that is higher', {}, [-200, -350], [`200 on ${first}`, `350 on ${second}`], -50],
    ['three parts', {}, [-200, -100, -200], [`200 on ${first}`, `100 on ${second}`, `200 on ${third}`], 0],
    ['income in parts', { transaction_type: 'income' }, [120.5], [`120.5 on ${first}`, '379.5'], 620.5],
    ['a refund in parts', { value: -90 }, [50], [`-50 on ${first}`, '-40'], 550],
    ['a bill without an amount', { value: 0 }, [-80], [`80 on ${first}`], 420],
    ['a bill that was paid already', { paid: true }, [-520], [`500 on ${first}`], 0],
    ["an invoice's bill", { invoice_id: '1' }, [-520], [`500 on ${first}`], 0],
  ])('takes the amount of the line for %s, until the links are undone', async (_, more, lines, paid, expected) => {
    // The parts must join to the same whole whichever link is undone first. `items` undoes the
    // latest line first, the reversed list the earliest.
    for (const inOrder of [true, false]) {
      const id = newAccountId();
      const side = more.transaction_type === 'income' ? 'credit' : 'debit';
      // A credit for income and a debit for the rest put the transaction in the new account either
      // way.
      const { db_id } = bookTransaction(server.services, database, { ...bill, ...more, [side]: id });
      const before = booked(id);
      // The first line pays the booked transaction, each later one whatever is still open, which
      // is the rest of it.
      await link(id, lines, (i) => (i ? openIn(id) : [db_id]));
      expect([booked(id), balance(id)]).toEqual([paid, expected]);
      const { items } = await read(id);
      for (const line of inOrder ? items : items.toReversed()) await save(id, line, { transactions: [] });
      // Comparing the full list also proves that no rest is left over.
      expect(booked(id)).toEqual(before);
    }
  });

  it('keeps the amounts of several, and of payouts', async () => {
    const id = newAccountId();
    // Together 550, against a line of 600. The difference can't be assigned to one of them, so
    // both keep their amounts and are only marked as paid.
    const several = [300, 250].map((value) =>
      bookTransaction(server.services, database, { ...bill, value, debit: id }),
    );
    const { db_id: account } = landlordAccounts(server.services).all(database, {})[0]!;
    // Planned for a day in the future and 10 more than its line of 80. The link must move the day
    // to that of the line but leave the 90 alone.
    const payout = { transaction_type: 'onlending', value: 90, debit: id, paid_at: addDays(agencyDay(), 9) } as const;
    const { transaction: paidOut } = bookLandlordEntry(server.services, database, account, payout);
    await link(id, [-600, -80], (i) => (i ? [paidOut!] : several.map((one) => one.db_id)));
    expect(booked(id)).toEqual([`300 on ${first}`, `250 on ${first}`, `90 on ${second}`]);
  });

  it('goes on with the agreed amount if the last repetition so far costs another one', async () => {
    for (const paid of [-702.1, -200]) {
      const id = newAccountId();
      // Three days ahead, so the next yearly date lies just beyond the one year for which
      // `bookTransaction` creates repetitions. The series therefore has a single one, and later
      // ones are copied from it after its amount has changed.
      const due_date = addDays(agencyDay(), 3);
      const repeat = { repeat_type: 'recurrent', repeat_frequency: 'yearly' } as const;
      const { db_id, series } = bookTransaction(server.services, database, { ...bill, ...repeat, due_date, debit: id });
      await link(id, [paid], () => [db_id]);
      // 800 days reach the second and third yearly dates but not the fourth, so the series has
      // three repetitions.
      continueSeries(server.services, database, addDays(due_date, 800));
      const values = (): number[] =>
        transactionRecords(server.services)
          .all(database, { series }, ['due_date'])
          .map((one) => one.value);
      // Later repetitions cost the agreed 500, not what the first happened to cost. For the
      // partial payment of 200 the open rest of 300 isn't in this list, so it doesn't belong to
      // the series.
      expect(values()).toEqual([-paid, 500, 500]);
      await save(id, (await read(id)).items[0]!, { transactions: [] });
      expect(values()).toEqual([500, 500, 500]);
    }
  });

  it('keeps the files of a rest that joins its transaction again', async () => {
    const id = newAccountId();
    const { db_id } = bookTransaction(server.services, database, { ...bill, debit: id });
    await link(id, [-200], () => [db_id]);
    // Files refer to their transaction by this key. The rest ceases to exist when the link is
    // undone, so its file has to be handed over to the transaction that remains.
    const owner = `transaction:${openIn(id)[0]}`;
    const file = { name: 'Boleto.pdf', file_type: 'application/pdf', size: '1 KB', url: '', path: '' };
    attachmentRecords(server.services).insert(database, { ...file, owner });
    await save(id, (await read(id)).items[0]!, { transactions: [] });
    expect(await transaction(db_id)).toMatchObject({ value: 500, attachments: [{ name: 'Boleto.pdf' }] });
  });

  it('remembers each line once from which a part was unlinked', async () => {
    const id = newAccountId();
    const { db_id } = bookTransaction(server.services, database, { ...bill, debit: id });
    // Only imports the three lines here, as it links each of them to nothing.
    await link(id, [-200, -100, -50], () => []);
    for (const line of (await read(id)).items) {
      await save(id, line, { transactions: [{ transaction_id: String(db_id) }] as ConciliationTransactionItem[] });
      await save(id, line, { transactions: [] });
    }
    // One entry for each of the three lines, although each link split the bill and each undoing
    // joined it again.
    expect(transactionRecords(server.services).get(database, db_id)!.unlinked).toHaveLength(3);
  });

  it('has the bank pay a bill only after all lines are explained that were linked to its parts', async () => {
    const { services } = server;
    const id = newAccountId();
    const boleto = { payment_method: 'Boleto', bar_code: '8'.repeat(48) } as const;
    const { db_id } = bookTransaction(services, database, { ...bill, ...boleto, debit: id });
    // 200 pays a part of the bill, 300 its rest. Both links are undone next, so the joined bill
    // has to remember both lines, including the one that was linked to the rest.
    await link(id, [-200, -300], (i) => (i ? openIn(id) : [db_id]));
    for (const line of (await read(id)).items) await save(id, line, { transactions: [] });
    // Switched on only now, so that nothing in the steps before goes to the bank.
    financialAccounts(services).update(database, id, { has_integration: true });
    const paid: boolean[] = [];
    for (const line of statementLines(services).all(database, { account: id })) {
      // Another payment of the same amount explains the line, which shows that the line wasn't for
      // the bill.
      const other = { transaction_type: 'expense', value: -line.value, debit: id, paid: true } as const;
      linkLine(services, database, line, [bookTransaction(services, database, other).db_id]);
      financial.everyMinute!(services);
      paid.push(transactionRecords(services).get(database, db_id)!.paid);
    }
    // After the first line the other one could still stand for a part of the bill, so the minute
    // job must wait. After both it pays.
    expect(paid).toEqual([false, true]);
  });

  it('divides a transfer for both of its accounts', async () => {
    const [from, to] = [newAccountId(), newAccountId()];
    const transfer = { transaction_type: 'transference', value: 90, debit: from, credit: to, due_date: first } as const;
    const { db_id } = bookTransaction(server.services, database, transfer);
    // This link divides the transfer of 90 into 50 and 40. The line of the other account then
    // finds a transfer of 50 already, so nothing is divided again.
    await link(from, [-50], () => [db_id]);
    await link(to, [50], () => [db_id]);
    // Both accounts show the same two transfers, one as debit and the other as credit.
    expect([booked(from), booked(to)]).toEqual([
      [`50 on ${first}`, '40'],
      [`50 on ${first}`, '40'],
    ]);
    // The transfer is whole again only once neither account has a line linked to it.
    for (const id of [from, to]) await save(id, (await read(id)).items[0]!, { transactions: [] });
    expect(booked(from)).toEqual(['90']);
  });

  it('charges a landlord each part of a repair on the day of its payment', async () => {
    const { services } = server;
    const id = newAccountId();
    const { db_id: account } = landlordAccounts(services).all(database, {})[0]!;
    const repair = { transaction_type: 'expense', value: 340, paid_at: addDays(agencyDay(), 9), debit: id } as const;
    const { transaction: whole } = bookLandlordEntry(services, database, account, repair);
    // Other tests use the same landlord, so only entries paid from this test's account count. The
    // second value is the day of payment, or `false` while the entry isn't settled.
    const charged = (): unknown[] =>
      landlordEntries(services)
        .all(database, { account })
        .flatMap(({ debit, paid_at, value, settled }) => (debit === id ? [[value, settled && paid_at]] : []));
    // The repair costs 340. The first line leaves a rest of 140, and the second pays that with
    // 150, so the landlord is charged 350 in all.
    await link(id, [-200, -150], (i) => (i ? openIn(id) : [whole!]));
    expect(charged()).toEqual([
      [-200, first],
      [-150, second],
    ]);
    for (const line of (await read(id)).items) await save(id, line, { transactions: [] });
    // Undoing both links leaves one entry with the former amount, not settled.
    expect(charged()).toEqual([[-340, false]]);
  });

  it("leaves the rest of a broker's commission open when the deal is reopened", async () => {
    const { services } = server;
    const id = newAccountId();
    // A copy under an id of its own, so that the deal taken back below is the one that this test's
    // `deal_key` names.
    const deal = { ...dealRecords(services).all(database)[0]!, db_id: 98765 };
    const share = { deal_key: String(deal.db_id), commission: 1 } as const;
    const { db_id } = bookTransaction(services, database, { ...bill, ...share, debit: id });
    await link(id, [-200], () => [db_id]);
    commissionBooks.get(services)!.takeBack(database, deal);
    // Taking back the commission must touch neither the paid part nor the open rest of a
    // transaction that a line confirms in part.
    expect(booked(id)).toEqual([`200 on ${first}`, '300']);
  });

  it('has the client read the month again when an amount has changed', async () => {
    const id = newAccountId();
    await upload(id, [[first, -200, 'PIX']], 300);
    const { db_id } = bookTransaction(server.services, database, { ...bill, debit: id });
    const [line] = (await read(id)).items;
    const transactions = [{ transaction_id: String(db_id) }] as ConciliationTransactionItem[];
    // The client still shows the bill with 500, but the link has made it 200, so its list is out
    // of date even though nobody else has changed anything.
    expect(await save(id, line!, { transactions })).toMatchObject({ reload: true });
    expect((await read(id)).items[0]!.transactions).toMatchObject([{ value: -200 }]);
    expect(await save(id, line!, { transactions: [] })).toMatchObject({ reload: true });
  });
});

it("proposes only transactions of the line's account", async () => {
  const [mine, other] = [newAccountId(), newAccountId()];
  // Both accounts have an equal line on the same day, so amount and date alone can't tell whose
  // fee it is. Only `account_id` can.
  for (const id of [mine, other]) await upload(id, [[first, -61.17, 'TARIFA']], 438.83);
  // In the shape that the REST API takes, with the account as an object and its id as text, unlike
  // the plain `debit` of a booking.
  const fee = {
    transaction_type: 'expense',
    value: 61.17,
    due_date: first,
    account_debit: { db_id: String(other), name: '' },
  };
  await rafael.post('/financial/transactions', fee);
  const proposed = async (id: number): Promise<unknown> =>
    (await rafael.get(`/financial/transactions/conciliation-match?due_date=${first}&value=-61.17&account_id=${id}`))
      .body;
  expect(await proposed(mine)).toEqual([]);
  expect(await proposed(other)).toHaveLength(1);
});

it('proposes a transaction to the nearer of two equal lines only', async () => {
  const id = newAccountId();
  await upload(
    id,
    [
      [first, -33.21, 'TARIFA'],
      [third, -33.21, 'TARIFA'],
    ],
    433.58,
  );
  bookTransaction(server.services, database, { transaction_type: 'expense', value: 33.21, debit: id, due_date: first });
  const proposed = async (day: string): Promise<unknown> =>
    (await rafael.get(`/financial/transactions/conciliation-match?due_date=${day}&value=-33.21`)).body;
  // The transaction is due on the day of the first line. The second has the same amount and lies
  // within a week of it, but gets no proposal, as the first is nearer.
  expect([await proposed(first), await proposed(third)]).toMatchObject([[{ value: -33.21 }], []]);
});

it('reconciles a transfer at both of its accounts', async () => {
  const [from, to] = [newAccountId(), newAccountId()];
  const { db_id } = bookTransaction(server.services, database, {
    transaction_type: 'transference',
    value: 90,
    debit: from,
    credit: to,
    due_date: first,
  });
  await upload(from, [[first, -90, 'SAIDA']], 410);
  await upload(to, [[second, 90, 'ENTRADA']], 590);
  for (const [id, value] of [
    [from, -90],
    [to, 90],
  ] as const) {
    const [line] = (await read(id)).items;
    const { body } = await rafael.get<ConciliationTransactionItem[]>(
      `/financial/transactions/conciliation-match?due_date=${line!.paid_at}&value=${value}`,
    );
    // The same transfer is proposed with the sign that each account sees: -90 where the money
    // leaves, 90 where it arrives.
    expect(body).toMatchObject([{ transaction_id: String(db_id), value }]);
    await save(id, line!, { transactions: body });
  }
  // The second link, from a later line, doesn't move the day of payment that the first has set.
  expect(await transaction(db_id)).toMatchObject({ paid: true, paid_at: first });
  const unlink = async (id: number): Promise<unknown> => save(id, (await read(id)).items[0]!, { transactions: [] });
  await unlink(from);
  // The line of the receiving account still confirms the payment, so it holds until that link is
  // undone as well.
  expect(await transaction(db_id)).toMatchObject({ paid: true, paid_at: first });
  await unlink(to);
  expect(await transaction(db_id)).toMatchObject({ paid: false, paid_at: null });
});

it("tells a client of others' changes, and not of its own saves on their way", async () => {
  const id = newAccountId();
  await upload(
    id,
    [
      [first, -1, 'A'],
      [first, -2, 'B'],
    ],
    497,
  );
  const { items, refresh_key } = await read(id);
  const [a, b] = items as [ConciliationTransaction, ConciliationTransaction];
  // The number says how many of the client's own saves are on their way, so that changes made by
  // these aren't taken for somebody else's.
  expect((await save(id, a, { refresh_key, conciliation_transactions_updating: 1 })).reload).toBe(false);
  // Sent with the key from before the first save, which is therefore outdated. With 2 saves
  // announced, the server can explain the difference, and no reload is needed.
  const answer = await save(id, b, { refresh_key, conciliation_transactions_updating: 2 });
  expect(answer.reload).toBe(false);
  // Without a key or a number, this stands for a save by another client.
  await save(id, a, {});
  // The key is that of the last answer and only one save is announced, so the change in between
  // must come from somebody else.
  expect((await save(id, b, { refresh_key: answer.refresh_key, conciliation_transactions_updating: 1 })).reload).toBe(
    true,
  );
});

it('has an account with a bank link wait for its lines, and links what the agency had the bank pay', async () => {
  const id = newAccountId({ has_integration: true });
  const pix = { payment_method: 'Pix', pix_key: 'dona@correio.exemplo', pix_key_type: 'email' };
  // Paid from an account with a bank link, so the bank makes this payment itself. That is what
  // later has its line linked without a user.
  bookTransaction(server.services, database, {
    transaction_type: 'expense',
    value: 40,
    debit: id,
    paid: true,
    due_date: first,
    ...pix,
  });
  const other = newAccountId();
  // Paid by hand from an account without a bank link. It is confirmed at that account below, but
  // must still appear as a line of the receiving one, since each account is confirmed separately.
  bookTransaction(server.services, database, {
    transaction_type: 'transference',
    value: 15,
    debit: other,
    credit: id,
    paid: true,
    due_date: first,
  });
  await upload(other, [[first, -15, 'SAIDA']], 485);
  const [line] = (await read(other)).items;
  const { body } = await rafael.get<ConciliationTransactionItem[]>(
    `/financial/transactions/conciliation-match?due_date=${first}&value=-15`,
  );
  await save(other, line!, { transactions: body });
  // The first request only asks the bank, so there are no lines yet and the client is told to
  // wait.
  expect(await read(id, '&getting_more_transactions=true')).toMatchObject({
    items: [],
    getting_more_transactions: true,
  });
  const statement = statementOf(server.services, database, id);
  // Moves the question back by 5 seconds, past the 3 that the simulated bank takes, so the next
  // read gets the answer without waiting.
  changeStatement(server.services, database, statement, { asking_since: Date.now() - 5000 });
  const { items, getting_more_transactions, conciliations } = await read(id, '&getting_more_transactions=true');
  expect(getting_more_transactions).toBe(false);
  // Both lines arrive, but only the payment that the bank made itself is linked. The transfer
  // waits for a user.
  expect(items.map((line) => [line.value, line.transactions.length, line.automatically_reconciled])).toEqual([
    [15, 0, false],
    [-40, 1, true],
  ]);
  // 500 - 40 + 15. The simulated bank reports just its latest balance, hence a single item.
  expect(conciliations).toEqual([{ conciliation_paid_at: first, conciliation_balance: 475 }]);
  // A month long before the account starts has no lines and never will, so the client can stop
  // asking.
  const before = await rafael.get(`/financial/account/${id}/conciliation/transactions?page=1&month=1&year=2001`);
  expect(before.body).toEqual({ message: 'There are not more transactions' });
});

it('leaves payments to users whose link to a statement line was undone', async () => {
  const { services } = server;
  const id = newAccountId();
  // Booked as paid while the account has no bank link yet, so it has no `operation_id` and counts
  // as paid by hand.
  const byHand = bookTransaction(services, database, {
    ...{ transaction_type: 'expense', value: 70, debit: id, paid: true, payment_method: 'Pix' },
    ...{ pix_key: 'dona@correio.exemplo', pix_key_type: 'email' },
  });
  financialAccounts(services).update(database, id, { has_integration: true });
  const boleto = { payment_method: 'Boleto', bar_code: '8'.repeat(48) } as const;
  const bill = bookTransaction(services, database, {
    ...{ transaction_type: 'expense', value: 90, debit: id, due_date: agencyDay(), paid: false, ...boleto },
    ...{ repeat_type: 'recurrent', repeat_frequency: 'monthly' },
  });
  const { db_id: account } = landlordAccounts(services).all(database, {})[0]!;
  const payout = bookLandlordEntry(services, database, account, {
    ...{ transaction_type: 'onlending', value: 2790, debit: id, paid_at: addDays(agencyDay(), 1) },
    ...{ invoice_id: '1', invoice_is_paid: true, pix_key: 'dona@correio.exemplo', pix_key_type: 'email' },
  });
  const payments = [bill.db_id, payout.transaction!, byHand.db_id];
  // Runs the minute job at noon of a day in the agency's time zone and tells which payments the
  // bank has made. Only `Date` is faked, so timers keep working, and the real clock is back before
  // the records are read.
  const sent = (day: string): boolean[] => {
    vi.useFakeTimers({ toFake: ['Date'], now: instantOf(day, '12:00', AGENCY_ZONE) });
    financial.everyMinute!(services);
    vi.useRealTimers();
    return payments.map((one) => !!transactionRecords(services).get(database, one)!.operation_id);
  };
  const lines = addLines(services, database, id, [
    { key: 'bill', day: agencyDay(), value: -90, description: '' },
    { key: 'payout', day: agencyDay(), value: -2790, description: '' },
    { key: 'byHand', day: agencyDay(), value: -70, description: '' },
  ]);
  // `linkLine` returns the stored line with its new links, which the outer call needs to undo
  // them.
  for (const [i, line] of lines.entries())
    linkLine(services, database, linkLine(services, database, line, [payments[i]!]), []);
  const later = addDays(agencyDay(), 40);
  // All three are due by then, and still the job sends none of them.
  expect(sent(later)).toEqual([false, false, false]);
  // It was paid before it was linked, so undoing the link must not take that payment back.
  expect(transactionRecords(services).get(database, byHand.db_id)).toMatchObject({ paid: true });
  // The next monthly repetition was never linked to a line, so the undone link of the first must
  // not hold it back.
  const [, next] = transactionRecords(services).all(database, { series: bill.series }, ['due_date']);
  expect(next).toMatchObject({ paid: true });

  // Linking and unlinking pays nothing, but a user does.
  for (const one of payments.slice(0, 2)) await rafael.post(`/financial/transaction/${one}`, { paid: true });
  expect(sent(later)).toEqual([false, true, false]);
});

// After a link is undone, the line might still stand for the payment, and paying through the bank
// could pay twice. The bank therefore has to wait until the line is explained by something else.
// Each case runs for a payout and for a bill, and names what happens before the due date and what
// happens between the due date and two days later.
describe('when the bank pays a payout and a bill of 100 that were unlinked from a statement line', () => {
  const [today, due, later] = [agencyDay(), addDays(agencyDay(), 2), addDays(agencyDay(), 4)];
  // What a case can do to its statement and payment. Lines are numbered from 0 in the order of the
  // case's list.
  interface Statement {
    /** Links a line to other transactions of these amounts, which were paid by hand. */
    link: (line: number, ...amounts: number[]) => void;
    /** Links a line to the payment, and undoes that. */
    tryLine: (line: number) => void;
    change: (changes: Partial<StoredTransaction>) => void;
    deleteLine: (line: number) => void;
    undoImport: () => Promise<unknown>;
    importAgain: () => Promise<unknown>;
  }
  // May return a promise, which the test awaits before it goes on.
  type Act = (statement: Statement) => unknown;
  const nothing: Act = () => undefined;

  // `before` happens before the due date, `after` two days after it. `paid` has the day of payment as of both days.
  it.each<[title: string, lines: [day: string, amount: number][], before: Act, after: Act, paid: (string | null)[]]>([
    ['while the line is open', [[today, 100]], nothing, nothing, [null, null]],
    ['once another transaction was linked', [[today, 100]], (it) => it.link(0, 100), nothing, [due, due]],
    ['if that happens after their day', [[today, 100]], nothing, (it) => it.link(0, 100), [null, later]],
    ['once two others add up to it', [[today, 100]], (it) => it.link(0, 60, 40), nothing, [due, due]],
    ['while others only explain a part', [[today, 100]], (it) => it.link(0, 60, 30), nothing, [null, null]],
    ['after the line was deleted', [[today, 100]], (it) => it.deleteLine(0), nothing, [null, null]],
    [
      'while an equal line is open',
      [
        [today, 100],
        [today, 100],
      ],
      (it) => it.link(0, 100),
      (it) => it.link(1, 100),
      [null, later],
    ],
    [
      'if an equal line is a month older',
      [
        [today, 100],
        [addDays(today, -30), 100],
      ],
      (it) => it.link(0, 100),
      nothing,
      [due, due],
    ],
    [
      'if one of two equal transfers was for several payments',
      [
        [today, 150],
        [today, 150],
      ],
      (it) => it.link(0, 150),
      (it) => it.link(1, 150),
      [null, later],
    ],
    [
      'if they were linked to two lines in turn',
      [
        [today, 150],
        [today, 100],
      ],
      (it) => (it.tryLine(1), it.link(1, 100)),
      (it) => it.link(0, 150),
      [null, later],
    ],
    ['after the import was undone', [[today, 100]], (it) => it.undoImport(), nothing, [null, null]],
    [
      'after it was undone and repeated',
      [[today, 100]],
      (it) => it.undoImport(),
      async (it) => (await it.importAgain(), it.link(0, 100)),
      [null, later],
    ],
    [
      'if an earlier version has not stored the line',
      [[today, 100]],
      (it) => (it.change({ unlinked: true }), it.link(0, 100)),
      nothing,
      [null, null],
    ],
    [
      'after a user has marked them as paid for a moment',
      [[today, 100]],
      (it) => (it.change({ paid: true, status: '' }), it.change({ paid: false })),
      nothing,
      [null, null],
    ],
  ])('%s', async (_, lines, before, after, expected) => {
    const { services } = server;
    const { db_id: account } = landlordAccounts(services).all(database, {})[0]!;
    for (const kind of ['payout', 'bill']) {
      const id = newAccountId();
      const [common, pix] = [
        { value: 100, debit: id, invoice_id: '1' },
        { pix_key: 'a@b.exemplo', pix_key_type: 'email' },
      ];
      // Both branches end with the id of an unpaid transaction over 100 that is due on `due`, so
      // the rest of the test needn't know the kind.
      const payment =
        kind === 'payout'
          ? bookLandlordEntry(services, database, account, {
              ...{ ...common, ...pix, transaction_type: 'onlending', paid_at: due, invoice_is_paid: true },
            }).transaction!
          : bookTransaction(services, database, {
              ...{ ...common, transaction_type: 'expense', due_date: due },
              ...{ payment_method: 'Boleto', bar_code: '8'.repeat(48) },
            }).db_id;
      const importAgain = (): Promise<unknown> =>
        upload(
          id,
          lines.map(([day, amount]) => [day, -amount, 'PIX']),
          0,
        );
      // Reads the line anew each time, because links and imports change or replace the stored
      // record.
      const lineAt = (i: number): StatementLine => statementLines(services).all(database, { account: id })[i]!;
      const statement: Statement = {
        // The other payments are booked as already paid, so they explain the line without being
        // sent by the minute job themselves.
        link: (line, ...amounts) => {
          const others = amounts.map((value) =>
            bookTransaction(services, database, { transaction_type: 'expense', value, debit: id, paid: true }),
          );
          const ids = others.map((other) => other.db_id);
          linkLine(services, database, lineAt(line), ids);
        },
        tryLine: (line) => {
          linkLine(services, database, linkLine(services, database, lineAt(line), [payment]), []);
        },
        change: (changes) => changeTransaction(services, database, payment, changes),
        // Sets the status in the store directly, without the checks of the REST route.
        deleteLine: (line) => statementLines(services).update(database, lineAt(line).db_id, { status: 'deleted' }),
        undoImport: () =>
          rafael.delete(
            `/financial/account/${id}/conciliation/file/${statementOf(services, database, id).files[0]!.id}`,
          ),
        importAgain,
      };
      // Returns the day of payment only if the bank has made it. A payment that was merely marked
      // as paid has no `operation_id` and gives null.
      const paidBy = (day: string): string | null => {
        vi.useFakeTimers({ toFake: ['Date'], now: instantOf(day, '12:00', AGENCY_ZONE) });
        financial.everyMinute!(services);
        vi.useRealTimers();
        const { operation_id, paid_at } = transactionRecords(services).get(database, payment)!;
        return operation_id && paid_at;
      };
      await importAgain();
      statement.tryLine(0);
      await before(statement);
      // Comes after `before`, so a payment that a case marks as paid for a moment isn't sent to
      // the bank at that point.
      financialAccounts(services).update(database, id, { has_integration: true });
      // Has to be read before `after` runs, as it records the state on the due date. Once the bank
      // has paid, the later reading returns the same day again, hence [due, due].
      const paid = [paidBy(due)];
      await after(statement);
      // For two others of 60 and 40 the line of 100 is explained, so the bank pays on the due
      // date. With 60 and 30 a part stays open and both days give null. The kind is included so
      // that a failure shows which payment it was.
      expect([kind, ...paid, paidBy(later)]).toEqual([kind, ...expected]);
    }
  });
});

it('agrees with the bank from the first month on, whatever was never imported and however the bank numbers its lines', async () => {
  // The account starts the day before the first line, so its 500 is the balance right before the
  // statement.
  const start = addDays(first, -1);
  const id = newAccountId({ start_at: start });
  await upload(
    id,
    [
      [first, -20, 'TARIFA'],
      [first, -20, 'TARIFA'],
      [second, 50, 'PIX'],
    ],
    510,
  );
  // The file ends with 510. Without the 50 of the second day, 460 remains for the first, which
  // needs both fees of 20 to count although they look the same.
  expect(await read(id)).toMatchObject({
    last_financial_balance: 500,
    conciliations: [{ conciliation_balance: 460 }, {}],
  });

  // The second file repeats some lines of the first with other keys, and leaves a gap after it.
  const renumbered = [
    [second, 50, 'Pix'],
    [third, 1, 'JUROS'],
  ] as Parameters<typeof upload>[1];
  // The line of 50 comes again, with a bank id and other letter case, and must be recognised. The
  // balance of 900 isn't 510 + 1, so lines worth 389 were never imported.
  await upload(id, renumbered, 900, 'N');
  const { items, conciliations } = await read(id);
  expect(items.map(({ value }) => value)).toEqual([1, 50, -20, -20]);
  // The gap shows up only on the last day. The earlier balances still follow from the first file.
  expect(conciliations.map((day) => day.conciliation_balance)).toEqual([460, 510, 900]);
});

it("keeps the first user's links when two users link the same line", async () => {
  const id = newAccountId();
  await upload(id, [[second, -70, 'PIX']], 430);
  const [one, other] = ['Luz', 'Gás'].map((description) =>
    bookTransaction(server.services, database, {
      transaction_type: 'expense',
      value: 70,
      debit: id,
      due_date: second,
      description,
    }),
  );
  const { items, refresh_key } = await read(id);
  // Both users send the key of the same read, so the second save is based on a state that the
  // first has already changed.
  const link = (transaction: typeof one): Partial<ConciliationTransaction> => ({
    refresh_key,
    conciliation_transactions_updating: 1,
    transactions: [{ transaction_id: String(transaction!.db_id) }] as ConciliationTransactionItem[],
  });
  expect(await save(id, items[0]!, link(one))).toMatchObject({ reload: false });
  const refused = await save(id, items[0]!, link(other));
  // The refused save must not link anything, only have the client read the month again.
  expect(refused).toMatchObject({ reload: true });
  // The second user undoes that link before seeing the first one's.
  await save(id, items[0]!, { refresh_key: refused.refresh_key, transactions: [] });
  expect((await read(id)).items[0]!.transactions).toMatchObject([{ description: 'Luz' }]);
  // The refused link has not paid the second transaction either.
  expect(await transaction(other!.db_id)).toMatchObject({ paid: false });
});

it('has the client read the month again when a colleague has linked the transaction to another line', async () => {
  const [id, other] = [newAccountId(), newAccountId()];
  const { db_id } = bookTransaction(server.services, database, {
    transaction_type: 'expense',
    value: 33,
    debit: id,
    due_date: second,
  });
  await upload(
    id,
    [
      [second, -33, 'PIX'],
      [third, -33, 'PIX'],
    ],
    434,
  );
  await upload(other, [[second, -33, 'PIX']], 467);
  const transactions = [{ transaction_id: String(db_id) }] as ConciliationTransactionItem[];
  // The list is newest first, so the line of the third day comes before that of the second.
  const [later, earlier] = (await read(id)).items;
  expect(await save(id, earlier!, { transactions })).toMatchObject({ reload: false });
  // Tries the linked transaction on the other line of its account and on an equal line of another
  // account. No key is sent, so the answer can only come from the existing link.
  for (const [account, line] of [
    [id, later],
    [other, (await read(other)).items[0]],
  ] as const) {
    expect(await save(account, line!, { transactions })).toMatchObject({ reload: true });
    expect((await read(account)).items[0]!.transactions).toEqual([]);
  }
  // The day and the account are still those of the first link, so neither refused save has moved
  // the payment.
  expect(await transaction(db_id)).toMatchObject({ paid_at: second, account_debit: { db_id: String(id) } });
});
