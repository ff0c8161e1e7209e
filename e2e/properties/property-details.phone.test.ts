/*
 * Walks through the details of one house on a phone, from a financing simulation and the full
 * description to nearby places, sharing and the owner. Each panel is closed before the next one is
 * opened, mostly by going back in the history, so the test also checks that going back closes a
 * panel without leaving the details.
 */
import { expect, test } from '#e2e/product';
import { openHouse, useMenu } from './details-steps.ts';
import { button } from './form-steps.ts';

test('a broker answers a customer from the details, and goes on to the owner', async ({ page, product }) => {
  await openHouse(page, product);
  const dialog = page.getByRole('dialog');
  await button(page, 'Simular financiamento').click();
  await dialog.getByLabel('Prazo em meses').fill('100');
  // Without interest, 100 payments of 18.800,00 simply add up to 1.880.000,00, and both figures
  // agree.
  await dialog.getByLabel('Juros, % ao ano').fill('0');
  await expect(dialog.locator('.lead')).toHaveText([/18\.800,00/, /18\.800,00/]);
  await page.goBack();

  // The word is missing from the shortened text, so finding it afterwards proves that the full
  // text opened.
  await expect(page.locator('property-description')).not.toContainText('permuta');
  await button(page.locator('property-description'), 'Ver mais').click();
  await expect(page.locator('#modal-description-content')).toContainText('permuta');
  await page.goBack();
  await expect(page.locator('property-nearby').getByRole('listitem')).toHaveCount(6);
  await button(page.locator('property-nearby'), 'Mais detalhes').click();
  await expect(dialog.getByRole('listitem')).toHaveCount(8);
  await page.goBack();

  await useMenu(page, 'Compartilhar link');
  await expect(page.locator('#share_property')).toHaveValue(/^https:.*compartilhado/);
  await button(dialog, 'Cancelar').click();
  await useMenu(page, 'Compartilhar no WhatsApp');
  await expect(dialog.locator('textarea')).toHaveValue(/\u{1F3E0} https:\S+compartilhado/u);
  await page.goBack();

  await page.locator('property-owner').getByRole('button').click();
  await expect(page.locator('contact-frame')).toContainText('Ipê Amarelo');
  await page.goBack();
  await page.locator('property-toolbar page-back-button button').click();
  await expect(page.locator('property-details')).toHaveCount(0);
  await expect(page.getByRole('row').first()).toBeVisible();
});
