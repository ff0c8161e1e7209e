/*
 * Benches the site's menus and popups, and the file manager as it opens from an e-mail. The path
 * to the files is long: `writeMail` opens a contact and starts a mail to it, `open` clicks the
 * button for the site's files until pictures show, and `opened` does both. Benches of the opening
 * itself prepare with `writeMail`, those of scrolling and searching with `opened`.
 */
import type { Page } from '@playwright/test';
import type { Services } from '#local/services';
import { keepSiteFile } from '#local/site/site-files';
import type { Bench } from './kit/bench.ts';
import { clickUntil, openAt, scrollThrough } from './kit/measures.ts';
import { A_MOMENT, block, pageSize, size, time } from './kit/rows.ts';

const FILES = 'send-email button[aria-label="Arquivos do site"]';
const TILE = 'file-desktop img';
const ENTRY = 'site-menu .item .text';

/**
 * Depends on a contact named Helena Prado among the rows that the list shows at first. The last
 * wait is for the editable text, so that the mail's form is there before a bench clicks in it.
 */
async function writeMail(page: Page): Promise<void> {
  await openAt(page, 'contacts', '[role=row]');
  await page.getByRole('row').filter({ hasText: 'Helena Prado' }).first().click();
  await page.locator('contact-frame').getByRole('button', { name: 'E-mail', exact: true }).first().click();
  await page.locator('send-email [contenteditable=true]').waitFor();
}

const open = (page: Page): Promise<number> => clickUntil(page, FILES, TILE);

async function opened(page: Page): Promise<void> {
  await writeMail(page);
  await open(page);
}

function fill(services: Services, database: string, count: number): void {
  // One transaction holds the whole loop, so that thousands of files don't need a commit each.
  services.db.transaction(() => {
    for (let i = 0; i < count; i++) {
      // The hue goes round after 360 files, so `foto-0.svg` and `foto-360.svg` look the same. Only
      // the names are unique.
      const drawing = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 3 2"><path d="M0 0h3v2H0z" fill="hsl(${i % 360} 40% 60%)"/></svg>`;
      keepSiteFile(services, database, { name: `foto-${i}.svg`, type: 'image/svg+xml', content: Buffer.from(drawing) });
    }
  });
}

/**
 * The search types seven keys, 120 ms apart, so the list may react while the text still grows.
 * Names that begin with "foto-77" are one in a crowd of 100, and eleven in one of 2000: 77 and 770
 * to 779.
 */
export const bench: Bench = {
  crowd: { few: 100, many: 2000, fill },
  rows: [
    pageSize('site/menus', ENTRY),
    pageSize('site/popups', 'site-popups article'),
    size("code that a menu entry's form adds", (page) => clickUntil(page, ENTRY, 'site-custom-link-editor'), {
      before: (page) => openAt(page, 'site/menus', ENTRY),
    }),
    size('code that the file manager adds', open, { before: writeMail }),
    time('the files show', open, { before: writeMail, limit: A_MOMENT }),
    block('longest block while they scroll by', (page) => scrollThrough(page, 'file-manager .scroller', 30, 900), {
      before: opened,
    }),
    block(
      'longest block while one is searched for',
      (page) => page.locator('file-manager').getByRole('searchbox').pressSequentially('foto-77', { delay: 120 }),
      {
        // The search box is reached through the button "Buscar", which is clicked here to keep it
        // out of the measured typing.
        before: async (page) => {
          await opened(page);
          await page.locator('file-manager').getByRole('button', { name: 'Buscar' }).click();
        },
      },
    ),
  ],
};
