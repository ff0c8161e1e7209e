import { type Day, isDay } from '#core/dates/day';
import { sumMoney } from '#core/money/money';
import type { ReportField } from '#reports/report';
import { valueKey } from '#reports/report-keys';
import type { FinanceReport, FinanceReportRow, FinanceReportRows } from '#reports/report-view';

/** Writes the texts of a result, on the screen or in a file. */
export interface Words {
  /** The translation of a key. Other words stay as they are. */
  text: (key: string) => string;
  day: (day: Day) => string;
}

/** A record with its place in the group, or the subtotal after the records of a group. */
export type FinanceLine = { group: string } & (
  { item: FinanceReportRow; place: number } | { totals: Record<string, number> }
);

/** Leases and contracts always have these totals, even for columns that aren't shown. */
export const billedTotals = ['value', 'items_value', 'value_with_items', 'management_fee', 'management_fee_with_items'];
export const isBilled = ({ source }: FinanceReport): boolean => source === 'leases' || source === 'contracts';

/** Columns with words of the system, which are translated. Others hold words that users typed. */
const WORDED = ['status', 'lease_type', 'contract_type', 'transaction_type', 'payment_method', 'due_day'];

const partsOf = (view: FinanceReport): [string, FinanceReportRows][] =>
  view.group_by ? Object.entries(view.values) : [['', view.values as FinanceReportRows]];

function named(view: FinanceReport, total: readonly number[]): Record<string, number> {
  const { group_labels: columns } = view;
  const names = isBilled(view) ? billedTotals : columns.slice(columns.length - total.length).map(({ name }) => name);
  return Object.fromEntries(total.map((amount, i) => [names[i]!, amount]));
}

export function financeLines(view: FinanceReport): FinanceLine[] {
  return partsOf(view).flatMap(([group, { items, total }]) => [
    ...items.map((item, place) => ({ group, item, place })),
    ...(view.group_by ? [{ group, totals: named(view, total) }] : []),
  ]);
}

export const financeCount = (view: FinanceReport): number =>
  partsOf(view).reduce((count, [, { items }]) => count + items.length, 0);

/** The totals of all groups, by the names of their columns. */
export function financeTotals(view: FinanceReport): Record<string, number> {
  const totals = partsOf(view).map(([, { total }]) => total);
  return named(view, view.totals ?? (totals[0] ?? []).map((_, i) => sumMoney(totals.map((total) => total[i]))));
}

/** The value of a cell: amounts as numbers, dates as days, everything else as text to show. */
export function financeCell(
  { source }: FinanceReport,
  item: FinanceReportRow,
  { name, value_type }: ReportField,
  words: Words,
): number | string {
  if (value_type === 'currency')
    return Number(item[name === 'original_value' && source !== 'invoices' ? 'value' : name]) || 0;
  const text = String(item[name] ?? '');
  if (value_type === 'date') return text.slice(0, 10);
  return text && WORDED.includes(name) ? words.text(valueKey(source, name, text)) : text;
}

export function groupText({ source, group_by }: FinanceReport, group: string, words: Words): string {
  if (group === 'none') return words.text(group_by === 'category' ? 'report_category_none' : 'report_group_none');
  if (WORDED.includes(group_by)) return words.text(valueKey(source, group_by, group));
  return isDay(group) ? words.day(group) : group;
}
