import { addDays, type Day, daysBetween } from '#core/dates/day';
import { percentOf, sumMoney, toCents } from '#core/money/money';
import { fillInvoiceItem, type InvoiceItem, rentItemOf } from '#invoices/invoice';
import { isManaged } from '#leases/item-kinds';
import { isStaySettled } from '#leases/has-run';
import type { LeaseItem } from '#leases/lease-item';
import { dayOf, type VacationRentalInstallment } from '#leases/lease';
import { totalOf, withTotal } from '#leases/stay-installments';
import { agencyDay } from '#local/settings/agency-day';
import { sayIn } from '#local/settings/starting-words';
import type { StoredLease } from '../lease-records.ts';
import { isAdded } from './agreed-stay.ts';
import { coverageOf } from './coverage.ts';
import type { FeeTerms } from './landlord-shares.ts';
import { chargedAt, correction } from './items-charged.ts';
import { feePercentOf } from './next-invoice.ts';
import { returnedFeeAndTaxes } from './returned-lines.ts';
import type { EndTerms, Settlement } from './settlement.ts';
import type { StandingInvoice } from './standing-invoice.ts';

/** The part of the price that guests owe who leave on the day `last`. */
function partOwed({ start_at, end_at, agreed }: StoredLease, last: Day): number {
  const [start, end] = [dayOf(start_at), dayOf(agreed?.end_at ?? end_at)];
  return Math.min(Math.max(daysBetween(start, last), 0) / Math.max(daysBetween(start, end), 1), 1);
}

/** A line of an invoice, and what it charges: '' for the price, or the key of an item. Lines that users have written have none. */
interface Charge {
  of: string | undefined;
  line: InvoiceItem;
  invoice: StandingInvoice;
}

function chargesOn(invoice: StandingInvoice): Charge[] {
  const rent = rentItemOf(invoice.items.filter(({ covers }) => !covers?.item));
  return invoice.items.map((line) => ({ of: line === rent ? '' : line.covers?.item?.id, line, invoice }));
}

const sumOf = (charges: readonly Charge[]): number => sumMoney(charges.map(({ line }) => line.value));

/** What the guests owe of the price or of an item that was `billed` so far. */
function owedOf(stay: StoredLease, of: string | undefined, billed: readonly Charge[], end?: EndTerms): number {
  const isCounted = !end || end.byDays;
  const part = end?.byDays ? partOwed(stay, end.last) : 1;
  if (of === '') return isCounted ? toCents(stay.value * part) : Math.min(stay.value, sumOf(billed));
  const item = stay.items.find(({ id }) => id === of);
  if (item && isAdded(stay, of)) return item.value;
  if (!part || (of && !item)) return sumOf(billed.filter(({ invoice, line }) => invoice.paid_bills.includes(line)));
  // Users may have raised the amount on the invoice.
  return item && isCounted && Math.abs(item.value) > Math.abs(sumOf(billed)) ? item.value : sumOf(billed);
}

interface Difference {
  /** What lines have charged too much. */
  excess: ReadonlyMap<InvoiceItem, number>;
  /** What nothing has charged of the price ('') and the items. */
  missing: ReadonlyMap<string | undefined, number>;
}

/** Compares the invoices with what the guests owe. The excess is taken off the first of these charges. */
function compare(stay: StoredLease, charges: readonly Charge[], end?: EndTerms): Difference {
  const [excess, missing] = [new Map<InvoiceItem, number>(), new Map<string | undefined, number>()];
  for (const of of new Set(['', ...stay.items.map(({ id }) => id), ...charges.map((charge) => charge.of)])) {
    const billed = charges.filter((charge) => charge.of === of);
    const owed = owedOf(stay, of, billed, end);
    // Credits are negative.
    const sign = Math.sign(owed || sumOf(billed));
    let rest = toCents((sumOf(billed) - owed) * sign);
    if (rest < 0) missing.set(of, -rest * sign);
    for (const { line } of billed) {
      const value = Math.min(line.value * sign, rest);
      if (value <= 0) continue;
      excess.set(line, value * sign);
      rest = toCents(rest - value);
    }
  }
  return { excess, missing };
}

