import { sumMoney } from '#core/money/money';
import { isKept } from '../inputs/items/item-rules';
import { isStaySettled } from '../has-run';
import type { Lease } from '../lease';
import type { LeaseGuaranteeDetails } from '../lease-guarantee';
import { partOfStay } from '../lease-item';
import { stayInvoices } from '../wizard/charges/lease-items';

/**
 * The amount of a stay's next invoice: the first installment without invoice, plus its part of the items, also after
 * the stay. Null if all are billed. What guests owe for a canceled stay is billed when it is canceled.
 */
export function nextVacationInvoiceValue(lease: Lease): number | null {
  if (isStaySettled(lease)) return null;
  const { installments } = lease.vacation_rental_receipt_option;
  if (!installments.length) return stayInvoices(lease).invoicesValue || null;
  const place = installments.findIndex((part) => !part.invoice_id);
  const next = installments[place];
  const parts = lease.items.filter(isKept).map((item) => partOfStay(item, place, installments.length));
  return next ? sumMoney([next.value, ...parts]) : null;
}

/**
 * The first rent and the day of the last readjustment. For a lease without readjustment these are its rent and start.
 */
export function rentOrigin(lease: Lease): { value: number; readjustedAt: string } {
  const { in_progress, start_at, last_annual_readjustment_at: last, initial_value, former_price } = lease;
  const value = former_price?.value ?? lease.value;
  const moved = in_progress || last > start_at;
  return { value: moved && initial_value ? initial_value : value, readjustedAt: moved ? last : start_at };
}

export interface GuaranteeRow {
  /** Used in the label's translation key. */
  key: string;
  kind: 'currency' | 'yes_no' | 'text';
  value: unknown;
}

const MONEY = /^(capital_|condominium_|gas_|iptu_|light_|recurrent_|water_)?value$/;
const YES_NO = ['contract_fine', 'external_painting', 'indoor_painting', 'property_damage'];
/** What only the partners need, and a field that repeats another one. */
const UNSHOWN = ['id', 'last_quote', 'contract_id', 'property_id', 'guarantee_description'];

/** The fields of a guarantee's details, in the order of the record. */
export function prepareGuaranteeDetails(details: LeaseGuaranteeDetails): GuaranteeRow[] {
  return Object.entries(details).flatMap(([key, value]): GuaranteeRow[] => {
    if (YES_NO.includes(key)) return [{ key, kind: 'yes_no', value: !!value }];
    if (UNSHOWN.includes(key)) return [];
    return [{ key, kind: MONEY.test(key) ? 'currency' : 'text', value }];
  });
}
