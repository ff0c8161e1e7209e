import type { DayBalance, FinancialTransaction } from '../financial-transaction';
import { dayOfTransaction } from '../transaction-status';

/**
 * The balance of each day, by the key of the day's latest transaction, in whose row it is shown. In ascending order the
 * last day read may continue on the next page.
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
