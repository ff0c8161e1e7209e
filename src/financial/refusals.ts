import { messageContains, RequestError } from '#core/requests/request-error';

const KNOWN: Record<string, string> = {
  'User has no permission': 'not_permitted',
  'has conciliation transaction link': 'transaction_error_conciliated',
  'linked to a transfer that was paid or sent to the bank': 'transaction_error_sent_to_bank',
  'Transaction is the payment of an invoice': 'transaction_error_of_invoice',
  'A transfer needs two accounts': 'transaction_error_same_account',
  'Date is invalid': 'financial_date_implausible',
  'Account is required': 'financial_account_missing',
  'Deletion is not allowed': 'deletion_not_allowed_pjbank',
  'Category already exists': 'financial_subcategory_exists',
  'Category has transactions': 'financial_subcategory_in_use',
  'There are not more transactions': 'conciliation_there_are_not_more_transactions',
};

/** The key of the words for a refusal that we know, and the given one for any other failure. */
export function refusalOf(error: unknown, otherwise: string): string {
  const { message, status } = RequestError.from(error);
  const known = Object.entries(KNOWN).find(([text]) => messageContains(message, text))?.[1];
  return known ?? (status === 404 ? 'record_gone' : otherwise);
}
