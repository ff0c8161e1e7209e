import type { ChartKind, ChartSeries } from '#widgets/charts/chart';
import { type CashFlowReport, type CashFlowValue, isCashFlow, isFinance, type ReportView } from '../../report-view';
import type { ScreenWords } from '../report-words';
import { hasPrediction } from '../tables/cash-flow-lines';
import { groupText } from '../tables/finance-lines';
import { countsOf, groupColumns } from '../tables/result-table';

export interface ReportChart {
  kind: ChartKind;
  labels: string[];
  series: ChartSeries[];
  /** The group of each label, if labels are groups. */
  groups?: (string | undefined)[];
}

/** Further slices are joined into "others", because more colors can't be told apart. */
const MOST_SLICES = 12;

/** The chart of a result. Without labels or series there is nothing to draw; undefined if the result has no chart. */
export function chartOf(view: ReportView, words: ScreenWords): ReportChart | undefined {
  if (!view.grouped || view.view_mode === 'data') return undefined;
  if (isCashFlow(view)) return cashFlowChart(view, words);
  if (!isFinance(view) && !groupColumns(view))
    return {
      kind: 'line',
      labels: Object.keys(view.data).map((name) => words.period(name, true)),
      series: Object.keys(view.values).map((label) => ({ label, data: countsOf(view, label) })),
    };

  const [names = [], quantities = [], values = []] =
    (isFinance(view) ? view.data.items?.group_values : groupColumns(view)) ?? [];
  const all = names.map(String).map((name, at) => ({
    group: name as string | undefined,
    label: isFinance(view) ? groupText(view, name, words) : name.charAt(0).toUpperCase() + name.slice(1),
    quantity: Number(quantities[at]),
    value: Number(values[at]),
  }));
  const { graph_type } = view;
  // The first row of a conversion is the total, which is no slice.
  const parts = view.group_by === 'conversion' ? all.slice(1) : all;
  const points = graph_type === 'pizza' ? slices(parts, words.text('others')) : all;
  const series: ChartSeries[] = [{ label: words.text('quantity'), data: points.map(({ quantity }) => quantity) }];
  if (graph_type === 'combined') {
    // Expenses are all negative. The chart shows them as positive amounts.
    const sign = points.every(({ value }) => value <= 0) ? -1 : 1;
    const data = points.map(({ value }) => sign * value || 0);
    series.push({
      label: words.text(sign < 0 && data.some(Boolean) ? 'financial_expenses' : 'value'),
      data,
      format: 'currency',
      secondAxis: true,
    });
  }
  return {
    kind: graph_type === 'pizza' ? 'doughnut' : graph_type === 'bar' ? 'horizontal-bar' : 'bar',
    labels: points.map(({ label }) => label),
    groups: points.map((point) => (parts.includes(point) ? point.group : undefined)),
    series,
  };
}

function slices<T extends { label: string; quantity: number }>(points: T[], others: string): T[] {
  if (points.length <= MOST_SLICES) return points;
  const bySize = points.toSorted((one, other) => other.quantity - one.quantity);
  const rest = bySize.splice(MOST_SLICES - 1);
  return [...bySize, { ...rest[0]!, label: others, quantity: rest.reduce((sum, { quantity }) => sum + quantity, 0) }];
}

const FLOWS = [
  { balance: 'final_balance', type: 'line', name: 'result', colors: ['var(--ink)', 'var(--ink-quiet)'] },
  { balance: 'total_incomes', type: 'bar', name: 'financial_revenues', colors: ['var(--good)', 'var(--good-faint)'] },
  {
    balance: 'total_expenses',
    type: 'bar',
    name: 'financial_expenses',
    colors: ['var(--badge)', 'var(--danger-faint)'],
  },
] as const;

function cashFlowChart(view: CashFlowReport, words: ScreenWords): ReportChart {
  const { values } = view;
  const labels = view.group_labels.slice(1, -1).map(({ name }) => words.period(name, true));
  const moved = Object.keys(values.incomes).length + Object.keys(values.expenses).length > 0;
  // The last of each list is the total.
  const amounts = (list: CashFlowValue[], side: 0 | 1): number[] =>
    list.slice(0, -1).map((value) => (Array.isArray(value) ? value[side] : value));
  const series = FLOWS.flatMap(({ balance, type, name, colors: [color, faint] }): ChartSeries[] => {
    const realized = { type, color, format: 'currency', data: amounts(values[balance], 1) } as const;
    if (!hasPrediction(view)) return [{ ...realized, label: words.text(name) }];
    const names = type === 'line' ? [name, 'predicted_result'] : [`${name}_realized`, `${name}_predicted`];
    return [
      { ...realized, label: words.text(names[0]!) },
      { ...realized, label: words.text(names[1]!), color: faint, dashed: true, data: amounts(values[balance], 0) },
    ];
  });
  return { kind: 'bar', labels, series: moved ? series : [] };
}
