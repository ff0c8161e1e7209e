/*
 * Stores the reasons for losing a deal and hands them to `registerKeptList`, together with the
 * functions that read, name and check them.
 */
import type { DealLostReason } from '#deals/pipelines/deal-lost-reason';
import { refuse } from '#local/refusal';
import { shapeOf } from '#local/rest/shapes';
import type { Services } from '#local/services';
import { namedOr400, registerKeptList } from '#local/settings/kept-list';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';

type StoredReason = Stored & Omit<DealLostReason, 'db_id'>;

/**
 * Names are indexed in lower case, so sorting and the search for duplicates both ignore case.
 */
export const lostReasons = openOnce<StoredReason>({
  name: 'deal_lost_reason',
  columns: { name: (reason) => reason.name.toLowerCase(), active: (reason) => reason.active },
  orders: [['name']],
});

export function registerLostReasons(services: Services): void {
  const records = lostReasons(services);
  registerKeptList<StoredReason>(services, {
    records,
    plural: '/deal/lost-reason',
    single: '/deal/lost-reason',
    wrap: shapeOf<StoredReason>('deals_lost_reason'),
    // Without `active=true` the list also holds the reasons that were switched off.
    read: ({ database, query }) => ({
      deals_lost_reasons: records.all(database, query['active'] === 'true' ? { active: true } : {}, ['name']),
    }),
    nameOf: ({ name }) => name,
    checked: (sent, database, before) => {
      const name = namedOr400(sent.name);
      // Leaves out the reason being saved, so it can keep its name or change only its capitals.
      if (records.all(database, { name: name.toLowerCase() }).some((other) => other.db_id !== before?.db_id))
        refuse(409, 'Lost reason already exists');
      // Only an explicit `false` switches a reason off; an absent value counts as active.
      return { name, active: sent.active !== false };
    },
  });
}
