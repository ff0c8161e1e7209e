import { percentOf, shareOut, sumMoney, toCents } from '#core/money/money';
import { concernsLandlords, isCredit } from '#leases/item-kinds';
import type { Lease } from '#leases/lease';
import type { WithheldTax } from '#leases/lease-answers';
import { isWithholding, type LeaseItem, WITHHOLDING } from '#leases/lease-item';
import { type InvoicePeriod, rentFor } from './invoice-periods.ts';
import { withheldTax } from './withholding.ts';

/** An item as far as sums need it; the calculations of the wizard send no more. */
export type InvoiceItem = Pick<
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
  items: readonly InvoiceItem[];
  landlords: readonly Landlord[];
  /** Only companies withhold income tax. */
  company_pays: boolean;
}

/** What an invoice does to one landlord. */
interface LandlordShare extends Landlord {
  rent: number;
  /** Items that are passed on, less those that the landlord bears. */
  items: number;
  withheld: number;
  fee: number;
  /** What is left to be passed on. */
  total: number;
  /** Less if the tenant pays until the due date. */
  discount: number;
}

export interface InvoiceSums {
  rent: number;
  /** Without the withheld taxes, which stand apart. */
  items: InvoiceItem[];
  federal_income_tax: WithheldTax[];
  /** What the tenant pays, and how much less until the due date. */
  total: number;
  discount: number;
  /** What the agency takes: of each rent, and of the first one. */
  fee: number;
  first_fee: number;
  landlords: LandlordShare[];
}

/** What an invoice for the period holds, and whose money it is. */
export function sumsOf(
  terms: InvoiceTerms,
  { start, end, due }: InvoicePeriod,
  rent = rentFor(terms.value, start, end),
): InvoiceSums {
  const { landlords } = terms;
  const all = terms.items.filter((item) => !isWithholding(item) && (item.start_date ?? '') <= due).map(withSign);
  const [later, items] = [
    all.filter((item) => item.until_due_date && isCredit(item)),
    all.filter((item) => !item.until_due_date || !isCredit(item)),
  ];
  const { fee, first_fee } = feesOf(
    terms,
    sumMoney([rent, ...items.filter((item) => item.charge_management_fee).map((item) => item.value)]),
  );

  const percentages = landlords.map((landlord) => landlord.percentage);
  const rents = shareOut(rent, percentages);
  const fees = shareOut(toCents(fee + first_fee), percentages);
  const [own, discounts] = [partsOf(items, landlords), partsOf(later, landlords)];
  const shares = landlords.map((landlord, i): LandlordShare => {
    const income = {
      rent: rents[i]!,
      fee: terms.irrf_management_fee_discount ? fees[i]! : 0,
      simplified: terms.irrf_simplified_discount,
      paid: due,
    };
    const withheld = terms.irrf && terms.company_pays && landlord.person ? withheldTax(income) : 0;
    const total = sumMoney([rents[i], own[i], -withheld, -fees[i]!]);
    return {
      ...landlord,
      rent: rents[i]!,
      items: own[i]!,
      withheld,
      fee: fees[i]!,
      total,
      discount: -discounts[i]! || 0,
    };
  });
  const federal_income_tax = shares
    .filter((share) => share.withheld)
    .map(({ name, code, db_id, withheld }) => ({
      description: WITHHOLDING + name,
      value: -withheld,
      owner: { code, db_id },
    }));
  const total = sumMoney([rent, ...items.map((item) => item.value), ...federal_income_tax.map((tax) => tax.value)]);
  return {
    rent,
    items: [...items, ...later],
    federal_income_tax,
    total,
    discount: -sumMoney(later.map((item) => item.value)) || 0,
    fee,
    first_fee,
    landlords: shares,
  };
}

/** Credits are kept below zero; somebody may have typed one without its sign. */
const withSign = (item: InvoiceItem): InvoiceItem => ({
  ...item,
  value: isCredit(item) ? -Math.abs(item.value) : item.value,
});

/** The first rent has a fee of its own, at once or in parts; the usual fee goes on beside the later parts. */
function feesOf(
  { first, value, management_fee, first_rental_installment }: InvoiceTerms,
  base: number,
): Pick<InvoiceSums, 'fee' | 'first_fee'> {
  const { management_type, percent, first_rent_value, first_rent_percent } = management_fee;
  if (management_type === 'own_properties') return { fee: 0, first_fee: 0 };
  const next = first_rental_installment.find((part) => !part.invoice_id);
  const whole =
    first && !first_rental_installment.length ? first_rent_value || percentOf(value, first_rent_percent) : 0;
  const first_fee = toCents(next?.value ?? whole);
  return {
    fee: first && first_fee ? 0 : percent ? percentOf(base, percent) : toCents(management_fee.value),
    first_fee,
  };
}

/** What the items bring each landlord, and what they cost. */
function partsOf(items: readonly InvoiceItem[], landlords: readonly Landlord[]): number[] {
  const sums = new Map(landlords.map((landlord) => [landlord, 0]));
  for (const { value, owner, landlords: chosen = [] } of items.filter(concernsLandlords)) {
    const named = landlords.filter(({ db_id }) => (owner ? owner.db_id === db_id : chosen.includes(db_id)));
    const concerned = named.length ? named : landlords;
    const shares = shareOut(
      value,
      concerned.map((landlord) => landlord.percentage),
    );
    for (const [i, landlord] of concerned.entries()) sums.set(landlord, toCents(sums.get(landlord)! + shares[i]!));
  }
  return [...sums.values()];
}
