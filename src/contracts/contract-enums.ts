import type { KeyPart } from '#core/language/key-part';

/** Each type is also the translation key of its name. Agencies with the account type "saas" can't have sales. */
export const contractTypes = ['monthly_signature', 'daily_signature', 'sale'] as const;
export type ContractType = (typeof contractTypes)[number];

/** Users can choose the first four. The translation key is "contract_status_" and the status. */
export const contractStatuses = [
  'active',
  'ended',
  'suspended',
  'in_review',
  'canceled',
  'in_progress',
] as const satisfies KeyPart<'contract_status_'>[];
export type ContractStatus = (typeof contractStatuses)[number];

/** How the customer pays. The translation key is "contract_item_receipt_method_" and the method. */
export type ContractReceiptMethod = 'bank_slip' | 'money' | 'transference';

/** What the server does with the next invoice when the contract is saved. */
export const ContractNextInvoiceEnum = {
  Nothing: '',
  GenerateNow: 'generate_now',
  NotGenerate: 'not_generate',
  /** The last invoice was generated ahead of time, so count one fewer. */
  AnticipateInvoice: 'anticipate_invoice',
} as const;
export type ContractNextInvoiceEnum = (typeof ContractNextInvoiceEnum)[keyof typeof ContractNextInvoiceEnum];

/** What the list pane of contracts shows. */
export { LeaseListMode as ContractListModeEnum } from '#leases/lease-enums';

/** The form's mode. */
export const ContractState = { CREATE: 0, EDIT: 1 } as const;
export type ContractState = (typeof ContractState)[keyof typeof ContractState];

/** Invoices are due at the beginning or at the end of the billed period. */
export const ContractBillingModeEnum = { Early: 'early', Normal: 'normal' } as const;
export type ContractBillingModeEnum = (typeof ContractBillingModeEnum)[keyof typeof ContractBillingModeEnum];

/** Whether the details show the contract or one of its revisions. */
export const ContractPageTypeEnum = { Default: 'contract', Revision: 'revision' } as const;
export type ContractPageTypeEnum = (typeof ContractPageTypeEnum)[keyof typeof ContractPageTypeEnum];

/** These contracts get no further invoices. */
export const isOver = ({ status }: { status: ContractStatus }): boolean => status === 'ended' || status === 'canceled';
