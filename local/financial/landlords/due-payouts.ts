import { addDays } from '#core/dates/day';
import { sumMoney } from '#core/money/money';
import { isPayout, payoutTypes } from '#financial/landlords/entry-kinds';
import type { LandlordAccount } from '#financial/landlords/landlord-account';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import { changeTransaction, isSentByBank } from '../cash-book.ts';
import { transactionRecords } from '../transaction-records.ts';
import { landlordBalance } from './landlord-book.ts';
import { landlordEntries, waitsForInvoice } from './landlord-records.ts';

/**
 * The balance, and the scheduled payouts and costs. `uncovered_onlending` is the amount missing for them, for example after an
 * invoice was reversed.
 */
export function payableOf(
  services: Pick<Services, 'db'>,
  database: string,
  account: number,
): Required<Pick<LandlordAccount, 'balance' | 'scheduled_onlending' | 'uncovered_onlending' | 'due_costs'>> {
  const today = agencyDay();
  const waiting = landlordEntries(services).all(database, { account, type: payoutTypes }, ['account', 'day'], {
    either: [{ settled: false }, { day: { from: addDays(today, 1) } }],
  });
  const lacking = waiting.map(({ paid_at }) => {
    const day = paid_at > today ? paid_at : today;
    const unpaid = waiting.filter((one) => !one.settled && one.paid_at <= day).map(({ value }) => value);
    return -sumMoney([landlordBalance(services, database, account, day).balance, ...unpaid]);
  });
  const unpaid = landlordEntries(services).all(database, { account, settled: false, day: { to: today } });
  const costs = unpaid.filter((entry) => !isPayout(entry) && entry.value < 0 && !waitsForInvoice(entry));
  return {
    balance: landlordBalance(services, database, account).balance,
    scheduled_onlending: Math.abs(sumMoney(waiting.map(({ value }) => value))),
    uncovered_onlending: Math.max(0, ...lacking),
    due_costs: Math.abs(sumMoney(costs.map(({ value }) => value))),
  };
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
    if (payout && !payout.paid && !payout.status && isSentByBank(services, database, payout))
      changeTransaction(services, database, payout.db_id, { paid: true, paid_at });
  });
}
