/*
 * Tests landlord accounts from booking to payout against a running test server. Requests go
 * through the API as different users, while some steps call the book or the records directly to
 * set up states such as a paid invoice or a removed bank account. The server and its database are
 * shared by the tests, so each one works on a landlord account of its own, and checks mostly read
 * that account's balance and its lists by status.
 */
import { addDays } from '#core/dates/day';
import {
  fillLandlordTransaction,
  type LandlordAccount,
  type LandlordAccountList,
  type LandlordTransaction,
  type LandlordTransactionList,
} from '#financial/landlords/landlord-account';
import { newBankAccount } from '#contacts/contact';
import type { FinancialTransaction } from '#financial/financial-transaction';
import { lastOverdueDate } from '#invoices/invoice-amounts';
import { contactRecords } from '#local/contacts/contact-records';
import { agencyDay } from '#local/settings/agency-day';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';
import { financialAccounts } from '../account-records.ts';
import { changeTransaction } from '../cash-book.ts';
import { bookLandlordEntry, knownLandlordAccount, landlordAccountOf, settleInvoiceEntries } from './landlord-book.ts';
import { landlordEntries } from './landlord-records.ts';

let server: TestServer;
let leticia: TestClient;
let account: string;
let path: string;
const database = 'serra-azul';
const today = agencyDay();

beforeAll(async () => {
  server = await startTestServer();
  leticia = server.as('leticia');
});
afterAll(() => server.close());
// The search uses `knownLandlordAccount` because `landlordAccountOf` would create an account for
// each contact it looks at. Each run uses up one renter without an account, and the rows of
// `it.each` count as separate runs, so the first 100 renters must include enough of them.
beforeEach(() => {
  // Use a new landlord in every test.
  const { db_id } = contactRecords(server.services)
    .page(database, { where: { type: 'person', tags: { has: 'renter' } }, limit: 100 })
    .rows.find((contact) => !knownLandlordAccount(server.services, database, contact.db_id))!;
  account = String(landlordAccountOf(server.services, database, db_id).db_id);
  path = `/financial/landlord/account/${account}`;
});

const balance = async (): Promise<number> => (await leticia.get<LandlordAccount>(path)).body.balance;
/**
 * The API groups transactions by day. Flattening keeps the order of the days and of the entries
 * within them, which the tests below rely on.
 */
const entries = async (status: string): Promise<LandlordTransaction[]> =>
  (await leticia.get<LandlordTransactionList>(`${path}/transactions?status=${status}`)).body.transactions.flatMap(
    (day) => day.transactions,
  );
/**
 * With true, payouts from the account go through the bank and can be refused. With false, a
 * payment that is due is simply recorded as paid.
 */
const accountOf = (integrated: boolean): object => {
  const { db_id, name } = financialAccounts(server.services)
    .all(database, { active: true })
    .find((one) => one.has_integration === integrated)!;
  return { db_id: String(db_id), name };
};

it('keeps rent out of the balance until the tenant has paid, and lists it as overdue', async () => {
  const { services } = server;
  // The latest due date that already counts as overdue, so that the unpaid entries appear in that
  // list and not among the expected ones.
  const due = lastOverdueDate(today);
  const rent = { invoice_id: '77', due_date: due };
  // No `paid_at` is given, so the entry takes its day from `due_date`. The unpaid invoice leaves
  // it unsettled.
  bookLandlordEntry(services, database, Number(account), { transaction_type: 'invoice', value: 1000, ...rent });
  // The fee is passed as 80 and stored as -80, since the sign follows from the type. It waits for
  // the same invoice as the rent.
  bookLandlordEntry(services, database, Number(account), { transaction_type: 'management_fee', value: 80, ...rent });
  expect(await balance()).toBe(0);
  expect((await entries('overdue')).map((entry) => entry.value)).toEqual([-80, 1000]);
  const paid = (await leticia.get<LandlordTransactionList>(`${path}/transactions`)).body;
  expect(paid).toMatchObject({ transactions: [], next_page: '', has_invoice_overdue: true });

  // Both entries move to today and become settled: 1000 - 80 = 920. The invoice is given as a
  // number here but stored as text, and `entriesOfInvoice` converts it.
  settleInvoiceEntries(services, database, 77, today);
  expect(await balance()).toBe(920);
  const list = (await leticia.get<LandlordTransactionList>(`${path}/transactions`)).body;
  expect(list.transactions).toMatchObject([{ date: today, balance: 920 }]);
  // Null reverses the payment. The entries return to their due date and wait again, so the balance
  // drops from 920 to 0.
  settleInvoiceEntries(services, database, 77, null);
  expect(await balance()).toBe(0);

  // Guaranteed rent doesn't wait for the tenant, so its 700 count from the due date at once.
  const guaranteed = { ...rent, invoice_id: '78', guaranteed_rental: true };
  bookLandlordEntry(services, database, Number(account), { transaction_type: 'invoice', value: 700, ...guaranteed });
  expect(await balance()).toBe(700);
  // A late payment must not move guaranteed rent to the day of payment, or earlier balances would
  // change. The list therefore still shows it on `due`.
  settleInvoiceEntries(services, database, 78, today);
  expect((await leticia.get<LandlordTransactionList>(`${path}/transactions`)).body.transactions).toMatchObject([
    { date: due, balance: 700 },
  ]);
});

