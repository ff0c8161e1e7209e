/*
 * Registers the guarantee hiring screen by name and loads its code on demand.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const leaseGuarantee: ScreenEntry[] = [
  {
    name: 'GuaranteeHiringComponent',
    load: () => import('./guarantee-hiring.component').then((m) => m.GuaranteeHiringComponent),
  },
];
