import { addDays, type Day, firstOfMonth, monthsBegun } from '#core/dates/day';
import { shareOut, sumMoney, toCents } from '#core/money/money';
import { isManaged } from '#leases/item-kinds';
import { wasBilledElsewhere } from '#leases/last-day';
import type { Lease } from '#leases/lease';
import { chargedAt, fillLeaseItem, dueAtEnd, isDueAtEnd, isMonthly, type LeaseItem } from '#leases/lease-item';
import { rentFor, wholeMonths } from '#leases/rent';
import type { Billed } from '#leases/wizard/terms/after-end';
import type { StoredLease } from '../lease-records.ts';
import type { BillsToPay } from './home-bills.ts';
import { billIn, type InvoicePeriod, isCut, type PeriodTerms } from './invoice-periods.ts';
import { rentBetween } from './readjustment.ts';
import { returnedItems } from './returned-items.ts';

/** The last day of a canceled lease. For a tenant who never moved in, it is the day before the lease. */
function lastDayOf({ termination, start_at }: StoredLease): Day | null {
  const [last, start] = [termination.move_out_date, start_at.slice(0, 10)];
  return last && last < start ? addDays(start, -1) : last;
}

/** The period that the last invoices of a canceled lease bill. */
export function lastPeriod(lease: StoredLease): { start: Day; end: Day } {
  const [start, end] = [lease.next_invoice_start_at ?? lease.start_at.slice(0, 10), lastDayOf(lease)];
  return { start: end && end < start ? end : start, end: end ?? start };
}

const isStayBilled = ({ vacation_rental_receipt_option: stay }: StoredLease): boolean =>
  stay.installments.some((part) => part.invoice_id);

/**
 * The items that a tenant still owes at the end. A stay's invoices have charged all but `fresh`, those that the user has just
 * added: they may return what guests who never came have paid for cleaning.
 */
export function itemsOwed(lease: StoredLease, fresh: readonly string[] = []): LeaseItem[] {
  const { items, termination, start_at } = lease;
  if (isStayBilled(lease)) return items.filter(({ description }) => fresh.includes(description));
  const neverMovedIn = !!termination.move_out_date && termination.move_out_date < start_at.slice(0, 10);
  return neverMovedIn ? [] : items.filter(isDueAtEnd);
}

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

export interface BillTerms {
  /** The tenant has paid the days from this one on to the agency, before the lease was registered. */
  paidFrom?: Day | undefined;
  /** If other invoices have charged the bill, the landlords get the tenant's part. */
  toPay?: BillsToPay | undefined;
  /** The earlier invoices of the lease. What the tenant has paid for days after the last one is returned. */
  invoices?: readonly Billed[];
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
    const more = { landlords, charge_management_fee, include_in_dimob };
    return value ? [fillLeaseItem({ description, value: -value, behavior, ...more })] : [];
  };
  const inEnglish = language.startsWith('en');
  const before = paidFrom < start ? rentFor(item.value, paidFrom, addDays(start, -1)) : 0;
  const paidBefore = Math.min(before, toCents(billed - owed));
  return [
    chargedAt(charge, billed),
    ...spare(inEnglish ? 'days already charged' : 'dias já cobrados', paidBefore, 'credit_tenant'),
    ...spare(
      inEnglish ? 'days outside the lease' : 'dias fora da locação',
      toCents(billed - owed - paidBefore),
      'credit_tenant_and_charge_landlord',
    ),
  ];
}

/** Reduces what is returned to the amount that the tenant gets back. */
function upTo(most: number, returned: readonly LeaseItem[]): LeaseItem[] {
  const values = returned.map((item) => item.value);
  if (-sumMoney(values) <= most) return [...returned];
  const parts = shareOut(-most, values);
  return returned.map((item, i) => chargedAt(item, parts[i]!));
}

/**
 * The content of one of the last invoices of a canceled lease. It charges what is owed for items, and the rest counts as
 * rent. If the agency reduced the total, first the rent and then the items are reduced.
 */
export function partOfEnd(
  lease: StoredLease,
  place: number,
  language = 'pt-BR',
  fresh: readonly string[] = [],
  bills?: BillTerms,
): { rent: number; items: LeaseItem[] } {
  const { termination, next_invoice_start_at: next } = lease;
  const parts = termination.installments.map((part) => part.value);
  const total = sumMoney(parts);
  const last = lastDayOf(lease);
  const start = next ?? lease.start_at.slice(0, 10);
  const until = (termination.calculate_proportional_days && last) || addDays(start, -1);
  const period = { start, end: until, due: termination.installments[place]!.due_date };
  const owed = itemsOwed(lease, fresh).flatMap((item) => chargesBetween(item, period, language, bills));
  const values = owed.map((item) => item.value);
  const isSettled = termination.calculate_proportional_days && last && lease.lease_type !== 'vacation_rental';
  const paid = isSettled ? returnedItems(lease.items, bills?.invoices ?? [], [last, start], language) : [];
  const returned = upTo(Math.max(toCents(sumMoney(values) - total), 0), paid);
  const rest = toCents(total - sumMoney(returned.map((item) => item.value)));
  // The landlords return rent that was paid for days after the tenant moved out.
  const paidAhead = termination.calculate_proportional_days && last && next && addDays(last, 1) < next;
  const least = paidAhead ? -rentBetween(lease, addDays(last, 1), addDays(next, -1), next) : 0;
  const rent = toCents(rest - sumMoney(values));
  const asked = rent < least && !isStayBilled(lease) ? shareOut(toCents(rest - least), values) : values;
  const settled = [...owed.map((item, i) => chargedAt(item, asked[i]!)), ...returned];
  // A single part charges all, also if credits bring it to zero.
  const weights = parts.length > 1 ? parts : [1];
  const own = settled.map((item) => chargedAt(item, shareOut(item.value, weights)[place]!));
  return { rent: toCents(parts[place]! - sumMoney(own.map((item) => item.value))), items: own };
}
