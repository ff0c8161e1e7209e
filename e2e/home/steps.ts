import type { Locator, Page } from '@playwright/test';
import { expect } from '#e2e/product';

export const button = (within: Page | Locator, name: string): Locator =>
  within.getByRole('button', { name, exact: true });

export const place = (page: Page, name: string): Locator => page.locator(`.dashboard-card[data-card="${name}"]`);

/** Scrolls to a card and waits until it has loaded. */
export async function card(page: Page, name: string): Promise<Locator> {
  const found = place(page, name);
  await found.scrollIntoViewIfNeeded();
  await expect(found.locator('> :not(home-card)')).toBeVisible();
  await expect(found.locator('[aria-busy=true]')).toHaveCount(0);
  return found;
}

/** The names of the first cards, column by column. */
export const firstCards = (page: Page): Promise<(string | undefined)[]> =>
  page.locator('.dashboard-card:first-child').evaluateAll((cards) => cards.map((one) => one.dataset['card']));
