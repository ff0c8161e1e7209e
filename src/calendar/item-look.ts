import { CalendarItemStatusEnum } from './calendar-enums';
import type { CalendarItem, CalendarLink } from './calendar-item';

export const LINK_ICONS: Readonly<Record<CalendarLink['type'], string>> = {
  Deal: 'monetization_on',
  Lease: 'vpn_key',
  Contract: 'description',
};

/** Whether the item is done or canceled; calendars strike it through. */
export function isSettled({ done, status }: Partial<Pick<CalendarItem, 'done' | 'status'>>): boolean {
  return !!done || status === CalendarItemStatusEnum.Canceled;
}
