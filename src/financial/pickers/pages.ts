/*
 * Lists the screens of this folder by name, each with a load function that imports the component
 * only when it is called. A static import of a component here would pull its code in together with
 * the list.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const financialPickers: ScreenEntry[] = [
  {
    name: 'PopoverFinancesItemsComponent',
    load: () => import('./popover-finances-items.component').then((m) => m.PopoverFinancesItemsComponent),
  },
  {
    name: 'TransactionCategoriesComponent',
    load: () => import('./transaction-categories.component').then((m) => m.TransactionCategoriesComponent),
  },
  {
    name: 'TransactionAccountsComponent',
    load: () => import('./transaction-accounts.component').then((m) => m.TransactionAccountsComponent),
  },
  { name: 'BankSelectComponent', load: () => import('./bank-select.component').then((m) => m.BankSelectComponent) },
  {
    name: 'BankAccountPickerComponent',
    load: () => import('./bank-account-picker.component').then((m) => m.BankAccountPickerComponent),
  },
];
