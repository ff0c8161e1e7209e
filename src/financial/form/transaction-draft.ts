import {
  disabled,
  hidden,
  required,
  type SchemaPathTree,
  validate,
  type ValidationError,
} from '@angular/forms/signals';
import type { Day } from '#core/dates/day';
import { toCents } from '#core/money/money';
import type { TransactionType } from '#core/user/user-rules';
import type { AccountChoice } from '../financial-account';
import { type FinancialTransaction, fillFinancialTransaction } from '../financial-transaction';
import { NO_PIX } from '../inputs/counterpart';
import { accountField, isSettled } from '../transaction-status';

/** Fills a new transaction. Bills are open until a user marks them as paid. */
export function newTransaction(given: Partial<FinancialTransaction>, today: Day): FinancialTransaction {
  const due_date = given.due_date ?? given.paid_at ?? today;
  const entry = fillFinancialTransaction({ transaction_type: 'expense', ...given, due_date });
  return withPayment(entry, given.paid ?? isDoneByItself(entry, today), today);
}

/** Marks a new transaction as paid, by default on its due date if that has come, or as open. */
export function withPayment(entry: FinancialTransaction, paid: boolean, today: Day): FinancialTransaction {
  const { due_date, paid_at } = entry;
  return { ...entry, paid, paid_at: paid ? (paid_at ?? (due_date < today ? due_date : today)) : null };
}

/** Nobody marks a transfer as paid, so it counts as done on its date. */
export const isDoneByItself = ({ transaction_type, due_date }: FinancialTransaction, today: Day): boolean =>
  transaction_type === 'transference' && due_date <= today;

/** A copy that is due today, without the original's payment state and links. */
export function copyOf(original: Partial<FinancialTransaction>, today: Day): FinancialTransaction {
  const fields = [
    'transaction_type',
    'description',
    'value',
    'contact',
    'account_debit',
    'account_credit',
    'category',
    'subcategory',
    'payment_method',
    'pix_key',
    'pix_key_type',
    'tags',
  ] as const;
  const kept = Object.fromEntries(fields.filter((field) => field in original).map((field) => [field, original[field]]));
  return newTransaction({ ...kept, paid: false }, today);
}

export const accountOf = (entry: FinancialTransaction): AccountChoice | null => entry[accountField(entry)];

export const withAccount = (entry: FinancialTransaction, account: AccountChoice | null): FinancialTransaction => ({
  ...entry,
  [accountField(entry)]: account && {
    db_id: account.db_id,
    name: account.name,
  },
});

/** Changes the type. The account stays; category and destination belong to the former type. */
export function withKind(entry: FinancialTransaction, transaction_type: TransactionType): FinancialTransaction {
  const cleared = { ...NO_PIX, account_debit: null, account_credit: null, category: '', subcategory: '' };
  const transfer = transaction_type === 'transference' && {
    value: Math.abs(entry.value),
    contact: null,
    payment_method: '',
  };
  return withAccount({ ...entry, ...cleared, ...transfer, transaction_type }, accountOf(entry));
}

/**
 * Changes the payment method and removes the Pix key and bank account, which the form may not show for the new method.
 */
export function withMethod(entry: FinancialTransaction, payment_method: string): FinancialTransaction {
  if (payment_method === entry.payment_method) return entry;
  return { ...entry, ...NO_PIX, payment_method, ...(entry.transaction_type !== 'income' && { account_credit: null }) };
}

export function withRepetition(
  entry: FinancialTransaction,
  repeat_type: FinancialTransaction['repeat_type'],
): FinancialTransaction {
  return {
    ...entry,
    repeat_type,
    repeat_frequency: repeat_type === 'unique' ? '' : entry.repeat_frequency || 'monthly',
    repeat_total: repeat_type === 'installment' ? (entry.repeat_total ?? 2) : null,
  };
}

/** The installments of a series from this one on. */
const installmentsFrom = ({ repeat_type, repeat_total, repeat_index }: FinancialTransaction): number =>
  repeat_type === 'installment' ? Math.max((repeat_total ?? 1) - (repeat_index ?? 1) + 1, 1) : 1;

/** Divides a deal's commission among its new number of installments, because only the deal can change the amount. */
export function withDividedCommission(entry: FinancialTransaction, stored: FinancialTransaction): FinancialTransaction {
  if (!entry.deal_key) return entry;
  return { ...entry, value: toCents((stored.value * installmentsFrom(stored)) / installmentsFrom(entry)) };
}

const fault = (wrong: boolean, message: string): ValidationError.WithoutFieldTree | undefined =>
  wrong ? { kind: 'validateInput', message } : undefined;

export interface DraftState {
  entry: () => FinancialTransaction;
  readOnly: () => boolean;
  /** Whether the transfer goes to a contact instead of another account of the agency. */
  toContact: () => boolean;
  today: Day;
}

export function transactionRules(
  path: SchemaPathTree<FinancialTransaction>,
  { entry, readOnly, toContact, today }: DraftState,
): void {
  const kind = (): TransactionType => entry().transaction_type;
  const between = (): boolean => kind() === 'transference' && !toContact();
  disabled(path, readOnly);
  validate(path.value, ({ value }) => fault(!value(), 'transaction_value_required'));
  required(path.description, { when: () => kind() !== 'transference' });
  required(path.due_date);
  required(path.paid_at);
  // A linked bank would pay immediately, whatever future date the transaction has.
  validate(path.paid_at, ({ value }) => fault(entry().paid && (value() ?? '') > today, 'transaction_paid_in_future'));
  hidden(path.paid_at, () => !entry().paid);
  disabled(path.paid_at, () => isSettled(entry()));
  validate(path.account_debit, ({ value }) => fault(kind() !== 'income' && !value(), 'field_required'));
  validate(path.account_credit, ({ value }) => {
    if (!value()) return fault(kind() === 'income' || between(), 'field_required');
    return fault(between() && value()!.db_id === entry().account_debit?.db_id, 'transaction_error_same_account');
  });
  validate(path.contact, ({ value }) => fault(kind() === 'transference' && toContact() && !value(), 'field_required'));
  validate(path.repeat_total, ({ value }) =>
    fault(entry().repeat_type === 'installment' && !value(), 'field_required'),
  );
}