/**
 * Settles a stay, which has a price instead of days. What was billed beyond what the guests owe is taken off open invoices, the
 * last one first, and then goes back to them. At the end of the stay, the last invoice also charges what is missing.
 *
 * Ten nights for 3,000.00 are paid, and the guests leave after four: they owe 1,200.00, and get back 1,800.00. If they never come,
 * they owe the bills that the agency has already paid for them, and items that were added for canceling. Without proportional
 * days (`byDays`), only such items count, and what was billed above the price goes back.
 */
export function settleStay(
  stay: StoredLease,
  all: readonly StandingInvoice[],
  language: string,
  end?: EndTerms,
  previous?: StoredLease,
): Settlement {
  const refunds = all.filter((one) => one.isOpenRefund);
  const invoices = all.filter((one) => !one.isOpenRefund);
  const latest = invoices.toReversed();
  const charges = [...latest.filter((one) => one.isOpen), ...latest.filter((one) => !one.isOpen)].flatMap(chargesOn);
  const { excess, missing } = compare(stay, charges, end);
  const kept = invoices.map((invoice) => ({ invoice, items: without(invoice.items, excess) }));
  const returned = charges.filter(({ invoice, line }) => !invoice.isOpen && excess.has(line));
  const refunded = refunds.flatMap(({ items }) => items.map(({ covers }) => covers?.item?.id));
  /** Whether the agency's bill for a paid line falls away, or has to be paid after all. */
  const changesBill = (line: InvoiceItem): boolean =>
    isManaged(line) && (excess.has(line) || refunded.includes(line.covers?.item?.id));
  const owed = end ? missingItems(stay, missing) : [];
  const rent = sumMoney([
    end && missing.get(''),
    ...returned.map(({ of, line }) => (of === '' ? -excess.get(line)! : 0)),
  ]);
  return {
    open: [
      ...refunds.map((invoice) => ({ invoice, items: [] })),
      ...kept.filter(({ invoice: { isOpen, items } }) =>
        items.some((line) => (isOpen ? excess.has(line) : changesBill(line))),
      ),
    ],
    period: { start: dayOf(stay.start_at), end: dayOf(stay.end_at) },
    rents: rent
      ? [fillInvoiceItem({ value: rent, behavior: 'charge_tenant_and_onlend', charge_management_fee: true })]
      : [],
    items: [
      ...returned.flatMap(({ of, line }) => (of === '' ? [] : returnOf(line, excess.get(line)!, language))),
      ...owed,
    ],
    fee: feeAtEnd(stay, owed, returnedFeeAndTaxes(kept.filter(({ invoice }) => !invoice.isOpen)).fee),
    taxes: [],
    unbilled: {
      items: itemsLeft(stay, invoices, end),
      vacation_rental_receipt_option: {
        ...stay.vacation_rental_receipt_option,
        installments: installmentsLeft(stay, invoices, excess, previous),
      },
    },
  };
}

const without = (lines: readonly InvoiceItem[], excess: Difference['excess']): InvoiceItem[] =>
  lines.flatMap((line) => {
    const value = toCents(line.value - (excess.get(line) ?? 0));
    return excess.has(line) ? (value ? { ...line, value } : []) : line;
  });

/** The agency doesn't pay returned bills, so they cost the landlords nothing. */
const returnOf = (line: InvoiceItem, value: number, language: string): InvoiceItem =>
  correction(
    isManaged(line) ? { ...line, behavior: 'charge_tenant' } : line,
    -value,
    sayIn(language)('Devolução').toLowerCase(),
  );

const NO_DAYS = { start: '', end: '' };
const missingItems = ({ items }: StoredLease, missing: Difference['missing']): LeaseItem[] =>
  items.flatMap((item) => {
    const value = missing.get(item.id);
    return value ? { ...chargedAt(item, value), covers: { item: coverageOf(item, NO_DAYS, true).item! } } : [];
  });

/** The landlords get back the fee on what they return, but owe that on what is charged. */
function feeAtEnd(stay: StoredLease, owed: readonly LeaseItem[], returnedFee: number): FeeTerms {
  const percent = feePercentOf(stay);
  if (!returnedFee) return { percent, amount: 0 };
  const bearing = owed.filter((item) => item.charge_management_fee).map(({ value }) => value);
  return { percent: 0, amount: toCents(percentOf(sumMoney(bearing), percent) - returnedFee) };
}

