import { addDays, addMonths, type Day, firstOfMonth, monthsBegun } from '#core/dates/day';
import { toCents } from '#core/money/money';
import { fillInvoiceItem, type InvoiceItem } from '#invoices/invoice';
import { isManaged, itemKinds, kindWithoutLandlords } from '#leases/item-kinds';
import { wasBilledElsewhere } from '#leases/has-run';
import type { Lease } from '#leases/lease';
import { fillLeaseItem, isMonthly, isWithholding, type LeaseItem } from '#leases/lease-item';
import type { BillsToPay } from './home-bills.ts';
import { billIn, type InvoicePeriod, isCut, type PeriodTerms } from './invoice-periods.ts';
import { rentFor, wholeMonths } from './rent.ts';

/**
 * The items as an invoice charges them. Monthly items cost only a part in the months in which the tenant moves in or out.
 * But if they are agreed for a number of invoices, the first one costs as much as the others. If a lease that was to end
 * within a month goes on, the rest of that month costs the other part. The month's bill is already paid, so the landlords
 * get back what they bore of it.
 */
export function itemsCharged(
  items: readonly LeaseItem[],
  terms: PeriodTerms & Pick<Lease, 'has_invoice' | 'in_progress'>,
  period: InvoicePeriod,
  language: string,
  toPay?: BillsToPay,
): LeaseItem[] {
  const { start, end, due } = period;
  if (wholeMonths(start, end) !== undefined)
    return items.map((item) =>
      isManaged(item) && !item.bar_code && toPay?.(item, start, end) === 0 ? withoutBill(item) : item,
    );
  const movesOut = isCut(terms, period);
  const movesIn = !terms.has_invoice || start === terms.start_at;
  const paidFrom = paidElsewhereFrom(terms, period);
  return items.flatMap((item) => {
    if (!isMonthly(item) || (item.start_date ?? '') > due) return item;
    if (movesIn && !movesOut && !item.ongoing) return item;
    if (movesIn || movesOut) return chargesBetween(item, period, language, { paidFrom, toPay });
    if (item.bar_code) return item;
    return chargedAt(withoutBill(item), chargedFor(item, start, end));
  });
}

/** The part of an item that hasn't been billed yet. */
export const restOf = ({
  value,
  recurrent,
  repeat_total = 1,
  repeat_index = 1,
}: Pick<LeaseItem, 'value'> & Partial<LeaseItem>): number =>
  toCents(value * (recurrent ? Math.max(repeat_total - repeat_index + 1, 0) : 1));

/** Whether the rest of an item is owed when the lease ends, also if all rent is billed. */
export const isDebt = (item: LeaseItem): boolean => !isWithholding(item) && !isMonthly(item);

/**
 * Whether these days are in the last of the months for which an item was agreed, as for a hired bond. It costs a whole month, so that
 * a lease that lasts as agreed pays for all of them.
 */
export const isLastMonth = (item: LeaseItem, start: Day, end: Day): boolean =>
  !!item.monthly && item.ongoing === false && monthsBegun(start, end) > item.repeat_total - item.repeat_index;

/** What an item charges for the days from `start` to `end`, like rent. Debts aren't divided by days. */
export function chargedFor(item: LeaseItem, start: Day, end: Day): number {
  if (!isMonthly(item)) return item.value;
  const [charge, rest] = [start <= end ? rentFor(item.value, start, end) : 0, restOf(item)];
  const isPart = item.ongoing || Math.abs(charge) < Math.abs(rest);
  return isPart && !isLastMonth(item, start, end) ? charge : rest;
}

/** What a tenant who leaves on the day `last` owes for an item, if the lease is billed up to the day before `start`. */
export function dueAtEnd(item: LeaseItem, start: Day, last: Day): number {
  if (!isMonthly(item)) return restOf(item);
  // The last month would be due within a month, so an amount that begins later never concerned this tenant.
  const beginsLater = (item.start_date ?? '') > addMonths(last, 1);
  return beginsLater ? 0 : chargedFor(item, start, last);
}

/**
 * The item as an invoice charges it. A bill isn't paid automatically if the invoice charges only a part of it, or more.
 */
export const chargedAt = <T extends Pick<LeaseItem, 'value' | 'autopay_on_due_date'>>(item: T, value: number): T => ({
  ...item,
  value,
  autopay_on_due_date: item.autopay_on_due_date && value === item.value,
});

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

type Line = Pick<
  LeaseItem,
  'description' | 'value' | 'behavior' | 'charge_management_fee' | 'include_in_dimob' | 'covers'
> & {
  landlords?: string[];
};

/** A line that makes up for a part of another one. The landlords bear that of a bill. */
export function correction(line: Line, value: number, reason: string): InvoiceItem {
  const { landlords, charge_management_fee, include_in_dimob, covers } = line;
  const ofLandlords = value < 0 ? 'credit_tenant_and_charge_landlord' : 'charge_tenant_and_onlend';
  return fillInvoiceItem({
    description: `${line.description}, ${reason}`,
    value,
    charge_management_fee,
    include_in_dimob,
    behavior: itemKinds[line.behavior].party === 'agency' ? kindWithoutLandlords(value) : ofLandlords,
    ...(landlords && { landlords }),
    ...(covers && { covers }),
  });
}

/**
 * The lines for a bill of which the tenant owes only a part. The agency pays it for whole months, so the landlords bear the days
 * without a tenant.
 */
export function shareBill<T extends Line>(bill: T, owed: number, language: string): (T | InvoiceItem)[] {
  const rest = toCents(owed - bill.value);
  const reason = language.startsWith('en') ? 'days outside the lease' : 'dias fora da locação';
  return [...(bill.value ? [bill] : []), ...(rest ? [correction(bill, rest, reason)] : [])];
}

export interface BillTerms {
  /** The tenant has paid the days from this one on to the agency, before the lease was registered. */
  paidFrom?: Day | undefined;
  /** If other invoices have charged the bill, the landlords get the tenant's part. */
  toPay?: BillsToPay | undefined;
}

/** What a tenant who has the home only in this period is charged for an item. */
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
  const before = paidFrom < start ? rentFor(item.value, paidFrom, addDays(start, -1)) : 0;
  const paidBefore = Math.min(before, toCents(billed - owed));
  const reason = language.startsWith('en') ? 'days already charged' : 'dias já cobrados';
  const [whole, ...outside] = shareBill(chargedAt(charge, billed), toCents(owed + paidBefore), language);
  const already = paidBefore ? [correction({ ...item, behavior: 'charge_tenant' }, -paidBefore, reason)] : [];
  return [whole!, ...already, ...outside].map((line) => fillLeaseItem(line));
}
