import { readInstant } from '#core/dates/instant';
import { differ } from '#core/utils/differ';
import { editsOf } from '#core/utils/edited-over';
import { isMeeting } from '../appointment-kinds';
import { type CalendarItemKind, CalendarItemStatusEnum, CalendarItemTypeEnum } from '../calendar-enums';
import { type CalendarItem, type CalendarLink, type CalendarProperty, fillCalendarItem } from '../calendar-item';
import type { ItemContact, ItemFormParams, ItemProperty, ItemRecord } from '../names';
import type { Translate } from '../series/recurrence-choices';
import { hourFrom, timesFrom, wholeDays } from './item-times';

type LinkType = CalendarLink['type'];

/** The item in the form. `localContact` is the device's key of a contact that the server doesn't have yet. */
export type Draft = CalendarItem & { localContact: string };

export interface Surroundings {
  user: CalendarItem['user'];
  now: Date;
  zone: string;
  text: Translate;
}

/** The names of the channels by which a contact is notified. */
export const CHANNELS: Readonly<Record<string, string>> = { email: 'Email', whatsapp: 'WhatsApp' };

const LINK_TYPES = ['Deal', 'Contract', 'Lease'] as const;

/** The form's first value: a copy of the item to edit, or a new item filled from the opener's parameters. */
export function startDraft(params: ItemFormParams, around: Surroundings): Draft {
  const { calendarItem, contact, id, name, type, property, title, showObservations } = params;
  const draft = calendarItem ? copyOf(calendarItem, params, around.zone) : newDraft(params, around);
  const known = contact?.db_id ? contact : id ? { db_id: id, name, type } : undefined;
  return withProperties(
    {
      ...(known ? withContact(draft, known) : draft),
      ...(title && { title }),
      ...(showObservations !== undefined && { show_observations: showObservations }),
    },
    [...(params.properties ?? []), ...(property ? [property] : [])],
  );
}

/** A stored item as the form shows it. */
export function copyOf(given: CalendarItem, { links, notificationBy }: ItemFormParams, zone: string): Draft {
  const item = fillCalendarItem(given);
  return {
    ...item,
    final_date: item.final_date || item.initial_date,
    ...(item.all_day && wholeDays(item, zone)),
    links: (links ?? item.links).filter((link) => link.link_id),
    notification_by: [...(notificationBy ?? item.notification_by)],
    localContact: '',
  };
}

function newDraft(params: ItemFormParams, { user, now, zone, text }: Surroundings): Draft {
  const { itemType = CalendarItemTypeEnum.task, initialDate, callEnded = false, deal, lease, contract } = params;
  const moment = readInstant(initialDate) ?? now;
  const records = { Deal: deal, Lease: lease, Contract: contract };
  const item = fillCalendarItem({
    type: CalendarItemTypeEnum[itemType],
    ...(callEnded ? timesFrom(moment, moment, zone) : hourFrom(moment, zone)),
    done: callEnded,
    links: LINK_TYPES.flatMap((type) => linkTo(type, records[type], text) ?? []),
    user,
  });
  return { ...item, localContact: '' };
}

export function linkTo(
  type: LinkType,
  record: ItemRecord | null | undefined,
  text: Translate,
): CalendarLink | undefined {
  const key = record?.db_id || record?.db_key;
  if (!key) return undefined;
  return {
    type,
    link_id: String(key),
    title: record.title || `${text(type.toLowerCase())} ${record.code ?? ''}`.trim(),
  };
}

/** Replaces the item's link of this type: it has at most one of each. */
export function withLink(draft: Draft, type: LinkType, link: CalendarLink | undefined): Draft {
  return { ...draft, links: [...draft.links.filter((other) => other.type !== type), ...(link ? [link] : [])] };
}

/** Sets the item's contact, and removes them from its guests. */
export function withContact(draft: Draft, contact: ItemContact | null): Draft {
  if (!contact) return { ...draft, parent: null, localContact: '' };
  const db_id = String(contact.db_id);
  const { type, contact_type, fullname, name, profile_image_url } = contact;
  return {
    ...draft,
    parent: {
      db_id,
      type: contact_type || type || 'person',
      name: fullname || name || '',
      ...(profile_image_url && { profile_image_url }),
    },
    localContact: contact._id ?? '',
    guests: draft.guests.filter((guest) => guest.contact_id !== db_id),
  };
}

