/*
 * Creates, changes and deletes leases, and brings along what hangs on them: the property's owners
 * and state, the next invoice, accounts, notices and revisions. `createLease` and `changeLease`
 * first collect and check the new values, then write inside one transaction that ends in
 * `updateDependents`. A change of landlords on a running lease with invoices takes another path:
 * the lease is ended and `renew` stores a successor. The order of steps matters, because later
 * ones build on what earlier ones stored: owners are read before they change, and dates are stored
 * before an invoice is written from them.
 */
import { pick } from '#core/utils/pick';
import { applyHomeState, leaveHome } from '#local/homes/home-state';
import { requireLinkable } from '#local/contacts/contact-rights';
import { agencyDay, writtenDay } from '#local/settings/agency-day';
import { propertyRecords } from '#local/properties/property-records';
import { requireOnProperty } from '#local/properties/property-rights';
import { letOthersFollowOwners, sameOwners } from '#local/properties/property-hooks';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { agencyParameters } from '#local/settings/parameters';
import { keepRevision } from '#local/timeline/revisions';
import { hasBegun } from '#leases/has-run';
import { fillLease } from '#leases/lease';
import type { OwnerShare } from '#properties/property';
import { agreedFor } from './billing/agreed-stay.ts';
import { dueDateOf, periodAfterInvoice } from './billing/invoice-periods.ts';
import { itemsOf } from './billing/items-left.ts';
import { changesOf, changesTerms, type SentLease, toShares } from './lease-changes.ts';
import { countInProgress, keepAccounts, tellLease, tellStatus } from './lease-effects.ts';
import { addedFor, followEnd, NEXT_DATES, usualLastDay } from './lease-ending.ts';
import { isOver, leaseRecords, type StoredLease } from './lease-records.ts';
import { onlyFindsTenant, requireSound } from './lease-refusals.ts';
import { defaultChecklist } from './lease-words.ts';
import { newLease } from './new-lease.ts';
import { hasInvoices, standingInvoices } from './lease-hooks.ts';
import { payeesToday } from './payees.ts';
import { withoutStaleBilling } from './stale-copy.ts';
import { writeNextInvoice } from './billing/invoice-writing.ts';
import { nextDates, nextPeriodOf, ownersOf, periodTermsOf } from './billing/next-invoice.ts';
import { enteredWithPrice, readjustLease, withPrice } from './billing/readjustment.ts';

type Caller = Pick<Call, 'user' | 'rules' | 'database'>;

export function createLease(services: Services, call: Caller, sent: SentLease): StoredLease {
  const { database, user } = call;
  // An empty list counts as missing. The default is copied so that the lease doesn't share the
  // module's array.
  const checklist = sent.checklist?.length ? sent.checklist : [...defaultChecklist];
  const lease = newLease({ ...changesOf(sent), checklist, created_by: user.uid });
  // The flag is read when the lease ends: `updateDependents` then leaves the tenant's home alone.
  if (onlyFindsTenant(lease, sent.next_invoice)) lease.tenant_stays = true;
  Object.assign(lease, enteredAsEnded(lease));
  requirePeople(services, call, lease, sent);
  requireSound(services, call, lease);
  return services.db.transaction(() => {
    // The owners change before the insert, so that the steps after it already find the new
    // landlords on the property.
    changeOwners(services, call, lease.property_id, sent.owners);
    const stored = leaseRecords(services).insert(database, { ...lease, ...codeOf(services, database, sent) });
    if (stored.status === 'active') tellStatus(services, database, stored, 'active', user.uid);
    else tellLease(services, database, stored, 'lease_created', user.uid);
    return updateDependents(services, call, stored, sent);
  });
}

