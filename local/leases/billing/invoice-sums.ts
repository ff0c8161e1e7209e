import type { Day } from '#core/dates/day';
import { percentOf, sumMoney, toCents } from '#core/money/money';
import { type InvoiceItem, isDiscount, sumsOfItems } from '#invoices/invoice';
import { isCredit } from '#leases/item-kinds';
import type { FirstRentInstallment, Lease } from '#leases/lease';
import type { WithheldTax } from '#leases/lease-answers';
import { fillLeaseItem, isWithholding, type LeaseItem, WITHHOLDING } from '#leases/lease-item';
import { rentFor } from './rent.ts';
import type { InvoicePeriod } from './invoice-periods.ts';
import { changesRent, type FeeTerms, type LandlordShare, rentsWith, sharesOf } from './landlord-shares.ts';
import { withheldTax } from './withholding.ts';

/** The fields of an item that the calculation needs. */
export type SummedItem = Pick<
  LeaseItem,
  'description' | 'value' | 'behavior' | 'charge_management_fee' | 'until_due_date' | 'include_in_dimob'
> &
  Partial<LeaseItem>;

export interface Landlord {
  db_id: string;
  code: string;
  name: string;
  /** The share in the property. */
  percentage: number;
  person: boolean;
}

export interface InvoiceTerms extends Pick<
  Lease,
  | 'value'
  | 'irrf'
  | 'irrf_simplified_discount'
  | 'irrf_management_fee_discount'
  | 'management_fee'
  | 'first_rental_installment'
> {
  /** No invoice has included the fee on the first rent yet. See `isFirstRent`. */
  first: boolean;
  items: readonly SummedItem[];
  landlords: readonly Landlord[];
  /** The tenant is a company. Only companies withhold income tax. */
  company_pays: boolean;
  /** Another invoice follows, which takes over credits that are higher than this one. */
  followed?: boolean;
  /** The fee of a last invoice, and the taxes that it returns with the rent. */
  fee?: FeeTerms;
  returnedTaxes?: readonly InvoiceItem[];
}

interface LandlordSums extends Landlord, LandlordShare {
  /** The landlord's payout. */
  total: number;
}

export interface InvoiceSums {
  rent: number;
  /** Without withheld taxes. */
  items: SummedItem[];
  federal_income_tax: WithheldTax[];
  /** The amount for the tenant, and the discount for paying by the due date. */
  total: number;
  discount: number;
  /** The agency's fee, paid by the landlords. */
  fee: number;
  fee_terms: FeeTerms;
  /** Credits leave no rent for the landlords, so the fee on the first rent waits for the next invoice. */
  rent_free: boolean;
  landlords: LandlordSums[];
  /** Credits for the next invoice, because this one is too low for them. */
  carried: LeaseItem[];
}

/** Calculates an invoice for a period, and how it is shared between landlords and agency. */
export function sumsOf(
  terms: InvoiceTerms,
  period: InvoicePeriod,
  rent = rentFor(terms.value, period.start, period.end),
): InvoiceSums {
  const sums = plainSumsOf(terms, period, rent);
  if (!terms.followed || sums.total >= 0) return sums;
  const { items, carried } = withinInvoice(terms.items, period, -sums.total);
  return { ...plainSumsOf({ ...terms, items }, period, rent), carried };
}

const CARRIED = { id: undefined, covers: undefined, recurrent: false, repeat_index: 1, repeat_total: 1 };

/** Reduces the credits by what exceeds the invoice, the last one first. */
function withinInvoice(
  all: readonly SummedItem[],
  { due }: InvoicePeriod,
  excess: number,
): { items: SummedItem[]; carried: LeaseItem[] } {
  const carried: LeaseItem[] = [];
  const items = all.map(withSign).toReversed();
  for (const [i, item] of items.entries()) {
    if (item.value >= 0 || isDiscount(item) || isWithholding(item) || (item.start_date ?? '') > due) continue;
    const value = Math.min(-item.value, toCents(excess - sumMoney(carried.map((one) => -one.value))));
    if (value <= 0) break;
    carried.push(fillLeaseItem({ ...item, ...CARRIED, value: -value }));
    items[i] = { ...item, value: toCents(item.value + value) };
  }
  return { items: items.toReversed().filter((item) => item.value), carried: carried.toReversed() };
}

