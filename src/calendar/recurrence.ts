import type { Day } from '#core/dates/day';

export const frequencies = ['daily', 'weekly', 'monthly', 'yearly'] as const;
export type Frequency = (typeof frequencies)[number];

/** The weekdays as series name them, Sunday first. */
export const weekdayCodes = ['su', 'mo', 'tu', 'we', 'th', 'fr', 'sa'] as const;

/** How an item repeats. */
export interface Recurring {
  freq: Frequency;
  /** Every so many days, weeks, months or years; every one when it is absent. */
  interval?: number;
  /** The last day, or the empty text for a series that goes on. */
  until: Day | '';
  /** How many items the series has, when it ends by their number. */
  count?: number;
  /** Weekdays of a weekly series; of a monthly one its weekday with its place: "2tu" for the second Tuesday, "0fr" for the last Friday. */
  by_day: string[];
  /** The time zone whose clocks the series keeps to, so that summer time doesn't move it. */
  zone?: string;
}

/** The choice that the item's form offers; it is sent as `Recurring`. */
export interface RecurrenceConfig {
  /** The text that stands for the choice. */
  name: string;
  /** Empty for an item that doesn't repeat. */
  freq: Frequency | '';
  interval?: number;
  until?: string;
  count?: number;
  by_day: string[];
  monthly_option?: string;
  /** How the series ends: on a day, or after a number of items. */
  freq_recurring?: 'in' | 'after';
  /** The day that the end's field shows. */
  default_until?: string;
}

/** What the choice asks the server for: an empty object when nothing repeats. */
export function toRecurring(
  { freq, interval, until, count, by_day }: RecurrenceConfig,
  zone?: string,
): Recurring | Record<string, never> {
  if (!freq) return {};
  return {
    freq,
    ...(interval !== undefined && { interval }),
    until: until?.slice(0, 10) ?? '',
    ...(count !== undefined && { count }),
    by_day,
    ...(zone && { zone }),
  };
}
