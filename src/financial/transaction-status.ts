import type { Day } from '#core/dates/day';
import { today } from '#core/dates/instant';
import type { FinancialAccount } from './financial-account';
import type { FinancialTransaction } from './financial-transaction';

type Dated = Pick<FinancialTransaction, 'paid' | 'paid_at' | 'due_date'>;

/** The day of payment, or the due date while unpaid. */
export const dayOfTransaction = ({ paid, paid_at, due_date }: Dated): Day => (paid && paid_at) || due_date;

/**
 * Unpaid transactions due before this day are overdue. It is the day in UTC, so that all users see the same
 * transactions as overdue.
 */
export const overdueBefore = (): Day => today('UTC');
export const isOverdue = ({ paid, due_date }: Dated): boolean => !paid && due_date < overdueBefore();

/** The translation key of the transaction's status. */
export function statusOf(transaction: Dated & Pick<FinancialTransaction, 'total_value'>): string {
  if (isOverdue(transaction)) return 'transaction_overdue';
  if (transaction.total_value < 0) return transaction.paid ? 'paid' : 'not_paid';
  return transaction.paid ? 'received' : 'not_received';
}

/** Whether a bank has paid it or its statement confirms it. Amount, day of payment and accounts can't change then. */
export const isSettledByBank = ({ conciliated, operation_id }: FinancialTransaction): boolean =>
  conciliated || !!operation_id;

/** Payments of invoices can only be reversed in the invoice, which also updates the landlords' accounts. */
export const paysInvoice = ({ transaction_type, invoice_id, landlord_transaction_id }: FinancialTransaction): boolean =>
  transaction_type === 'income' && !!invoice_id && !landlord_transaction_id;

/** Whether its amount and payment are final, and it can't be deleted. */
export const isSettled = (transaction: FinancialTransaction): boolean =>
  isSettledByBank(transaction) || paysInvoice(transaction);

/** The field with the agency's account: the credited one for income, else the debited one. */
export const accountField = ({
  transaction_type,
}: Pick<FinancialTransaction, 'transaction_type'>): 'account_credit' | 'account_debit' =>
  transaction_type === 'income' ? 'account_credit' : 'account_debit';

/** The payment methods by which a linked bank can send money. */
export const bankMethods = ['Pix', 'TED', 'EFT'];

/** Whether a linked bank sends real money when the transaction is marked as paid. */
export function ordersPayment(transaction: FinancialTransaction, accounts: readonly FinancialAccount[]): boolean {
  const { transaction_type, payment_method, account_debit, account_credit, contact, pix_key, qrcode } = transaction;
  if (transaction_type === 'income' || isSettledByBank(transaction)) return false;
  const linked = accounts.some(
    ({ db_id, active, has_integration }) => active && has_integration && db_id === account_debit?.db_id,
  );
  const addressed = !!(pix_key || qrcode || (contact && account_credit?.db_id));
  return linked && addressed && bankMethods.includes(payment_method);
}
