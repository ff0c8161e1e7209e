import type { Locator, Page } from '@playwright/test';
import { expect, type Product, signIn } from '#e2e/product';

export const TABLE = 'Tabela do Residencial Mirante';
export const row = (page: Page, text: string): Locator => page.locator('mail-item').filter({ hasText: text }).first();

export async function openMailbox(page: Page, product: Product, who = 'ana'): Promise<void> {
  await signIn(page, product, who);
  await expect(page.locator('home-page')).toBeVisible();
  await page.goto(`${product.address}/#/mails/all`);
}