it('keeps an entry and its transaction in the cash book together', async () => {
  const [rafael, contact] = [server.as('rafael'), { name: 'Encanador' }];
  const repair = {
    transaction_type: 'expense',
    description: 'Reparo',
    value: 150,
    paid_at: today,
    contact,
    account_debit: accountOf(false),
  };
  // Naming an account to debit is what creates the linked transaction. The day is today, so it is
  // paid immediately.
  await leticia.post(`${path}/transactions`, repair);
  const [entry] = await entries('paid');
  const transaction = `/financial/transaction/${entry!.financial_transaction_id}`;
  expect((await rafael.get<FinancialTransaction>(transaction)).body).toMatchObject({
    total_value: -150,
    paid: true,
    landlord_account_id: account,
  });
  expect(await balance()).toBe(-150);

  // The entry is sent back whole with a positive value. The landlord's side stores -180, while
  // `value` in the cash book is the plain amount.
  await leticia.post(`${path}/transaction/${entry!.landlord_transaction_id}`, { ...entry, value: 180 });
  expect((await rafael.get<FinancialTransaction>(transaction)).body.value).toBe(180);
  // The link works in the other direction too: an unpaid transaction makes the entry unsettled,
  // and the balance goes from -180 to 0.
  await rafael.post(transaction, { paid: false });
  expect(await balance()).toBe(0);
  // Changing the description doesn't pay it, and leaves what the cash book alone knows.
  const ways = { payment_method: 'Pix', contact: { db_id: '1', type: 'person', name: 'Encanador do prédio' } };
  await rafael.post(transaction, ways);
  // `withTransaction` passes on just the fields that differ from the entry before the change.
  // Passing the full booking would overwrite the contact and payment method set above.
  await leticia.post(`${path}/transaction/${entry!.landlord_transaction_id}`, { description: 'Reparo da pia' });
  expect((await rafael.get<FinancialTransaction>(transaction)).body).toMatchObject({
    ...ways,
    paid: false,
    description: 'Reparo da pia',
  });
  // Deleting the transaction deletes its entry. Both lists are read, because an unpaid entry could
  // be in either after a change of its state.
  await rafael.delete(transaction);
  expect([...(await entries('paid')), ...(await entries('predicted'))]).toEqual([]);
});

it('pays the balance out through the bank, and protects what was sent', async () => {
  // No account is named, so this credit has no transaction in the cash book and counts at once.
  const credit = { transaction_type: 'income', value: 500, paid_at: today };
  await leticia.post(`${path}/transactions`, credit);
  const onlending = {
    transaction_type: 'onlending',
    value: 500,
    paid_at: today,
    account_debit: accountOf(true),
    pix_key: 'errada',
    pix_key_type: 'email',
  };
  await leticia.post(`${path}/transactions`, onlending);
  // A refused payout is unsettled and listed as predicted, and a sent one as paid, so both lists
  // are searched.
  const sent = async (): Promise<LandlordTransaction> =>
    [...(await entries('predicted')), ...(await entries('paid'))].find((one) => one.transaction_type === 'onlending')!;
  const refused = await sent();
  expect(refused).toMatchObject({
    status: 'Chave Pix não encontrada',
    transaction_operation_id: null,
    transaction_paid: false,
  });
  // The refused payout is stored with the bank's message but doesn't count, so the 500 are still
  // there.
  expect(await balance()).toBe(500);

  const one = `${path}/transaction/${refused.landlord_transaction_id}`;
  // A refused payment has a status, and that makes saving the entry send it again. With the
  // corrected key it succeeds: 500 - 500 = 0.
  await leticia.post(one, { ...refused, pix_key: 'dona@correio.exemplo' });
  expect(await sent()).toMatchObject({ status: '', transaction_paid: true });
  expect(await balance()).toBe(0);
  // Once there is an operation without a refusal, the amount is locked. 400 differs from the
  // stored 500, whatever the sign.
  expect((await leticia.post(one, { value: 400 })).body).toEqual({
    message: 'This item is linked to a transfer that was paid or sent to the bank',
  });
  // Sending unchanged money fields along is allowed, since they are compared with the stored ones.
  // A description can still be edited after the payout.
  expect((await leticia.post(one, { ...(await sent()), description: 'Repasse de março' })).status).toBe(200);
  expect((await leticia.delete(one)).status).toBe(400);
});

