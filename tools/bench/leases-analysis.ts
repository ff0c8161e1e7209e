/*
 * Measures the list of analyses with crowds of 100 and 10,000. The code size and the time to the
 * first rows start from home, because opening the list is what they measure. The other two rows
 * let `before` open it first, so that only a click or the scrolling counts.
 */
import type { Page } from '@playwright/test';
import { analysisRecords } from '#local/leases/analyses/analysis-records';
import { type Bench, fillUp } from './kit/bench.ts';
import { clickUntil, followUntil, openAt, scrollThrough } from './kit/measures.ts';
import { A_MOMENT, block, pageSize, time } from './kit/rows.ts';

const ROW = 'analysis-list .row analysis-status';
const limit = A_MOMENT;
const before = (page: Page): Promise<void> => openAt(page, 'analysis-financing', ROW);

export const bench: Bench = {
  crowd: {
    few: 100,
    many: 10_000,
    fill: (services, database, count) => fillUp(analysisRecords(services), database, count, () => ({})),
  },
  rows: [
    pageSize('analysis-financing', ROW),
    time('first rows', (page) => followUntil(page, 'analysis-financing', ROW), { limit }),
    time('an analysis opens', (page) => clickUntil(page, ROW, 'analysis-suitor'), { before, limit }),
    block('longest block while rows are added', (page) => scrollThrough(page, ROW), { before }),
  ],
};
