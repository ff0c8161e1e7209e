import { addDays, addMonths, type Day, firstOfMonth, monthsBegun } from '#core/dates/day';
import { percentOf, sumMoney, toCents } from '#core/money/money';
import { fillInvoiceItem, type InvoiceItem, sumsOfItems } from '#invoices/invoice';
import { isManaged, itemKinds, kindWithoutLandlords } from '#leases/item-kinds';
import { type Coverage, isWithholding, type LeaseItem } from '#leases/lease-item';
import { writtenDay } from '#local/settings/agency-day';
import type { StoredLease } from '../lease-records.ts';
import { coverageOf, partAfter, partBetween, withoutLines } from './coverage.ts';
import { dueDateOf, type InvoicePeriod, isCut, periodAfter } from './invoice-periods.ts';
import { firstRentParts, isFirstRent, type SummedItem } from './invoice-sums.ts';
import { itemsAfter } from './items-left.ts';
import type { FeeTerms } from './landlord-shares.ts';
import { type BillTerms, chargesBetween, isDebt, outsideText } from './items-charged.ts';
import { nextDates, nextPeriodOf, periodTermsOf, rentText } from './next-invoice.ts';
import { rentBetween } from './readjustment.ts';

/** An invoice of a lease that is neither canceled nor deleted. */
export interface StandingInvoice {
  id: number;
  code: string;
  due_date: Day;
  /** Something is still to be paid, so the invoice can be lowered. */
  isOpen: boolean;
  /** The tenant hasn't got the returned money yet, so the invoice can be canceled. */
  isOpenRefund: boolean;
  /** Without a discount that the tenant has missed. */
  items: InvoiceItem[];
  /** The items whose bills the agency has already paid. */
  paid_bills: readonly InvoiceItem[];
  /** The agency's fee, and the taxes that the tenant withholds, if the invoice had these items. */
  recount: (items: InvoiceItem[]) => Recounted;
}

export interface Recounted {
  fee: number;
  taxes: InvoiceItem[];
}

export interface EndTerms {
  last: Day;
  /** Rent and monthly items are charged and returned by days. Otherwise only invoices for later months are canceled. */
  byDays: boolean;
  /** Charge the days and debts that nothing has billed yet. */
  charges: boolean;
}

interface Unbilled {
  items: LeaseItem[];
  next: InvoicePeriod;
}

export interface Settlement {
  /** What open invoices still charge. An invoice without items is canceled. Of paid ones, only bills for other items go. */
  open: { invoice: StandingInvoice; items: InvoiceItem[] }[];
  /** What the last invoice charges and returns, and for which days. */
  period: { start: Day; end: Day };
  rents: SummedItem[];
  items: SummedItem[];
  /** With the open rest of the fee on the first rent, and without the fee on rent that goes back. */
  fee: FeeTerms;
  /** Withheld taxes that the tenant no longer owes. */
  taxes: InvoiceItem[];
  /** What is still to be billed if the lease goes on after its last day. */
  left: Partial<StoredLease>;
}

/**
 * Settles a lease as if its last day had always been known. Invoices that reach beyond it lose the later days: open ones
 * charge less, and the last invoice returns what was paid. It also charges the days that nothing has billed yet, and the
 * rest of all debts.
 */
