import { addDays, type Day } from '#core/dates/day';
import { clockAt, instantOf, readClock, readInstant } from '#core/dates/instant';
import { firstInstantOf, lastInstantOf, type SitePopup } from './site-popup';

type Period = Pick<SitePopup, 'start_date' | 'end_date'>;

export interface Days {
  first: Day | null;
  last: Day | null;
}

/** From now until the same time on the next day. */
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
 * From the first day's start to the last day's end. A stored period whose days stay keeps its instants,
 * so that it doesn't grow each time that somebody in another time zone saves it.
 */
export function periodOf(first: Day, last: Day, timeZone: string, stored?: Period): Period {
  const before = stored && daysOf(stored, timeZone);
  return stored && before?.first === first && before.last === last
    ? { start_date: stored.start_date, end_date: stored.end_date }
    : { start_date: firstInstantOf(first, timeZone), end_date: lastInstantOf(last, timeZone) };
}

/** The key of why visitors can't see it now; empty within its period. */
export function outsidePeriod({ start_date, end_date }: Period, now: Date): string {
  if ((readInstant(end_date) ?? now) < now) return 'site_popup_ended';
  return (readInstant(start_date) ?? now) > now ? 'site_popup_ahead' : '';
}
