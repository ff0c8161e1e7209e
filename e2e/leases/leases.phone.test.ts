/*
 * Follows a search on a phone, where the list and the details of a lease take turns on the screen.
 * The search must outlive the visit to the details.
 */
import { expect, test } from '#e2e/product';
import { button, leases, openLeases } from './wizard-steps.ts';

test('a phone searches a lease, opens it, and comes back to the search', async ({ page, product }) => {
  const { code } = leases(product).find(({ status }) => status === 'ended')!;
  await openLeases(page, product);
  await button(page, 'Buscar').click();
  await page.locator('lease-search-header input').fill(code);
  await page.getByRole('option', { name: /Código/ }).click();
  const rows = page.locator('lease-list [role=row]');
  await expect(rows).toHaveText([/Encerrado/]);
  // A single hit must not open by itself here; the details appear only after a tap on the row.
  await expect(page.locator('lease-details')).toHaveCount(0);

  await rows.click();
  await expect(page.locator('lease-info')).toContainText('Nenhuma fatura a gerar');
  await page.getByRole('tab', { name: 'Atividades' }).click();
  await expect(page.locator('timeline [role=row]').first()).toBeVisible();
  await button(page.locator('lease-details'), 'Voltar').click();
  // Still one row: going back returns to the search result, not to the full list.
  await expect(rows).toHaveCount(1);
});