export function changeLease(services: Services, call: Caller, before: StoredLease, copy: SentLease): StoredLease {
  const { database, user } = call;
  const records = leaseRecords(services);
  const sent = withoutStaleBilling(copy, before);
  // The items from `itemsOf` are only a starting point: items among the sent changes come later in
  // the spread and replace them.
  const changes: Partial<StoredLease> = { items: itemsOf(before), ...changesOf(sent, before) };
  // An unchanged value is skipped, so that saving the form again doesn't count as a new price.
  if (changes.value !== undefined && changes.value !== before.value)
    Object.assign(changes, newRent(services, database, before, { ...changes, value: changes.value }));
  const runsAgain = isOver(before) && !isOver({ ...before, ...changes });
  // A lease that runs again has a new end, so the old termination no longer applies.
  if (runsAgain) changes.termination = fillLease().termination;
  // A change of status decides the flag afresh, and only a lease that was in progress can gain it.
  // The key is set even when the result is undefined, because the spread into `after` would
  // otherwise keep the old flag.
  if (changes.status && changes.status !== before.status)
    changes.tenant_stays =
      (before.status === 'in_progress' && onlyFindsTenant({ ...before, ...changes }, sent.next_invoice)) || undefined;
  // Ending a lease that has begun starts a blank termination with the usual last day. A vacation
  // rental gets no move-out date here; `enteredAsEnded` may still fill it in below and so has to
  // run later.
  if (changes.status === 'ended' && hasBegun(before)) {
    const move_out_date = before.lease_type === 'vacation_rental' ? null : usualLastDay(services, database, before);
    changes.termination = { ...fillLease().termination, move_out_date };
  }
  // The form has stored a new lease before its last save, for a price.
  if (before.status === 'in_progress' && !sent.next_invoice)
    Object.assign(changes, enteredAsEnded({ ...before, ...changes }));
  // Both results depend on the collected changes, so this comes after price, status and
  // termination are settled.
  Object.assign(changes, agreedFor(before, changes), { added: addedFor(before, changes) });
  const after = { ...before, ...changes };
  requirePeople(services, call, after, sent, before);
  // Saves that leave the terms alone skip this check, so they aren't refused for terms that were
  // stored earlier.
  if (changesTerms(sent)) requireSound(services, call, after, before);
  return services.db.transaction(() => {
    // Ending writes the present owners into the lease, so a later sale of the property leaves its
    // landlords as they were. Running again clears that copy.
    if (isOver(after) !== isOver(before)) changes.owners = isOver(after) ? ownersOf(services, database, before) : null;
    if (runsAgain) changes.beneficiaries = payeesToday(services, database, after, before.owners ?? []);
    // The old invoices must stay with the previous landlords, so the lease ends and a new one continues it.
    const renewed = !isOver(after) && before.has_invoice && ownersDiffer(services, database, before, sent.owners);
    // Read before `changeOwners` runs, because `renew` has to store the previous landlords on the
    // lease that ends.
    const owners = ownersOf(services, database, before);
    // On this path the collected changes aren't written to the old lease; they reach the new one
    // through `after`.
    if (renewed) return renew(services, call, before, after, owners, sent);
    changeOwners(services, call, after.property_id, sent.owners);
    const stored = records.update(database, before.db_id, { ...changes, updated_at: new Date().toISOString() })!;
    if (stored.status !== before.status) tellChange(services, database, stored, before, user.uid);
    return updateDependents(services, call, stored, sent, before);
  });
}

/** A stay that is entered as ended was billed elsewhere. See `isStaySettled`. */
function enteredAsEnded(lease: Omit<StoredLease, 'db_id' | 'code'>): Partial<StoredLease> {
  // Keeps the rest of the termination and takes the day part of the end, so `2026-03-15T12:00`
  // would give `2026-03-15`. Other leases get an empty object, which changes nothing when it is
  // merged.
  if (lease.lease_type !== 'vacation_rental' || lease.status !== 'ended') return {};
  return { termination: { ...lease.termination, move_out_date: lease.end_at.slice(0, 10) } };
}

function newRent(
  services: Services,
  database: string,
  before: StoredLease,
  { value, ...changes }: Partial<StoredLease> & Pick<StoredLease, 'value'>,
): Partial<StoredLease> {
  // Without a registered hook there are no invoices to consider, and the price changes as if
  // nothing had been billed.
  const lines = (standingInvoices.get(services)?.(database, before.db_id) ?? []).flatMap(({ items }) => items);
  // Keeps the first days of the billed periods of rent. Lines that cover an item, or that name no
  // first day, drop out through the empty array.
  const billed = lines.flatMap(({ covers }) => (!covers?.item && covers?.from) || []);
  // The value comes last so that the price the user entered wins over the one `withPrice` returns.
  return { ...withPrice(before, value, billed, enteredWithPrice(before, changes)), value };
}

type People = Pick<StoredLease, 'tenants' | 'beneficiaries' | 'guarantee' | 'property_id'>;

