import { addDays, addMonths, type Day, firstOfMonth, lastOfMonth } from '#core/dates/day';
import type { CalendarEntry } from '../calendar-entry';

/** The range of days whose items have been read. */
export interface Stretch {
  from: Day;
  to: Day;
}

export interface AgendaRow {
  /** Begins with the day, which `ScheduleComponent` cuts out. */
  key: string;
  day: Day;
  /** The first row of a day shows the day's number and name. */
  opensDay: boolean;
  entry?: CalendarEntry;
  /** The text shown instead of an entry, as a translation key. */
  nothing?: 'without_events' | 'month_without_events';
}

/**
 * The rows of the stretch, day by day. An entry of several days has a row in each of them. A day ends with its holiday.
 * Empty months get a row that says so, and so does the day that the user asked for.
 */
export function agendaRows(entries: readonly CalendarEntry[], { from, to }: Stretch, asked?: Day): AgendaRow[] {
  const days = new Map<Day, CalendarEntry[]>(asked && asked >= from && asked <= to ? [[asked, []]] : []);
  for (const entry of entries) {
    const last = entry.last < to ? entry.last : to;
    for (let day = entry.first > from ? entry.first : from; day <= last; day = addDays(day, 1)) {
      if (!days.get(day)?.push(entry)) days.set(day, [entry]);
      if (day === last) break;
    }
  }
  const rows = [...days].flatMap(([day, ofDay]): AgendaRow[] =>
    ofDay.length
      ? inOrder(ofDay).map((entry, i) => ({ key: `${day} ${entry.key || entry.title}`, day, opensDay: !i, entry }))
      : [{ key: day, day, opensDay: true, nothing: 'without_events' }],
  );
  const filled = new Set([...days.keys()].map(firstOfMonth));
  for (let day = firstOfMonth(from); lastOfMonth(day) <= to; day = addMonths(day, 1)) {
    if (day >= from && !filled.has(day))
      rows.push({ key: `${day} month`, day, opensDay: false, nothing: 'month_without_events' });
  }
  return rows.sort((one, other) => (one.day < other.day ? -1 : Number(one.day > other.day)));
}

function inOrder(ofDay: readonly CalendarEntry[]): CalendarEntry[] {
  const [items, holidays] = [false, true].map((one) => ofDay.filter(({ kind }) => (kind === 'holiday') === one));
  return [...items!, ...holidays!.slice(-1)];
}
