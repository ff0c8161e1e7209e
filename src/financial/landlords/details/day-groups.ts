import type { Day } from '#core/dates/day';
import type {
  LandlordTransaction,
  LandlordTransactionDayGroup as DayGroup,
  LandlordTransactionStatus,
} from '../landlord-account';

/** An entry, and the day under which it is listed. */
export interface LandlordEntryRow {
  entry: LandlordTransaction;
  status: LandlordTransactionStatus;
  date: Day;
  balance: number;
}

/** Adds a page. Future entries are added at the top, others at the bottom. */
export function groupTransaction(
  days: readonly DayGroup[],
  page: readonly DayGroup[],
  status: LandlordTransactionStatus,
): DayGroup[] {
  const merged = [...days];
  for (const day of page) {
    const at = merged.findIndex(({ date }) => date === day.date);
    if (at >= 0) merged[at] = { ...merged[at]!, transactions: [...merged[at]!.transactions, ...day.transactions] };
    else if (status === 'predicted') merged.unshift(day);
    else merged.push(day);
  }
  return merged;
}

export const rowsOf = (days: readonly DayGroup[], status: LandlordTransactionStatus): LandlordEntryRow[] =>
  days.flatMap(({ date, balance, transactions }) => transactions.map((entry) => ({ entry, status, date, balance })));
