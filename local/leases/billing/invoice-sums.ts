import { percentOf, sumMoney, toCents } from '#core/money/money';
import { isDiscount, sumsOfItems } from '#invoices/invoice';
import { isCredit } from '#leases/item-kinds';
import type { Lease } from '#leases/lease';
import type { WithheldTax } from '#leases/lease-answers';
import { isWithholding, type LeaseItem, WITHHOLDING } from '#leases/lease-item';
import { rentFor } from '#leases/rent';
import type { InvoicePeriod } from './invoice-periods.ts';
import { type FeeTerms, type LandlordShare, sharesOf } from './landlord-shares.ts';
import { withheldTax } from './withholding.ts';

/** An item as far as sums need it; the calculations of the wizard send no more. */
export type SummedItem = Pick<
  LeaseItem,
  'description' | 'value' | 'behavior' | 'charge_management_fee' | 'until_due_date' | 'include_in_dimob'
> &
  Partial<LeaseItem>;

export interface Landlord {
  db_id: string;
  code: string;
  name: string;
  /** Of the property. */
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
  /** No invoice was there before, so that this one takes the fee on the first rent. */
  first: boolean;
  items: readonly SummedItem[];
  landlords: readonly Landlord[];
  /** Only companies withhold income tax. */
  company_pays: boolean;
}

interface LandlordSums extends Landlord, LandlordShare {
  /** What is left to be passed on. */
  total: number;
}

export interface InvoiceSums {
  rent: number;
  /** Without the withheld taxes, which stand apart. */
  items: SummedItem[];
  federal_income_tax: WithheldTax[];
  /** What the tenant pays, and how much less until the due date. */
  total: number;
  discount: number;
  /** What the agency takes of the landlords. */
  fee: number;
  fee_terms: FeeTerms;
  landlords: LandlordSums[];
}

/** What an invoice for the period holds, and whose money it is. */
export function sumsOf(
  terms: InvoiceTerms,
  { start, end, due }: InvoicePeriod,
  rent = rentFor(terms.value, start, end),
): InvoiceSums {
  const { landlords } = terms;
  const all = terms.items.filter((item) => !isWithholding(item) && (item.start_date ?? '') <= due).map(withSign);
  const fee_terms = feeTermsOf(terms);
  const shares = sharesOf(rent, all, landlords, fee_terms).map((share, i): LandlordSums => {
    const income = {
      rent: share.rent,
      fee: terms.irrf_management_fee_discount ? share.fee : 0,
      simplified: terms.irrf_simplified_discount,
      paid: due,
    };
    const withheld = terms.irrf && terms.company_pays && landlords[i]!.person ? withheldTax(income) : 0;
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
  };
}

/** Credits are kept below zero; somebody may have typed one without its sign. */
const withSign = (item: SummedItem): SummedItem => ({
  ...item,
  value: isCredit(item) ? -Math.abs(item.value) : item.value,
});

/** The first rent has a fee of its own, at once or in parts; the usual fee goes on beside the later parts. */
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
