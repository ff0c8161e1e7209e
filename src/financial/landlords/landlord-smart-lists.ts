import type { SmartListEntry } from '#widgets/smart-lists/smart-list-catalog.service';

/** The server's smart lists of landlord accounts, in the order of the menu. */
export const landlordSmartLists: readonly SmartListEntry[] = [
  { filter: 'all', name: 'all' },
  { filter: 'credit_balance', name: 'landlord_credit_balance', description: 'landlord_credit_balance_description' },
  { filter: 'debit_balance', name: 'landlord_debit_balance', description: 'landlord_debit_balance_description' },
  { filter: 'invoice_overdue', name: 'landlord_invoice_overdue', description: 'landlord_invoice_overdue_description' },
];
