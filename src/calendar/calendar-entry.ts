import type { Day } from '#core/dates/day';
import {
  type CalendarActivityFilterEnum,
  type CalendarItemKind,
  calendarItemKinds,
  kindsShown,
} from './calendar-enums';
import type { CalendarItem, Holiday, VacationStay } from './calendar-item';
import { type Span, spanOf } from './item-days';
import { isSettled } from './item-look';

/** An item, a stay or a holiday as the grid, the agenda and the small month show it. */
export interface CalendarEntry extends Span {
  /** What a tap opens: an item's key or a lease's code. Holidays have none. */
  key: string;
  kind: CalendarItemKind | 'stay' | 'holiday';
  title: string;
  /** Where a visit goes first. */
  address: string;
  allDay: boolean;
  settled: boolean;
}

export function toEntry(given: CalendarItem | VacationStay | Holiday, zone: string): CalendarEntry {
  const item: Partial<CalendarItem> = given;
  const kind = item.item_type === 'holiday' ? 'holiday' : (item.type ?? 'stay');
  return {
    ...spanOf(given, zone),
    key: String((kind === 'stay' ? item.code : item.db_id) ?? ''),
    kind,
    title: given.title,
    address: (kind === 'visit' && item.properties?.[0]?.address) || '',
    allDay: given.all_day,
    settled: isSettled(item),
  };
}

/** Holidays and stays are never hidden by the choice of activities. */
export function showEventsByType(
  entries: readonly CalendarEntry[],
  activity: CalendarActivityFilterEnum,
): CalendarEntry[] {
  const hidden: readonly string[] = calendarItemKinds.filter((kind) => !kindsShown[activity].includes(kind));
  return entries.filter(({ kind }) => !hidden.includes(kind));
}

/** When it begins: "9:00". */
export const clockOf = ({ from }: CalendarEntry): string => from.replace(/^0/, '');

/** The hour to show beside an entry; none for what takes whole days or several. */
export function hourOf(entry: CalendarEntry): string {
  return entry.allDay || entry.first !== entry.last ? '' : clockOf(entry);
}

/** What has no hour comes first, the rest by the clock. */
export function byHour(one: CalendarEntry, other: CalendarEntry): number {
  const place = (entry: CalendarEntry): number => (hourOf(entry) ? Number(entry.from.replace(':', '')) : -1);
  return place(one) - place(other);
}

export function entriesOn(day: Day, entries: readonly CalendarEntry[]): CalendarEntry[] {
  return entries.filter(({ first, last }) => first <= day && day <= last).sort(byHour);
}
