import type { CalendarItemKind, CalendarItemStatusEnum } from '#calendar/calendar-enums';
import type { CalendarGuest, CalendarLink, CalendarLocation } from '#calendar/calendar-item';
import type { Recurring } from '#calendar/recurrence';
import type { Day } from '#core/dates/day';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';

/** The fields that all items of a series share. Contacts, properties and users are stored as keys. */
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
  /** The uid of the responsible user. */
  user: string;
  show_observations: boolean;
}

/** What a contact or a user last learned of an appointment: when and where it takes place. */
export interface Told {
  /** The key of a contact, or the uid of a user. */
  who: number | string;
  /** The channels by which a contact was told. */
  by: string[];
  start: string;
  end: string;
  all_day: boolean;
  place: string;
}

export interface StoredItem extends Stored, ItemContent {
  /** Start and end as instants in UTC. */
  initial_date: string;
  final_date: string;
  done: boolean;
  status: CalendarItemStatusEnum;
  visit_liked: boolean | null;
  /** The key of the item's series. */
  series: number | null;
  /** How many of the reminders in `reminders.ts` have been sent or are past. */
  reminded: number;
  /** Who knows what of the item. If it is missing, everyone who takes part knows the item as it is. */
  told?: Told[] | undefined;
  created_by: string;
  created_at: string;
  updated_at: string;
}

/** Whether the item is neither done nor canceled. */
export const isOpen = ({ done, status }: Pick<StoredItem, 'done' | 'status'>): boolean => !done && status === 'active';

/** Whether the item's end has passed. An open item is overdue then. */
export const isOver = ({ final_date }: Pick<StoredItem, 'final_date'>, now = Date.now()): boolean =>
  Date.parse(final_date) < now;

/** A deleted item as its revision stores it. */
export interface DeletedItem extends StoredItem {
  /** The other items of its series that were deleted with it, and whether the series would have gone on. */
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

/** A repeating item. It stores local times, so that summer time doesn't move them. */
export interface StoredSeries extends Stored {
  recurring: Recurring;
  zone: string;
  /** The day of the first item when the series was made, and by how many days all items have moved since. */
  first: Day;
  moved: number;
  /** Local times such as "15:30:00". The end may be `days` later. */
  start: string;
  end: string;
  days: number;
  /** The content of items that are still to be written. */
  content: ItemContent;
  created_by: string;
  /** The key of the next open item, which represents the series in histories; 0 when none is left. */
  told: number;
  /** The last day for which items have been written. An ended series gets no more. */
  written: Day;
  ended: boolean;
}

export const calendarSeries = openOnce<StoredSeries>({
  name: 'calendar_series',
  columns: { ended: (series) => series.ended, written: (series) => series.written },
  orders: [['ended', 'written']],
});
