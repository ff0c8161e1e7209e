/*
 * Checks accounts, transactions, series and categories mostly through the REST API of one test
 * server, and compares some answers with the records behind them. The server starts once and all
 * tests share its data, so what one test leaves behind is there for the next. That's why series
 * are searched by a description of their own, and why tests that close existing accounts or narrow
 * a user's rules undo it. Small helpers create accounts and read balances and lists, and the
 * expected sums follow from the entries that each test makes.
 */
import { addDays, addMonths, firstOfMonth } from '#core/dates/day';
import { sumMoney } from '#core/money/money';
import {
  fillFinancialAccount,
  type FinancialAccount,
  type FinancialAccountChoices,
  type FinancialAccountList,
  invoiceAccount,
} from '#financial/financial-account';
import type { FinancialCategory, FinancialCategoryList } from '#financial/financial-category';
import type { FinancialTransaction, FinancialTransactionList } from '#financial/financial-transaction';
import { contactRecords } from '#local/contacts/contact-records';
import { isOverdue } from '#financial/transaction-status';
import type { UserRules } from '#core/user/user-rules';
import { agencyDay } from '#local/settings/agency-day';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';
import { financialAccounts, usualAccount } from './account-records.ts';
import { bookTransaction } from './cash-book.ts';
import { categoryRecords } from './categories.ts';
import { landlordAccounts, landlordEntries } from './landlords/landlord-records.ts';
import { statementLines } from './conciliation/statement-records.ts';
import { signedValue, transactionRecords } from './transaction-records.ts';

/**
 * Both are set in `beforeAll`, so they can be used inside tests but not while the file is being
 * loaded.
 */
let server: TestServer;
let rafael: TestClient;
beforeAll(async () => {
  server = await startTestServer();
  rafael = server.as('rafael');
});
afterAll(() => server.close());

/**
 * Read once, so that the entries and the queries of a test name the same day.
 */
const today = agencyDay();
/**
 * Gives the id as text, as the API does. The records hold it as a number, so tests that use both
 * convert it.
 */
const account = async (more: Partial<FinancialAccount> = {}): Promise<string> =>
  (await rafael.post<{ db_id: string }>('/financial/accounts', { name: 'Nova', ...more })).body.db_id;
/**
 * Balances come with the account page's flag. The result is undefined if the account isn't listed.
 */
const balanceOf = async (id: string): Promise<number | undefined> =>
  (await rafael.get<FinancialAccountList>('/financial/accounts?financial_account_page=true')).body.accounts.find(
    (one) => one.db_id === id,
  )?.balance;
const list = async (query: string): Promise<FinancialTransactionList> =>
  (await rafael.get<FinancialTransactionList>(`/financial/transactions?${query}`)).body;

it('creates demo data whose records and sums agree', async () => {
  const { services } = server;
  const database = 'porto-servicos';
  for (const agency of ['serra-azul', database]) {
    const accounts = new Set(
      financialAccounts(services)
        .all(agency)
        .map((one) => one.db_id),
    );
    // Name and subcategory are joined, so a known subcategory under the wrong category fails too.
    const categories = new Set(
      categoryRecords(services)
        .all(agency)
        .map((line) => `${line.name}/${line.subcategory}`),
    );
    const contacts = contactRecords(services);
    const transactions = transactionRecords(services).all(agency);
    expect(transactions.length).toBeGreaterThan(200);
    // Follows each reference of a transaction to its record. A side without an account is null, as
    // the debit of an income is.
    for (const { debit, credit, category, subcategory, contact, landlord, lines, description } of transactions) {
      expect([debit, credit].every((id) => id === null || accounts.has(id))).toBe(true);
      if (category) expect(categories, description).toContain(`${category}/${subcategory}`);
      // Contacts of the type user are skipped, as are contacts without an id.
      if (contact?.db_id && contact.type !== 'user')
        expect(contacts.get(agency, contact.db_id)?.name).toBe(contact.name);
      // The reference must agree in both directions: the landlord's entry has to name the same
      // account as the transaction.
      if (landlord) expect(landlordEntries(services).get(agency, landlord.entry)?.account).toBe(landlord.account);
      expect(lines.every((id) => statementLines(services).get(agency, id))).toBe(true);
    }
    for (const { contact_id } of landlordAccounts(services).all(agency))
      expect(contacts.get(agency, contact_id)).toBeDefined();
  }
  // Compare the balance with the sum of the records.
  const [main] = financialAccounts(services).all(database);
  // The expected balance is built from the records alone: the opening value plus each paid
  // transaction, signed as seen from this account. The API's answer must be equal to the cent.
  const { db_id, initial_value } = main!;
  const moved = transactionRecords(services)
    .all(database, { accounts: { has: String(db_id) }, paid: true })
    .map((one) => signedValue(one, db_id));
  const sum = sumMoney([initial_value, ...moved]);
  const { body } = await server
    .as('ana', database)
    .get<FinancialAccountList>('/financial/accounts?financial_account_page=true');
  expect(body.accounts.find((one) => one.db_id === String(db_id))?.balance).toBe(sum);
});

