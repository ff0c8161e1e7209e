import { addDays, type Day, daysBetween } from '#core/dates/day';
import { sumMoney, toCents } from '#core/money/money';
import { type Invoice, type InvoiceItem, isDiscount, rentItemOf, sumsOfItems } from '#invoices/invoice';
import { isOwed } from '#invoices/invoice-choices';
import { concernsLandlords, isManaged, kindWithoutLandlords } from '../../item-kinds';
import type { Lease, VacationRentalInstallment } from '../../lease';
import { NextInvoiceOption } from '../../lease-enums';
import { fillLeaseItem, type LeaseItem } from '../../lease-item';
import { withItems } from '../charges/lease-items';
import { totalOf, withDaysOf } from './installments';
import { stands } from './items-at-end';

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

/** Whether the agency has paid a third party with the money for an item, or may have if the services don't say. */
const isSpent = ({ items, paid_bills }: Invoice, item: InvoiceItem): boolean =>
  isManaged(item) && (paid_bills?.includes(items.indexOf(item)) ?? true);

/** Returns what guests who never came have paid besides the nights, such as the cleaning, from whoever has the money. */
export const returnedExtras = (billed: readonly Invoice[]): LeaseItem[] =>
  billed
    .filter(({ status }) => status === 'paid')
    .flatMap((invoice) =>
      invoice.items.filter(
        (item) => item !== rentItemOf(invoice.items) && !isSpent(invoice, item) && !isDiscount(item),
      ),
    )
    .map((item) => {
      const value = -item.value;
      const ofLandlords = value < 0 ? 'credit_tenant_and_charge_landlord' : 'charge_tenant_and_onlend';
      return fillLeaseItem({
        description: `Devolução: ${item.description}`,
        value,
        behavior: concernsLandlords(item) ? ofLandlords : kindWithoutLandlords(value),
        charge_management_fee: item.charge_management_fee,
        include_in_dimob: item.include_in_dimob,
        landlords: item.landlords ?? [],
        action: 'POST',
      });
    });

/** What the guests of a canceled stay still owe for the cancellation. */
export const owedForEnd = ({ status, termination }: Lease): number =>
  status === 'canceled' ? totalOf(termination.installments.filter((part) => !part.invoice_id)) : 0;

/** Returns money to the guests of a canceled stay, minus what they still owe for the cancellation. */
function withRefund(stay: Lease, value: number, description: string, today: Day): Partial<Lease> {
  const { installments } = stay.termination;
  const open = installments.filter((part) => !part.invoice_id);
  const setOff = Math.min(owedForEnd(stay), -value);
  const rest = lowerParts(open, setOff).filter((part) => part.value);
  const termination = {
    ...stay.termination,
    installments: [...installments.filter((part) => part.invoice_id), ...rest],
  };
  if (rest.length) return { next_invoice: NextInvoiceOption.GenerateNow, termination };
  const words = setOff ? `${description}, descontado o valor da rescisão` : description;
  return withInstallment({ ...stay, termination }, toCents(setOff + value), words, today);
}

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
 * first. The rest was paid and becomes an invoice with a negative amount. Also returns the changed invoices, and what was
 * paid for the nights and extras that fall away.
 */
export function withFewerNights(
  stay: Lease,
  { before, after, value }: NightsChange,
  billed: readonly Invoice[],
  today: Day,
): { changes: Partial<Lease>; invoices: Invoice[]; refund: number } {
  const { vacation_rental_receipt_option: option, status } = stay;
  const unbilled = status === 'canceled' ? [] : option.installments.filter((part) => !part.invoice_id);
  const waiting = Math.min(-value, totalOf(unbilled));
  const open = billed.filter((invoice) => isOwed(invoice) && !invoice.payments.length).toReversed();
  const rents = open.map((invoice) => rentItemOf(invoice.items)?.value ?? 0);
  const left = lowered(rents, -value - waiting);
  const corrected = toCents(sumMoney(rents) - sumMoney(left));
  // Users may have lowered an invoice since the price was agreed.
  const others = billed.filter((invoice) => stands(invoice) && !open.includes(invoice));
  const received = sumMoney(others.map((invoice) => rentItemOf(invoice.items)?.value ?? 0));
  const paid = Math.max(Math.min(toCents(-value - waiting - corrected), received), 0);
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
  const extras = after ? [] : returnedExtras(billed);
  const refund = toCents(paid - totalOf(extras));
  const pay = status === 'canceled' ? withRefund : withInstallment;
  return {
    changes: {
      ...changes,
      ...(extras.length && { items: withItems(stay.items, ...extras) }),
      ...(refund && pay({ ...stay, ...changes }, -refund, `${nights(before - after)} a menos`, today)),
    },
    invoices: after
      ? open.flatMap((invoice, i) => (left[i] === rents[i] ? [] : withRent(invoice, left[i]!, stay)))
      : open.map((invoice) => ({ ...invoice, items: [], original_value: 0 })),
    refund,
  };
}
