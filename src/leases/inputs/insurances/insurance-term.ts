import { addDays, addYears, type Day, firstOfMonth, partsOf } from '#core/dates/day';

export interface InsuranceTerm {
  start_at: Day;
  end_at: Day;
}

/** The same day some years later; 29 February becomes 1 March. */
const yearsOn = (day: Day, years: number): Day => addDays(addYears(firstOfMonth(day), years), partsOf(day).day - 1);

export const yearFrom = (start_at: Day): InsuranceTerm => ({ start_at, end_at: yearsOn(start_at, 1) });

/** If the new start isn't before the end, the end moves to a year after the start. */
export const withStart = ({ end_at }: InsuranceTerm, start_at: Day): InsuranceTerm =>
  start_at < end_at ? { start_at, end_at } : yearFrom(start_at);

/** If the new end isn't after the start, the start moves to a year before the end. */
export const withEnd = ({ start_at }: InsuranceTerm, end_at: Day): InsuranceTerm => ({
  start_at: start_at < end_at ? start_at : yearsOn(end_at, -1),
  end_at,
});
