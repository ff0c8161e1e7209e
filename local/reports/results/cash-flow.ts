/*
 * Computes a cash flow report by cutting the period into month or year columns and sorting
 * transactions and open invoices into them. Each entry carries the index of its column, and the
 * sums, categories and item lists are all built from that index. The last column is the total of
 * the whole period, which several functions rely on when they read columns.at(-1). Balances come
 * from the ledger and not from the entries, and only for readers who may see them.
 */
import { addDays, addMonths, type Day, firstOfMonth, lastOfMonth } from '#core/dates/day';
import { sumMoney, toCents } from '#core/money/money';
import { pick } from '#core/utils/pick';
import { expectedIncome } from '#local/financial/expected-income';
import { kindsFor, seesBalances } from '#local/financial/kinds';
import { ledgerOf } from '#local/financial/ledger';
import { signedValue, type StoredTransaction, transactionRecords } from '#local/financial/transaction-records';
import { dayOfTransaction } from '#financial/transaction-status';
import type { Services } from '#local/services';
import type { Period } from '#reports/report-filter';
import type {
  CashFlowCategory,
  CashFlowEntry,
  CashFlowReport,
  CashFlowSubcategory,
  CashFlowValue,
} from '#reports/report-view';
import { writeAhead } from '../sources/finance-sources.ts';
import type { Reader } from '../sources/report-source.ts';

/** The planned and the paid money of a column. */
interface Amount {
  /**
   * In sums of entries this counts paid and unpaid ones alike, so it already contains the realized
   * part.
   */
  predicted: number;
  realized: number;
}

interface Column {
  name: string;
  /**
   * Both the first and the last day belong to the column.
   */
  days: Period;
}

/** A transaction or an open invoice in its column. The amount of an expense is positive, too. */
interface Entry extends Pick<StoredTransaction, 'category' | 'subcategory' | 'paid'> {
  /**
   * Its value keeps the sign, so an expense of 80 has the value -80 here but the amount 80.
   */
  shown: CashFlowEntry;
  column: number;
  amount: number;
}

interface Options {
  title: string;
  account?: number | undefined;
  /**
   * Shows pairs of predicted and realized money, and brings in the open invoices; otherwise just
   * realized money is shown.
   */
  both: boolean;
  shared: boolean;
}

/** The agency's money month by month: the balance before, income, expenses and the balance after. */
export function cashFlow(
  services: Services,
  reader: Reader,
  period: Period,
  options: Options,
): Omit<CashFlowReport, 'report_shared'> {
  // Has to run before transactions and balances are read, so that what it writes up to the end of
  // the period is counted.
  writeAhead(services, reader.database, period[1]);
  const columns = columnsOf(period);
  const open = expectedEntries(services, reader, columns, options);
  const { incomes, expenses } = entriesOf(services, reader, columns, options.account);
  // Invoices from before the first column are left out, as amountsOf would find no sum at index
  // -1. They stay in open, because the predicted balances still need them.
  incomes.push(...open.filter(({ column }) => column >= 0));
  const [income, expense] = [amountsOf(incomes, columns), amountsOf(expenses, columns)];
  // Without the right to see balances there is no balance before, and the last row is the result
  // of each column by itself: 500 in and 300 out give 200, with nothing carried over.
  const { before, after } = seesBalances(reader)
    ? balancesOf(services, reader, columns, open, options.account)
    : { after: income.map((amount, i) => less(amount, expense[i]!)) };
  const data = {
    ...(before && { previous_balance: shown(before, options) }),
    total_incomes: shown(income, options),
    total_expenses: shown(expense, options),
    final_balance: shown(after, options),
  };
  // The category label comes first, so the value at index i belongs to the label at i + 1.
  const labels = [
    { name: 'category', value_type: 'string' as const },
    ...columns.map(({ name }) => ({ name, value_type: 'currency' as const })),
  ];
  return {
    source: 'finances',
    title: options.title,
    grouped: true,
    view_mode: 'graph_and_data',
    graph_type: 'bar_and_line',
    group_by: 'cash_flow',
    labels,
    group_labels: labels,
    // The table shows the rows in this order.
    values: {
      ...(data.previous_balance && { previous_balance: data.previous_balance }),
      total_incomes: data.total_incomes,
      incomes: categoriesOf(incomes, columns, options),
      total_expenses: data.total_expenses,
      expenses: categoriesOf(expenses, columns, options),
      final_balance: data.final_balance,
    },
    data,
  };
}

