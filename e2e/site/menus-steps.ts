import type { Page } from '@playwright/test';
import { expect, type Product, signIn } from '#e2e/product';
import { button } from '#e2e/users/steps';

/** Signs in and opens a page of the site builder from the side menu. */
export async function openSection(page: Page, product: Product, title: string, heading = title): Promise<void> {
  await signIn(page, product);
  await expect(page.locator('home-page')).toBeVisible();
  if (page.viewportSize()!.width < 720) {
    await button(page, 'Menu').click();
    await page.locator('#menu-site_management').click();
    await page.getByText(title, { exact: true }).click();
  } else {
    const entry = page.locator('menu-title-popover').getByText(title, { exact: true });
    // The list closes if the page changes while the mouse rests on the menu.
    await expect(async () => {
      await page.mouse.move(700, 500);
      await page.locator('#menu-site_management').hover();
      await expect(entry).toBeVisible({ timeout: 2000 });
    }).toPass();
    await entry.click();
  }
  await expect(page.getByRole('heading', { name: heading, exact: true })).toBeVisible();
}
