import {
  addDays,
  addMonths,
  type Day,
  daysBetween,
  firstOfMonth,
  lastOfMonth,
  partsOf,
  readDay,
} from '#core/dates/day';
import { toCents } from '#core/money/money';
import type { Contract, ContractItem } from './contract';

/** What the sums of a next invoice depend on. */
export type Billed = Pick<
  Contract,
  | 'contract_type'
  | 'has_invoice'
  | 'in_progress'
  | 'start_at'
  | 'end_at'
  | 'indeterminate'
  | 'duration'
  | 'value'
  | 'monthly_value'
  | 'due_day'
  | 'billing_mode'
  | 'proportional_in_next_invoice'
  | 'created_at'
  | 'current_installment'
  | 'items'
  | 'next_invoice_start_at'
  | 'next_invoice_end_at'
  | 'next_invoice_due_date'
  | 'next_invoice_generate_in'
  | 'next_invoice_generate_days_before'
>;

/** A day of the month that comes so many months after that of the given day. Behind the month's end it runs on into the next one. */
export function dayInMonth(month: Day, day: number, months = 0): Day {
  return addDays(addMonths(firstOfMonth(month), months), day - 1);
}

/** The same day of a later or an earlier month: a month after 31 January is 3 March. */
export const monthsOn = (day: Day, months: number): Day => dayInMonth(day, partsOf(day).day, months);
const monthLater = (day: Day): Day => monthsOn(day, 1);

/** The last day of the month goes by two names. */
export const isLastDay = (dueDay: string): boolean => dueDay.startsWith('last_day_of');

/** The due date that belongs to the month of a day, or to one so many months after it. */
export function dueDateIn(dueDay: string, month: Day, months = 0): Day {
  return isLastDay(dueDay) ? lastOfMonth(addMonths(month, months)) : dayInMonth(month, Number(dueDay), months);
}

/** The first due date behind a day. February's may lie in March. */
export function dueDateAfter(dueDay: string, day: Day): Day {
  return [-1, 0, 1].map((months) => dueDateIn(dueDay, day, months)).find((due) => due > day)!;
}

export const isDueDate = (dueDay: string, day: Day): boolean => dueDateAfter(dueDay, addDays(day, -1)) === day;

/** Who pays afterwards pays in the month in which the period ends, and never before it has begun. */
export function dueDateOfPeriod(dueDay: string, start: Day, end: Day): Day {
  // A month from 31 January belongs to February, though it ends in March.
  const runsOver = partsOf(start).day > 28 && partsOf(end).day < 3;
  const due = dueDateIn(dueDay, end, runsOver ? -1 : 0);
  const begunLate = partsOf(start).day < 4 && addMonths(start, 1) !== addDays(end, 1);
  return due > start || begunLate ? due : dueDateAfter(dueDay, start);
}

/** The first due date of a monthly contract. One that has come moves on to the next, once: who is further behind has to choose a date. */
export function firstDueDate(dueDay: string, start: Day, today: Day): Day {
  const due = dueDateAfter(dueDay, start);
  return due > today ? due : dueDateAfter(dueDay, due);
}

/** What a contract's first invoice is for, as long as nobody has said more than the day on which it begins. */
export function firstReference(
  start: Day,
): Pick<Billed, 'next_invoice_start_at' | 'next_invoice_end_at' | 'next_invoice_due_date'> {
  return {
    next_invoice_start_at: start,
    next_invoice_end_at: addDays(monthLater(start), -1),
    next_invoice_due_date: monthLater(start),
  };
}

/** Whether the next invoice is the first of a monthly contract and bills the days until the due day. Who pays ahead pays whole months. */
export function isProportional(
  contract: Pick<Billed, 'contract_type' | 'has_invoice' | 'in_progress' | 'billing_mode' | 'due_day' | 'start_at'>,
): boolean {
  const { contract_type, has_invoice, in_progress, billing_mode, due_day, start_at } = contract;
  if (contract_type !== 'monthly_signature' || has_invoice || in_progress || billing_mode === 'early') return false;
  return !!start_at && !isDueDate(due_day, start_at);
}

/**
 * The day of the month on which the periods of a contract begin, told from one of them: its due day, or the day on
 * which it was entered or changed. A first period that is no whole month only leads up to the due day.
 */
function periodDay(contract: Billed, start: Day, end: Day): string {
  const { due_day } = contract;
  const next = addDays(end, 1);
  if (isDueDate(due_day, next) && isProportional(contract)) return due_day;
  const days = [due_day, ...[start, next].map((day) => String(partsOf(day).day)), 'last_day_of_the_month'];
  const whole = days.find((day) => isDueDate(day, start) && dueDateAfter(day, start) === next);
  return whole ?? (isDueDate(due_day, next) ? due_day : String(partsOf(next).day));
}

/** The day behind a monthly contract's last; null where it runs on. Every month that was billed ahead is taken from its end. */
function termEnd({
  contract_type,
  indeterminate,
  start_at,
  end_at,
  duration,
  current_installment,
}: Pick<
  Billed,
  'contract_type' | 'indeterminate' | 'start_at' | 'end_at' | 'duration' | 'current_installment'
>): Day | null {
  if (contract_type !== 'monthly_signature' || indeterminate || !end_at) return null;
  // A month from 31 January ends in February, though its end is written as 3 March.
  const counted = start_at && duration ? addMonths(start_at, duration) : end_at;
  return addMonths(counted < end_at ? counted : end_at, 1 - current_installment);
}

