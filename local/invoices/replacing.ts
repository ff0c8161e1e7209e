import { isPayout } from '#financial/landlords/entry-kinds';
import { removeLandlordEntry, entriesOfInvoice } from '#local/financial/landlords/landlord-book';
import { contractRecords } from '#local/contracts/contract-records';
import type { Services } from '#local/services';
import { canCancelNotas, cancelNota, issueFor, moveNota, notasOfInvoice } from './fiscal/nota-fiscal-records.ts';
import { invoiceRecords, isOpen, STANDING, type StoredInvoice } from './invoice-records.ts';
import { bookManagedBills, dropBills, movePaidBills } from './managed-bills.ts';
import { hasLeft, moveDebits, takeOverPayouts } from './invoice-books.ts';
import { passOn } from './onlending.ts';

/** Other invoices for the same period that are copies of this one, or of which this one is a copy. */
export function copiesOf(
  services: Services,
  database: string,
  { db_id, copy_of: first = db_id, start_at, end_at }: StoredInvoice,
): StoredInvoice[] {
  const records = invoiceRecords(services);
  return [records.get(database, first) ?? [], ...records.all(database, { copy_of: first })]
    .flat()
    .filter((one) => one.db_id !== db_id && one.start_at === start_at && one.end_at === end_at);
}

/**
 * Whether the nota fiscal is issued with the invoice, and not with its payment. The fee on a rent is only earned then,
 * contracts have a setting, and a copy may still replace an open invoice that has one.
 */
export function isBilledAtOnce(
  services: Services,
  database: string,
  { lease, contract }: StoredInvoice,
  copied?: StoredInvoice,
): boolean {
  if (lease || (copied?.nota_fiscal_key && isOpen(copied))) return false;
  return !contract || !!contractRecords(services).get(database, contract.db_id)?.send_nota_fiscal_in_invoice_create;
}

/**
 * Moves payouts, debits, paid bills and notas fiscais of a withdrawn invoice to the one that replaces it. Returns whether
 * its landlords have debits.
 */
function takeOver(services: Services, database: string, from: StoredInvoice, to: StoredInvoice): boolean {
  const hasDebits = moveDebits(services, database, from, to);
  if (to.guaranteed) takeOverPayouts(services, database, from, to);
  if (movePaidBills(services, database, from, to)) {
    dropBills(services, database, to);
    bookManagedBills(services, database, to);
  }
  if (!to.nota_fiscal_key)
    for (const nota of notasOfInvoice(services, database, from)) moveNota(services, database, nota, to);
  return hasDebits;
}

/** Lets a new copy take over what was paid and issued for the invoices that it replaces. */
export function replaceWithdrawn(services: Services, database: string, copy: StoredInvoice): StoredInvoice {
  for (const former of copiesOf(services, database, copy))
    if (!STANDING.includes(former.status)) takeOver(services, database, former, copy);
  return invoiceRecords(services).get(database, copy.db_id)!;
}

/** Cancels the notas fiscais of a withdrawn invoice, and settles its copies as if they had been made afterwards. */
export function settleWithdrawn(
  services: Services,
  database: string,
  withdrawn: StoredInvoice,
  wasPaidOut: boolean,
): void {
  if (canCancelNotas(services, database))
    for (const nota of notasOfInvoice(services, database, withdrawn)) cancelNota(services, database, nota);
  for (const copy of copiesOf(services, database, withdrawn)) {
    if (!STANDING.includes(copy.status)) continue;
    const hasDebits = takeOver(services, database, withdrawn, copy);
    const now = invoiceRecords(services).get(database, copy.db_id)!;
    if (isBilledAtOnce(services, database, now)) issueFor(services, database, now);
    if (wasPaidOut || hasDebits) payOutLess(services, database, copy, withdrawn.deducts_debts || copy.deducts_debts);
  }
}

/** Books the waiting payouts of a copy again, minus what its landlords have already received. */
function payOutLess(services: Services, database: string, { db_id }: StoredInvoice, deducts_debts = false): void {
  const invoice = invoiceRecords(services).update(database, db_id, { deducts_debts })!;
  const waiting = entriesOfInvoice(services, database, db_id).filter((entry) => isPayout(entry) && !hasLeft(entry));
  for (const payout of waiting) removeLandlordEntry(services, database, payout.db_id);
  if (waiting.length) passOn(services, database, invoice, waiting[0]!.paid_at);
}
