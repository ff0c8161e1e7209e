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

/** Whether the item is done or canceled; calendars strike it through. */
export function isSettled({ done, status }: Partial<Pick<CalendarItem, 'done' | 'status'>>): boolean {
  return !!done || status === CalendarItemStatusEnum.Canceled;
}

/** The kinds in the given order, without visits for agencies that have no properties. */
export function kindsOffered(order: readonly CalendarItemKind[], accountType: string): CalendarItemKind[] {
  return order.filter((kind) => kind !== 'visit' || hasProperties(accountType));
}
