import {
  addDays,
  addMonths,
  type Day,
  daysBetween,
  firstOfMonth,
  lastOfMonth,
  monthsBetween,
  partsOf,
  readDay,
} from '#core/dates/day';
import { toCents } from '#core/money/money';
import { priceOn } from '#leases/rent';
import type { Contract, ContractItem } from './contract';

/** On average. */
export const DAYS_IN_MONTH = 365.25 / 12;

/** The fields from which the next invoice is computed. */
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
  | 'former_price'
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

/**
 * The given day in the month that is `months` after that of `month`. Days after the month's end fall into the following
 * month.
 */
export function dayInMonth(month: Day, day: number, months = 0): Day {
  return addDays(addMonths(firstOfMonth(month), months), day - 1);
}

/** The same day, `months` later. One month after 31 January is 3 March. */
export const monthsOn = (day: Day, months: number): Day => dayInMonth(day, partsOf(day).day, months);
const monthLater = (day: Day): Day => monthsOn(day, 1);

/** The end that belongs to a start: the day after the last one. */
export const endFrom = ({ contract_type, duration }: Pick<Contract, 'contract_type' | 'duration'>, start: Day): Day =>
  contract_type === 'daily_signature' ? addDays(start, duration) : monthsOn(start, duration);

/** There are two stored values for the last day of the month. */
export const isLastDay = (dueDay: string): boolean => dueDay.startsWith('last_day_of');

/** The due date in the month that is `months` after that of `month`. */
export function dueDateIn(dueDay: string, month: Day, months = 0): Day {
  return isLastDay(dueDay) ? lastOfMonth(addMonths(month, months)) : dayInMonth(month, Number(dueDay), months);
}

/** The first due date after a day. February's due date can fall into March. */
export function dueDateAfter(dueDay: string, day: Day): Day {
  return [-1, 0, 1].map((months) => dueDateIn(dueDay, day, months)).find((due) => due > day)!;
}

/** The last due date before a day. */
export function dueDateBefore(dueDay: string, day: Day): Day {
  return [0, -1, -2].map((months) => dueDateIn(dueDay, day, months)).find((due) => due < day)!;
}

export const isDueDate = (dueDay: string, day: Day): boolean => dueDateAfter(dueDay, addDays(day, -1)) === day;

/**
 * The due date for contracts paid at the end of the period: in the month in which the period ends, and never before its
 * start.
 */
export function dueDateOfPeriod(dueDay: string, start: Day, end: Day): Day {
  // A period that begins on 31 January ends in March, but is due in February.
  const runsOver = partsOf(start).day > 28 && partsOf(end).day < 3;
  const due = dueDateIn(dueDay, end, runsOver ? -1 : 0);
  const begunLate = partsOf(start).day < 4 && addMonths(start, 1) !== addDays(end, 1);
  return due > start || begunLate ? due : dueDateAfter(dueDay, start);
}

/**
 * The due date for contracts paid in advance: in the month in which the period begins. If that is before the period and
 * already the due date of the former invoice, it is a month later. If the former invoice was due when its period began, which
 * isn't the due day, the nearer date counts.
 */
function dueDateInAdvance(dueDay: string, start: Day, former: { start: Day; due: Day }): Day {
  if (isDueDate(dueDay, start)) return start;
  const due = dueDateIn(dueDay, start);
  const later = dueDateAfter(dueDay, due);
  const isNearer = daysBetween(due, start) < daysBetween(start, later);
  return due > start || (former.due === former.start ? isNearer : due > former.due) ? due : later;
}

/**
 * The first due date of a monthly contract. A past one moves on by a month; if that is past too, the user has to choose
 * a date.
 */
export function firstDueDate(dueDay: string, start: Day, today: Day): Day {
  const due = dueDateAfter(dueDay, start);
  return due > today ? due : dueDateAfter(dueDay, due);
}

/** The first invoice's dates while only the start of the contract is known. */
export function firstReference(
  start: Day,
): Pick<Billed, 'next_invoice_start_at' | 'next_invoice_end_at' | 'next_invoice_due_date'> {
  return {
    next_invoice_start_at: start,
    next_invoice_end_at: addDays(monthLater(start), -1),
    next_invoice_due_date: monthLater(start),
  };
}

/**
 * Whether the next invoice is the first and only bills the days until the due day. Contracts paid in advance always
 * bill whole months.
 */
export function isProportional(
  contract: Pick<Billed, 'contract_type' | 'has_invoice' | 'in_progress' | 'billing_mode' | 'due_day' | 'start_at'>,
): boolean {
  const { contract_type, has_invoice, in_progress, billing_mode, due_day, start_at } = contract;
  if (contract_type !== 'monthly_signature' || has_invoice || in_progress || billing_mode === 'early') return false;
  return !!start_at && !isDueDate(due_day, start_at);
}

