/*
 * Measures the documents list with 100 and with 5000 documents. It times the first rows, a sort
 * and the opening of a document, and looks for the longest block in scrolling. The sort and the
 * last two start from `before`, so loading the list does not count.
 */
import type { Page } from '@playwright/test';
import { documentRecords } from '#local/documents/document-records';
import { type Bench, fillUp } from './kit/bench.ts';
import { clickUntil, followUntil, openAt, scrollThrough, timed } from './kit/measures.ts';
import { A_MOMENT, block, pageSize, time } from './kit/rows.ts';

const ROW = 'document-item';
const limit = A_MOMENT;
const before = (page: Page): Promise<void> => openAt(page, 'documents', ROW);

const sortByStatus = (page: Page): Promise<number> =>
  timed(async () => {
    // The wait for the sorted answer starts together with the click, so a quick answer is not
    // missed. Rows are awaited after it, since the old ones could still be standing.
    await Promise.all([page.waitForResponse(/order_by=status/), page.locator('button.sort').nth(2).click()]);
    await page.locator(ROW).first().waitFor();
  });

export const bench: Bench = {
  crowd: {
    few: 100,
    many: 5000,
    fill: (services, database, count) => fillUp(documentRecords(services), database, count),
  },
  rows: [
    pageSize('documents', ROW),
    time('first rows', (page) => followUntil(page, 'documents', ROW), { limit }),
    time('sorted by status', sortByStatus, { before, limit }),
    time('a document opens', (page) => clickUntil(page, ROW, 'wizard-frame document-links'), { before, limit }),
    block('longest block while rows are added', (page) => scrollThrough(page, ROW), { before }),
  ],
};
