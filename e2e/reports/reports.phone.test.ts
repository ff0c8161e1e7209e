/*
 * Filters a report on a phone, where the filter lies over the result and must be closed to see it,
 * by searching or by going back.
 */
import { expect, test } from '#e2e/product';
import { atReports, button, choose, openReport, total } from './steps.ts';

test('the filter covers the result, and going back closes it', async ({ page, product }) => {
  await atReports(page, product);
  await openReport(page, 'Carteira de aluguéis');
  // The unfiltered total is the measure for both searches. It is polled after each one, because
  // the filter closes before the new result has arrived.
  const all = await total(page);
  const search = async (type: string): Promise<void> => {
    await button(page, 'Filtrar').tap();
    await choose(page, 'Tipo de aluguel', type);
    await expect(page.getByRole('listbox')).toHaveCount(0);
    await button(page.locator('report-filter'), 'Buscar').tap();
    await expect(page.locator('report-filter')).toHaveCount(0);
  };
  await search('Residencial');
  await expect.poll(() => total(page)).not.toBe(all);
  await search('Todos');
  await expect.poll(() => total(page)).toBe(all);
  await button(page, 'Filtrar').tap();
  await expect(page.locator('report-filter')).toBeVisible();
  await page.goBack();
  await expect(page.locator('report-filter')).toHaveCount(0);
});
