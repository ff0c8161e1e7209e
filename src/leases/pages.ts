import type { Type } from '@angular/core';
import type { Area, BackgroundWork } from '#core/navigation/area';

export const leases: Area = {
  background: [
    (): Promise<Type<BackgroundWork>> => import('./leases-in-progress.service').then((file) => file.LeasesInProgress),
  ],
};
