import { pick } from '#core/utils/pick';
import { agencyDay } from '#local/settings/agency-day';
import { contactRecords, type StoredContact } from '#local/contacts/contact-records';
import { applyHomeState } from '#local/homes/home-state';
import type { StoredProperty } from '#local/properties/property-records';
import type { Call } from '#local/rest/api';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import { keepRevision, statesOf } from '#local/timeline/revisions';
import type { LeaseInsurance } from '#leases/lease-guarantee';
import { chargeOfInsurance, isMonthly, type LeaseItem } from '#leases/lease-item';
import { itemsOf } from './billing/items-left.ts';
import { isAdded } from './billing/agreed-stay.ts';
import { readjustLease } from './billing/readjustment.ts';
import { countInProgress, keepAccounts, tellLease } from './lease-effects.ts';
import { followEnd } from './lease-ending.ts';
import { standingInvoices } from './lease-hooks.ts';
import { isOver, leaseRecords, type StoredLease } from './lease-records.ts';
import { requireSound } from './lease-refusals.ts';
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
  const restored = leases.putBack(database, {
    ...state,
    ...(before && keptSince(services, database, before, state)),
    updated_at: new Date().toISOString(),
  });
  const readjusted = readjustLease(services, database, restored, agencyDay(), before?.last_annual_readjustment_at);
  const after = before ? followEnd(services, call, readjusted, before, true) : readjusted;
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
function keptSince(services: Services, database: string, now: StoredLease, then: StoredLease): Partial<StoredLease> {
  const { installments } = now.termination;
  const billed = isOver(now) ? installments.filter((part) => part.invoice_id) : [];
  return {
    ...billingOf(now),
    ...hiredSince(now, then),
    items: itemsSince(services, database, now, then),
    termination: { ...then.termination, installments: billed },
  };
}

function billingOf(now: StoredLease): Partial<StoredLease> {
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

/**
 * The items of the revision without the parts that were billed since, and the debts that were entered since then. Monthly
 * amounts are terms of the lease, like the rent, unless the services have added them: for a hired bond, or for days that an
 * invoice no longer charges.
 */
function itemsSince(services: Services, database: string, now: StoredLease, then: StoredLease): LeaseItem[] {
  const lines = (standingInvoices.get(services)?.(database, now.db_id) ?? []).flatMap(({ items }) => items);
  const isSame = (one: LeaseItem, other: LeaseItem): boolean => one.id === other.id;
  const billed = lines.flatMap((line) => (line.covers?.item ? { ...line, id: line.covers.item.id } : []));
  const items = withKnownIds(withoutCanceled(now, then), [...now.items, ...billed]);
  const restored = items.flatMap((item) => {
    const today = now.items.find((one) => isSame(one, item));
    // A single discount is monthly if only some of its days are still to be billed.
    const monthly = today?.monthly && { recurrent: true, monthly: true };
    if (today) return { ...item, ...pick(today, ['repeat_index', 'due_date', 'bill_day']), ...monthly };
    const charged = lines.flatMap(({ covers }) => (covers?.item && covers.item.id === item.id ? covers.item : []));
    if (charged.some(({ ends }) => ends)) return [];
    return { ...item, repeat_index: Math.max(item.repeat_index, ...charged.map(({ part }) => part + 1)) };
  });
  const entered = now.items.filter(
    (item) => !isAdded(now, item.id) && (item.monthly || !isMonthly(item)) && !items.some((one) => isSame(one, item)),
  );
  return [...restored, ...entered];
}

/** The items of the revision without the installments of insurances that were canceled since. */
function withoutCanceled(now: StoredLease, then: StoredLease): LeaseItem[] {
  const canceled = then.insurances.filter(
    ({ insurance_id, status }) =>
      status === 'active' &&
      now.insurances.some((one) => one.insurance_id === insurance_id && one.status === 'canceled'),
  );
  const charges = canceled.map((one) => chargeOfInsurance(then.items, then.insurances, one));
  return itemsOf(then).filter((_, i) => !charges.includes(i));
}

type Named = Pick<LeaseItem, 'id' | 'description' | 'behavior'>;

/** Older versions have items without ids. They are recognized by their description and kind. */
function withKnownIds(items: readonly LeaseItem[], known: readonly Named[]): LeaseItem[] {
  const free = new Map(known.map((one) => [one.id, one]));
  return items.map((item) => {
    const isSame = (one: Named): boolean => one.description === item.description && one.behavior === item.behavior;
    const same = item.id ? undefined : [...free.values()].find(isSame);
    free.delete(same?.id);
    return same ? { ...item, id: same.id } : item;
  });
}

/** Keeps hired guarantees and insurances: the insurer still wants to be paid. */
function hiredSince(now: StoredLease, then: StoredLease): Pick<StoredLease, 'guarantee' | 'insurances'> {
  const { guarantee_type, details } = now.guarantee;
  const bond = guarantee_type === 'migra_surety_bond' && details.surety_bond_number;
  const guaranteed = !!bond || (guarantee_type === 'credpago' && !!details.property_id);
  const policies = now.insurances.filter((one) => one.insurance_id);
  const isHired = ({ insurance_id, description, start_at }: LeaseInsurance): boolean =>
    policies.some((one) =>
      insurance_id ? one.insurance_id === insurance_id : one.description === description && one.start_at === start_at,
    );
  const others = then.insurances.filter((one) => !isHired(one));
  return {
    guarantee: guaranteed ? now.guarantee : then.guarantee,
    insurances: [...policies, ...others].sort((one, other) => one.start_at.localeCompare(other.start_at)),
  };
}