/** Refuses contacts that the user may not link. The property's owners are always allowed. */
function requirePeople(services: Services, call: Caller, lease: People, sent: SentLease, before?: People): void {
  // Ids arrive as strings from the form and as numbers from the records, so they are compared as
  // numbers.
  const ids = (people: readonly { id: string | number | null }[] = []): number[] => people.map(({ id }) => Number(id));
  const named = ({ tenants, beneficiaries, guarantee }: People): number[] => [
    ...ids([...tenants, ...beneficiaries]),
    ...guarantee.sponsors,
  ];
  const owners = propertyRecords(services).get(call.database, lease.property_id ?? 0)?.owners;
  // The first list is what the lease shall name, the second what is exempt. People whom the lease
  // named before are exempt too, so a user can save a lease whose contacts they couldn't link
  // themselves.
  requireLinkable(
    services,
    call,
    [...named(lease), ...ids(sent.owners)],
    [...(before ? named(before) : []), ...ids(owners)],
  );
}

export function removeLease(services: Services, { database, user }: Caller, lease: StoredLease): void {
  // The hook's answer counts, even if it is false; the flag stored on the lease is used only when
  // there is no answer.
  if (hasInvoices.get(services)?.(database, lease.db_id) ?? lease.has_invoice) refuse(400, 'leaseHasInvoice');
  if (lease.insurances.some((insurance) => insurance.insurance_id && insurance.status === 'active'))
    refuse(400, 'leaseHasInsurance');
  services.db.transaction(() => {
    // The row goes first, so that the property's state and the count below are worked out without
    // this lease.
    leaseRecords(services).remove(database, lease.db_id);
    tellStatus(services, database, lease, 'deleted', user.uid);
    applyHomeState(services, database, lease.property_id);
    // The deleted lease still has the status it had, so the accounts are given a copy that reads
    // as ended.
    keepAccounts(services, database, { ...lease, status: 'ended' });
    keepRevision(services, database, { kind: 'lease', id: lease.db_id, before: lease, by: user.uid });
    countInProgress(services, database);
  });
}

/**
 * Updates everything that depends on a saved lease: the next invoice, the property's status and the landlords'
 * accounts.
 */
function updateDependents(
  services: Services,
  call: Caller,
  saved: StoredLease,
  sent: SentLease,
  before?: StoredLease,
): StoredLease {
  const { database, user } = call;
  // True only when the user asks for the invoice with this save.
  const isBilled = sent.next_invoice === 'generate_now';
  let lease = saved;
  // The form sends the dates that follow from the settlement. Those stored before say what is billed.
  if (before && changesTerms(sent))
    lease = followEnd(services, call, { ...saved, ...pick(before, NEXT_DATES) }, before, isBilled);
  // A begun lease that is over has its last dates from `followEnd`. They must not be replaced by
  // the form's dates, and no regular invoice may follow. Vacation rentals are left out of this.
  const isSettled = before && isOver(lease) && hasBegun(before) && lease.lease_type !== 'vacation_rental';
  // The form still names the dates from before the end.
  if (!isSettled && (!before || changesTerms(sent)))
    lease = leaseRecords(services).update(database, saved.db_id, datesOf(lease, sent, before))!;
  // The readjustment comes first, so that the invoice already asks the new rent. Both start from
  // the dates that were stored just above.
  if (isBilled && !isSettled)
    lease = writeNextInvoice(services, database, readjustLease(services, database, lease), user.uid);
  // Applies only at the moment the lease ends, not on later saves of an ended one.
  if (before && isOver(lease) && !isOver(before) && !lease.tenant_stays) leaveHome(services, database, before);
  // A change can move the lease to another property, so both are refreshed; the set avoids doing
  // the same one twice.
  for (const id of new Set([before?.property_id, lease.property_id])) applyHomeState(services, database, id);
  keepAccounts(services, database, lease, before);
  if (lease.status === 'in_progress' || before?.status === 'in_progress') countInProgress(services, database);
  // Comes last so that `after` includes the dates, the invoice and whatever else the steps above
  // changed.
  keepRevision(services, database, { kind: 'lease', id: lease.db_id, before, after: lease, by: user.uid });
  return lease;
}

