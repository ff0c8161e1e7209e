import { sumMoney, toCents } from '#core/money/money';
import { isPayout } from '#financial/landlords/entry-kinds';
import type { Services } from '#local/services';
import { moveAttachments } from '../attachments.ts';
import { changeTransaction, removeTransaction } from '../cash-book.ts';
import { copyEntry, landlordEntries } from '../landlords/landlord-records.ts';
import {
  isOpen,
  signedValue,
  type StoredTransaction,
  transactionRecords,
  writeTransaction,
} from '../transaction-records.ts';
import type { StatementLine } from './statement-records.ts';

type Needs = Pick<Services, 'db'>;

/** Invoices and payouts decide on the amounts of their transactions. */
function hasOwnAmount(services: Needs, database: string, { invoice_id, landlord }: StoredTransaction): boolean {
  const entry = landlord && landlordEntries(services).get(database, landlord.entry);
  return !invoice_id && !(entry && isPayout(entry));
}

/** The amount with which a line pays the only transaction that it is linked to: the line's, if it was still open. */
export function amountPaid(
  services: Needs,
  database: string,
  line: StatementLine,
  transaction: StoredTransaction,
): number {
  const paid = toCents(line.value * signedValue({ ...transaction, value: 1 }, line.account));
  const isSameWay = paid * transaction.value >= 0;
  return paid && isSameWay && isOpen(transaction) && hasOwnAmount(services, database, transaction)
    ? paid
    : transaction.value;
}

/** Stores what a line hasn't paid as an open transaction, to which the next payment can be linked. */
export function leaveOpen(services: Needs, database: string, paid: StoredTransaction, value: number): void {
  const { db_id, code: _code, ...copied } = paid;
  const rest = writeTransaction(services, database, {
    ...copied,
    value,
    part_of: paid.part_of ?? db_id,
    paid: false,
    paid_at: null,
    lines: [],
    // The paid part keeps its own.
    unlinked: false,
    logs: [],
    landlord: null,
    repeat_type: 'unique',
    repeat_frequency: '',
    repeat_total: null,
    repeat_index: null,
    series: '',
    goes_on: null,
    // These codes pay the whole amount.
    qrcode: '',
    bar_code: '',
  });
  if (!paid.landlord) return;
  // A landlord is charged each part on the day of its payment.
  const entry = copyEntry(services, database, paid.landlord.entry, rest.db_id);
  changeTransaction(services, database, rest.db_id, { landlord: { ...paid.landlord, entry } });
}

/** Joins the open parts of a transaction, so that it is whole again after all links were undone, in any order. */
export function joinOpenParts(services: Needs, database: string, { db_id, part_of = db_id }: StoredTransaction): void {
  const records = transactionRecords(services);
  const whole = records.get(database, part_of);
  const [first, ...others] = [...(whole ? [whole] : []), ...records.all(database, { part_of })].filter(isOpen);
  if (!first || !others.length) return;
  const parts = [first, ...others];
  const value = sumMoney(parts.map((part) => part.value));
  // Each line from which a part was unlinked may have paid it.
  const unlinked =
    parts.some((part) => part.unlinked === true) ||
    parts.flatMap((part) => (Array.isArray(part.unlinked) ? part.unlinked : []));
  for (const other of others) {
    moveAttachments(services, database, other.db_id, first.db_id);
    removeTransaction(services, database, other.db_id);
  }
  changeTransaction(services, database, first.db_id, { value, unlinked });
}