/** Whether the term leaves anything for the next invoice. Who pays ahead from a later due day may have no month left. */
export function beginsInTerm(contract: Billed): boolean {
  const [start, over] = [contract.next_invoice_start_at, termEnd(contract)];
  return !start || !over || (start < over && singleDays(contract) !== 0);
}

/** The last day that the next invoice bills: a term may end within its period. */
export function lastBilledDay(contract: Billed): Day | null {
  const { next_invoice_start_at: start, next_invoice_end_at: end } = contract;
  const over = termEnd(contract);
  return start && end && over && over > start && over <= end ? addDays(over, -1) : end;
}

/** How many days the next invoice bills one by one, each at a thirtieth of a month; null where it bills a whole period. */
export function singleDays(contract: Billed): number | null {
  const { start_at, next_invoice_start_at: start, next_invoice_end_at: end } = contract;
  const last = lastBilledDay(contract);
  if (!start || !end || !last) return null;
  if (last < end && start !== start_at) return daysLeft(contract, start, end, addDays(last, 1));
  const whole = addDays(last, 1) === addMonths(start, 1);
  return !whole && (last < end || isProportional(contract)) ? daysBetween(start, last) + 1 : null;
}

/** The last days of a term fill up its first ones to a month, so that all invoices come to the price of its months. */
function daysLeft(contract: Billed, start: Day, end: Day, over: Day): number | null {
  const { start_at, created_at, in_progress, billing_mode, proportional_in_next_invoice: together } = contract;
  const [from, to] = [partsOf(start_at), partsOf(over)];
  if (addMonths(start_at, 12 * (to.year - from.year) + to.month - from.month) !== over) return daysBetween(start, over);
  const day = periodDay(contract, start, end);
  if (isDueDate(day, start_at)) return null;
  const first = dueDateAfter(day, start_at);
  if (in_progress || billing_mode === 'early') return 30 - daysBetween(start_at, first);
  // The first invoice may have billed a whole month or two with those days.
  const due = firstDueDate(day, start_at, readDay(created_at) ?? start_at);
  const until = together ? dueDateAfter(day, due) : due;
  const months = Number(due > first) + Number(together) + 1;
  const billed = until === addMonths(start_at, 1) ? 30 : daysBetween(start_at, until);
  return Math.max(30 * months - billed, 0);
}

/** What all installments of a sale come to, up to the one with this number. */
const billedUpTo = ({ value, monthly_value, duration }: Billed, installment: number): number =>
  toCents(value - monthly_value * (duration - installment));

/** What one invoice bills, items aside: some days, all days of a daily contract, a month or an installment. */
export function periodValue(contract: Billed): number {
  const { contract_type, value, monthly_value, duration, current_installment } = contract;
  if (contract_type === 'daily_signature') return value;
  const days = singleDays(contract);
  if (days !== null) return (monthly_value / 30) * days;
  if (contract_type === 'monthly_signature') return monthly_value;
  // Each takes what the sum grows by, so that no cent of the price is lost or charged twice.
  const installment = Math.min(current_installment || 1, duration);
  return toCents(billedUpTo(contract, installment) - billedUpTo(contract, installment - 1));
}

export function nextInvoiceValue(contract: Billed): number {
  return contract.items
    .filter((item) => item.action !== 'DELETE')
    .reduce((sum, item) => sum + item.value, periodValue(contract));
}

/** Whether an item of the next invoice stands on the one after it, too. */
const goesOn = ({
  recurrent,
  repeat_index,
  repeat_total,
}: Pick<ContractItem, 'recurrent' | 'repeat_index' | 'repeat_total'>): boolean =>
  recurrent && repeat_index < repeat_total;

/** The period that follows the one of the next invoice, and when it is due: periods join, and a year has twelve. */
export function periodAfter(
  contract: Billed,
): Pick<Billed, 'next_invoice_start_at' | 'next_invoice_end_at' | 'next_invoice_due_date'> {
  const { contract_type, billing_mode, due_day } = contract;
  const { next_invoice_start_at: start, next_invoice_end_at: end, next_invoice_due_date: due } = contract;
  if (!start || !end || !due)
    return { next_invoice_start_at: start, next_invoice_end_at: end, next_invoice_due_date: due };
  const next = addDays(end, 1);
  const last = addDays(dueDateAfter(periodDay(contract, start, end), next), -1);
  const dueAfter = (): Day => {
    if (contract_type === 'sale')
      return isDueDate(due_day, due) ? dueDateAfter(due_day, due) : dueDateIn(due_day, due, 1);
    if (billing_mode === 'early') return next;
    return dueDateOfPeriod(due_day, next, last);
  };
  return { next_invoice_start_at: next, next_invoice_end_at: last, next_invoice_due_date: dueAfter() };
}

/** The contract as it stands once its next invoice has been written: one period further, with the items that go on. */
export function afterNextInvoice<T extends Billed>(contract: T): T {
  const { contract_type, current_installment, duration, next_invoice_generate_days_before: days } = contract;
  const next = periodAfter(contract);
  const due = next.next_invoice_due_date;
  return {
    ...contract,
    has_invoice: true,
    items: contract.items.filter(goesOn).map((item) => ({ ...item, repeat_index: item.repeat_index + 1 })),
    ...(contract_type === 'sale' &&
      current_installment !== duration && { current_installment: current_installment + 1 }),
    ...next,
    ...(due && days && { next_invoice_generate_in: addDays(due, -days) }),
  };
}
