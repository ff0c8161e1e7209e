import type { Day } from '#core/dates/day';

/** One condition on the rows of a report. */
export interface ReportFilter {
  field: string;
  /** Empty on a date filter whose condition was never chosen. */
  condition: string;
  /** A choice, a day or a word. Empty while nothing is set. */
  value: string;
  /** "date", "select", "string" or "number". */
  value_type: string;
  /** The text to show when the value is a key, such as the name of a pipeline group. */
  label?: string;
  /** The first and last day of a period, as instants whose first ten characters are the day. */
  start_at?: string;
  end_at?: string;
}

/** A filter on one of these fields sets the report's period. Each has the title of that period. */
export const dateFields = {
  created_at: 'period_created_at',
  updated_at: 'period_updated_at',
  initial_date: 'period_initial_date',
  final_date: 'period_final_date',
  media_source_date: 'period_media_source_at',
} as const;
export type DateField = keyof typeof dateFields;

/** Conditions that compare a date with the day in the filter's value. */
export const conditionsDateEqual = ['equal', 'greater_equal', 'less_equal'] as const;

/**
 * Conditions that name a period, in the order in which they are offered. Each is also the translation key of its name.
 */
export const periodKeys = [
  'today',
  'this_week',
  'this_month',
  'last_three_months',
  'last_month',
  'current_year',
  'last_year',
] as const;
export type PeriodKey = (typeof periodKeys)[number];

/** Both days are part of the period. */
export type Period = readonly [first: Day, last: Day];

export const isDateField = (field: string): field is DateField => Object.hasOwn(dateFields, field);
export const isPeriodKey = (condition: string): condition is PeriodKey =>
  (periodKeys as readonly string[]).includes(condition);
export const isDateCondition = (condition: string): boolean =>
  (conditionsDateEqual as readonly string[]).includes(condition);
