import type { Day } from '#core/dates/day';
import { type Fault, faultsOf } from '#leases/inputs/faults';
import { isKept } from '#leases/inputs/items/item-rules';
import type { Contract } from '../contract';
import { isOver } from '../contract-enums';
import { lacksTotal } from '../inputs/item-rules';
import { billedPart } from './contract-edits';

/** Whether a sale has another price than before, though no installment is left to bill the difference. */
function isPaidOff(contract: Contract, before: Contract): boolean {
  const { value, monthly_value, duration } = contract;
  const { count } = billedPart(before, contract);
  return count > 0 && count >= duration && (value !== before.value || monthly_value !== before.monthly_value);
}

/** Errors in the terms, the most important first. `before` is the contract as it is stored. */
export function termFaults(contract: Contract, before = contract): Fault[] {
  const { contract_type, property, duration, last_annual_readjustment_at: readjusted } = contract;
  const [sale, daily] = [contract_type === 'sale', contract_type === 'daily_signature'];
  return faultsOf([
    [!contract.start_at || !contract.end_at, 'contract_days_missing'],
    [!sale && !contract.description.trim(), 'contract_description_error', 'description'],
    [!contract.contacts.length, 'contract_contact_error'],
    [!contract.value, 'contract_total_value_error', 'value'],
    [!daily && !contract.monthly_value, 'monthly_value_error', 'price'],
    [daily && !contract.daily_value, 'daily_value_error', 'price'],
    [isPaidOff(contract, before), 'contract_all_billed', 'value'],
    [readjusted && readjusted < '2000', 'last_annual_reajustment_must_be_greater_than'],
    [contract.current_installment > duration, 'invalid_current_installment', 'duration'],
    [sale && !property, 'property_missing'],
    [sale && property && !property.owners?.length && !property.withheld?.owners, 'missing_property_owner'],
    [contract.in_progress && contract.initial_value <= 0, 'initial_value_higher_zero', 'initial_value'],
  ]);
}

/**
 * Errors in the next invoice. Contracts that are over have none, so its due date doesn't matter. After a pause the services set it if
 * it is past (`isPostponed`).
 */
export function invoiceFaults(contract: Contract, today: Day, isPostponed = false): Fault[] {
  const due = contract.next_invoice_due_date;
  const items = contract.items.filter(isKept);
  return faultsOf([
    [due && due < today && !isOver(contract) && !isPostponed, 'invoice_form_due_date_greater'],
    [items.some((item) => !item.description.trim()), 'missing_item_description'],
    [items.some((item) => item.action && lacksTotal(item)), 'item_repeat_total_higher_zero'],
  ]);
}
