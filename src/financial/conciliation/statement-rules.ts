import type { Day } from '#core/dates/day';
import { sumMoney, toCents } from '#core/money/money';
import type { BankDayBalance, ConciliationTransaction, ConciliationTransactionItem } from '../conciliation';
import type { FinancialTransaction } from '../financial-transaction';

/** Descriptions of money that only passes through the account. The user must link such lines. */
const NEVER_BY_ITSELF = ['Estorno', 'Provisão para pagamento', 'Pagamento de Pix'];

export const isOpen = ({ transactions, status }: ConciliationTransaction): boolean =>
  !transactions.length && status !== 'deleted';

/** Lines with the same day and value have the same candidates. */
export const matchKey = ({ paid_at, value }: ConciliationTransaction): string => `${paid_at} ${value}`;

export const mayLinkByItself = (line: ConciliationTransaction): boolean =>
  isOpen(line) && !line.automatically_reconciled && !NEVER_BY_ITSELF.includes(line.description);

/**
 * What a new link leaves, as a text and an amount: the open rest of a transaction that the line has paid in part, or what
 * the line and its transactions differ by. `wanted` has the amounts from before the link.
 */
export function leftBy(
  { value, transactions }: ConciliationTransaction,
  wanted: readonly ConciliationTransactionItem[],
): { text: string; amount: number } | undefined {
  if (!transactions.length) return undefined;
  const booked = sumMoney(transactions.map((item) => item.value));
  const [missing, rest] = [toCents(value - booked), toCents(sumMoney(wanted.map((item) => item.value)) - booked)];
  if (missing)
    return {
      text: missing * value > 0 ? 'conciliation_not_booked' : 'conciliation_difference',
      amount: Math.abs(missing),
    };
  return rest * value > 0 ? { text: 'conciliation_rest_open', amount: Math.abs(rest) } : undefined;
}

/** Compares the balances without cents. */
export const agree = (bank: number, book: number): boolean => Number(bank.toFixed(0)) === Number(book.toFixed(0));

/**
 * The bank's balance before the month: the first day's balance minus that day's lines. All of these must have been
 * read.
 */
export function previousBankBalance(
  balances: readonly BankDayBalance[],
  lines: readonly ConciliationTransaction[],
  month: Day,
): number {
  const first = balances
    .filter(({ conciliation_paid_at }) => conciliation_paid_at.startsWith(month.slice(0, 7)))
    .toSorted((one, other) => one.conciliation_paid_at.localeCompare(other.conciliation_paid_at))[0];
  if (!first) return 0;
  const moved = lines.filter(({ paid_at }) => paid_at === first.conciliation_paid_at).map(({ value }) => -value);
  return sumMoney([first.conciliation_balance, ...moved]);
}

/** Converts a transaction for the comparison. A transfer is negative for the account that it leaves. */
export function toConciliationItem(transaction: FinancialTransaction, accountId?: string): ConciliationTransactionItem {
  const { transaction_id, transaction_type, description, value, total_value, due_date, contact, account_debit } =
    transaction;
  const leaves = transaction_type === 'transference' && account_debit?.db_id === accountId;
  return {
    transaction_id: transaction_id!,
    description,
    value: leaves ? -value : total_value,
    due_date,
    contact_name: contact?.name ?? '',
  };
}