it('keeps the balances of accounts as their transactions come, change and go', async () => {
  // The first account opens with 100.10, the second without a value, which counts as 0.
  const [bank, safe] = [await account({ initial_value: 100.1, start_at: '2026-01-01' }), await account()];
  const choice = (db_id: string): object => ({ db_id, name: '' });
  const paid = { paid: true, paid_at: today, due_date: today };
  const created = await rafael.post<{ transaction_id: string }>('/financial/transactions', {
    transaction_type: 'expense',
    value: 30.05,
    account_debit: choice(bank),
    ...paid,
  });
  // This income has no `paid`, so it's only expected and must not change the balance.
  await rafael.post('/financial/transactions', {
    transaction_type: 'income',
    value: 5,
    account_credit: choice(bank),
    due_date: today,
  });
  await rafael.post('/financial/transactions', {
    transaction_type: 'transference',
    value: 20,
    account_debit: choice(bank),
    account_credit: choice(safe),
    ...paid,
  });
  // 100.10 - 30.05 - 20 = 50.05. The transfer's 20 arrive in the other account.
  expect([await balanceOf(bank), await balanceOf(safe)]).toEqual([50.05, 20]);
  // Seen from one account, a transfer out counts as an expense: 30.05 + 20 = 50.05. The unpaid 5
  // are pending, so they appear in the predicted balance alone: 50.05 + 5 = 55.05.
  const { totals, balances } = await list(`account_id=${bank}&start_at=${today}&end_at=${today}`);
  expect(totals).toEqual({ income: 0, income_pending: 5, expense: -50.05, expense_pending: 0 });
  expect(balances).toEqual([{ date: today, balance: 50.05, predicted_balance: 55.05 }]);

  const one = `/financial/transaction/${created.body.transaction_id}`;
  // A changed value replaces the old one: 100.10 - 40 - 20 = 40.10. Marking the expense as unpaid
  // gives the 40 back, and deleting it then changes nothing more.
  await rafael.post(one, { value: 40 });
  expect(await balanceOf(bank)).toBe(40.1);
  await rafael.post(one, { paid: false });
  expect(await balanceOf(bank)).toBe(80.1);
  await rafael.delete(one);
  expect(await balanceOf(bank)).toBe(80.1);
  // The income and the transfer still belong to the account, and its deletion is refused.
  expect(await rafael.delete(`/financial/account/${bank}`)).toMatchObject({
    status: 400,
    body: { message: 'Deletion is not allowed' },
  });
});

it("leaves an account's opening balance as it is when earlier payments are entered", async () => {
  // The account opens on the 10th of the month before last. The payments three and five days
  // earlier therefore fall in the same month, and the list from its first day shows them.
  const [month, opened] = [firstOfMonth(addMonths(today, -2)), addDays(firstOfMonth(addMonths(today, -2)), 9)];
  const id = await account({ initial_value: 1000, start_at: opened });
  const pay = async (value: number, day: string, paid = true): Promise<string> => {
    const entry = { transaction_type: 'expense', value, paid, paid_at: paid ? day : null, due_date: day };
    const sent = { ...entry, account_debit: { db_id: id, name: '' } };
    return (await rafael.post<{ transaction_id: string }>('/financial/transactions', sent)).body.transaction_id;
  };
  const early = await pay(200, addDays(opened, -5));
  await pay(50, addDays(opened, -3), false);
  await pay(100, opened);
  // The opening balance already includes what was paid before the opening day, so the early 200
  // don't count: 1000 - 100 = 900. A payment on the opening day itself does.
  expect(await balanceOf(id)).toBe(900);
  // The list has to reach 1000 at the opening, so it starts at 1000 + 200 = 1200. The early
  // payment brings it to 1000, the unpaid 50 lower just the prediction to 950, and the 100 of the
  // opening day lead to 900 and 850.
  const shown = await list(`account_id=${id}&start_at=${month}&end_at=${today}`);
  expect(shown).toMatchObject({
    previous_balance: 1200,
    balances: [
      { balance: 1000, predicted_balance: 1000 },
      { balance: 1000, predicted_balance: 950 },
      { balance: 900, predicted_balance: 850 },
    ],
  });
  // Now paid a day after the opening, the 200 count as well: 1000 - 100 - 200 = 700.
  await rafael.post(`/financial/transaction/${early}`, { paid_at: addDays(opened, 1) });
  expect(await balanceOf(id)).toBe(700);
  // With a later opening day both payments lie before it, so the balance is the opening value
  // again. Deleting one of them can't change it.
  await rafael.post(`/financial/account/${id}`, { start_at: addDays(opened, 2) });
  expect(await balanceOf(id)).toBe(1000);
  await rafael.delete(`/financial/transaction/${early}`);
  expect(await balanceOf(id)).toBe(1000);
});

