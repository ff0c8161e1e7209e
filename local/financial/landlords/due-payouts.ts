import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import { changeTransaction, isSentByBank } from '../cash-book.ts';
import { transactionRecords } from '../transaction-records.ts';
import { landlordEntries } from './landlord-records.ts';

/**
 * What leases pass on by themselves leaves on its day, where a bank link can send it. Lists of the money
 * call it too, so that they show what has left.
 */
export function sendDuePayouts(services: Pick<Services, 'db'>, database: string): void {
  const waiting = landlordEntries(services).all(database, {
    type: ['onlending', 'onlending_beneficiary'],
    settled: false,
    day: { to: agencyDay() },
  });
  services.db.forEach(waiting, ({ invoice_id, transaction, paid_at }) => {
    const payout = invoice_id && transaction ? transactionRecords(services).get(database, transaction) : undefined;
    if (payout && !payout.paid && !payout.status && isSentByBank(services, database, payout))
      changeTransaction(services, database, payout.db_id, { paid: true, paid_at });
  });
}