export function settle(
  lease: StoredLease,
  all: readonly StandingInvoice[],
  { last, byDays, charges }: EndTerms,
  language: string,
  bills?: BillTerms,
): Settlement {
  const refunds = refundsToCancel(lease, all, last);
  const invoices = all.filter((invoice) => !refunds.includes(invoice));
  const before = refunds.length ? nextAfterRefunds(lease, invoices) : nextPeriodOf(lease);
  // If days before the last one are to be billed again, what was charged from then on goes back, too.
  const kept = byDays && before.start <= last ? addDays(before.start, -1) : last;
  const isLater = ({ items }: StandingInvoice): boolean =>
    items.every(({ covers }) => !covers?.from || covers.from > kept);
  const reached = invoices.filter(
    (invoice) => linesAfter(invoice, kept).length && (byDays || (invoice.isOpen && isLater(invoice))),
  );
  const paid = reached.filter(({ isOpen }) => !isOpen);
  const open = [
    ...refunds.map((invoice) => ({ invoice, items: [] })),
    ...reached
      .filter(({ isOpen }) => isOpen)
      .map((invoice) => ({ invoice, items: itemsUntil(invoice, kept, isLater(invoice), language) })),
  ];
  const back = paid.flatMap((invoice) => linesAfter(invoice, kept));
  const freed = open.flatMap(({ invoice, items }) => (items.length ? linesAfter(invoice, kept) : invoice.items));
  const unbilled = unbilledAfter(lease, [...back, ...freed], before);
  const returns = returnedLines(lease, back, language);
  const until = byDays ? last : addDays(unbilled.next.start, -1);
  const charged = charges ? chargedLines(lease, unbilled, until, last, language, bills) : [];
  const lines = [...charged, ...returns];
  const lost = lostBy(returns.length ? paid.map((invoice) => [invoice, keptUntil(invoice, kept)]) : []);
  const days = lines.flatMap(({ covers }) => [covers?.from ?? [], covers?.until ?? []].flat()).sort();
  const fee = feeAtEnd(lease, charged, returns, lost.fee);
  // The landlords still owe the rest of a fee that was split.
  const onlyFee = charges && !lines.length && !fee.first && fee.amount > 0;
  return {
    open,
    period: { start: days[0] ?? last, end: days.at(-1) ?? last },
    rents: onlyFee ? [fillInvoiceItem()] : lines.filter(({ covers }) => !covers?.item),
    items: lines.filter(({ covers }) => covers?.item),
    fee,
    taxes: lost.taxes,
    left: toLeft(lease, charges ? leftAfter(lease, unbilled, until) : unbilled),
  };
}

/** Refunds for days that the tenant stays after all. Those that were paid stand, and the days are billed again. */
function refundsToCancel(lease: StoredLease, all: readonly StandingInvoice[], last: Day): StandingInvoice[] {
  let [refunds, start]: [StandingInvoice[], Day] = [[], lease.next_invoice_start_at ?? ''];
  for (const invoice of all.toReversed()) {
    const days = daysOfRent(invoice.items).toSorted((one, other) => one.start.localeCompare(other.start));
    if (!invoice.isOpenRefund || (days[0]?.value ?? 0) > 0 || days[0]?.start !== start || start > last) continue;
    const others = all.filter((one) => one !== invoice && !refunds.includes(one));
    const next = firstUnbilled(lease, others, start);
    // Otherwise an open invoice for some of these days was lowered, and all of them have to be billed again.
    if (next > days.at(-1)!.end) [refunds, start] = [[...refunds, invoice], next];
  }
  return refunds;
}

/** The first day from `start` on for which these invoices, oldest first, don't charge the whole rent. */
function firstUnbilled(lease: StoredLease, invoices: readonly Pick<StandingInvoice, 'items'>[], start: Day): Day {
  // An invoice may return days and charge them again.
  const rents = invoices.flatMap(({ items }) => daysOfRent(items).toSorted((one, other) => one.value - other.value));
  const charges = rents.map((rent) => ({
    ...rent,
    share: rent.value / rentBetween(lease, rent.start, rent.end, rent.start),
  }));
  const shareOn = (day: Day): number =>
    charges
      .filter((rent) => rent.start <= day && day <= rent.end)
      .reduce((all, { value, share }) => (value > 0 ? all + share : 0), 0);
  let day = start;
  // One of several installments may have been canceled. Corrected rents differ less.
  while (shareOn(day) > 0.9) day = addDays(day, 1);
  return day;
}

/** The next period to bill if refunds fall away, and only these invoices are left. */
export const nextAfterRefunds = (
  lease: StoredLease,
  invoices: readonly Pick<StandingInvoice, 'items'>[],
): InvoicePeriod => restOfMonth(lease, firstUnbilled(lease, invoices, lease.next_invoice_start_at!));

const toLeft = (lease: StoredLease, { items, next }: Unbilled): Partial<StoredLease> => ({
  items,
  ...nextDates(lease, next),
});

const linesAfter = ({ items }: StandingInvoice, last: Day): InvoiceItem[] =>
  items.flatMap((line) => partAfter(line, last));

/** A line that makes up for others. The landlords bear bills that the agency pays for days without a tenant. */
export function correction(line: InvoiceItem, value: number, reason: string, covers = line.covers): InvoiceItem {
  const { landlords, charge_management_fee, include_in_dimob } = line;
  const ofLandlords = value < 0 ? 'credit_tenant_and_charge_landlord' : 'charge_tenant_and_onlend';
  return fillInvoiceItem({
    ...{ description: `${line.description}, ${reason}`, value, charge_management_fee, include_in_dimob },
    behavior: itemKinds[line.behavior].party === 'agency' ? kindWithoutLandlords(value) : ofLandlords,
    ...(landlords && { landlords }),
    ...(covers && { covers }),
  });
}

