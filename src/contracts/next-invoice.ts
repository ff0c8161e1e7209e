import { addDays, addMonths, type Day, daysBetween, firstOfMonth, lastOfMonth, partsOf } from '#core/dates/day';
import type { Contract, ContractItem } from './contract';

/** What the sums of a next invoice depend on. */
export type Billed = Pick<
  Contract,
  | 'contract_type'
  | 'has_invoice'
  | 'in_progress'
  | 'start_at'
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

/** What one invoice bills, items aside: the days until the first due day, all days of a daily contract, a month or an installment. */
export function periodValue(contract: Billed): number {
  const { contract_type, value, monthly_value, next_invoice_start_at: start, next_invoice_end_at: end } = contract;
  if (start && end && isProportional(contract)) return (monthly_value / 30) * (daysBetween(start, end) + 1);
  return contract_type === 'daily_signature' ? value : monthly_value;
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
