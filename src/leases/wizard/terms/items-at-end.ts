import type { Day } from '#core/dates/day';
import { sumMoney, toCents } from '#core/money/money';
import type { Invoice } from '#invoices/invoice';
import { editItem, isKept, newItem } from '../../inputs/items/item-rules';
import type { VacationRentalInstallment } from '../../lease';
import { dueAtEnd, isDueAtEnd, isMonthly, type LeaseItem } from '../../lease-item';
import { withItems } from '../charges/lease-items';

export interface OwedItem {
  item: LeaseItem;
  /** The item's index in the lease. */
  place: number;
  owed: number;
}

/**
 * What the last invoices charge for items, if nothing is billed from the day `start` on, and `paid` is what the tenant has
 * paid for each of them for later days. `again` is set if earlier last invoices have charged all debts.
 */
export const itemsAtEnd = (
  items: readonly LeaseItem[],
  start: Day,
  last: Day,
  again = false,
  paid: readonly number[] = [],
): OwedItem[] =>
  items.flatMap((item, place) => {
    if (!isKept(item) || !isDueAtEnd(item) || (again && !isMonthly(item) && item.action !== 'POST')) return [];
    return { item, place, owed: sumMoney([dueAtEnd(item, start, last), -(paid[place] ?? 0)]) };
  });

/** Items for a single invoice that the user has just added, such as a fine. */
export const isAdded = ({ action, recurrent }: LeaseItem): boolean => action === 'POST' && !recurrent;

/**
 * Enters a total that the user has typed: the difference from what is owed becomes an item of its own, so that rent and
 * other items keep their amounts. By default the landlords bear a discount, and the agency gets what is added.
 */
export function withDifference(
  items: readonly LeaseItem[],
  owed: number,
  typed: number,
  description: string,
  today: Day,
): LeaseItem[] {
  const place = items.findIndex((item) => isAdded(item) && item.description === description);
  const before = items[place];
  const value = toCents(typed - owed + (before?.value ?? 0));
  if (!value) return items.filter((item) => item !== before);
  const behavior = value < 0 ? 'credit_tenant_and_charge_landlord' : 'charge_tenant';
  const isSame = !!before && before.value < 0 === value < 0;
  const kind = isSame ? {} : ({ behavior, charge_management_fee: value < 0 } as const);
  const item = editItem(before ?? newItem(today, { description }), { value, ...kind });
  return before ? items.with(place, item) : withItems(items, item);
}

type Billed = Pick<Invoice, 'invoice_id' | 'status' | 'start_at' | 'end_at'>;

export const stands = ({ status }: Pick<Billed, 'status'>): boolean => status !== 'canceled' && status !== 'deleted';

/** Whether all these installments were billed by invoices that are canceled now, and that no copy has replaced. */
export function areCanceled(parts: readonly VacationRentalInstallment[], invoices: readonly Billed[]): boolean {
  const isCanceled = ({ invoice_id }: VacationRentalInstallment): boolean => {
    const own = invoices.find((invoice) => invoice.invoice_id === invoice_id);
    return !invoices.some(
      (one) => stands(one) && (one === own || (one.start_at === own?.start_at && one.end_at === own?.end_at)),
    );
  };
  return parts.length > 0 && parts.every(isCanceled);
}
