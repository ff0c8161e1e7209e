/*
 * Maps the names of the calendar's item form and description screen to loaders that import each
 * component when `load` is called.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const itemForms: ScreenEntry[] = [
  {
    name: 'CalendarItemFormComponent',
    load: () => import('./calendar-item-form.component').then((m) => m.CalendarItemFormComponent),
  },
  {
    name: 'CalendarEventsDescriptionComponent',
    load: () => import('./calendar-events-description.component').then((m) => m.CalendarEventsDescriptionComponent),
  },
];