// An entry of a lease needs both an invoice and the user's confirmation before it can be deleted.
// Index 0 is treated like no index, so the last row needs neither.
it.each([
  [{ lease_item_index: 2 }, '', 'To delete managed item, is necessary to remove it from the lease'],
  [{ lease_item_index: 2, invoice_id: '5' }, '', 'To delete managed item, is necessary to remove it from the lease'],
  [{ lease_item_index: 2, invoice_id: '5' }, '?confirmed_delete=true', undefined],
  [{ lease_item_index: 0 }, '', undefined],
])('deletes an entry with %j%s: %s', async (links, options, message) => {
  const { db_id } = bookLandlordEntry(server.services, database, Number(account), {
    transaction_type: 'expense',
    value: 10,
    ...links,
  });
  expect((await leticia.delete<{ message?: string }>(`${path}/transaction/${db_id}${options}`)).body.message).toBe(
    message,
  );
});

it('books installments, and changes or ends them from one on', async () => {
  const value = async (): Promise<number[]> => (await entries('predicted')).map((entry) => entry.value);
  const loan = {
    transaction_type: 'expense',
    value: 30,
    paid_at: addDays(today, 1),
    repeat_type: 'installment',
    repeat_frequency: 'monthly',
    repeat_total: 3,
  };
  // The installments start tomorrow, so all three are still expected and none counts yet.
  await leticia.post(`${path}/transactions`, fillLandlordTransaction(loan as LandlordTransaction));
  expect(await value()).toEqual([-30, -30, -30]);
  const second = (await entries('predicted'))[1]!;
  const one = `${path}/transaction/${second.landlord_transaction_id}`;
  // The change starts at the chosen installment: the second and third become -20, and the first
  // keeps -30.
  await leticia.post(`${one}?update_all=true`, { ...second, value: 20 });
  expect(await value()).toEqual([-30, -20, -20]);
  const [earliest] = await entries('predicted');
  // The first installment is sent with its own value of -30, yet the later ones must keep -20.
  // Only the description differs from what is stored, so only that spreads.
  await leticia.post(`${path}/transaction/${earliest!.landlord_transaction_id}?update_all=true`, {
    ...earliest,
    description: 'Empréstimo',
  });
  expect((await entries('predicted')).map((entry) => [entry.value, entry.description])).toEqual(
    [-30, -20, -20].map((amount) => [amount, 'Empréstimo']),
  );
  // An empty `delete_all` removes just the chosen installment. The first and third remain, with
  // -30 and -20.
  await leticia.delete(`${one}?delete_all=`);
  expect(await value()).toEqual([-30, -20]);

  const contact = { name: 'Banco' };
  // Starting 40 days ago, monthly steps put the second installment about 10 days ago and the third
  // about 20 days ahead. Two are therefore paid and one is still expected.
  const paid = { ...loan, value: 40, paid_at: addDays(today, -40), contact, account_debit: accountOf(false) };
  await leticia.post(`${path}/transactions`, fillLandlordTransaction(paid as LandlordTransaction));
  // The paid list runs from newest to oldest, so its last entry is the first installment.
  const first = (await entries('paid')).at(-1)!;
  // Deleting from the first one on takes the chosen installment and the expected third, but leaves
  // the second, which was already paid. The other loan is a separate series and stays as it was.
  await leticia.delete(`${path}/transaction/${first.landlord_transaction_id}?delete_all=true`);
  expect([(await entries('paid')).map((entry) => entry.value), await value()]).toEqual([[-40], [-30, -20]]);
});

it('refuses payouts without the tax number and branch that the bank needs', async () => {
  const { services } = server;
  const { contact_id } = (await leticia.get<LandlordAccount>(path)).body;
  const contact = contactRecords(services).get(database, contact_id)!;
  const order = {
    transaction_type: 'onlending',
    value: 10,
    account_debit: accountOf(true),
    account_credit: { db_id: '1', name: 'Banco' },
  };
  const bank = {
    id: '1',
    bank_id: 1,
    bank_name: 'Banco',
    agency: 'centro',
    account: '1',
    account_type: 'checking_account',
    notes: '',
  } as const;
  contactRecords(services).update(database, contact_id, { bank_data: [bank] });
  expect((await leticia.post(`${path}/transactions`, order)).body).toEqual({
    message: 'Agência para pagamento inválida.',
  });
  // The branch is still invalid here, so this message also shows that the tax number is checked
  // first.
  contactRecords(services).update(database, contact_id, { values: { ...contact.values, cpf: '' } });
  expect((await leticia.post(`${path}/transactions`, order)).body).toEqual({ message: 'CPF/CNPJ is required' });
});

