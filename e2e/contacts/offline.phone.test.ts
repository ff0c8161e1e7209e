import type { Locator, Page } from '@playwright/test';
import { appIsKept, startFromHomeScreen } from '#e2e/installed-app';
import { expect, signIn, test } from '#e2e/product';

test.use({ serviceWorkers: 'allow' });

const button = (page: Page, name: string): Locator => page.getByRole('button', { name, exact: true });
const row = (page: Page, name: string): Locator => page.getByRole('row').filter({ hasText: name });

async function openContacts(page: Page): Promise<void> {
  await button(page, 'Menu').tap();
  await page.locator('#menu-contacts').tap();
}

test('the app on the home screen starts without a connection, with the last agency and its contacts on the device', async ({
  page,
  context,
  product,
}) => {
  await startFromHomeScreen(context);
  await signIn(page, product);
  await openContacts(page);
  await row(page, 'Helena Prado').tap();
  await expect(page.locator('note-editor')).toBeVisible();
  await appIsKept(page);
  await page.close();

  await context.setOffline(true);
  const again = await context.newPage();
  await again.goto(product.address);
  await expect(again.locator('home-page')).toContainText('Serra Azul Imóveis');
  await expect(again.getByText('Sem conexão. O Kavori continua')).toBeVisible();
  await openContacts(again);
  await expect(row(again, 'Helena Prado')).toBeVisible();
  await row(again, 'Helena Prado').tap();
  await again.getByRole('tab', { name: 'Dados' }).tap();
  await expect(again.getByText('Dados cadastrais')).toBeVisible();
});
