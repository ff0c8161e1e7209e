/*
 * Turns a report result into a table of columns and rows, and writes such a table as CSV.
 * `sheetOf` picks one of three ways by the kind of view, and the two for finances also mark their
 * subtotals and totals in `strong`. Cells belong to columns by position, and `toCsv` relies on
 * this when it formats each value by the type of its column.
 */
import { formatDate } from '#core/dates/date-format';
import { isDay } from '#core/dates/day';
import { AGENCY_ZONE } from '#local/settings/agency-day';
import type { ReportField } from '#reports/report';
import { columnKey } from '#reports/report-keys';
import { type CashFlowReport, type FinanceReport, isCashFlow, isFinance, type ReportView } from '#reports/report-view';
import { cashFlowLines, hasPrediction } from '#reports/view/tables/cash-flow-lines';
import { financeCell, financeLines, financeTotals, groupText, type Words } from '#reports/view/tables/finance-lines';
import { resultTable } from '#reports/view/tables/result-table';

/** A result as columns and rows, for CSV and PDF files. */
export interface Sheet {
  title: string;
  columns: ReportField[];
  rows: unknown[][];
  /** The indexes of subtotals and totals. */
  strong?: number[];
}

/** The sheet of a result, or of one of its groups, with the same rows and texts as on the screen. */
export function sheetOf(view: ReportView, textOf: (key: string) => string, group?: string): Sheet {
  const { title } = view;
  if (isCashFlow(view)) return { title, ...cashFlowSheet(view, textOf) };
  if (isFinance(view))
    return { title, ...financeSheet(view, { text: textOf, day: (day) => formatDate(day, 'dd/MM/yyyy', style) }) };
  // Only this kind of result can be limited to one group. The two branches above ignore `group`.
  const { layout, columns, rows } = resultTable(view, group);
  return {
    title,
    columns: columns.map((column) => ({ ...column, name: columnKey(column.name, layout !== 'plain') })),
    rows: rows.map((row) => row.cells),
  };
}

function cashFlowSheet(view: CashFlowReport, textOf: (key: string) => string): Omit<Sheet, 'title'> {
  // The first label heads the texts of the lines, and the others are the periods.
  const [first, ...periods] = view.group_labels;
  // Splits a period into a predicted and a realized column. The name is translated here already:
  // "03_2026" becomes "03/2026" plus the kind, a form that the PDF headings can still read as a
  // month.
  const both = (column: ReportField): ReportField[] =>
    ['report_filter_predicted', 'report_filter_realized'].map((kind) => ({
      ...column,
      name: `${textOf(column.name)} ${textOf(kind)}`,
    }));
  const lines = cashFlowLines(view, () => true, textOf);
  // The amounts of a line must match the columns: two for each period if there is a prediction,
  // otherwise one. Subcategories are indented and are the only lines that are not strong.
  return {
    columns: [first!, ...(hasPrediction(view) ? periods.flatMap(both) : periods)],
    rows: lines.map(({ kind, text, amounts }) => [(kind === 'subcategory' ? '    ' : '') + text, ...amounts]),
    strong: lines.flatMap(({ kind }, i) => (kind === 'subcategory' ? [] : i)),
  };
}

function financeSheet(view: FinanceReport, words: Words): Omit<Sheet, 'title'> {
  const columns = view.group_labels;
  // A total of 0 is kept, because `??` replaces only missing ones. Without a total, the first
  // column carries the text and the others stay empty.
  const sums = (text: string, totals: Record<string, number>): unknown[] =>
    columns.map(({ name }, i) => totals[name] ?? (i ? null : text));
  const lines = financeLines(view);
  const rows = lines.map((line) =>
    'item' in line
      ? columns.map((column) => financeCell(view, line.item, column, words))
      : sums(`${words.text('subscription_subtotal')}: ${groupText(view, line.group, words)}`, line.totals),
  );
  // The grand total comes after all lines, so its index is `rows.length`: with five lines, 5.
  return {
    columns,
    rows: [...rows, sums(words.text('report_finances_total'), financeTotals(view))],
    strong: [...lines.flatMap((line, i) => ('item' in line ? [] : i)), rows.length],
  };
}

const style = { language: 'pt-BR', timeZone: AGENCY_ZONE };
/**
 * Amounts have two decimals and no thousands separator: 1234.5 becomes "1234,50".
 */
const amount = new Intl.NumberFormat('pt-BR', {
  minimumFractionDigits: 2,
  maximumFractionDigits: 2,
  useGrouping: false,
});
const number = new Intl.NumberFormat('pt-BR', { maximumFractionDigits: 2, useGrouping: false });

function written(value: unknown, { value_type }: ReportField): string {
  if (value === null || value === undefined || value === '') return '';
  if (Array.isArray(value)) return value.join(', ');
  // A percentage is not multiplied by 100: 12.5 becomes "12,5%".
  if (typeof value === 'number')
    return (value_type === 'currency' ? amount : number).format(value) + (value_type === 'percentage' ? '%' : '');
  const text = String(value);
  // Leaves out the year: "1990-05-23" becomes "23/05". Other texts stay as they are.
  if (value_type === 'birthday' && isDay(text)) return text.slice(5).split('-').toReversed().join('/');
  // A date column may also hold the label of a total.
  if (value_type === 'date') return formatDate(text, 'dd/MM/yyyy', style) || text;
  return value_type === 'date_at_time' ? formatDate(text, 'dd/MM/yyyy HH:mm', style) : text;
}

/** Semicolons and a byte order mark, so that Brazilian spreadsheets open the file correctly. */
export function toCsv({ columns, rows }: Sheet, heading: (name: string) => string): Buffer {
  // A sign followed only by digits, spaces and the punctuation of amounts or phone numbers is left
  // alone. So "-1234,50" stays a number, while "-1+A1" gets an apostrophe.
  const cell = (text: string): string => {
    // Typed text must not run as a formula.
    const plain = /^([=@\t\r]|[+-](?![\d\s(),.-]*$))/.test(text) ? `'${text}` : text;
    // Quoting comes last, so that the quotes also enclose the apostrophe. Inner quotes are
    // doubled.
    return /[";\r\n]/.test(plain) ? `"${plain.replaceAll('"', '""')}"` : plain;
  };
  const lines = [
    columns.map((column) => heading(column.name)),
    ...rows.map((row) => columns.map((column, i) => written(row[i], column))),
  ];
  return Buffer.from(`\u{feff}${lines.map((line) => line.map(cell).join(';')).join('\r\n')}\r\n`);
}
