import type { Locator, Page } from '@playwright/test';
import { expect } from '#e2e/product';

export { button } from '#e2e/properties/form-steps';

export const field = (within: Page | Locator, name: string | RegExp): Locator =>
  within.getByRole('textbox', { name, exact: typeof name === 'string' });

export async function fill(within: Page | Locator, values: Record<string, string>): Promise<void> {
  for (const [name, value] of Object.entries(values)) await field(within, name).fill(value);
}

/** Opens a page from the side menu and checks its advice for an agency without records. */
export async function openEmpty(page: Page, entry: string, advice: string): Promise<void> {
  await page.locator(`#menu-${entry}`).click();
  await expect(page.getByText(advice)).toBeVisible();
}
