import type { Day } from '#core/dates/day';
import { sumMoney } from '#core/money/money';
import { isPayout } from '#financial/landlords/entry-kinds';
import { OnlendingMode } from '#leases/lease-enums';
import { landlordBalance } from '#local/financial/landlords/landlord-book';
import { landlordEntries, type StoredLandlordEntry } from '#local/financial/landlords/landlord-records';
import type { Services } from '#local/services';
import type { StoredInvoice } from './invoice-records.ts';

/**
 * The landlord's debts to deduct from a payout, as a negative amount. Depending on `mode` these are all debts, or only
 * the lease's expenses since its last payout.
 */
export function keptBack(
  services: Pick<Services, 'db'>,
  database: string,
  { db_id: invoice, lease }: StoredInvoice,
  { account, total }: { account: number; total: number },
  day: Day,
  mode: OnlendingMode,
): number {
  if (mode === OnlendingMode.WithoutDebitBalanceDiscount) return 0;
  const entries = landlordEntries(services).all(database, { account });
  const paidOut = new Set([String(invoice), ...entries.filter(isPayout).map((payout) => payout.invoice_id)]);
  const countsLater = ({ invoice_id, settled, paid_at, joined }: StoredLandlordEntry): boolean =>
    !!invoice_id && paidOut.has(invoice_id) && (settled ? paid_at > day : !!joined);
  // The balance lacks pending payouts, and what counts later of rents whose payouts are booked.
  const missing = entries.filter((one) => (isPayout(one) ? !one.settled : countsLater(one))).map(({ value }) => value);
  const { balance } = landlordBalance(services, database, account, day);
  const debt = Math.min(sumMoney([balance, ...missing, -total]), 0);
  if (!debt || mode !== OnlendingMode.DebitOnlyRelatedExpense) return debt;
  const own = entries.filter((entry) => entry.lease?.db_id === lease?.db_id && entry.invoice_id !== String(invoice));
  const last = Math.max(0, ...own.flatMap((entry) => (isPayout(entry) ? entry.db_id : [])));
  const costs = own.filter(
    (entry) => entry.transaction_type === 'expense' && entry.settled && entry.db_id > last && entry.paid_at <= day,
  );
  return Math.max(debt, sumMoney(costs.map(({ value }) => value)));
}
