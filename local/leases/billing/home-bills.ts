import { foldAccents } from '#core/texts/fold-accents';
import { addMonths, type Day, firstOfMonth, monthsBegun } from '#core/dates/day';
import { isCondominiumFee } from '#leases/item-kinds';
import type { LeaseItem } from '#leases/lease-item';
import type { Services } from '#local/services';
import { type ManagedBill, managedBills } from '../lease-hooks.ts';
import { leaseRecords, type StoredLease } from '../lease-records.ts';

/** How many of an item's monthly bills for the days from `start` to `last` the agency still has to pay. */
export type BillsToPay = (item: LeaseItem, start: Day, last: Day) => number;

/**
 * A name by which to compare the bills of a home. Users write "Condomínio" or "Taxa de condomínio", and "IPTU" or "IPTU 2027".
 */
export const billName = ({ description }: { description: string }): string =>
  isCondominiumFee({ description }) ? 'condominio' : foldAccents(description).replace(/\b20\d\d\b|[^a-z0-9]/g, '');

/**
 * A home has one bill for each month. An earlier invoice of the lease may have charged it, if that one ended within the month,
 * or an invoice of the home's previous or next tenants.
 */
export function billsToPay(
  services: Pick<Services, 'db' | 'documents'>,
  database: string,
  {
    db_id,
    continues,
    property_id,
    next_invoice_start_at: next,
  }: Pick<StoredLease, 'db_id' | 'continues' | 'property_id' | 'next_invoice_start_at'>,
): BillsToPay {
  const own = [db_id, continues ?? []].flat();
  return (item, start, last) => {
    const others = (property_id ? leaseRecords(services).all(database, { property: property_id }) : [])
      .filter((other) => lastDayOf(other) < start || other.start_at.slice(0, 10) > last)
      .map((other) => other.db_id);
    const earlier = (managedBills.get(services)?.(database, [...own, ...others]) ?? [])
      .filter((bill) => billName(bill) === billName(item))
      // What the lease has billed from its next invoice on was returned to the tenant. The bill is paid.
      .filter((bill) => !own.includes(bill.lease) || bill.start < start || (bill.isPaid && start >= (next ?? start)))
      .toSorted((one, other) => one.start.localeCompare(other.start));
    // Several last invoices for the same days share a bill.
    const periods = earlier.filter(({ start: from }, i) => from !== earlier[i - 1]?.start);
    const paid = periods.reduce<Day[]>((months, period) => [...months, ...monthsPaid(period, months)], []);
    return monthsPaid({ start, end: last }, paid).length;
  };
}

/**
 * The months whose bills an invoice pays, if others have paid those of the months `paid`. A period from the 10th to the 9th
 * has one bill, that of the month in which it begins.
 */
function monthsPaid({ start, end }: Pick<ManagedBill, 'start' | 'end'>, paid: readonly Day[]): Day[] {
  const first = firstOfMonth(start);
  return Array.from({ length: monthsBegun(first, end) }, (_, months) => addMonths(first, months))
    .filter((month) => !paid.includes(month))
    .slice(0, monthsBegun(start, end));
}

const lastDayOf = ({ termination, indeterminate, end_at }: StoredLease): Day =>
  termination.move_out_date ?? (indeterminate ? '9999-12-31' : end_at.slice(0, 10));
