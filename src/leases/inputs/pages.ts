import type { ScreenEntry } from '#core/navigation/area';

export const leasePickers: ScreenEntry[] = [
  {
    name: 'LeaseInvoiceReferenceComponent',
    load: () => import('./invoice-reference.component').then((m) => m.LeaseInvoiceReferenceComponent),
  },
  {
    name: 'OnlendingAccountSelectComponent',
    load: () => import('./onlending-account-select.component').then((m) => m.OnlendingAccountSelectComponent),
  },
  {
    name: 'PixKeySelectComponent',
    load: () => import('./pix-key-select.component').then((m) => m.PixKeySelectComponent),
  },
];
