/*
 * Registers the transaction form by name and imports its code on demand.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const transactionForms: ScreenEntry[] = [
  {
    name: 'TransactionFormComponent',
    load: () => import('./transaction-form.component').then((m) => m.TransactionFormComponent),
  },
];
