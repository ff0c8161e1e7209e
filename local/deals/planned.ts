import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import { activityIn, activityTypes, historyRecords, isOverdue, placesOf } from '#local/timeline/history';
import type { StoredDeal } from './deal-records.ts';

export interface PlannedActivities {
  scheduled: number;
  overdue: number;
}

/** Planned activities of an agency's deals, by deal. Activities are in the histories until they are done. */
export function plannedActivities(
  services: Pick<Services, 'db'>,
  database: string,
  now = Date.now(),
): Map<string, PlannedActivities> {
  const planned = new Map<string, PlannedActivities>();
  for (const entry of historyRecords(services).all(database, { future: true, type: activityTypes })) {
    const overdue = isOverdue(activityIn(entry), agencyDay(now), now);
    for (const [, deal] of entry.of.map((place) => /^deal:(\d+)$/.exec(place) ?? [])) {
      if (!deal) continue;
      const counts = planned.get(deal) ?? { scheduled: 0, overdue: 0 };
      counts[overdue ? 'overdue' : 'scheduled']++;
      planned.set(deal, counts);
    }
  }
  return planned;
}

/**
 * Returns a function that says when a deal was last worked on: the latest call, visit, note, message or other entry in
 * its history, or by its user in the contact's. Automatic e-mails don't count. Entries before `since` are left out, and
 * those of other deals if only one is asked for.
 */
export function lastActivities(
  services: Pick<Services, 'db'>,
  database: string,
  since: string,
  only?: Worked,
): (deal: Worked) => string {
  const records = historyRecords(services);
  const where = only && { of: { has: [`deal:${only.db_id}`, ...contactPlaces(only)] } };
  const latest = new Map<string, string>();
  const done = records.all(database, { ...where, future: false, type: activityTypes });
  for (const entry of [...done, ...records.all(database, { ...where, future: false, at: { from: since } })]) {
    const { of, by, changed_at: at = entry.at, details } = entry;
    // E-mails from customers have no user either.
    if (!by && details['email_status'] !== 'received') continue;
    const users = new Set([by, activityIn(entry).responsible]);
    for (const place of of)
      for (const key of place.startsWith('deal:') ? [place] : [...users].map((uid) => `${place} ${uid}`))
        if (at > (latest.get(key) ?? '')) latest.set(key, at);
  }
  return (deal) =>
    [`deal:${deal.db_id}`, ...contactPlaces(deal).map((place) => `${place} ${deal.user}`)]
      .map((key) => latest.get(key) ?? '')
      .sort()
      .at(-1)!;
}

type Worked = Pick<StoredDeal, 'db_id' | 'contact_id' | 'user'>;

const contactPlaces = ({ contact_id }: Worked): string[] => (contact_id ? placesOf('person', contact_id) : []);
