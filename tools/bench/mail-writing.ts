/*
 * Measures the opening of a text template and the typing in its editor. The time row starts from
 * the list of templates, where `before` leaves the page. The typing starts from `openTemplate`,
 * which goes one step further into the editor.
 */
import type { Page } from '@playwright/test';
import type { Bench } from './kit/bench.ts';
import { clickUntil, openAt } from './kit/measures.ts';
import { A_MOMENT, block, pageSize, time } from './kit/rows.ts';

const CARD = 'text-templates article .open';
const TEXT = 'rich-editor [contenteditable=true]';
const before = (page: Page): Promise<void> => openAt(page, 'settings/text-templates/contract', CARD);

async function openTemplate(page: Page): Promise<void> {
  await before(page);
  await page.locator(CARD).first().click();
  // The keys of the measured typing go to the focused element, so this click has to put the focus
  // into the text.
  await page.locator(TEXT).click();
}

export const bench: Bench = {
  rows: [
    pageSize('settings/text-templates', CARD),
    time('a template opens, with the editor', (page) => clickUntil(page, CARD, TEXT), { before, limit: A_MOMENT }),
    block(
      'longest block while somebody types',
      (page) => page.keyboard.type('O prazo é de trinta meses.', { delay: 60 }),
      { before: openTemplate },
    ),
  ],
};
