import { sumMoney, toCents } from '#core/money/money';

/** SAC repays the same part of the debt each month, so installments fall. With Price they stay the same. */
export type AmortizationSystem = 'SAC' | 'Price';

export interface Loan {
  amount: number;
  months: number;
  /** The effective yearly rate in percent. */
  yearlyRate: number;
}

export interface Repayment {
  /** One for each month. */
  installments: number[];
  total: number;
  interest: number;
}

export function repayment({ amount, months, yearlyRate }: Loan, system: AmortizationSystem): Repayment {
  const rate = (1 + yearlyRate / 100) ** (1 / 12) - 1;
  const share = amount / months;
  const level = rate ? (amount * rate) / (1 - (1 + rate) ** -months) : share;
  const exact = Array.from({ length: months }, (_, paid) =>
    system === 'SAC' ? share + (amount - share * paid) * rate : level,
  );
  const total = toCents(exact.reduce((sum, installment) => sum + installment, 0));
  return { installments: exact.map(toCents), total, interest: sumMoney([total, -amount]) };
}