it('changes only what an account record names, and offers inactive accounts to nobody', async () => {
  const id = await account({ name: 'Poupança', agency: '0001' });
  // The change names just `active`, so the name and the agency number must survive it.
  await rafael.post(`/financial/account/${id}`, { db_id: id, active: false });
  const { accounts, active_accounts } = (
    await rafael.get<FinancialAccountChoices>('/financial/accounts?financial_account_page=undefined')
  ).body;
  // The inactive account stays in the full list, where it can be found again, but isn't among
  // those offered for new entries.
  expect(accounts.find((one) => one.db_id === id)).toMatchObject({ name: 'Poupança', agency: '0001', active: false });
  expect(active_accounts.some((one) => one.db_id === id)).toBe(false);
  // Users who manage leases may choose accounts but can't see balances.
  expect((await server.as('leticia').get('/financial/accounts')).status).toBe(200);
  expect((await server.as('leticia').get('/financial/accounts?financial_account_page=true')).status).toBe(403);
  expect(await server.as('bruno').get('/financial/accounts')).toMatchObject({
    status: 403,
    body: { message: 'User has no permission' },
  });
});

it('chooses the account of entries and invoices, also while the default one is closed', async () => {
  const { services } = server;
  const choices = async (): Promise<FinancialAccount[]> =>
    (await rafael.get<FinancialAccountChoices>('/financial/accounts')).body.active_accounts;
  const defaults = async (): Promise<string[]> =>
    (await choices()).filter((one) => one.default).map(({ name }) => name);
  // The usual account takes entries, and the one with an integration takes invoices. Both are
  // closed below.
  const main = usualAccount(services, 'serra-azul')!;
  const linked = (await choices()).find((one) => one.has_integration)!;
  // One successor for each role: a checking account for entries and a digital one for invoices.
  const added = [
    await account({ name: 'Agência Sicoob', account_type: 'checking_account' }),
    await account({ name: 'Agência digital', account_type: 'digital_account' }),
  ];
  // As long as the old accounts are active, the new ones take over neither role.
  expect(await defaults()).toEqual([main.name]);
  expect(invoiceAccount(await choices())?.name).toBe(linked.name);
  const setActive = async (active: boolean): Promise<void> => {
    for (const { db_id } of [main, linked]) await rafael.post(`/financial/account/${db_id}`, { active });
  };
  await setActive(false);
  expect(await defaults()).toEqual(['Agência Sicoob']);
  // The server's own choice and the default marked in the API's answer must be the same account.
  expect(usualAccount(services, 'serra-azul')!.name).toBe('Agência Sicoob');
  expect(invoiceAccount(await choices())?.name).toBe('Agência digital');
  // Once the old accounts are active again, the default returns to the old one. The added accounts
  // are then deleted, so that later tests don't meet them.
  await setActive(true);
  expect(await defaults()).toEqual([main.name]);
  for (const id of added) await rafael.delete(`/financial/account/${id}`);
});

