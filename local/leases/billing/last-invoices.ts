import { addDays } from '#core/dates/day';
import { shareOut, sumMoney, toCents } from '#core/money/money';
import { chargedAt, isWithholding, type LeaseItem, restOf } from '#leases/lease-item';
import type { StoredLease } from '../lease-records.ts';
import { rentFor } from '#leases/rent';

/**
 * The content of one of the last invoices of a canceled lease. Open items are billed in full and the rest counts as
 * rent. If the agency reduced the total, first the rent and then the items are reduced.
 */
export function partOfEnd(
  { items, termination, value, start_at, next_invoice_start_at }: StoredLease,
  place: number,
): { rent: number; items: LeaseItem[] } {
  const parts = termination.installments.map((part) => part.value);
  const total = sumMoney(parts);
  const { move_out_date: last, calculate_proportional_days: byDays } = termination;
  // A tenant who never moved in owes no items.
  const owed = (last && last < start_at ? [] : items)
    .filter((item) => !isWithholding(item) && !item.until_due_date)
    .map((item) => ({ ...chargedAt(item, restOf(item)), start_date: null }));
  const values = owed.map((item) => item.value);
  // The landlords return rent that was paid for days after the tenant moved out.
  const paidAhead = byDays && last && next_invoice_start_at && addDays(last, 1) < next_invoice_start_at;
  const least = paidAhead ? -rentFor(value, addDays(last, 1), addDays(next_invoice_start_at, -1)) : 0;
  const rent = toCents(total - sumMoney(values));
  const asked = rent < least ? shareOut(toCents(total - least), values) : values;
  const own = owed.map((item, i) => chargedAt(item, shareOut(asked[i]!, parts)[place]!));
  return { rent: toCents(parts[place]! - sumMoney(own.map((item) => item.value))), items: own };
}