const daysText = (from: Day, until: Day, language: string): string =>
  `${writtenDay(from, language)} – ${writtenDay(until, language)}`;

/** What an open invoice still charges up to the last day. One for later days only keeps bills that were paid. */
function itemsUntil(
  { items, paid_bills }: StandingInvoice,
  last: Day,
  isLater: boolean,
  language: string,
): InvoiceItem[] {
  const isKept = (line: InvoiceItem): boolean => isManaged(line) && (!isLater || paid_bills.includes(line));
  if (isLater && !items.some(isKept)) return [];
  return items.flatMap((line) => {
    const [after] = partAfter(line, last);
    if (!after) return isLater ? [] : line;
    const { from, until, item } = line.covers as Coverage & { from: Day; until: Day };
    const alike = items.filter(
      ({ covers }) => item && covers?.item?.id === item.id && covers.from === from && covers.until === until,
    );
    const bill = alike.find(isKept);
    if (bill && line !== bill) return [];
    const own = bill ? alike : [line];
    // A bill is paid for whole months. The landlords bear the days without a tenant.
    const all = sumMoney(own.map((one) => one.value));
    const value = toCents(all - partAfter({ ...line, value: all }, last)[0]!.value);
    const months = (day: Day): number => monthsBegun(from, day < from ? from : day);
    const paid = bill ? toCents((bill.value * months(last)) / months(until)) : value;
    const covers = { ...line.covers, until: isLater ? until : last };
    const description = line.description.replace(writtenDay(until, language), writtenDay(last, language));
    const rest = toCents(value - paid);
    return [
      ...(paid ? [{ ...line, description, value: paid, covers }] : []),
      ...(rest ? [correction(line, rest, outsideText(language), covers)] : []),
    ];
  });
}

interface Days {
  start: Day;
  end: Day;
}

const daysOfRent = (lines: readonly InvoiceItem[]): (Days & { value: number })[] =>
  lines.flatMap(({ covers, value }) =>
    value && covers?.from && covers.until && !covers.item ? { start: covers.from, end: covers.until, value } : [],
  );

/** The rest of the lease's month in which a day is. Its next invoice says on which day its months begin. */
function restOfMonth(lease: StoredLease, start: Day): InvoicePeriod {
  const next = nextPeriodOf(lease);
  const first = isCut(periodTermsOf(lease), next) ? firstOfMonth(start) : addDays(next.end, 1);
  let months = 0;
  while (addMonths(first, months) > start) months--;
  while (addMonths(first, months) <= start) months++;
  const end = addDays(addMonths(first, months), -1);
  return { start, end, due: dueDateOf(lease, start, end) };
}

/** What is left to bill of a lease if these lines fall away. `next` is the first period that was left before. */
export const unbilledAfter = (
  lease: StoredLease,
  lines: readonly InvoiceItem[],
  next = nextPeriodOf(lease),
): Unbilled => {
  const [first] = daysOfRent(lines)
    .flatMap(({ start, value }) => (value > 0 ? start : []))
    .sort();
  return {
    items: withoutLines(lease.items, lines),
    next: first && first < next.start ? restOfMonth(lease, first) : next,
  };
};

/** Makes up for the lines of paid invoices. */
function returnedLines(lease: StoredLease, lines: readonly InvoiceItem[], language: string): InvoiceItem[] {
  const groups = Map.groupBy(lines, ({ covers }) => covers!.item?.id);
  return [...groups.values()].flatMap(chargedDays).map((line) => {
    const { item, from, until } = line.covers as Coverage & { from: Day; until: Day };
    const value = -line.value;
    if (!item) return { ...line, description: rentText({ start: from, end: until }, language), value };
    const description = lease.items.find(({ id }) => id === item.id)?.description ?? line.description;
    return correction({ ...line, description }, value, daysText(from, until, language));
  });
}

