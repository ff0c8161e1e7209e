/*
 * Lists the account screens, each importing its page's code only when its load function is called.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const accountScreens: ScreenEntry[] = [
  {
    name: 'financial-accounts-page',
    address: 'financial/accounts',
    load: () => import('./financial-accounts.page').then((m) => m.FinancialAccountsPage),
  },
  { name: 'AccountFormPage', load: () => import('./account-form.page').then((m) => m.AccountFormPage) },
];
