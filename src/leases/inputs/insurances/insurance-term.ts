import { addDays, addYears, type Day, firstOfMonth, partsOf } from '#core/dates/day';

export interface InsuranceTerm {
  start_at: Day;
  end_at: Day;
}

/** The same day of another year; 29 February becomes 1 March. */
const yearsOn = (day: Day, years: number): Day => addDays(addYears(firstOfMonth(day), years), partsOf(day).day - 1);

export const yearFrom = (start_at: Day): InsuranceTerm => ({ start_at, end_at: yearsOn(start_at, 1) });

/** A start that reaches the end takes the end along, a year away. */
export const withStart = ({ end_at }: InsuranceTerm, start_at: Day): InsuranceTerm =>
  start_at < end_at ? { start_at, end_at } : yearFrom(start_at);

/** And an end that reaches the start takes the start along. */
export const withEnd = ({ start_at }: InsuranceTerm, end_at: Day): InsuranceTerm => ({
  start_at: start_at < end_at ? start_at : yearsOn(end_at, -1),
  end_at,
});
