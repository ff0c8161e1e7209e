import type { CalendarItemKind, CalendarItemStatusEnum } from '#calendar/calendar-enums';
import type { CalendarGuest, CalendarLink, CalendarLocation } from '#calendar/calendar-item';
import type { Recurring } from '#calendar/recurrence';
import type { Day } from '#core/dates/day';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';

/** What an item tells of itself, whenever it takes place. Contacts, properties and users stand here by their keys. */
export interface ItemContent {
  kind: CalendarItemKind;
  title: string;
  description: string;
  all_day: boolean;
  timezone: number;
  contact_id: number | null;
  links: Pick<CalendarLink, 'type' | 'link_id' | 'title'>[];
  properties: { id: number; visit_liked: boolean | null }[];
  location: Omit<CalendarLocation, 'action'> | null;
  notification_by: string[];
  guests: Omit<CalendarGuest, 'action'>[];
  /** The uid of who is responsible. */
  user: string;
  show_observations: boolean;
}

export interface StoredItem extends Stored, ItemContent {
  /** Instants. */
  initial_date: string;
  final_date: string;
  done: boolean;
  status: CalendarItemStatusEnum;
  visit_liked: boolean | null;
  /** The key of the series that it belongs to. */
  series: number | null;
  /** How many of its reminders are behind it. */
  reminded: number;
  created_by: string;
  created_at: string;
  updated_at: string;
}

/** What is neither done nor called off. */
export const isOpen = ({ done, status }: Pick<StoredItem, 'done' | 'status'>): boolean => !done && status === 'active';

/** What is still open then is overdue. */
export const isOver = ({ final_date }: Pick<StoredItem, 'final_date'>, now = Date.now()): boolean =>
  Date.parse(final_date) < now;

/** An item as its revision keeps it once it is deleted. */
export interface DeletedItem extends StoredItem {
  /** What has gone with it of its series, and whether more would have followed. */
  rest?: StoredItem[];
  went_on?: boolean;
}

export const calendarRecords = openOnce<StoredItem>({
  name: 'calendar_item',
  columns: {
    kind: (item) => item.kind,
    user: (item) => item.user,
    start: (item) => item.initial_date,
    end: (item) => item.final_date,
    open: isOpen,
    series: (item) => item.series ?? 0,
    contact: (item) => item.contact_id ?? 0,
    properties: (item) => item.properties.map((property) => String(property.id)),
    links: (item) => item.links.map((link) => `${link.type}:${link.link_id}`),
  },
  orders: [['user', 'start'], ['series', 'start'], ['open', 'start'], ['contact']],
});

/** An item that repeats. Its times are those of a clock on the wall, so that summer time doesn't move them. */
export interface StoredSeries extends Stored {
  recurring: Recurring;
  zone: string;
  /** The day of the first item, and by how many days the items have been moved since. */
  first: Day;
  moved: number;
  /** "15:30:00"; the end may lie some days later. */
  start: string;
  end: string;
  days: number;
  /** What further items will tell. */
  content: ItemContent;
  created_by: string;
  /** The next open item, by which histories tell of the series; 0 when none is left. */
  told: number;
  /** Items are written up to this day of the series; nothing follows a series that has ended. */
  written: Day;
  ended: boolean;
}

export const calendarSeries = openOnce<StoredSeries>({
  name: 'calendar_series',
  columns: { ended: (series) => series.ended, written: (series) => series.written },
  orders: [['ended', 'written']],
});
