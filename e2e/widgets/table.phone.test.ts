/*
 * Sorts, reads and opens a row by touch on a phone.
 */
import { expect, openShowcase, test } from '#e2e/showcase';

test('on a phone a table becomes rows, which still sort and open', async ({ page }) => {
  await openShowcase(page, 'table');
  const first = page.getByRole('row').first();
  // The second tap reverses the order, which brings the highest code, AP1000, to the first row.
  await page.getByRole('button', { name: 'Code' }).tap();
  await page.getByRole('button', { name: 'Code' }).tap();
  await expect(first.getByText('AP1000')).toBeInViewport({ ratio: 1 });
  await expect(first.getByText('R$')).toBeInViewport({ ratio: 1 });
  await first.tap();
  await expect(page.locator('output')).toHaveText('AP1000');
});
