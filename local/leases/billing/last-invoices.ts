import { addDays, type Day, firstOfMonth, monthsBegun } from '#core/dates/day';
import { toCents } from '#core/money/money';
import { isManaged } from '#leases/item-kinds';
import { wasBilledElsewhere } from '#leases/last-day';
import type { Lease } from '#leases/lease';
import { chargedAt, dueAtEnd, fillLeaseItem, isMonthly, type LeaseItem } from '#leases/lease-item';
import { rentFor, wholeMonths } from '#leases/rent';
import type { BillsToPay } from './home-bills.ts';
import { billIn, type InvoicePeriod, isCut, type PeriodTerms } from './invoice-periods.ts';

/** A monthly item for the rest of a month whose bill is already paid: the landlords get back what they bore of it. */
export const withoutBill = (item: LeaseItem): LeaseItem =>
  isManaged(item) && isMonthly(item) ? { ...item, behavior: 'charge_tenant_and_onlend' } : item;

/**
 * The first day that the tenant has paid of a month before the lease was registered, if the next invoice is for the rest of
 * that month.
 */
export function paidElsewhereFrom(
  terms: Pick<PeriodTerms, 'start_at' | 'end_at'> & Pick<Lease, 'has_invoice' | 'in_progress'>,
  next: Pick<InvoicePeriod, 'start' | 'end'>,
): Day | undefined {
  const isPart = wholeMonths(next.start, next.end) === undefined && !isCut(terms, next);
  if (!wasBilledElsewhere(terms) || !isPart) return undefined;
  return [firstOfMonth(next.start), terms.start_at].sort()[1];
}

export const outsideText = (language: string): string =>
  language.startsWith('en') ? 'days outside the lease' : 'dias fora da locação';

export interface BillTerms {
  /** The tenant has paid the days from this one on to the agency, before the lease was registered. */
  paidFrom?: Day | undefined;
  /** If other invoices have charged the bill, the landlords get the tenant's part. */
  toPay?: BillsToPay | undefined;
}

/**
 * What a tenant who has the home only in this period is charged for an item. The agency pays a whole month's bill, so the
 * landlords bear its part for the other days.
 */
export function chargesBetween(
  item: LeaseItem,
  period: InvoicePeriod,
  language: string,
  { paidFrom = period.start, toPay }: BillTerms = {},
): LeaseItem[] {
  const { start, end: last } = period;
  const owed = dueAtEnd(item, start, last);
  const bill = billIn(item, period);
  const charge = { ...item, ...bill, start_date: null, recurrent: false, repeat_index: 1, repeat_total: 1 };
  const left = item.ongoing ? Infinity : item.repeat_total - item.repeat_index + 1;
  const months = isMonthly(item) && owed ? Math.min(monthsBegun(start, last), left) : 0;
  const bills = toPay && months && isManaged(item) && !item.bar_code ? toPay(item, start, last) : months;
  const billed = toCents(item.value * Math.min(bills, months));
  if (!isManaged(item) || !months || billed === owed) return [chargedAt(charge, owed)];
  if (billed < owed) {
    const { behavior } = withoutBill(item);
    return [...(billed ? [chargedAt(charge, billed)] : []), chargedAt({ ...charge, behavior }, toCents(owed - billed))];
  }
  const { landlords, charge_management_fee, include_in_dimob } = item;
  const spare = (days: string, value: number, behavior: LeaseItem['behavior']): LeaseItem[] => {
    const description = `${item.description}, ${days}`;
    const more = { landlords, charge_management_fee, include_in_dimob, covers: item.covers };
    return value ? [fillLeaseItem({ description, value: -value, behavior, ...more })] : [];
  };
  const inEnglish = language.startsWith('en');
  const before = paidFrom < start ? rentFor(item.value, paidFrom, addDays(start, -1)) : 0;
  const paidBefore = Math.min(before, toCents(billed - owed));
  return [
    chargedAt(charge, billed),
    ...spare(inEnglish ? 'days already charged' : 'dias já cobrados', paidBefore, 'credit_tenant'),
    ...spare(outsideText(language), toCents(billed - owed - paidBefore), 'credit_tenant_and_charge_landlord'),
  ];
}
