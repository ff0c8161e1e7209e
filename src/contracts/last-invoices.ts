import { addDays, type Day, daysBetween } from '#core/dates/day';
import { toCents } from '#core/money/money';
import { afterNextInvoice, beginsInTerm, type Billed, nextInvoiceValue, termEnd } from '#contracts/next-invoice';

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

/** What a contract hasn't billed yet if `day` is its last. `billed` is the sum of a sale's billed installments. */
export function owedAtEnd(contract: Billed, day: Day, billed: number): number {
  if (contract.contract_type === 'sale') return endingOn(contract, day) ? toCents(contract.value - billed) : 0;
  let sum = 0;
  let next = endingOn(contract, day);
  for (; next; next = endingOn(afterNextInvoice(next), day)) sum += nextInvoiceValue(next);
  return toCents(sum);
}
