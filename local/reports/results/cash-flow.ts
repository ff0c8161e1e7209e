import { addDays, addMonths, firstOfMonth, lastOfMonth } from '#core/dates/day';
import { toCents } from '#core/money/money';
import { kindsFor, seesBalances } from '#local/financial/kinds';
import { ledgerOf } from '#local/financial/ledger';
import { signedValue, type StoredTransaction, transactionRecords } from '#local/financial/transaction-records';
import { dayOfTransaction } from '#financial/transaction-status';
import type { Services } from '#local/services';
import type { Period } from '#reports/report-filter';
import type { CashFlowCategory, CashFlowEntry, CashFlowReport, CashFlowValue } from '#reports/report-view';
import { writeAhead } from '../sources/finance-sources.ts';
import type { Reader } from '../sources/report-source.ts';

/** The planned and the paid amount of one column. */
interface Flow {
  predicted: number;
  realized: number;
  entries: StoredTransaction[];
}
const noFlow = (): Flow => ({ predicted: 0, realized: 0, entries: [] });

interface Options {
  title: string;
  account?: number | undefined;
  both: boolean;
  shared: boolean;
}

/** A longer period gets one column for each year instead of each month. */
const MOST_COLUMNS = 36;

interface Column {
  name: string;
  days: Period;
}

function columnsOf([first, last]: Period): Column[] {
  const yearly = addMonths(firstOfMonth(first), MOST_COLUMNS) <= last;
  const columns: Column[] = [];
  for (let from = first; from <= last && columns.length < MOST_COLUMNS;) {
    const [year, month] = from.split('-');
    const end = yearly ? `${year}-12-31` : lastOfMonth(from);
    columns.push({ name: yearly ? year! : `${month}_${year}`, days: [from, end < last ? end : last] });
    from = addDays(end, 1);
  }
  return columns;
}

