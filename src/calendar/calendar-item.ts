import type { UserProfile } from '#core/user/user-profile';
import { fill } from '#core/utils/fill';
import type {
  CalendarActivityFilterEnum,
  CalendarItemKind,
  CalendarItemStatusEnum,
  CalendarPeriodEnum,
  CalendarTypeEnum,
} from './calendar-enums';
import type { Recurring } from './recurrence';

/** The contact whom an item is about. */
export interface CalendarParent {
  db_id: string;
  type: string;
  name?: string;
  code?: string;
  profile_image_url?: string | null;
}

/** A deal, lease or contract that an item belongs to. Forms also send links without a key, which are none. */
export interface CalendarLink {
  type: 'Deal' | 'Lease' | 'Contract';
  link_id: string;
  title: string;
  link_code?: string;
}

export interface CalendarProperty {
  db_id: string;
  code: string;
  address: string;
  latitude?: number;
  longitude?: number;
  profile_image_url?: string | null;
  /** What the visitor thought of it; null for no opinion. */
  visit_liked?: boolean | null;
}

/** A place that the search has found. */
export interface CalendarLocation {
  address: string;
  name: string;
  coordinates: { lat: number; lon: number };
  action?: 'POST';
}

export interface CalendarGuest {
  contact_id: string;
  name: string;
  /** "Person", "Organization" or "Lead". */
  type: string;
  action?: 'CREATE' | 'DELETE';
}

/** A call, task, visit or WhatsApp conversation, planned or done. Times are instants in UTC. */
export interface CalendarItem {
  /** Null until the server knows the item. */
  db_id: string | number | null;
  type: CalendarItemKind;
  /** The kind once more, or "holiday". */
  item_type?: string;
  title: string;
  /** Plain text, or the markup of the description editor. */
  description: string;
  all_day: boolean;
  initial_date: string;
  final_date: string;
  /** Hours that the maker's clock was ahead of UTC. */
  timezone: number;
  done: boolean;
  status: CalendarItemStatusEnum;
  parent: CalendarParent | null;
  /** As the item is sent. */
  links_timeline?: CalendarLink[];
  /** As the server answers them. */
  links: CalendarLink[];
  properties: CalendarProperty[];
  /** An empty object for no place. */
  location: CalendarLocation | Record<string, never>;
  /** Where the contact learns of the item: "email", "whatsapp". */
  notification_by: string[];
  guests: CalendarGuest[];
  recurring: Recurring | Record<string, never>;
  /** Present when the item belongs to a series. */
  recurring_details?: Recurring;
  user: (Pick<UserProfile, 'uid' | 'fullname'> & Partial<UserProfile>) | null;
  /** The uid of who planned it. */
  created_by?: string;
  visit_liked: boolean | null;
  show_observations: boolean;
  /** The contact is to be told once more. */
  resend_notification?: boolean;
  /** The lease whose stay the entry shows. */
  code?: string;
}

/** Fills what a record doesn't say, so that forms and details find every field. */
export function fillCalendarItem(item: Partial<CalendarItem> = {}): CalendarItem {
  const filled = fill<CalendarItem>(
    {
      db_id: null,
      type: 'task',
      title: '',
      description: '',
      all_day: false,
      initial_date: '',
      final_date: '',
      timezone: 0,
      done: false,
      status: 'active',
      parent: null,
      links: [],
      properties: [],
      location: {},
      notification_by: [],
      guests: [],
      recurring: {},
      user: null,
      visit_liked: null,
      show_observations: false,
    },
    item,
  );
  // A revision may hold a single link by itself.
  return { ...filled, links: [filled.links].flat() };
}

export interface Holiday {
  title: string;
  initial_date: string;
  final_date: string;
  all_day: boolean;
  item_type: 'holiday';
}

/** The stay of a vacation lease. */
export interface VacationStay {
  title: string;
  initial_date: string;
  final_date: string;
  all_day: boolean;
  /** The lease's. */
  code: string;
}

/** What the calendar page shows. */
export interface CalendarFilter {
  period: CalendarPeriodEnum;
  events: CalendarActivityFilterEnum;
  calendar_type: CalendarTypeEnum;
  show_holidays: boolean;
  user_id: string;
  /** Only for stays: "all_status", or a lease's status. */
  lease_status: string;
}

/** Asks for a month, with the days around it that its weeks show. */
export interface MonthQuery {
  holiday_year: number;
  year: number;
  /** 1 is January. */
  month: number;
  user_id: string;
  calendar_type: CalendarTypeEnum;
  lease_status?: string;
}

/** Asks for a page of the agenda, which begins at a day and goes on both ways. */
export interface AgendaQuery {
  schedule: true;
  holiday_year: number;
  year: number;
  month: number;
  day: number;
  user_id: string;
  /** Where the next later and the next earlier page begin. One of them at most is given. */
  cursor_fw: string;
  cursor_rw: string;
}

export interface CalendarEvents {
  /** The vacation calendar has stays here. */
  calendar_items: (CalendarItem | VacationStay)[];
  holidays: Holiday[];
  /** Where the user lets Kavori into their Google Calendar; absent once they have. */
  google_authorize_url?: string;
  cursor_fw?: string;
  cursor_rw?: string;
}
