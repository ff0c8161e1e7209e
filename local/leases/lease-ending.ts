import { addDays, type Day } from '#core/dates/day';
import { sumMoney, toCents } from '#core/money/money';
import { differ } from '#core/utils/differ';
import { pick } from '#core/utils/pick';
import type { Invoice, InvoiceItem } from '#invoices/invoice';
import type { VacationRentalInstallment } from '#leases/lease';
import { hasBegun, isStaySettled } from '#leases/has-run';
import type { Coverage, LeaseItem } from '#leases/lease-item';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import { agencyLanguage } from '#local/settings/parameters';
import { isDebt } from './billing/items-charged.ts';
import { billTermsOf, lastInvoiceOf, nextDates } from './billing/next-invoice.ts';
import type { SummedItem } from './billing/invoice-sums.ts';
import { type EndTerms, settle, type Settlement } from './billing/settlement.ts';
import { settleStay } from './billing/stay-settlement.ts';
import { feePartsWithout, nextWithoutRefunds, unbilledWithout } from './billing/unbilled.ts';
import { lowersInvoice, standingInvoices, writesInvoices } from './lease-hooks.ts';
import { isOver, leaseRecords, type StoredLease } from './lease-records.ts';

export const NEXT_DATES = [
  'next_invoice_start_at',
  'next_invoice_end_at',
  'next_invoice_due_date',
  'next_invoice_generate_in',
] as const;

const rentsOn = ({ items }: Pick<Invoice, 'items'>): Coverage[] =>
  items.flatMap(({ covers }) => (covers?.from && !covers.item ? covers : []));
const hasRent = (invoice: Pick<Invoice, 'items'>): boolean => rentsOn(invoice).length > 0;

type Needs = Pick<Services, 'db' | 'documents'>;

export function settlementOf(
  services: Needs,
  database: string,
  lease: StoredLease,
  end: EndTerms,
  previous?: StoredLease,
): Settlement {
  const invoices = standingInvoices.get(services)?.(database, lease.db_id) ?? [];
  const language = agencyLanguage(services, database);
  if (lease.lease_type === 'vacation_rental')
    return settleStay(lease, invoices, language, owesAll(lease) ? undefined : end, previous);
  return settle(lease, invoices, end, language, billTermsOf(services, database, lease));
}

/** The lines of the last invoice, without taxes on rent that it charges. */
export const linesOf = ({ rents, items, taxes }: Settlement): SummedItem[] => [...rents, ...items, ...taxes];

/**
 * If a home is sold in a month that is billed, the invoice stays with the lease before. Returns that lease unless the tenant of this
 * one also stays into the months that it has billed itself.
 */
function formerOf(
  services: Needs,
  database: string,
  { db_id, continues, next_invoice_start_at: next }: StoredLease,
  last: Day,
): StoredLease | undefined {
  const own = (standingInvoices.get(services)?.(database, db_id) ?? []).flatMap(rentsOn);
  const isOwn = own.some(({ from }) => from! <= last && from! < (next ?? ''));
  return continues && !isOwn ? leaseRecords(services).get(database, continues) : undefined;
}

/** The settlements of a lease and of the one before, as `settleLease` stores them. That of the lease itself is the last one. */
export function settlementsOf(services: Needs, database: string, lease: StoredLease, end: EndTerms): Settlement[] {
  const former = formerOf(services, database, lease, end.last);
  const before = former ? settlementsOf(services, database, former, { ...end, charges: false }) : [];
  const dates = before.length ? pick(before.at(-1)!.unbilled, NEXT_DATES) : {};
  return [...before, settlementOf(services, database, { ...lease, ...dates }, end)];
}

