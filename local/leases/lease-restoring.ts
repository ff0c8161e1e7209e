import { agencyDay } from '#local/settings/agency-day';
import { contactRecords, type StoredContact } from '#local/contacts/contact-records';
import { applyHomeState } from '#local/homes/home-state';
import type { StoredProperty } from '#local/properties/property-records';
import type { Call } from '#local/rest/api';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import { enteredSince } from '#local/timeline/entered-since';
import { keepRevision, statesOf } from '#local/timeline/revisions';
import { isMonthly, isWithholding, type LeaseItem } from '#leases/lease-item';
import { keepRent, lastInvoicesOf, leftAfterEnd, returnedRent } from './billing/after-end.ts';
import { periodAfter } from './billing/invoice-periods.ts';
import { itemsAfter, itemsBefore, itemsOf } from './billing/items-left.ts';
import { nextPeriodOf, periodTermsOf } from './billing/next-invoice.ts';
import { itemsOwed } from './billing/last-invoices.ts';
import { readjustLease } from './billing/readjustment.ts';
import { countInProgress, keepAccounts, tellLease } from './lease-effects.ts';
import { isOver, leaseRecords, type StoredLease } from './lease-records.ts';
import { requireSound } from './lease-refusals.ts';
import { BOND_ITEM, INSURANCE_ITEM } from './partners.ts';
import { payeesToday } from './payees.ts';

/** Restores an earlier revision of a lease. Invoices, insurances and notices since then stay as they are. */
export function restoreLease(
  services: Services,
  call: Pick<Call, 'database' | 'user' | 'rules'>,
  then: StoredLease,
): StoredLease {
  const { database, user } = call;
  const leases = leaseRecords(services);
  const before = leases.get(database, then.db_id);
  const homes = statesOf<StoredProperty>(services, database, 'property', then.property_id ?? 0);
  // The oldest revision also stands for the time before it was stored.
  const { owners } = (homes.findLast(({ at }) => at <= then.updated_at) ?? homes[0])?.state ?? {};
  const beneficiaries = isOver(then) || !owners ? then.beneficiaries : payeesToday(services, database, then, owners);
  const state = { ...then, beneficiaries };
  requireSound(services, call, state, before);
  requirePeople(services, database, state);
  if (before && !isOver(then)) keepRent(services, call, before);
  const restored = leases.putBack(database, {
    ...state,
    ...(before && keptSince(services, database, before, state)),
    updated_at: new Date().toISOString(),
  });
  const after = readjustLease(services, database, restored, agencyDay(), before?.last_annual_readjustment_at);
  for (const id of new Set([before?.property_id, after.property_id])) applyHomeState(services, database, id);
  keepAccounts(services, database, after, before);
  countInProgress(services, database);
  keepRevision(services, database, { kind: 'lease', id: after.db_id, before, after, by: user.uid });
  tellLease(services, database, after, 'revision_restored', user.uid);
  return after;
}

/**
 * Refuses to restore a lease whose contacts or bank accounts were deleted. A lease that is over needs only its tenants.
 */
function requirePeople(services: Services, database: string, lease: StoredLease): void {
  const { tenants, beneficiaries, guarantee } = lease;
  const find = (id: number): StoredContact | undefined => contactRecords(services).get(database, id);
  const payees = isOver(lease) ? [] : beneficiaries;
  const needed = [...[...tenants, ...payees].map(({ id }) => id), ...(isOver(lease) ? [] : guarantee.sponsors)];
  if (!needed.every(find)) refuse(400, 'contactIsDeleted');
  const isGone = ({ id, bank_account }: (typeof payees)[number]): boolean =>
    !!bank_account && !find(id)!.bank_data.some((account) => account.id === bank_account);
  if (payees.some(isGone)) refuse(400, 'payeeWithoutAccount');
}

/** What stays as it is now: all that was billed or hired since the revision. */
function keptSince(services: Services, database: string, before: StoredLease, then: StoredLease): Partial<StoredLease> {
  const left = then.status === 'canceled' ? {} : leftAfterEnd(services, database, before);
  const now = { ...before, ...left };
  const charged = then.status === 'canceled' ? [] : chargedAtEnd(services, database, before, then);
  const isCharged = ({ description }: LeaseItem): boolean => charged.includes(description);
  const kept = hired(now, { ...then, items: then.items.filter((item) => !isCharged(item)) });
  // Monthly items were charged only up to the move-out.
  const monthly = now.items.filter((item) => isMonthly(item) && isCharged(item));
  const returned = isOver(then) ? [] : returnedRent(services, database, now);
  const items = [...kept.items, ...monthly, ...returned, ...owedSince(now, kept.items)];
  return { ...billed(now), ...kept, items, termination: owed(now, then) };
}

