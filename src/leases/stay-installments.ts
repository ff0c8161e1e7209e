import { addDays, type Day } from '#core/dates/day';
import { shareOut, sumMoney, toCents } from '#core/money/money';
import type { VacationRentalInstallment } from '#leases/lease';

type Installment = VacationRentalInstallment;

export const totalOf = (parts: readonly { value: number }[]): number => sumMoney(parts.map(({ value }) => value));

/**
 * The installments of a billed stay for another price. Billed ones keep their amounts unless it is lower. All keep their places, as the
 * first ones charge the items.
 */
export function withPrice(parts: readonly Installment[], price: number, today: Day): Installment[] {
  const placed = parts.map((part, place) => ({ ...part, place }));
  const [billed, open] = [placed.filter((part) => part.invoice_id), placed.filter((part) => !part.invoice_id)];
  const owed = Math.min(totalOf(billed), price);
  const rest = toCents(price - owed);
  const more = { value: rest, due_date: addDays(today, 1), description: '', invoice_id: null, place: parts.length };
  return [...withTotal(billed, owed), ...withTotal(rest && !open.length ? [more] : open, rest)]
    .toSorted((one, other) => one.place - other.place)
    .map(({ place: _, ...part }) => part);
}

/** Installments with another total. Those without an amount fall away. */
export function withTotal<T extends Installment>(parts: readonly T[], total: number): T[] {
  const values = parts.map((part) => part.value);
  const shares = totalOf(parts) === total ? values : shareOut(total, values);
  return parts.flatMap((part, i) => (shares[i] ? { ...part, value: shares[i]! } : []));
}