/** The dates of the next invoice. Dates that the user chose are kept if they fit the terms. */
function datesOf(settled: StoredLease, sent: SentLease, before?: StoredLease): Partial<StoredLease> {
  // The form doesn't know the days that are billed again because their refund was canceled.
  const isEarlier = !!before && settled.next_invoice_start_at! < before.next_invoice_start_at!;
  // A date that the form leaves empty isn't a choice, and the settled one stays.
  const chosen = isEarlier ? [] : NEXT_DATES.filter((name) => sent[name]);
  const lease = { ...settled, ...pick(sent, chosen) } as StoredLease;
  // An ended lease gets dates only if an invoice is wanted now. Otherwise the empty result leaves
  // the stored dates alone.
  const billed = lease.status === 'active' || (lease.status === 'ended' && sent.next_invoice === 'generate_now');
  if (!billed || lease.lease_type === 'vacation_rental') return {};
  const period = nextPeriodOf(lease);
  // New billing terms move the due date only if the user left it as it was. For March, going from
  // day 5 to day 30 turns 2026-04-05 into 2026-04-30, while a date typed by hand stays.
  const moved = before && (before.due_day !== lease.due_day || before.billing_mode !== lease.billing_mode);
  if (moved && before.next_invoice_due_date === lease.next_invoice_due_date)
    period.due = dueDateOf(lease, period.start, period.end);
  // "not_generate" means that this rent was billed elsewhere.
  const isBilled = sent.next_invoice === 'not_generate';
  // Rent that was billed elsewhere is skipped by storing the period after it. `isBilled` here
  // means that case, unlike the variable of the same name in `updateDependents`.
  return nextDates(lease, isBilled ? periodAfterInvoice(periodTermsOf(lease), period) : period);
}

/**
 * A lease that becomes active for the first time is told differently from one that returns. A
 * change back to in progress is told to no one here.
 */
function tellChange(services: Services, database: string, lease: StoredLease, before: StoredLease, by: string): void {
  const { status } = lease;
  if (status === 'active')
    tellStatus(services, database, lease, before.status === 'in_progress' ? 'active' : 'reactivated', by);
  else if (status === 'ended' || status === 'canceled' || status === 'suspended')
    tellStatus(services, database, lease, status, by);
}

/** The code that the user typed, unless the agency's codes are generated. */
function codeOf(services: Services, database: string, { code }: SentLease): { code?: string } {
  const { codes = [] } = agencyParameters(services, database);
  // With generated codes a typed one is dropped silently, not refused.
  if (!code || codes.some((rule) => rule.code_type === 'lease' && rule.auto_generate)) return {};
  return leaseRecords(services).byCode(database, code) ? refuse(409, 'leaseCodeTaken') : { code };
}

function ownersDiffer(
  services: Services,
  database: string,
  lease: StoredLease,
  owners: readonly OwnerShare[] | undefined,
): boolean {
  // A missing or empty list means that the form says nothing about owners, so it never counts as a
  // change.
  return !!owners?.length && !sameOwners(toShares(owners), ownersOf(services, database, lease));
}

function changeOwners(
  services: Services,
  call: Caller,
  propertyId: number | null,
  owners: readonly OwnerShare[] | undefined,
): void {
  const property = propertyId && propertyRecords(services).get(call.database, propertyId);
  // Returns before the rights are checked, so a user without write access to the property can
  // still save a lease whose owners stay the same.
  if (!property || !owners?.length || sameOwners(toShares(owners), property.owners)) return;
  requireOnProperty(call, property, 'read_write');
  const changed = propertyRecords(services).update(call.database, propertyId, {
    owners: toShares(owners),
    updated_at: new Date().toISOString(),
  })!;
  letOthersFollowOwners(services, call.database, changed, property.owners, call.user.uid);
}

function renew(
  services: Services,
  call: Caller,
  before: StoredLease,
  after: StoredLease,
  owners: StoredLease['owners'],
  sent: SentLease,
): StoredLease {
  const { database, user } = call;
  const records = leaseRecords(services);
  // Only the status and the landlords change on the old lease; other sent changes belong to its
  // successor.
  const ended = records.update(database, before.db_id, {
    status: 'ended',
    owners,
    updated_at: new Date().toISOString(),
  })!;
  tellStatus(services, database, ended, 'ended', user.uid);
  // Change the owners only now, so that the ended lease keeps its payees.
  changeOwners(services, call, after.property_id, sent.owners);
  // The successor needs an identity of its own, so the old key and code must not reach the insert.
  const { db_id: _id, code: _code, ...terms } = after;
  const now = new Date().toISOString();
  // An initial value of 0 or none falls back to the present one.
  const initial_value = after.initial_value || after.value;
  const next = records.insert(database, {
    ...terms,
    in_progress: true,
    continues: before.db_id,
    initial_value,
    has_invoice: false,
    created_by: user.uid,
    created_at: now,
    updated_at: now,
  });
  tellLease(
    services,
    database,
    next,
    'lease_created',
    user.uid,
    `Continua a locação ${before.code}, com outros proprietários desde ${writtenDay(agencyDay())}.`,
  );
  // Passed without `before`, the successor is treated as new: no end is settled and the tenant
  // doesn't leave the home.
  return updateDependents(services, call, next, sent);
}
