/*
 * Measures the form for a new deal: the time until its first input shows, and the longest block
 * while a value is typed. There is no crowd, so nothing is filled in beforehand.
 */
import type { Page } from '@playwright/test';
import type { Bench } from './kit/bench.ts';
import { clickUntil, openAt } from './kit/measures.ts';
import { A_MOMENT, block, time } from './kit/rows.ts';

const ADD = 'deals-page .add';

const onBoard = (page: Page): Promise<void> => openAt(page, 'deals', 'deal-item-card');

async function openForm(page: Page): Promise<void> {
  await onBoard(page);
  await page.locator(ADD).click();
  // Entered before the measurement, so that the commission has a rate to follow while the value
  // grows digit by digit.
  await page.getByLabel('Comissão (%)').fill('6');
}

/** The form updates the title, the commission and its split after every digit. */
const typeValue = (page: Page): Promise<void> => page.getByLabel('Valor *').pressSequentially('1250000', { delay: 80 });

export const bench: Bench = {
  rows: [
    time('the form opens', (page) => clickUntil(page, ADD, 'deal-form input'), { before: onBoard, limit: A_MOMENT }),
    block('longest block while a value is typed', typeValue, { before: openForm }),
  ],
};
