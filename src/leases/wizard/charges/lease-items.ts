import { type Day, monthsBegun, readDay } from '#core/dates/day';
import { sumMoney, toCents } from '#core/money/money';
import { editItem, isKept, newItem } from '../../inputs/items/item-rules';
import type { Lease } from '../../lease';
import type { WithheldTax } from '../../lease-answers';
import type { LeaseInsurance } from '../../lease-guarantee';
import { isCredit } from '../../item-kinds';
import { chargeOfInsurance, fillLeaseItem, isWithholding, type LeaseItem } from '../../lease-item';

/**
 * Adds items before the withheld taxes. Taxes stay at the end because they come and go while the user types in an item.
 */
export const withItems = (items: readonly LeaseItem[], ...added: LeaseItem[]): LeaseItem[] => [
  ...items.filter((item) => !isTax(item)),
  ...added,
  ...items.filter(isTax),
];

/** An item that is charged as long as the lease lasts has a part for each month of the term. */
export function withTotal(
  { next_invoice_start_at, start_at, end_at }: Pick<Lease, 'next_invoice_start_at' | 'start_at' | 'end_at'>,
  item: LeaseItem,
): LeaseItem {
  if (!item.ongoing || item.repeat_total) return item;
  const [start, end] = [readDay(next_invoice_start_at ?? start_at), readDay(end_at)];
  const months = start && end ? monthsBegun(start, end) : 0;
  return editItem(item, { repeat_total: Math.max(months, 1) });
}

/** Withheld tax has an owner; an item that a user merely named so has none. */
const isTax = (item: LeaseItem): boolean => isWithholding(item) && !!item.owner;

/** Replaces withheld taxes with those of the server's answer. */
export function withFederalIncomeTax(
  items: readonly LeaseItem[],
  taxes: readonly WithheldTax[],
  today: Day,
): LeaseItem[] {
  return [
    ...items.filter((item) => !isWithholding(item)),
    ...taxes.map((tax) =>
      fillLeaseItem({ ...tax, behavior: 'credit_tenant_and_charge_landlord', due_date: today, action: 'POST' }),
    ),
  ];
}

/**
 * Adds a charge for each new insurance that was entered by hand. `item_created` prevents a second one. A lease that had
 * started before it was registered has already charged the insurances that run.
 */
export function createLeaseItemForNewInsurances(
  { insurances, items, in_progress, has_invoice }: Pick<Lease, 'insurances' | 'items' | 'in_progress' | 'has_invoice'>,
  today: Day,
): Partial<Lease> {
  const isCharged = ({ start_at }: LeaseInsurance): boolean => in_progress && !has_invoice && start_at < today;
  const own = insurances.filter((one) => one.action === 'POST' && one.source === 'kavori');
  // Skip insurances without a price: the server refuses items without a value.
  const added = own.filter((one) => !one.item_created && one.value && !isCharged(one));
  const needless = own.filter((one) => one.item_created && isCharged(one));
  if (!added.length && !needless.length) return {};
  const left = needless.reduce((list, one) => followInsurance(list, one, { ...one, value: 0 }).items, items);
  const isChanged = (one: LeaseInsurance): boolean => added.includes(one) || needless.includes(one);
  return {
    insurances: insurances.map((one) => (isChanged(one) ? { ...one, item_created: added.includes(one) } : one)),
    items: withItems(left, ...added.map(({ description, value }) => newItem(today, { description, value }))),
  };
}

/**
 * Updates or removes the charge of a new insurance after the insurance was edited. A charge that the user has edited
 * stays as it is.
 */
export function followInsurance(
  items: readonly LeaseItem[],
  before: LeaseInsurance,
  after: LeaseInsurance,
): Pick<Lease, 'items'> & { item_created: boolean } {
  const place = items.findIndex(
    ({ action, description, value }) =>
      action === 'POST' && description === before.description && value === before.value,
  );
  const item = items[place];
  if (!item) return { items: [...items], item_created: true };
  const { description, value } = after;
  return isKept(after) && after.source === 'kavori' && value
    ? { items: items.with(place, editItem(item, { description, value })), item_created: true }
    : { items: items.toSpliced(place, 1), item_created: false };
}

/** Removes the item that charges the insurance. Returns undefined if there is none. */
export function withoutItemOfFireInsurance(
  { items, insurances }: Pick<Lease, 'items' | 'insurances'>,
  insurance: LeaseInsurance,
): LeaseItem[] | undefined {
  const place = chargeOfInsurance(items, insurances, insurance);
  const item = items[place];
  if (!item) return undefined;
  return item.action === 'POST' ? items.toSpliced(place, 1) : items.with(place, { ...item, action: 'DELETE' });
}

/** The total of a stay's first invoice, and whether other invoices differ from it. */
export function stayInvoices({ items, vacation_rental_receipt_option: { installments } }: Lease): {
  invoicesValue: number;
  diferenceValues: boolean;
} {
  const kept = items.filter(isKept);
  const first = installments[0]?.value ?? 0;
  const onlyOne = installments.length === 1;
  const each = (item: LeaseItem): number =>
    Math.abs(onlyOne ? item.value : (item.repeat_value ?? toCents(item.value / (item.repeat_total || 1))));
  return {
    invoicesValue: sumMoney([first, ...kept.map((item) => (isCredit(item) ? -each(item) : each(item)))]),
    diferenceValues:
      installments.some(({ value }) => value !== first) ||
      kept.some((item) => (item.recurrent ? item.repeat_total : 1) !== installments.length),
  };
}

/** The bank refuses slips with a due date in the past. Installments that have an invoice may be overdue. */
export function hasPastInstallment(lease: Lease, today: Day): boolean {
  const toBill = lease.status === 'active' || lease.status === 'in_progress';
  if (lease.lease_type !== 'vacation_rental' || lease.receipt_method !== 'bank_slip' || !toBill) return false;
  return lease.vacation_rental_receipt_option.installments.some((part) => !part.invoice_id && part.due_date < today);
}