/** If guests come who had canceled, they owe all but the bills that they have paid. */
function itemsLeft(stay: StoredLease, invoices: readonly StandingInvoice[], end?: EndTerms): LeaseItem[] {
  if (!end?.byDays || partOwed(stay, end.last)) return stay.items;
  const spent = invoices.flatMap(({ paid_bills }) => paid_bills.map(({ covers }) => covers?.item?.id));
  return stay.items.filter(({ id }) => !spent.includes(id));
}

/** An installment with its place in the list. Items are charged by the first installments. */
interface Placed extends VacationRentalInstallment {
  place: number;
}

/**
 * The installments of a stay: what its invoices charge, and the rest of the price. If those with an invoice exceed what is charged,
 * users have canceled or lowered invoices: they have waived the difference, until the stay is canceled. If less is left to bill,
 * canceled installments fall away first, then those that an invoice charges again. `previous` is a stay that goes on, before a change.
 */
function installmentsLeft(
  stay: StoredLease,
  invoices: readonly StandingInvoice[],
  excess: Difference['excess'],
  previous?: StoredLease,
): VacationRentalInstallment[] {
  const installments = stay.vacation_rental_receipt_option.installments.map((part, place) => ({ ...part, place }));
  const end = installments.length;
  const rents = invoices.flatMap((invoice) => chargesOn(invoice).filter(({ of }) => of === ''));
  const named = installments.filter((part) => part.invoice_id);
  const canceled = named
    .filter((part) => !rents.some(({ invoice }) => String(invoice.id) === part.invoice_id))
    .map((part) => ({ ...part, invoice_id: null }));
  const goesOn = !!previous && !isStaySettled(previous);
  // Users cancel all invoices to correct the price. Another night is billed alone.
  if (goesOn && canceled.length && !rents.length && stay.duration === previous.duration)
    return withTotal(canceled, stay.value).map(withoutPlace);
  const toPart = ({ line, invoice: { id, due_date } }: Charge, value: number, invoice_id: string | null): Placed[] => {
    // A copy takes the place of a canceled invoice.
    const { place } = named.find((part) => part.invoice_id === String(id)) ?? canceled[0] ?? { place: end };
    return value > 0 ? [{ value, due_date, description: line.description, invoice_id, place }] : [];
  };
  const freed = rents.flatMap((rent) => toPart(rent, excess.get(rent.line) ?? 0, null));
  const kept = rents.flatMap((rent) =>
    toPart(rent, toCents(rent.line.value - (excess.get(rent.line) ?? 0)), String(rent.invoice.id)),
  );
  const charged = Math.max(sumMoney([sumOf(rents), ...rents.map(({ line }) => -(excess.get(line) ?? 0))]), 0);
  const known = Math.min(totalOf(named), stay.value);
  const billed = goesOn && known > charged ? withTotal(named, known) : withTotal(kept, charged);
  const isCharged = (part: Placed): boolean => billed.some(({ due_date }) => due_date === part.due_date);
  const unbilled = installments.filter((part) => !part.invoice_id);
  // Items go with a canceled invoice, and the first installments charge them.
  const first = canceled.map((part) => ({ ...part, place: -1 }));
  const open = [...first, ...unbilled.filter(isCharged), ...unbilled.filter((part) => !isCharged(part)), ...freed];
  const rest = toCents(stay.value - totalOf(billed) - totalOf(open));
  const more = { value: rest, due_date: addDays(agencyDay(), 1), description: '', invoice_id: null, place: end };
  return [...billed, ...(rest > 0 ? [...open, more] : lessened(open, -rest))]
    .toSorted((one, other) => one.place - other.place)
    .map(withoutPlace);
}

const withoutPlace = ({ place: _, ...part }: Placed): VacationRentalInstallment => part;

/** Takes an amount off installments, beginning with the first. */
function lessened(parts: readonly Placed[], amount: number): Placed[] {
  let left = amount;
  return parts.flatMap((part) => {
    const less = Math.min(part.value, left);
    left = toCents(left - less);
    return less < part.value ? { ...part, value: toCents(part.value - less) } : [];
  });
}
