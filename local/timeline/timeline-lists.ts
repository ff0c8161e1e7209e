import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import { allows } from '#local/rest/rights';
import type { Services } from '#local/services';
import type { ListQuery } from '#local/store/collection';
import type { Conditions } from '#local/store/conditions';
import type { Timeline } from '#timeline/timeline-item';
import { historyRecords, placesOf, type StoredEntry } from './history.ts';
import { parentOf } from './timeline-parents.ts';
import { TimelineView } from './timeline-view.ts';

const PAGE = 30;
const MOST_PLANNED = 200;

/** The conditions of the filters. Other filters are the types of entries. */
const FILTERS = new Map<string, Conditions>([
  ['', {}],
  ['all', {}],
  ['visit', { type: ['visit', 'property_visit'] }],
  ['message', { type: ['email', 'whatsapp', 'whatsapp_message'] }],
  ['deal', { type: ['deal', 'property_reserve'] }],
  ['document', { type: ['document', 'analysis'] }],
  ['system', { system: true }],
]);

/** A page of a record's history, or of the part for one of its deals. The first page includes planned activities. */
export function readTimeline(services: Services, call: Call): Timeline {
  const { parent_type = '', parent_id = '', deal_id = '', cursor = '', filter = '' } = call.query;
  const parent = parentOf(services, call, parent_type, parent_id);
  const deal = deal_id ? parentOf(services, call, 'deal', deal_id) : undefined;
  // Screens that show a revision request its history like that of a record, but it has none.
  if (!parent || (deal_id && !deal)) return { timeline_items: { future: [], history: [] }, cursor: '' };
  // Users who may read the deal see its part, even if they may not read the contact.
  if (![parent, deal].some((one) => allows(one?.level, 'read'))) refuse(403, 'notPermitted');

  const list = (future: boolean, more: ListQuery): { rows: StoredEntry[]; cursor: string } =>
    historyRecords(services).page(call.database, {
      where: { ...(FILTERS.get(filter) ?? { type: filter }), of: { has: placesOf(parent.kind, parent.db_id) }, future },
      ...(deal && { either: [{ of: { has: placesOf('deal', deal.db_id) } }] }),
      ...more,
    });
  const view = new TimelineView(services, call);
  const past = list(false, { order: ['at'], descending: true, limit: PAGE, cursor });
  const planned = cursor ? [] : list(true, { limit: MOST_PLANNED }).rows;
  const when = (entry: StoredEntry): string => String(entry.details['initial_date'] ?? entry.at);
  return {
    timeline_items: {
      future: planned.sort((a, b) => when(a).localeCompare(when(b))).map((entry) => view.item(entry)),
      history: past.rows.map((entry) => view.item(entry)),
    },
    cursor: past.cursor,
  };
}
