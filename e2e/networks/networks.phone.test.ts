/*
 * Follows a network on a phone as Bruno: from the list to the feed, on to the filtered properties
 * and the page about the network, then back to the list. The locators `news` and `properties` are
 * made once but looked up again at each use, so the later checks judge the page as it is by then.
 */
import { expect, test } from '#e2e/product';
import { button, item, openNetworks } from './network-steps.ts';

test('a network shows its feed, properties and members on a page of its own', async ({ page, product }) => {
  await openNetworks(page, product, 'bruno');
  const news = item(page, 'Fronteiras').getByLabel(/Novas publicações/);
  await expect(news).toBeVisible();
  await item(page, 'Fronteiras').tap();
  await expect(page.locator('post-content').first()).toBeVisible();

  await page.getByRole('tab', { name: 'Imóveis' }).tap();
  const properties = page.locator('network-properties');
  await expect(properties.getByRole('heading')).toContainText(/\d+ Imóveis.*Novos/);
  await button(properties, 'Filtrar').tap();
  await button(page, 'Aplicar').tap();
  await expect(properties).toContainText('Resultado do filtro');
  await properties.locator('property-item').first().tap();
  await expect(page.locator('property-details')).toContainText('Belo Horizonte');
  await page.goBack();
  // Coming back from a property must keep the filter, not load the whole list again.
  await expect(properties).toContainText('Resultado do filtro');

  // The partner's properties are in another city.
  await page.getByRole('tab', { name: 'Sobre' }).tap();
  await expect(button(page, 'Sair da rede')).toBeVisible();
  await expect(button(page, 'Remover membro da rede')).toBeHidden();
  await page.getByRole('switch', { name: 'Só imóveis da minha região' }).tap();
  await page.getByRole('tab', { name: 'Imóveis' }).tap();
  await expect(properties).toContainText('Nenhum imóvel encontrado');

  await button(page.locator('page-network-details'), 'Voltar').tap();
  await expect(item(page, 'Fronteiras')).toBeVisible();
  // The mark was visible at the start, so its absence here shows that opening the network counted
  // the posts as seen.
  await expect(news).toBeHidden();
});
