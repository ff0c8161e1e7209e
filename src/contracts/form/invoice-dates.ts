import { addDays, addMonths, type Day, daysBetween, lastOfMonth, partsOf } from '#core/dates/day';
import { toCents } from '#core/money/money';
import { withNextPart } from '#leases/inputs/items/item-rules';
import { wasBilledElsewhere } from '#leases/has-run';
import type { Contract } from '../contract';
import {
  beginsInTerm,
  DAYS_IN_MONTH,
  dueDateAfter,
  dueDateBefore,
  dueDateIn,
  dueDateOfPeriod,
  firstDueDate,
  isDueDate,
  isLastDay,
  isProportional,
  lastBilledDay,
  monthlyPrice,
  monthsOn,
  periodAfter,
} from '../next-invoice';

/** The billed period of an invoice, and its due date. */
export type Reference = [start: Day, end: Day, due: Day];

const later = (one: Day, other: Day): Day => (one > other ? one : other);

/** The last day of the monthly period that begins on the given day. */
const monthEnd = (dueDay: string, start: Day): Day =>
  addDays(isDueDate(dueDay, start) ? dueDateAfter(dueDay, start) : monthsOn(start, 1), -1);

/** Moves a past due date on by one month. If that is past too, the user has to choose a date. */
const notYet = (dueDay: string, due: Day, today: Day): Day => (due > today ? due : dueDateAfter(dueDay, due));

export function withReference([start, end, due]: Reference): Partial<Contract> {
  return { next_invoice_start_at: start, next_invoice_end_at: end, next_invoice_due_date: due };
}

/** The first invoice. It depends on the terms only, not on the order in which the user entered them. */
export function firstInvoice(contract: Contract, today: Day): Reference {
  const { contract_type, due_day, start_at, end_at, in_progress } = contract;
  const early = contract.billing_mode === 'early';
  const due = (day: Day): Day => notYet(due_day, day, today);
  if (contract_type === 'daily_signature')
    return [start_at, end_at, due(dueDateIn(due_day, early ? start_at : end_at))];

  // What was due until today was billed outside the product.
  const start = in_progress ? later(start_at, today) : start_at;
  const end = monthEnd(due_day, start);
  const next = dueDateAfter(due_day, start);
  // No due day is the 31st, so contracts from such a day are due on the 30th.
  const beginsOn31 = partsOf(start).day === 31 && due_day === '30' && !in_progress;
  if (contract_type === 'sale') {
    if (in_progress) return [start, end, next];
    // The first time is after a whole month.
    if (beginsOn31) return [start, end, due(monthsOn(start, 1))];
    const month = isLastDay(due_day) ? (early ? start : addDays(addMonths(start, 1), -1)) : addMonths(start, 1);
    return [start, end, due(dueDateIn(due_day, month))];
  }
  if (early) {
    if (beginsOn31) return [start, addDays(next, -1), later(start, today)];
    const earliest = dueDateAfter(due_day, addDays(start, -1));
    const first = in_progress ? due(earliest) : earliest;
    // A contract that is entered late still bills its first month.
    return [first, monthEnd(due_day, first), later(first, today)];
  }
  if (in_progress) return [later(start_at, dueDateBefore(due_day, next)), addDays(next, -1), next];
  const first = firstDueDate(due_day, start, today);
  if (!isProportional(contract)) return [start, end, first];
  const last = contract.proportional_in_next_invoice ? dueDateAfter(due_day, first) : first;
  return [start, addDays(last, -1), last];
}

/**
 * The installment that the next invoice of a new contract bills. Those of a running sale that were due until today were
 * billed outside the product.
 */
export function firstInstallment(contract: Contract): number {
  const { contract_type, in_progress, start_at, next_invoice_due_date: next } = contract;
  if (contract_type !== 'sale' || !in_progress || !start_at || !next) return 1;
  const [, , first] = firstInvoice({ ...contract, in_progress: false }, start_at);
  return Math.max(Math.round(daysBetween(first, next) / DAYS_IN_MONTH), 0) + 1;
}

/**
 * The due date after a change of due day or billing mode. After the first invoice, the billed period no longer changes.
 */
export function movedDueDate({ contract_type, billing_mode, due_day }: Contract, now: Reference, today: Day): Day {
  const [start, end, due] = now;
  const early = billing_mode === 'early';
  if (contract_type === 'sale')
    return notYet(due_day, dueDateIn(due_day, isLastDay(due_day) ? (early ? start : end) : due), today);
  const usual = early ? dueDateIn(due_day, start) : dueDateOfPeriod(due_day, start, end);
  return notYet(due_day, usual, today);
}

/**
 * The day on which the server generates the next invoice. The first one is generated today if the contract is paid in
 * advance, unless it was running before.
 */
export function generationDay(contract: Contract, today: Day): Day | null {
  const { next_invoice_due_date: due, next_invoice_generate_days_before: days } = contract;
  if (!due) return null;
  const first = !contract.has_invoice && !contract.in_progress;
  return first && contract.billing_mode === 'early' ? today : dayBefore(due, days, today);
}

