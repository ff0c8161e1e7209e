import { periodAfter } from '#contracts/next-invoice';
import { addDays } from '#core/dates/day';
import { agencyDay } from '#local/settings/agency-day';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import { contractRecords, hasMore, type StoredContract, type StoredContractItem } from './contract-records.ts';
import { billedOfContract } from './contract-hooks.ts';

type Period = Pick<StoredContract, 'next_invoice_start_at' | 'next_invoice_end_at' | 'next_invoice_due_date'>;

/** What of its contract an invoice bills, and so does a copy that takes its place. */
export interface BilledTerms {
  /** None of a last invoice that is written ahead. */
  period: Period | null;
  /** The number of a sale's installment or, of a subscription, of a month that is billed ahead. */
  installment: number | null;
  /** Each with the number of its repetition. */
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
 * The contract after an invoice with the given terms has come or gone. `standing` are the terms of all
 * its invoices that are neither canceled nor deleted: what none of them bills is still to be billed.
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
  // One that went before its last repetition was removed by a user, and stays away.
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
 * A period that is billed no more is next again if the usual day of its invoice is still to come. Later it counts as
 * waived, or its invoice would be written again at once; all days of a daily contract wait until a user asks for them.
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
  let after = periodAfter({ ...contract, ...period });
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
 * What a last invoice bills that a user writes ahead of its time: the next installment, and those of the contract's
 * items that stand on it. Who has seen the contract before another invoice was written is to look again.
 */
export function termsAhead(contract: StoredContract, seen: number | undefined, keys: readonly string[]): BilledTerms {
  const { current_installment: installment } = contract;
  const items = contract.items.filter(({ db_id }) => keys.includes(db_id));
  if (!hasMore(contract) || (seen ?? installment) !== installment || items.length < keys.length)
    refuse(400, 'invoice_error_generated_meanwhile');
  return { period: null, installment, items };
}

/** How many installments of a sale need no invoice any more; after one was taken back, later ones may stand. */
export function installmentsBilled(
  services: Pick<Services, 'db'>,
  database: string,
  { db_id, current_installment: next }: StoredContract,
): number {
  const standing = billedOfContract.get(services)?.(database, db_id) ?? [];
  return next - 1 + new Set(standing.flatMap(({ installment }) => (installment! > next ? installment : []))).size;
}

/** Lets a contract follow an invoice that a user has written, canceled or deleted. */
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