/** Corrects the invoices of a lease that is over, and creates the last ones: one for each installment. */
export function settleLease(
  services: Services,
  call: Pick<Call, 'database' | 'user'>,
  given: StoredLease,
  end: EndTerms,
  previous?: StoredLease,
): StoredLease {
  const { database, user } = call;
  const write = writesInvoices.get(services);
  if (!write) return given;
  const former = formerOf(services, database, given, end.last);
  const before = former && settleLease(services, call, former, { ...end, charges: false });
  const lease = { ...given, ...(before && pick(before, NEXT_DATES)) };
  const settlement = settlementOf(services, database, lease, end, previous);
  // Refunds are due at once if the lease goes on, or if a stay becomes cheaper.
  const [until, last] = end.last === FOREVER ? [settlement.period.end, agencyDay()] : [end.last, end.last];
  for (const { invoice, items } of settlement.open)
    lowersInvoice.get(services)?.(database, invoice.id, items, until, user.uid);
  const { termination } = lease;
  const { first_rental_installment = lease.first_rental_installment } = settlement.unbilled;
  const parts = partsOf(settlement, termination.installments, last);
  const written = parts.map((part, place) => {
    const invoice = lastInvoiceOf(services, database, lease, settlement, part, [place, parts.length]);
    return { ...part, value: invoice.total, invoice_id: write(database, invoice, user.uid) };
  });
  const billed = termination.installments.filter((part) => part.invoice_id);
  const invoice_id = written[0]?.invoice_id ?? null;
  return leaseRecords(services).update(database, lease.db_id, {
    ...settlement.unbilled,
    ...(invoice_id && {
      has_invoice: true,
      first_rental_installment: first_rental_installment.map((part) =>
        part.invoice_id ? part : { ...part, invoice_id },
      ),
    }),
    termination: { ...termination, installments: [...billed, ...written] },
  })!;
}

/** The installments in which the total is billed, as the user has chosen them. What goes back is paid at once. */
function partsOf(
  settlement: Settlement,
  installments: readonly VacationRentalInstallment[],
  last: Day,
): VacationRentalInstallment[] {
  const lines = linesOf(settlement);
  if (!lines.length) return [];
  const open = installments.filter((part) => !part.invoice_id);
  if (sumMoney(lines.map(({ value }) => value)) > 0 && open.length) return open;
  const tomorrow = addDays(agencyDay(), 1);
  const due_date = last > tomorrow ? last : tomorrow;
  return [open[0] ?? { value: 0, due_date, description: '', invoice_id: null }];
}

/**
 * Lets a lease that is over bill again what its canceled last invoice had charged or returned. Another invoice may still do the
 * same: a copy, or a further installment.
 */
export function billAgain(
  services: Needs,
  database: string,
  { db_id, lease: named, items: canceled }: { db_id: number; lease: { db_id: number } | null; items: InvoiceItem[] },
): void {
  const id = named?.db_id ?? 0;
  const lease = leaseRecords(services).get(database, id);
  if (!lease || !isOver(lease) || lease.lease_type === 'vacation_rental') return;
  const standing = standingInvoices.get(services)?.(database, id) ?? [];
  const others = standing.flatMap(({ items }) => items);
  const isSame = ({ covers: one }: InvoiceItem, { covers: other }: InvoiceItem): boolean =>
    !!one && one.from === other?.from && one.item?.id === other?.item?.id && one.item?.part === other?.item?.part;
  const isRepeated = (line: InvoiceItem): boolean =>
    line.value * sumMoney(others.filter((other) => isSame(line, other)).map(({ value }) => value)) > 0;
  const isLast = !hasRent({ items: canceled }) || !standing.some((one) => one.id > db_id && hasRent(one));
  if (!isLast || canceled.some(isRepeated)) return;
  // The other installments of a debt were canceled before.
  const lines = canceled.map((line) => {
    const { ends, each, of = 1, part = 1 } = line.covers?.item ?? {};
    return ends && !line.covers!.from ? { ...line, value: toCents(each! * (of - part + 1)) } : line;
  });
  const isRefund = canceled.some(({ covers, value }) => covers && !covers.item && value < 0);
  const before = isRefund ? nextWithoutRefunds(lease, standing) : undefined;
  const { items, next } = unbilledWithout(lease, lines, before);
  const { termination } = lease;
  const installments = termination.installments.filter((part) => part.invoice_id !== String(db_id));
  leaseRecords(services).update(database, id, {
    items,
    termination: { ...termination, installments },
    first_rental_installment: feePartsWithout(lease, [db_id]),
    ...nextDates(lease, next),
  });
}

const FOREVER: Day = '9999-12-31';

/** A lease that goes on has no last day: what it hasn't got back yet stays billed. */
export const GOES_ON: EndTerms = { last: FOREVER, byDays: true, charges: false };

