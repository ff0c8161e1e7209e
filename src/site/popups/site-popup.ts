import { addDays, type Day } from '#core/dates/day';
import { instantOf } from '#core/dates/instant';

/** A window that the site shows to visitors for some time. Templates have no dates yet. */
export interface SitePopup {
  db_key: string;
  title: string;
  /** The first and last instant, as ISO texts. */
  start_date: string;
  end_date: string;
  /** HTML from the text editor. */
  content: string;
  /** Only one pop-up is active, and the site shows it. */
  active: boolean;
  [more: string]: unknown;
}

export function firstInstantOf(day: Day, timeZone: string): string {
  return instantOf(day, '00:00', timeZone).toISOString();
}

export function lastInstantOf(day: Day, timeZone: string): string {
  return new Date(instantOf(addDays(day, 1), '00:00', timeZone).getTime() - 1).toISOString();
}
