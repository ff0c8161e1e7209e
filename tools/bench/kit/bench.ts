import type { Page } from '@playwright/test';
import type { Services } from '#local/services';
import type { Collection, Stored } from '#local/store/collection';

/** What a file of tools/bench exports as `bench`. */
export interface Bench {
  /** Who works, and in which agency: by default "ana" in "serra-azul". "diego" has "vale-grande", which is nearly empty. */
  as?: { who: string; database: string };
  /** With a crowd, every time is taken twice, each in a product of its own: the figures should hardly differ. */
  crowd?: Crowd;
  /** Home shows its cards only where they are measured: their code would be there already for other pages, or count with them. */
  homeCards?: boolean;
  rows: BenchRow[];
}

interface Crowd {
  few: number;
  many: number;
  /** Brings the agency's records up to the count. */
  fill: (services: Services, database: string, count: number) => void;
}

export interface BenchRow {
  name: string;
  unit: 'ms' | 'kB';
  /** A size above it fails the gate; a time above it is marked. */
  limit: number;
  /** The best of so many runs is what the client itself needs. */
  runs: number;
  /** It gets a page that has just signed in and stands on home. */
  measure: (page: Page) => Promise<number>;
  /** The page shows the sign-in instead, and hasn't loaded anything yet. */
  signedOut?: boolean;
  phone?: boolean;
}

/** Copies of the agency's records until there are so many; `vary` gives what differs in each. */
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
