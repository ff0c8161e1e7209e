import { readClock } from '#core/dates/instant';

export interface DateStyle {
  /** Such as "pt-BR"; the device's locale by default. */
  language?: string;
  /** Only for instants: a day without a time is the same in every time zone. */
  timeZone?: string;
}

/**
 * The same order in every language, as in date fields: next to "05/04/2026" in a form, "4/5/26" in a list would look
 * like another day.
 */
const SHORT_DATE = 'dd/MM/yyyy';

/** Formats that depend on the language: named formats, and the names of months and weekdays. */
const FORMS = {
  medium: { dateStyle: 'medium', timeStyle: 'medium' },
  mediumDate: { dateStyle: 'medium' },
  fullDate: { dateStyle: 'full' },
  shortTime: { timeStyle: 'short' },
  MMM: { month: 'short' },
  MMMM: { month: 'long' },
  EEE: { weekday: 'short' },
  EEEE: { weekday: 'long' },
} as const satisfies Record<string, Intl.DateTimeFormatOptions>;
type Form = keyof typeof FORMS;

const formatters = new Map<string, Intl.DateTimeFormat>();

/**
 * Formats a day or an instant (see `readClock`) with a pattern such as "dd/MM/yyyy HH:mm" or a named format such as
 * "mediumDate". Patterns use Unicode date fields, with literal text between apostrophes. Returns '' if the value is not
 * a date.
 */
export function formatDate(
  value: string | number | Date | null | undefined,
  pattern: string,
  { language, timeZone }: DateStyle = {},
): string {
  const shown = readClock(value, timeZone);
  if (!shown) return '';
  // Treat the local time as UTC, so that formatting doesn't shift it again.
  const moment = new Date(`${shown.day}T${shown.time}Z`);
  if (isForm(pattern)) return write(moment, pattern, language);
  const fields = pattern === 'shortDate' ? SHORT_DATE : pattern;
  return fields.replace(/'((?:[^']|'')*)'|([A-Za-z])\2*/g, (field, words?: string) =>
    words === undefined ? writeField(field, moment, language) : words.replaceAll("''", "'") || "'",
  );
}

/** Whether the language writes "09:30 PM" rather than "21:30": all but Brazilian Portuguese. */
export function hasHalfDays(language = navigator.language): boolean {
  return language !== 'pt-BR';
}

/** The twelve months, January first. */
export function monthNames(language?: string, form: 'MMMM' | 'MMM' = 'MMMM'): string[] {
  return Array.from({ length: 12 }, (_, month) => write(new Date(Date.UTC(2024, month, 1)), form, language));
}

/** The seven days of the week, Sunday first. */
export function weekdayNames(language?: string, form: 'EEEE' | 'EEE' = 'EEEE'): string[] {
  return Array.from({ length: 7 }, (_, day) => write(new Date(Date.UTC(2023, 0, 1 + day)), form, language));
}

function writeField(field: string, moment: Date, language?: string): string {
  const name = field.replaceAll('L', 'M').replace(/^EE?$/, 'EEE');
  if (isForm(name)) return write(moment, name, language);
  const figure = (value: number): string => String(value).padStart(field.length, '0');
  const hours = moment.getUTCHours();
  switch (name[0]) {
    case 'y':
      return figure(field === 'yy' ? moment.getUTCFullYear() % 100 : moment.getUTCFullYear());
    case 'M':
      return figure(moment.getUTCMonth() + 1);
    case 'd':
      return figure(moment.getUTCDate());
    case 'H':
      return figure(hours);
    case 'h':
      return figure(hours % 12 || 12);
    case 'm':
      return figure(moment.getUTCMinutes());
    case 's':
      return figure(moment.getUTCSeconds());
    case 'a':
      return hours < 12 ? 'AM' : 'PM';
    default:
      return field;
  }
}

function isForm(name: string): name is Form {
  return Object.hasOwn(FORMS, name);
}

/** Formatters are kept: creating one is much slower than using it. */
function write(moment: Date, form: Form, language?: string): string {
  const key = `${language} ${form}`;
  let formatter = formatters.get(key);
  if (!formatter) {
    formatter = new Intl.DateTimeFormat(language, { ...FORMS[form], timeZone: 'UTC' });
    formatters.set(key, formatter);
  }
  return formatter.format(moment);
}
