import { inject } from '@angular/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { findRefusal } from '#core/requests/find-refusal';
import { RequestError } from '#core/requests/request-error';
import { financialRefusals } from './server-refusals';

const KNOWN = {
  entryIsReconciled: 'transaction_error_conciliated',
  entryIsTransferred: 'transaction_error_sent_to_bank',
  entryPaysInvoice: 'transaction_error_of_invoice',
  debitExceedsPayout: 'transaction_error_exceeds_payout',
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

/** Failures for which another attempt is useless. */
const REASONS: Partial<Record<number, string>> = { 403: 'not_permitted', 404: 'record_gone' };

/**
 * Returns a function that finds what to show after a failure: the translation key for a known refusal, else `otherwise`.
 * If another attempt is useless, it returns the first sentence of that text, which says what failed, with the reason.
 * Call it in an injection context.
 */
export function refusalTexts(): (error: unknown, otherwise: string) => string {
  const texts = inject(TranslateUtils);
  return (error, otherwise) => {
    const { message, status } = RequestError.from(error);
    const known = findRefusal(message, financialRefusals, KNOWN);
    const reason = REASONS[status];
    if (known || !reason) return known ?? otherwise;
    const [failure] = texts.getTranslation(otherwise).split(/(?<=\.) /);
    return `${failure} ${texts.getTranslation(reason)}`;
  };
}
