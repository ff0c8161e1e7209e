/*
 * Holds what the writing tests share: the agency whose records they read, a tiny picture to
 * upload, and the steps that lead to Helena's forms.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, type Product, signIn } from '#e2e/product';

export const AGENCY = 'serra-azul';
export const PICTURE = {
  name: 'fachada.png',
  mimeType: 'image/png',
  buffer: Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8BQDwAEhQGAhKmMIQAAAABJRU5ErkJggg==',
    'base64',
  ),
};

/**
 * `exact` keeps "Enviar" from also matching "Enviar WhatsApp"; Playwright ignores it when the name
 * is a regular expression.
 */
export const button = (within: Page | Locator, name: string | RegExp): Locator =>
  within.getByRole('button', { name, exact: true });

/** Opens Helena's details and taps "E-mail" or "WhatsApp". */
export async function reachHelena(page: Page, product: Product, way: 'E-mail' | 'WhatsApp'): Promise<void> {
  await signIn(page, product);
  await expect(page.locator('home-page')).toBeVisible();
  await page.goto(`${product.address}/#/contacts`);
  await page.getByRole('row').filter({ hasText: 'Helena Prado' }).first().click();
  await button(page.locator('contact-frame'), way).first().click();
}

/** Collects the addresses that the page opens in new windows, without opening them. */
export async function catchWindows(page: Page): Promise<string[]> {
  const addresses: string[] = [];
  // Takes the place of `window.open` in the page. The returned array is live: it is empty at first
  // and grows with each call, so read it after the sending.
  await page.exposeFunction('open', (address: string) => addresses.push(address));
  return addresses;
}
