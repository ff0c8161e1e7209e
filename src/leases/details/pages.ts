/*
 * Registers the lease details as a screen whose component loads on demand.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const leaseDetails: ScreenEntry[] = [
  {
    name: 'LeaseDetailsComponent',
    load: () => import('./lease-details.component').then((m) => m.LeaseDetailsComponent),
  },
];
