import { addDays, addMonths, type Day, firstOfMonth, lastOfMonth } from '#core/dates/day';
import { agencyDay } from '#local/settings/agency-day';

/**
 * What the areas tell each other while the demo records are written: which record a key of the
 * story has become, and which day it is. Dates count from the day of the first start, so that the
 * calendar and the invoices look like this week's.
 */
export class DemoBook {
  readonly #records = new Map<string, unknown>();
  /** The day of the first start, as "2026-03-01". */
  readonly today: Day = agencyDay();

  keep<T>(kind: string, key: string, record: T): T {
    this.#records.set(`${kind}:${key}`, record);
    return record;
  }

  /** The record that a key of the story has become; an area that looks too early is told so. */
  find<T = { db_id: number; code: string }>(kind: string, key: string): T {
    const record = this.#records.get(`${kind}:${key}`);
    if (record === undefined)
      throw new Error(`The demo has no ${kind} "${key}" yet. Does its area stand earlier in the list of areas?`);
    return record as T;
  }

  /** All records of a kind, in the order in which they were written. */
  all<T = { db_id: number; code: string }>(kind: string): T[] {
    return [...this.#records].filter(([key]) => key.startsWith(`${kind}:`)).map(([, record]) => record as T);
  }

  /** The day that many days from today, "2026-02-27" for -2. */
  day(days: number): Day {
    return addDays(this.today, days);
  }

  /** A day of the month that many months from this one; a month without it ends earlier. */
  monthDay(months: number, day: number): Day {
    const first = addMonths(firstOfMonth(this.today), months);
    const [asked, last] = [addDays(first, day - 1), lastOfMonth(first)];
    return asked < last ? asked : last;
  }

  /** The instant of a wall-clock time in Brasília, as the services store it. */
  at(days: number, time = '10:00'): string {
    return new Date(`${this.day(days)}T${time}:00-03:00`).toISOString();
  }

  /** When something was written that belongs to a day: then, or just now if the time is still to come. */
  written(day: string, time = '09:00'): string {
    const now = new Date().toISOString();
    const then = new Date(`${day}T${time}:00-03:00`).toISOString();
    return then < now ? then : now;
  }
}

/** The same numbers at each first start, different for each seed. */
export function randomNumbers(seed: number): () => number {
  let state = seed >>> 0;
  return () => {
    state = (state + 0x6d2b79f5) >>> 0;
    let mixed = Math.imul(state ^ (state >>> 15), state | 1);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61);
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4_294_967_296;
  };
}
