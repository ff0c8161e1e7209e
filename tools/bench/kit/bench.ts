import type { Page } from '@playwright/test';
import type { Services } from '#local/services';
import type { Collection, Stored } from '#local/store/collection';

/** Each file in tools/bench exports one as `bench`. */
export interface Bench {
  /** The user and the agency, by default "ana" in "serra-azul". "diego" has "vale-grande", which is nearly empty. */
  as?: { who: string; database: string };
  /** With a crowd, each time is measured with few and with many records. The results should hardly differ. */
  crowd?: Crowd;
  /** Shows the cards on the home page. Off by default, because loading their code would distort other measurements. */
  homeCards?: boolean;
  rows: BenchRow[];
}

interface Crowd {
  few: number;
  many: number;
  /** Adds records until the agency has `count` of them. */
  fill: (services: Services, database: string, count: number) => void;
}

export interface BenchRow {
  name: string;
  unit: 'ms' | 'kB';
  /** Larger sizes fail the gate. Longer times are only marked. */
  limit: number;
  /** The number of runs, of which the best counts. */
  runs: number;
  /** Gets a page that has just signed in and shows home. */
  measure: (page: Page) => Promise<number>;
  /** Gets an empty page before the sign-in instead. */
  signedOut?: boolean;
  phone?: boolean;
}

/** Copies the agency's records until there are `count`. `vary` returns the changes for each copy. */
export function fillUp<T extends Stored>(
  records: Collection<T>,
  database: string,
  count: number,
  vary: (i: number, sample: T) => Partial<T> = () => ({}),
): void {
  const samples = records.page(database, { limit: 200 }).rows;
  if (!samples.length) throw new Error(`"${database}" has no record to copy.`);
  for (let i = records.count(database); i < count; i++) {
    const sample = samples[i % samples.length]!;
    const { db_id: _, code: __, ...copy } = { ...sample, ...vary(i, sample) };
    records.insert(database, copy);
  }
}
