import { addDays, addMonths, type Day } from '#core/dates/day';
import type { RepeatFrequency } from '#financial/financial-enums';

/** The interval of each frequency. */
const STEPS: Record<RepeatFrequency, { days: number } | { months: number }> = {
  daily: { days: 1 },
  weekly: { days: 7 },
  biweekly: { days: 14 },
  monthly: { months: 1 },
  bimonthly: { months: 2 },
  quarterly: { months: 3 },
  sixmonthly: { months: 6 },
  yearly: { months: 12 },
};

/**
 * The date of a repetition. Calculated from the first date, so that a series on the 31st stays at the end of the month.
 */
export function dayOfSeries(first: Day, frequency: RepeatFrequency | '', steps: number): Day {
  const step = STEPS[frequency || 'monthly'];
  return 'days' in step ? addDays(first, step.days * steps) : addMonths(first, step.months * steps);
}
