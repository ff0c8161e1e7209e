/*
 * Gathers the lease screens from several folders into one flat array, in a fixed order, and adds a
 * background service whose module is imported only when its function is called.
 */
import type { Type } from '@angular/core';
import type { Area, BackgroundWork } from '#core/navigation/area';
import { analysisScreens } from './analysis/pages';
import { leaseDetails } from './details/pages';
import { leaseGuarantee } from './guarantee/pages';
import { leasePickers } from './inputs/pages';
import { leaseLists } from './list/pages';
import { leaseWizard } from './wizard/pages';

export const leases: Area = {
  screens: [...leaseLists, ...leaseDetails, ...leaseGuarantee, ...leasePickers, ...leaseWizard, ...analysisScreens],
  background: [
    (): Promise<Type<BackgroundWork>> => import('./leases-in-progress.service').then((file) => file.LeasesInProgress),
  ],
};
