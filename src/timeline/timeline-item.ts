import type { Day } from '#core/dates/day';

/** The kinds of entries that have cards of their own; any other word is an event of the system. */
export const timelineTypes = [
  'note',
  'deal',
  'call',
  'whatsapp',
  'whatsapp_message',
  'task',
  'visit',
  'property_visit',
  'property_reserve',
  'association',
  'email',
  'property_review',
  'lease_status',
  'lead',
  'document',
  'analysis',
] as const;
type TimelineType = (typeof timelineTypes)[number];

/** How a planned or finished activity stands; it styles its date. */
export type DateState = 'scheduled' | 'today' | 'overdue' | 'done' | 'canceled';

/** The record that an entry points to. */
export interface TimelineLink {
  /** "Deal", "Lease", "Contract", "Property", or the kind of a contact in any letter case. */
  type: string;
  link_id?: string;
  link_code?: string;
  /** Its name; "..." where the user may not know it. */
  title?: string;
  profile_image_url?: string | null;
}

/** Something that happened to a record, or that is planned for it. */
export interface TimelineItem<Details extends object = Record<string, unknown>> {
  db_id: string;
  type: TimelineType | (string & {});
  created_at: string;
  /** Nobody when the system itself made the entry. */
  created_by: { name: string } | null;
  details: Details;
  links?: TimelineLink;
  /** Only visits seen from their property have it here. */
  status?: string;
  /** The key that a note has had on the device where it was written. */
  _id?: string;
  /** False where a note that was read by itself is not the user's to change. */
  editable?: boolean;
}

/** The details of calls, tasks, visits and WhatsApp conversations, which the calendar keeps. */
export interface ActivityDetails {
  /** Without it nothing opens. */
  calendar_id?: string;
  initial_date: string;
  /** The instant at which it is over, where it doesn't take whole days. */
  ends?: string;
  /** The first and the last day of what takes whole days, which are the same days everywhere. */
  days?: [Day, Day];
  date_status: DateState;
  /** The uids of who is responsible, and of who planned it. */
  responsible?: string;
  created_by?: string;
  done?: boolean;
  status?: string;
  /** Of a task. */
  title?: string;
  description?: string;
  /** Of a task: the place's name and its address. */
  address?: string[];
  /** Of a visit. */
  properties?: { db_id: string; code: string; thumbnail: string }[];
}

export interface TimelineFilter {
  /** The key of its name. */
  name: string;
  type: string;
}

/** What a history can be narrowed to. */
export const timelineFilters: readonly TimelineFilter[] = [
  { name: 'all', type: 'all' },
  { name: 'timeline_notes', type: 'note' },
  { name: 'timeline_calls', type: 'call' },
  { name: 'timeline_tasks', type: 'task' },
  { name: 'timeline_visits', type: 'visit' },
  { name: 'timeline_messages', type: 'message' },
  { name: 'deals', type: 'deal' },
  { name: 'documents', type: 'document' },
  { name: 'timeline_changes', type: 'system' },
];

export interface Timeline {
  timeline_items: {
    /** Planned, the next first. */
    future: TimelineItem[];
    /** The latest first. */
    history: TimelineItem[];
  };
  /** Where the history goes on; empty at its end. */
  cursor: string;
}
