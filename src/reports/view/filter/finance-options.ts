/*
 * Builds the choice lists for filters on money. A fixed table holds the statuses, groupings and
 * orders of each source; financeOptions looks up the source there, gives the values their label
 * keys and puts a neutral choice first. The payment methods come from one of two lists, and
 * storedMethods leads from their keys to the names found in transactions.
 */
import { leaseTypes } from '#leases/lease-enums';
import { type Choice, choicesOf } from '#widgets/forms/choice-field.component';
import type { FinanceSource } from '../../report';
import { valueKey } from '../../report-keys';

interface Options {
  status: string[];
  group: string[];
  order: string[];
}

/**
 * Leases copy this list and add two statuses, while contracts use it as it is, so a change here
 * reaches both.
 */
const CONTRACT_STATUSES = ['active', 'ended', 'canceled', 'suspended', 'in_progress'];
const OPTIONS: Record<FinanceSource, Options> = {
  finances: {
    status: ['pending', 'paid'],
    group: ['contact', 'due_date', 'category', 'payment_method'],
    order: ['due_date', 'paid_at', 'category', 'subcategory', 'payment_method', 'value'],
  },
  leases: {
    status: [...CONTRACT_STATUSES, 'in_approval', 'not_approved'],
    group: ['status', 'contact', 'lease_type'],
    order: ['code', 'start_at', 'value', 'management_fee'],
  },
  contracts: {
    status: CONTRACT_STATUSES,
    group: ['status', 'contact', 'contract_type'],
    order: ['code', 'start_at', 'value'],
  },
  invoices: {
    status: ['paid', 'pending', 'expired', 'partially_paid', 'canceled', 'deleted'],
    group: ['status', 'contact', 'paid_at', 'due_date'],
    order: ['due_date', 'contract_code', 'original_value', 'total_value', 'created_at', 'paid_at'],
  },
};

/** The names under which transactions store each payment method. */
export const storedMethods: Record<string, readonly string[]> = {
  bank_slip: ['Boleto', 'Bank slip', 'bank_slip'],
  credit_card: ['Cartão de Crédito', 'credit_card'],
  bank_check: ['Cheque'],
  deposit: ['Depósito'],
  debit_card: ['Cartão de Débito', 'debit_card'],
  cash: ['Dinheiro', 'cash', 'money'],
  pix: ['Pix'],
  bank_deposit: ['Débito em conta', 'Bank transfer'],
  DOC: ['DOC'],
  transfer: ['Transferência', 'TED', 'bank_transfer'],
};
/**
 * Each name here and in the next list is also a key of storedMethods. A new name needs an entry
 * there too, or it leads to no stored names.
 */
const INVOICE_METHODS = ['bank_slip', 'credit_card', 'bank_check', 'deposit', 'cash', 'pix', 'transfer'];
const OTHER_METHODS = [
  'bank_slip',
  'bank_check',
  'credit_card',
  'debit_card',
  'cash',
  'bank_deposit',
  'DOC',
  'transfer',
];

/**
 * The empty reference equals the default status and lease type in the money filters, so picking
 * this choice goes back to the unfiltered state.
 */
const ALL: Choice = { name: 'all', reference: '' };
const NONE: Choice = { name: 'none', reference: '' };

/** The choices of the filter's lists for a source. */
export function financeOptions(source: FinanceSource): Record<keyof Options | 'method' | 'leaseType', Choice[]> {
  const { status, group, order } = OPTIONS[source];
  return {
    status: [ALL, ...choicesOf(status, (value) => valueKey(source, 'status', value))],
    group: [NONE, ...choicesOf(group)],
    order: [NONE, ...choicesOf(order)],
    method: [
      ALL,
      ...choicesOf(source === 'invoices' ? INVOICE_METHODS : OTHER_METHODS, (name) => `report_method_${name}`),
    ],
    leaseType: [ALL, ...choicesOf(leaseTypes)],
  };
}