it('keeps the digital account for invoices when another one is added, unless that is the favorite', () => {
  const digital = (name: string, created_at: string): FinancialAccount =>
    fillFinancialAccount({ name, created_at, account_type: 'digital_account' });
  // The newer account comes first in the list, so taking the first one would fail. The older one
  // wins until the newer is the favorite.
  const [added, known] = [digital('C6 Bank', '2026-12-01T12:00:00Z'), digital('PJ digital', '2025-03-01T12:00:00Z')];
  expect(invoiceAccount([added, known])?.name).toBe('PJ digital');
  expect(invoiceAccount([{ ...added, favorite: true }, known])?.name).toBe('C6 Bank');
});

it('creates a series, and changes or ends it from any repetition on', async () => {
  // The 31st shows how months without that day are handled.
  const first = '2027-01-31';
  const days = async (): Promise<string[]> =>
    (await list('search_text=prestação&order=asc')).transactions.map(
      (one) => `${one.due_date} ${one.value} ${one.repeat_index}/${one.repeat_total}`,
    );
  const repeat = { repeat_type: 'installment', repeat_frequency: 'monthly', repeat_total: 4 };
  await rafael.post('/financial/transactions', {
    transaction_type: 'expense',
    description: 'Prestação',
    value: 10,
    due_date: first,
    ...repeat,
  });
  // Each date is counted from the first one and not from the one before, so March has the 31st
  // again after February's 28th.
  expect(await days()).toEqual(['2027-01-31 10 1/4', '2027-02-28 10 2/4', '2027-03-31 10 3/4', '2027-04-30 10 4/4']);

  const { transactions } = await list('search_text=prestação&order=asc');
  const second = transactions[1]!;
  // Changes start at the second installment, so the first must keep its date and value throughout.
  const changeAll = (body: object): Promise<unknown> =>
    rafael.post(`/financial/transaction/${second.transaction_id}?update_all=true`, body);
  // The later dates only move if this one changes, or all would follow the short February.
  await changeAll({ value: 11, repeat_total: 5 });
  // The raised total adds a fifth installment, which also falls on the 31st.
  expect((await days()).slice(2)).toEqual(['2027-03-31 11 3/5', '2027-04-30 11 4/5', '2027-05-31 11 5/5']);

  // Sends the whole record back with a new date, so the later installments move to the 15th as
  // well. The lower total removes the fourth and the fifth, and the first one shows the new total
  // too.
  await changeAll({
    ...second,
    value: 12,
    due_date: '2027-02-15',
    repeat_total: 3,
  });
  expect(await days()).toEqual(['2027-01-31 10 1/3', '2027-02-15 12 2/3', '2027-03-15 12 3/3']);
  // Ends the series from the second installment on. The first keeps its count of 1/3.
  await rafael.delete(`/financial/transaction/${second.transaction_id}?delete_all=true`);
  expect(await days()).toEqual(['2027-01-31 10 1/3']);
});

it('leaves deleted installments out when an earlier one changes the others', async () => {
  const repeat = { repeat_type: 'installment', repeat_frequency: 'monthly', repeat_total: 6 };
  const bill = { transaction_type: 'expense', description: 'Letreiro', value: 10, due_date: '2027-01-10' };
  await rafael.post('/financial/transactions', { ...bill, ...repeat });
  const { transactions } = await list('search_text=letreiro&order=asc');
  // The positions belong to the list read before anything was deleted, so `path(3)` remains
  // April's installment after March's is gone.
  const path = (i: number): string => `/financial/transaction/${transactions[i]!.transaction_id}`;
  const changeAll = async (body: object): Promise<string[]> => {
    await rafael.post(`${path(1)}?update_all=true`, body);
    const after = (await list('search_text=letreiro&order=asc')).transactions;
    return after.map((one) => `${one.due_date.slice(5, 7)}: ${one.value}`);
  };
  // Deletes March and June, the third and the last of six.
  await rafael.delete(path(2));
  await rafael.delete(path(5));
  expect(await changeAll({ value: 11 })).toEqual(['01: 10', '02: 11', '04: 11', '05: 11']);
  // Two more installments are added for July and August. June was deleted by hand and doesn't come
  // back, though the series now runs past it.
  expect(await changeAll({ repeat_total: 8 })).toEqual(['01: 10', '02: 11', '04: 11', '05: 11', '07: 11', '08: 11']);
  // Deletes from April on. The next change to the second installment must not bring the later ones
  // back, although the series was once longer.
  await rafael.delete(`${path(3)}?delete_all=true`);
  expect(await changeAll({ value: 12 })).toEqual(['01: 10', '02: 12']);
});

