import type { FinancialCategoryTypeEnum } from '#financial/financial-enums';

/** What the money of leases is booked as, and on which side of the cash book. */
export const leaseBookings: readonly { kind: string; side: FinancialCategoryTypeEnum }[] = [
  { kind: 'rent_receipt', side: 'revenue' },
  { kind: 'rent_onlending', side: 'expense' },
  { kind: 'managed_expenses', side: 'expense' },
  { kind: 'managed_expenses_refund', side: 'revenue' },
];
