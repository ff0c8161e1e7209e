import { sumMoney } from '#core/money/money';
import type { FinanceReport, FinanceReportRow, FinanceReportRows, ReportQuestion } from '#reports/report-view';
import { type FinanceKey, financeKeys, type FinanceRow, type FinanceReportSource } from '../sources/finance-source.ts';
import type { StoredReport } from '../report-records.ts';
import { sorted } from './report-rows.ts';

type Definition = Pick<StoredReport, 'title' | 'fields' | 'filters' | 'group_by' | 'order_by' | 'order' | 'graph_type'>;
export type FinanceAsked = ReportQuestion;

/** Reads a query whose lists are separated by commas. Commas within an item arrive escaped. */
export function askedIn({ url }: { url: string }): FinanceAsked {
  const pairs = (url.split('?')[1] ?? '').split('&').map((pair) => pair.split('='));
  return Object.fromEntries(
    pairs.map(([name = '', value = '']) => {
      const items = value.split(',').map(unescaped);
      return [unescaped(name), items.length > 1 ? items : items[0]];
    }),
  );
}

export const listAsked = (asked: FinanceAsked, key: string): string[] =>
  [asked[key] ?? []].flat().map(String).filter(Boolean);

function unescaped(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}

/** The rows that fit the report's filters and the viewer's choices. Viewers of a shared report can only narrow it. */
function chosenMoney(
  rows: readonly FinanceRow[],
  { filters }: Pick<Definition, 'filters'>,
  asked: FinanceAsked,
  shared: boolean,
): FinanceRow[] {
  const choices = financeKeys
    .map((key): [FinanceKey, string[]] => [key, listAsked(asked, key)])
    .filter(([, values]) => values.length);
  const replaced = new Set<string>(shared ? [] : choices.map(([key]) => key));
  const held = filters.filter(({ field, value }) => value && !replaced.has(field));
  const wanted = [...(shared ? [] : listAsked(asked, 'status')), ...held.map(({ value }) => value)];
  return rows.filter(
    ({ shown, keys }) =>
      // Deleted records only appear when the user asks for them, as in the lists. Readers of a public link can't.
      (shown['status'] !== 'deleted' || wanted.includes('deleted')) &&
      held.every(({ field, condition, value }) => {
        const values = keys[field as FinanceKey] ?? [shown[field]];
        return values.some((one) => String(one) === value) !== (condition === 'different');
      }) &&
      choices.every(([key, values]) => (keys[key] ?? []).some((one) => values.includes(String(one ?? '')))),
  );
}

/** Groups are sorted by name, and dates from old to new. */
const byName = ([one]: [string, unknown], [other]: [string, unknown]): number => one.localeCompare(other, 'pt-BR');

/**
 * The name of each row's group. Contacts of the same name get their codes behind it, so that each has a group of its
 * own.
 */
function groupNames(rows: readonly FinanceRow[], group: string): Map<FinanceReportRow, string> {
  const people = Map.groupBy(group === 'contact' ? rows : [], ({ shown }) => String(shown['contact']));
  const several = new Set(
    [...people].filter(([, own]) => new Set(own.map(({ contact }) => contact?.id)).size > 1).map(([name]) => name),
  );
  return new Map(
    rows.map(({ shown, contact }) => {
      const name = String(shown[group] || 'none');
      return [shown, contact && several.has(name) ? `${name} (${contact.code()})` : name];
    }),
  );
}

/** The result of a report on money, with its totals. */
export function financeReport(
  source: FinanceReportSource,
  rows: readonly FinanceRow[],
  report: Definition,
  asked: FinanceAsked,
  shared: boolean,
): Omit<FinanceReport, 'report_shared'> {
  const found = chosenMoney(rows, report, asked, shared);
  const chosen = found.map((row) => row.shown);
  const off = new Set(found.filter((row) => row.off).map((row) => row.shown));
  const without_canceled = off.size > 0 && off.size < found.length;
  /** Canceled records are listed, but count only in a group that holds nothing else. */
  const sumOf = (items: readonly FinanceReportRow[], name: string, alike = false): number => {
    const counted = without_canceled && !alike ? items.filter((item) => !off.has(item)) : items;
    return sumMoney(counted.map((item) => item[name] as number));
  };
  const isAmount = (name: string): boolean => source.amounts.includes(name);
  const amounts = source.amounts.filter(
    (name) => source.everyTotal || report.fields.some((field) => field.name === name),
  );
  const labels = [
    ...report.fields.filter(({ name }) => !isAmount(name)),
    ...source.amounts.flatMap((name) => report.fields.filter((field) => field.name === name)),
  ];
  const order = String(asked['order_by'] || report.order_by);
  const inOrder = order ? sorted(chosen, order, asked['order_by'] ? 'asc' : report.order) : chosen;
  const part = (items: readonly FinanceReportRow[], alike = false): FinanceReportRows => ({
    items: shared
      ? items.map((item) =>
          onlyShown(
            item,
            labels.map((label) => label.name),
          ),
        )
      : [...items],
    total: amounts.map((name) => sumOf(items, name, alike)),
  });

  const askedGroup = String(asked['group_by'] ?? report.group_by);
  // Readers of a public link can only group by its columns: other groups would reveal hidden values.
  const hidden = shared && askedGroup && !labels.some(({ name }) => name === askedGroup);
  const wanted = hidden ? report.group_by : askedGroup;
  const group_by = source.groups.some((group) => group.name === wanted) ? wanted : '';
  const frame = {
    source: source.source,
    title: report.title,
    graph_type: report.graph_type,
    group_by,
    labels,
    group_labels: labels,
    without_canceled,
  };
  if (!group_by) return { ...frame, grouped: false, view_mode: 'data', values: part(inOrder), data: {} };
  const alike = group_by === 'status';
  const names = groupNames(found, group_by);
  const groups = [...Map.groupBy(inOrder, (item) => names.get(item)!)].sort(byName);
  const sums = groups.map(([, items]) => sumOf(items, 'value', alike));
  // Expenses are negative, but a chart of expenses alone shows how large they are.
  const sign = sums.every((sum) => sum <= 0) ? -1 : 1;
  return {
    ...frame,
    grouped: true,
    view_mode: 'graph_and_data',
    values: Object.fromEntries(groups.map(([name, items]) => [name, part(items, alike)])),
    totals: amounts.map((name) => sumOf(inOrder, name)),
    data: {
      items: {
        group_values: [
          groups.map(([name]) => name),
          groups.map(([, items]) => items.length),
          sums.map((sum) => sign * sum || 0),
        ],
      },
    },
  };
}

/** Readers of a public link get the report's columns, but no keys of records. */
function onlyShown(item: FinanceReportRow, names: readonly string[]): FinanceReportRow {
  return { ...Object.fromEntries(names.map((name) => [name, item[name]])), value: item.value, paid: item.paid };
}