it('pays nothing to a bank account that was removed from the contact', async () => {
  const { services } = server;
  const records = contactRecords(services);
  const { contact_id } = (await leticia.get<LandlordAccount>(path)).body;
  const bank = { ...newBankAccount(), id: '1', agency: '1', account: '1' };
  const order = { transaction_type: 'onlending', value: 10, account_credit: { db_id: '1', name: 'Banco' } };
  records.update(database, contact_id, { bank_data: [bank] });
  // The payout is three days ahead, so it is accepted and waits instead of going to the bank now.
  const later = { ...order, paid_at: addDays(today, 3), account_debit: accountOf(true) };
  expect((await leticia.post(`${path}/transactions`, later)).status).toBe(200);

  // The new bank account differs just in its id, which is what orders refer to. Matching by branch
  // and number would still find it.
  records.update(database, contact_id, { bank_data: [{ ...bank, id: '2' }] });
  const message = "The payee's bank account was removed";
  // The check applies to payouts that are recorded by hand as well as to those that the bank
  // makes.
  for (const integrated of [true, false])
    expect(
      (await leticia.post(`${path}/transactions`, { ...order, account_debit: accountOf(integrated) })).body,
    ).toEqual({
      message,
    });
  const paid = { ...order, transaction_type: 'expense', contact: { db_id: contact_id, type: 'person', name: 'Dona' } };
  expect((await server.as('ana').post('/financial/transactions', paid)).body).toEqual({ message });
  // The payout that waits is refused like one that the bank can't make.
  const [payout] = landlordEntries(services).all(database, { account: Number(account) });
  // Marking the transaction as paid is what attempts the transfer. `sendDuePayouts` makes the same
  // change when the day comes.
  changeTransaction(services, database, payout!.transaction!, { paid: true });
  expect(landlordEntries(services).get(database, payout!.db_id)).toMatchObject({
    settled: false,
    operation_id: null,
    status: 'Conta bancária removida do contato',
  });
});

it('adds up the accounts of each selection, and writes statements that carry no markup of others', async () => {
  bookLandlordEntry(server.services, database, Number(account), {
    transaction_type: 'expense',
    value: 25,
    description: '<img src=x onerror=alert(1)>',
  });
  // Other tests leave accounts in debit in the same database, so the list is checked for
  // containing this one, not for equality.
  const { body } = await leticia.get<LandlordAccountList>('/financial/landlord/accounts?smart_list=debit_balance');
  expect(body.accounts.map((one) => one.landlord_account_id)).toContain(account);
  // With just the accounts in debit selected, the total of the selection and the total of debits
  // cover the same accounts.
  expect(body.total_balance).toBe(body.total_debit_balance);
  const statement = (await leticia.get<{ body: string }>(`${path}/onlending-statement`)).body.body;
  expect(statement).toContain('&lt;img');
  expect(statement).toContain('-R$ 25,00');
  expect((await server.as('bruno').get(path)).status).toBe(403);
});

it('refuses a payout when a colleague has just paid out the balance', async () => {
  // Entries are payouts by default. The first call overrides the type to book the income.
  const add = (entry: object): Promise<{ status: number; body: unknown }> =>
    leticia.post(`${path}/transactions`, { ...fillLandlordTransaction({ transaction_type: 'onlending' }), ...entry });
  await add({ transaction_type: 'income', value: 900, paid_at: today });
  const payout = { value: 900, paid_at: today, account_debit: accountOf(false), available_before: 900 };
  expect((await add(payout)).status).toBe(200);
  // The first payout has left 0, but this one still claims that 900 were available. The mismatch
  // is refused, and the balance isn't paid out twice.
  expect((await add(payout)).body).toEqual({ message: 'Landlord balance has changed' });
  expect(await balance()).toBe(0);
  // Users may pay more than the balance if they know it.
  expect((await add({ ...payout, value: 50, available_before: 0 })).status).toBe(200);
  // A scheduled payout without a rent reduces what is available right away, but the balance only
  // from its day on. That gives -50 - 30 = -80 available, with a balance of -50.
  expect((await add({ ...payout, value: 30, paid_at: addDays(today, 3), available_before: -50 })).status).toBe(200);
  expect((await leticia.get<LandlordAccount>(path)).body).toMatchObject({
    balance: -50,
    available: -80,
  });
});
