import type { Day } from '#core/dates/day';
import { sumMoney } from '#core/money/money';
import type { InvoiceItem } from '#invoices/invoice';
import { itemKinds, kindWithoutLandlords } from '#leases/item-kinds';
import { fillLeaseItem, type LeaseItem } from '#leases/lease-item';
import { type Billed, itemsPaidAfter } from '#leases/wizard/terms/after-end';

const RETURNED = /, (dias depois da saída|days after the move-out)$/;

/** Whether an item of an invoice returns a monthly item for days after the tenant has left. */
export const isReturned = ({ description }: Pick<InvoiceItem, 'description'>): boolean => RETURNED.test(description);

type Corrected = Pick<LeaseItem, 'behavior' | 'charge_management_fee' | 'include_in_dimob'> & Partial<LeaseItem>;

/** An amount that takes back another item. The landlords bear bills that the agency has paid. */
function correction(item: Corrected, description: string, value: number): LeaseItem[] {
  const { landlords = [], charge_management_fee, include_in_dimob } = item;
  const ofLandlords = value < 0 ? 'credit_tenant_and_charge_landlord' : 'charge_tenant_and_onlend';
  const behavior = itemKinds[item.behavior].party === 'agency' ? kindWithoutLandlords(value) : ofLandlords;
  return value
    ? [fillLeaseItem({ description, value, behavior, landlords, charge_management_fee, include_in_dimob })]
    : [];
}

/** What the last invoices return of monthly items that the tenant has paid for the days between `last` and `next`. */
export function returnedItems(
  items: readonly LeaseItem[],
  invoices: readonly Billed[],
  [last, next]: readonly [Day, Day],
  language: string,
): LeaseItem[] {
  const days = language.startsWith('en') ? 'days after the move-out' : 'dias depois da saída';
  const paid = itemsPaidAfter(invoices, items, last, next);
  return items.flatMap((item, i) => correction(item, `${item.description}, ${days}`, -paid[i]!));
}

/**
 * Charges what last invoices have returned of monthly items, because the tenant has stayed. Later ones may have charged a part
 * of it. `days` tells for which time.
 */
export const chargedAgain = (billed: readonly InvoiceItem[], days: string): LeaseItem[] =>
  billed.filter(isReturned).flatMap((returned, i, all) => {
    if (all.findIndex((item) => item.description === returned.description) < i) return [];
    const name = returned.description.replace(RETURNED, '');
    const own = billed.filter(({ description }) => description === returned.description || description === name);
    return correction(returned, `${name} ${days}`, -sumMoney(own.map((item) => item.value)));
  });
