import { readChoice, recordChoice, writeChoice } from '#core/choices/local-choices';
import type { Entry } from '../entry-details';
import type { ReadEntry } from '../entries/entry-pages';
import type { Timeline } from '../timeline-item';

/** The type of the filter that each kind of record opens with. */
const pinnedFilters = recordChoice<Record<string, string | undefined>>('timeline_filters', 'user');

/** What can be planned, and has a card for it. */
const PLANNED = ['call', 'whatsapp', 'whatsapp_message', 'task', 'visit', 'property_visit', 'property_reserve'];

export const pinnedFilter = (kind: string): string | undefined => readChoice(pinnedFilters)?.[kind];

export function pinFilter(kind: string, type: string | undefined): void {
  writeChoice(pinnedFilters, { ...readChoice(pinnedFilters), [kind]: type });
}

/** A page's entries in the order in which they are shown. Only the first page counts for what is planned. */
export function entriesOf(
  { future = [], history = [] }: Partial<Timeline['timeline_items']>,
  first: boolean,
): ReadEntry<Entry>[] {
  const planned: Entry[] = first ? future.filter(({ type }) => PLANNED.includes(type)) : [];
  return [
    ...planned.map((entry) => ({ entry, key: `planned ${keyOf(entry)}` })),
    ...history.map((entry: Entry) => ({ entry, key: keyOf(entry), at: entry.created_at })),
  ];
}

/** An activity's entry is written anew with every change, and a note has no key until it has left the device. */
function keyOf({ type, details, _id, db_id }: Entry): string {
  return details.calendar_id ? `${type} ${details.calendar_id}` : (_id ?? db_id);
}
