import type { Page } from '@playwright/test';
import { expect, type Product, signIn } from '#e2e/product';

export async function openRoom(page: Page, product: Product, who: string, peer: string): Promise<void> {
  await signIn(page, product, who);
  await expect(page.locator('home-page')).toBeVisible();
  await page.goto(`${product.address}/#/chats`);
  await page.locator('chats-list').getByText(peer).click();
}
