import { lastBilledDay, periodAfter } from '#contracts/next-invoice';
import { addDays } from '#core/dates/day';
import { agencyDay } from '#local/settings/agency-day';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import { contractRecords, hasMore, type StoredContract, type StoredContractItem } from './contract-records.ts';
import { billedOfContract } from './contract-hooks.ts';

type Period = Pick<StoredContract, 'next_invoice_start_at' | 'next_invoice_end_at' | 'next_invoice_due_date'>;

/** What an invoice bills of its contract. A copy that replaces the invoice has the same terms. */
export interface BilledTerms {
  /** Null for a last invoice that was generated ahead of time. */
  period: Period | null;
  /** The number of a sale's installment, or of a subscription's month that was billed ahead of time. */
  installment: number | null;
  /** Each item has the number of its repetition. */
  items: StoredContractItem[];
}

/** The terms that a contract's next invoice bills. */
export function nextTerms(contract: StoredContract): BilledTerms {
  const { next_invoice_start_at, next_invoice_end_at, next_invoice_due_date, items } = contract;
  return {
    period: { next_invoice_start_at, next_invoice_end_at, next_invoice_due_date },
    installment: contract.contract_type === 'sale' ? contract.current_installment : null,
    items,
  };
}

function firstFree(from: number, taken: readonly number[]): number {
  let number = from;
  while (taken.includes(number)) number++;
  return number;
}

/**
 * Updates the contract after an invoice was created, canceled or deleted. `terms` are those of the invoice, `standing`
 * those of all invoices that are neither canceled nor deleted. What none of them bills will be billed again.
 */
export function recounted(
  contract: StoredContract,
  terms: BilledTerms,
  standing: readonly BilledTerms[],
  today = agencyDay(),
): StoredContract {
  const { contract_type, current_installment: current } = contract;
  const installments = standing.flatMap(({ installment }) => installment ?? []);
  const counted: StoredContract = {
    ...contract,
    has_invoice: standing.length > 0,
    current_installment:
      contract_type === 'sale'
        ? firstFree(Math.min(current, terms.installment ?? current), installments)
        : installments.length + 1,
    items: itemsLeft(contract.items, terms.items, standing),
  };
  return { ...counted, ...nextPeriod(contract, terms, standing, today) };
}

function itemsLeft(
  items: readonly StoredContractItem[],
  billed: readonly StoredContractItem[],
  standing: readonly BilledTerms[],
): StoredContractItem[] {
  const left = (item: StoredContractItem, from = item.repeat_index): StoredContractItem[] => {
    const same = standing.flatMap((terms) => terms.items.filter(({ db_id }) => db_id === item.db_id));
    const repeat_index = firstFree(
      from,
      same.map((one) => one.repeat_index),
    );
    const more = repeat_index === from || (item.recurrent && repeat_index <= item.repeat_total);
    return more ? [{ ...item, repeat_index }] : [];
  };
  const now = items.flatMap((item) => {
    const one = billed.find(({ db_id }) => db_id === item.db_id);
    return one ? left(item, Math.min(item.repeat_index, one.repeat_index)) : item;
  });
  // Restore only fully billed items. Items that went earlier were removed by a user.
  const usedUp = billed.filter(
    (one) =>
      !items.some(({ db_id }) => db_id === one.db_id) &&
      (!one.recurrent ||
        [one, ...standing.flatMap((terms) => terms.items)].some(
          ({ db_id, repeat_index }) => db_id === one.db_id && repeat_index >= one.repeat_total,
        )),
  );
  return [...now, ...usedUp.flatMap((item) => left(item))];
}

/**
 * What follows the period of the next invoice. If the end of the contract has cut that period, its other days come next:
 * the contract may be extended.
 */
function following(contract: StoredContract): Period {
  const { contract_type, billing_mode, next_invoice_end_at: end, next_invoice_due_date: due } = contract;
  const last = contract_type === 'monthly_signature' ? lastBilledDay(contract) : end;
  if (!last || !end || last >= end) return periodAfter(contract);
  const start = addDays(last, 1);
  return {
    next_invoice_start_at: start,
    next_invoice_end_at: end,
    next_invoice_due_date: billing_mode === 'early' ? start : due,
  };
}

/**
 * A period whose invoice was canceled becomes the next one again if its invoice isn't due to be generated yet.
 * Otherwise it counts as waived, as its invoice would be generated again at once. Daily contracts wait until a user
 * asks for a new invoice.
 */
function nextPeriod(
  contract: StoredContract,
  { period }: BilledTerms,
  standing: readonly BilledTerms[],
  today: string,
): Partial<StoredContract> {
  const { contract_type, next_invoice_start_at: next, next_invoice_generate_days_before: days } = contract;
  const due = period?.next_invoice_due_date;
  if (!period || !due) return {};
  const stands = ({ next_invoice_start_at: start }: Period): boolean =>
    standing.some((terms) => terms.period?.next_invoice_start_at === start);
  let after = following({ ...contract, ...period });
  while (stands(after)) after = periodAfter({ ...contract, ...after });
  if (stands(period))
    return next === period.next_invoice_start_at
      ? { ...after, next_invoice_generate_in: addDays(after.next_invoice_due_date!, -days) }
      : {};
  if (contract_type === 'daily_signature') return { ...period, next_invoice_generate_in: null };
  const generate_in = addDays(due, -days);
  const follows = after.next_invoice_start_at === next;
  return follows && generate_in > today ? { ...period, next_invoice_generate_in: generate_in } : {};
}

/**
 * The terms of a last invoice that a user creates ahead of time: the next installment and the chosen items. Refuses if
 * another invoice was created since the user has `seen` the contract.
 */
export function termsAhead(contract: StoredContract, seen: number | undefined, keys: readonly string[]): BilledTerms {
  const { current_installment: installment } = contract;
  const items = contract.items.filter(({ db_id }) => keys.includes(db_id));
  if (!hasMore(contract) || (seen ?? installment) !== installment || items.length < keys.length)
    refuse(400, 'invoice_error_generated_meanwhile');
  return { period: null, installment, items };
}

/** The number of billed installments of a sale. After an earlier invoice was canceled, later ones may still exist. */
export function installmentsBilled(
  services: Pick<Services, 'db'>,
  database: string,
  { db_id, current_installment: next }: StoredContract,
): number {
  const standing = billedOfContract.get(services)?.(database, db_id) ?? [];
  return next - 1 + new Set(standing.flatMap(({ installment }) => (installment! > next ? installment : []))).size;
}

/** Updates a contract after a user has created, canceled or deleted an invoice. */
export function recountContract(
  services: Pick<Services, 'db'>,
  database: string,
  { db_id, terms }: { db_id: number; terms?: BilledTerms },
): void {
  const records = contractRecords(services);
  const contract = terms && records.get(database, db_id);
  if (!contract) return;
  const standing = billedOfContract.get(services)?.(database, db_id) ?? [];
  records.update(database, db_id, recounted(contract, terms, standing));
}
