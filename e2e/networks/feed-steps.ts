/*
 * Brings a test into the shared feed and works a post's menu. `enter` comes first, since
 * `openFeed` starts from the side menu of a signed-in page; `useOptions` then acts on a post found
 * there.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, type Product, signIn } from '#e2e/product';

const NETWORK = 'Imóveis sem Fronteiras';

export const menuEntry = (page: Page): Locator => page.locator('#menu-social_networking');
export const postWith = (page: Page, text: string): Locator => page.locator('post-content').filter({ hasText: text });

export async function enter(page: Page, product: Product, who: string): Promise<void> {
  await signIn(page, product, who);
  await expect(page.locator('home-page')).toBeVisible();
}

/** Opens the feed that both demo agencies share, from the side menu. */
export async function openFeed(page: Page): Promise<void> {
  await menuEntry(page).click();
  await page.locator('network-item').filter({ hasText: NETWORK }).click();
  await expect(page.getByPlaceholder('O que você quer contar aos parceiros?')).toBeVisible();
  // Waits for a loaded post, so that later steps don't act on an empty feed.
  await expect(page.locator('post-content').first()).toContainText('Imóveis ·');
}

export async function useOptions(post: Locator, option: string): Promise<void> {
  await post.getByRole('button', { name: 'Opções da publicação' }).click();
  // The menu is sought on the whole page, as it may be rendered outside the post.
  await post.page().getByRole('menuitem', { name: option }).click();
}
