import { allAppointmentKinds, appointmentKinds } from '#calendar/appointment-kinds';
import type { Day } from '#core/dates/day';

/** The types of entries that have their own card. All other types are shown as events of the system. */
export const timelineTypes = [
  ...allAppointmentKinds(),
  'note',
  'deal',
  'whatsapp_message',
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

/** The state of an activity. Decides the color of its date. */
export type DateState = 'scheduled' | 'today' | 'overdue' | 'done' | 'canceled';

/** A record that an entry links to. */
export interface TimelineLink {
  /** "Deal", "Lease", "Contract", "Property", or a contact type in any letter case. */
  type: string;
  link_id?: string;
  link_code?: string;
  /** Its name, or "..." if the user may not see it. */
  title?: string;
  profile_image_url?: string | null;
}

/** An event or a planned activity in the history of a record. */
export interface TimelineItem<Details extends object = Record<string, unknown>> {
  db_id: string;
  type: TimelineType | (string & {});
  created_at: string;
  /** Null if the system has written the entry. */
  created_by: { name: string } | null;
  details: Details;
  links?: TimelineLink;
  /** Only set for visits in the history of a property. */
  status?: string;
  /** The key of a note on the device where it was written. */
  _id?: string;
  /** Whether the user may change the note. Only set when a single note is read. */
  editable?: boolean;
}

/** The details of calls, tasks, visits and WhatsApp conversations, copied from the calendar. */
export interface ActivityDetails {
  /** The key of the calendar item. Without it, the entry can't be opened. */
  calendar_id?: string;
  initial_date: string;
  /** The end, unless the activity lasts whole days. */
  ends?: string;
  /** The first and the last day of an activity that lasts whole days, independent of the time zone. */
  days?: [Day, Day];
  date_status: DateState;
  /** The uids of the responsible user and of the author. */
  responsible?: string;
  created_by?: string;
  done?: boolean;
  status?: string;
  /** The cards of calls, visits and WhatsApp conversations don't show it. */
  title?: string;
  description?: string;
  /** The name of the place and its address. Visits and calls don't have it. */
  address?: string[];
  /** Only visits. */
  properties?: { db_id: string; code: string; thumbnail: string }[];
}

export interface TimelineFilter {
  /** The translation key of its name. */
  name: string;
  type: string;
}

export const timelineFilters: readonly TimelineFilter[] = [
  { name: 'all', type: 'all' },
  { name: 'timeline_notes', type: 'note' },
  // WhatsApp conversations are among the messages.
  ...allAppointmentKinds('call', 'task')
    .filter((kind) => kind !== 'whatsapp')
    .map((kind) => ({ name: `timeline_${appointmentKinds[kind].filter}`, type: kind })),
  { name: 'timeline_messages', type: 'message' },
  { name: 'deals', type: 'deal' },
  { name: 'documents', type: 'document' },
  { name: 'timeline_changes', type: 'system' },
];

export interface Timeline {
  timeline_items: {
    /** Planned activities, the next first. */
    future: TimelineItem[];
    /** The latest first. */
    history: TimelineItem[];
  };
  /** Empty on the last page. */
  cursor: string;
}