function plainSumsOf(terms: InvoiceTerms, { due }: InvoicePeriod, rent: number): InvoiceSums {
  const { landlords } = terms;
  const charged = terms.items.filter((item) => !isWithholding(item) && (item.start_date ?? '') <= due).map(withSign);
  const all = withinTotal(charged, rent);
  const rent_free = isRentFree(rent, all);
  const fee_terms = terms.fee ?? feeTermsOf(terms, rent_free);
  const plain = sharesOf(rent, all, landlords, fee_terms);
  const earned = rentsWith(plain, all.filter(changesRent), landlords);
  const shares = plain.map((share, i): LandlordSums => {
    const isTaxed = terms.company_pays && landlords[i]!.person;
    const back = terms.returnedTaxes?.filter((tax) => tax.landlords?.includes(landlords[i]!.db_id)) ?? [];
    const tax = isTaxed ? taxOf(terms, { rent: earned[i]!, fee: share.fee }, due) : 0;
    const withheld = sumMoney([tax, ...back.map((one) => -one.value)]);
    const total = sumMoney([share.rent, share.items, -withheld, -share.fee]);
    return { ...landlords[i]!, ...share, withheld, total };
  });
  const federal_income_tax = shares
    .filter((share) => share.withheld)
    .map(({ name, code, db_id, withheld }) => ({
      description: WITHHOLDING + name,
      value: -withheld,
      owner: { code, db_id },
    }));
  const { original_value, discount } = sumsOfItems(all);
  return {
    rent,
    items: [...all.filter((item) => !isDiscount(item)), ...all.filter(isDiscount)],
    federal_income_tax,
    total: sumMoney([rent, original_value, ...federal_income_tax.map((tax) => tax.value)]),
    discount,
    fee: sumMoney(shares.map((share) => share.fee)),
    fee_terms,
    rent_free,
    landlords: shares,
    carried: [],
  };
}

/** The income tax that a company withholds from a person's share of the rent. */
export const taxOf = (
  terms: Pick<InvoiceTerms, 'irrf' | 'irrf_simplified_discount' | 'irrf_management_fee_discount'>,
  { rent, fee }: Pick<LandlordShare, 'rent' | 'fee'>,
  paid: Day,
): number =>
  terms.irrf
    ? withheldTax({
        rent,
        fee: terms.irrf_management_fee_discount ? fee : 0,
        simplified: terms.irrf_simplified_discount,
        paid,
      })
    : 0;

/** Credits must be negative, but clients may send them as positive amounts. */
const withSign = (item: SummedItem): SummedItem => ({
  ...item,
  value: isCredit(item) ? -Math.abs(item.value) : item.value,
});

/** Reduces discounts for paying in time to the amount of the invoice. A first rent of a few days may be lower. */
function withinTotal(items: readonly SummedItem[], rent: number): SummedItem[] {
  let left = Math.max(toCents(rent + sumsOfItems(items).original_value), 0);
  return items.flatMap((item) => {
    if (!isDiscount(item)) return item;
    const value = Math.max(item.value, -left);
    left = toCents(left + value);
    return value < 0 ? { ...item, value } : [];
  });
}

/** Whether credits leave nothing of the rent that bears a fee, as while a tenant fits out a shop. */
function isRentFree(rent: number, items: readonly SummedItem[]): boolean {
  const credits = items.filter((item) => isCredit(item) && item.charge_management_fee && !isDiscount(item));
  return rent > 0 && sumMoney([rent, ...credits.map((item) => item.value)]) <= 0;
}

/** Whether the fee on the first rent is still to come. Rent-free months may have been billed before. */
export const isFirstRent = ({
  has_invoice,
  in_progress,
  first_rental_installment: parts,
}: Pick<Lease, 'has_invoice' | 'in_progress' | 'first_rental_installment'>): boolean =>
  !in_progress && (!has_invoice || (parts.length > 0 && !parts.some((part) => part.invoice_id)));

/** The parts of the fee on the first rent. It has one unless users split it. */
export function firstRentParts({
  first,
  value,
  management_fee: { management_type, first_rent_value, first_rent_percent },
  first_rental_installment: parts,
}: Pick<InvoiceTerms, 'first' | 'value' | 'management_fee' | 'first_rental_installment'>): FirstRentInstallment[] {
  if (!first || parts.length || management_type === 'own_properties') return parts;
  const whole = first_rent_value || percentOf(value, first_rent_percent);
  return whole ? [{ value: whole, invoice_id: null }] : [];
}

/**
 * The fee for this invoice. The first rent has its own fee, which may be split over several invoices; from the second
 * one on, the regular fee is added.
 */
function feeTermsOf(terms: InvoiceTerms, rentFree: boolean): FeeTerms {
  const { management_type, percent, value } = terms.management_fee;
  if (management_type === 'own_properties') return { percent: 0, amount: 0 };
  const next = rentFree ? undefined : firstRentParts(terms).find((part) => !part.invoice_id);
  const first_fee = toCents(next?.value ?? 0);
  if (terms.first && first_fee) return { percent: 0, amount: first_fee, first: true };
  const amount = toCents(first_fee + (percent || rentFree ? 0 : value));
  return { percent, amount, ...(first_fee && { first: true }) };
}
