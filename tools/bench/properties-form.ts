/*
 * Measures the opening of the form for a new property and the typing of a price in it. `askToAdd`
 * stops at the open menu, from which the first row measures the click. `openForm` continues from
 * there into the form for the second row.
 */
import type { Page } from '@playwright/test';
import type { Bench } from './kit/bench.ts';
import { clickUntil, openAt } from './kit/measures.ts';
import { A_MOMENT, block, time } from './kit/rows.ts';

const ADD = 'properties-page add-button button';
const FORM = 'property-form input';

async function askToAdd(page: Page): Promise<void> {
  await openAt(page, 'properties', ADD);
  await page.locator(ADD).click();
  await page.getByRole('menuitem').first().waitFor();
}

async function openForm(page: Page): Promise<void> {
  await askToAdd(page);
  await page.getByRole('menuitem').first().click();
  // This part is awaited too, because typing a price updates its texts and the measurement should
  // include that work.
  await page.locator('property-site-form').waitFor();
}

/** The form updates the texts for the site after every digit. */
const typePrice = (page: Page): Promise<void> =>
  page.getByLabel('Valor de venda').pressSequentially('1250000', { delay: 80 });

export const bench: Bench = {
  rows: [
    time('the form opens', (page) => clickUntil(page, '[role=menuitem]', FORM), { before: askToAdd, limit: A_MOMENT }),
    block('longest block while a price is typed', typePrice, { before: openForm }),
  ],
};
