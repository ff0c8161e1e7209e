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

/** The contact that an item is about. */
export interface CalendarParent {
  db_id: string;
  type: string;
  name?: string;
  code?: string;
  profile_image_url?: string | null;
}

/** A deal, lease or contract that an item belongs to. Forms send an empty `link_id` for a type without a link. */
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
  address_complement?: string | null;
  latitude?: number;
  longitude?: number;
  profile_image_url?: string | null;
  /** Whether the visitor liked the property; null when unknown. */
  visit_liked?: boolean | null;
}

/** A place chosen from the address search. */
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
  /** The same as `type`, or "holiday". */
  item_type?: string;
  title: string;
  /** Plain text, or the markup of the description editor. */
  description: string;
  all_day: boolean;
  initial_date: string;
  final_date: string;
  /** How many hours the author's clock was ahead of UTC. */
  timezone: number;
  done: boolean;
  status: CalendarItemStatusEnum;
  parent: CalendarParent | null;
  /** The links in requests. */
  links_timeline?: CalendarLink[];
  /** The links in replies. */
  links: CalendarLink[];
  properties: CalendarProperty[];
  /** Empty when the item has no place. */
  location: CalendarLocation | Record<string, never>;
  /** How the contact is notified: "email", "whatsapp". */
  notification_by: string[];
  guests: CalendarGuest[];
  recurring: Recurring | Record<string, never>;
  /** Present when the item belongs to a series. */
  recurring_details?: Recurring;
  user: (Pick<UserProfile, 'uid' | 'fullname'> & Partial<UserProfile>) | null;
  /** The uid of the user who created it. */
  created_by?: string;
  visit_liked: boolean | null;
  show_observations: boolean;
  /** Asks the server to notify the contact and the guests again. */
  resend_notification?: boolean;
  /** The lease's code, where the entry is a stay. */
  code?: string;
}

/** Adds defaults for missing fields, so that forms and details find every field. */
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
  /** The lease's code. */
  code: string;
  /** The lease's status. A canceled stay is struck through, like a canceled visit. */
  status: string;
}

/** What the calendar page shows. */
export interface CalendarFilter {
  period: CalendarPeriodEnum;
  events: CalendarActivityFilterEnum;
  calendar_type: CalendarTypeEnum;
  show_holidays: boolean;
  user_id: string;
  /** Filters stays: "all_status", or the status of their lease. */
  lease_status: string;
}

/** Asks for a month, including the days of other months in its first and last week. */
export interface MonthQuery {
  holiday_year: number;
  year: number;
  /** 1 is January. */
  month: number;
  user_id: string;
  calendar_type: CalendarTypeEnum;
  lease_status?: string;
}

/** Asks for a page of the agenda. Without a cursor the reply is the first page, which begins at the given day. */
export interface AgendaQuery {
  schedule: true;
  holiday_year: number;
  year: number;
  month: number;
  day: number;
  user_id: string;
  /** The cursors of the next later and the next earlier page. At most one is set. */
  cursor_fw: string;
  cursor_rw: string;
}

export interface CalendarEvents {
  /** Stays in the vacation calendar, items otherwise. */
  calendar_items: (CalendarItem | VacationStay)[];
  holidays: Holiday[];
  /** The page where the user lets Kavori access their Google Calendar; absent when they have done so. */
  google_authorize_url?: string;
  cursor_fw?: string;
  cursor_rw?: string;
}
