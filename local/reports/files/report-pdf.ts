import { formatDate } from '#core/dates/date-format';
import { type Day, isDay } from '#core/dates/day';
import { LANDSCAPE, type PdfText, plainPdf, UPRIGHT, widthOf } from '#local/files/plain-pdf';
import { AGENCY_ZONE, writtenDay } from '#local/settings/agency-day';
import type { Money } from '#local/settings/agency-money';
import type { ReportField } from '#reports/report';
import type { Sheet } from './report-file.ts';

/** How the readers of a file write. */
export interface PdfWords {
  language: string;
  money: Money;
  heading: (name: string) => string;
}

const FIGURES = ['currency', 'int', 'number', 'percentage'];
const [SIZE, GAP, STEP] = [8, 10, 14];
/** Columns of text that are narrower than this are hard to read. */
const [GOOD, LEAST] = [90, 54];

/** A value as the screen shows it. */
function shown(value: unknown, { value_type }: ReportField, { language, money }: PdfWords): string {
  if (value === null || value === undefined || value === '') return '';
  if (Array.isArray(value)) return value.join(', ');
  if (typeof value === 'number') {
    if (value_type === 'currency') return money(value || 0);
    if (value_type === 'int') return String(value);
    return value.toLocaleString(language, { maximumFractionDigits: 2 }) + (value_type === 'percentage' ? '%' : '');
  }
  const text = String(value);
  if (value_type === 'birthday' && isDay(text)) return text.slice(5).split('-').toReversed().join('/');
  // A date column may also hold the label of a total.
  if (value_type === 'date') return (isDay(text.slice(0, 10)) && writtenDay(text.slice(0, 10), language)) || text;
  return value_type === 'date_at_time' ? writtenMoment(text, language) : text;
}

function writtenMoment(moment: string | Date, language: string): string {
  const style = { language, timeZone: AGENCY_ZONE };
  return formatDate(moment, language.startsWith('en') ? 'MMM d, yyyy HH:mm' : 'dd/MM/yyyy HH:mm', style);
}

/** "Mar 2026" for the column "03_2026", and "Mar 2026 Predicted" for "03/2026 Predicted". */
function headingOf({ name }: ReportField, { language, heading }: PdfWords): string {
  const [, month, year, more = ''] = /^(\d\d)[-_/](\d{4})(.*)$/.exec(name) ?? [];
  const text = month
    ? formatDate(`${year}-${month}-01`, 'MMM yyyy', { language }).replace('.', '') + more
    : heading(name);
  return text.charAt(0).toUpperCase() + text.slice(1);
}

/** The widths of columns with these texts. Undefined if columns of text become narrower than `least`. */
function widthsOf(columns: ReportField[], texts: string[][], whole: number, least: number): number[] | undefined {
  const wanted = columns.map((_, i) => GAP + Math.max(...texts.map((row) => widthOf(row[i]!, SIZE))));
  const isFixed = (i: number): boolean => FIGURES.includes(columns[i]!.value_type);
  let [left, open] = [whole, wanted.map((_, i) => i)];
  for (const i of open.filter(isFixed)) left -= wanted[i]!;
  open = open.filter((i) => !isFixed(i)).sort((one, other) => wanted[one]! - wanted[other]!);
  const widths = [...wanted];
  // Narrow columns get what they want, and the others share the rest.
  for (const [place, i] of open.entries()) {
    widths[i] = Math.min(wanted[i]!, left / (open.length - place));
    if (widths[i]! < Math.min(wanted[i]!, least)) return undefined;
    left -= widths[i]!;
  }
  if (left < 0) return undefined;
  // Spread what is left, so that the table fills the page.
  return widths.map((width) => width + left / columns.length);
}

/** The result as a table, or with the fields of each record one below the other if there are too many columns. */
export function toPdf({ title, columns, rows, strong = [] }: Sheet, period: Day[], words: PdfWords): Buffer {
  const { language } = words;
  const english = language.startsWith('en');
  const [from, to] = period.map((day) => writtenDay(day, language));
  const top: PdfText[][] = [
    [{ text: title, x: 0, bold: true, size: 16 }],
    [],
    ...(from && to ? [[{ text: `${words.heading('period')}: ${from} ${english ? 'to' : 'a'} ${to}`, x: 0 }]] : []),
    [{ text: `${english ? 'Created on' : 'Gerado em'} ${writtenMoment(new Date(), language)}`, x: 0, size: SIZE }],
    [],
  ];
  if (!rows.length) {
    const empty = english ? 'There is no data in this period.' : 'Não há dados neste período.';
    return plainPdf([...top, [{ text: empty, x: 0 }]]);
  }
  const headings = columns.map((column) => headingOf(column, words));
  const texts = rows.map((row) => columns.map((column, i) => shown(row[i], column, words)));
  const upright = widthsOf(columns, [headings, ...texts], UPRIGHT, GOOD);
  const widths = upright ?? widthsOf(columns, [headings, ...texts], LANDSCAPE, LEAST);
  if (!widths) return plainPdf([...top, ...recordsOf(headings, texts)], { step: STEP });
  const line = (row: string[], bold: boolean): PdfText[] => {
    let x = 0;
    return row.map((text, i) => {
      const right = FIGURES.includes(columns[i]!.value_type);
      x += widths[i]!;
      return { text, x: right ? x - GAP : x - widths[i]!, right, bold, size: SIZE };
    });
  };
  const head = line(headings, true);
  return plainPdf([...top, head, ...texts.map((row, i) => line(row, strong.includes(i)))], {
    landscape: !upright,
    step: STEP,
    headings: head,
  });
}

function recordsOf(headings: string[], texts: string[][]): PdfText[][] {
  return texts.flatMap((row) => {
    const [first = '', ...others] = row.flatMap((text, i) => (text ? `${headings[i]}: ${text}` : []));
    return [[{ text: first, x: 0, size: 9, bold: true }], [{ text: others.join(' · '), x: 0, size: SIZE }], []];
  });
}
