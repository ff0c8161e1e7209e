/*
 * Lists the lazily loaded screens of the cash book; the transaction page has an address with an
 * optional id, the filter only a name.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const cashBookScreens: ScreenEntry[] = [
  {
    name: 'financial-transaction-page',
    address: 'financial/transactions/:financialTransactionId?',
    load: () => import('./financial-transaction.page').then((m) => m.FinancialTransactionPage),
  },
  {
    name: 'TransactionFilterComponent',
    load: () => import('./transaction-filter.component').then((m) => m.TransactionFilterComponent),
  },
];
