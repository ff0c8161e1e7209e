import type { Page } from '@playwright/test';
import type { BenchRow } from './bench.ts';
import { codeAtRest, longestBlock, openAt, weigh } from './measures.ts';

/** Milliseconds. */
const AT_ONCE = 100;
const SMOOTH = 50;
export const A_MOMENT = 1000;
/** The code that a usual page may add, in kB. */
const USUAL_PAGE = 60;

type Work = (page: Page) => Promise<unknown>;

interface Options {
  limit?: number;
  /** On a phone's screen, with a quarter of the processor and a mobile network. */
  phone?: boolean;
  /** Leads from home to where the measuring begins. */
  before?: Work;
}

function row(name: string, kind: Omit<BenchRow, 'name'>, { before, ...options }: Options): BenchRow {
  const measure = async (page: Page): Promise<number> => {
    await before?.(page);
    return kind.measure(page);
  };
  return { name, ...kind, ...options, measure };
}

/** A time that the measure takes itself, as `clickUntil` does. */
export const time = (name: string, measure: BenchRow['measure'], options: Options = {}): BenchRow =>
  row(name, { unit: 'ms', limit: AT_ONCE, runs: 3, measure }, options);

/** The longest time that the page answers nothing while the work runs. */
export const block = (name: string, work: Work, options: Options = {}): BenchRow =>
  row(name, { unit: 'ms', limit: SMOOTH, runs: 1, measure: (page) => longestBlock(page, work) }, options);

/** The code that arrives while the work runs. */
export function size(name: string, work: Work, options: Options = {}): BenchRow {
  const measure = async (page: Page): Promise<number> => {
    await codeAtRest(page);
    const weight = weigh(page);
    await work(page);
    return weight();
  };
  return row(name, { unit: 'kB', limit: USUAL_PAGE, runs: 1, measure }, options);
}

/** The code that the page at an address adds to home, until it shows something. */
export const pageSize = (address: string, shows: string, options: Options = {}): BenchRow =>
  size(`code that #/${address} adds`, (page) => openAt(page, address, shows), options);
