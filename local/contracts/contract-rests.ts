import { periodAfter } from '#contracts/next-invoice';
import { addDays, type Day } from '#core/dates/day';
import { agencyDay } from '#local/settings/agency-day';
import type { StoredContract } from './contract-records.ts';

/** A time in which a contract wasn't active. `to` is the day on which it became active again. */
export interface Rest {
  from: Day;
  to: Day | null;
}

type Resting = Pick<StoredContract, 'status' | 'rests' | 'has_invoice' | 'in_progress' | 'created_at' | 'updated_at'>;

/**
 * Rests are stored with the first change of a contract. Before that, only a contract that was running and was entered as
 * suspended rests. If there are invoices, its last change has stopped it.
 */
function restsOf({ status, rests, has_invoice, in_progress, created_at, updated_at }: Resting): Rest[] {
  if (rests || status === 'active') return rests ?? [];
  const asEntered = !has_invoice || updated_at === created_at;
  const neverStopped = asEntered && !(in_progress && status === 'suspended');
  return neverStopped ? [] : [{ from: agencyDay(updated_at), to: null }];
}

/** Whether its days are billed: also those of a running contract that is reviewed before its first invoice. */
const runs = (contract: Resting): boolean =>
  contract.status === 'active' ||
  (contract.status === 'in_review' && contract.in_progress && restsOf(contract).every(({ to }) => to));

/** The rests of a contract after a change of its status. */
export function restsAfter(contract: Resting, next: StoredContract['status'], today = agencyDay()): Rest[] {
  const rests = restsOf(contract);
  if (next === 'active') return rests.map((rest) => ({ ...rest, to: rest.to ?? today }));
  return next !== contract.status && runs(contract) ? [...rests, { from: today, to: null }] : rests;
}

/** The day since which a contract hasn't been running, or empty if it never was. Undefined if it runs. */
export const inactiveSince = (contract: Resting): Day | undefined =>
  runs(contract) ? undefined : (restsOf(contract).find(({ to }) => !to)?.from ?? '');

/** The contract with its next period behind those that lie wholly within a rest, which aren't billed. */
export function behindRests(contract: StoredContract, today = agencyDay()): StoredContract {
  const { rests = [], contract_type } = contract;
  // A single invoice bills all days of a daily contract.
  if (contract_type === 'daily_signature') return contract;
  let moved = contract;
  const rested = ({ next_invoice_start_at: start, next_invoice_end_at: end }: StoredContract): boolean =>
    !!start && !!end && rests.some(({ from, to }) => from <= start && end < (to ?? today));
  while (rested(moved)) moved = { ...moved, ...periodAfter(moved) };
  const { next_invoice_due_date: due, next_invoice_generate_days_before: days } = moved;
  return moved === contract || !due ? moved : { ...moved, next_invoice_generate_in: addDays(due, -days) };
}

/** The contract as it would go on if it became active today. */
export const ifActive = (contract: StoredContract): StoredContract =>
  contract.status === 'active' ? contract : behindRests({ ...contract, rests: restsAfter(contract, 'active') });
