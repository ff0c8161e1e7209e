import { addDays, type Day, daysBetween } from '#core/dates/day';
import { sumMoney, toCents } from '#core/money/money';
import type { Contract, ContractItem } from '#contracts/contract';
import {
  afterNextInvoice,
  beginsInTerm,
  type Billed,
  endFrom,
  nextInvoiceValue,
  termEnd,
} from '#contracts/next-invoice';

type Term = Pick<Contract, 'contract_type' | 'start_at' | 'end_at' | 'duration' | 'indeterminate'>;

/** Whether the user has entered another end or duration. An end that only follows a corrected start doesn't count. */
export function hasNewEnd({ start_at, end_at }: Term, before: Term): boolean {
  if (!start_at || !end_at || end_at === before.end_at) return false;
  const follows = start_at !== before.start_at || before.end_at <= start_at;
  return !follows || end_at !== endFrom(before, start_at);
}

/** The last day of a contract that is ended today: the end that the user has entered with it, or today. */
export const lastDayWhenEnded = (contract: Term, before: Term, today: Day): Day =>
  !contract.indeterminate && hasNewEnd(contract, before) ? contract.end_at : today;

/**
 * The contract with its term cut after `day`, if its next invoice is one of the last ones then. Undefined if all is
 * billed. A sale has no days to cut: its price is owed in full.
 */
export function endingOn<T extends Billed>(contract: T, day: Day): T | undefined {
  const { contract_type, has_invoice, value, duration, start_at, next_invoice_start_at: start } = contract;
  if (!start) return undefined;
  if (contract_type === 'sale') return contract.current_installment <= duration ? contract : undefined;
  if (start > day) return undefined;
  if (contract_type === 'daily_signature') {
    const days = Math.min(daysBetween(start_at, day) + 1, duration);
    if (has_invoice || days === duration) return has_invoice ? undefined : contract;
    return { ...contract, duration: days, value: toCents((value / duration) * days), next_invoice_end_at: day };
  }
  // Without a duration, `end_at` alone decides.
  const cut = { ...contract, indeterminate: false, duration: 0, end_at: addDays(day, 1) };
  const end = termEnd(contract);
  const ending = end && end <= termEnd(cut)! ? contract : cut;
  return beginsInTerm(ending) ? ending : undefined;
}

/** The number and sum of a sale's billed installments, which can't change any more. */
export interface BilledPart {
  count: number;
  sum: number;
}

/** What a contract hasn't billed yet if `day` is its last. `billed` counts for sales only. */
export function owedAtEnd(contract: Billed, day: Day, billed: BilledPart): number {
  if (contract.contract_type === 'sale') {
    if (!endingOn(contract, day)) return 0;
    const invoices = contract.duration - billed.count;
    return toCents(contract.value - billed.sum + sumMoney(contract.items.map((item) => owedOf(item, invoices))));
  }
  return sumMoney(lastInvoices(contract, day).map(nextInvoiceValue));
}

/** The contract before each of its last invoices if `day` is its last. Sales have installments instead. */
function lastInvoices(contract: Billed, day: Day): Billed[] {
  const states: Billed[] = [];
  for (let next = endingOn(contract, day); next; next = endingOn(afterNextInvoice(next), day)) states.push(next);
  return states;
}

/** What an item adds to that many further invoices. */
function owedOf({ action, value, recurrent, repeat_total, repeat_index }: ContractItem, invoices: number): number {
  if (action === 'DELETE') return 0;
  return value * Math.min(recurrent ? Math.max(repeat_total - repeat_index, 0) + 1 : 1, invoices);
}
