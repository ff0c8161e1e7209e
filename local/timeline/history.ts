import type { Day } from '#core/dates/day';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';
import { type ActivityDetails, timelineTypes } from '#timeline/timeline-item';
import type { TimelineNote } from '#timeline/timeline-note';

/** The kinds of records that have a history. */
export type HistoryParent = 'person' | 'organization' | 'lead' | 'property' | 'deal' | 'lease' | 'contract';

export interface HistoryLink {
  /** "Deal", "Lease", "Contract", "Property", or the kind of a contact. */
  type: string;
  link_id?: string;
  link_code?: string;
  title?: string;
  profile_image_url?: string | null;
}

/** Something that happened to one record or several, or that is planned. */
export interface HistoryEntry {
  /** The records whose histories show it. */
  of: [kind: HistoryParent, db_id: number | string][];
  type: string;
  details: Record<string, unknown>;
  links?: HistoryLink;
  status?: string;
  /** The uid of who did it; nothing for what the system does itself. */
  by?: string;
  /** An instant; now, unless it is told later. */
  at?: string;
  /** Planned, and not yet done. */
  future?: boolean;
  /** The key that a note has had on the device where it was written, behind its writer's uid. */
  client_id?: string;
}

export type StoredEntry = Omit<HistoryEntry, 'of' | 'at'> & Stored & { of: string[]; at: string };

export const historyRecords = openOnce<StoredEntry>({
  name: 'history',
  columns: {
    of: (entry) => entry.of,
    at: (entry) => entry.at,
    type: (entry) => entry.type,
    future: (entry) => entry.future === true,
    /** What has no kind of its own. */
    system: (entry) => !timelineTypes.some((type) => type === entry.type),
    /** The calendar's item that the entry tells of. */
    activity: (entry) => String(entry.details['calendar_id'] ?? ''),
    client_id: (entry) => entry.client_id ?? '',
  },
  orders: [['at'], ['activity'], ['client_id'], ['future', 'type']],
});

const CONTACTS: readonly HistoryParent[] = ['person', 'organization', 'lead'];
const place = (kind: HistoryParent, id: number | string): string => `${kind}:${id}`;

/** Where a record's entries stand. A lead that has become a person keeps its own. */
export function placesOf(kind: HistoryParent, id: number | string): string[] {
  return (CONTACTS.includes(kind) ? CONTACTS : [kind]).map((one) => place(one, id));
}

/** Writes into the histories of the records that it concerns. Every area tells its own events. */
export function tellHistory(
  services: Pick<Services, 'db'>,
  database: string,
  { of, at = new Date().toISOString(), ...entry }: HistoryEntry,
): StoredEntry {
  return historyRecords(services).insert(database, { ...entry, at, of: of.map(([kind, id]) => place(kind, id)) });
}

/** The details of an entry that the calendar has written. */
export const activityIn = ({ details }: Pick<StoredEntry, 'details'>): ActivityDetails =>
  details as unknown as ActivityDetails;
export const noteIn = ({ details }: Pick<StoredEntry, 'details'>): TimelineNote => details as unknown as TimelineNote;

/** Whether a planned activity is over: whole days are when the last of them is, by the reader's own day. */
export const isOverdue = (
  { initial_date, ends = initial_date, days }: Pick<ActivityDetails, 'initial_date' | 'ends' | 'days'>,
  day: Day,
  now = Date.now(),
): boolean => (days ? days[1] < day : Date.parse(ends) < now);

/** A record's history, the latest first. */
export function historyOf(
  services: Pick<Services, 'db'>,
  database: string,
  kind: HistoryParent,
  id: number | string,
): StoredEntry[] {
  return historyRecords(services)
    .all(database, { of: { has: placesOf(kind, id) } }, ['at'])
    .toReversed();
}
