import { type Contract, type ContractItem, nextReadjustment } from '#contracts/contract';
import { contractStatuses, isOver } from '#contracts/contract-enums';
import { beginsInTerm, termEnd } from '#contracts/next-invoice';
import type { Day } from '#core/dates/day';
import { toCents } from '#core/money/money';
import type { Readjustment } from '#local/leases/lease-records';
import type { Stored } from '#local/store/collection';
import { fieldNames } from '#local/store/field-names';
import type { Rest } from './contract-rests.ts';
import { openOnce } from '#local/store/open-once';

/** Fields that the services set themselves, or that clients change by special rules. */
type RuledField =
  | 'checklist'
  | 'code'
  | 'contacts'
  | 'created_at'
  | 'db_id'
  | 'has_invoice'
  | 'inactive_since'
  | 'installments_billed'
  | 'insurances'
  | 'items'
  | 'next_invoice'
  | 'next_invoice_value'
  | 'property'
  | 'source';

/** Fields that are stored as sent. A new field of `Contract` doesn't compile until it is here or above. */
export const plainFields = fieldNames<Exclude<keyof Contract, RuledField>>({
  contract_type: true,
  status: true,
  description: true,
  start_at: true,
  end_at: true,
  duration: true,
  duration_type: true,
  indeterminate: true,
  value: true,
  monthly_value: true,
  former_price: true,
  daily_value: true,
  in_progress: true,
  initial_value: true,
  current_installment: true,
  due_day: true,
  billing_mode: true,
  annual_readjustment: true,
  last_annual_readjustment_at: true,
  proportional_in_next_invoice: true,
  next_invoice_start_at: true,
  next_invoice_end_at: true,
  next_invoice_due_date: true,
  next_invoice_generate_in: true,
  next_invoice_generate_days_before: true,
  receipt_method: true,
  fine_charge: true,
  fine_percent_late_payment: true,
  interest_charge: true,
  interest_percent_late_payment: true,
  nota_fiscal: true,
  send_nota_fiscal_in_invoice_create: true,
  include_in_dimob: true,
  notification: true,
});

export type StoredContractItem = Omit<ContractItem, 'action' | 'db_id'> & { db_id: string };

/** Stores contacts and the property by their keys. */
export interface StoredContract
  extends Stored, Pick<Contract, (typeof plainFields)[number] | 'source' | 'has_invoice' | 'checklist' | 'insurances'> {
  items: StoredContractItem[];
  /** The payer is first. */
  contacts: { id: number; payer: boolean }[];
  property_id: number | null;
  /** The owners before the sale. */
  sellers?: { id: number; percentage: number }[];
  /** Whether the property of a sale no longer counts as sold, because a user offers it again. */
  offered_again?: true | undefined;
  /** The times in which it wasn't active, oldest first. */
  rests?: Rest[];
  /** Readjustments of the monthly value, oldest first. */
  readjustments: Readjustment[];
  /** The creator's uid. */
  created_by: string;
  created_at: string;
  updated_at: string;
}

/** Statuses of contracts that aren't over. */
export const RUNNING = contractStatuses.filter((status) => !isOver({ status }));

/**
 * Whether another invoice will follow. After the last installment of a sale, `current_installment` is greater than
 * `duration`.
 */
export function hasMore(contract: StoredContract): boolean {
  const { contract_type, has_invoice, duration, current_installment } = contract;
  if (contract_type === 'daily_signature') return !has_invoice;
  if (contract_type === 'sale') return current_installment <= duration;
  return beginsInTerm(contract);
}

/** The server counts on after the last installment; clients don't. */
export const shownInstallment = ({ current_installment, duration }: StoredContract): number =>
  Math.min(current_installment, Math.max(duration, 1));

/** Whether the contract's last day is over, and all of its invoices exist. */
export function hasRunOut(contract: StoredContract, today: Day): boolean {
  // Months that were billed ahead of time still count here.
  const over = termEnd({ ...contract, current_installment: 1 }) ?? contract.next_invoice_start_at;
  return !hasMore(contract) && !!over && over <= today;
}

/**
 * The day of the next readjustment if everything before it is billed, because a period keeps the price with which it
 * began.
 */
export function newPriceOn(contract: StoredContract): Day | null {
  const day = nextReadjustment(contract);
  return day && hasMore(contract) && day <= (contract.next_invoice_start_at ?? '') ? day : null;
}

/** The day on which the readjustment is stored: earlier if the invoice is generated before its period begins. */
export function newPriceFrom(contract: StoredContract): Day | null {
  const [day, written] = [newPriceOn(contract), contract.next_invoice_generate_in];
  return day && written && written < day ? written : day;
}

/** The first day on which an insurance ends without a later one of the same kind. */
function insuredUntil({ insurances }: StoredContract): Day {
  const ends = new Map<string, Day>();
  for (const { description, end_at } of insurances)
    if (end_at > (ends.get(description) ?? '')) ends.set(description, end_at);
  return [...ends.values()].sort()[0] ?? '';
}

export const contractRecords = openOnce<StoredContract>({
  name: 'contract',
  columns: {
    status: (contract) => contract.status,
    contacts: (contract) => contract.contacts.map((contact) => String(contact.id)),
    value: (contract) => toCents(contract.value),
    property: (contract) => contract.property_id ?? 0,
    /** Contracts that continue indefinitely have no last day. */
    end: (contract) => (contract.indeterminate ? '' : contract.end_at),
    readjusted: (contract) => nextReadjustment(contract) ?? '',
    new_price: (contract) => newPriceFrom(contract) ?? '',
    follows_index: (contract) => !!contract.annual_readjustment?.db_id,
    insured_until: insuredUntil,
    /** Empty for fully billed contracts, so that reads don't check them again and again. */
    invoice_in: (contract) =>
      contract.status === 'active' && hasMore(contract) ? (contract.next_invoice_generate_in ?? '') : '',
    unchecked: (contract) => contract.checklist.some((step) => !step.checked),
    /** Sorts the newest first. */
    age: (contract) => -Date.parse(contract.created_at),
  },
  orders: [
    ...[['property'], ['end'], ['readjusted'], ['new_price'], ['insured_until'], ['invoice_in']],
    // Indexes that contain all that lists, counts and sums need.
    ['status', 'age', 'db_id', 'value'],
    ['age', 'db_id', 'property', 'contacts', 'code', 'value'],
  ],
});
