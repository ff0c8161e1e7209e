import { dayOfTransaction } from '#financial/transaction-status';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import type { StoredAccount } from '../account-records.ts';
import { bankWords } from './bank-words.ts';
import { ledgerOf } from '../ledger.ts';
import { isConfirmedOn, linkLine } from './statement-links.ts';
import { addLines, changeStatement, statementOf } from './statement-records.ts';
import { signedValue, type StoredTransaction, transactionRecords } from '../transaction-records.ts';

/** Milliseconds until the simulated bank answers, and until its answer is outdated. */
const ANSWER_TIME = 3000;
const GOOD_FOR = 15 * 60_000;

/** Requests new statement lines if the last ones are outdated. Returns whether the answer is still pending. */
export function askBank(services: Services, database: string, account: StoredAccount, anew: boolean): boolean {
  const statement = statementOf(services, database, account.db_id);
  const now = Date.now();
  if (statement.asking_since === null) {
    if (!anew && statement.asked_at !== null && now - statement.asked_at < GOOD_FOR) return false;
    changeStatement(services, database, statement, { asking_since: now });
    return true;
  }
  if (now - statement.asking_since < ANSWER_TIME) return true;
  services.db.transaction(() => {
    takeLines(services, database, account.db_id);
    changeStatement(services, database, statement, { asking_since: null, asked_at: now });
  });
  return false;
}

/**
 * Simulates the bank's answer from the agency's own transactions. Payments that the bank has made itself are linked
 * immediately.
 */
function takeLines(services: Services, database: string, account: number): void {
  const today = agencyDay();
  const paid = transactionRecords(services).all(
    database,
    { accounts: { has: String(account) }, paid: true, day: { to: today } },
    ['day'],
  );
  const open = paid.filter((transaction) => !isConfirmedOn(services, database, transaction, account));
  const byKey = new Map(
    open.map((transaction): [string, StoredTransaction] => [`SIM-${transaction.db_id}`, transaction]),
  );
  const lines = [...byKey].map(([key, transaction]) => ({
    key,
    day: dayOfTransaction(transaction),
    value: signedValue(transaction, account),
    description: bankWords(transaction, account),
    simulated: true,
  }));
  const balance = { day: today, value: ledgerOf(services).balance(database, 'account', today, account).balance };
  const added = addLines(services, database, account, lines);
  // Earlier transactions may still change, so only use the latest balance.
  changeStatement(services, database, statementOf(services, database, account), { balances: [balance] });
  for (const line of added) {
    const transaction = byKey.get(line.key)!;
    if (transaction.operation_id) linkLine(services, database, line, [transaction.db_id]);
  }
}
