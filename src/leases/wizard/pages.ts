/*
 * Imports the form's component only when `load` is called.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const leaseWizard: ScreenEntry[] = [
  { name: 'LeaseFormComponent', load: () => import('./lease-form.component').then((m) => m.LeaseFormComponent) },
];
