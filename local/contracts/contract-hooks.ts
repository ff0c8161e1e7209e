import { Hook } from '#local/store/hook';
import type { BilledTerms } from './billed-terms.ts';
import type { ContractInvoice } from './contract-invoices.ts';

/** Creates an invoice of a contract and returns its key. Set by the invoices area. */
export const writesContractInvoices = new Hook<(database: string, invoice: ContractInvoice, by: string) => string>();

/** The terms billed by the contract's invoices that are neither canceled nor deleted. */
export const billedOfContract = new Hook<(database: string, contract: number) => BilledTerms[]>();

/** Whether any invoice belongs to the contract, including those that users have written by hand. */
export const hasInvoices = new Hook<(database: string, contract: number) => boolean>();
