import { addDays, addMonths, type Day, readDay } from '#core/dates/day';
import { shareOut, sumMoney } from '#core/money/money';
import type { Lease, VacationRentalInstallment } from '../../lease';
import type { RescissionAnswer } from '../../lease-answers';
import { timeOf } from './lease-term';

type Installment = VacationRentalInstallment;

export const MOST_INSTALLMENTS = 60;

export const totalOf = (parts: readonly { value: number }[]): number => sumMoney(parts.map(({ value }) => value));

/** Whole units count: three times 33.30 pass for 100. */
export const addsUpTo = (parts: readonly Installment[], value: number): boolean =>
  Math.round(totalOf(parts)) === Math.round(value);

/** Newly calculated parts keep the words and the invoice of those that stood in their places. */
export function keepingWords(parts: readonly Installment[], before: readonly Installment[]): Installment[] {
  return parts.map((part, i) => ({
    ...part,
    description: before[i]?.description ?? '',
    invoice_id: before[i]?.invoice_id ?? null,
  }));
}

/** Names the stay on each invoice that is still to be written, unless somebody has put it in words of their own. */
export function insertInstallmentDescription(
  parts: readonly Installment[],
  { start_at, end_at }: Pick<Lease, 'start_at' | 'end_at'>,
): Installment[] {
  const stay = `ref. Locação temporada do(s) dia(s) ${written(start_at)}h à ${written(end_at)}h`;
  return parts.map((part, i) =>
    part.invoice_id || (part.description && !part.description.startsWith('Parcela'))
      ? part
      : { ...part, description: `Parcela ${i + 1}/${parts.length}, ${stay}` },
  );
}

function written(moment: string): string {
  const day = (readDay(moment) ?? '').slice(2).split('-').toReversed().join('/');
  return `${day} ${timeOf(moment) || '00:00'}`;
}

/** What a tenant who moves out owes; below zero where more was paid than used. */
export const owedAtEnd = (answer: RescissionAnswer, proportionalDays: boolean): number =>
  sumMoney([proportionalDays ? answer.rental_value : 0, answer.items_value]);

/** Equal parts a month apart, the first on the day of moving out but not before tomorrow. Nothing owed, no parts. */
export function terminationInstallments(total: number, count: number, moveOut: Day | null, today: Day): Installment[] {
  if (total <= 0 || count < 1) return [];
  const first = moveOut && moveOut > today ? moveOut : addDays(today, 1);
  return shareOut(total, Array<number>(count).fill(1)).map((value, i) => ({
    value,
    due_date: addMonths(first, i),
    description: `Rescisão, parcela ${i + 1}/${count}`,
    invoice_id: null,
  }));
}
