/*
 * Measures the details of a property, as code and as time. Both rows start from the open list, so
 * what the list has already loaded doesn't count for the details.
 */
import type { Page } from '@playwright/test';
import type { Bench } from './kit/bench.ts';
import { clickUntil, openAt } from './kit/measures.ts';
import { A_MOMENT, pageSize, time } from './kit/rows.ts';

const ROW = 'property-list [role=row]';
const DATA = 'property-data';
const before = (page: Page): Promise<void> => openAt(page, 'properties', ROW);

export const bench: Bench = {
  rows: [
    pageSize('properties/81', DATA, { before }),
    time('the details open', (page) => clickUntil(page, ROW, DATA), { before, limit: A_MOMENT }),
  ],
};
