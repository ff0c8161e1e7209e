import { addDays, type Day, daysBetween } from '#core/dates/day';
import { shareOut, sumMoney, toCents } from '#core/money/money';
import { fillInvoiceItem, type InvoiceItem, rentItemOf } from '#invoices/invoice';
import type { VacationRentalInstallment } from '#leases/lease';
import type { LeaseItem } from '#leases/lease-item';
import { chargedAt } from './items-charged.ts';
import { agencyDay } from '#local/settings/agency-day';
import type { StoredLease } from '../lease-records.ts';
import { coverageOf } from './coverage.ts';
import { feePercentOf } from './next-invoice.ts';
import { correction, type EndTerms, lostBy, type Settlement, type StandingInvoice } from './settlement.ts';

/** The part of the price that guests owe who leave on the day `last`. */
function partOwed({ start_at, end_at }: StoredLease, last: Day): number {
  const [start, end] = [start_at.slice(0, 10), end_at.slice(0, 10)];
  return Math.min(Math.max(daysBetween(start, last), 0) / Math.max(daysBetween(start, end), 1), 1);
}

/** Bills that the agency has already paid. Guests who never came still owe them. */
const spentOn = ({ items, paid_bills }: StandingInvoice): InvoiceItem[] =>
  items.filter((item) => paid_bills.includes(item));

/**
 * Settles a stay. It has a price and not days: what was billed beyond the price is taken off open invoices, the last one
 * first, and then goes back to the guests. Those who leave early pay for the nights that they have stayed, unless the full
 * price was agreed (`byDays` is off). Those who never came also get back what they paid for other items.
 */
export function settleStay(stay: StoredLease, all: readonly StandingInvoice[], end?: EndTerms): Settlement {
  const owed = end ? partOwed(stay, end.last) : 1;
  const isCounted = !end || end.byDays;
  const invoices = all.filter((one) => !one.isOpenRefund && (isCounted || one.isOpen));
  const price = isCounted || !owed ? toCents(stay.value * owed) : stay.value;
  const billed = sumMoney(invoices.map(({ items }) => rentItemOf(items)?.value));
  let excess = Math.max(toCents(billed - price), 0);
  const open: Settlement['open'] = all.flatMap((invoice) => (invoice.isOpenRefund ? { invoice, items: [] } : []));
  const paid = new Map<StandingInvoice, InvoiceItem[]>();
  for (const invoice of [
    ...invoices.filter(({ isOpen }) => !isOpen),
    ...invoices.filter(({ isOpen }) => isOpen),
  ].toReversed()) {
    const rent = rentItemOf(invoice.items);
    const less = Math.min(Math.max(rent?.value ?? 0, 0), excess);
    excess = toCents(excess - less);
    if (!less && owed) continue;
    const value = toCents((rent?.value ?? 0) - less);
    const others = owed ? invoice.items.filter((item) => item !== rent) : spentOn(invoice);
    const items = value ? [{ ...rent!, value }, ...others] : others;
    if (!invoice.isOpen) paid.set(invoice, items);
    if (invoice.isOpen || !owed) open.push({ invoice, items });
  }
  const back = [...paid].flatMap(([{ items }, kept]) =>
    items.filter((item) => item !== rentItemOf(items) && !kept.includes(item)),
  );
  const refund = [...paid].flatMap(([{ items }, kept]) => [rentItemOf(items)?.value, -(rentItemOf(kept)?.value ?? 0)]);
  const value = toCents((end?.byDays ? Math.max(toCents(price - billed), 0) : 0) - sumMoney(refund));
  const lost = lostBy([...paid]);
  return {
    ...{ open, period: { start: stay.start_at.slice(0, 10), end: stay.end_at.slice(0, 10) }, taxes: [] },
    rents: value ? [fillInvoiceItem({ value, behavior: 'charge_tenant_and_onlend', charge_management_fee: true })] : [],
    items: [
      ...back.map((item) => correction(item, -item.value, 'devolução')),
      ...(end?.byDays && owed ? unbilledItems(stay, invoices) : []),
    ],
    fee: lost.fee ? { percent: 0, amount: -lost.fee } : { percent: feePercentOf(stay), amount: 0 },
    left: end ? (owed ? {} : unusedStay(stay, invoices)) : withPrice(stay, invoices),
  };
}

/** What the invoices of a stay haven't charged of its items. */
const unbilledItems = ({ items }: StoredLease, invoices: readonly StandingInvoice[]): LeaseItem[] =>
  items.flatMap((item) => {
    const lines = invoices.flatMap((invoice) => invoice.items.filter(({ covers }) => covers?.item?.id === item.id));
    const value = sumMoney([item.value, ...lines.map((line) => -line.value)]);
    return value ? { ...chargedAt(item, value), covers: { item: coverageOf(item, NO_DAYS, true).item! } } : [];
  });
const NO_DAYS = { start: '', end: '' };

/** All is billed again if the guests come after all, but for the bills that they have paid. */
function unusedStay(stay: StoredLease, invoices: readonly StandingInvoice[]): Partial<StoredLease> {
  const spent = invoices.flatMap(spentOn).map(({ covers }) => covers?.item?.id);
  const option = stay.vacation_rental_receipt_option;
  const installments = option.installments.map((part) => ({ ...part, invoice_id: null }));
  return {
    items: stay.items.filter(({ id }) => !spent.includes(id)),
    vacation_rental_receipt_option: { ...option, installments },
  };
}

/** The installments that add up to the price: those that are billed, and others for the rest. */
function withPrice(stay: StoredLease, invoices: readonly StandingInvoice[]): Partial<StoredLease> {
  const option = stay.vacation_rental_receipt_option;
  const bills = invoices.flatMap(({ id, due_date, items }) => {
    const { value = 0, description = '' } = rentItemOf(items) ?? {};
    return value > 0 ? { value, due_date, description, invoice_id: String(id) } : [];
  });
  const billed = Math.min(sumMoney(invoices.map(({ items }) => rentItemOf(items)?.value)), stay.value);
  const open = option.installments.filter((part) => !part.invoice_id);
  const rest = toCents(stay.value - billed);
  const more = { value: rest, due_date: addDays(agencyDay(), 1), description: '', invoice_id: null };
  const installments = [...withTotal(bills, billed), ...withTotal(rest && !open.length ? [more] : open, rest)];
  return { vacation_rental_receipt_option: { ...option, installments } };
}

/** Installments with another total. Those without an amount fall away. */
function withTotal(parts: readonly VacationRentalInstallment[], total: number): VacationRentalInstallment[] {
  const values = parts.map((part) => part.value);
  const shares = sumMoney(values) === total ? values : shareOut(total, values);
  return parts.flatMap((part, i) => (shares[i] ? { ...part, value: shares[i]! } : []));
}
