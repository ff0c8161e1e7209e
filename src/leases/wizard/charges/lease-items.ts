import type { Day } from '#core/dates/day';
import { sumMoney, toCents } from '#core/money/money';
import { editItem, isKept, newItem } from '../../inputs/items/item-rules';
import type { Lease } from '../../lease';
import type { WithheldTax } from '../../lease-answers';
import type { LeaseInsurance } from '../../lease-guarantee';
import { isCredit } from '../../item-kinds';
import { chargeOfInsurance, fillLeaseItem, isWithholding, type LeaseItem } from '../../lease-item';

/** Withheld taxes stay at the end, so that their coming and going moves no item that somebody is typing in. */
export const withItems = (items: readonly LeaseItem[], ...added: LeaseItem[]): LeaseItem[] => [
  ...items.filter((item) => !isTax(item)),
  ...added,
  ...items.filter(isTax),
];

/** Not what somebody has merely given such a name. */
const isTax = (item: LeaseItem): boolean => isWithholding(item) && !!item.owner;

/** The server's taxes in place of the earlier ones. */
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

/** Each insurance that was entered by hand is charged to the tenant, once. */
export function createLeaseItemForNewInsurances(
  { insurances, items }: Pick<Lease, 'insurances' | 'items'>,
  today: Day,
): Partial<Lease> {
  const fresh = insurances.filter((one) => one.action === 'POST' && one.source === 'kavori' && !one.item_created);
  // One that costs nothing is no charge, and would be refused as an item.
  const charged = fresh.filter(({ value }) => value);
  if (!charged.length) return {};
  return {
    insurances: insurances.map((one) => (charged.includes(one) ? { ...one, item_created: true } : one)),
    items: withItems(items, ...charged.map(({ description, value }) => newItem(today, { description, value }))),
  };
}

/** What becomes of a new insurance's charge when the insurance changes: it changes too, or goes. One that somebody has edited stays. */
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

/** The items without the one that charges the insurance; nothing where none does. */
export function withoutItemOfFireInsurance(
  { items, insurances }: Pick<Lease, 'items' | 'insurances'>,
  insurance: LeaseInsurance,
): LeaseItem[] | undefined {
  const place = chargeOfInsurance(items, insurances, insurance);
  const item = items[place];
  if (!item) return undefined;
  return item.action === 'POST' ? items.toSpliced(place, 1) : items.with(place, { ...item, action: 'DELETE' });
}

/** What the first invoice of a stay comes to, and whether the others come to something else. */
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

/** No bank slip can be made for a day that has passed; one that exists already may well be overdue. */
export function hasPastInstallment(lease: Lease, today: Day): boolean {
  const toBill = lease.status === 'active' || lease.status === 'in_progress';
  if (lease.lease_type !== 'vacation_rental' || lease.receipt_method !== 'bank_slip' || !toBill) return false;
  return lease.vacation_rental_receipt_option.installments.some((part) => !part.invoice_id && part.due_date < today);
}