it('passes on only what was edited, and the category also to paid repetitions', async () => {
  const bill = { transaction_type: 'expense', description: 'Sala comercial', value: 790, due_date: '2027-01-05' };
  const office = { category: 'Escritório', subcategory: 'Limpeza' };
  const repeat = { repeat_type: 'installment', repeat_frequency: 'monthly', repeat_total: 4 };
  await rafael.post('/financial/transactions', { ...bill, ...office, ...repeat });
  const { transactions } = await list('search_text=comercial&order=asc');
  // Passes the change on to later repetitions unless `all` is false.
  const change = (i: number, body: object, all = true): Promise<unknown> =>
    rafael.post(`/financial/transaction/${transactions[i]!.transaction_id}?${all ? 'update_all=true' : ''}`, body);
  // The second is changed and paid alone, and then the third passes 840 on to the fourth. So the
  // values differ before the category changes.
  await change(1, { value: 795.5, paid: true, paid_at: '2027-02-05' }, false);
  await change(2, { value: 840 });
  // Sent from the first one without a value, so each keeps its own. The paid second one takes the
  // category and the tag too, and the subcategory stays because it wasn't sent.
  await change(0, { category: 'Marketing', tags: ['sede'] });
  const after = (await list('search_text=comercial&order=asc')).transactions;
  expect(after.map((one) => [one.value, one.category, one.subcategory, ...one.tags])).toEqual(
    [790, 795.5, 840, 840].map((value) => [value, 'Marketing', 'Limpeza', 'sede']),
  );
});

it("divides a deal's commission among its installments, whatever their number", async () => {
  const entry = { transaction_type: 'income', value: 100, deal_key: '1', description: 'Comissão em parcelas' } as const;
  const { db_id } = bookTransaction(server.services, 'serra-azul', { ...entry, due_date: today });
  // Sends a change to the series and gives back its values in order. It renews `ids`, because a
  // new number of installments creates or removes records. `ids` is declared further down, which
  // works because the first call comes after it.
  const change = async (id: string, body: object): Promise<string[]> => {
    expect((await rafael.post(`/financial/transaction/${id}?update_all=true`, body)).status).toBe(200);
    // The list reaches a year ahead, so that all installments are in it.
    const { transactions } = await list(`search_text=comissão em parcelas&end_at=${addMonths(today, 12)}&order=asc`);
    ids = transactions.map((one) => one.transaction_id!);
    return transactions.map(({ value, paid }) => `${value}${paid ? ' paid' : ''}`);
  };
  let ids = [String(db_id)];
  const installments = { repeat_type: 'installment', repeat_frequency: 'monthly' };
  // The form has divided the amount already. Half of it has come.
  const half = { ...installments, repeat_total: 2, value: 50, paid: true, paid_at: today };
  expect(await change(ids[0]!, half)).toEqual(['50 paid', '50']);
  // The unpaid 50 are now spread over three installments. 3 × 16.67 would be 50.01, so the last
  // one is a cent lower, and with the paid 50 the total is still 100.
  expect(await change(ids[1]!, { repeat_total: 4, value: 16.67 })).toEqual(['50 paid', '16.67', '16.67', '16.66']);
  // Back at two installments, the one that's left has to carry the full 50 again.
  expect(await change(ids[1]!, { repeat_total: 2, value: 50 })).toEqual(['50 paid', '50']);
});

it('continues an endless series up to the listed period, until it is ended', async () => {
  const recurrent = { repeat_type: 'recurrent', repeat_frequency: 'monthly' };
  await rafael.post('/financial/transactions', {
    transaction_type: 'expense',
    description: 'Assinatura',
    value: 10,
    due_date: today,
    ...recurrent,
  });
  // From today through the same day in 24 months makes 25 repetitions, counting both ends.
  const inTwoYears = addMonths(today, 24);
  const found = await list(`search_text=assinatura&start_at=${today}&end_at=${inTwoYears}&order=asc`);
  // The search may also find other entries, so the exact description decides.
  const own = found.transactions.filter((one) => one.description === 'Assinatura');
  expect(own).toHaveLength(25);
  // Pay the last existing repetition, from which the endless series would continue.
  await rafael.post(`/financial/transaction/${own.at(-1)!.transaction_id}`, { paid: true, paid_at: today });
  // Ends the series from the fourth repetition on. The three before it stay, and so does the paid
  // last one, which makes 4. Listing a third year must not continue the series from that paid one.
  await rafael.delete(`/financial/transaction/${own[3]!.transaction_id}?delete_all=true`);
  const left = await list(`search_text=assinatura&start_at=${today}&end_at=${addMonths(today, 36)}`);
  expect(left.transactions.filter((one) => one.description === 'Assinatura')).toHaveLength(4);
});

