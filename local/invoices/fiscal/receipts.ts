import type { Day } from '#core/dates/day';
import { shareOut, toCents } from '#core/money/money';
import { earnsDiscount, type StoredInvoice } from '../invoice-records.ts';

/** An amount of an invoice by the days on which the payer has paid it; what is still open isn't there. */
export type ByDay = (amount: number) => { day: Day; value: number }[];

/** The fine and the interest are no part of what payments cover, and what was waived goes with the last payment. */
export function byPayments(invoice: StoredInvoice): ByDay {
  const { original_value, discount, payments, paid_at } = invoice;
  let open = toCents(original_value - (earnsDiscount(invoice) ? discount : 0));
  // A bonus that covers all leaves nothing to pay.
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
