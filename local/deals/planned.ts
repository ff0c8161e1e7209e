import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import { activityIn, activityTypes, historyRecords, isOverdue } from '#local/timeline/history';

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
