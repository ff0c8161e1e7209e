/*
 * Measures a mailbox with crowds of 100 and 5000 e-mails: its code, its opening, a search and the
 * opening of a very large e-mail. The large one is the latest, and the row that opens an e-mail
 * relies on finding it at the top of the list. The search and that row start with the mailbox
 * already open.
 */
import type { Page } from '@playwright/test';
import { emailRecords } from '#local/mail/mail-records';
import { newMail } from '#local/mail/mail-sending';
import type { Bench } from './kit/bench.ts';
import { clickUntil, followUntil, openAt, timed } from './kit/measures.ts';
import { A_MOMENT, pageSize, time } from './kit/rows.ts';

const ROW = 'mail-item';
/**
 * The pause is part of the measured search, so it raises the limit of that row from 1000 to 1500
 * ms.
 */
const SEARCH_PAUSE = 500;
const LINE = '<p>O apartamento tem <b>três quartos</b>, varanda e duas vagas.</p>';
const before = (page: Page): Promise<void> => openAt(page, 'mails/all', ROW);

async function search(page: Page): Promise<void> {
  await page.locator('mail-list search-box input').fill('Mirante');
  // Rows are there before the search as well, so the wait is for an element inside a row instead.
  await page.locator(`${ROW} small`).first().waitFor();
}

export const bench: Bench = {
  crowd: {
    few: 100,
    many: 5000,
    fill(services, database, count) {
      for (let i = 0; i < count; i++) {
        // The latest e-mail has 1 MB.
        const body = LINE.repeat(i ? 3 : Math.ceil(2 ** 20 / LINE.length));
        // Each e-mail is an hour older than the one before it, which keeps the one with `i` 0 the
        // latest.
        const received_at = new Date(Date.now() - i * 3_600_000).toISOString();
        const given = { uid: 'ana-martins', subject: `Visita ${i}`, body, received_at, read: true };
        emailRecords(services).insert(database, newMail({ ...given, received_from: [`cliente${i}@correio.exemplo`] }));
      }
    },
  },
  rows: [
    pageSize('mails/all', ROW),
    time('the mailbox opens', (page) => followUntil(page, 'mails/all', ROW), { limit: A_MOMENT }),
    time('a search, with its pause', (page) => timed(() => search(page)), { before, limit: A_MOMENT + SEARCH_PAUSE }),
    time('an e-mail of 1 MB opens', (page) => clickUntil(page, ROW, 'mail-view .answers'), { before, limit: A_MOMENT }),
  ],
};
