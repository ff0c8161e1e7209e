import { addDays, addMonths, type Day, firstOfMonth, partsOf } from '#core/dates/day';
import { sumMoney, toCents } from '#core/money/money';
import { randomNumbers } from '#local/demo/book';
import { agencyDay } from '#local/settings/agency-day';
import type { Services } from '#local/services';
import { tellHistory } from '#local/timeline/history';
import type { ReadjustmentHistory, ReadjustmentYear } from '#leases/annual-readjustment.service';
import type { ReadjustmentIndex } from '#leases/lease';
import { feeOn } from '#leases/management-fee';
import { rentFor } from './rent.ts';
import { lastAnniversary, nextReadjustment } from '#leases/readjustment-day';
import { agencyMoney } from '#local/settings/agency-money';
import { agencyLanguage } from '#local/settings/parameters';
import { leaseRecords, newRentFrom, type Readjustment, type StoredLease } from '../lease-records.ts';

/** The price indexes, with the average monthly change and its variation for inventing values. */
const INDEXES: readonly [name: string, usual: number, stray: number][] = [
  ['IGP-M', 0.36, 0.62],
  ['IPCA', 0.37, 0.24],
  ['INPC', 0.35, 0.26],
  ['INCC-M', 0.52, 0.3],
  ['IVAR', 0.48, 0.55],
  ['IPC-FIPE', 0.34, 0.28],
];

export const readjustmentIndexes: readonly ReadjustmentIndex[] = INDEXES.map(([name], i) => ({
  name,
  db_id: String(i + 1),
}));

/** The invented change of an index in a month, in percent. Always the same for the same month. */
function monthlyValue(name: string, year: number, month: number): number {
  const place = INDEXES.findIndex(([known]) => known === name);
  const [, usual, stray] = INDEXES[place]!;
  return toCents(usual + (randomNumbers((year * 12 + month) * 31 + place * 7919)() - 0.5) * 2 * stray);
}

/** The change of an index over the twelve months before a day, in percent. */
export function accumulatedIn(name: string, day: Day): number {
  let factor = 1;
  for (let back = 1; back <= 12; back++) {
    const { year, month } = partsOf(addMonths(firstOfMonth(day), -back));
    factor *= 1 + monthlyValue(name, year, month) / 100;
  }
  return toCents((factor - 1) * 100);
}

const YEARS = 5;

/** The values of the last years, up to last month. */
export function readjustmentHistory(names: readonly string[], day = agencyDay()): ReadjustmentHistory[] {
  const until = partsOf(addMonths(firstOfMonth(day), -1));
  const yearsOf = (name: string): ReadjustmentYear[] =>
    Array.from({ length: YEARS }, (_, i) => until.year - i).map((year) => ({
      year,
      months: Array.from({ length: year === until.year ? until.month : 12 }, (_, month) => ({
        value: monthlyValue(name, year, month + 1),
      })),
      simulated: true,
    }));
  return names.filter((name) => INDEXES.some(([known]) => known === name)).map((name) => ({ [name]: yearsOf(name) }));
}

/** Most contracts exclude that a price falls with its index. Where they don't, a user enters the lower one. */
export const readjustedBy = (price: number, percent: number): number =>
  toCents(price * (1 + Math.max(percent, 0) / 100));

/** The new rent if it is readjusted on the given day. */
export function readjustmentOn(
  { annual_readjustment: { name }, value }: Pick<StoredLease, 'annual_readjustment' | 'value'>,
  day: Day,
): Readjustment {
  const percent = accumulatedIn(name, day);
  return { day, index: name, percent, from: value, to: readjustedBy(value, percent) };
}

/** The rent that applied on a day. */
export function rentOn({ value, readjustments }: Pick<StoredLease, 'value' | 'readjustments'>, day: Day): number {
  return readjustments.find((change) => change.day > day)?.from ?? value;
}

/** The lease with its present rent: `value` may have been agreed for later. */
export function withPresentRent<T extends Pick<StoredLease, 'value' | 'readjustments' | 'start_at'>>(
  lease: T,
  today = agencyDay(),
): T {
  const first = lease.start_at.slice(0, 10);
  return { ...lease, value: rentOn(lease, first > today ? first : today) };
}

/**
 * The rent for the days from `start` to `end`, during which it may change. Each monthly period keeps the rent with which
 * it begins; one of them begins on the day `period`.
 */
export function rentBetween(
  lease: Pick<StoredLease, 'value' | 'readjustments'>,
  start: Day,
  end: Day,
  period: Day,
): number {
  let months = 0;
  while (addMonths(period, months) > start) months--;
  const parts: number[] = [];
  for (let from = start; from <= end; from = addMonths(period, months)) {
    const rent = rentOn(lease, addMonths(period, months));
    do months++;
    while (addMonths(period, months) <= end && rentOn(lease, addMonths(period, months)) === rent);
    const last = addDays(addMonths(period, months), -1);
    parts.push(rentFor(rent, from, last < end ? last : end));
  }
  return sumMoney(parts);
}

type Priced = Pick<
  StoredLease,
  | 'value'
  | 'initial_value'
  | 'readjustments'
  | 'has_invoice'
  | 'in_progress'
  | 'next_invoice_start_at'
  | 'last_annual_readjustment_at'
> &
  Indexed;

interface Indexed {
  annual_readjustment: ReadjustmentIndex | null;
}

type Entered = Pick<StoredLease, 'initial_value' | 'last_annual_readjustment_at'> & Indexed;

type Dates = Partial<Pick<Priced, 'initial_value' | 'last_annual_readjustment_at'>>;

/**
 * What the user has entered together with a new price, and what therefore doesn't follow from the price. If the index is new,
 * the client has dated it.
 */
