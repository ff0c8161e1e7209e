/*
 * Answers a request for a list of transactions with one page of records and, on the first page,
 * the totals and daily balances. The query is turned into conditions that the page and the totals
 * share, so both cover the same selection. Balances come from the ledger instead and follow only
 * the period and the account. Income that is expected but has no transaction yet is added to the
 * pending income and to the predicted balances.
 */
import { addDays, addYears, type Day, readDay } from '#core/dates/day';
import { sumMoney, toCents } from '#core/money/money';
import type { TransactionType } from '#core/user/user-rules';
import type { FinancialTransactionList, FlowTotals } from '#financial/financial-transaction';
import { overdueBefore } from '#financial/transaction-status';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import type { ListQuery } from '#local/store/collection';
import type { Conditions } from '#local/store/conditions';
import { continueSeries } from './cash-book.ts';
import { type ExpectedIncome, expectedIncome } from './expected-income.ts';
import { kindsFor, seesBalances } from './kinds.ts';
import { ledgerOf } from './ledger.ts';
import { isConfirmedOn } from './conciliation/statement-links.ts';
import { contactKey, transactionRecords } from './transaction-records.ts';
import { toTransactions } from './transaction-view.ts';

const PAGE = 50;
/** The parameters that select all transactions of a period. */
const UNFILTERED = ['start_at', 'end_at', 'order', 'order_by', 'page'];

/** A page of transactions. The first page also has the sums and balances. */
export function listTransactions(services: Services, call: Call): FinancialTransactionList {
  const { database, query } = call;
  const text = (key: string): string | undefined => query[key] || undefined;
  // A missing, zero or non-numeric account means all accounts together.
  const account = Number(text('account_id')) || undefined;
  const [from, to] = [readDay(text('start_at')) ?? undefined, readDay(text('end_at')) ?? undefined];
  const today = agencyDay();
  const [soon, horizon] = [addYears(today, 1), addYears(today, 5)];
  // Runs before any records are read. The day passed on is at least one year and at most five
  // years ahead: on 2025-03-10, a period ending in June 2025 gives 2026-03-10, and one ending in
  // 2040 gives 2030-03-10.
  continueSeries(services, database, to && to > soon ? (to < horizon ? to : horizon) : soon);

  const kinds = kindsFor(call);
  const filter: ListQuery = {
    where: conditionsOf(query, kinds),
    ...(text('search_text') && { search: text('search_text')! }),
  };
  const records = transactionRecords(services);
  // Sorts by day, latest first, unless the query says otherwise.
  const order = { order: [text('order_by') === 'due_date' ? 'due_date' : 'day'], descending: text('order') !== 'asc' };
  const { rows, cursor, count } = records.page(database, {
    ...filter,
    ...order,
    limit: PAGE,
    ...(text('page') && { cursor: text('page')! }),
  });
  const compared = Number(text('conciliation_account_id'));
  // Rows are removed after the page was read, so a page may show fewer than `PAGE` while `count`
  // and the cursor still include them.
  const shown = compared ? rows.filter((row) => !isConfirmedOn(services, database, row, compared)) : rows;
  const list = {
    transactions: toTransactions(services, database, shown, account),
    next_page: cursor,
    transaction_type_rule: kinds,
  };
  // Later pages stop here, which spares them the sums and balances.
  if (text('page')) return list;
  const totals = totalsOf(services, database, filter, account);
  // Includes income due before the period, which the balances need. Without both ends of the
  // period there is none.
  const expected = from && to ? expectedIncome(services, call, to, account) : [];
  // The filters select transactions, which invoices only become when they are paid.
  const isWhole = Object.keys(query).every((name) => UNFILTERED.includes(name) || !query[name]?.length);
  // Income due before the period affects the opening prediction but isn't pending within the
  // period. Selecting an account also counts as a filter, and then nothing is added to the totals.
  const due = isWhole ? expected.filter(({ due_date }) => due_date >= from!) : [];
  return {
    ...list,
    count,
    totals: { ...totals, income_pending: sumMoney([totals.income_pending, ...due.map(({ value }) => value)]) },
    ...(from && to && seesBalances(call) && balancesOf(services, database, from, to, expected, account)),
  };
}

/**
 * The types start from the kinds this caller may see, so a query can narrow them but never widen
 * them. Asking for another kind leaves an empty list.
 */
