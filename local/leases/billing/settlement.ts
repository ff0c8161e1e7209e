import { addDays, type Day, lastDayOf, monthsBegun } from '#core/dates/day';
import { percentOf, sumMoney, toCents } from '#core/money/money';
import { fillInvoiceItem, type InvoiceItem, sumsOfItems } from '#invoices/invoice';
import { isManaged } from '#leases/item-kinds';
import { type Coverage, isWithholding, type LeaseItem } from '#leases/lease-item';
import { writtenDay } from '#local/settings/agency-day';
import type { StoredLease } from '../lease-records.ts';
import { coverageOf, partAfter, valueUntil } from './coverage.ts';
import { firstRentParts, isFirstRent, type SummedItem } from './invoice-sums.ts';
import { type BillTerms, chargesBetween, isDebt, shareBill } from './items-charged.ts';
import type { InvoicePeriod } from './invoice-periods.ts';
import type { FeeTerms } from './landlord-shares.ts';
import { nextDates, rentText } from './next-invoice.ts';
import { rentBetween } from './readjustment.ts';
import { returnedFeeAndTaxes, returnedLines } from './returned-lines.ts';
import { type ChangedInvoice, linesAfter, linesUntil, type StandingInvoice } from './standing-invoice.ts';
import {
  feePartsWithout,
  nextWholePeriod,
  nextWithoutRefunds,
  refundsToCancel,
  type Unbilled,
  unbilledAfterEnd,
  unbilledWithout,
} from './unbilled.ts';

export interface EndTerms {
  last: Day;
  /** Rent and monthly items are charged and returned by days. Otherwise only invoices for later months are canceled. */
  byDays: boolean;
  /** Charge the days and debts that nothing has billed yet. */
  charges: boolean;
}

export interface Settlement {
  /** What open invoices still charge. An invoice without items is canceled. Of paid ones, only bills for other items go. */
  open: ChangedInvoice[];
  /** What the last invoice charges and returns, and for which days. */
  period: { start: Day; end: Day };
  rents: SummedItem[];
  items: SummedItem[];
  /** With the open rest of the fee on the first rent, and without the fee on rent that goes back. */
  fee: FeeTerms;
  /** Withheld taxes that the tenant no longer owes. */
  taxes: InvoiceItem[];
  /** What the lease still has to bill if it goes on after its last day. */
  unbilled: Partial<StoredLease>;
}

/**
 * Settles a lease as if its last day had always been known. Invoices that reach beyond it lose the later days: open ones
 * charge less, and the last invoice returns what was paid. It also charges the days that nothing has billed yet, and the
 * rest of all debts.
 *
 * Items that users have entered with "Todo mês" end with the rent. Those "Em parcelas" are debts, unless their words or kind say that
 * they are for the months, as taxes are; see `isMonthlyKind`.
 *
 * An example: the rent is 3,100.00, the condominium 310.00, and an insurance costs 50.00 in March and in eight more months.
 * The tenant leaves on 10 March, so 21 of 31 days fall away. From March on, the tenant owes 1,000.00 + 100.00 + 450.00 = 1,550.00.
 * - March is paid (3,460.00): the last invoice returns 2,100.00 and 210.00, and charges 400.00. The tenant gets back 1,910.00.
 * - March is open: its invoice is lowered to 1,000.00 + 100.00 + 50.00 = 1,150.00, and the last one charges 400.00.
 * - March isn't billed: the last invoice charges 1,550.00.
 *
 * The agency pays the condominium's bill of 310.00 each time, and the landlords bear 210.00 of it.
 */