/** A longer period gets one column for each year instead of each month. */
const MOST_COLUMNS = 36;

/** The months or years of the period, and the total. */
function columnsOf([first, last]: Period): Column[] {
  // Days are ISO strings and compare as text. From 2021-03-15, the limit is 2024-03-01: a period
  // up to 2024-02-29 gets 36 months, one up to 2024-03-01 gets the four years 2021 to 2024.
  const yearly = addMonths(firstOfMonth(first), MOST_COLUMNS) <= last;
  const columns: Column[] = [];
  for (let from = first; from <= last && columns.length < MOST_COLUMNS;) {
    const [year, month] = from.split('-');
    const end = yearly ? `${year}-12-31` : lastOfMonth(from);
    columns.push({ name: yearly ? year! : `${month}_${year}`, days: [from, end < last ? end : last] });
    // Each column starts the day after the one before, so there are no gaps or overlaps; only the
    // first can start, and the last end, within a month or year.
    from = addDays(end, 1);
  }
  // The total ends with the last column and not with the period, since years are capped as well:
  // from 1980-01-01 to 2020-12-31 the columns stop at 2015-12-31.
  return [...columns, { name: 'total', days: [first, columns.at(-1)?.days[1] ?? last] }];
}

/** The transactions that the reader may see, of one account or of all. */
function entriesOf(
  services: Services,
  reader: Reader,
  columns: readonly Column[],
  account: number | undefined,
): Record<'incomes' | 'expenses', Entry[]> {
  const [from, to] = columns.at(-1)!.days;
  const sides = { incomes: [] as Entry[], expenses: [] as Entry[] };
  const wanted = { type: kindsFor(reader), day: { from, to } };
  for (const transaction of transactionRecords(services).all(reader.database, wanted, ['day'])) {
    const { transaction_type, debit, credit } = transaction;
    // A transfer between the agency's own accounts only counts when one of these accounts is chosen.
    if (transaction_type === 'transference' && credit !== null && account === undefined) continue;
    if (account !== undefined && debit !== account && credit !== account) continue;
    const value = signedValue(transaction, account);
    // A transfer has no side of its own and follows its sign: one worth -100 for the chosen
    // account becomes an expense with the amount 100.
    const comesIn = transaction_type === 'transference' ? value >= 0 : transaction_type === 'income';
    // The first column ending on or after this day takes the transaction. The total shares its end
    // with the last month or year but comes after it, so it is not picked.
    const day = dayOfTransaction(transaction);
    sides[comesIn ? 'incomes' : 'expenses'].push({
      ...pick(transaction, ['category', 'subcategory', 'paid']),
      shown: {
        due_date: transaction.due_date,
        paid_at: transaction.paid_at,
        contact: transaction.contact?.name ?? '',
        description: transaction.description,
        value,
        transaction_id: String(transaction.db_id),
      },
      column: columns.findIndex(({ days: [, end] }) => day <= end),
      amount: comesIn ? value : -value,
    });
  }
  return sides;
}

/** The open invoices of a firm of services. Those due before the first column have the column -1. */
function expectedEntries(
  services: Services,
  reader: Reader,
  columns: readonly Column[],
  { both, account }: Options,
): Entry[] {
  const [from, to] = columns.at(-1)!.days;
  return (both ? expectedIncome(services, reader, to, account) : []).map(({ category, subcategory, ...invoice }) => {
    const { due_date, value: amount } = invoice;
    // An overdue invoice gets -1 explicitly, because the search looks only at the ends and would
    // put it in the first column.
    const column = due_date < from ? -1 : columns.findIndex(({ days: [, end] }) => due_date <= end);
    const shown = { ...invoice, paid_at: null, transaction_id: '' };
    return { category, subcategory, paid: false, shown, column, amount };
  });
}

