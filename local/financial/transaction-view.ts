/*
 * Turns stored transactions into the two shapes that other code reads: the full form for clients
 * and a reduced item for the comparison with bank statements. Both take their amount from the same
 * sign helper, so they agree on the sign when given the same account. The client form loads
 * accounts and attachments once for the whole batch, then maps each row against these lookups.
 */
import { pick } from '#core/utils/pick';
import type { FinancialTransaction } from '#financial/financial-transaction';
import type { Services } from '#local/services';
import { accountChoice, accountsByKey } from './account-records.ts';
import { attachmentsOf } from './attachments.ts';
import type { ConciliationTransactionItem } from '#financial/conciliation';
import { plainFields, signedValue, type StoredTransaction } from './transaction-records.ts';

/** Converts transactions for clients. With an account, transfers have the sign of their effect on it. */
export function toTransactions(
  services: Pick<Services, 'db'>,
  database: string,
  rows: readonly StoredTransaction[],
  account?: number,
): FinancialTransaction[] {
  const accounts = accountsByKey(services, database);
  const files = attachmentsOf(
    services,
    database,
    'transaction',
    rows.map((row) => row.db_id),
  );
  return rows.map((stored) => {
    const plain = pick(stored, plainFields);
    const { db_id, transaction_type, value, paid, paid_at, due_date, debit, credit, payee, contact, repeat_index } =
      stored;
    // The stored amount stays in value, while total_value carries the sign. A missing debit or
    // credit is looked up as key 0, and a payee takes precedence over the credit account. The
    // simulated key is present only when set, but the landlord keys are there in every result,
    // without an id for rows that have no landlord.
    return {
      ...plain,
      transaction_id: String(db_id),
      transaction_type,
      value,
      total_value: signedValue(stored, account),
      paid,
      paid_at,
      due_date,
      contact,
      account_debit: accountChoice(accounts.get(debit ?? 0)),
      account_credit: payee ?? accountChoice(accounts.get(credit ?? 0)),
      repeat_index,
      attachments: files(db_id),
      custom_json: { logs: stored.logs },
      status: stored.status,
      operation_id: stored.operation_id,
      ...(stored.simulated && { simulated: true }),
      landlord_account_id: stored.landlord && String(stored.landlord.account),
      landlord_transaction_id: stored.landlord && String(stored.landlord.entry),
      conciliated: stored.lines.length > 0,
      created_at: stored.created_at,
    };
  });
}

/** Converts a transaction for the comparison with bank statements. */
export function toConciliationItem(stored: StoredTransaction, account?: number): ConciliationTransactionItem {
  return {
    transaction_id: String(stored.db_id),
    description: stored.description,
    value: signedValue(stored, account),
    due_date: stored.due_date,
    contact_name: stored.contact?.name ?? '',
  };
}
