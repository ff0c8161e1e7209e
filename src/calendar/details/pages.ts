/*
 * Registers the item details screen by name, with its component imported only when the entry's
 * loader runs.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const itemDetails: ScreenEntry[] = [
  {
    name: 'CalendarItemDetailsComponent',
    load: () => import('./calendar-item-details.component').then((m) => m.CalendarItemDetailsComponent),
  },
];
