import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import { orderPayment } from './bank-link.ts';
import { changeTransaction, hasBankLink } from './cash-book.ts';
import { mayBePaid } from './conciliation/statement-links.ts';
import { transactionRecords } from './transaction-records.ts';

/**
 * Pays the tenants' bills on their due date, or later if they were entered later, if a bank is linked. Others wait for
 * a user. Call it before listing money.
 */
export function payDueBills(services: Pick<Services, 'db'>, database: string): void {
  const due = transactionRecords(services)
    .all(database, { type: 'expense', method: 'Boleto', paid: false, due_date: { to: agencyDay() } })
    .filter((bill) => bill.bar_code && !bill.lines.length && hasBankLink(services, database, bill))
    .filter((bill) => !mayBePaid(services, database, bill));
  services.db.forEach(due, (bill) => {
    const paid_at = bill.unlinked ? agencyDay() : [bill.due_date, agencyDay(new Date(bill.created_at))].sort()[1]!;
    changeTransaction(services, database, bill.db_id, { paid: true, paid_at, ...orderPayment(bill) });
  });
}
