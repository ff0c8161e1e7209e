import { addDays, addMonths, type Day, firstOfMonth, lastOfMonth } from '#core/dates/day';
import { agencyDay } from '#local/settings/agency-day';

/**
 * Shared by the areas while they write the demo records. Finds records by their key in the story, and computes dates
 * from the day of the first start, so that the calendar and the invoices look current.
 */
export class DemoBook {
  readonly #records = new Map<string, unknown>();
  /** The day of the first start. */
  readonly today: Day = agencyDay();

  keep<T>(kind: string, key: string, record: T): T {
    this.#records.set(`${kind}:${key}`, record);
    return record;
  }

  /** Finds the record for a key of the story. Throws if its area hasn't written it yet. */
  find<T = { db_id: number; code: string }>(kind: string, key: string): T {
    const record = this.#records.get(`${kind}:${key}`);
    if (record === undefined)
      throw new Error(`The demo has no ${kind} "${key}" yet. Is its area listed before this one in local/areas.ts?`);
    return record as T;
  }

  /** All records of a kind, in the order of writing. */
  all<T = { db_id: number; code: string }>(kind: string): T[] {
    return [...this.#records].filter(([key]) => key.startsWith(`${kind}:`)).map(([, record]) => record as T);
  }

  /** The day some days from today; -2 is the day before yesterday. */
  day(days: number): Day {
    return addDays(this.today, days);
  }

  /** A day in the month some months from now, or the last day of a shorter month. */
  monthDay(months: number, day: number): Day {
    const first = addMonths(firstOfMonth(this.today), months);
    const [asked, last] = [addDays(first, day - 1), lastOfMonth(first)];
    return asked < last ? asked : last;
  }

  /** The instant of a time in Brasília, some days from today. */
  at(days: number, time = '10:00'): string {
    return new Date(`${this.day(days)}T${time}:00-03:00`).toISOString();
  }

  /** The instant of a time on a day, or now if it is in the future. For creation dates. */
  written(day: string, time = '09:00'): string {
    const now = new Date().toISOString();
    const then = new Date(`${day}T${time}:00-03:00`).toISOString();
    return then < now ? then : now;
  }
}

/** Returns a pseudo-random generator. Each seed always gives the same numbers. */
export function randomNumbers(seed: number): () => number {
  let state = seed >>> 0;
  return () => {
    state = (state + 0x6d2b79f5) >>> 0;
    let mixed = Math.imul(state ^ (state >>> 15), state | 1);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61);
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4_294_967_296;
  };
}
