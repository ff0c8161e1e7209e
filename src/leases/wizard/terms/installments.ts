import { addDays, addMonths, type Day, daysBetween, readDay } from '#core/dates/day';
import { shareOut, sumMoney } from '#core/money/money';
import type { Lease, VacationRentalInstallment } from '../../lease';
import type { RescissionAnswer } from '../../lease-answers';
import { timeOf } from './lease-term';

type Installment = VacationRentalInstallment;

export const MOST_INSTALLMENTS = 60;

export const totalOf = (parts: readonly { value: number }[]): number => sumMoney(parts.map(({ value }) => value));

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

/**
 * When guests pay: by the day they arrive, or the day they leave if they are there already. If more than one of the usual
 * monthly days is later, the installments are spread evenly over the time until then.
 */
export function dueDaysOfStay(usual: readonly Day[], stay: Pick<Lease, 'start_at' | 'end_at'>, today: Day): Day[] {
  const last = [stay.start_at, stay.end_at].map(readDay).find((day) => day && day > today);
  if (!last || usual.every((day) => day <= last)) return [...usual];
  if (usual.slice(0, -1).every((day) => day <= last)) return [...usual.slice(0, -1), last];
  const first = usual[0]! < last ? usual[0]! : today;
  const days = daysBetween(first, last);
  return usual.map((_, i) => addDays(first, Math.round((days * i) / (usual.length - 1))));
}

const daysOf = ({ start_at, end_at }: Pick<Lease, 'start_at' | 'end_at'>): string =>
  `ref. Locação temporada do(s) dia(s) ${written(start_at)}h à ${written(end_at)}h`;

/** The description of an installment, with the days that the guests stay now. */
export const withDaysOf = (stay: Pick<Lease, 'start_at' | 'end_at'>, description: string): string =>
  description.replace(/ref\. Locação temporada do\(s\) dia\(s\) \S+ \S+ à \S+ \S+h/, daysOf(stay));

/** Describes each installment without an invoice, unless the user has written a description. */
export function insertInstallmentDescription(
  parts: readonly Installment[],
  stay: Pick<Lease, 'start_at' | 'end_at'>,
): Installment[] {
  return parts.map((part, i) =>
    part.invoice_id || (part.description && !part.description.startsWith('Parcela'))
      ? part
      : { ...part, description: `Parcela ${i + 1}/${parts.length}, ${daysOf(stay)}` },
  );
}

function written(moment: string): string {
  const day = (readDay(moment) ?? '').slice(2).split('-').toReversed().join('/');
  return `${day} ${timeOf(moment) || '00:00'}`;
}

/** What a tenant who moves out owes. Negative if the tenant has paid too much. */
export const owedAtEnd = (answer: RescissionAnswer, proportionalDays: boolean): number =>
  sumMoney([proportionalDays ? answer.rental_value : 0, answer.items_value]);

/**
 * Equal monthly installments. The first is due on the day of moving out, but not before tomorrow. What the tenant gets back
 * is a single negative one. `offsets` is set if charges and credits add up to zero: they need an invoice, too.
 */
export function terminationInstallments(
  total: number,
  count: number,
  moveOut: Day | null,
  today: Day,
  offsets = false,
): Installment[] {
  if (count < 1 || (!total && !offsets)) return [];
  const first = moveOut && moveOut > today ? moveOut : addDays(today, 1);
  const parts = total > 0 ? count : 1;
  return shareOut(total, Array<number>(parts).fill(1)).map((value, i) => ({
    value,
    due_date: addMonths(first, i),
    description: total > 0 ? `Rescisão, parcela ${i + 1}/${parts}` : 'Rescisão, acerto',
    invoice_id: null,
  }));
}
