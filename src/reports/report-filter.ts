import type { Day } from '#core/dates/day';

/** One condition on the rows of a report. */
export interface ReportFilter {
  /** One of the filter fields of the report's structure. */
  field: string;
  /** Empty on a date filter that was never given one. */
  condition: string;
  /** A value to choose, a day or a word; empty when unset. */
  value: string;
  /** "date", "select", "string" or "number". */
  value_type: string;
  /** Shown in place of a value that is a key: the name of a pipeline group. */
  label?: string;
  /** The first and the last day of a period, as instants whose first ten characters are the day. */
  start_at?: string;
  end_at?: string;
}

/** The fields whose filter sets a report's period, each with the title of that period. */
export const dateFields = {
  created_at: 'period_created_at',
  updated_at: 'period_updated_at',
  initial_date: 'period_initial_date',
  final_date: 'period_final_date',
  media_source_date: 'period_media_source_at',
} as const;
export type DateField = keyof typeof dateFields;

/** The conditions that compare with the day in the filter's value. */
export const conditionsDateEqual = ['equal', 'greater_equal', 'less_equal'] as const;

/** The conditions that name a period, in the order in which they are offered. Each is the key of its name. */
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

/** Both days count. */
export type Period = readonly [first: Day, last: Day];

export const isDateField = (field: string): field is DateField => Object.hasOwn(dateFields, field);
export const isPeriodKey = (condition: string): condition is PeriodKey =>
  (periodKeys as readonly string[]).includes(condition);
export const isDateCondition = (condition: string): boolean =>
  (conditionsDateEqual as readonly string[]).includes(condition);
