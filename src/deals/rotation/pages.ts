/*
 * Registers the rule list, its filter and its form as screens whose code is loaded on demand.
 */
import type { ScreenEntry } from '#core/navigation/area';

/**
 * Only the list has an address. The page opens the other two by these names, so both places must
 * agree.
 */
export const dealRotations: ScreenEntry[] = [
  {
    name: 'deals-rotation',
    address: 'deals-rotation',
    load: () => import('./deals-rotation.page').then((m) => m.DealsRotationPage),
  },
  {
    name: 'DealsRotationFilterComponent',
    load: () => import('./deals-rotation-filter.component').then((m) => m.DealsRotationFilterComponent),
  },
  {
    name: 'DealRotationFormComponent',
    load: () => import('./deal-rotation-form.component').then((m) => m.DealRotationFormComponent),
  },
];