export function enteredWithPrice(before: Entered, sent: Partial<Entered>): Dates {
  const { initial_value, last_annual_readjustment_at, annual_readjustment: index = before.annual_readjustment } = sent;
  const isDated = last_annual_readjustment_at !== before.last_annual_readjustment_at;
  const isSameIndex = (index?.db_id ?? null) === (before.annual_readjustment?.db_id ?? null);
  return {
    ...(initial_value && initial_value !== before.initial_value && { initial_value }),
    ...(last_annual_readjustment_at && isDated && isSameIndex && { last_annual_readjustment_at }),
  };
}

/**
 * What changes with a price that a user has entered. It counts from the next invoice on, and the index waits for a year from
 * then, as Brazilian law has it (Lei 10.192/2001, art. 2, § 2). Correcting a price that at most one invoice has had keeps the
 * yearly date, and so does a user who enters one. `billed` are the first days of the invoices' periods.
 */
export function withPrice(
  before: Priced,
  value: number,
  billed: readonly Day[] = [],
  entered: Dates = {},
  today = agencyDay(),
): Pick<Priced, 'readjustments'> & Dates {
  const { has_invoice, in_progress, next_invoice_start_at: next } = before;
  if (!next || !(has_invoice || in_progress)) return { readjustments: [], ...entered };
  // A price that nothing has billed yet is taken back.
  const readjustments = before.readjustments.filter(({ day }) => day < next);
  const replaced = before.readjustments[readjustments.length]?.year_from;
  const dated = entered.last_annual_readjustment_at;
  // Years without an index don't count if the lease gets one. With an index, a year may have ended while another price was entered.
  const yearSince = (day: Day): Day => (before.annual_readjustment?.db_id ? day : lastAnniversary(day, today));
  const year_from = dated ?? yearSince(replaced ?? before.last_annual_readjustment_at);
  const from = rentOn(before, addDays(next, -1));
  if (value === from) return { readjustments, ...entered, last_annual_readjustment_at: year_from };
  const countAt = (price: number): number => billed.filter((day) => rentOn(before, day) === price).length;
  // If the price that is replaced hasn't begun a year, the user has dated it.
  const corrects = (replaced && (dated ?? before.last_annual_readjustment_at) !== next) || countAt(from) <= 1;
  const undone = readjustments.at(-1);
  // The year of a usual price goes on if at most one invoice had another one, unless the user declines its readjustment.
  const returns =
    value === undone?.from &&
    countAt(value) > 1 &&
    billed.filter((day) => day >= undone.day).length <= 1 &&
    !before.readjustments.at(-1)!.index;
  const resumed = returns && !dated && undone.year_from ? yearSince(undone.year_from) : undefined;
  const change: Readjustment = {
    day: next,
    index: '',
    percent: toCents((value / from - 1) * 100),
    from,
    to: value,
    year_from,
  };
  return {
    readjustments: [...readjustments, change],
    ...(!corrects && { initial_value: before.initial_value || from }),
    ...entered,
    // The price takes the place of the readjustments up to the day from which it counts.
    last_annual_readjustment_at: resumed ?? (corrects || dated ? lastAnniversary(year_from, next) : next),
  };
}

/** The changes with a readjustment, which counts at the earliest from the day of the last change. */
export function withReadjustment(changes: readonly Readjustment[], change: Readjustment): Readjustment[] {
  const since = changes.at(-1)?.day ?? '';
  return [...changes, since > change.day ? { ...change, day: since } : change];
}

/** Readjusts all rents that are due for it. Call it before reading leases or creating invoices. */
export function readjustLeases(services: Services, database: string, today = agencyDay()): void {
  services.db.forEach(leaseRecords(services).all(database, { new_rent: { from: '1', to: today } }), (due) =>
    readjustLease(services, database, due, today),
  );
}

/** Readjusts a rent up to today. Changes up to the day `told` are already in the history. */
export function readjustLease(
  services: Services,
  database: string,
  due: StoredLease,
  today = agencyDay(),
  told: Day = '',
): StoredLease {
  let lease = due;
  for (let from = newRentFrom(lease); from && from <= today; from = newRentFrom(lease)) {
    const day = nextReadjustment(lease)!;
    const change = readjustmentOn(lease, day);
    const { management_fee: fee } = lease;
    lease = leaseRecords(services).update(database, lease.db_id, {
      value: change.to,
      initial_value: lease.initial_value || change.from,
      management_fee: { ...fee, value: feeOn(change.to, fee) },
      last_annual_readjustment_at: day,
      readjustments: withReadjustment(lease.readjustments, change),
    })!;
    if (day > told) tellReadjustment(services, database, lease, change);
  }
  return lease;
}

/** The text and time of the history entry for a new price. */
export function noteOf(
  services: Pick<Services, 'documents'>,
  database: string,
  { day, index, percent, from, to }: Readjustment,
): { content: string; at: string } {
  const money = agencyMoney(services, database);
  const change = percent.toLocaleString(agencyLanguage(services, database), { minimumFractionDigits: 2 });
  return {
    content: `${index} (${change}%): ${money(from)} → <b>${money(to)}</b>`,
    // The entry must not have a date in the future.
    at: [`${day}T03:00:00.000Z`, new Date().toISOString()].sort()[0]!,
  };
}

export function tellReadjustment(services: Services, database: string, lease: StoredLease, change: Readjustment): void {
  const { content, at } = noteOf(services, database, change);
  tellHistory(services, database, {
    of: [
      ['lease', lease.db_id],
      ...(lease.property_id ? [['property', lease.property_id] as ['property', number]] : []),
    ],
    type: 'system',
    details: { title: 'lease_readjusted', content },
    links: { type: 'Lease', link_id: String(lease.db_id), link_code: lease.code },
    at,
  });
}
