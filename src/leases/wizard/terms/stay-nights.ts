import { addDays, type Day, daysBetween } from '#core/dates/day';
import { sumMoney, toCents } from '#core/money/money';
import { type Invoice, rentItemOf, sumsOfItems } from '#invoices/invoice';
import { isOwed } from '#invoices/invoice-choices';
import type { Lease, VacationRentalInstallment } from '../../lease';
import { NextInvoiceOption } from '../../lease-enums';
import { totalOf, withDaysOf } from './installments';

type Installment = VacationRentalInstallment;

/** The nights that guests stay. Those of a canceled stay end when the guests leave. */
export function nightsOf({ start_at, end_at, status, termination }: Lease): number {
  const [start, end] = [start_at.slice(0, 10), end_at.slice(0, 10)];
  const left = status === 'canceled' ? termination.move_out_date : null;
  return Math.max(daysBetween(start, left && left < end ? left : end), left ? 0 : 1);
}

export interface NightsChange {
  before: number;
  after: number;
  /** What the guests owe for the added nights; negative for what they get back. */
  value: number;
}

/** What another number of nights costs, if the price of the stay hasn't followed it. */
export function nightsChange(stay: Lease, opened: Lease): NightsChange | undefined {
  if (stay.lease_type !== 'vacation_rental' || !opened.db_id || stay.value !== opened.value) return undefined;
  const [before, after] = [nightsOf(opened), nightsOf(stay)];
  // The invoices of a stay that was canceled before it began are canceled, too: it is billed again as a whole.
  if (!before || before === after) return undefined;
  const price = after && Math.max(toCents(stay.value + (after - before) * stay.daily_value), 0);
  const billed = stay.vacation_rental_receipt_option.installments.filter((part) => part.invoice_id);
  // The open installments of a canceled stay are never billed.
  const value = toCents(price - (stay.status === 'canceled' ? totalOf(billed) : stay.value));
  return value ? { before, after, value } : undefined;
}

const nights = (count: number): string => (count === 1 ? '1 diária' : `${count} diárias`);

/** Adds an installment that is billed at once. A negative one returns money that the guests have paid. */
function withInstallment(stay: Lease, value: number, description: string, today: Day): Partial<Lease> {
  const { vacation_rental_receipt_option: option, termination, items } = stay;
  const added: Installment = { value, due_date: addDays(today, 1), description, invoice_id: null };
  const next_invoice = NextInvoiceOption.GenerateNow;
  if (stay.status === 'canceled')
    return { next_invoice, termination: { ...termination, installments: [...termination.installments, added] } };
  const { length } = option.installments;
  return {
    next_invoice,
    vacation_rental_receipt_option: { ...option, installments: [...option.installments, added] },
    value: toCents(stay.value + value),
    // The earlier installments charge all items.
    items: items.map((item) => (item.repeat_total > length ? { ...item, repeat_total: length } : item)),
  };
}

export const withMoreNights = (stay: Lease, { before, after, value }: NightsChange, today: Day): Partial<Lease> =>
  withInstallment(stay, value, after > before ? `${nights(after - before)} a mais` : nights(after), today);

/** Takes an amount off the last values first. Returns what remains of each. */
function lowered(values: readonly number[], amount: number): number[] {
  let left = amount;
  const remaining = values.toReversed().map((value) => {
    const part = Math.min(value, left);
    left = toCents(left - part);
    return toCents(value - part);
  });
  return remaining.toReversed();
}

const lowerParts = (parts: readonly Installment[], amount: number): Installment[] => {
  const values = lowered(
    parts.map((part) => part.value),
    amount,
  );
  return parts.map((part, i) => ({ ...part, value: values[i]! }));
};

/** What the guests have paid besides the nights, such as the cleaning. */
export const paidExtras = (billed: readonly Invoice[]): number =>
  sumMoney(
    billed
      .filter(({ status, original_value }) => status === 'paid' && original_value > 0)
      .map((invoice) => invoice.original_value - (rentItemOf(invoice.items)?.value ?? 0)),
  );

/** The invoice with a lower rent, for the nights that the guests stay now. Without an amount it is to be canceled. */
function withRent(invoice: Invoice, value: number, stay: Lease): Invoice {
  const rent = rentItemOf(invoice.items);
  const items = invoice.items
    .map((item) => (item === rent ? { ...item, value, description: withDaysOf(stay, item.description) } : item))
    .filter((item) => item.value);
  return { ...invoice, description: withDaysOf(stay, invoice.description), items, ...sumsOfItems(items) };
}

/**
 * Returns the price of nights that fall away: first from what isn't billed yet, then from unpaid invoices, the last one
 * first. The rest was paid and becomes an invoice with a negative amount. Also returns the changed invoices.
 */
export function withFewerNights(
  stay: Lease,
  { before, after, value }: NightsChange,
  billed: readonly Invoice[],
  today: Day,
): { changes: Partial<Lease>; invoices: Invoice[] } {
  const { vacation_rental_receipt_option: option, status } = stay;
  const unbilled = status === 'canceled' ? [] : option.installments.filter((part) => !part.invoice_id);
  const waiting = Math.min(-value, totalOf(unbilled));
  const open = billed.filter((invoice) => isOwed(invoice) && !invoice.payments.length).toReversed();
  const rents = open.map((invoice) => rentItemOf(invoice.items)?.value ?? 0);
  const left = lowered(rents, -value - waiting);
  const corrected = toCents(sumMoney(rents) - sumMoney(left));
  const paid = toCents(-value - waiting - corrected);
  const installments = [
    ...lowerParts(
      option.installments.filter((part) => !unbilled.includes(part)),
      corrected,
    ),
    ...lowerParts(unbilled, waiting).filter((part) => part.value),
  ];
  const lower = { value: totalOf(installments), vacation_rental_receipt_option: { ...option, installments } };
  // If a stay that was canceled before it began takes place after all, it has its former price.
  const changes = after ? lower : {};
  return {
    changes: {
      ...changes,
      ...(paid && withInstallment({ ...stay, ...changes }, -paid, `${nights(before - after)} a menos`, today)),
    },
    invoices: after
      ? open.flatMap((invoice, i) => (left[i] === rents[i] ? [] : withRent(invoice, left[i]!, stay)))
      : open.map((invoice) => ({ ...invoice, items: [], original_value: 0 })),
  };
}
