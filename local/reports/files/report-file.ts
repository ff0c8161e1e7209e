import { formatDate } from '#core/dates/date-format';
import { isDay } from '#core/dates/day';
import { type PdfText, plainPdf } from '#local/files/plain-pdf';
import { AGENCY_ZONE } from '#local/settings/agency-day';
import type { ReportField } from '#reports/report';
import { fieldKey } from '#reports/report-keys';
import { type CashFlowReport, type FinanceReport, isCashFlow, isFinance, type ReportView } from '#reports/report-view';
import { cashFlowLines, hasPrediction } from '#reports/view/tables/cash-flow-lines';
import { financeCell, financeLines, financeTotals, groupText, type Words } from '#reports/view/tables/finance-lines';
import { resultTable } from '#reports/view/tables/result-table';

/** A result as columns and rows, for CSV and PDF files. */
export interface Sheet {
  title: string;
  columns: ReportField[];
  rows: unknown[][];
}

/** The sheet of a result, or of one of its groups, with the same rows and texts as on the screen. */
export function sheetOf(view: ReportView, textOf: (key: string) => string, group?: string): Sheet {
  const { title } = view;
  if (isCashFlow(view)) return { title, ...cashFlowSheet(view, textOf) };
  if (isFinance(view))
    return { title, ...financeSheet(view, { text: textOf, day: (day) => formatDate(day, 'dd/MM/yyyy', style) }) };
  const { layout, columns, rows } = resultTable(view, group);
  return {
    title,
    columns: columns.map((column) => ({ ...column, name: fieldKey(view.source, column.name, layout !== 'plain') })),
    rows: rows.map((row) => row.cells),
  };
}

function cashFlowSheet(view: CashFlowReport, textOf: (key: string) => string): Omit<Sheet, 'title'> {
  const [first, ...periods] = view.group_labels;
  const both = (column: ReportField): ReportField[] =>
    ['report_filter_predicted', 'report_filter_realized'].map((kind) => ({
      ...column,
      name: `${textOf(column.name)} ${textOf(kind)}`,
    }));
  return {
    columns: [first!, ...(hasPrediction(view) ? periods.flatMap(both) : periods)],
    rows: cashFlowLines(view, () => true, textOf).map(({ kind, text, amounts }) => [
      (kind === 'subcategory' ? '    ' : '') + text,
      ...amounts,
    ]),
  };
}

function financeSheet(view: FinanceReport, words: Words): Omit<Sheet, 'title'> {
  const columns = view.group_labels;
  const sums = (text: string, totals: Record<string, number>): unknown[] =>
    columns.map(({ name }, i) => totals[name] ?? (i ? null : text));
  const rows = financeLines(view).map((line) =>
    'item' in line
      ? columns.map((column) => financeCell(view, line.item, column, words))
      : sums(`${words.text('subscription_subtotal')}: ${groupText(view, line.group, words)}`, line.totals),
  );
  return { columns, rows: [...rows, sums(words.text('report_finances_total'), financeTotals(view))] };
}

const style = { language: 'pt-BR', timeZone: AGENCY_ZONE };
const amount = new Intl.NumberFormat('pt-BR', {
  minimumFractionDigits: 2,
  maximumFractionDigits: 2,
  useGrouping: false,
});
const number = new Intl.NumberFormat('pt-BR', { maximumFractionDigits: 2, useGrouping: false });

function written(value: unknown, { value_type }: ReportField): string {
  if (value === null || value === undefined || value === '') return '';
  if (Array.isArray(value)) return value.join(', ');
  if (typeof value === 'number')
    return (value_type === 'currency' ? amount : number).format(value) + (value_type === 'percentage' ? '%' : '');
  const text = String(value);
  if (value_type === 'birthday' && isDay(text)) return text.slice(5).split('-').toReversed().join('/');
  // A date column may also hold the label of a total.
  if (value_type === 'date') return formatDate(text, 'dd/MM/yyyy', style) || text;
  return value_type === 'date_at_time' ? formatDate(text, 'dd/MM/yyyy HH:mm', style) : text;
}

/** Semicolons and a byte order mark, so that Brazilian spreadsheets open the file correctly. */
export function toCsv({ columns, rows }: Sheet, heading: (name: string) => string): Buffer {
  const cell = (text: string): string => {
    // Typed text must not run as a formula.
    const plain = /^([=@\t\r]|[+-](?![\d\s(),.-]*$))/.test(text) ? `'${text}` : text;
    return /[";\r\n]/.test(plain) ? `"${plain.replaceAll('"', '""')}"` : plain;
  };
  const lines = [
    columns.map((column) => heading(column.name)),
    ...rows.map((row) => columns.map((column, i) => written(row[i], column))),
  ];
  return Buffer.from(`\u{feff}${lines.map((line) => line.map(cell).join(';')).join('\r\n')}\r\n`);
}

const WIDTH = 483;
/** Wider tables don't fit on a page. Their records are written one below the other instead. */
const MOST_COLUMNS = 6;

export function toPdf({ title, columns, rows }: Sheet, heading: (name: string) => string): Buffer {
  const lines: PdfText[][] = [
    [{ text: title, x: 0, bold: true, size: 16 }],
    [{ text: formatDate(new Date(), 'dd/MM/yyyy HH:mm', style), x: 0, size: 9 }],
    [],
  ];
  if (columns.length <= MOST_COLUMNS) {
    const width = WIDTH / columns.length;
    const cut = (text: string): string => {
      const most = Math.floor(width / 4.4);
      return text.length > most ? `${text.slice(0, most - 3)}...` : text;
    };
    const line = (texts: string[], bold: boolean): PdfText[] =>
      texts.map((text, i) => ({ text: cut(text), x: i * width, size: 8, bold }));
    lines.push(
      line(
        columns.map((column) => heading(column.name)),
        true,
      ),
    );
    for (const row of rows)
      lines.push(
        line(
          columns.map((column, i) => written(row[i], column)),
          false,
        ),
      );
    return plainPdf(lines);
  }
  for (const row of rows) {
    const [first = '', ...others] = columns
      .map((column, i) => ({ name: heading(column.name), text: written(row[i], column) }))
      .filter(({ text }) => text);
    if (first) lines.push([{ text: `${first.name}: ${first.text}`, x: 0, size: 9, bold: true }]);
    lines.push([{ text: others.map((other) => `${other.name}: ${other.text}`).join(' · '), x: 0, size: 8 }], []);
  }
  return plainPdf(lines);
}
