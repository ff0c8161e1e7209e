import { addDays, addMonths, type Day, firstOfMonth, lastOfMonth, weekdayOf } from '#core/dates/day';
import { clockAt } from '#core/dates/instant';

/** The day that the clocks of the agencies show. */
export function agencyDay(instant: Date | string | number = new Date()): Day {
  return clockAt(new Date(instant), 'America/Sao_Paulo').day;
}

/** The first and last day of a period that a filter names; nothing for another word. */
export function periodOf(name: string, today: Day = agencyDay()): [first: Day, last: Day] | undefined {
  const month = firstOfMonth(today);
  const year = today.slice(0, 4);
  switch (name) {
    case 'today':
      return [today, today];
    case 'this_week': {
      const sunday = addDays(today, -weekdayOf(today));
      return [sunday, addDays(sunday, 6)];
    }
    case 'this_month':
      return [month, lastOfMonth(today)];
    case 'last_three_months':
      return [addMonths(month, -2), lastOfMonth(today)];
    case 'last_month':
      return [addMonths(month, -1), addDays(month, -1)];
    case 'current_year':
      return [`${year}-01-01`, `${year}-12-31`];
    case 'last_year':
      return [`${Number(year) - 1}-01-01`, `${Number(year) - 1}-12-31`];
    default:
      return undefined;
  }
}

export const periodNames = ['today', 'this_week', 'this_month', 'last_three_months', 'last_month', 'current_year', 'last_year'];