/**
 * Charges and credits that were entered since the revision and aren't billed yet: they are still owed. An item of the
 * revision may have another value or name now. Monthly amounts are terms of the lease, like the rent.
 */
function owedSince(now: StoredLease, kept: readonly LeaseItem[]): LeaseItem[] {
  const isNamed = (one: LeaseItem, other: LeaseItem): boolean => one.description === other.description;
  const isWorth = (one: LeaseItem, other: LeaseItem): boolean =>
    one.value === other.value && one.behavior === other.behavior;
  const isEqual = (one: LeaseItem, other: LeaseItem): boolean => isNamed(one, other) && isWorth(one, other);
  return enteredSince(now.items, kept, isEqual, isNamed, isWorth).filter(
    (item) => !isMonthly(item) && !isWithholding(item),
  );
}

/** The items that last invoices have charged since the revision. The lease may have run again meanwhile. */
function chargedAtEnd(services: Services, database: string, before: StoredLease, then: StoredLease): string[] {
  const since = statesOf<StoredLease>(services, database, 'lease', then.db_id).filter(({ at }) => at > then.updated_at);
  return [...since.map(({ state }) => state), before]
    .filter((state) => lastInvoicesOf(services, database, state).length)
    .flatMap((state) => itemsOwed(state).map(({ description }) => description));
}

function billed(now: StoredLease): Partial<StoredLease> {
  const {
    has_invoice,
    first_rental_installment,
    vacation_rental_receipt_option,
    next_invoice_start_at,
    next_invoice_end_at,
    next_invoice_due_date,
    next_invoice_generate_in,
  } = now;
  if (!has_invoice) return {};
  const dates = { next_invoice_start_at, next_invoice_end_at, next_invoice_due_date, next_invoice_generate_in };
  return { has_invoice, first_rental_installment, vacation_rental_receipt_option, ...dates };
}

/** Keeps the current termination if the lease stays canceled, because installments may have been billed since. */
const owed = (now: StoredLease, then: StoredLease): StoredLease['termination'] =>
  now.status === 'canceled' && then.status === 'canceled' ? now.termination : then.termination;

/** The items of the revision, without the parts that were billed since then. */
function itemsLeft(now: StoredLease, then: StoredLease): LeaseItem[] {
  const [terms, until] = [periodTermsOf(then), now.has_invoice ? (now.next_invoice_start_at ?? '') : ''];
  let items = itemsOf(then);
  let period = nextPeriodOf(then, then.updated_at.slice(0, 10));
  // The first invoice always takes the items, even if its period was moved to an earlier date.
  let taken = now.has_invoice && !then.has_invoice;
  // Invoices that were canceled with the lease are billed again.
  if (!taken && until && until < period.start) return itemsBefore(items, until, period.start);
  for (; taken || period.start < until; period = periodAfter(terms, period)) {
    items = itemsAfter(items, period, terms);
    taken = false;
  }
  return items;
}

/** Keeps hired guarantees and insurances, and the items that charge them: the insurer still wants to be paid. */
function hired(now: StoredLease, then: StoredLease): Pick<StoredLease, 'guarantee' | 'insurances' | 'items'> {
  const { guarantee_type, details } = now.guarantee;
  const bond = guarantee_type === 'migra_surety_bond' && details.surety_bond_number;
  const guaranteed = !!bond || (guarantee_type === 'credpago' && !!details.property_id);
  const policies = now.insurances.filter((one) => one.insurance_id);
  const others = then.insurances.filter(
    ({ description, start_at }) =>
      !policies.some((one) => one.description === description && one.start_at === start_at),
  );
  const isPremium = ({ description }: LeaseItem): boolean =>
    (!!bond && description === BOND_ITEM) || (!!policies.length && description === INSURANCE_ITEM);
  return {
    guarantee: guaranteed ? now.guarantee : then.guarantee,
    insurances: [...policies, ...others].sort((one, other) => one.start_at.localeCompare(other.start_at)),
    items: [...itemsLeft(now, then).filter((item) => !isPremium(item)), ...now.items.filter(isPremium)],
  };
}
