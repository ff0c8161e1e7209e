import { addDays, type Day } from '#core/dates/day';
import { instantOf } from '#core/dates/instant';

/** A window that the site shows its visitors for some time. A template becomes one once it has dates. */
export interface SitePopup {
  db_key: string;
  title: string;
  /** The first and the last instant, as ISO texts. */
  start_date: string;
  end_date: string;
  /** Markup from the text editor. */
  content: string;
  /** The one that the site shows. */
  active: boolean;
  [more: string]: unknown;
}

export function firstInstantOf(day: Day, timeZone: string): string {
  return instantOf(day, '00:00', timeZone).toISOString();
}

export function lastInstantOf(day: Day, timeZone: string): string {
  return new Date(instantOf(addDays(day, 1), '00:00', timeZone).getTime() - 1).toISOString();
}
