import type { AgencyParameters, RentalParameters } from '#core/agency/agency-parameters';
import { fillParameters } from '#core/agency/fill-parameters';
import { addDays, type Day } from '#core/dates/day';
import { clockAt } from '#core/dates/instant';
import { escapeHtml } from '#core/markup/escape-html';
import { notify } from '#local/notifications/notifications';
import { allows, levelOn } from '#local/rest/rights';
import type { Services } from '#local/services';
import { agencyDay, AGENCY_ZONE } from '#local/settings/agency-day';
import { rulesIn, staffOf } from '#local/users/user-records';
import type { NotificationType } from '#notifications/notification';
import { nameOfLease } from './lease-names.ts';
import { leaseRecords, type StoredLease } from './lease-records.ts';

const HOUR = 3_600_000;
/** Notices about guests come a day before, an hour before, and at the time of arrival or departure. */
const BEFORE = { _tomorrow: 24 * HOUR, _shortly: HOUR, '': 0 };
/** When to announce the last day for which a lease is billed, in days before it. The tenant may stay longer. */
const BEFORE_END = [30, 0];

interface Span {
  since: Date;
  now: Date;
}

/**
 * Notifies the users chosen in the agency's parameters about arriving and leaving guests, and about leases, guarantees
 * and insurances that will end.
 */
export function sendLeaseNotices(services: Services, now = new Date()): void {
  const { documents } = services;
  services.db.forEach(documents.find<AgencyParameters>('parameters'), ({ id: database, data }) => {
    const last = documents.get<{ at: string }>('lease_notices', database);
    documents.set('lease_notices', database, { at: now.toISOString() });
    if (!last || !data.rental) return;
    const { rental, namespace_administrator } = fillParameters(data);
    const since = new Date(last.at);
    sendStayNotices(services, database, rental, namespace_administrator, { since, now });
    sendExpiryNotices(services, database, rental, namespace_administrator, { since, now });
  });
}

function sendStayNotices(
  services: Services,
  database: string,
  { users_to_vacation_rental: chosen }: RentalParameters,
  administrator: string,
  { since, now }: Span,
): void {
  const readers = readersOf(services, database);
  const told = chosen.includes('all') ? readers : readers.filter((uid) => chosen.includes(uid));
  // Skip notices that are more than an hour late.
  const from = Math.max(since.getTime(), now.getTime() - HOUR);
  const days = { from: addDays(agencyDay(now), -1), to: addDays(agencyDay(now), 2) };
  for (const [column, moment] of [
    ['start', 'start_at'],
    ['end', 'end_at'],
  ] as const)
    for (const lease of leaseRecords(services).all(database, { stay: true, status: 'active', [column]: days }))
      for (const [when, before] of Object.entries(BEFORE)) {
        const time = Date.parse(lease[moment]) - before;
        if (time <= from || time > now.getTime()) continue;
        const hour = clockAt(new Date(lease[moment]), AGENCY_ZONE).time.slice(0, 5);
        const type = `${column}_vacation_rental${when}` as NotificationType;
        for (const uid of told.length ? told : [administrator]) tell(services, database, uid, lease, { type, hour });
      }
}

function sendExpiryNotices(
  services: Services,
  database: string,
  { guarantee_expiring_notify_days, insurance_expiring_notify_days, user_default }: RentalParameters,
  administrator: string,
  { since, now }: Span,
): void {
  const [last, today] = [agencyDay(since), agencyDay(now)];
  if (last === today) return;
  const readers = readersOf(services, database);
  const uid = [user_default?.db_id, administrator].find((one) => one && readers.includes(one));
  if (!uid) return;
  const ends = [
    ['guaranteed_until', guarantee_expiring_notify_days, 'lease_guarantee_to_expire'],
    ['insured_until', insurance_expiring_notify_days, 'lease_insurance_to_expire'],
    ...BEFORE_END.map((days) => ['billed_until', days, 'lease_to_end'] as const),
  ] as const;
  for (const [column, notice, title] of ends) {
    const endingIn = (from: Day, to: Day): StoredLease[] =>
      leaseRecords(services).all(database, { status: 'active', [column]: { from, to } });
    const due = endingIn(addDays(last, notice + 1), addDays(today, notice));
    // Leases that ran before they were registered may be past their day of notice.
    const late = endingIn(today, addDays(last, notice)).filter((one) => agencyDay(new Date(one.created_at)) >= last);
    for (const lease of [...due, ...late]) tell(services, database, uid, lease, { type: 'system', title });
  }
}

/**
 * Notifies the users who have entered the leases of a property that has been sold: payouts go to the seller until the
 * buyer is the owner (`isTransferred`), and tenants who buy their home are billed until their lease is ended.
 */
export function tellOfSale(
  services: Services,
  database: string,
  property: number,
  buyers: readonly number[],
  isTransferred: boolean,
): void {
  for (const lease of leaseRecords(services).all(database, { property, over: false, stay: false })) {
    const isTenants = lease.tenants.some(({ id }) => buyers.includes(id));
    if (isTransferred && !isTenants) continue;
    const title = isTenants ? 'let_home_sold_to_tenant' : 'let_home_sold';
    tell(services, database, readerFor(services, database, lease), lease, { type: 'system', title });
  }
}

function tell(
  services: Services,
  database: string,
  uid: string,
  lease: StoredLease,
  notice: { type: NotificationType; title?: string; hour?: string },
): void {
  const name = nameOfLease(services, database, lease);
  notify(services, database, uid, {
    title: name,
    ...(notice.title && { description: escapeHtml(name) }),
    ...notice,
    action: 'open_lease',
    link: { type: 'Lease', lease_code: lease.code },
  });
}

/**
 * Who gets a notice about a lease or contract: the user who entered it, or '' for the administrator if that user may no
 * longer read it.
 */
export const readerFor = (services: Services, database: string, { created_by }: { created_by: string }): string =>
  readersOf(services, database).includes(created_by) ? created_by : '';

/** Users of the agency who may read leases. */
function readersOf(services: Services, database: string): string[] {
  return staffOf(services, database)
    .filter((profile) => allows(levelOn(rulesIn(services, profile, database), 'lease_management'), 'read'))
    .map(({ uid }) => uid);
}
