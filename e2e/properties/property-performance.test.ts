/*
 * Checks the tab that tells how a property is doing, once for the agency's own publishing and once
 * for a partner's proposal. Both tests first cause something on the property's page, by publishing
 * it or by accepting a proposal, and then open the tab to find the result there.
 */
import { expect, test } from '#e2e/product';
import { changeHouse, openHouse, toggle } from './details-steps.ts';
import { button, enter, stored } from './form-steps.ts';

test('a published property tells its views, visits and deals, and leads to them', async ({ page, product }) => {
  // The property starts unpublished, so the click on the switch turns publishing on.
  changeHouse(product, { site_publish: false });
  await openHouse(page, product);
  await toggle(page, 'Publicar no meu site').click();
  // The save has to be over before the tab is opened.
  await expect(page.getByText('Salvando...')).toHaveCount(0);
  await page.getByRole('tab', { name: 'Desempenho' }).click();
  const tab = page.locator('property-performance');
  // The first digit can't be 0, so a count of no views fails.
  await expect(tab.locator('property-mysite')).toContainText(/[1-9]\d* Visualizações/);
  await expect(tab.locator('#chart-views-property')).toBeVisible();
  await expect(tab.locator('property-visits')).toContainText('Visita em');
  const deal = tab.locator('.deals .item').first();
  // Read before the click, which leaves this page for the deal.
  const title = await deal.locator('b').innerText();
  await deal.click();
  await expect(page.locator('[data-page="deal/details"]')).toContainText(title);
});

test("a partner's proposal is accepted on the property, whose performance then names the partner", async ({
  page,
  product,
}) => {
  await enter(page, product);
  await page.locator('property-item').first().waitFor();
  await page.goto(`${product.address}/#/properties/${stored(product, 'Rua Aspicuelta, 345')[0]!.code}`);
  await button(page, 'Responder à proposta').click();
  const list = page.locator('proposals-list');
  await expect(button(list, 'Aceitar')).toHaveCount(2);
  await button(list, 'Aceitar').first().click();
  // Accepting one of the two proposals leaves the other still open to an answer.
  await expect(button(list, 'Aceitar')).toHaveCount(1);
  await button(list, 'Fechar').click();
  await expect(page.locator('proposal-slide-items')).toBeHidden();
  await page.getByRole('tab', { name: 'Desempenho' }).click();
  await expect(page.locator('proposals-details')).toContainText('Diego Vale');
});
