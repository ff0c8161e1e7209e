/*
 * Provides the steps for managing networks: opening the list from the menu, finding entries by
 * name, using their menus and answering the questions that follow. `stored` looks past the page at
 * the saved record.
 */
import type { Locator, Page } from '@playwright/test';
import { button, start } from '#e2e/integrations/steps';
import { expect, type Product } from '#e2e/product';
import { networkOf, type StoredNetwork } from '#local/networks/network-records';

export { button, loseNextWrite } from '#e2e/integrations/steps';

export const feedTitle = (page: Page): Locator => page.locator('.posts > header h2');
export const item = (page: Page, name: string): Locator => page.locator('network-item', { hasText: name });
export const card = (page: Page, name: string): Locator => page.locator('add-network network-card', { hasText: name });
/**
 * Adds the prefix itself, so pass the bare key: `x` is looked up as `rede:x`.
 */
export const stored = (product: Product, key: string): StoredNetwork | undefined =>
  networkOf(product.services, `rede:${key}`);

/** Signs in and opens the networks from the menu. */
export async function openNetworks(page: Page, product: Product, who = 'ana'): Promise<void> {
  await start(page, product, '', who);
  // Below a width of 720 the side menu has to be opened first. The `!` relies on a fixed viewport,
  // as Playwright returns null without one.
  if (page.viewportSize()!.width < 720) await button(page, 'Menu').click();
  await page.locator('#menu-social_networking').click();
  await expect(page.locator('network-list')).toBeVisible();
}

export async function useMenu(page: Page, name: string, option: string): Promise<void> {
  await button(page, `Ações: ${name}`).click();
  await page.getByRole('menuitem', { name: option }).click();
}

export async function answer(page: Page, word: string): Promise<void> {
  await button(page.getByRole('alertdialog'), word).click();
  // Waits for the dialog to go, so it can't catch the next click.
  await expect(page.getByRole('alertdialog')).toBeHidden();
}