export function settle(
  lease: StoredLease,
  all: readonly StandingInvoice[],
  end: EndTerms,
  language: string,
  bills?: BillTerms,
): Settlement {
  const { open, paid, unbilled } = cutInvoices(lease, all, end, language);
  // Without counted days, the last invoice charges only debts.
  const until = end.byDays ? end.last : addDays(unbilled.next.start, -1);
  const charged = end.charges ? chargedLines(lease, unbilled, until, end.last, language, bills) : [];
  const returned = returnedLines(
    lease,
    paid.flatMap(({ later }) => later),
    language,
  );
  const { fee: returnedFee, taxes } = returnedFeeAndTaxes(returned.length ? paid : []);
  const canceled = open.flatMap(({ invoice, items }) => (items.length || invoice.hasPayments ? [] : invoice.id));
  const first_rental_installment = feePartsWithout(lease, canceled);
  const changed = { ...lease, first_rental_installment };
  const fee = feeAtEnd(changed, charged, returned, returnedFee);
  const lines = [...charged, ...returned];
  // The landlords still owe the rest of a fee that was split.
  const isOnlyFee = end.charges && !lines.length && !isFirstRent(changed) && fee.amount > 0;
  const { items, next } = end.charges ? unbilledAfterEnd(lease, unbilled, until) : unbilled;
  return {
    open,
    fee,
    taxes,
    period: periodOf(lines, end.last),
    rents: isOnlyFee ? [fillInvoiceItem()] : lines.filter(({ covers }) => !covers?.item),
    items: lines.filter(({ covers }) => covers?.item),
    unbilled: { items, first_rental_installment, ...nextDates(lease, next) },
  };
}

/** The invoices without the days after the last one. */
interface CutInvoices {
  open: ChangedInvoice[];
  /** With the lines for later days, which go back. */
  paid: (ChangedInvoice & { later: InvoiceItem[] })[];
  unbilled: Unbilled;
}

function cutInvoices(
  lease: StoredLease,
  all: readonly StandingInvoice[],
  { last, byDays }: EndTerms,
  language: string,
): CutInvoices {
  const refunds = refundsToCancel(lease, all, last);
  const invoices = all.filter((invoice) => !refunds.includes(invoice));
  const next = refunds.length ? nextWithoutRefunds(lease, invoices) : nextWholePeriod(lease);
  // If days before the last one are to be billed again, what was charged from then on goes back, too.
  const kept = byDays && next.start <= last ? addDays(next.start, -1) : last;
  const changed = invoices
    .map((invoice) => ({ invoice, later: linesAfter(invoice, kept) }))
    .filter(({ invoice, later }) => later.length && (byDays || (invoice.isOpen && isAfter(invoice, kept))));
  const paid = changed
    .filter(({ invoice }) => !invoice.isOpen)
    .map((one) => ({ ...one, items: linesUntil(one.invoice, kept) }));
  const open = [
    ...refunds.map((invoice) => ({ invoice, items: [], later: [] })),
    ...changed
      .filter(({ invoice }) => invoice.isOpen)
      .map((one) => ({ ...one, items: loweredItems(one.invoice, kept, language) })),
  ];
  // A canceled invoice doesn't charge its debts either.
  const dropped = open.flatMap(({ invoice, items, later }) => (items.length ? later : invoice.items));
  return { open, paid, unbilled: unbilledWithout(lease, [...paid.flatMap(({ later }) => later), ...dropped], next) };
}

/** Whether all days of an invoice are after `last`. */
const isAfter = ({ items }: StandingInvoice, last: Day): boolean =>
  items.every(({ covers }) => !covers?.from || covers.from > last);

/** What an open invoice still charges until the day `last`. One for later days only keeps bills that were paid. */
function loweredItems(invoice: StandingInvoice, last: Day, language: string): InvoiceItem[] {
  const { items, paid_bills } = invoice;
  const isLater = isAfter(invoice, last);
  const isKept = (line: InvoiceItem): boolean => isManaged(line) && (!isLater || paid_bills.includes(line));
  if (isLater && !items.some(isKept)) return [];
  return items.flatMap((line) => {
    if (!partAfter(line, last).length) return isLater ? [] : line;
    const { from, until, item } = line.covers as Coverage & { from: Day; until: Day };
    // The landlords' part of a bill is a line of its own.
    const parts = items.filter(
      ({ covers }) => item && covers?.item?.id === item.id && covers.from === from && covers.until === until,
    );
    const bill = parts.find(isKept);
    if (bill && bill !== line) return [];
    const owed = valueUntil({ ...line, value: sumMoney((bill ? parts : [line]).map(({ value }) => value)) }, last);
    const description = line.description.replace(writtenDay(until, language), writtenDay(last, language));
    const covers = { ...line.covers, until: isLater ? until : last };
    return shareBill({ ...line, description, covers, value: bill ? billUntil(bill, last) : owed }, owed, language);
  });
}

