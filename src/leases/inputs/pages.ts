/*
 * Registers the screens for choosing an invoice reference, an onlending account and a Pix key by
 * name, each with an import that runs only when `load` is called.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const leasePickers: ScreenEntry[] = [
  {
    name: 'LeaseInvoiceReferenceComponent',
    load: () => import('./items/invoice-reference.component').then((m) => m.LeaseInvoiceReferenceComponent),
  },
  {
    name: 'OnlendingAccountSelectComponent',
    load: () => import('./accounts/onlending-account-select.component').then((m) => m.OnlendingAccountSelectComponent),
  },
  {
    name: 'PixKeySelectComponent',
    load: () => import('./accounts/pix-key-select.component').then((m) => m.PixKeySelectComponent),
  },
];
