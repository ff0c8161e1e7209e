import type { Day } from '#core/dates/day';
import { toCents } from '#core/money/money';

/**
 * The official tax table: the lowest monthly income for each rate in percent, and the amount to subtract from the tax.
 */
const STEPS: readonly [from: number, rate: number, less: number][] = [
  [4664.68, 27.5, 908.73],
  [3751.05, 22.5, 675.49],
  [2826.65, 15, 394.16],
  [2428.8, 7.5, 182.16],
];
/** The standard deduction that replaces proven deductions. */
const SIMPLIFIED_DISCOUNT = 607.2;
/** Smaller amounts aren't withheld. */
const LEAST = 10;

export interface RentIncome {
  /** The landlord's part of the rent. */
  rent: number;
  /** The agency's fee, if the lease deducts it from the taxed income. */
  fee: number;
  simplified: boolean;
  /** The day of payment, which decides which year's rules apply. */
  paid: Day;
}

/** The income tax that a company must withhold from a person's rent. */
export function withheldTax({ rent, fee, simplified, paid }: RentIncome): number {
  const base = rent - fee - (simplified ? SIMPLIFIED_DISCOUNT : 0);
  const [, rate, less] = STEPS.find(([from]) => base > from) ?? [0, 0, 0];
  const tax = toCents((base * rate) / 100 - less - (paid >= '2026-01-01' ? relief(rent) : 0));
  return tax > LEAST ? tax : 0;
}

/** Since 2026 incomes up to 5,000 a month are free of tax, and those up to 7,350 pay less. */
function relief(income: number): number {
  if (income <= 5000) return Infinity;
  return income <= 7350 ? 978.62 - 0.133145 * income : 0;
}
