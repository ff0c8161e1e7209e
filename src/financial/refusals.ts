import { findRefusal } from '#core/requests/find-refusal';
import { RequestError } from '#core/requests/request-error';
import { financialRefusals } from './server-refusals';

const KNOWN = {
  notPermitted: 'not_permitted',
  entryIsReconciled: 'transaction_error_conciliated',
  entryIsTransferred: 'transaction_error_sent_to_bank',
  entryPaysInvoice: 'transaction_error_of_invoice',
  transferWithinAccount: 'transaction_error_same_account',
  dateInvalid: 'financial_date_implausible',
  accountMissing: 'financial_account_missing',
  payeeAccountGone: 'payee_account_gone',
  accountStays: 'deletion_not_allowed_pjbank',
  categoryExists: 'financial_subcategory_exists',
  categoryInUse: 'financial_subcategory_in_use',
  fileIsNotLast: 'conciliation_file_not_last',
  nothingToReconcile: 'conciliation_there_are_not_more_transactions',
};

/** The translation key for a known refusal, or the given key for other errors. */
export function refusalOf(error: unknown, otherwise: string): string {
  const { message, status } = RequestError.from(error);
  return findRefusal(message, financialRefusals, KNOWN) ?? (status === 404 ? 'record_gone' : otherwise);
}
