/*
 * Lets navigation open these screens by name, as the statement line does with the search, and
 * imports their code only when `load` is called.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const conciliationScreens: ScreenEntry[] = [
  { name: 'ConciliationPage', load: () => import('./conciliation.page').then((m) => m.ConciliationPage) },
  {
    name: 'ConciliationTransactionSearchComponent',
    load: () => import('./search/transaction-search.component').then((m) => m.ConciliationTransactionSearchComponent),
  },
];
