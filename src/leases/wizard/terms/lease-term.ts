import { addDays, addMonths, type Day, daysBetween, monthsBetween, readDay } from '#core/dates/day';
import { toCents } from '#core/money/money';
import type { Lease } from '../../lease';

export const CHECK_IN = '14:00';
export const CHECK_OUT = '12:00';

/**
 * The time of a text such as "2026-03-01T14:00:00.000Z"; '' for a day without time. Despite the "Z" it is the local
 * time at the property.
 */
export const timeOf = (moment: string): string => /T(\d\d:\d\d)/.exec(moment)?.[1] ?? '';

/** Joins a day and a time. Without a day, the text keeps the time while the user types the day. */
export const momentOf = (day: Day | null, time: string): string =>
  time ? `${day ?? ''}T${time}:00.000Z` : (day ?? '');

/** The duration in the given unit, rounded, at least 1. Months include the last day; days are counted as nights. */
export function durationBetween(start: Day, end: Day, unit: string): number {
  if (unit === 'day') return Math.max(daysBetween(start, end), 1);
  const after = addDays(end, 1);
  const near = monthsBetween(start, after);
  const off = (months: number): number => Math.abs(daysBetween(addMonths(start, months), after));
  const months = [near - 1, near, near + 1].reduce((best, other) => (off(other) < off(best) ? other : best));
  return Math.max(unit === 'year' ? Math.round(months / 12) : months, 1);
}

/** Whether an installment of a stay has an invoice. */
export const isStayBilled = ({ lease_type, vacation_rental_receipt_option }: Lease): boolean =>
  lease_type === 'vacation_rental' && vacation_rental_receipt_option.installments.some((part) => part.invoice_id);

/** Adjusts the price of a stay to its duration, unless it stands. What guests owe who leave early is counted by the services. */
export function withDuration(
  lease: Lease,
  duration: number,
  priceStands = lease.status === 'canceled',
): Partial<Lease> {
  const follows = lease.lease_type === 'vacation_rental' && duration && duration !== lease.duration && !priceStands;
  return { duration, ...(follows && { value: toCents(lease.daily_value * duration) }) };
}

/** Sets the end and the duration that follows from it. */
export function withEnd(lease: Lease, end_at: string, priceStands?: boolean): Partial<Lease> {
  const [start, end] = [readDay(lease.start_at), readDay(end_at)];
  if (!start || !end || end < start) return { end_at };
  return { end_at, ...withDuration(lease, durationBetween(start, end, lease.duration_type), priceStands) };
}

/**
 * Changes the nights of a stay. If it had as many before, they cost the same again: a typed total differs by cents from that of the
 * rounded daily rate. `totals` keeps what they have cost.
 */
export function withNights(lease: Lease, changes: Partial<Lease>, totals: Map<string, number>): Partial<Lease> {
  const keyOf = ({ duration, daily_value }: Lease): string => `${duration} ${daily_value}`;
  if (toCents(lease.value / lease.duration) === lease.daily_value) totals.set(keyOf(lease), lease.value);
  const value = totals.get(keyOf({ ...lease, ...changes }));
  return changes.value === undefined || value === undefined ? changes : { ...changes, value };
}

/** The price of a stay that is canceled is for the agreed nights, also if the user has changed them just before. */
export function withAgreedPrice(lease: Lease, opened: Lease): Partial<Lease> {
  const follows = lease.duration !== opened.duration && lease.daily_value === opened.daily_value;
  return lease.lease_type === 'vacation_rental' && follows ? { value: opened.value } : {};
}

/**
 * The price of a stay that isn't canceled after all is for all its nights again, unless the user has typed another one meanwhile.
 * `before` is the stay before it was canceled.
 */
export function withPriceAgain(lease: Lease, before: Lease, opened: Lease): Partial<Lease> {
  const { value, daily_value } = { ...before, ...withAgreedPrice(before, opened) };
  if (lease.value !== value || lease.daily_value !== daily_value) return {};
  return { value: { ...before, ...withDuration(before, lease.duration, false) }.value };
}
