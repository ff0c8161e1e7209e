import type { KeyPart } from '#core/language/key-part';
import type { FinancialCategoryTypeEnum } from '#financial/financial-enums';

/** The categories for money from leases, and whether each is revenue or expense. */
export const leaseBookings: readonly { kind: KeyPart<'parameters_'>; side: FinancialCategoryTypeEnum }[] = [
  { kind: 'rent_receipt', side: 'revenue' },
  { kind: 'rent_onlending', side: 'expense' },
  { kind: 'managed_expenses', side: 'expense' },
  { kind: 'managed_expenses_refund', side: 'revenue' },
];