/**
 * Adds each entry to its own column and to the total. A paid 100 and an unpaid 50 in one column
 * give 150 predicted and 100 realized in both. Rounding after each addition keeps fractions such
 * as 0.1 + 0.2 from drifting.
 */
function amountsOf(entries: readonly Entry[], columns: readonly Column[]): Amount[] {
  const amounts = columns.map(() => ({ predicted: 0, realized: 0 }));
  for (const { paid, column, amount } of entries)
    for (const sum of [amounts[column]!, amounts.at(-1)!]) {
      sum.predicted = toCents(sum.predicted + amount);
      if (paid) sum.realized = toCents(sum.realized + amount);
    }
  return amounts;
}

const less = (one: Amount, other: Amount): Amount => ({
  predicted: toCents(one.predicted - other.predicted),
  realized: toCents(one.realized - other.realized),
});

/** The balances before and after each column. */
function balancesOf(
  services: Services,
  { database }: Reader,
  columns: readonly Column[],
  open: readonly Entry[],
  account: number | undefined,
): Record<'before' | 'after', Amount[]> {
  const ledger = ledgerOf(services);
  const balanceAt = (day: Day, more = 0): Amount => {
    const { balance, predicted } = ledger.balance(database, 'account', day, account);
    // Counts overdue invoices too, and raises just the predicted balance: with 200 open, a ledger
    // at 1000 predicted and 900 paid gives 1200 and 900.
    const expected = sumMoney(open.map(({ shown: { due_date }, amount }) => (due_date <= day ? amount : 0)));
    return { predicted: toCents(predicted + expected + more), realized: toCents(balance + more) };
  };
  // The total column is no sum here: it starts with the balance before the period and ends with
  // the one on its last day.
  return {
    // The opening balance of an account also counts as money that was there before.
    before: columns.map(({ days: [from, to] }) =>
      balanceAt(addDays(from, -1), ledger.opened(database, from, to, account)),
    ),
    after: columns.map(({ days: [, to] }) => balanceAt(to)),
  };
}

const shown = (amounts: readonly Amount[], { both }: Options): CashFlowValue[] =>
  amounts.map(({ predicted, realized }) => (both ? [predicted, realized] : realized));

/** Without predictions, categories need a paid transaction. */
function categoriesOf(
  entries: readonly Entry[],
  columns: readonly Column[],
  options: Options,
): Record<string, CashFlowCategory> {
  // Entries with a missing or empty category share the group 'none'. Sorting by Portuguese rules
  // puts "Água" before "Banco", where plain string order would put it last.
  const categories = [...Map.groupBy(entries, ({ category }) => category || 'none')]
    .filter(([, all]) => options.both || all.some(({ paid }) => paid))
    .sort(([one], [other]) => one.localeCompare(other, 'pt-BR'));
  return Object.fromEntries(
    categories.map(([name, all]) => {
      // Subcategories keep the order in which their first entries appear: transactions by day,
      // then open invoices.
      const subcategories = [...Map.groupBy(all, ({ subcategory }) => subcategory || 'none')].map(([sub, own]) => [
        sub,
        { values: shown(amountsOf(own, columns), options), items: itemsOf(own, columns, options) },
      ]);
      const values = shown(amountsOf(all, columns), options);
      return [name, { values, subcategories: Object.fromEntries(subcategories), expanded: false }];
    }),
  );
}

/** The transactions of each column. The total has none, and readers of a public link see none. */
function itemsOf(
  entries: readonly Entry[],
  columns: readonly Column[],
  { both, shared }: Options,
): CashFlowSubcategory['items'] {
  const show = (all: readonly Entry[]): CashFlowEntry[] => all.map(({ shown: entry }) => entry);
  // No entry carries the index of the total, so its list comes out empty without a special case.
  return columns.map((_, i) => {
    const all = shared ? [] : entries.filter(({ column }) => column === i);
    const paid = show(all.filter(({ paid }) => paid));
    // Same order as the pairs in shown: all entries behind the predicted sum, then the paid ones
    // behind the realized sum. A paid entry is in both lists.
    return both ? [show(all), paid] : paid;
  });
}
