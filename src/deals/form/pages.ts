/*
 * Lists screens by name, each with a function that imports its component's code only when it is
 * called.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const dealForms: ScreenEntry[] = [
  { name: 'DealFormComponent', load: () => import('./deal-form.component').then((m) => m.DealFormComponent) },
  {
    name: 'CommissionReportsComponent',
    load: () => import('../commission-report/commission-reports.component').then((m) => m.CommissionReportsComponent),
  },
];
