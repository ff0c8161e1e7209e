/*
 * Registers the calendar page, whose code is loaded only when needed.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const calendarPages: ScreenEntry[] = [
  {
    name: 'calendar',
    address: 'calendar/:calendar_type?',
    load: () => import('./calendar.page').then((m) => m.CalendarPage),
  },
];
