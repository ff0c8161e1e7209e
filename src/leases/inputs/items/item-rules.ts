import { addMonths, type Day, monthsBetween, partsOf } from '#core/dates/day';
import { toCents } from '#core/money/money';
import { concernsLandlords, isCredit, isManaged } from '../../item-kinds';
import { earliestBillDate, fillLeaseItem, isWithholding, type LeaseItem } from '../../lease-item';
import { type Fault, faultsOf } from '../faults';

export const isKept = ({ action }: Pick<LeaseItem, 'action'>): boolean => action !== 'DELETE';

export const newItem = (today: Day, given: Partial<LeaseItem> = {}): LeaseItem =>
  fillLeaseItem({ due_date: today, created_at: today, ...given, action: 'POST' });

/** An item that becomes recurrent has no total yet, because its usual one would charge it only once. */
export const totalOnceRecurrent = (
  item: Pick<LeaseItem, 'recurrent' | 'repeat_total'>,
  changes: Partial<Pick<LeaseItem, 'recurrent'>>,
): Partial<Pick<LeaseItem, 'repeat_total'>> =>
  changes.recurrent && !item.recurrent && item.repeat_total <= 1 ? { repeat_total: 0 } : {};

/**
 * Changes an item and all fields that depend on the change: the sign of its value, the value per invoice, and options
 * that its kind doesn't have. With `spread`, the value is the total over all invoices, as for stays.
 */
export function editItem(item: LeaseItem, changes: Partial<LeaseItem>, spread = false): LeaseItem {
  // Landlords pay no fee on money that isn't theirs, and don't declare it.
  const leavesLandlords = !!changes.behavior && concernsLandlords(item) && !concernsLandlords({ ...item, ...changes });
  const edited = {
    ...item,
    ...totalOnceRecurrent(item, changes),
    ...(leavesLandlords && { charge_management_fee: false, include_in_dimob: false }),
    ...changes,
  };
  const value = toCents(Math.abs(edited.value) * (isCredit(edited) ? -1 : 1));
  const times = edited.recurrent ? edited.repeat_total : 1;
  return {
    ...edited,
    value,
    repeat_value: spread && times ? toCents(value / times) : value,
    ...(!edited.recurrent && { repeat_index: 1, repeat_total: 1, ongoing: undefined }),
    ...(!isCredit(edited) && { until_due_date: false }),
    ...(!isManaged(edited) && { autopay_on_due_date: false, bar_code: '', contact: null }),
    ...(!concernsLandlords(edited) && { landlords: [] }),
    action: item.action ?? 'PUT',
  };
}

type Repeated = Pick<LeaseItem, 'recurrent' | 'repeat_index' | 'repeat_total' | 'ongoing' | 'start_date' | 'action'>;

/** The items after an invoice, due on the given day, was billed elsewhere. Those in parts go on with the next part. */
export const withNextPart = <T extends Repeated>(items: readonly T[], due: Day | null): T[] =>
  items.map((item) => {
    const isBilled = item.recurrent && !item.ongoing && isKept(item) && (item.start_date ?? '') <= (due ?? '');
    if (!isBilled) return item;
    const isLast = item.repeat_index >= item.repeat_total;
    return isLast
      ? { ...item, action: 'DELETE' }
      : { ...item, repeat_index: item.repeat_index + 1, action: item.action ?? 'PUT' };
  });

/** How many invoices come before the first one that charges the item. `next` is the due date of the next invoice. */
function invoicesBefore({ start_date }: Pick<LeaseItem, 'start_date'>, next: Day): number {
  if (!start_date || start_date <= next) return 0;
  return monthsBetween(next, start_date) + (partsOf(start_date).day > partsOf(next).day ? 1 : 0);
}

/**
 * The due date of an item's bill after a change. The tenant's money pays the bill, and the cash book doesn't have it before
 * the invoice. `next` is the due date of the next invoice.
 */
export function billDate(before: LeaseItem, edited: LeaseItem, next: Day | null): Day {
  const { due_date } = edited;
  if (!next || !due_date || !isManaged(edited)) return due_date;
  const isNew = !isManaged(before);
  const months = invoicesBefore(edited, next) - (isNew ? 0 : invoicesBefore(before, next));
  const usual = isNew && due_date < next ? next : due_date;
  return months ? addMonths(usual, months) : usual;
}

/** The faults of an item. `periodStart` is the start of the invoice that will charge it. */
export function itemFaults(item: LeaseItem, periodStart: Day | null): Fault[] {
  if (!isKept(item)) return [];
  const { recurrent, repeat_index, repeat_total } = item;
  const autopay = isManaged(item) && item.autopay_on_due_date;
  return faultsOf([
    [!item.description.trim(), 'missing_item_description', 'description'],
    [!item.value && !isWithholding(item), 'item_value_higher_zero', 'value'],
    [recurrent && repeat_total > 0 && repeat_index > repeat_total, 'item_repeat_index_must_be_less', 'repeat_index'],
    [recurrent && repeat_total <= 0, 'item_repeat_total_higher_zero', 'repeat_total'],
    [recurrent && repeat_index <= 0, 'item_repeat_index_higher_zero', 'repeat_index'],
    [isManaged(item) && !item.due_date, 'item_due_date_missing'],
    // A stored item that repeats may still have the due date of an earlier bill.
    [
      isManaged(item) &&
        periodStart &&
        (item.action === 'POST' || !recurrent) &&
        item.due_date < earliestBillDate(periodStart),
      'lease_item_managed_due_date_invalid',
    ],
    [autopay && !item.contact, 'lease_item_auto_pay_not_contact'],
    [autopay && !item.bar_code, 'lease_item_auto_pay_not_bar_code', 'bar_code'],
  ]);
}
