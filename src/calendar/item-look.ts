import { hasProperties } from '#core/agency/has-properties';
import { type CalendarItemKind, CalendarItemStatusEnum } from './calendar-enums';
import type { CalendarItem, CalendarLink } from './calendar-item';

export const KIND_ICONS: Readonly<Record<CalendarItemKind, string>> = {
  visit: 'home',
  call: 'call',
  task: 'event_available',
  whatsapp: 'chat',
};

export const LINK_ICONS: Readonly<Record<CalendarLink['type'], string>> = {
  Deal: 'monetization_on',
  Lease: 'vpn_key',
  Contract: 'description',
};

/** Done or called off: calendars strike it through. */
export function isSettled({ done, status }: Partial<Pick<CalendarItem, 'done' | 'status'>>): boolean {
  return !!done || status === CalendarItemStatusEnum.Canceled;
}

/** An agency without properties has no visits. */
export function kindsOffered(order: readonly CalendarItemKind[], accountType: string): CalendarItemKind[] {
  return order.filter((kind) => kind !== 'visit' || hasProperties(accountType));
}
