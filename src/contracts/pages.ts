/*
 * Lists the screens of the contracts area, each with a loader that imports its component only when
 * called. The names must match those declared in names.ts, and contracts-page alone has an
 * address.
 */
import type { Area } from '#core/navigation/area';

export const contracts: Area = {
  screens: [
    {
      name: 'contracts-page',
      address: 'contracts/:code?',
      load: () => import('./list/contracts.page').then((m) => m.ContractsPage),
    },
    {
      name: 'ContractSearchComponent',
      load: () => import('./list/contract-search.component').then((m) => m.ContractSearchComponent),
    },
    {
      name: 'ContractDetailsComponent',
      load: () => import('./details/contract-details.component').then((m) => m.ContractDetailsComponent),
    },
    {
      name: 'ContractFormComponent',
      load: () => import('./form/contract-form.component').then((m) => m.ContractFormComponent),
    },
  ],
};
