import { expect, test } from '#e2e/product';
import { changeHouse, openHouse, toggle } from './details-steps.ts';
import { button } from './form-steps.ts';

test('a published property tells its views, visits and deals, and leads to them', async ({ page, product }) => {
  changeHouse(product, { site_publish: false });
  await openHouse(page, product);
  await toggle(page, 'Publicar no meu site').click();
  await expect(page.getByText('Salvando...')).toHaveCount(0);
  await page.route('**/visits', (route) => route.fulfill({ status: 500, json: {} }), { times: 1 });
  await page.getByRole('tab', { name: 'Desempenho' }).click();
  const tab = page.locator('property-performance');
  await button(tab, 'Tentar de novo').click();
  await expect(tab.locator('property-mysite')).toContainText(/[1-9]\d* visualizações/);
  await expect(tab.locator('#chart-views-property')).toBeVisible();
  await expect(tab.locator('property-visits')).toContainText('Visita em');
  const deal = tab.locator('.deals .item').first();
  const title = await deal.locator('b').innerText();
  await deal.click();
  await expect(page.locator('[data-page="deal/details"]')).toContainText(title);
});
