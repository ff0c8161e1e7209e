/*
 * Helpers for browser tests of the partner integrations: they sign in and open an address, open a
 * partner's form, save it until it closes, and can make a single write fail.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, type Product, signIn } from '#e2e/product';

export const AGENCY = 'serra-azul';

export const button = (within: Page | Locator, name: string): Locator =>
  within.getByRole('button', { name, exact: true });

export async function start(page: Page, product: Product, address: string, who = 'ana'): Promise<void> {
  await signIn(page, product, who);
  await expect(page.locator('home-page')).toBeVisible();
  // The hash route is opened only after the home page has shown, so the session exists by then;
  // without an address the test stays on home.
  if (address) await page.goto(`${product.address}/#/${address}`);
}

/** The next write to the path fails as if there were no connection. */
export async function loseNextWrite(page: Page, path: string): Promise<void> {
  let lost = false;
  await page.route(`**/v1/${path}`, (route) => {
    // Reads, and all requests after the first lost write, fall through to the other handlers or
    // the network, so a retry succeeds.
    if (lost || route.request().method() === 'GET') return route.fallback();
    lost = true;
    return route.abort();
  });
}

/** Opens a partner's card and returns its form. */
export async function openPartner(page: Page, name: string): Promise<Locator> {
  await page.locator('native-integrations b').getByText(name, { exact: true }).click();
  return page.locator('integrations-form');
}

export async function saveAndClose(form: Locator): Promise<void> {
  await button(form, 'Salvar').click();
  await expect(form).toBeHidden();
}
