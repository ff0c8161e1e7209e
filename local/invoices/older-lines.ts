import { addDays, lastOfMonth } from '#core/dates/day';
import { pick } from '#core/utils/pick';
import { type InvoiceItem, rentItemOf } from '#invoices/invoice';
import { fillLeaseItem, isMonthly, isWithholding, type LeaseItem } from '#leases/lease-item';
import { isDebt } from '#local/leases/billing/items-charged';
import { billName } from '#local/leases/billing/home-bills';
import { coverageOf } from '#local/leases/billing/coverage';
import { nextDates } from '#local/leases/billing/next-invoice';
import { restOfMonth } from '#local/leases/billing/unbilled';
import { leaseRecords, type StoredLease } from '#local/leases/lease-records';
import type { Services } from '#local/services';
import { statesOf } from '#local/timeline/revisions';
import { invoiceRecords, STANDING, type StoredInvoice } from './invoice-records.ts';

/** Older invoices returned a part of a month's bill in lines of their own. */
const OTHER_DAYS =
  /, (dias (já cobrados|fora da locação|depois da saída)|days (already charged|outside the lease|after the move-out))$/;

/**
 * Says of the lines of invoices that were stored before lines named their days and items what they are for, and corrects what former
 * versions have stored. Each of these runs once.
 */
export function coverOlderLines(services: Services): void {
  // Storing a lease gives keys to its items.
  coverOnce(services, 'item-keys', undefined, (_, database, { db_id }) => {
    leaseRecords(services).update(database, db_id, {});
  });
  coverOnce(services, 'lines', false, coverLease);
  coverOnce(services, 'stay-lines', true, coverStay);
  coverOnce(services, 'recorded-stays', true, endRecordedStay);
  coverOnce(services, 'ended-leases', false, moveBeyondEnd);
}

function coverOnce(services: Services, upgrade: string, stay: boolean | undefined, cover: typeof coverLease): void {
  const { db, documents } = services;
  if (documents.get('upgrades', upgrade)) return;
  db.transaction(() => {
    for (const { id: database } of documents.find('parameters'))
      for (const lease of leaseRecords(services).all(database, { stay })) cover(services, database, lease);
    documents.set('upgrades', upgrade, { done: true });
  });
}

/** A former version has named other items on the invoices of stays. */
function coverStay(services: Services, database: string, { db_id, items }: StoredLease): void {
  const nameOf = ({ description }: Pick<LeaseItem, 'description'>): string =>
    billName({ description: description.replace(/, devolução$/, '') });
  for (const invoice of invoiceRecords(services).all(database, { lease: db_id, status: STANDING })) {
    const rent = rentItemOf(invoice.items);
    const isNamed = ({ id }: LeaseItem): boolean => invoice.items.some(({ covers }) => covers?.item?.id === id);
    // Several items may have the same description.
    const others = items.filter((item) => !isNamed(item));
    const lines = invoice.items.map((line) => {
      if (line === rent || items.some(({ id }) => id === line.covers?.item?.id)) return line;
      const { covers: _, ...own } = line;
      const item = others.find((one) => nameOf(one) === nameOf(line));
      if (!item) return own;
      others.splice(others.indexOf(item), 1);
      return { ...own, covers: pick(coverageOf(item, { start: '', end: '' }, true), ['item']) };
    });
    invoiceRecords(services).update(database, invoice.db_id, { items: lines });
  }
}

/** Stays that were entered as ended, for the record, were billed elsewhere. A former version hasn't stored this. */
function endRecordedStay(services: Services, database: string, stay: StoredLease): void {
  const { db_id, status, has_invoice, termination, end_at } = stay;
  if (status !== 'ended' || has_invoice || termination.move_out_date) return;
  const states = statesOf<StoredLease>(services, database, 'lease', db_id);
  // If the user has corrected the status meanwhile, the stay is billed here.
  if (states.length && states.every(({ state }) => state.status === 'ended'))
    leaseRecords(services).update(database, db_id, {
      termination: { ...termination, move_out_date: end_at.slice(0, 10) },
    });
}

/** A former version has let the next invoice of ended leases begin before or after the day that follows their last one. */
function moveBeyondEnd(services: Services, database: string, lease: StoredLease): void {
  const { db_id, status, termination, next_invoice_start_at } = lease;
  const last = termination.move_out_date;
  if (status !== 'ended' || !last || next_invoice_start_at === addDays(last, 1)) return;
  const billed = invoiceRecords(services)
    .all(database, { lease: db_id, status: STANDING })
    .flatMap(({ items }) => items.flatMap(({ covers, value }) => (value > 0 && !covers?.item && covers?.until) || []));
  // Otherwise the user has left the last days unbilled, or the lease had gone on after this day.
  if (billed.sort().at(-1) === last)
    leaseRecords(services).update(database, db_id, nextDates(lease, restOfMonth(lease, addDays(last, 1))));
}

function coverLease(services: Services, database: string, lease: StoredLease): void {
  const invoices = invoiceRecords(services).all(database, { lease: lease.db_id, status: STANDING }, ['due']);
  for (const [i, invoice] of invoices.entries())
    if (!invoice.items.some((line) => line.covers))
      invoiceRecords(services).update(database, invoice.db_id, {
        items: coveredLines(invoice, lease, invoices.length - i),
      });
  leaseRecords(services).update(database, lease.db_id, settledEnd(lease, invoices));
}

/** `back` is the number of invoices from this one on, by which the items have moved since. */
function coveredLines({ items, start_at, end_at }: StoredInvoice, lease: StoredLease, back: number): InvoiceItem[] {
  const [rent, next] = [rentItemOf(items), lease.next_invoice_start_at];
  if (!start_at || !end_at) return items;
  // Last invoices returned the days between the last one and the next invoice.
  const isReturn = !!rent && rent.value < 0 && !!next;
  const days = isReturn ? { from: addDays(end_at, 1), until: addDays(next, -1) } : { from: start_at, until: end_at };
  return items.map((line) => {
    if (line === rent) return { ...line, covers: days };
    if (isWithholding(line)) return line;
    const name = billName({ description: line.description.replace(OTHER_DAYS, '') });
    const item = lease.items.find((one) => billName(one) === name);
    const { id = name, value: each = line.value, repeat_total: of = 1, repeat_index = 1 } = item ?? {};
    const monthly = isMonthly(
      fillLeaseItem({ ...line, ...(item && { monthly: item.monthly }), recurrent: !!item?.recurrent }),
    );
    const part = Math.max(repeat_index - back, 1);
    return { ...line, covers: { ...(monthly && days), item: { id, each, part, of, ends: !item } } };
  });
}

/** Last invoices have charged all debts and all days up to the last one, which leases didn't say themselves. */
function settledEnd(lease: StoredLease, invoices: readonly StoredInvoice[]): Partial<StoredLease> {
  const { status, termination, items } = lease;
  const { move_out_date: last, installments, calculate_proportional_days: byDays } = termination;
  const isBilled = installments.some((part) => invoices.some(({ db_id }) => String(db_id) === part.invoice_id));
  if (status !== 'canceled' || !isBilled || !last) return {};
  const next = addDays(last, 1);
  return {
    items: items.filter((item) => !isDebt(item)),
    ...(byDays && { next_invoice_start_at: next, next_invoice_end_at: lastOfMonth(next) }),
  };
}
