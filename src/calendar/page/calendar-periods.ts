import type { Dates } from '#core/dates/dates.service';
import { addDays, addMonths, type Day } from '#core/dates/day';
import { CalendarPeriodEnum, type CalendarTypeEnum } from '../calendar-enums';

/** The views of a calendar. Stays have no agenda list. */
export function periodsOf(type: CalendarTypeEnum): { value: CalendarPeriodEnum; name: string }[] {
  return (['day', 'week', 'month', 'schedule'] as const)
    .filter((name) => name !== 'schedule' || type === 'normal')
    .map((name) => ({ value: CalendarPeriodEnum[name], name }));
}

/** The day one period later or earlier. The agenda scrolls instead. */
export function browse(day: Day, period: CalendarPeriodEnum, by: -1 | 1): Day {
  if (period === CalendarPeriodEnum.schedule) return day;
  if (period === CalendarPeriodEnum.day) return addDays(day, by);
  if (period === CalendarPeriodEnum.week) return addDays(day, 7 * by);
  return addMonths(day, by);
}

/** The month's full name in the present year, otherwise a short name with the year. The agenda's title has no "of". */
export function monthTitle(day: Day, dates: Dates, of?: string): string {
  const [name, year] = [dates.format(day, 'LLLL'), day.slice(0, 4)];
  if (year === dates.today().slice(0, 4)) return name;
  return of ? `${dates.format(day, 'MMM')} ${of} ${year}` : `${name.slice(0, 3)} ${year}`;
}
