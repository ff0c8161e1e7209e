/*
 * Counts deals, properties and contacts per user and month, along with what is left pending.
 * performancesOf reads deals and contacts for all users in one go and groups them by user;
 * performanceOf then takes its share from those maps and queries properties and calendar items for
 * each user. Lists of dates are the common form: byMonth spreads them over months, and their
 * lengths give the totals.
 */
import { calendarRecords, isOver } from '#local/calendar/calendar-records';
import { contactRecords, type StoredContact } from '#local/contacts/contact-records';
import { agencyDay } from '#local/settings/agency-day';
import { dealRecords, type StoredDeal } from '#local/deals/deal-records';
import { DealView } from '#local/deals/deal-view';
import { businessGroups } from '#local/deals/pipelines/pipeline-records';
import { plannedActivities } from '#local/deals/planned';
import { propertyRecords } from '#local/properties/property-records';
import type { Services } from '#local/services';
import type { UserProfile } from '#core/user/user-profile';
import type { CountedFigure, MonthCounts, UserPerformanceReport } from '#reports/user-performance';
import type { Reader } from '../sources/report-source.ts';

/**
 * '2027-03-15' adds one to counts['2027']['3']. Months and years without a date have no key, so
 * readers must fall back to 0.
 */
function byMonth(dates: readonly string[]): MonthCounts {
  const counts: MonthCounts = {};
  for (const date of dates) {
    // The agency's day decides, so a moment near midnight counts in the month that the agency was
    // in.
    const day = agencyDay(date);
    const [year, month] = [day.slice(0, 4), String(Number(day.slice(5, 7)))];
    const months = (counts[year] ??= {});
    months[month] = (months[month] ?? 0) + 1;
  }
  return counts;
}

/** The figures of each user, counted from the records themselves. */
export function performancesOf(
  services: Services,
  reader: Reader,
  users: readonly UserProfile[],
): UserPerformanceReport[] {
  const { database } = reader;
  const uids = users.map(({ uid }) => uid);
  const known: Known = {
    view: new DealView(services, reader),
    planned: plannedActivities(services, database),
    dealsOf: Map.groupBy(
      dealRecords(services).all(database, { user: uids, group: businessGroups(services, database) }),
      (deal) => deal.user,
    ),
    contactsOf: Map.groupBy(contactRecords(services).all(database, { manager: uids }), (contact) => contact.manager),
  };
  return users.map((user) => performanceOf(services, database, user, known));
}

/** Data for all users, read once. */
interface Known {
  view: DealView;
  /**
   * Keyed by the deal's id as a string; only the presence of a key matters.
   */
  planned: ReadonlyMap<string, unknown>;
  dealsOf: ReadonlyMap<string, StoredDeal[]>;
  contactsOf: ReadonlyMap<string, StoredContact[]>;
}

function performanceOf(
  services: Services,
  database: string,
  { uid, fullname, profile_image_url }: UserProfile,
  { view, planned, dealsOf, contactsOf }: Known,
): UserPerformanceReport {
  // Users without deals have no entry in the map.
  const deals = dealsOf.get(uid) ?? [];
  // Deals without a closing date are left out here, so the totals leave them out as well and still
  // equal the sum of the months.
  const closed = (status: string): string[] =>
    deals.filter((deal) => deal.status === status && deal.date_close).map((deal) => deal.date_close);
  // The Record type makes a figure without its list fail to compile. A property counts for the
  // user linked to it as listing broker, by the month it was created, and buildings don't count.
  const dates: Record<CountedFigure, string[]> = {
    deals: deals.map((deal) => deal.created_at),
    deals_win: closed('win'),
    deals_lost: closed('lost'),
    properties: propertyRecords(services)
      .all(database, { links: { has: `${uid} listing broker` }, building: false })
      .map((property) => property.created_at),
    contacts: (contactsOf.get(uid) ?? []).map((contact) => contact.created_at),
  };
  const open = deals.filter((deal) => deal.status === 'in progress');
  // Object.entries widens the keys to string, so the cast restores their type.
  const figures = Object.entries(dates) as [CountedFigure, string[]][];
  return {
    ...(Object.fromEntries(figures.map(([name, all]) => [name, byMonth(all)])) as Record<CountedFigure, MonthCounts>),
    general: Object.fromEntries(figures.map(([name, all]) => [name, all.length])) as Record<CountedFigure, number>,
    pendencies: {
      deals_stagnant: open.filter((deal) => view.isStagnant(deal)).length,
      deals_without_task: open.filter((deal) => !planned.has(String(deal.db_id))).length,
      timeline_late: calendarRecords(services)
        .all(database, { user: uid, open: true })
        .filter((item) => isOver(item)).length,
    },
    user: { db_id: uid, name: fullname, profile_image_url: profile_image_url ?? null },
    updated_at: new Date().toISOString(),
  };
}