/**
 * Whether the next invoice bills the days from the start to the first due day. A contract that was entered while running,
 * or whose last month was billed ahead of time, may still be in that period.
 */
function isFirstPart(contract: Billed): boolean {
  const begins = contract.next_invoice_start_at === contract.start_at;
  return isProportional({
    ...contract,
    has_invoice: contract.has_invoice && !begins,
    in_progress: contract.in_progress && !begins,
  });
}

/** Whether this is a contract's first month, from a 31st. No due day is the 31st, so it ends before the 30th. */
const isMonthFrom31 = ({ start_at, due_day }: Billed, start: Day, next: Day): boolean =>
  start === start_at && partsOf(start).day === 31 && due_day === '30' && next === dueDateAfter(due_day, start);

/**
 * The day of the month on which the contract's periods begin, derived from one period. It is the due day, or the day on
 * which the contract was entered or changed. A partial first period ends at the due day.
 */
function periodDay(contract: Billed, start: Day, end: Day): string {
  const { due_day } = contract;
  const next = addDays(end, 1);
  if (isMonthFrom31(contract, start, next) || (isDueDate(due_day, next) && isFirstPart(contract))) return due_day;
  const last = 'last_day_of_the_month';
  const own = [start, next].map((day) => String(partsOf(day).day));
  // If the due day has changed from the last day to the 30th, the periods still follow the months' ends.
  const days = due_day === '30' ? [due_day, last, ...own] : [due_day, ...own, last];
  const whole = days.find((day) => isDueDate(day, start) && dueDateAfter(day, start) === next);
  return whole ?? (isDueDate(due_day, next) ? due_day : String(partsOf(next).day));
}

/**
 * The day after the last day of a monthly contract, or null if it has no end. Months that were billed ahead of time are
 * subtracted.
 */
export function termEnd(contract: Billed): Day | null {
  const { contract_type, indeterminate, start_at, end_at, duration, current_installment } = contract;
  const { due_day, next_invoice_start_at: start, next_invoice_end_at: end } = contract;
  if (contract_type !== 'monthly_signature' || indeterminate || !end_at) return null;
  // One month from 31 January, `end_at` says 3 March, but the billed month ends in February.
  const counted = start_at && duration ? addMonths(start_at, duration) : end_at;
  // An end on which a month begins is the day after the last one. Any other end is the last day.
  const day = start && end ? periodDay(contract, start, end) : due_day;
  const over = counted <= end_at ? counted : addDays(end_at, isDueDate(day, end_at) ? 0 : 1);
  return addMonths(over, 1 - current_installment);
}

/** Whether the next invoice has anything to bill within the contract's term. */
export function beginsInTerm(contract: Billed): boolean {
  const [start, over] = [contract.next_invoice_start_at, termEnd(contract)];
  return !start || !over || (start < over && singleDays(contract) !== 0);
}

/** The last day that the next invoice bills. The contract may end within the invoice's period. */
export function lastBilledDay(contract: Billed): Day | null {
  const { contract_type, duration, next_invoice_start_at: start, next_invoice_end_at: end } = contract;
  if (contract_type === 'daily_signature') return start && duration ? addDays(start, duration - 1) : end;
  const over = termEnd(contract);
  return start && end && over && over > start && over <= end ? addDays(over, -1) : end;
}

/**
 * The number of days that the next invoice bills individually, each at a thirtieth of a month, or null if it bills a
 * whole period.
 */
export function singleDays(contract: Billed): number | null {
  const { contract_type, start_at, next_invoice_start_at: start, next_invoice_end_at: end } = contract;
  const last = lastBilledDay(contract);
  if (contract_type === 'daily_signature' || !start || !end || !last) return null;
  if (last < end && start !== start_at) return daysLeft(contract, start, end, addDays(last, 1));
  const begun = cutPeriod(contract, start, end);
  if (begun) return 30 - (daysLeft(contract, begun, end, start) ?? 0);
  const next = addDays(last, 1);
  const day = periodDay(contract, start, end);
  const whole = next === addMonths(start, 1) || (isDueDate(day, start) && next === dueDateAfter(day, start));
  if (whole || isMonthFrom31(contract, start, next)) return null;
  if (last < end || isFirstPart(contract)) return daysBetween(start, last) + 1;
  return hasChosenPeriod(contract) ? daysOfPeriod(start, next) : null;
}