/** The last day of a lease that a user ends without naming one. Nothing that is paid goes back then. */
export function usualLastDay(services: Needs, database: string, lease: StoredLease, today = agencyDay()): Day {
  const { status, indeterminate, end_at, next_invoice_start_at: next } = lease;
  if (status === 'suspended' && next) return addDays(next, -1);
  if (!indeterminate && end_at.slice(0, 10) <= today) return end_at.slice(0, 10);
  const invoices = [lease.db_id, lease.continues ?? []]
    .flat()
    .flatMap((id) => standingInvoices.get(services)?.(database, id) ?? []);
  const paid = invoices.filter(({ isOpen }) => !isOpen).flatMap(rentsOn);
  // Days from the next invoice on were paid back.
  const days = paid.map(({ until }) => (next && until! >= next ? addDays(next, -1) : until!));
  return [today, ...days].sort().at(-1)!;
}

const endOf = ({ termination, lease_type, status, value, items }: StoredLease): unknown => [
  termination.move_out_date,
  termination.calculate_proportional_days,
  lease_type === 'vacation_rental' && [status, value, items],
];

/** Whether a lease runs. Guests owe the whole price of a stay until it is canceled, also if it has ended. */
const owesAll = (lease: StoredLease): boolean =>
  lease.lease_type === 'vacation_rental' ? !isStaySettled(lease) : !isOver(lease);

/** The debts that users enter for the end of a lease, such as a penalty. Stays have their own rule: see `agreedFor`. */
export function addedFor(before: StoredLease, { items = [], ...changes }: Partial<StoredLease>): string[] | undefined {
  const { status, lease_type } = { ...before, ...changes };
  // A refund that stays open may still charge them, and give them back when the lease ends again.
  if (!isOver({ status }) || lease_type === 'vacation_rental') return before.added;
  const isNew = (item: LeaseItem): boolean => isDebt(item) && !before.items.some(({ id }) => id === item.id);
  const added = [...(before.added ?? []), ...items.flatMap((item) => (isNew(item) && item.id) || [])];
  return added.length ? added : undefined;
}

/** Takes such debts off a lease that goes on, and off its open invoices. */
function withoutAdded(
  services: Services,
  { database, user }: Pick<Call, 'database' | 'user'>,
  lease: StoredLease,
  { added = [], termination }: StoredLease,
): StoredLease {
  if (!added.length) return lease;
  const isAdded = (id = ''): boolean => added.includes(id);
  const canceled: number[] = [];
  const again: InvoiceItem[] = [];
  for (const invoice of standingInvoices.get(services)?.(database, lease.db_id) ?? []) {
    const { id, isOpen, isOpenRefund, hasPayments, items } = invoice;
    const own = items.filter(({ covers }) => !isAdded(covers?.item?.id));
    if (!(isOpen || isOpenRefund) || own.length === items.length) continue;
    // A refund is canceled, and what it has charged is billed again.
    const kept = isOpenRefund ? [] : own;
    if (isOpenRefund) again.push(...own);
    if (!kept.length && !hasPayments) canceled.push(id);
    lowersInvoice.get(services)?.(database, id, kept, termination.move_out_date!, user.uid);
  }
  const unbilled = again.length ? unbilledWithout(lease, again) : undefined;
  return leaseRecords(services).update(database, lease.db_id, {
    items: (unbilled ?? lease).items.filter(({ id }) => !isAdded(id)),
    first_rental_installment: feePartsWithout(lease, canceled),
    ...(unbilled && nextDates(lease, unbilled.next)),
  })!;
}

/**
 * Settles a lease after a change of its end: it is over now, ends on another day, or goes on. That of a lease which never ran, or of
 * which the agency manages only the first rent, changes nothing. `isBilled` says whether an ended lease gets a last invoice.
 */
export function followEnd(
  services: Services,
  call: Pick<Call, 'database' | 'user'>,
  lease: StoredLease,
  before: StoredLease,
  isBilled: boolean,
): StoredLease {
  const { status, lease_type, termination, value } = lease;
  const { move_out_date: last, calculate_proportional_days: byDays } = termination;
  const isStay = lease_type === 'vacation_rental';
  if (owesAll(lease)) {
    const changes = !owesAll(before) || (isStay && lease.has_invoice && value !== before.value);
    return changes ? withoutAdded(services, call, settleLease(services, call, lease, GOES_ON, before), before) : lease;
  }
  if (!last || before.tenant_stays || !(hasBegun(before) || isOver(before))) return lease;
  const isSame = isOver(before) && !differ(endOf(lease), endOf(before));
  const owes = termination.installments.some((part) => !part.invoice_id);
  if (status === 'ended' ? isOver(before) || isStay : isSame && (isStay || !owes)) return lease;
  return settleLease(services, call, lease, {
    last,
    byDays: byDays || status === 'ended',
    charges: isBilled || status === 'canceled',
  });
}
