import type { Day } from '#core/dates/day';
import { today } from '#core/dates/instant';
import type { FinancialAccount } from './financial-account';
import type { FinancialTransaction } from './financial-transaction';

type Dated = Pick<FinancialTransaction, 'paid' | 'paid_at' | 'due_date'>;

/** The day that a transaction counts for. */
export const dayOfTransaction = ({ paid, paid_at, due_date }: Dated): Day => (paid && paid_at) || due_date;

/** What was due before it is overdue. It is a day of UTC, so that everybody sees the same payments in red at the same time. */
export const overdueBefore = (): Day => today('UTC');
export const isOverdue = ({ paid, due_date }: Dated): boolean => !paid && due_date < overdueBefore();

/** The key of the word that says how a transaction stands. */
export function statusOf(transaction: Dated & Pick<FinancialTransaction, 'total_value'>): string {
  if (isOverdue(transaction)) return 'transaction_overdue';
  if (transaction.total_value < 0) return transaction.paid ? 'paid' : 'not_paid';
  return transaction.paid ? 'received' : 'not_received';
}

/** A bank has paid it or its statement confirms it: amount, day of payment and accounts stay as they are. */
export const isSettledByBank = ({ conciliated, operation_id }: FinancialTransaction): boolean =>
  conciliated || !!operation_id;

/** What an invoice has brought in is taken back at the invoice, where the landlords' accounts follow. */
export const paysInvoice = ({ transaction_type, invoice_id, landlord_transaction_id }: FinancialTransaction): boolean =>
  transaction_type === 'income' && !!invoice_id && !landlord_transaction_id;

/** Nobody may change its amount and its payment here, or delete it. */
export const isSettled = (transaction: FinancialTransaction): boolean =>
  isSettledByBank(transaction) || paysInvoice(transaction);

/** Whether marking it as paid has a linked bank send real money. */
export function ordersPayment(transaction: FinancialTransaction, accounts: readonly FinancialAccount[]): boolean {
  const { transaction_type, payment_method, account_debit, account_credit, contact, pix_key, qrcode } = transaction;
  if (transaction_type === 'income' || isSettledByBank(transaction)) return false;
  const linked = accounts.some(
    ({ db_id, active, has_integration }) => active && has_integration && db_id === account_debit?.db_id,
  );
  const addressed = !!(pix_key || qrcode || (contact && account_credit?.db_id));
  return linked && addressed && ['Pix', 'TED', 'EFT'].includes(payment_method);
}
