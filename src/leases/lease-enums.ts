export const LeaseState = { CREATE: 0, EDIT: 1 } as const;
export type LeaseState = (typeof LeaseState)[keyof typeof LeaseState];

/** Which amount of the management fee the user changed last. */
export const ManagementFeeField = { FirstRentValue: 0, FirsRentPercent: 1, FeeValue: 2, FeePercent: 3 } as const;
export type ManagementFeeField = (typeof ManagementFeeField)[keyof typeof ManagementFeeField];

/** What the list pane of leases and contracts shows. */
export const LeaseListMode = { List: 0, Smartlist: 1 } as const;
export type LeaseListMode = (typeof LeaseListMode)[keyof typeof LeaseListMode];

export const LeasePageType = { Default: 'lease', Revision: 'revision' } as const;
export type LeasePageType = (typeof LeasePageType)[keyof typeof LeasePageType];

/** The kinds of lease. Each is a translation key, with and without the prefix "lease_type_". */
export const leaseTypes = [
  'residential',
  'no_residential',
  'commercial',
  'industry',
  'self_storage',
  'vacation_rental',
] as const;
export type LeaseType = (typeof leaseTypes)[number];

export const leaseStatuses = ['active', 'ended', 'in_progress', 'suspended', 'canceled', 'not_approved'] as const;
export type LeaseStatus = (typeof leaseStatuses)[number];

/** With these statuses a lease occupies its property. */
const RUNNING: readonly LeaseStatus[] = ['active', 'in_progress', 'suspended'];
export const isOver = ({ status }: { status: LeaseStatus }): boolean => !RUNNING.includes(status);

/** Whether rent is billed before its period ("early") or after it. */
export const BillingMode = { Early: 'early', Normal: 'normal' } as const;
export type BillingMode = (typeof BillingMode)[keyof typeof BillingMode];

export const VacationRentalReceiptMethod = { InCash: 'in_cash', Installments: 'installments' } as const;
export type VacationRentalReceiptMethod =
  (typeof VacationRentalReceiptMethod)[keyof typeof VacationRentalReceiptMethod];

export const receiptMethods = ['bank_slip', 'money', 'transference'] as const;
export type ReceiptMethod = (typeof receiptMethods)[number];

/** What the server does with the next invoice when a lease is saved. */
export const NextInvoiceOption = { Nothing: '', GenerateNow: 'generate_now', NotGenerate: 'not_generate' } as const;
export type NextInvoiceOption = (typeof NextInvoiceOption)[keyof typeof NextInvoiceOption];

/** Who pays an item, and who gets the money. The two credits lower the tenant's invoice; their values are negative. */
export const LeaseItemBehavior = {
  ChargeTenant: 'charge_tenant',
  ChargeTenantAndRealEstateManage: 'charge_tenant_and_real_estate_manage',
  ChargeTenantAndOnlend: 'charge_tenant_and_onlend',
  CreditTenant: 'credit_tenant',
  CreditTenantAndChargeLandlord: 'credit_tenant_and_charge_landlord',
} as const;
export type LeaseItemBehavior = (typeof LeaseItemBehavior)[keyof typeof LeaseItemBehavior];

/** When the rent is passed on to the landlords. */
export const OnlendingType = {
  Manual: 'manual',
  AutomaticOnReceipt: 'automatic_on_receipt',
  AutomaticWithFixedDay: 'automatic_with_fixed_day',
} as const;
export type OnlendingType = (typeof OnlendingType)[keyof typeof OnlendingType];

/** How the day of an automatic payout is counted: on a day of the month, or some days after the rent was received. */
export const payoutDayModes = ['fixed_day', 'amount_days'] as const;
export type PayoutDayMode = (typeof payoutDayModes)[number];

/** Whether the landlords' debts are deducted from their payouts. */
export const OnlendingMode = {
  WithoutDebitBalanceDiscount: 'without_debit_balance_discount',
  DebitBalanceDiscount: 'debit_balance_discount',
  DebitOnlyRelatedExpense: 'debit_only_related_expense',
} as const;
export type OnlendingMode = (typeof OnlendingMode)[keyof typeof OnlendingMode];

/** Whether the agency lets the homes of others or its own. It takes no fee for its own. */
export const managementTypes = ['administration', 'own_properties'] as const;
export type ManagementType = (typeof managementTypes)[number];

export const guaranteeTypes = [
  'guarantor',
  'bail',
  'surety_bond',
  'bond_application',
  'migra_surety_bond',
  'credpago',
  'kavori',
  'none',
] as const;
export type GuaranteeType = (typeof guaranteeTypes)[number];

/** The choices for the day of the month on which rent is due. */
export const LAST_DAY = 'last_day_of_the_month';
export const dueDays: readonly string[] = [...Array.from({ length: 30 }, (_, i) => String(i + 1)), LAST_DAY];
