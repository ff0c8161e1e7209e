import { expect, test } from '#e2e/product';
import { atReports, button, choose, openReport, quantity } from './steps.ts';

test('the filter covers the result, and going back closes it', async ({ page, product }) => {
  await atReports(page, product);
  await openReport(page, 'Carteira de aluguéis');
  const all = await quantity(page);
  await button(page, 'Filtrar').tap();
  await choose(page, 'Tipo de aluguel', 'Residencial');
  await expect(page.getByRole('listbox')).toHaveCount(0);
  await page.goBack();
  await expect(page.locator('report-filter')).toHaveCount(0);
  await expect.poll(() => quantity(page)).toBeLessThan(all);
  await button(page.locator('result-strip'), 'Limpar').tap();
  await expect.poll(() => quantity(page)).toBe(all);
});