/** The agency's money month by month: the balance before, income, expenses and the balance after. */
export function cashFlow(
  services: Services,
  reader: Reader,
  period: Period,
  { title, account, both, shared }: Options,
): Omit<CashFlowReport, 'report_shared'> {
  const { database } = reader;
  const [first, last] = period;
  writeAhead(services, database, last);
  const parts = columnsOf(period);
  const total = parts.length;

  const sides = { incomes: new Map<string, Map<string, Flow[]>>(), expenses: new Map<string, Map<string, Flow[]>>() };
  const sums = { incomes: flows(total), expenses: flows(total) };
  for (const one of transactionRecords(services).all(
    database,
    { type: kindsFor(reader), day: { from: first, to: last } },
    ['day'],
  )) {
    // A transfer between the agency's own accounts only counts when one of these accounts is chosen.
    if (one.transaction_type === 'transference' && one.credit !== null && account === undefined) continue;
    if (account !== undefined && one.debit !== account && one.credit !== account) continue;
    const value = signedValue(one, account);
    const side = (one.transaction_type === 'transference' ? value >= 0 : one.transaction_type === 'income')
      ? 'incomes'
      : 'expenses';
    const categories = sides[side];
    const category = getOrMake(categories, one.category || 'none', () => new Map<string, Flow[]>());
    const columns = getOrMake(category, one.subcategory || 'none', () => flows(total));
    const day = dayOfTransaction(one);
    const part = parts.findIndex(({ days: [, end] }) => day <= end);
    if (part < 0) continue;
    columns[part]!.entries.push(one);
    for (const flow of [columns[part]!, columns[total]!, sums[side][part]!, sums[side][total]!]) {
      const amount = side === 'incomes' ? value : -value;
      flow.predicted = toCents(flow.predicted + amount);
      if (one.paid) flow.realized = toCents(flow.realized + amount);
    }
  }

  const show = ({ predicted, realized }: Pick<Flow, 'predicted' | 'realized'>): CashFlowValue =>
    both ? [predicted, realized] : realized;
  const entry = (one: StoredTransaction): CashFlowEntry => ({
    due_date: one.due_date,
    paid_at: one.paid_at,
    contact: one.contact?.name ?? '',
    description: one.description,
    value: signedValue(one, account),
    transaction_id: String(one.db_id),
  });
  const entries = ({ entries: all }: Flow): CashFlowEntry[] | [CashFlowEntry[], CashFlowEntry[]] => {
    const seen = shared ? [] : all;
    const paid = seen.filter((one) => one.paid).map(entry);
    return both ? [seen.map(entry), paid] : paid;
  };
  const categories = (side: Map<string, Map<string, Flow[]>>): Record<string, CashFlowCategory> =>
    Object.fromEntries(
      [...side]
        .filter(
          ([, subcategories]) =>
            both ||
            [...subcategories.values()].some((columns) => columns.some((flow) => flow.entries.some((one) => one.paid))),
        )
        .sort(([one], [other]) => one.localeCompare(other, 'pt-BR'))
        .map(([name, subcategories]) => [
          name,
          {
            values: flows(total).map((_, i) => show(added([...subcategories.values()].map((columns) => columns[i]!)))),
            subcategories: Object.fromEntries(
              [...subcategories].map(([sub, columns]) => [
                sub,
                { values: columns.map(show), items: columns.map(entries) },
              ]),
            ),
            expanded: false,
          },
        ]),
    );

  const balanceAt = (day: string): Pick<Flow, 'predicted' | 'realized'> => {
    const { balance, predicted } = ledgerOf(services).balance(database, 'account', day, account);
    return { predicted, realized: balance };
  };
  /** The opening balance of an account also counts as money that was there before. */
  const balanceBefore = ([from, to]: Period): Pick<Flow, 'predicted' | 'realized'> => {
    const [{ predicted, realized }, opened] = [
      balanceAt(addDays(from, -1)),
      ledgerOf(services).opened(database, from, to, account),
    ];
    return { predicted: toCents(predicted + opened), realized: toCents(realized + opened) };
  };
  const whole = seesBalances(reader);
  const columns: Period[] = [...parts.map(({ days }) => days), [first, parts.at(-1)?.days[1] ?? last]];
  const left = (i: number): Flow => {
    const [income, expense] = [sums.incomes[i]!, sums.expenses[i]!];
    return {
      predicted: toCents(income.predicted - expense.predicted),
      realized: toCents(income.realized - expense.realized),
      entries: [],
    };
  };
  const ends = columns.map(([, to], i) => show(whole ? balanceAt(to) : left(i)));
  const data = {
    ...(whole && { previous_balance: columns.map((column) => show(balanceBefore(column))) }),
    total_incomes: sums.incomes.map(show),
    total_expenses: sums.expenses.map(show),
    final_balance: ends,
  };
  const labels = [
    { name: 'category', value_type: 'string' as const },
    ...parts.map(({ name }) => ({ name, value_type: 'currency' as const })),
    { name: 'total', value_type: 'currency' as const },
  ];
  return {
    source: 'finances',
    title,
    grouped: true,
    view_mode: 'graph_and_data',
    graph_type: 'bar_and_line',
    group_by: 'cash_flow',
    labels,
    group_labels: labels,
    values: {
      ...(data.previous_balance && { previous_balance: data.previous_balance }),
      total_incomes: data.total_incomes,
      incomes: categories(sides.incomes),
      total_expenses: data.total_expenses,
      expenses: categories(sides.expenses),
      final_balance: data.final_balance,
    },
    data,
  };
}

/** One for each column, and a last one for the total. */
const flows = (parts: number): Flow[] => Array.from({ length: parts + 1 }, noFlow);

function added(all: readonly Flow[]): Flow {
  const sum = noFlow();
  for (const { predicted, realized } of all) {
    sum.predicted = toCents(sum.predicted + predicted);
    sum.realized = toCents(sum.realized + realized);
  }
  return sum;
}

function getOrMake<T>(map: Map<string, T>, key: string, make: () => T): T {
  if (!map.has(key)) map.set(key, make());
  return map.get(key)!;
}
