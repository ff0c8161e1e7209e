import { addDays, addMonths, addYears, type Day } from '#core/dates/day';
import { readClock } from '#core/dates/instant';
import type { Lease } from './lease';

type Readjusted = Pick<Lease, 'last_annual_readjustment_at' | 'in_progress' | 'created_at'>;
type Indexed = Readjusted & Pick<Lease, 'status' | 'lease_type' | 'annual_readjustment' | 'end_at' | 'indeterminate'>;

/**
 * The day on which the year after the last readjustment ends. For a lease that had started before it was registered,
 * only days after the registration count: its price was up to date then.
 */
export function yearAfterReadjustment({ last_annual_readjustment_at: last, in_progress, created_at }: Readjusted): Day {
  let years = 1;
  const registered = in_progress && readClock(created_at, 'America/Sao_Paulo')?.day;
  while (registered && addYears(last, years) <= registered) years++;
  return addYears(last, years);
}

/** The next day on which the rent is readjusted. Null without an index, or if the lease ends before that day. */
export function nextReadjustment(lease: Indexed): Day | null {
  const { status, lease_type, annual_readjustment, indeterminate, end_at } = lease;
  const follows = status === 'active' && lease_type !== 'vacation_rental' && annual_readjustment.db_id !== null;
  const day = follows ? yearAfterReadjustment(lease) : null;
  return day && (indeterminate || day <= end_at.slice(0, 10)) ? day : null;
}

/** The last anniversary of a readjustment up to today, and the next one. A day to come is itself the next one. */
function anniversaries(last: Day, today: Day): [past: Day, coming: Day] {
  let years = last > today ? -1 : 0;
  while (addYears(last, years + 1) <= today) years++;
  return [addYears(last, years), addYears(last, years + 1)];
}

/** The last readjustment of a price that gets an index only now: years that have passed don't count. */
export const readjustedBefore = (last: Day, today: Day): Day => (last ? anniversaries(last, today)[0] : last);

/** A stored lease or contract whose price a user changes. */
export type Priced = Pick<
  Lease,
  | 'start_at'
  | 'end_at'
  | 'indeterminate'
  | 'last_annual_readjustment_at'
  | 'next_invoice_start_at'
  | 'next_invoice_end_at'
> & {
  /** The first day of a new term, for which the price is agreed. The index then waits for a year. */
  renewed_from?: Day | null;
};

/** From when a new price counts, and whether it is that year's readjustment. */
export type NewPriceTerms = Pick<Lease, 'value_from' | 'last_annual_readjustment_at'>;

/** A price that is entered so many months before or after an anniversary is taken for that year's readjustment. */
const NEAR = 2;

/** The periods with which a new price can begin: none of them is billed yet. Only the first may be a part of a month. */
export function openPeriods({ end_at, indeterminate, ...stored }: Priced): Day[] {
  const { next_invoice_start_at: start, next_invoice_end_at: end } = stored;
  if (!start || !end) return [];
  // A lease that is extended is billed for the whole of the month in which it was to end.
  const isLast = !indeterminate && end === end_at.slice(0, 10);
  const next = isLast ? addMonths(start, 1) : addDays(end, 1);
  return [start, ...Array.from({ length: 12 }, (_, months) => addMonths(next, months))];
}

/**
 * The anniversary on which the index would raise a new price again. Null if that readjustment is already part of the
 * former price, or if it is far away and after the day `from` which the price counts, unless the agreement is renewed.
 */
export function raisedAgainOn(
  { last_annual_readjustment_at: last, renewed_from }: Priced,
  today: Day,
  from: Day | null = null,
): Day | null {
  const [, coming] = anniversaries(last, today);
  const isLater = !renewed_from && coming > addMonths(today, 6) && coming > (from ?? '');
  return coming === last || isLater ? null : coming;
}

/** The terms of a price for a new term. One that begins long before or after today is agreed for now. */
function renewedTerms(stored: Priced, from: Day, today: Day, replaces = true): NewPriceTerms {
  const isNear = from >= addMonths(today, -NEAR) && from <= addMonths(today, 6);
  const value_from = openPeriods(stored).find((start) => start >= (isNear ? from : today)) ?? null;
  const last = stored.last_annual_readjustment_at;
  return { value_from, last_annual_readjustment_at: (replaces && value_from) || last };
}

/** The terms of a new price. `replaces` tells whether it takes the place of the coming readjustment. */
export function newPriceTerms(stored: Priced, today: Day, replaces?: boolean): NewPriceTerms {
  const { last_annual_readjustment_at: last, start_at, renewed_from } = stored;
  if (renewed_from) return renewedTerms(stored, renewed_from, today, replaces);
  const [past, coming] = anniversaries(last, today);
  const isJustPast = past > start_at.slice(0, 10) && past >= addMonths(today, -NEAR);
  const isYearly = replaces ?? (!isJustPast && coming <= addMonths(today, NEAR));
  const since = isYearly ? coming : isJustPast ? past : today;
  return {
    value_from: openPeriods(stored).find((start) => start >= since) ?? null,
    last_annual_readjustment_at: isYearly ? coming : last,
  };
}

/** The terms of a new price for which the user has chosen the day. The index mustn't raise it before it counts. */
export function newPriceFrom(stored: Priced, today: Day, value_from: Day): Partial<NewPriceTerms> {
  if (stored.renewed_from) return { value_from, last_annual_readjustment_at: value_from };
  const raised = raisedAgainOn(stored, today, value_from);
  // The user decides about a near anniversary after that day.
  if (raised && raised > value_from) return { value_from };
  return { value_from, last_annual_readjustment_at: raised ?? stored.last_annual_readjustment_at };
}
