import type { Page } from '@playwright/test';
import type { BenchRow } from './bench.ts';
import { codeAtRest, longestBlock, openAt, weigh } from './measures.ts';

/** In milliseconds. */
const AT_ONCE = 100;
const SMOOTH = 50;
export const A_MOMENT = 1000;
/** The limit for the code of a usual page, in kB. */
const USUAL_PAGE = 60;

type Work = (page: Page) => Promise<unknown>;

interface Options {
  limit?: number;
  /** Measures with a phone's screen, a quarter of the CPU speed and a mobile network. */
  phone?: boolean;
  /** Brings the page from home to the start of the measurement. */
  before?: Work;
}

function row(name: string, kind: Omit<BenchRow, 'name'>, { before, ...options }: Options): BenchRow {
  const measure = async (page: Page): Promise<number> => {
    await before?.(page);
    return kind.measure(page);
  };
  return { name, ...kind, ...options, measure };
}

/** A row for a time that `measure` returns, as `clickUntil` does. */
export const time = (name: string, measure: BenchRow['measure'], options: Options = {}): BenchRow =>
  row(name, { unit: 'ms', limit: AT_ONCE, runs: 3, measure }, options);

/** A row for the longest time for which the page is blocked during `work`. */
export const block = (name: string, work: Work, options: Options = {}): BenchRow =>
  row(name, { unit: 'ms', limit: SMOOTH, runs: 1, measure: (page) => longestBlock(page, work) }, options);

/**
 * A row for the code that the page loads during `work`, and by itself after it. With `untilShown` only the first counts,
 * for pages that go on to load the code of others.
 */
export function size(
  name: string,
  work: Work,
  { untilShown = false, ...options }: Options & { untilShown?: boolean } = {},
): BenchRow {
  const measure = async (page: Page): Promise<number> => {
    await codeAtRest(page);
    const weight = weigh(page);
    await work(page);
    // Without this, the result would depend on how much of the later code arrives in time.
    if (!untilShown) await codeAtRest(page);
    return weight();
  };
  return row(name, { unit: 'kB', limit: USUAL_PAGE, runs: 1, measure }, options);
}

/** A row for the code that a page loads in addition to home. It has opened when the element is visible. */
export const pageSize = (address: string, shows: string, options: Options = {}): BenchRow =>
  size(`code that #/${address} adds`, (page) => openAt(page, address, shows), options);
