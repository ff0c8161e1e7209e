import type { Area } from '#core/navigation/area';

export const contracts: Area = {
  screens: [
    {
      name: 'ContractFormComponent',
      load: () => import('./form/contract-form.component').then((m) => m.ContractFormComponent),
    },
  ],
};