/** What the agency pays of a bill for several months. */
function billUntil({ value, covers }: InvoiceItem, last: Day): number {
  const { from, until } = covers as { from: Day; until: Day };
  return toCents((value * monthsBegun(from, last < from ? from : last)) / monthsBegun(from, until));
}

function periodOf(lines: readonly SummedItem[], last: Day): Settlement['period'] {
  const days = lines.flatMap(({ covers }) => [covers?.from ?? [], covers?.until ?? []].flat()).sort();
  return { start: days[0] ?? last, end: days.at(-1) ?? last };
}

function feeAtEnd(
  lease: StoredLease,
  charged: readonly SummedItem[],
  returned: readonly SummedItem[],
  returnedFee: number,
): FeeTerms {
  const { management_type, percent, value } = lease.management_fee;
  if (management_type === 'own_properties') return { percent: 0, amount: 0 };
  const first = isFirstRent(lease);
  const open = firstRentParts({ ...lease, first }).filter((part) => !part.invoice_id);
  const rest = sumMoney(open.map((part) => part.value));
  if (first && rest) return { percent: 0, amount: rest, first };
  const rent = charged.find(({ covers }) => !covers?.item)?.covers;
  const fixed = rent && !percent ? value * monthsBegun(rent.from!, rent.until!) : 0;
  const bearing = returned.filter((item) => item.charge_management_fee).map((item) => item.value);
  // `percent` also applies to returned items. Usually it returns the same fee, but not for the first rent.
  const amount = sumMoney([rest, fixed, -returnedFee, -percentOf(sumMoney(bearing), percent)]);
  return { percent, amount, ...(rest && { first: true }) };
}

/** The rent and the items that nothing has billed up to a day. A tenant who never moves in owes none. */
function chargedLines(
  lease: StoredLease,
  { items, next: { start, end, due } }: Unbilled,
  until: Day,
  last: Day,
  language: string,
  bills?: BillTerms,
): SummedItem[] {
  if (last < lease.start_at.slice(0, 10)) return [];
  const period = { start, end: until, due };
  const value = start <= until ? rentBetween(lease, start, until, start) : 0;
  const rent = fillInvoiceItem({
    description: rentText(period, language),
    value,
    charge_management_fee: true,
    include_in_dimob: lease.include_in_dimob,
    behavior: 'charge_tenant_and_onlend',
    covers: { from: start, until },
  });
  // If a part of this month is billed, an item in parts costs the rest of it now, and the following months have the other parts.
  const isBegun = start > lease.start_at.slice(0, 10);
  const daysOf = (item: LeaseItem): InvoicePeriod => {
    const last = lastDayOf(addDays(end, 1), item.repeat_total - item.repeat_index);
    return isBegun && !isDebt(item) && !item.ongoing && last < until ? { ...period, end: last } : period;
  };
  const owed = items
    .filter((item) => !isWithholding(item) && (value || !item.until_due_date))
    .map((item) => ({ ...item, covers: coverageOf(item, daysOf(item), isDebt(item)) }))
    .flatMap((item) => chargesBetween(item, daysOf(item), language, bills));
  const lines = [rent, ...owed].filter((line) => line.value);
  // If credits cover the last rent, it is paid in time.
  const isPaid = sumsOfItems(lines).original_value <= 0;
  return isPaid ? lines.map((line) => ({ ...line, until_due_date: false })) : lines;
}
