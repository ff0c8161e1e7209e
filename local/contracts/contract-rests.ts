import { periodAfter } from '#contracts/next-invoice';
import { addDays, type Day } from '#core/dates/day';
import { agencyDay } from '#local/settings/agency-day';
import type { StoredContract } from './contract-records.ts';

/** A time in which a contract wasn't active. `to` is the day on which it became active again. */
export interface Rest {
  from: Day;
  to: Day | null;
}

/** The rests of a contract after a change of its status. A contract that always rested has none stored. */
export function restsAfter(
  { status, rests = status === 'active' ? [] : [{ from: '', to: null }] }: Pick<StoredContract, 'status' | 'rests'>,
  next: StoredContract['status'],
  today = agencyDay(),
): Rest[] {
  if (next === 'active') return rests.map((rest) => ({ ...rest, to: rest.to ?? today }));
  return status === 'active' ? [...rests, { from: today, to: null }] : rests;
}

/** The day since which a contract hasn't been active, or empty if it never was. Undefined for active contracts. */
export const inactiveSince = (contract: Pick<StoredContract, 'status' | 'rests'>): Day | undefined =>
  restsAfter(contract, contract.status).find(({ to }) => !to)?.from;

/** The contract with its next period behind those that lie wholly within a rest, which aren't billed. */
export function behindRests(contract: StoredContract, today = agencyDay()): StoredContract {
  const { rests = [], has_invoice } = contract;
  let moved = contract;
  const rested = ({ next_invoice_start_at: start, next_invoice_end_at: end }: StoredContract): boolean =>
    !!start && !!end && rests.some(({ from, to }) => from <= start && end < (to ?? today));
  while (has_invoice && rested(moved)) moved = { ...moved, ...periodAfter(moved) };
  const { next_invoice_due_date: due, next_invoice_generate_days_before: days } = moved;
  return moved === contract || !due ? moved : { ...moved, next_invoice_generate_in: addDays(due, -days) };
}

/** The contract as it would go on if it became active today. */
export const ifActive = (contract: StoredContract): StoredContract =>
  contract.status === 'active' ? contract : behindRests({ ...contract, rests: restsAfter(contract, 'active') });