/** The day some days before the due date, but never a past one. */
export const dayBefore = (due: Day, days: number, today: Day): Day => later(addDays(due, -days), today);

const dueDayOf = (due: Day): string => (due === lastOfMonth(due) ? 'last_day_of_the_month' : String(partsOf(due).day));

/**
 * Whether the user may also choose the billed period, not only the due date: if the first one is partial, or if earlier
 * ones were billed elsewhere.
 */
export const hasFreePeriod = (contract: Contract): boolean =>
  isProportional({ ...contract, billing_mode: 'normal' }) || wasBilledElsewhere(contract);

/**
 * Adjusts the due day to the chosen dates. A period that depends on the due day follows it, unless the user has changed the
 * period too.
 */
export function chosenReference(contract: Contract, [start, end, due]: Reference): Partial<Contract> {
  const { contract_type, has_invoice, in_progress, next_invoice_start_at, next_invoice_end_at } = contract;
  if (due === contract.next_invoice_due_date) return withReference([start, end, due]);
  const due_day = dueDayOf(due);
  const chosen = (reference: Reference): Partial<Contract> => ({ ...withReference(reference), due_day });
  const leftAlone = start === next_invoice_start_at && end === next_invoice_end_at;
  const stays = leftAlone && (in_progress || due_day === contract.due_day);
  if (contract_type !== 'monthly_signature' || has_invoice || stays) return chosen([start, end, due]);

  if (contract.billing_mode === 'early') {
    const first = leftAlone ? later(due, contract.start_at) : start;
    return chosen([first, leftAlone ? monthEnd(due_day, first) : end, due]);
  }
  // The price of a whole month always bills a whole month.
  if (in_progress || !isProportional({ ...contract, due_day })) return chosen([start, monthEnd(due_day, start), due]);
  return chosen([start, end === next_invoice_end_at && due > start ? addDays(due, -1) : end, due]);
}

/** Whether an invoice that the user doesn't want now was billed elsewhere, as those of a running contract before it. */
export const skipsDeclined = (contract: Contract): boolean =>
  contract.status === 'active' && wasBilledElsewhere(contract);

/** The next invoice if the user doesn't want it now: it is due next month, or skipped if it was billed elsewhere. */
export function declined(contract: Contract, today: Day): Partial<Contract> {
  const { contract_type, due_day, current_installment, next_invoice_due_date: due } = contract;
  if (!due) return {};
  if (!skipsDeclined(contract)) {
    // The first due date of a contract that was entered late isn't its due day.
    const usual = isLastDay(due_day) || !isDueDate(due_day, due) ? due_day : String(partsOf(due).day);
    const nextMonth = dueDateIn(usual, today, 1);
    return { next_invoice_due_date: later(due, nextMonth) };
  }
  return {
    ...periodAfter(contract),
    items: withNextPart(contract.items, due),
    ...(contract_type === 'sale' && { current_installment: current_installment + 1 }),
  };
}

/**
 * The days on which the contract wasn't active, but which are billed if the user makes it active again: only whole
 * periods are skipped. `since` is the day on which it was stopped.
 */
export function billedPauses(contract: Contract, since: Day | undefined, today: Day): [first: Day, last: Day][] {
  if (!since || contract.status !== 'active' || contract.contract_type === 'sale') return [];
  const daily = contract.contract_type === 'daily_signature';
  const pauses: [Day, Day][] = [];
  for (let next = contract; beginsInTerm(next); next = { ...next, ...periodAfter(next) }) {
    const [start, end] = [next.next_invoice_start_at, lastBilledDay(next)];
    if (!start || !end || start >= today) break;
    const [first, last] = [later(start, since), end < today ? end : addDays(today, -1)];
    const skipped = !daily && first === start && last === end;
    const former = pauses.at(-1);
    const isBilled = first <= last && !skipped;
    if (isBilled && former && addDays(former[1], 1) === first) former[1] = last;
    else if (isBilled) pauses.push([first, last]);
    if (daily) break;
  }
  return pauses;
}

/** What the days cost, each at a thirtieth of a month. */
export function valueOfDays(contract: Contract, [first, last]: [first: Day, last: Day]): number {
  const price = contract.contract_type === 'daily_signature' ? contract.daily_value : monthlyPrice(contract) / 30;
  return toCents(price * (daysBetween(first, last) + 1));
}

/** Whether the user's changes make the only invoice of a daily contract wrong. */
export function outdatesInvoice(contract: Contract, opened: Contract, today: Day): boolean {
  if (!opened.has_invoice || contract.contract_type !== 'daily_signature') return false;
  const lastDay = ({ status, end_at, inactive_since: stopped = today }: Contract): Day => {
    const last = addDays(end_at, -1);
    return status !== 'active' && stopped && stopped < last ? stopped : last;
  };
  return toCents(contract.value) !== toCents(opened.value) || lastDay(contract) !== lastDay(opened);
}
