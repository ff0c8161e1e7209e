/** The kinds of contract; each is the key of its name. Agencies of the account type "saas" sell no properties. */
export const contractTypes = ['monthly_signature', 'daily_signature', 'sale'] as const;
export type ContractType = (typeof contractTypes)[number];

/** The first four are the user's to choose. After "contract_status_" each is the key of its name. */
export const contractStatuses = ['active', 'ended', 'suspended', 'in_review', 'canceled', 'in_progress'] as const;
export type ContractStatus = (typeof contractStatuses)[number];

/** How the customer pays; after "contract_item_receipt_method_" each is the key of its name. */
export type ContractReceiptMethod = 'bank_slip' | 'money' | 'transference';

/** What a saved contract asks the server to do with its next invoice. */
export const ContractNextInvoiceEnum = {
  Nothing: '',
  GenerateNow: 'generate_now',
  NotGenerate: 'not_generate',
  /** The last invoice has been written ahead of its time. */
  AnticipateInvoice: 'anticipate_invoice',
} as const;
export type ContractNextInvoiceEnum = (typeof ContractNextInvoiceEnum)[keyof typeof ContractNextInvoiceEnum];

/** The form's mode. */
export const ContractState = { CREATE: 0, EDIT: 1 } as const;
export type ContractState = (typeof ContractState)[keyof typeof ContractState];

/** An invoice falls due on the first day of what it is for, or at the end. */
export const ContractBillingModeEnum = { Early: 'early', Normal: 'normal' } as const;
export type ContractBillingModeEnum = (typeof ContractBillingModeEnum)[keyof typeof ContractBillingModeEnum];

/** Whether the details show the contract or one of its revisions. */
export const ContractPageTypeEnum = { Default: 'contract', Revision: 'revision' } as const;
export type ContractPageTypeEnum = (typeof ContractPageTypeEnum)[keyof typeof ContractPageTypeEnum];

/** No further invoice is written for these. */
export const isOver = ({ status }: { status: ContractStatus }): boolean => status === 'ended' || status === 'canceled';
