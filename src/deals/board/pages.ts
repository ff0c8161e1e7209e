/*
 * Lists two screens of the deal board, each with a function that imports its code when called.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const dealBoard: ScreenEntry[] = [
  { name: 'deals', address: 'deals', load: () => import('./deals.page').then((m) => m.DealsPage) },
  {
    name: 'DealFilterFieldComponent',
    load: () => import('./filter/deal-filter-field.component').then((m) => m.DealFilterFieldComponent),
  },
];
