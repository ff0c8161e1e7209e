import { Hook } from '#local/store/hook';
import type { BilledTerms } from './billed-terms.ts';
import type { ContractInvoice } from './contract-invoices.ts';

/** Writes an invoice of a contract, at the wish of a user or by itself, and gives its key. Set by the invoices area. */
export const writesContractInvoices = new Hook<(database: string, invoice: ContractInvoice, by: string) => string>();

/** What the invoices of a contract that are neither canceled nor deleted bill of its terms. */
export const billedOfContract = new Hook<(database: string, contract: number) => BilledTerms[]>();

/** Whether any invoice names a contract, also one that somebody has written beside those that follow from its terms. */
export const hasInvoices = new Hook<(database: string, contract: number) => boolean>();
