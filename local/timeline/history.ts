import { allAppointmentKinds } from '#calendar/appointment-kinds';
import type { Day } from '#core/dates/day';
import type { StoredContact } from '#local/contacts/contact-records';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';
import { type ActivityDetails, timelineTypes } from '#timeline/timeline-item';
import type { TimelineNote } from '#timeline/timeline-note';

/** The kinds of records that have a history. */
export type HistoryParent = 'person' | 'organization' | 'lead' | 'property' | 'deal' | 'lease' | 'contract';

export interface HistoryLink {
  /** "Deal", "Lease", "Contract", "Property" or a contact type. */
  type: string;
  link_id?: string;
  link_code?: string;
  title?: string;
  profile_image_url?: string | null;
}

export const linkTo = (contact: StoredContact): HistoryLink => ({
  type: contact.type,
  link_id: String(contact.db_id),
  link_code: contact.code,
  title: contact.name,
  profile_image_url: contact.profile_image_url,
});

/** An event or a planned activity in the histories of one or more records. */
export interface HistoryEntry {
  /** The records whose histories show it. */
  of: [kind: HistoryParent, db_id: number | string][];
  type: string;
  details: Record<string, unknown>;
  links?: HistoryLink;
  status?: string;
  /** The uid of the user who did it; undefined for the system. */
  by?: string;
  /** The instant; by default now. */
  at?: string;
  /** A planned activity that isn't done yet. */
  future?: boolean;
  /** When a done activity was last changed. Its `at` may be much earlier, because users also mark old ones as done. */
  changed_at?: string;
  /** For notes from the installed app: the author's uid and the note's key on the device. */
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
    /** Events without a type of their own. */
    system: (entry) => !timelineTypes.some((type) => type === entry.type),
    /** The key of the entry's calendar item. */
    activity: (entry) => String(entry.details['calendar_id'] ?? ''),
    client_id: (entry) => entry.client_id ?? '',
  },
  orders: [['at'], ['activity'], ['client_id'], ['future', 'type']],
});

const CONTACTS: readonly HistoryParent[] = ['person', 'organization', 'lead'];
const place = (kind: HistoryParent, id: number | string): string => `${kind}:${id}`;

/** The values of `of` for a record. All contact types share their entries, because a lead can become a person. */
export function placesOf(kind: HistoryParent, id: number | string): string[] {
  return (CONTACTS.includes(kind) ? CONTACTS : [kind]).map((one) => place(one, id));
}

/** Adds an entry to the histories of the records in `of`. */
export function tellHistory(
  services: Pick<Services, 'db'>,
  database: string,
  { of, at = new Date().toISOString(), ...entry }: HistoryEntry,
): StoredEntry {
  return historyRecords(services).insert(database, { ...entry, at, of: of.map(([kind, id]) => place(kind, id)) });
}

/** The types of the entries that belong to calendar items. */
export const activityTypes: readonly string[] = [...allAppointmentKinds(), 'property_visit'];

/** The details of an entry that belongs to a calendar item. */
export const activityIn = ({ details }: Pick<StoredEntry, 'details'>): ActivityDetails =>
  details as unknown as ActivityDetails;
export const noteIn = ({ details }: Pick<StoredEntry, 'details'>): TimelineNote => details as unknown as TimelineNote;

/** Whether a planned activity is over. Whole-day activities end with their last day in the reader's time zone. */
export const isOverdue = (
  { initial_date, ends = initial_date, days }: Pick<ActivityDetails, 'initial_date' | 'ends' | 'days'>,
  day: Day,
  now = Date.now(),
): boolean => (days ? days[1] < day : Date.parse(ends) < now);

/** Returns a record's entries, the latest first. */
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