it('moves the unpaid rest of a series to the account that has paid in place of a closed one', async () => {
  const [closed, open, other] = [await account(), await account(), await account()];
  const booking = { transaction_type: 'expense', value: 10, due_date: today, account_debit: { db_id: closed } };
  const repeat = { repeat_type: 'installment', repeat_frequency: 'monthly', repeat_total: 5 };
  await rafael.post('/financial/transactions', { ...booking, ...repeat, description: 'Gráfica' });
  const accounts = async (): Promise<(string | undefined)[]> =>
    (await list('search_text=gráfica&order=asc')).transactions.map(({ account_debit }) => account_debit?.db_id);
  // Pays the installment at a position of the list on its due date, from the given account. The
  // list is read again each time.
  const pay = async (at: number, db_id: string): Promise<unknown> => {
    const { transaction_id, due_date } = (await list('search_text=gráfica&order=asc')).transactions[at]!;
    return rafael.post(`/financial/transaction/${transaction_id}`, {
      paid: true,
      paid_at: due_date,
      account_debit: { db_id },
    });
  };
  // While the account is open, another one pays only once.
  await pay(0, open);
  expect(await accounts()).toEqual([open, closed, closed, closed, closed]);
  // The fourth is paid from the account before it closes, so it must keep that account later.
  await pay(3, closed);
  await rafael.post(`/financial/account/${closed}`, { active: false });
  await pay(1, other);
  // The second was paid from another account after the closing, so the unpaid third and fifth move
  // there. The paid first and fourth stay where they were.
  expect(await accounts()).toEqual([open, other, other, closed, other]);
});

it('shows a user the kinds of transactions that their rule allows', async () => {
  const { documents } = server.services;
  // Rules are stored per agency and user.
  const place = 'serra-azul:rafael-antunes';
  const rules = documents.get<UserRules>('rules', place)!;
  // Stores a changed copy, so that `rules` still holds the old state for `finally`. Without that
  // step, later tests couldn't enter expenses as this user.
  documents.set('rules', place, { ...rules, finances: { ...rules.finances, transaction_type: ['income'] } });
  try {
    const { transactions, transaction_type_rule, balances } = await list(
      `start_at=${addMonths(today, -2)}&end_at=${today}`,
    );
    // Balances would reveal the transactions that the user may not see.
    expect([transaction_type_rule, balances]).toEqual([['income'], undefined]);
    // Comparing sets also proves that the list isn't empty.
    expect(new Set(transactions.map((one) => one.transaction_type))).toEqual(new Set(['income']));
    // The rule holds for writing too, not just for what is listed.
    expect((await rafael.post('/financial/transactions', { transaction_type: 'expense', value: 1 })).status).toBe(403);
  } finally {
    documents.set('rules', place, rules);
  }
});

it('filters transactions by their fields', async () => {
  const month = `start_at=${addMonths(today, -2)}&end_at=${today}`;
  // Several values of one field widen the search. Both categories have to occur and no other may.
  const every = (await list(`${month}&category[]=${encodeURIComponent('Escritório')}&category[]=Marketing`))
    .transactions;
  expect(new Set(every.map((one) => one.category))).toEqual(new Set(['Escritório', 'Marketing']));
  expect((await list(`${month}&tags[]=portais`)).transactions.every((one) => one.tags.includes('portais'))).toBe(true);
  // No period is given, so the filter alone has to find the overdue entries. `isOverdue` then
  // checks that the server and the shared rule agree.
  const overdue = (await list('status=overdue')).transactions;
  expect(overdue.map((one) => one.description)).toContain('Honorários contábeis');
  expect(overdue.every(isOverdue)).toBe(true);
  // Asks for what can still be matched with outgoing statement lines. Transfers may be among them,
  // so the check just rules out income.
  const open = (await list('filter_type=conciliation&conciliation_type=expense&order_by=due_date&order=asc'))
    .transactions;
  expect(open.every((one) => !one.conciliated && one.transaction_type !== 'income')).toBe(true);
  // Days written as year, month and day sort as text in the order of time.
  expect(open.map((one) => one.due_date)).toEqual(open.map((one) => one.due_date).sort());
});

