import { addDays } from '#core/dates/day';
import { sumMoney } from '#core/money/money';
import { isManaged } from '#leases/item-kinds';
import { fillLeaseItem, isMonthly, type LeaseItem } from '#leases/lease-item';
import type { Services } from '#local/services';
import { agencyDay, writtenDay } from '#local/settings/agency-day';
import { agencyLanguage } from '#local/settings/parameters';
import type { Call } from '#local/rest/api';
import { cancelsInvoice, firstCanceled, type StandingInvoice, standingInvoices } from '../lease-hooks.ts';
import { isOver, type StoredLease } from '../lease-records.ts';
import { periodAfter } from './invoice-periods.ts';
import { itemsAfter, itemsBefore } from './items-left.ts';
import { itemsOwed } from './last-invoices.ts';
import { nextDates, nextPeriodOf, periodTermsOf } from './next-invoice.ts';
import { chargedAgain } from './returned-items.ts';

type Needs = Pick<Services, 'db'>;

/** The invoices of these installments that are neither canceled nor deleted. */
function invoicesOf(
  services: Needs,
  database: string,
  parts: readonly { invoice_id: string | null }[],
): StandingInvoice[] {
  const ids = parts.flatMap(({ invoice_id }) => invoice_id ?? []);
  return (ids.length && standingInvoices.get(services)?.(database, ids)) || [];
}

/** The invoices that were created for the end of a lease, unless they are canceled. */
export const lastInvoicesOf = (services: Needs, database: string, lease: StoredLease): StandingInvoice[] =>
  isOver(lease) ? invoicesOf(services, database, lease.termination.installments) : [];

/** The termination of a lease without the parts whose invoices are canceled or deleted: they can be billed again. */
export function standingEnd(services: Needs, database: string, lease: StoredLease): Pick<StoredLease, 'termination'> {
  const standing = lastInvoicesOf(services, database, lease).map(({ id }) => id);
  const installments = lease.termination.installments.filter((part) => standing.includes(part.invoice_id ?? ''));
  return { termination: { ...lease.termination, installments } };
}

/** What a lease that is over still has to bill if it runs again. */
export function leftAfterEnd(services: Needs, database: string, lease: StoredLease): Partial<StoredLease> {
  const left = {
    ...(lastInvoicesOf(services, database, lease).length && leftAfterLast(lease)),
    ...leftOfStay(services, database, lease),
  };
  return { ...left, ...canceledAfterEnd(services, database, { ...lease, ...left }) };
}

/** The months after the move-out whose open invoices were canceled because the lease ended. */
function canceledAfterEnd(services: Needs, database: string, lease: StoredLease): Partial<StoredLease> {
  const { db_id, items, lease_type, termination, next_invoice_start_at: next } = lease;
  const last = termination.move_out_date;
  if (!isOver(lease) || lease_type === 'vacation_rental' || !last || !next) return {};
  const first = firstCanceled.get(services)?.(database, db_id);
  if (!first || first.start <= last || first.start >= next) return {};
  return { ...nextDates(lease, first), items: itemsBefore(items, first.start, next) };
}

/** The last invoices have charged the rent and the monthly items up to the move-out, and all debts. */
function leftAfterLast(lease: StoredLease): Partial<StoredLease> {
  const { move_out_date: last, calculate_proportional_days: byDays } = lease.termination;
  const { next_invoice_start_at: start } = lease;
  const terms = periodTermsOf(lease);
  const owed = itemsOwed(lease);
  let items = lease.items.filter((item) => isMonthly(item) || !owed.includes(item));
  if (!byDays || !last || !start || start > last) return { items };
  for (let billed = nextPeriodOf(lease); billed.end <= last; billed = periodAfter({ ...terms, end_at: null }, billed))
    items = itemsAfter(items, billed);
  return { ...nextDates(lease, periodAfter({ ...terms, end_at: last }, { start, end: last })), items };
}

/**
 * An invoice that returns rent which the tenant hasn't got yet. Later ones would charge a part of that rent. Returned nights of a
 * stay are billed again, so their refund stays.
 */
