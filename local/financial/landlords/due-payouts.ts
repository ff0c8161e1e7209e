import { addDays } from '#core/dates/day';
import { sumMoney } from '#core/money/money';
import { isPayout, payoutTypes } from '#financial/landlords/entry-kinds';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import { changeTransaction, isSentByBank } from '../cash-book.ts';
import { mayBePaid } from '../conciliation/statement-links.ts';
import { transactionRecords } from '../transaction-records.ts';
import { landlordBalance } from './landlord-book.ts';
import { landlordEntries, waitsForInvoice } from './landlord-records.ts';

/** What users can pay out today: the balance without what scheduled payouts and due costs need. */
export function availableFor(services: Pick<Services, 'db'>, database: string, account: number): number {
  const today = agencyDay();
  const entries = landlordEntries(services);
  const scheduled = entries.all(database, { account, type: payoutTypes }, ['account', 'day'], {
    either: [{ settled: false }, { day: { from: addDays(today, 1) } }],
  });
  const costs = entries
    .all(database, { account, settled: false, day: { to: today } })
    .filter((entry) => !isPayout(entry) && entry.value < 0 && !waitsForInvoice(entry));
  const { balance } = landlordBalance(services, database, account);
  return sumMoney([balance, ...[...scheduled, ...costs].map(({ value }) => value)]);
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
