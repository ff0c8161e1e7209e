/*
 * Prepares a lease's invoices for being counted anew when the lease ends, and applies the result
 * to each. Standing invoices are first handed out as plain views, each with a `recount` function
 * that tells the fee and taxes for a reduced set of items. `lowerInvoice` then takes the items
 * that remain and cancels the invoice, changes it, or only books its managed bills again.
 */
import type { Day } from '#core/dates/day';
import { sumMoney } from '#core/money/money';
import { type InvoiceItem, isDiscount, sumsOfItems } from '#invoices/invoice';
import { isWithholding } from '#leases/lease-item';
import { transactionsOfInvoice } from '#local/financial/cash-book';
import { isOpen as isOpenBill } from '#local/financial/transaction-records';
import type { StandingInvoice } from '#local/leases/billing/standing-invoice';
import type { Services } from '#local/services';
import { changeInvoice, withdraw } from './invoice-changes.ts';
import { earnsDiscount, feeOf, invoiceRecords, isOpen, STANDING, type StoredInvoice } from './invoice-records.ts';
import { bookManagedBills, dropBills, paidBills } from './managed-bills.ts';
import { sendAsAgreed } from './invoice-sending.ts';
import { sharesAfter } from './invoice-shares.ts';
import { withTaxes } from './withheld-taxes.ts';

/** The invoices that have to be counted anew if their lease ends. */
export const standingOf = (services: Services, database: string, lease: number): StandingInvoice[] =>
  invoiceRecords(services)
    .all(database, { lease, status: STANDING })
    .toSorted((one, other) => one.db_id - other.db_id)
    .map((invoice) => toStanding(services, database, invoice));

function toStanding(services: Services, database: string, invoice: StoredInvoice): StandingInvoice {
  const { db_id: id, code, due_date, items, original_value, payments } = invoice;
  const inTime = earnsDiscount(invoice);
  // Only an invoice with a negative value is a refund, so the cash book is read for no other. An
  // empty list must not count as open, although `every` would accept it.
  const refunds = original_value < 0 ? transactionsOfInvoice(services, database, id) : [];
  return {
    id,
    code,
    due_date,
    isOpen: isOpen(invoice),
    hasPayments: payments.length > 0,
    isOpenRefund: refunds.length > 0 && refunds.every(isOpenBill),
    // Tenants who paid late had no discount.
    items: items.filter((item) => isOpen(invoice) || inTime || !isDiscount(item)),
    paid_bills: [...paidBills(services, database, invoice, items).values()],
    // Taxes are worked out before the shares, because the shares are based on the items with their
    // taxes.
    recount: (kept) => {
      const draft = withTaxes(services, database, { ...invoice, items: kept }, invoice);
      const { shares } = sharesAfter(services, database, invoice, draft.items);
      return { fee: sumMoney(shares.map((share) => feeOf(share, inTime))), taxes: draft.items.filter(isWithholding) };
    },
  };
}

/** Lowers an open invoice because its lease ends, and sends it again. What was paid above the new amount goes back. */
export function lowerInvoice(
  services: Services,
  database: string,
  id: number,
  items: InvoiceItem[],
  end_at: Day,
  by: string,
): void {
  const before = invoiceRecords(services).get(database, id)!;
  // A settled invoice keeps its amounts and payments. Just its managed bills are dropped and
  // booked again for the items that remain.
  if (!isOpen(before) && before.payments.length) {
    dropBills(services, database, before);
    return bookManagedBills(services, database, { ...before, items });
  }
  if (!items.length && !before.payments.length) return void withdraw(services, database, before, 'canceled', by);
  const { payer, due_date, sent_at, start_at } = before;
  // An invoice with payments can't simply be canceled when no item remains. Its first item stays
  // at 0, so that after a part payment of 300 the whole 300 is above the new amount and goes back.
  const kept = items.length ? items : [{ ...before.items[0]!, value: 0 }];
  const draft = withTaxes(services, database, { ...{ payer, due_date }, items: kept }, before);
  const rent = kept.find(({ covers }) => covers && !covers.item);
  // The sums come from the draft's items, which include the recounted taxes. The end moves only if
  // the period had begun: a lease ending on 20 May shortens a period from 10 May, but one from 1
  // June keeps its end.
  const lowered = changeInvoice(
    services,
    database,
    before,
    {
      ...draft,
      ...sumsOfItems(draft.items),
      ...(rent && { description: rent.description }),
      ...(start_at && start_at <= end_at && { end_at }),
    },
    by,
    true,
  );
  // An invoice that was never sent stays unsent, and one that the lower amount has settled isn't
  // sent again.
  if (sent_at && isOpen(lowered)) sendAsAgreed(services, database, lowered);
}
