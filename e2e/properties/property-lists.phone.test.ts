/*
 * Taps through the property lists as on a phone, where a property, the map and the filter each
 * cover the list. Every test signs in and reaches the list through the menu. The checks follow
 * what lies on top of the list and what remains beneath it, by going back, by losing the
 * connection and by applying a filter with a half-finished entry.
 */
import type { Locator, Page } from '@playwright/test';
import { actAsInstalledApp, appIsKept } from '#e2e/installed-app';
import { expect, signIn, test } from '#e2e/product';

test.use({ serviceWorkers: 'allow' });

const button = (page: Page, name: string): Locator => page.getByRole('button', { name, exact: true });

test('a search stays while a property lies over it, and without a connection the device answers', async ({
  page,
  context,
  product,
}) => {
  // This prepares the whole context, so it comes before the first page is loaded.
  await actAsInstalledApp(context);
  await signIn(page, product);
  await button(page, 'Menu').tap();
  await page.locator('#menu-properties').tap();
  await button(page, 'Buscar').tap();
  await page.getByRole('searchbox').fill('moema');
  await page.getByRole('option', { name: 'Bairro: Moema, São Paulo' }).tap();
  // The s flag lets the dot match line breaks, since the place and the number may stand on
  // different lines.
  await expect(page.locator('result-strip')).toContainText(/Moema, São Paulo.*resultados/s);
  await expect(page).toHaveURL(/#\/properties\/all\/$/);
  await page.getByRole('row').first().tap();
  await expect(page).toHaveURL(/#\/properties\/\d+\/serra-azul$/);
  await page.goBack();
  await expect(page.getByRole('row').first()).toContainText('Moema');

  // Sharing reads the whole property, which keeps a copy on the device.
  await page.getByRole('row').first().click({ delay: 600 });
  await button(page, 'Ações').tap();
  await page.getByRole('menuitem', { name: 'Compartilhar no WhatsApp' }).tap();
  await page.getByRole('dialog').getByRole('button', { name: 'Fechar' }).tap();

  // Cutting the connection has to wait until the app is kept on the device.
  await appIsKept(page);
  await context.setOffline(true);
  await expect(page.locator('offline-strip')).toBeVisible();
  // One pattern in a list means exactly one row: of all the results only the shared property can
  // be shown offline.
  await expect(page.getByRole('row')).toHaveText([/Moema/]);
  await context.setOffline(false);
  // A second row can't come from the device, so it shows that the server is answering again.
  await expect(page.getByRole('row').nth(1)).toContainText('Moema');
});

test('going back first closes what covers the list', async ({ page, product }) => {
  await signIn(page, product);
  await button(page, 'Menu').tap();
  await page.locator('#menu-properties').tap();
  await button(page, 'Mapa').tap();
  const map = page.locator('properties-map');
  await map.getByRole('row').first().tap();
  await expect(page.locator('property-details')).toBeVisible();
  // Each step back takes away one layer: first the property, then the map, later the filter. Only
  // the fourth leaves the list for the home page.
  await page.goBack();
  await expect(map).toBeVisible();
  await page.goBack();
  await expect(map).toHaveCount(0);
  await button(page, 'Filtrar').tap();
  await expect(page.locator('property-filter')).toBeVisible();
  await page.goBack();
  await expect(page.locator('property-filter')).toHaveCount(0);
  await expect(page).toHaveURL(/#\/properties\/all\/$/);
  await page.goBack();
  await expect(page.locator('home-page')).toBeVisible();
});

test('a neighborhood that was just typed counts when the filter is applied', async ({ page, product }) => {
  await signIn(page, product);
  await button(page, 'Menu').tap();
  await page.locator('#menu-properties').tap();
  await button(page, 'Filtrar').tap();
  const neighborhood = page.getByRole('combobox', { name: 'Bairro' });
  // Keys are pressed one by one as in real typing, and no suggestion is chosen. A name that
  // matches nothing keeps the filter open with a message instead of being dropped.
  await neighborhood.pressSequentially('Bairro que não existe');
  await page.getByRole('button', { name: 'Aplicar' }).tap();
  await expect(page.locator('property-filter')).toContainText('Escolha o bairro na lista');

  await neighborhood.clear();
  await neighborhood.pressSequentially('pinheiros');
  // Tapped straight after typing, so the filter itself has to turn the text into a neighborhood.
  await page.getByRole('button', { name: 'Aplicar' }).tap();
  await expect(page.locator('result-strip')).toContainText('resultado');
  await expect(page.getByRole('row').first()).toContainText('Pinheiros');
  // An empty list would pass this too, which is why a fitting row is awaited first.
  await expect(page.getByRole('row').filter({ hasNotText: 'Pinheiros' })).toHaveCount(0);
});
