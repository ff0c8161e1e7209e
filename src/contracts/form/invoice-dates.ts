import { addDays, addMonths, type Day, lastOfMonth, partsOf } from '#core/dates/day';
import type { Contract } from '../contract';
import {
  dayInMonth,
  dueDateAfter,
  dueDateIn,
  dueDateOfPeriod,
  firstDueDate,
  isDueDate,
  isLastDay,
  isProportional,
  monthsOn,
} from '../next-invoice';

/** What an invoice is for, and when it is due. */
export type Reference = [start: Day, end: Day, due: Day];

const later = (one: Day, other: Day): Day => (one > other ? one : other);

/** The last day of a whole month that begins on the given day. */
const monthEnd = (dueDay: string, start: Day): Day =>
  addDays(isDueDate(dueDay, start) ? dueDateAfter(dueDay, start) : monthsOn(start, 1), -1);

/** A due date that has come moves on to the next one, once: who is further behind has to choose a date. */
const notYet = (dueDay: string, due: Day, today: Day): Day => (due > today ? due : dueDateAfter(dueDay, due));

export function withReference([start, end, due]: Reference): Partial<Contract> {
  return { next_invoice_start_at: start, next_invoice_end_at: end, next_invoice_due_date: due };
}

/** The first invoice of a contract, by its terms alone: the order in which they were chosen changes nothing. */
export function firstInvoice(contract: Contract, today: Day): Reference {
  const { contract_type, due_day, start_at, end_at, in_progress } = contract;
  const early = contract.billing_mode === 'early';
  const due = (day: Day): Day => notYet(due_day, day, today);
  if (contract_type === 'daily_signature')
    return [start_at, end_at, due(dueDateIn(due_day, early ? start_at : end_at))];

  // What a running contract has cost until now was billed elsewhere.
  const start = in_progress ? later(start_at, today) : start_at;
  const end = monthEnd(due_day, start);
  if (contract_type === 'sale') {
    const month = isLastDay(due_day) ? (early ? start : addDays(addMonths(start, 1), -1)) : addMonths(start, 1);
    return [start, end, due(dueDateIn(due_day, month))];
  }
  if (early) {
    const first = due(dueDateAfter(due_day, addDays(start, -1)));
    return [first, monthEnd(due_day, first), first];
  }
  if (in_progress) return [start, end, due(dueDateOfPeriod(due_day, start, end))];
  const first = firstDueDate(due_day, start, today);
  if (!isProportional(contract)) return [start, end, first];
  const last = contract.proportional_in_next_invoice ? dueDateAfter(due_day, first) : first;
  return [start, addDays(last, -1), last];
}

/** Once there are invoices the period stands: another due day or billing mode moves only the due date. */
export function movedDueDate({ contract_type, billing_mode, due_day }: Contract, now: Reference, today: Day): Day {
  const [start, end, due] = now;
  if (contract_type === 'sale') return notYet(due_day, dueDateIn(due_day, due), today);
  const usual = billing_mode === 'early' ? dueDateIn(due_day, start) : dueDateOfPeriod(due_day, start, end);
  return notYet(due_day, usual, today);
}

/** The day on which the server writes the next invoice; today at the earliest, and at once where the first is paid ahead. */
export function generationDay(contract: Contract, today: Day): Day | null {
  const { next_invoice_due_date: due, next_invoice_generate_days_before: days, billing_mode, has_invoice } = contract;
  if (!due) return null;
  return billing_mode === 'early' && !has_invoice ? today : later(addDays(due, -days), today);
}

const dueDayOf = (due: Day): string => (due === lastOfMonth(due) ? 'last_day_of_the_month' : String(partsOf(due).day));

/** Whether the next invoice's period may be chosen, and not only its due date. */
export const hasFreePeriod = (contract: Contract): boolean =>
  isProportional(contract) ||
  (contract.contract_type === 'monthly_signature' && contract.billing_mode === 'early' && !contract.has_invoice);

/** What follows from dates that somebody has chosen: the due day, and the period where that was left alone. */
export function chosenReference(contract: Contract, [start, end, due]: Reference): Partial<Contract> {
  const { contract_type, has_invoice, in_progress, next_invoice_start_at, next_invoice_end_at } = contract;
  if (due === contract.next_invoice_due_date) return withReference([start, end, due]);
  const due_day = dueDayOf(due);
  const chosen = (reference: Reference): Partial<Contract> => ({ ...withReference(reference), due_day });
  if (contract_type !== 'monthly_signature' || has_invoice) return chosen([start, end, due]);

  const leftAlone = start === next_invoice_start_at && end === next_invoice_end_at;
  if (contract.billing_mode === 'early') {
    const first = leftAlone ? later(due, contract.start_at) : start;
    return chosen([first, leftAlone ? monthEnd(due_day, first) : end, due]);
  }
  // A whole month's price is for a whole month.
  if (in_progress || !isProportional({ ...contract, due_day })) return chosen([start, monthEnd(due_day, start), due]);
  return chosen([start, end === next_invoice_end_at && due > start ? addDays(due, -1) : end, due]);
}

/** Whoever doesn't want the invoice now has it fall due on the same day of next month, or later as it was. */
export const postponed = (due: Day, today: Day): Day => later(dayInMonth(today, partsOf(due).day, 1), due);

/** The days of a monthly contract before its first invoice's period, where there are any. */
export function unbilledDays(contract: Contract): [first: Day, last: Day] | undefined {
  const { contract_type, has_invoice, in_progress, start_at, next_invoice_start_at: start } = contract;
  const first = contract_type === 'monthly_signature' && !has_invoice && !in_progress;
  return first && start_at && start && start > start_at ? [start_at, addDays(start, -1)] : undefined;
}
