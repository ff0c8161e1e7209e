import { withAgreedCharges } from '#invoices/invoice-amounts';
import { isWithheldTax, priceBeforeTaxes } from '#invoices/nota-fiscal';
import { isManaged } from '#leases/item-kinds';
import { recountContract } from '#local/contracts/billed-terms';
import { entriesOfInvoice } from '#local/financial/landlords/landlord-book';
import { billAgain } from '#local/leases/lease-ending';
import type { Services } from '#local/services';
import {
  canCancelNotas,
  cancelNota,
  issueFor,
  moveFeeNotas,
  moveNota,
  notasOfInvoice,
} from './fiscal/nota-fiscal-records.ts';
import { tellInvoice } from './invoice-history.ts';
import { invoiceRecords, STANDING, type StoredInvoice } from './invoice-records.ts';
import { bookManagedBills, dropBills } from './managed-bills.ts';
import { dropEntries, hasLeft, rebookShares, releaseEntries } from './invoice-books.ts';
import { type InvoiceInput, renewSlip, withSlip } from './invoice-saving.ts';
import { settleIfCovered, settleIfFree } from './invoice-settling.ts';
import { sharesAfter, sharesOfDraft } from './invoice-shares.ts';
import { lacksPayout, passOnGuaranteed } from './onlending.ts';
import { raisePayouts } from './payout-changes.ts';
import { isBilledAtOnce, settleWithdrawn } from './replacing.ts';

/** True if a user may have deleted the payout of a guaranteed rent and paid by hand. */
const maybePaidByHand = (services: Services, database: string, invoice: StoredInvoice): boolean =>
  invoice.deducts_debts || (invoice.guaranteed && lacksPayout(services, database, invoice));

/**
 * Changes an open invoice, and the books, payouts, bills and notas fiscais that follow from it. With `returnsExcess`, the payer gets
 * back what was paid above a lower amount.
 */
export function changeInvoice(
  services: Services,
  database: string,
  before: StoredInvoice,
  draft: InvoiceInput,
  by: string,
  returnsExcess = false,
): StoredInvoice {
  const payments = withAgreedCharges(before);
  const shares = before.shares.length
    ? sharesAfter(services, database, before, draft.items)
    : sharesOfDraft(services, database, { ...draft, lease: before.lease });
  const invoice = services.db.transaction(() => {
    // An overdue invoice needs a slip that is due today. With a new due date, the slip is due then.
    const slipFor = draft.due_date === before.due_date ? renewSlip : withSlip;
    const deducts_debts = maybePaidByHand(services, database, before);
    const stored = invoiceRecords(services).update(database, before.db_id, {
      ...draft,
      ...shares,
      // Another payer hasn't received the invoice yet.
      ...(draft.payer !== before.payer && { first_payer: before.first_payer ?? before.payer, sent_at: null }),
      payments,
      deducts_debts,
    })!;
    const changed = slipFor(services, database, stored);
    const entries = entriesOfInvoice(services, database, before.db_id);
    rebookShares(services, database, changed, before);
    moveFeeNotas(services, database, entries, changed);
    passOnGuaranteed(services, database, changed);
    if (managed(before) !== managed(changed)) {
      dropBills(services, database, before);
      bookManagedBills(services, database, changed);
    }
    const billed = withNotas(services, database, changed, before);
    return payments.length
      ? settleIfCovered(services, database, billed, returnsExcess)
      : settleIfFree(services, database, billed);
  });
  tellInvoice(services, database, invoice, 'updated', by);
  return invoice;
}

/** Replaces the notas fiscais of an invoice whose payer or amounts have changed, if the city hall cancels the old ones. */
function withNotas(services: Services, database: string, invoice: StoredInvoice, before: StoredInvoice): StoredInvoice {
  const notas = notasOfInvoice(services, database, invoice);
  const billed = (of: StoredInvoice): string =>
    JSON.stringify(
      of.shares.length
        ? of.shares.map(({ contact, fee }) => [contact, fee])
        : [of.payer, priceBeforeTaxes(of.items), of.items.some(isWithheldTax)],
    );
  const isStale = billed(invoice) !== billed(before) && canCancelNotas(services, database);
  for (const nota of notas) {
    if (isStale) cancelNota(services, database, nota);
    else moveNota(services, database, nota, invoice);
  }
  const now = invoiceRecords(services).get(database, invoice.db_id)!;
  return notas.length && isBilledAtOnce(services, database, now) ? issueFor(services, database, now) : now;
}

/** The bills that the agency pays for the tenant, as a text to compare. */
const managed = ({ items, due_date }: StoredInvoice): string =>
  JSON.stringify(
    items
      .filter(isManaged)
      .map((item) => [
        item.description,
        item.value,
        item.due_date ?? due_date,
        item.contact?.name ?? '',
        item.bar_code ?? '',
        item.autopay_on_due_date ?? false,
      ]),
  );

/** Cancels or deletes an invoice, and removes what it has booked. */
export function withdraw(
  services: Services,
  database: string,
  before: StoredInvoice,
  status: 'canceled' | 'deleted',
  by: string,
): StoredInvoice {
  const { bank_slip: slip } = before;
  const bank_slip = slip?.status === 'registered' ? { ...slip, status: 'canceled' as const } : slip;
  const deducts_debts = maybePaidByHand(services, database, before);
  const wasPaidOut = deducts_debts || entriesOfInvoice(services, database, before.db_id).some(hasLeft);
  const invoice = services.db.transaction(() => {
    dropEntries(services, database, before);
    releaseEntries(services, database, before);
    dropBills(services, database, before);
    const after = invoiceRecords(services).update(database, before.db_id, { status, bank_slip, deducts_debts })!;
    if (!STANDING.includes(before.status)) return after;
    raisePayouts(services, database, before);
    settleWithdrawn(services, database, after, wasPaidOut);
    billAgain(services, database, before);
    if (before.contract) recountContract(services, database, before.contract);
    return invoiceRecords(services).get(database, before.db_id)!;
  });
  tellInvoice(services, database, invoice, status, by);
  return invoice;
}