/** Whether the user may have chosen the period: the first one of a contract that is paid in advance. */
const hasChosenPeriod = ({ contract_type, billing_mode }: Pick<Billed, 'contract_type' | 'billing_mode'>): boolean =>
  contract_type === 'monthly_signature' && billing_mode === 'early';

/**
 * The days of a chosen period; null for a single month. Whole months count thirty days and come last, as the following
 * periods go on from them.
 */
function daysOfPeriod(start: Day, next: Day): number | null {
  if (next === monthsOn(start, 1)) return null;
  let months = 0;
  while (addMonths(next, -months - 1) >= start) months++;
  return 30 * months + daysBetween(start, addMonths(next, -months));
}

/** The first day of a period whose first days are billed, because the contract was to end within it. Usually undefined. */
function cutPeriod(contract: Billed, start: Day, end: Day): Day | undefined {
  const { contract_type, has_invoice, start_at } = contract;
  if (contract_type !== 'monthly_signature' || !has_invoice || start === start_at) return undefined;
  const day = periodDay(contract, start, end);
  return isDueDate(day, start) ? undefined : dueDateBefore(day, start);
}

/**
 * The days billed by the last invoice. Together with the partial first period they make whole months, so that the
 * invoices add up to the contract's value.
 */
function daysLeft(contract: Billed, start: Day, end: Day, over: Day): number | null {
  const { start_at, created_at, in_progress, billing_mode, proportional_in_next_invoice: together } = contract;
  const months = monthsBetween(start_at, over);
  if (addMonths(start_at, months) !== over) return daysBetween(start, over);
  const day = periodDay(contract, start, end);
  /** What the term leaves after a first part and the whole months since then. */
  const left = (billed: number, until: Day): number =>
    Math.max(30 * (months - Math.round(daysBetween(until, start) / DAYS_IN_MONTH)) - billed, 0);
  // From 1 March on, periods that end on "30 February" are one more than the term has months. Nothing is left then.
  if (isDueDate(day, start_at)) return left(0, start_at) ? null : 0;
  const first = dueDateAfter(day, start_at);
  if (in_progress && first === addMonths(start_at, 1)) return 0;
  if (in_progress || billing_mode === 'early') return left(daysBetween(start_at, first), first);
  // The first invoice may have billed one or two whole months together with its partial period.
  const due = firstDueDate(day, start_at, readDay(created_at) ?? start_at);
  const until = together ? dueDateAfter(day, due) : due;
  return left(until === addMonths(start_at, 1) ? 30 : daysBetween(start_at, until), until);
}

/** The sum of a sale's installments, up to and including the given one. */
const billedUpTo = ({ value, monthly_value, duration }: Billed, installment: number): number =>
  toCents(value - monthly_value * (duration - installment));

/** What a month costs in the period of the next invoice. */
export const monthlyPrice = ({ monthly_value, former_price, next_invoice_start_at: start }: Billed): number =>
  start ? priceOn(start, monthly_value, former_price) : monthly_value;

/** The value of the next invoice without its items: single days, a month, an installment, or a whole daily contract. */
export function periodValue(contract: Billed): number {
  const { contract_type, value, duration, current_installment } = contract;
  if (contract_type === 'daily_signature') return value;
  const days = singleDays(contract);
  if (days !== null) return (monthlyPrice(contract) / 30) * days;
  if (contract_type === 'monthly_signature') return monthlyPrice(contract);
  // The difference of two rounded sums, so that the installments add up to the price exactly.
  const installment = Math.min(current_installment || 1, duration);
  return toCents(billedUpTo(contract, installment) - billedUpTo(contract, installment - 1));
}

export function nextInvoiceValue(contract: Billed): number {
  return contract.items
    .filter((item) => item.action !== 'DELETE')
    .reduce((sum, item) => sum + item.value, periodValue(contract));
}

/** Whether the item is also on the invoice after the next one. */
const goesOn = ({
  recurrent,
  repeat_index,
  repeat_total,
}: Pick<ContractItem, 'recurrent' | 'repeat_index' | 'repeat_total'>): boolean =>
  recurrent && repeat_index < repeat_total;

/** The period after the next invoice's, with its due date. Periods leave no gap and there are twelve in a year. */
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
      // The first days of a month may be the due date of a shorter month before.
      return isDueDate(due_day, due) ? dueDateAfter(due_day, due) : dueDateIn(due_day, addDays(due, -3), 1);
    if (billing_mode === 'early') return dueDateInAdvance(due_day, next, { start, due });
    return dueDateOfPeriod(due_day, next, last);
  };
  return { next_invoice_start_at: next, next_invoice_end_at: last, next_invoice_due_date: dueAfter() };
}

/** The contract after its next invoice was generated: one period further, with the remaining items. */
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
