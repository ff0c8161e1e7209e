import { addDays, addMonths, type Day, daysBetween, partsOf, readDay } from '#core/dates/day';
import { toCents } from '#core/money/money';
import type { Lease } from '../../lease';

export const CHECK_IN = '14:00';
export const CHECK_OUT = '12:00';

/** "14:00"; empty for a plain day. A stay's times are those of the clock at the house, whatever zone their text ends in. */
export const timeOf = (moment: string): string => /T(\d\d:\d\d)/.exec(moment)?.[1] ?? '';

/** A day alone, or with a time. While the day is being typed the text keeps the time. */
export const momentOf = (day: Day | null, time: string): string =>
  time ? `${day ?? ''}T${time}:00.000Z` : (day ?? '');

/** How long a term is in its unit, to the nearest whole one and at least 1. Months include the last day; days are nights. */
export function durationBetween(start: Day, end: Day, unit: string): number {
  if (unit === 'day') return Math.max(daysBetween(start, end), 1);
  const after = addDays(end, 1);
  const [from, to] = [partsOf(start), partsOf(after)];
  const near = (to.year - from.year) * 12 + to.month - from.month;
  const off = (months: number): number => Math.abs(daysBetween(addMonths(start, months), after));
  const months = [near - 1, near, near + 1].reduce((best, other) => (off(other) < off(best) ? other : best));
  return Math.max(unit === 'year' ? Math.round(months / 12) : months, 1);
}

/** Whether a part of the stay's price has its invoice, so that the price stands. */
export const isStayBilled = ({ lease_type, vacation_rental_receipt_option }: Lease): boolean =>
  lease_type === 'vacation_rental' && vacation_rental_receipt_option.installments.some((part) => part.invoice_id);

/** More nights cost more; where the price stands, each night costs less. */
export function withDuration(lease: Lease, duration: number, priceStands = isStayBilled(lease)): Partial<Lease> {
  if (lease.lease_type !== 'vacation_rental' || !duration || duration === lease.duration) return { duration };
  return priceStands
    ? { duration, daily_value: toCents(lease.value / duration) }
    : { duration, value: toCents(lease.daily_value * duration) };
}

/** Another end, and the duration that follows from it. */
export function withEnd(lease: Lease, end_at: string, priceStands?: boolean): Partial<Lease> {
  const [start, end] = [readDay(lease.start_at), readDay(end_at)];
  if (!start || !end || end < start) return { end_at };
  return { end_at, ...withDuration(lease, durationBetween(start, end, lease.duration_type), priceStands) };
}