function unpaidRefund(services: Needs, database: string, lease: StoredLease): StandingInvoice | undefined {
  if (lease.lease_type === 'vacation_rental') return undefined;
  const [last, ...more] = lastInvoicesOf(services, database, lease);
  return last?.isUnpaidRefund && !more.length ? last : undefined;
}

/** Cancels the refund of rent for days after the move-out, unless it is paid. Call it before a lease runs again. */
export function keepRent(
  services: Needs,
  { database, user }: Pick<Call, 'database' | 'user'>,
  lease: StoredLease,
): void {
  const refund = unpaidRefund(services, database, lease);
  if (refund) cancelsInvoice.get(services)?.(database, refund.id, user);
}

/** The rent and monthly items that a tenant got back for days after the move-out, as items that charge them again. */
export function returnedRent(
  services: Pick<Services, 'db' | 'documents'>,
  database: string,
  lease: StoredLease,
): LeaseItem[] {
  const { lease_type, next_invoice_start_at: next, termination, include_in_dimob } = lease;
  // Later last invoices may have billed some of these days, because the tenant stayed longer than announced.
  const invoices = lastInvoicesOf(services, database, lease);
  const value = -sumMoney(invoices.map(({ rent }) => rent));
  if (value <= 0 || !next || !termination.move_out_date || lease_type === 'vacation_rental') return [];
  if (unpaidRefund(services, database, lease)) return [];
  const language = agencyLanguage(services, database);
  const [from, to] = [addDays(termination.move_out_date, 1), addDays(next, -1)].map((day) => writtenDay(day, language));
  const inEnglish = language.startsWith('en');
  const days = inEnglish ? `from ${from} to ${to}` : `de ${from} a ${to}`;
  const description = `${inEnglish ? 'Rent' : 'Aluguel'} ${days}`;
  return [
    fillLeaseItem({
      ...{ description, value, include_in_dimob, charge_management_fee: true },
      behavior: 'charge_tenant_and_onlend',
    }),
    ...chargedAgain(
      invoices.flatMap(({ items }) => items),
      days,
    ),
  ];
}

/** Whether a stay was canceled before its guests came. */
export const isUnusedStay = ({ lease_type, status, start_at, termination }: StoredLease): boolean =>
  lease_type === 'vacation_rental' &&
  status === 'canceled' &&
  !!termination.move_out_date &&
  termination.move_out_date <= start_at.slice(0, 10);

/**
 * What a canceled stay bills again: the installments whose invoices were canceled with it. Guests who never came have got
 * back what they had paid, so they pay it again if they come after all. Bills that the agency had already paid weren't
 * returned.
 */
function leftOfStay(services: Needs, database: string, lease: StoredLease): Partial<StoredLease> {
  const { status, termination, items, vacation_rental_receipt_option: option } = lease;
  if (status !== 'canceled' || !option.installments.length) return {};
  const standing = invoicesOf(services, database, [...option.installments, ...termination.installments]);
  const stands = ({ invoice_id }: { invoice_id: string | null }): boolean =>
    standing.some(({ id }) => id === invoice_id);
  const isReturned = isUnusedStay(lease) && termination.installments.some((part) => part.value < 0 && stands(part));
  const tomorrow = addDays(agencyDay(), 1);
  const installments = option.installments.map((part) => {
    if (!stands(part)) return { ...part, invoice_id: null };
    if (!isReturned) return part;
    return { ...part, invoice_id: null, due_date: part.due_date < tomorrow ? tomorrow : part.due_date };
  });
  const hasReturn = (item: LeaseItem): boolean =>
    items.some((one) => one.description === `Devolução: ${item.description}`);
  const returns = (item: LeaseItem): boolean =>
    items.some((one) => item.description === `Devolução: ${one.description}`);
  return {
    vacation_rental_receipt_option: { ...option, installments },
    ...(isReturned && { items: items.filter((item) => !returns(item) && (!isManaged(item) || hasReturn(item))) }),
  };
}
