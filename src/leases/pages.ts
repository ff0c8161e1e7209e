import type { Type } from '@angular/core';
import type { Area, BackgroundWork } from '#core/navigation/area';
import { leasePickers } from './inputs/pages';
import { leaseWizard } from './wizard/pages';

export const leases: Area = {
  screens: [...leasePickers, ...leaseWizard],
  background: [
    (): Promise<Type<BackgroundWork>> => import('./leases-in-progress.service').then((file) => file.LeasesInProgress),
  ],
};
