import { sumMoney } from '#core/money/money';
import { isPayout, payoutTypes } from '#financial/landlords/entry-kinds';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import { changeTransaction, isSentByBank } from '../cash-book.ts';
import { mayBePaid } from '../conciliation/statement-links.ts';
import { transactionRecords } from '../transaction-records.ts';
import { landlordEntries, type StoredLandlordEntry, waitsForInvoice } from './landlord-records.ts';

/** What users can pay out today. */
export const availableFor = (services: Pick<Services, 'db'>, database: string, account: number): number =>
  sumMoney(payableEntries(services, database, account).map(({ value }) => value));

/** The entries that count for what a landlord can get today: the balance, scheduled payouts and due costs. */
export function payableEntries(
  services: Pick<Services, 'db'>,
  database: string,
  account: number,
): StoredLandlordEntry[] {
  const today = agencyDay();
  const entries = landlordEntries(services).all(database, { account }, ['day']);
  const counts = ({ settled, paid_at }: StoredLandlordEntry): boolean => settled && paid_at <= today;
  const rents = new Map(
    entries.filter((entry) => entry.transaction_type === 'invoice').map((rent) => [rent.invoice_id, rent]),
  );
  return entries.filter((entry) => {
    const rent = entry.invoice_id ? rents.get(entry.invoice_id) : undefined;
    // Planned payouts and linked debits are paid from their rent, so they count when it does, whatever their own day.
    if (isPayout(entry)) return counts(entry) || !!entry.operation_id || !rent || counts(rent);
    if (entry.joined && rent) return counts(rent);
    const isDueCost = !entry.settled && entry.paid_at <= today && entry.value < 0 && !waitsForInvoice(entry);
    return counts(entry) || isDueCost;
  });
}

/**
 * Sends scheduled payouts of leases on their day, if a bank is linked. Call it before listing money, so that lists show
 * them as sent.
 */
export function sendDuePayouts(services: Pick<Services, 'db'>, database: string): void {
  const waiting = landlordEntries(services).all(database, {
    type: payoutTypes,
    settled: false,
    day: { to: agencyDay() },
  });
  services.db.forEach(waiting, ({ invoice_id, transaction, paid_at }) => {
    const payout = invoice_id && transaction ? transactionRecords(services).get(database, transaction) : undefined;
    if (!payout || payout.paid || payout.status || !isSentByBank(services, database, payout)) return;
    if (mayBePaid(services, database, payout)) return;
    changeTransaction(services, database, payout.db_id, {
      paid: true,
      paid_at: payout.unlinked ? agencyDay() : paid_at,
    });
  });
}
