import type { Day } from '#core/dates/day';
import { toCents } from '#core/money/money';
import type { InvoiceShare, StoredInvoice } from '../invoice-records.ts';

const AMOUNTS = ['rent', 'fee', 'withheld'] as const;

/** What a landlord earned with an invoice on one day. Negative if the invoice returns rent. */
export interface DayIncome extends Record<(typeof AMOUNTS)[number], number> {
  invoice: StoredInvoice;
  share: InvoiceShare;
  day: Day;
}

export const returnsRent = ({ rent, fee, withheld }: DayIncome): boolean => Math.min(rent, fee, withheld) < 0;

const placeOf = ({ invoice, day }: DayIncome): string => `${invoice.end_at ?? ''} ${day}`;

/**
 * Takes the rent that a lease has returned, with its fee and tax, off the days on which it was paid: the last period first.
 * The tax office takes no negative amounts.
 */
export function withoutReturned(incomes: readonly DayIncome[]): DayIncome[] {
  const all = incomes.map((income) => ({ ...income })).sort((one, other) => (placeOf(one) < placeOf(other) ? 1 : -1));
  const returned = all.filter(returnsRent).sort((one, other) => one.invoice.db_id - other.invoice.db_id);
  for (const back of returned)
    for (const income of all) {
      if (income.invoice.db_id >= back.invoice.db_id || income.share.contact !== back.share.contact) continue;
      for (const name of AMOUNTS) {
        const value = Math.min(Math.max(income[name], 0), Math.max(-back[name], 0));
        income[name] = toCents(income[name] - value);
        back[name] = toCents(back[name] + value);
      }
    }
  return all.filter((income) => AMOUNTS.some((name) => income[name]));
}
