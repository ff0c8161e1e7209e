import { readChoice, recordChoice, writeChoice } from '#core/choices/local-choices';
import type { Entry } from '../entry-details';
import type { ReadEntry } from '../entries/entry-pages';
import type { Timeline } from '../timeline-item';

/** The pinned filter of each kind of record. */
const pinnedFilters = recordChoice<Record<string, string | undefined>>('timeline_filters', 'user');

export const pinnedFilter = (kind: string): string | undefined => readChoice(pinnedFilters)?.[kind];

export function pinFilter(kind: string, type: string | undefined): void {
  writeChoice(pinnedFilters, { ...readChoice(pinnedFilters), [kind]: type });
}

/** A page's entries in the order of display. Planned entries are read only from the first page. */
export function entriesOf(
  { future = [], history = [] }: Partial<Timeline['timeline_items']>,
  first: boolean,
): ReadEntry<Entry>[] {
  const planned: Entry[] = first ? future : [];
  return [
    ...planned.map((entry) => ({ entry, key: `planned ${keyOf(entry)}` })),
    ...history.map((entry: Entry) => ({ entry, key: keyOf(entry), at: entry.created_at })),
  ];
}

/** Not simply `db_id`: each change of an activity writes a new entry, and notes have none before their upload. */
function keyOf({ type, details, _id, db_id }: Entry): string {
  return details.calendar_id ? `${type} ${details.calendar_id}` : (_id ?? db_id);
}
