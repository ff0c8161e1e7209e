/*
 * Checks how results become what the screen shows: table rows, totals, lines and chart series.
 * Small hand-made reports pass through the same functions as real ones, with words that return
 * their input, so the expectations can name raw keys and numbers. The cases cover record tables
 * first, then money reports, then the cash flow.
 */
import type { ReportField } from '../report';
import type { CashFlowReport, FinanceReport, TableReport } from '../report-view';
import { chartOf } from './chart/report-chart';
import type { ScreenWords } from './report-words';
import { cashFlowLines } from './tables/cash-flow-lines';
import { financeCell, financeLines, financeTotals } from './tables/finance-lines';
import { resultTable, totalsOf } from './tables/result-table';

/**
 * Stands in for translation and formatting by turning its input into a plain string, so a changed
 * text in a result comes from the code under test.
 */
const words: ScreenWords = {
  text: String,
  heading: String,
  day: String,
  period: String,
  amount: String,
  count: String,
};
const frame = { title: '', report_shared: false, grouped: true, view_mode: 'graph_and_data', labels: [] } as const;
const texts = (...names: string[]): ReportField[] => names.map((name) => ({ name, value_type: 'string' }));
const amounts = (...names: string[]): ReportField[] => names.map((name) => ({ name, value_type: 'currency' }));
/**
 * Fills in a minimal report on deals; the argument replaces whatever a case needs to differ.
 */
const table = (more: Partial<TableReport>): TableReport => ({
  ...frame,
  source: 'deal',
  graph_type: 'column',
  group_by: 'status',
  labels: [],
  group_labels: texts('status'),
  values: {},
  data: {},
  ...more,
});

// Site is first in January, missing in February and second in March. The expected 0, null and 5
// show that values are found by name, not by position, and that a real zero isn't taken for a gap.
it('leaves a gap where a period has no value, and keeps later values in place', () => {
  const view = table({
    graph_type: 'line',
    values: { Site: [] },
    data: {
      '01-2026': { group_values: [{ Site: 0 }] },
      '02-2026': { group_values: [{ Placa: 4 }] },
      '03-2026': { group_values: [{ Placa: 1 }, { Site: 5 }] },
    },
  });
  expect(resultTable(view).rows[0]!.cells).toEqual(['Site', 0, null, 5]);
  expect(chartOf(view, words)!.series[0]!.data).toEqual([0, null, 5]);
});

it('counts the total of a conversion once', () => {
  const data = {
    items: {
      group_values: [
        ['todos', 'ganho', 'perdido'],
        [5, 2, 3],
      ],
    },
  };
  const view = table({ group_by: 'conversion', data });
  expect(totalsOf(view)).toEqual({ quantTotal: 5, valueTotal: undefined });
  expect(chartOf(view, words)!.labels).toEqual(['Todos', 'Ganho', 'Perdido']);
  expect(chartOf({ ...view, view_mode: 'data' }, words)).toBeUndefined();
});

it("draws one bar for each period only for a user's report", () => {
  const data = { '01-2026': { group_values: [4] }, '02-2026': { group_values: [7] } };
  // The groups here are bare numbers instead of objects keyed by name, which the declared type
  // doesn't cover, hence the cast.
  const view = table({ data: data as unknown as TableReport['data'] });
  const { labels, series } = chartOf(view, words, true)!;
  expect([labels, series[0]!.data]).toEqual([Object.keys(data), [4, 7]]);
  // Without the third argument the same data yields no labels.
  expect(chartOf(view, words)!.labels).toEqual([]);
});

it('puts totals under their columns, also for leases, which have more of them', () => {
  // value and original_value differ on purpose: the original_value column is expected to show 0.1,
  // not 9. The description equals a status word, to show that free text isn't translated.
  const item = { value: 0.1, original_value: 9, paid: false, description: 'paid', status: 'ended' };
  const money = (source: FinanceReport['source'], group_labels: ReportField[], total: number[]): FinanceReport => ({
    ...frame,
    labels: [],
    source,
    graph_type: 'pizza',
    group_by: 'status',
    group_labels,
    values: { a: { items: [item], total }, b: { items: [], total: total.map(() => 0.2) } },
    data: {},
  });
  const book = money('finances', [...texts('description'), ...amounts('original_value')], [0.1]);
  // Plain addition of 0.1 and 0.2 gives 0.30000000000000004, so this exact match needs a rounded
  // sum.
  expect(financeTotals(book)).toEqual({ original_value: 0.3 });
  // Of the three lines only the first holds an item, as group b has none.
  expect(financeLines(book).map((line) => 'item' in line)).toEqual([true, false, false]);
  const marked = { ...words, text: (key: string) => `[${key}]` };
  expect(book.group_labels.map((column) => financeCell(book, item, column, marked))).toEqual(['paid', 0.1]);
  const leases = money('leases', amounts('management_fee'), [1, 2, 3, 4, 5]);
  // The totals of leases go by position: value adds the first ones, 1 + 0.2, and management_fee
  // the fourth, 4 + 0.2.
  expect(financeTotals(leases)).toMatchObject({ value: 1.2, management_fee: 4.2 });
});

it('matches each amount of the cash flow with its entries, and totals with none', () => {
  const entry = { due_date: '', paid_at: null, contact: '', description: '', value: 1, transaction_id: '1' };
  // One pair for the month and one for the total column. The chart expectations below show the
  // order within a pair: 7 is predicted and 3 is realized.
  const pairs = (): [number, number][] => [
    [7, 3],
    [7, 3],
  ];
  const data = { previous_balance: pairs(), total_incomes: pairs(), total_expenses: pairs(), final_balance: pairs() };
  const none: CashFlowReport['values']['incomes'][string] = {
    values: pairs(),
    expanded: false,
    subcategories: {
      none: {
        values: pairs(),
        items: [
          [[entry], []],
          [[entry], []],
        ],
      },
    },
  };
  const view: CashFlowReport = {
    ...frame,
    labels: [],
    source: 'finances',
    graph_type: 'bar_and_line',
    group_by: 'cash_flow',
    group_labels: texts('category', '03_2026', 'total'),
    values: { ...data, incomes: { none }, expenses: {} },
    data,
  };
  // With everything closed the last line is the category itself, and its key "none" gets a label
  // of its own.
  expect(cashFlowLines(view, () => false, String).at(-1)!.text).toBe('report_category_none');
  // With everything open the last line is the subcategory. Its pairs are flattened to four
  // amounts, but the entries cover just the month's two, since the total column opens no list.
  expect(cashFlowLines(view, () => true, String).at(-1)).toMatchObject({
    amounts: [7, 3, 7, 3],
    entries: [[entry], []],
  });
  // A category without subcategories stays the last line even when open.
  const bare = { ...view, values: { ...data, incomes: { none: { values: pairs() } }, expenses: {} } };
  expect(cashFlowLines(bare, () => true, String).at(-1)).toMatchObject({ kind: 'category', amounts: [7, 3, 7, 3] });
  // Each series has one value, because the total column isn't drawn as a period.
  expect(chartOf(view, words)!.series.slice(0, 2)).toMatchObject([
    { label: 'result', data: [3] },
    { label: 'predicted_result', data: [7] },
  ]);
  // Without incomes and expenses there are no series, although the balances still have amounts.
  expect(chartOf({ ...view, values: { ...view.values, incomes: {} } }, words)).toMatchObject({
    labels: ['03_2026'],
    series: [],
  });
});