it('sends payments from the digital account to the bank, and keeps what it refuses unpaid', async () => {
  const digital = financialAccounts(server.services)
    .all('serra-azul')
    .find((one) => one.has_integration)!;
  // Enters a payment that is already marked as paid, then reads it back, because the bank's answer
  // decides whether it stays so.
  const pay = async (pix_key: string): Promise<FinancialTransaction> => {
    const order = {
      transaction_type: 'expense',
      value: 1,
      paid: true,
      payment_method: 'Pix',
      pix_key,
      pix_key_type: 'cpf_cnpj',
      account_debit: digital,
    };
    const { body } = await rafael.post<{ transaction_id: string }>('/financial/transactions', order);
    return (await rafael.get<FinancialTransaction>(`/financial/transaction/${body.transaction_id}`)).body;
  };
  expect(await pay('529.982.247-25')).toMatchObject({
    paid: true,
    status: '',
    operation_id: expect.any(String) as string,
    simulated: true,
  });
  // The refused payment is still entered, but as unpaid, with the bank's reason as its status and
  // no operation id.
  expect(await pay('529.982.247-00')).toMatchObject({
    paid: false,
    status: 'Chave Pix não encontrada',
    operation_id: null,
  });
});

it('takes entries along when a category is renamed or handed over, and keeps it while it has any', async () => {
  const lines = async (): Promise<FinancialCategory[]> =>
    (await rafael.get<FinancialCategoryList>('/financial/categories')).body.expense['Marketing']!;
  // Takes the first and the third subcategory. The cast tells the compiler that there are at least
  // three.
  const [ads, , portals] = (await lines()) as [FinancialCategory, FinancialCategory, FinancialCategory];
  const count = async (name: string): Promise<number> =>
    (await list(`subcategory[]=${encodeURIComponent(name)}`)).count!;
  // The counts before the changes are the measure for the rest of the test.
  const before = [await count(ads.subcategory), await count(portals.subcategory)];
  // Without an id this would be a new category, and its name is already taken.
  expect((await rafael.post('/financial/categories', { ...ads, db_id: '' })).body).toEqual({
    message: 'Category already exists',
  });
  await rafael.post(`/financial/category/${ads.db_id}`, { ...ads, subcategory: 'Campanhas' });
  // All entries must have followed the new name, with none left under the old one.
  expect([await count('Campanhas'), await count(ads.subcategory)]).toEqual([before[0], 0]);
  expect((await rafael.delete(`/financial/category/${ads.db_id}`)).body).toEqual({
    message: 'Category has transactions',
  });
  // Hands the entries over to the other category, which must then have both counts together. After
  // that the first one is empty and can be deleted.
  await rafael.post(`/financial/category/${ads.db_id}?action=move_transactions`, {
    ...ads,
    move_transactions_to: portals.db_id,
  });
  expect(await count(portals.subcategory)).toBe(before[0]! + before[1]!);
  expect((await rafael.delete(`/financial/category/${ads.db_id}`)).status).toBe(200);
});

it('books for other areas on the usual account, active or not, and nowhere when there is none', () => {
  const booked = bookTransaction(server.services, 'serra-azul', {
    transaction_type: 'income',
    value: 10.005,
    due_date: addDays(today, 1),
  });
  // The value is rounded to cents, 10.005 to 10.01. An income goes to the credit side, and it's
  // unpaid because nothing else was said.
  expect(booked).toMatchObject({ value: 10.01, credit: 1, debit: null, paid: false, lines: [] });
  const accounts = financialAccounts(server.services);
  // Remembers which accounts were active, so that just these are opened again afterwards.
  const active = accounts.all('serra-azul', { active: true });
  for (const { db_id } of active) accounts.update('serra-azul', db_id, { active: false });
  // With every account closed, the usual one is still found, so other areas can go on booking.
  expect(usualAccount(server.services, 'serra-azul')).toMatchObject({ db_id: 1 });
  for (const { db_id } of active) accounts.update('serra-azul', db_id, { active: true });
  // An agency without accounts gets an error instead of an entry that belongs to no account.
  expect(() => bookTransaction(server.services, 'nowhere', { transaction_type: 'income', value: 1 })).toThrow(
    'Account is required',
  );
});
