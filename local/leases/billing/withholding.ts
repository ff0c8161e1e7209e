import type { Day } from '#core/dates/day';
import { toCents } from '#core/money/money';

/** From which monthly amount on, the rate in percent, and what is taken off again. */
const STEPS: readonly [from: number, rate: number, less: number][] = [
  [4664.68, 27.5, 908.73],
  [3751.05, 22.5, 675.49],
  [2826.65, 15, 394.16],
  [2428.8, 7.5, 182.16],
];
/** Takes the place of proven deductions. */
const SIMPLIFIED_DISCOUNT = 607.2;
/** So little is never withheld. */
const LEAST = 10;

export interface RentIncome {
  /** One landlord's part of the rent. */
  rent: number;
  /** What the agency keeps of it, where the lease deducts that. */
  fee: number;
  simplified: boolean;
  /** The day of the payment decides about the year's rules. */
  paid: Day;
}

/** The income tax that a company withholds from the rent that it pays to a person. */
export function withheldTax({ rent, fee, simplified, paid }: RentIncome): number {
  const base = rent - fee - (simplified ? SIMPLIFIED_DISCOUNT : 0);
  const [, rate, less] = STEPS.find(([from]) => base > from) ?? [0, 0, 0];
  const tax = toCents((base * rate) / 100 - less - (paid >= '2026-01-01' ? relief(rent) : 0));
  return tax > LEAST ? tax : 0;
}

/** Since 2026 nobody pays on up to 5,000 a month, and less up to 7,350. */
function relief(income: number): number {
  if (income <= 5000) return Infinity;
  return income <= 7350 ? 978.62 - 0.133145 * income : 0;
}
