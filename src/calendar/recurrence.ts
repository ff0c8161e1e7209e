import type { Day } from '#core/dates/day';

export const frequencies = ['daily', 'weekly', 'monthly', 'yearly'] as const;
export type Frequency = (typeof frequencies)[number];

/** The weekdays in `Recurring.by_day`, Sunday first. */
export const weekdayCodes = ['su', 'mo', 'tu', 'we', 'th', 'fr', 'sa'] as const;

/** How an item repeats. */
export interface Recurring {
  freq: Frequency;
  /** Repeats every so many days, weeks, months or years; 1 when absent. */
  interval?: number;
  /** The last day; empty for a series without one. */
  until: Day | '';
  /** The number of items, for a series that ends after so many. */
  count?: number;
  /** The weekdays of a weekly series. Of a monthly one "2tu" is the second Tuesday, "0fr" the last Friday. */
  by_day: string[];
}

/** An option in the item's form. `toRecurring` turns it into what is sent. */
export interface RecurrenceConfig {
  /** The option's text. */
  name: string;
  /** Empty for an item that doesn't repeat. */
  freq: Frequency | '';
  interval?: number;
  until?: string;
  count?: number;
  by_day: string[];
  monthly_option?: string;
  /** The series ends "in" a day, or "after" a number of items. */
  freq_recurring?: 'in' | 'after';
  /** The preset value of the field for the last day. */
  default_until?: string;
}

/** The option as it is sent: an empty object when the item doesn't repeat. */
export function toRecurring({
  freq,
  interval,
  until,
  count,
  by_day,
}: RecurrenceConfig): Recurring | Record<string, never> {
  if (!freq) return {};
  return {
    freq,
    ...(interval !== undefined && { interval }),
    until: until?.slice(0, 10) ?? '',
    ...(count !== undefined && { count }),
    by_day,
  };
}
