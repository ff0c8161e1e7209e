/*
 * Supplies steps for the mailbox page and a direct way to put mail into the product's records.
 * `openMailbox` signs in and goes to the full mail list, where `row` and `choose` pick out a mail
 * and a menu entry. `receive` touches no page: it writes through the product's services.
 */
import type { Locator, Page } from '@playwright/test';
import { countUnseen, emailRecords, type StoredEmail } from '#local/mail/mail-records';
import { newMail } from '#local/mail/mail-sending';
import { expect, type Product, signIn } from '#e2e/product';
import { AGENCY, button } from './writing.ts';

export const TABLE = 'Tabela do Residencial Mirante';
export const row = (page: Page, text: string): Locator => page.locator('mail-item').filter({ hasText: text }).first();

export async function openMailbox(page: Page, product: Product, who = 'ana'): Promise<void> {
  await signIn(page, product, who);
  // The address changes only once the signed-in start page is up, so navigation doesn't race with
  // the sign-in.
  await expect(page.locator('home-page')).toBeVisible();
  await page.goto(`${product.address}/#/mails/all`);
}

export async function choose(within: Locator, entry: string): Promise<void> {
  await button(within, 'Mais opções').click();
  // The entry is looked up on the whole page, because the menu need not be rendered inside
  // `within`.
  await within.page().getByRole('menuitem', { name: entry }).click();
}

/** Delivers an e-mail from an unknown sender to Ana. */
export function receive(
  { services }: Product,
  given: Pick<StoredEmail, 'subject' | 'body'> & Partial<StoredEmail>,
): void {
  const uid = 'ana-martins';
  const received_at = new Date().toISOString();
  // `given` is spread last, so a test can replace the defaults, such as `received_at`.
  emailRecords(services).insert(
    AGENCY,
    newMail({ uid, received_at, received_from: ['alguem@correio.exemplo'], ...given }),
  );
  countUnseen(services, AGENCY, uid);
}
