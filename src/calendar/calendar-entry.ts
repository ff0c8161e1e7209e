import type { Day } from '#core/dates/day';
import { addressLine } from '#properties/address-line';
import { appointmentKinds, isAppointment } from './appointment-kinds';
import { CalendarActivityFilterEnum, type CalendarItemKind } from './calendar-enums';
import type { CalendarItem, Holiday, VacationStay } from './calendar-item';
import { type Span, spanOf } from './item-days';
import { isSettled } from './item-look';

/** An item, a stay or a holiday as the grid, the agenda and the small month show it. */
export interface CalendarEntry extends Span {
  /** Opens the entry: an item's key or a lease's code. Empty for holidays. */
  key: string;
  kind: CalendarItemKind | 'stay' | 'holiday';
  title: string;
  /** The address of a visit's first property. */
  address: string;
  allDay: boolean;
  settled: boolean;
}

export function toEntry(given: CalendarItem | VacationStay | Holiday, zone: string): CalendarEntry {
  const item: Partial<Omit<CalendarItem, 'status'>> & { status?: string } = given;
  const kind = item.item_type === 'holiday' ? 'holiday' : (item.type ?? 'stay');
  return {
    ...spanOf(given, zone),
    key: String((kind === 'stay' ? item.code : item.db_id) ?? ''),
    kind,
    title: given.title,
    address: kind === 'visit' ? addressLine(item.properties?.[0]) : '',
    allDay: given.all_day,
    settled: isSettled(item),
  };
}

/** Filters items by activity. Holidays and stays always remain. */
export function showEventsByType(
  entries: readonly CalendarEntry[],
  activity: CalendarActivityFilterEnum,
): CalendarEntry[] {
  return entries.filter(({ kind }) => !isAppointment(kind) || showsKind(activity, kind));
}

function showsKind(activity: CalendarActivityFilterEnum, kind: CalendarItemKind): boolean {
  const { all_activities, all_activities_without_whatsapp } = CalendarActivityFilterEnum;
  if (activity === all_activities_without_whatsapp) return kind !== 'whatsapp';
  return activity === all_activities || activity === CalendarActivityFilterEnum[appointmentKinds[kind].filter];
}

/** The start time, such as "9:00". */
export const clockOf = ({ from }: CalendarEntry): string => from.replace(/^0/, '');

/** The start time to show beside an entry; empty for whole days and for entries of several days. */
export function hourOf(entry: CalendarEntry): string {
  return entry.allDay || entry.first !== entry.last ? '' : clockOf(entry);
}

/** Sorts entries without a time first, the others by their start. */
export function byHour(one: CalendarEntry, other: CalendarEntry): number {
  const place = (entry: CalendarEntry): number => (hourOf(entry) ? Number(entry.from.replace(':', '')) : -1);
  return place(one) - place(other);
}

export function entriesOn(day: Day, entries: readonly CalendarEntry[]): CalendarEntry[] {
  return entries.filter(({ first, last }) => first <= day && day <= last).sort(byHour);
}
