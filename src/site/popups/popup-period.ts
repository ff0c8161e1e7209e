import { addDays, type Day } from '#core/dates/day';
import { clockAt, instantOf, readClock, readInstant } from '#core/dates/instant';
import { firstInstantOf, lastInstantOf, type SitePopup } from './site-popup';

type Period = Pick<SitePopup, 'start_date' | 'end_date'>;

export interface Days {
  first: Day | null;
  last: Day | null;
}

/** A template that is valid from now until the same time tomorrow. */
export function datedTemplate(template: SitePopup, now: Date, timeZone: string): SitePopup {
  const { day, time } = clockAt(now, timeZone);
  return {
    ...template,
    start_date: now.toISOString(),
    end_date: instantOf(addDays(day, 1), time, timeZone).toISOString(),
  };
}

export function daysOf({ start_date, end_date }: Period, timeZone: string): Days {
  return { first: readClock(start_date, timeZone)?.day ?? null, last: readClock(end_date, timeZone)?.day ?? null };
}

/**
 * From the start of the first day to the end of the last. If the days of a stored period weren't changed, its instants
 * are kept. Otherwise it would grow with each save in another time zone.
 */
export function periodOf(first: Day, last: Day, timeZone: string, stored?: Period): Period {
  const before = stored && daysOf(stored, timeZone);
  return stored && before?.first === first && before.last === last
    ? { start_date: stored.start_date, end_date: stored.end_date }
    : { start_date: firstInstantOf(first, timeZone), end_date: lastInstantOf(last, timeZone) };
}

/** The translation key of the reason why visitors can't see it now; empty within its period. */
export function outsidePeriod({ start_date, end_date }: Period, now: Date): string {
  if ((readInstant(end_date) ?? now) < now) return 'site_popup_ended';
  return (readInstant(start_date) ?? now) > now ? 'site_popup_ahead' : '';
}
