import { addMonths, type Day, firstOfMonth, lastOfMonth } from '#core/dates/day';
import type { LeaseItem } from '#leases/lease-item';
import type { Services } from '#local/services';
import { billedPeriods } from '../lease-hooks.ts';
import { leaseRecords, type StoredLease } from '../lease-records.ts';

/** How many of the monthly bills of an item from the day `start` to the day `last` are already paid. */
export type PaidBills = (item: LeaseItem, start: Day, last: Day) => number;

/**
 * Counts the bills that the agency pays with the invoices of the home's previous or next tenants: a home has one bill
 * for the month in which its tenants change.
 */
export function billsPaidByOthers(
  services: Pick<Services, 'db' | 'documents'>,
  database: string,
  { db_id, property_id }: Pick<StoredLease, 'db_id' | 'property_id'>,
): PaidBills {
  return ({ description }, start, last) => {
    if (!property_id) return 0;
    const others = leaseRecords(services)
      .all(database, { property: property_id })
      .filter((other) => other.db_id !== db_id && (lastDayOf(other) < start || other.start_at.slice(0, 10) > last))
      .map((other) => other.db_id);
    const billed = others.length ? (billedPeriods.get(services)?.(database, others, description) ?? []) : [];
    let paid = 0;
    for (let month = firstOfMonth(start); month <= last; month = addMonths(month, 1))
      if (billed.some((period) => period.start <= lastOfMonth(month) && period.end >= month)) paid++;
    return paid;
  };
}

const lastDayOf = ({ termination, indeterminate, end_at }: StoredLease): Day =>
  termination.move_out_date ?? (indeterminate ? '9999-12-31' : end_at.slice(0, 10));
