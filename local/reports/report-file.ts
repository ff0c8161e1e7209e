/*
 * Turns the result of a report into a file, in two steps. sheetOf first flattens the different
 * shapes of a view into columns and rows, and toCsv or toPdf then writes that sheet. Both pass
 * each value through written, so numbers and dates look the same in either file. Headings are
 * translated by the function that the caller passes in.
 */
import { formatDate } from '#core/dates/date-format';
import { isDay } from '#core/dates/day';
import { type PdfText, plainPdf } from '#local/files/plain-pdf';
import { isFinanceSource, type ReportField } from '#reports/report';
import {
  type CashFlowBalances,
  type CashFlowValue,
  type FinanceReport,
  type FinanceReportRows,
  isCashFlow,
  type ReportCell,
  type ReportView,
} from '#reports/report-view';
import { ZONE } from './report-source.ts';

/** A result as rows of values, the way spreadsheets and printers take it. */
export interface Sheet {
  title: string;
  columns: ReportField[];
  /**
   * Each row holds its values in the order of columns; the writers match them by position.
   */
  rows: unknown[][];
}

/**
 * Ungrouped results hold items directly, grouped ones hold a part with items for each group.
 */
const isRows = (values: FinanceReport['values']): values is FinanceReportRows =>
  Array.isArray((values as FinanceReportRows).items);

/** These columns of reports on money hold words of the system. */
const WORDED = ['status', 'lease_type', 'contract_type', 'transaction_type'];

/** The sheet of a result; its words are those that the screen shows. */
export function sheetOf(view: ReportView, textOf: (key: string) => string): Sheet {
  const { title } = view;
  if (isCashFlow(view)) {
    // A value is either a plain number or a pair, of which the second number is used.
    const realized = (value: CashFlowValue): number => (typeof value === 'number' ? value : value[1]);
    const { values, group_labels: columns } = view;
    const side = (name: 'incomes' | 'expenses'): unknown[][] =>
      Object.entries(values[name]).map(([category, row]) => [
        category === 'none' ? textOf('report_category_none') : category,
        ...row.values.map(realized),
      ]);
    // The first cell is the name of the row, so the first of the group labels has to stand for
    // that column.
    const balance = (name: keyof CashFlowBalances): unknown[] => [textOf(name), ...values[name].map(realized)];
    return {
      title,
      columns,
      rows: [
        balance('previous_balance'),
        balance('total_incomes'),
        ...side('incomes'),
        balance('total_expenses'),
        ...side('expenses'),
        balance('final_balance'),
      ],
    };
  }
  if (isFinance(view)) {
    // The parts of a grouped result are joined into one list of rows, without the names of their
    // groups.
    const parts = isRows(view.values) ? [view.values] : Object.values(view.values);
    const columns = view.group_labels;
    const cell = (value: unknown, name: string): unknown => (WORDED.includes(name) ? textOf(String(value)) : value);
    return {
      title,
      columns,
      rows: parts.flatMap((part) => part.items.map((item) => columns.map(({ name }) => cell(item[name], name)))),
    };
  }
  // One row for each value and one column for each period, added after the group labels.
  if (view.grouped && view.periodicity) {
    const periods = Object.entries(view.data);
    const columns: ReportField[] = [
      ...view.group_labels,
      ...periods.map(([name]) => ({ name, value_type: 'int' as const })),
    ];
    // A value that doesn't occur in a period gives undefined, which is written as an empty cell.
    const countOf = (counts: unknown, name: string): unknown => (counts as Record<string, number>[])[0]?.[name];
    return {
      title,
      columns,
      rows: Object.keys(view.values).map((name) => [
        name,
        ...periods.map(([, period]) => countOf(period.group_values, name)),
      ]),
    };
  }
  // The first label of an ungrouped view is dropped here and its list in the next statement; both
  // must go, or headings and values would shift apart.
  const columns = view.grouped ? view.group_labels : view.labels.slice(1);
  const lists = (view.grouped ? view.data['items']!.group_values : view.values['items']!.slice(1)) as ReportCell[][];
  // The view stores lists by column, so they are turned: [['A', 'B'], [1, 2]] becomes [['A', 1],
  // ['B', 2]]. The first list sets the number of rows.
  return { title, columns, rows: (lists[0] ?? []).map((_, row) => lists.map((list) => list[row])) };
}

const isFinance = (view: ReportView): view is FinanceReport => isFinanceSource(view.source);

