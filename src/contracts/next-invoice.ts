import { addDays, addMonths, type Day, daysBetween, firstOfMonth, lastOfMonth, partsOf } from '#core/dates/day';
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
  return !start || !over || start < over;
}

/** The last day that the next invoice bills: a term may end within its period. */
export function lastBilledDay(contract: Billed): Day | null {
  const { next_invoice_start_at: start, next_invoice_end_at: end } = contract;
  const over = termEnd(contract);
  return start && end && over && over > start && over <= end ? addDays(over, -1) : end;
}

/** How many days the next invoice bills one by one, each at a thirtieth of a month; null where it bills a whole period. */
export function singleDays(contract: Billed): number | null {
  const { due_day, next_invoice_start_at: start, next_invoice_end_at: end } = contract;
  const last = lastBilledDay(contract);
  if (!start || !end || !last) return null;
  // From one due day to the next is a month; any other period is one by its own first day.
  const byDueDay = start !== contract.start_at && isDueDate(due_day, start);
  const whole = addDays(last, 1) === (byDueDay ? dueDateAfter(due_day, start) : addMonths(start, 1));
  return !whole && (last < end || isProportional(contract)) ? daysBetween(start, last) + 1 : null;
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

/** The period behind one that ends on the given day, and when it is due. */
function following(
  { contract_type, billing_mode, due_day }: Billed,
  end: Day,
  due: Day,
): [start: Day, end: Day, due: Day] {
  const start = addDays(end, 1);
  // A period that begins on a due day runs to the eve of the next one, however long the months are.
  const nextDueDay = isDueDate(due_day, start) ? dueDateAfter(due_day, start) : undefined;
  const last = nextDueDay ? addDays(nextDueDay, -1) : monthLater(end);
  if (contract_type === 'sale')
    return [start, last, isDueDate(due_day, due) ? dueDateAfter(due_day, due) : dueDateIn(due_day, due, 1)];
  return [start, last, billing_mode === 'early' ? start : (nextDueDay ?? dueDateIn(due_day, last))];
}

/** The contract as it stands once its next invoice has been written: one period further, with the items that go on. */
export function afterNextInvoice<T extends Billed>(contract: T): T {
  const { contract_type, current_installment, duration, next_invoice_generate_days_before: days } = contract;
  const { next_invoice_end_at: end, next_invoice_due_date: due } = contract;
  const moved: T = {
    ...contract,
    has_invoice: true,
    items: contract.items.filter(goesOn).map((item) => ({ ...item, repeat_index: item.repeat_index + 1 })),
    ...(contract_type === 'sale' &&
      current_installment !== duration && { current_installment: current_installment + 1 }),
  };
  if (!end || !due) return moved;
  const [next_invoice_start_at, next_invoice_end_at, next_invoice_due_date] = following(contract, end, due);
  return {
    ...moved,
    next_invoice_start_at,
    next_invoice_end_at,
    next_invoice_due_date,
    ...(days && { next_invoice_generate_in: addDays(next_invoice_due_date, -days) }),
  };
}
