/*
 * Holds the server's English wording for each refusal, under the names by which refusals.ts finds
 * the translation key.
 */
import { commonRefusals } from '#core/requests/server-refusals';

/**
 * A part of the message can be enough: "Not permitted, has conciliation transaction link" is found
 * as entryIsReconciled. A name repeated here would replace the common one.
 */
export const financialRefusals = {
  ...commonRefusals,
  entryIsReconciled: 'has conciliation transaction link',
  entryIsTransferred: 'linked to a transfer that was paid or sent to the bank',
  entryPaysInvoice: 'Transaction is the payment of an invoice',
  debitExceedsPayout: 'The debit leaves nothing of the planned payout',
  transferWithinAccount: 'A transfer needs two accounts',
  dateInvalid: 'Date is invalid',
  accountMissing: 'Account is required',
  payeeAccountGone: "The payee's bank account was removed",
  accountStays: 'Deletion is not allowed',
  categoryExists: 'Category already exists',
  categoryInUse: 'Category has transactions',
  fileIsNotLast: 'Only the last statement file can be removed',
  nothingToReconcile: 'There are not more transactions',
} as const;