/** What lines for the same item charge after all returns, with one line for days that follow each other in a month. */
function chargedDays(lines: readonly InvoiceItem[]): InvoiceItem[] {
  const starts = lines.flatMap(({ covers }) => [covers!.from!, addDays(covers!.until!, 1)]).sort();
  const charged = starts.slice(1).flatMap((next, i) => {
    const [from, until] = [starts[i]!, addDays(next, -1)];
    const parts = lines.flatMap((line) => partBetween(line, from, until));
    const value = sumMoney(parts.map((part) => part.value));
    // Parts of days that were returned and charged before leave cents.
    return Math.abs(value) < 0.05 ? [] : { ...parts[0]!, value, covers: { ...parts[0]!.covers, from, until } };
  });
  return charged.reduce<InvoiceItem[]>((all, line) => {
    const [before, { from, until }] = [all.at(-1), line.covers];
    const last = before?.covers?.until;
    if (last !== addDays(from, -1) || last.slice(0, 7) !== until.slice(0, 7)) return [...all, line];
    const both = { ...before!, value: toCents(before!.value + line.value), covers: { ...before!.covers, until } };
    // Not all of these days may cost the same.
    return Math.abs(partAfter(both, last)[0]!.value - line.value) < 0.05 ? all.with(-1, both) : [...all, line];
  }, []);
}

/** The fee and the taxes that invoices don't have if only some of their items are kept. */
export function lostBy(invoices: readonly (readonly [StandingInvoice, kept: InvoiceItem[]])[]): Recounted {
  const parts = invoices.map(([{ items, recount }, kept]) => {
    const [before, after] = [recount(items), recount(kept)];
    const taxes = [...before.taxes.map((tax) => ({ ...tax, value: -tax.value })), ...after.taxes];
    return { fee: toCents(before.fee - after.fee), taxes };
  });
  const taxes = Map.groupBy(
    parts.flatMap((part) => part.taxes),
    ({ description }) => description,
  );
  return {
    fee: sumMoney(parts.map(({ fee }) => fee)),
    taxes: [...taxes.values()].flatMap((group) => {
      const value = sumMoney(group.map((tax) => tax.value));
      return value ? { ...group[0]!, value } : [];
    }),
  };
}

const keptUntil = ({ items }: StandingInvoice, last: Day): InvoiceItem[] =>
  items.flatMap((line) => {
    const value = toCents(line.value - (partAfter(line, last)[0]?.value ?? 0));
    return value ? { ...line, value } : [];
  });

function feeAtEnd(
  lease: StoredLease,
  charged: readonly SummedItem[],
  returned: readonly SummedItem[],
  lost: number,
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
  // Usually the percentage returns as much as the invoices have lost, but not for the first rent.
  return { percent, amount: sumMoney([rest, fixed, -lost, -percentOf(sumMoney(bearing), percent)]) };
}

/** The rent and the items that nothing has billed up to a day. A tenant who never moves in owes none. */
function chargedLines(
  lease: StoredLease,
  { items, next: { start, due } }: Unbilled,
  until: Day,
  last: Day,
  language: string,
  bills?: BillTerms,
): SummedItem[] {
  if (last < lease.start_at.slice(0, 10)) return [];
  const period = { start, end: until, due };
  const value = start <= until ? rentBetween(lease, start, until, start) : 0;
  const rent = fillInvoiceItem({
    ...{ description: rentText(period, language), value, charge_management_fee: true },
    ...{ include_in_dimob: lease.include_in_dimob, behavior: 'charge_tenant_and_onlend' },
    covers: { from: start, until },
  });
  const owed = items
    .filter((item) => !isWithholding(item) && (value || !item.until_due_date))
    .map((item) => ({ ...item, covers: coverageOf(item, period, isDebt(item)) }))
    .flatMap((item) => chargesBetween(item, period, language, bills));
  const lines = [rent, ...owed].filter((line) => line.value);
  // If credits cover the last rent, it is paid in time.
  const isPaid = sumsOfItems(lines).original_value <= 0;
  return isPaid ? lines.map((line) => ({ ...line, until_due_date: false })) : lines;
}

/** What remains after the last invoice: the monthly items, and the rest of the month in which the lease ends. */
function leftAfter(lease: StoredLease, { items: all, next: first }: Unbilled, last: Day): Unbilled {
  const terms = { ...periodTermsOf(lease), end_at: null };
  let [items, next] = [all.filter((item) => !isDebt(item)), first];
  for (; next.end <= last; next = periodAfter(terms, next)) items = itemsAfter(items, next);
  return { items, next: next.start > last ? next : restOfMonth(lease, addDays(last, 1)) };
}
