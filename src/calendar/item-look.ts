import { CalendarItemStatusEnum } from './calendar-enums';
import type { CalendarLink } from './calendar-item';

export const LINK_ICONS: Readonly<Record<CalendarLink['type'], string>> = {
  Deal: 'monetization_on',
  Lease: 'vpn_key',
  Contract: 'description',
};

/** Whether the item is done or canceled; calendars strike it through. */
export function isSettled({ done, status }: { done?: boolean; status?: string }): boolean {
  return !!done || status === CalendarItemStatusEnum.Canceled;
}
