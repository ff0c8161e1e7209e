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

/** The same day of the next month: 31 January leads to 3 March. */
const monthLater = (day: Day): Day => dayInMonth(day, partsOf(day).day, 1);

/** The number of the due day. The last day of the month goes by two names; it is that of the month in which the billed time begins or ends. */
export function dueDayNumber(
  { due_day, billing_mode }: Pick<Contract, 'due_day' | 'billing_mode'>,
  start: Day,
  end: Day,
): number {
  return due_day.startsWith('last_day_of')
    ? partsOf(lastOfMonth(billing_mode === 'early' ? start : end)).day
    : Number(due_day);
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

/** Whether the next invoice is the first of a monthly contract and bills the days until the due day. */
export function isProportional(contract: Billed): boolean {
  const {
    contract_type,
    has_invoice,
    in_progress,
    start_at,
    next_invoice_start_at: start,
    next_invoice_end_at: end,
  } = contract;
  if (contract_type !== 'monthly_signature' || has_invoice || in_progress || !start || !end) return false;
  return dueDayNumber(contract, start, end) !== partsOf(start_at).day;
}

/** What one invoice bills, items aside: the days until the first due day, all days of a daily contract, a month or an installment. */
export function periodValue(contract: Billed): number {
  const { contract_type, value, monthly_value, next_invoice_start_at: start, next_invoice_end_at: end } = contract;
  if (isProportional(contract)) return (monthly_value / 30) * (daysBetween(start!, end!) + 1);
  return contract_type === 'daily_signature' ? value : monthly_value;
}

export function nextInvoiceValue(contract: Billed): number {
  return contract.items
    .filter((item) => item.action !== 'DELETE')
    .reduce((sum, item) => sum + item.value, periodValue(contract));
}

/** Whether an item of the next invoice stands on the one after it, too. */
export const goesOn = ({
  recurrent,
  repeat_index,
  repeat_total,
}: Pick<ContractItem, 'recurrent' | 'repeat_index' | 'repeat_total'>): boolean =>
  recurrent && repeat_index < repeat_total;

/** The contract as it stands once its next invoice has been written: one period further, with the items that go on. */
export function afterNextInvoice<T extends Billed>(contract: T): T {
  const {
    contract_type,
    billing_mode,
    current_installment,
    duration,
    next_invoice_generate_days_before: days,
  } = contract;
  const { next_invoice_end_at: end, next_invoice_due_date: due } = contract;
  const sale = contract_type === 'sale';
  const moved: T = {
    ...contract,
    has_invoice: true,
    items: contract.items.filter(goesOn).map((item) => ({ ...item, repeat_index: item.repeat_index + 1 })),
    ...(sale && current_installment !== duration && { current_installment: current_installment + 1 }),
  };
  if (!end || !due) return moved;
  const [start, last] = [addDays(end, 1), monthLater(end)];
  const number = dueDayNumber(contract, start, last);
  const next_invoice_due_date = sale
    ? dayInMonth(due, number, 1)
    : billing_mode === 'early'
      ? start
      : dayInMonth(last, number);
  return {
    ...moved,
    next_invoice_start_at: start,
    next_invoice_end_at: last,
    next_invoice_due_date,
    ...(days && { next_invoice_generate_in: addDays(next_invoice_due_date, -days) }),
  };
}
