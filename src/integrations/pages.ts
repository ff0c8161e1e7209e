import type { Type } from '@angular/core';
import type { Area, BackgroundWork } from '#core/navigation/area';

export const integrations: Area = {
  background: [
    (): Promise<Type<BackgroundWork>> => import('./agency-integrations.service').then((m) => m.AgencyIntegrations),
  ],
};
