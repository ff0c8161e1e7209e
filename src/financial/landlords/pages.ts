/*
 * Lists the landlord screens, each with a dynamic import so that its code is loaded only when load
 * is called.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const landlordScreens: ScreenEntry[] = [
  {
    name: 'financial-landlord-page',
    address: 'financial/landlords/:landlordAccountId?',
    // The trailing question mark in the address makes the account optional, which matches the
    // page's optional input. The other entries have no address, only a name.
    load: () => import('./list/financial-landlord.page').then((m) => m.FinancialLandlordPage),
  },
  {
    name: 'LandlordTransactionFormComponent',
    load: () => import('./form/landlord-transaction-form.component').then((m) => m.LandlordTransactionFormComponent),
  },
  {
    name: 'LandlordTransactionFilterComponent',
    load: () =>
      import('./details/landlord-transaction-filter.component').then((m) => m.LandlordTransactionFilterComponent),
  },
  {
    name: 'LandlordOnlendingComponent',
    load: () => import('./statement/landlord-onlending.component').then((m) => m.LandlordOnlendingComponent),
  },
];
