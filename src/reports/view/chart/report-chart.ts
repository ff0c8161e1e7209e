/*
 * Turns a report's result into the labels and series that a chart component draws. Cash flows take
 * a path of their own, with bars and a line for each period. Other results come either as parallel
 * columns, one entry for each group, or as records by label, which become lines or single bars.
 * Amounts are matched to labels by position, so lists that belong together have to keep the same
 * order and length.
 */
import type { ChartSeries } from '#widgets/charts/chart';
import type { GraphType } from '../../report';
import { type CashFlowReport, type CashFlowValue, isCashFlow, isFinance, type ReportView } from '../../report-view';
import type { ScreenWords } from '../report-words';
import { hasPrediction } from '../tables/cash-flow-lines';
import { groupText } from '../tables/finance-lines';
import { countsOf, groupColumns } from '../tables/result-table';

export interface ReportChart {
  type: GraphType;
  title: string;
  labels: string[];
  series: ChartSeries[];
  /** The group of each label, if labels are groups. */
  groups?: string[];
}

const WITH_CHART = ['graph', 'graph_and_data'];
const BARS = '#6F41C1';

/**
 * The chart of a result. Without labels or series there is nothing to draw; undefined if the result has no chart. `ofUser`
 * says that the result has the records of only one user: it may then have one bar for each period.
 */
export function chartOf(view: ReportView, words: ScreenWords, ofUser = false): ReportChart | undefined {
  // Only grouped results whose view mode includes a graph get a chart.
  if (!view.grouped || !WITH_CHART.includes(view.view_mode)) return undefined;
  if (isCashFlow(view)) return cashFlowChart(view, words);
  const { graph_type: type, title } = view;
  const look = {
    color: type === 'column' || type === 'bar' ? BARS : undefined,
    format: type === 'bar' ? ('digits' as const) : undefined,
  };
  // The columns are names, quantities and values, in this order. Finance results bring them along
  // and may lack them; for other results they are worked out from the view.
  const columns = isFinance(view) ? view.data.items?.group_values : groupColumns(view);
  if (!columns && !isFinance(view)) {
    const labels = Object.keys(view.data);
    if (type === 'line') {
      // One line for each key of the values, with the keys of the data as labels along the axis.
      const series = Object.keys(view.values).map((label) => ({ label, data: countsOf(view, label) }));
      return { type, title, labels, series };
    }
    if (ofUser && (type === 'bar' || type === 'column')) {
      // With a single user, the first value of each label is the whole count.
      const data = labels.map((name) => Number(view.data[name]!.group_values[0]));
      return { type, title, labels, series: [{ label: words.text('quantity'), data, ...look }] };
    }
  }

  // Missing columns become empty lists, so the result is a chart without labels and not an error.
  const [names = [], quantities = [], values = []] = columns ?? [];
  const groups = names.map(String);
  // Goes by the names, so each series is as long as the labels; a missing quantity or value counts
  // as 0.
  const numbers = (column: typeof quantities): number[] => groups.map((_, at) => Number(column[at] ?? 0));
  const series: ChartSeries[] = [{ label: words.text('quantity'), data: numbers(quantities), ...look }];
  // Values are money and quantities are counts, so the values get a second axis.
  if (type === 'combined')
    series.push({ label: words.text('value'), data: numbers(values), format: 'currency', secondAxis: true });
  // Labels are only for display. The groups keep the raw names at the same positions, so that a
  // click can be traced to its group.
  const labels = groups.map((name) => capitalizeWord(isFinance(view) ? groupText(view, name, words) : name));
  return { type, title, labels, groups, series };
}

const capitalizeWord = (word: string): string => word.charAt(0).toUpperCase() + word.slice(1);

const FLOWS = [
  { balance: 'final_balance', type: 'line', name: 'result', colors: ['#000', '#74797c'] },
  { balance: 'total_incomes', type: 'bar', name: 'financial_revenues', colors: ['#629f18', '#a5c988'] },
  { balance: 'total_expenses', type: 'bar', name: 'financial_expenses', colors: ['#f6474a', '#f09da0'] },
] as const;

/**
 * Amounts are plain numbers, or pairs with the predicted one first. For the list [[120, 100], [80,
 * 90], [200, 190]], side 1 gives the realized [100, 90] and side 0 the predicted [120, 80]; the
 * last pair is left out as the total.
 */
function cashFlowChart(view: CashFlowReport, words: ScreenWords): ReportChart {
  const { values } = view;
  // The first heading and the total are no periods. What remains has to match the amounts, which
  // also leave out their total.
  const periods = view.group_labels.slice(1).filter(({ name }) => name !== 'total');
  const labels = periods.map(({ name }) => words.period(name, true));
  // Without income and expense entries the series are dropped, so that no chart of zeros is drawn.
  const moved = Object.keys(values.incomes).length + Object.keys(values.expenses).length > 0;
  // The last of each list is the total.
  const amounts = (list: CashFlowValue[], side: 0 | 1): number[] =>
    list.slice(0, -1).map((value) => (Array.isArray(value) ? value[side] : value));
  const series = FLOWS.flatMap(({ balance, type, name, colors: [color, faint] }): ChartSeries[] => {
    const realized = { type, color, format: 'currency', data: amounts(values[balance], 1) } as const;
    if (!hasPrediction(view)) return [{ ...realized, label: words.text(name) }];
    // The realized series comes before the predicted one for each flow. The legend of the cash
    // flow chart relies on this alternation to build its two rows.
    const names = type === 'line' ? [name, 'predicted_result'] : [`${name}_realized`, `${name}_predicted`];
    return [
      { ...realized, label: words.text(names[0]!) },
      { ...realized, label: words.text(names[1]!), color: faint, data: amounts(values[balance], 0) },
    ];
  });
  return { type: 'bar_and_line', title: view.title, labels, series: moved ? series : [] };
}
