import type { DayBalance, FinancialTransaction } from '../financial-transaction';
import { dayOfTransaction } from '../transaction-status';

/**
 * The balance that stands beside the latest transaction of each day, by that transaction's key. Where the earliest
 * come first, the last day that was read may still go on in the next page.
 */
export function balancesByRow(
  rows: readonly FinancialTransaction[],
  balances: readonly DayBalance[],
  { descending, ended }: { descending: boolean; ended: boolean },
): Map<string | undefined, DayBalance> {
  const byDay = new Map(balances.map((balance) => [balance.date, balance]));
  const found = new Map<string | undefined, DayBalance>();
  for (const [index, row] of rows.entries()) {
    const day = dayOfTransaction(row);
    const later = rows[descending ? index - 1 : index + 1];
    const closes = later ? dayOfTransaction(later) !== day : descending || ended;
    if (closes && byDay.has(day)) found.set(row.transaction_id, byDay.get(day)!);
  }
  return found;
}