const style = { language: 'pt-BR', timeZone: ZONE };
/**
 * 1234.5 is written as 1234,50 here and as 1234,5 by the format below.
 */
const amount = new Intl.NumberFormat('pt-BR', {
  minimumFractionDigits: 2,
  maximumFractionDigits: 2,
  useGrouping: false,
});
const number = new Intl.NumberFormat('pt-BR', { maximumFractionDigits: 2, useGrouping: false });

function written(value: unknown, { value_type }: ReportField): string {
  // Zero is not empty and is written as a number.
  if (value === null || value === undefined || value === '') return '';
  if (Array.isArray(value)) return value.join(', ');
  // Percentages are already in hundredths: 12.5 becomes 12,5%.
  if (typeof value === 'number')
    return (value_type === 'currency' ? amount : number).format(value) + (value_type === 'percentage' ? '%' : '');
  const text = String(value);
  // The year is left out, so '1984-02-29' becomes 29/02.
  if (value_type === 'birthday' && isDay(text)) return text.slice(5).split('-').toReversed().join('/');
  if (value_type === 'date') return formatDate(text, 'dd/MM/yyyy', style);
  return value_type === 'date_at_time' ? formatDate(text, 'dd/MM/yyyy HH:mm', style) : text;
}

/** Semicolons and a mark of UTF-8, so that spreadsheets in Brazil open the file as it is. */
export function toCsv({ columns, rows }: Sheet, heading: (name: string) => string): Buffer {
  // A leading sign is left alone if only digits and number punctuation follow: -12,50 stays, while
  // -A1 gets an apostrophe.
  const cell = (text: string): string => {
    // What people have typed must not run as a formula.
    const plain = /^([=@\t\r]|[+-](?![\d\s(),.-]*$))/.test(text) ? `'${text}` : text;
    // Quotes inside a quoted cell are doubled, so a;"b" is written as "a;""b""".
    return /[";\r\n]/.test(plain) ? `"${plain.replaceAll('"', '""')}"` : plain;
  };
  const lines = [
    columns.map((column) => heading(column.name)),
    ...rows.map((row) => columns.map((column, i) => written(row[i], column))),
  ];
  return Buffer.from(`\u{feff}${lines.map((line) => line.map(cell).join(';')).join('\r\n')}\r\n`);
}

const WIDTH = 483;
/** With more columns than these a table doesn't fit on a page; each record then fills lines of its own. */
const MOST_COLUMNS = 6;
const LETTERS = 100;

export function toPdf({ title, columns, rows }: Sheet, heading: (name: string) => string): Buffer {
  const lines: PdfText[][] = [
    [{ text: title, x: 0, bold: true, size: 16 }],
    [{ text: formatDate(new Date(), 'dd/MM/yyyy HH:mm', style), x: 0, size: 9 }],
    [],
  ];
  if (columns.length <= MOST_COLUMNS) {
    const width = WIDTH / columns.length;
    const cut = (text: string): string => {
      // Six columns are 80.5 wide each, which allows 18 letters; a longer text keeps 15 and gets
      // three dots, so that it doesn't run into the next column.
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
    // Empty values are removed before the first is taken, so the bold line shows the first column
    // that has a value.
    const [first = '', ...others] = columns
      .map((column, i) => ({ name: heading(column.name), text: written(row[i], column) }))
      .filter(({ text }) => text);
    if (first) lines.push([{ text: `${first.name}: ${first.text}`, x: 0, size: 9, bold: true }]);
    for (const text of wrapped(others.map((other) => `${other.name}: ${other.text}`).join(' · '), LETTERS))
      lines.push([{ text, x: 0, size: 8 }]);
    // An empty line separates the records.
    lines.push([]);
  }
  return plainPdf(lines);
}

/**
 * Breaks only between words: a word longer than the limit gets a line of its own, uncut, and an
 * empty text gives no lines.
 */
export function wrapped(text: string, letters: number): string[] {
  const lines: string[] = [];
  for (const word of text.split(/\s+/).filter(Boolean)) {
    const last = lines.at(-1);
    // The strict comparison leaves room for the space: 60 and 39 letters join into exactly 100,
    // while 60 and 40 don't.
    if (last !== undefined && last.length + word.length < letters) lines[lines.length - 1] = `${last} ${word}`;
    else lines.push(word);
  }
  return lines;
}
