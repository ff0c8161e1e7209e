import { bothWays } from '#core/utils/both-ways';

/** The kinds of entries in the agency's cash book and in landlord accounts. */
export const TransactionTypeEnum = {
  Expense: 'expense',
  Income: 'income',
  Invoice: 'invoice',
  Onlending: 'onlending',
  OnlendingBeneficiary: 'onlending_beneficiary',
  Transference: 'transference',
  ManagementFee: 'management_fee',
  FirstManagementFee: 'first_management_fee',
} as const;
export type TransactionTypeEnum = (typeof TransactionTypeEnum)[keyof typeof TransactionTypeEnum];

/** The periods that financial lists offer. */
export const TransactionPeriodEnum = {
  Today: 'today',
  ThisWeek: 'this_week',
  ThisMonth: 'this_month',
  ThisMonthUntilToday: 'this_month_until_today',
  LastThreeMonths: 'last_three_months',
  NextThreeMonths: 'next_three_months',
  CurrentYear: 'current_year',
  ChoosePeriod: 'choose_period',
} as const;
export type TransactionPeriodEnum = (typeof TransactionPeriodEnum)[keyof typeof TransactionPeriodEnum];

export const RepeatTypeEnum = { Unique: 'unique', Recurrent: 'recurrent', Installment: 'installment' } as const;
export type RepeatTypeEnum = (typeof RepeatTypeEnum)[keyof typeof RepeatTypeEnum];

/** How often an entry repeats. The translation key is "recurrent_" or "installment_" and the name. */
export const repeatFrequencies = [
  'daily',
  'weekly',
  'biweekly',
  'monthly',
  'bimonthly',
  'quarterly',
  'sixmonthly',
  'yearly',
] as const;
export type RepeatFrequency = (typeof repeatFrequencies)[number];

/** The mode of the transaction form. */
export const TransactionFormTypeEnum = bothWays({ New: 0, Edit: 1, Duplicate: 2 });
export type TransactionFormTypeEnum = 0 | 1 | 2;

/** Each account type is also the translation key of its name. */
export const FinancialAccountTypeEnum = {
  CheckingAccount: 'checking_account',
  DigitalAccount: 'digital_account',
  SavingsAndInvestment: 'savings_and_investments',
  Others: 'others',
} as const;
export type FinancialAccountTypeEnum = (typeof FinancialAccountTypeEnum)[keyof typeof FinancialAccountTypeEnum];

export const FinancialCategoryTypeEnum = { expenses: 'expense', revenues: 'revenue' } as const;
export type FinancialCategoryTypeEnum = (typeof FinancialCategoryTypeEnum)[keyof typeof FinancialCategoryTypeEnum];

/** Payment methods, by the names that transactions store. */
export const paymentMethods = [
  'Pix',
  'Boleto',
  'TED',
  'DOC',
  'Débito em conta',
  'Transferência',
  'Depósito',
  'Cartão de Crédito',
  'Cartão de Débito',
  'Dinheiro',
  'Cheque',
] as const;