function conditionsOf(query: Call['query'], kinds: readonly TransactionType[]): Conditions {
  const one = (key: string): string => query[key] ?? '';
  // A parameter that occurs once arrives as a text and a repeated one as a list; `flat` makes both
  // a list. Undefined stands for no choice.
  const many = (key: string): string[] | undefined => {
    const names = [query[`${key}[]`] ?? []].flat().filter(Boolean);
    return names.length ? names : undefined;
  };
  const status = one('status');
  const reconciling = one('filter_type') === 'conciliation';
  const wanted = (reconciling ? one('conciliation_type') : '') || one('transaction_type');
  // Transfers stay in while reconciling, whichever type is wanted: 'income' then selects income
  // and transfers.
  const types = kinds.filter((kind) => !wanted || kind === wanted || (reconciling && kind === 'transference'));
  const [from, to] = [readDay(one('start_at')), readDay(one('end_at'))];
  const column = one('order_by') === 'due_date' ? 'due_date' : 'day';
  // Every status other than 'paid' selects unpaid transactions, including 'overdue'. The overdue
  // limit goes to the date column that the period doesn't use, since the same key would replace
  // the period.
  return {
    type: types,
    [column]: from || to ? { ...(from && { from }), ...(to && { to }) } : undefined,
    ...(status && { paid: status === 'paid' }),
    // Until a transaction is paid, both columns contain its due date.
    ...(status === 'overdue' && { [column === 'day' ? 'due_date' : 'day']: { to: addDays(overdueBefore(), -1) } }),
    ...(reconciling && { conciliated: false }),
    ...(one('account_id') && { accounts: { has: one('account_id') } }),
    ...(one('contact_id') && { contact: contactKey(one('contact_type'), one('contact_id')) }),
    ...(one('repeat_type') && { repeat: one('repeat_type') }),
    category: many('category'),
    subcategory: many('subcategory'),
    method: many('payment_method'),
    ...(many('tags') && { tags: { has: many('tags')! } }),
  };
}

/** Transfers between the agency's accounts only count if one account is selected. */
function totalsOf(services: Services, database: string, filter: ListQuery, account?: number): FlowTotals {
  const sum = (...either: Conditions[]): number =>
    transactionRecords(services).sum(database, 'value', { ...filter, either });
  // With an account selected, transfers credited to it are income too.
  const comesIn = (paid: boolean): number =>
    sum({ paid, type: 'income' }, ...(account ? [{ paid, type: 'transference', credit: account }] : []));
  // Without an account, a transfer counts only if it credits none of the agency's accounts,
  // because that money leaves the agency. Subtracting from 0 makes expenses negative and keeps an
  // empty sum at 0 instead of -0.
  const goesOut = (paid: boolean): number =>
    0 -
    sum(
      { paid, type: 'expense' },
      { paid, type: 'transference', ...(account ? { debit: account } : { credit: null }) },
    );
  return {
    income: comesIn(true),
    income_pending: comesIn(false),
    expense: goesOut(true),
    expense_pending: goesOut(false),
  };
}

/**
 * The balance before the period, including opening balances of accounts opened in it, and the balance at the end of
 * each day with a change.
 */
function balancesOf(
  services: Services,
  database: string,
  from: Day,
  to: Day,
  expected: readonly ExpectedIncome[],
  account?: number,
): Pick<FinancialTransactionList, 'previous_balance' | 'previous_predicted_balance' | 'balances'> {
  const ledger = ledgerOf(services);
  const before = ledger.balance(database, 'account', addDays(from, -1), account);
  // `days` leaves out opening balances, so those dated within the period must be added at the
  // start. `before` ends the day before, so none counts twice.
  const opened = ledger.opened(database, from, to, account);
  const [previous_balance, previous_predicted_balance] = [
    toCents(before.balance + opened),
    sumMoney([before.predicted, opened, ...expected.map((one) => (one.due_date < from ? one.value : 0))]),
  ];
  // Running sums that the callback below carries from day to day.
  let [balance, predicted] = [previous_balance, previous_predicted_balance];
  // Expected income changes only the prediction. What was due before the period is already in the
  // previous predicted balance.
  const due = expected.flatMap(({ due_date: day, value }) => (day < from ? [] : { day, balance: 0, predicted: value }));
  // A day may have both movements and expected income, and grouping gives it a single line. The
  // result must be sorted before summing, as the expected days are appended after those of the
  // ledger.
  const changes = Map.groupBy([...ledger.days(database, 'account', from, to, account), ...due], ({ day }) => day);
  const balances = [...changes]
    .sort(([one], [other]) => one.localeCompare(other))
    .map(([date, all]) => {
      // Starting from 100 and 100, a day with 50 settled, 80 in total and 200 expected ends with a
      // balance of 150 and a prediction of 380.
      balance = sumMoney([balance, ...all.map((change) => change.balance)]);
      predicted = sumMoney([predicted, ...all.map((change) => change.predicted)]);
      return { date, balance, predicted_balance: predicted };
    });
  return { previous_balance, previous_predicted_balance, balances };
}
