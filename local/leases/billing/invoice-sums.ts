import type { Day } from '#core/dates/day';
import { percentOf, sumMoney, toCents } from '#core/money/money';
import { isDiscount, sumsOfItems } from '#invoices/invoice';
import { isCredit } from '#leases/item-kinds';
import type { Lease } from '#leases/lease';
import type { WithheldTax } from '#leases/lease-answers';
import { fillLeaseItem, isWithholding, type LeaseItem, WITHHOLDING } from '#leases/lease-item';
import { rentFor } from '#leases/rent';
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
  /** The first invoice, which includes the fee on the first rent. */
  first: boolean;
  items: readonly SummedItem[];
  landlords: readonly Landlord[];
  /** The tenant is a company. Only companies withhold income tax. */
  company_pays: boolean;
  /** Another invoice follows, which takes over credits that are higher than this one. */
  followed?: boolean;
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
    carried.push(fillLeaseItem({ ...item, value: -value, recurrent: false, repeat_index: 1, repeat_total: 1 }));
    items[i] = { ...item, value: toCents(item.value + value) };
  }
  return { items: items.toReversed().filter((item) => item.value), carried: carried.toReversed() };
}

function plainSumsOf(terms: InvoiceTerms, { due }: InvoicePeriod, rent: number): InvoiceSums {
  const { landlords } = terms;
  const charged = terms.items.filter((item) => !isWithholding(item) && (item.start_date ?? '') <= due).map(withSign);
  const all = withinTotal(charged, rent);
  const fee_terms = feeTermsOf(terms);
  const plain = sharesOf(rent, all, landlords, fee_terms);
  const earned = rentsWith(plain, all.filter(changesRent), landlords);
  const shares = plain.map((share, i): LandlordSums => {
    const isTaxed = terms.company_pays && landlords[i]!.person;
    const withheld = isTaxed ? taxOf(terms, { rent: earned[i]!, fee: share.fee }, due) : 0;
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

/**
 * The fee for this invoice. The first rent has its own fee, which may be split over several invoices; from the second
 * one on, the regular fee is added.
 */
function feeTermsOf({ first, value, management_fee, first_rental_installment }: InvoiceTerms): FeeTerms {
  const { management_type, percent, first_rent_value, first_rent_percent } = management_fee;
  if (management_type === 'own_properties') return { percent: 0, amount: 0 };
  const next = first_rental_installment.find((part) => !part.invoice_id);
  const whole =
    first && !first_rental_installment.length ? first_rent_value || percentOf(value, first_rent_percent) : 0;
  const first_fee = toCents(next?.value ?? whole);
  if (first && first_fee) return { percent: 0, amount: first_fee };
  return { percent, amount: toCents(first_fee + (percent ? 0 : management_fee.value)) };
}
