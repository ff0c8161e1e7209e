import type { Day } from '#core/dates/day';
import { shareOut, toCents } from '#core/money/money';
import { earnsDiscount, type StoredInvoice } from '../invoice-records.ts';

/** Splits a part of an invoice by the days of its payments. Leaves out what is still open. */
export type ByDay = (amount: number) => { day: Day; value: number }[];

/**
 * Splits amounts in proportion to the payments. Late charges don't count, and a waived rest counts with the last
 * payment.
 */
export function byPayments(invoice: StoredInvoice): ByDay {
  const { original_value, discount, payments, paid_at } = invoice;
  let open = toCents(original_value - (earnsDiscount(invoice) ? discount : 0));
  // If discounts cover the whole invoice, there are no payments.
  if (open <= 0) return (value) => (paid_at ? [{ day: paid_at, value }] : []);
  const covered = payments
    .toSorted((one, other) => one.paid_at.localeCompare(other.paid_at))
    .map(({ paid_at: day, value }) => {
      const covers = Math.min(value, open);
      open = toCents(open - covers);
      return { day, covers };
    });
  if (paid_at) covered.push({ day: paid_at, covers: open });
  return (amount) => {
    const parts = shareOut(amount, [...covered.map(({ covers }) => covers), ...(paid_at ? [] : [open])]);
    return covered.map(({ day }, i) => ({ day, value: parts[i]! }));
  };
}