export function withGuest(draft: Draft, { db_id, type = 'person', fullname, name }: ItemContact): Draft {
  const contact_id = String(db_id);
  if (contact_id === draft.parent?.db_id || draft.guests.some((guest) => guest.contact_id === contact_id)) return draft;
  const guest = { contact_id, name: fullname || name || '', type: type[0]!.toUpperCase() + type.slice(1) };
  return { ...draft, guests: [...draft.guests, { action: 'CREATE', ...guest }] };
}

export function withProperties(draft: Draft, added: readonly ItemProperty[]): Draft {
  const properties = new Map<string, CalendarProperty>(draft.properties.map((one) => [String(one.db_id), one]));
  for (const { db_id, id, code, address, address_complement } of added) {
    const key = String(db_id ?? id);
    const place = { address: address ?? '', ...(address_complement && { address_complement }) };
    if (!properties.has(key)) properties.set(key, { db_id: key, code: code ?? '', ...place });
  }
  return { ...draft, properties: [...properties.values()] };
}

/** The few fields of a user's profile that an item stores. */
export function asResponsible({ uid, fullname, profile_image_url }: NonNullable<Draft['user']>): Draft['user'] {
  return { uid, fullname, ...(profile_image_url && { profile_image_url }) };
}

/**
 * The channels that are preselected in a new item, or after a change of its kind: calls then have none. Most tasks are
 * notes for colleagues, so the contact is only told if the user wants it.
 */
export function defaultChannels(kind: CalendarItemKind, whatsappAllowed: boolean, isSwitched = false): string[] {
  if (kind === 'task' || (isSwitched && !isMeeting(kind))) return [];
  return ['email', ...(whatsappAllowed ? ['whatsapp'] : [])];
}

function defaultTitle({ type, parent }: Draft, text: Translate): string {
  return parent?.name ? text(`calendar_title_${type}`, { name: parent.name }) : text(`calendar_kind_${type}`);
}

/** The item as it is sent. A new one leaves out what the form no longer shows after a change of its kind. */
export function toSent(draft: Draft, text: Translate): CalendarItem {
  const { localContact: _, ...item } = draft;
  const links_timeline = LINK_TYPES.map(
    (type) => item.links.find((link) => link.type === type) ?? { type, link_id: '', title: type.toLowerCase() },
  );
  const { db_id = '', type = '', name = '' } = item.parent ?? {};
  const hidden = item.db_id === null && {
    ...(item.parent && { parent: { db_id, type, name } }),
    ...(item.type !== 'visit' && { properties: item.properties.slice(0, 1) }),
    ...(!isMeeting(item.type) && { location: {}, guests: [] }),
  };
  return { ...item, ...hidden, title: item.title.trim() || defaultTitle(draft, text), links_timeline };
}

/** Only the fields that the form has changed, so that the save keeps other users' changes. */
export function changesOf(item: CalendarItem, before: CalendarItem): Partial<CalendarItem> {
  const { initial_date, final_date, all_day, timezone, links, links_timeline, ...others } = item;
  const times = { initial_date, final_date, all_day, timezone };
  const isChanged = ([name, value]: [string, unknown]): boolean => differ(value, before[name as keyof CalendarItem]);
  return {
    ...editsOf(others, before),
    // Sent together: the server moves the end when it gets only a new start.
    ...(Object.entries(times).some(isChanged) && times),
    ...(links_timeline && differ(links, before.links) && { links_timeline }),
  };
}

/** A canceled visit is planned again with a new date. */
export function plannedAgain(item: CalendarItem, { status, initial_date }: CalendarItem): CalendarItem {
  const isMoved = Date.parse(item.initial_date) !== Date.parse(initial_date);
  return status === CalendarItemStatusEnum.Canceled && isMoved
    ? { ...item, status: CalendarItemStatusEnum.Active }
    : item;
}

export type ResendReason = 'date' | 'place' | 'description' | 'notification' | 'guests';

/** The change for which the form offers to notify the contact and the guests again. */
export function resendReason(item: CalendarItem, before: CalendarItem): ResendReason | undefined {
  const place = ({ location, properties }: CalendarItem): string =>
    location.address || properties.map(({ db_id }) => db_id).join();
  const guests = ({ guests }: CalendarItem): string => guests.map((guest) => guest.contact_id).join();
  const moved = (field: 'initial_date' | 'final_date'): boolean =>
    Date.parse(item[field]) !== Date.parse(before[field]);
  if (!item.notification_by.length) return undefined;
  if (moved('initial_date') || moved('final_date')) return 'date';
  if (place(item) !== place(before)) return 'place';
  if (item.description !== before.description) return 'description';
  if (item.notification_by.join() !== before.notification_by.join()) return 'notification';
  return item.guests.length && guests(item) !== guests(before) ? 'guests' : undefined;
}
