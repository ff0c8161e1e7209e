import { formatDate } from '#core/dates/date-format';
import { addDays, addMonths, type Day, readDay } from '#core/dates/day';
import { shareOut } from '#core/money/money';
import type { Lease, VacationRentalInstallment } from '../../lease';
import { totalOf } from '../../stay-installments';
import { timeOf } from './lease-term';

type Installment = VacationRentalInstallment;

export const MOST_INSTALLMENTS = 60;

/** Compares rounded amounts, so that 3 × 33.30 passes for 100. */
export const addsUpTo = (parts: readonly Installment[], value: number): boolean =>
  Math.round(totalOf(parts)) === Math.round(value);

/** Keeps the descriptions and invoices of the previous installments, by position, and the days if only the price changes. */
export function keepingWords(
  parts: readonly Installment[],
  before: readonly Installment[],
  keepsDays = false,
): Installment[] {
  return parts.map((part, i) => ({
    ...part,
    ...(keepsDays && before[i] && { due_date: before[i].due_date }),
    description: before[i]?.description ?? '',
    invoice_id: before[i]?.invoice_id ?? null,
  }));
}

/** Describes each installment without an invoice in the agency's language, unless the user has written a description. */
export function insertInstallmentDescription(
  parts: readonly Installment[],
  stay: Pick<Lease, 'start_at' | 'end_at'>,
  language = 'pt-BR',
): Installment[] {
  const inEnglish = language.startsWith('en');
  const [from, to] = [stay.start_at, stay.end_at].map((moment) => {
    const day = formatDate(readDay(moment), inEnglish ? 'MMM d, yyyy' : 'dd/MM/yy', { language });
    return `${day} ${timeOf(moment) || '00:00'}`;
  });
  return parts.map((part, i) => {
    if (part.invoice_id || (part.description && !/^(Parcela|Installment)/.test(part.description))) return part;
    const place = `${i + 1}/${parts.length}`;
    const description = inEnglish
      ? `Installment ${place}, vacation rental from ${from} to ${to}`
      : `Parcela ${place}, ref. Locação temporada do(s) dia(s) ${from}h à ${to}h`;
    return { ...part, description };
  });
}

/**
 * Equal monthly installments. The first is due on the day of moving out, but not before tomorrow. What the tenant gets back
 * is a single negative one, and charges that credits cover a single one of 0.
 */
export function endInstallments(
  total: number,
  count: number,
  moveOut: Day | null,
  today: Day,
  language = 'pt-BR',
): Installment[] {
  const [termination, installment, settlement] = language.startsWith('en')
    ? ['Termination', 'installment', 'settlement']
    : ['Rescisão', 'parcela', 'acerto'];
  const first = moveOut && moveOut > today ? moveOut : addDays(today, 1);
  const parts = total > 0 ? count : 1;
  return (total > 0 ? shareOut(total, Array<number>(parts).fill(1)) : [total]).map((value, i) => ({
    value,
    due_date: addMonths(first, i),
    description: `${termination}, ${total > 0 ? `${installment} ${i + 1}/${parts}` : settlement}`,
    invoice_id: null,
  }));
}
