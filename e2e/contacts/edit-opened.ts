import type { Page } from '@playwright/test';

/** Opens the form of the contact whose details are open. */
export async function editOpened(page: Page): Promise<void> {
  await page.locator('contact-toolbar').getByRole('button', { name: 'Ações' }).click();
  await page.getByRole('menuitem', { name: 'Editar' }).click();
}
