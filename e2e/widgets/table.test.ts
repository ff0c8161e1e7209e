/*
 * Works on the table showcase as a reader and as an editor. The first test scrolls, sorts, selects
 * and prints; the second edits prices while the table is sorted by them. Rows are addressed by
 * their place on the screen, so each check relies on the sorting and scrolling before it.
 */
import { expect, openShowcase, test } from '#e2e/showcase';

test('a table keeps its head, sorts from the top, selects, and prints all its rows', async ({ page }) => {
  await openShowcase(page, 'table');
  const rows = page.getByRole('rowgroup').getByRole('row');
  await rows.first().press('End');
  await expect(rows.last()).toContainText('AP1000');
  await expect(rows.last()).toBeInViewport({ ratio: 0.99 });
  // Far fewer rows than the 1,000 records are in the document, even at the end of the list.
  expect(await rows.count()).toBeLessThan(60);
  const price = page.getByRole('columnheader', { name: 'Price' });
  await expect(price).toBeInViewport();
  await price.getByRole('button').click();
  await price.getByRole('button').click();
  await expect(price).toHaveAttribute('aria-sort', 'descending');
  await expect(rows.first()).toContainText('1.319.000,00');
  await expect(rows.first()).toBeInViewport();

  await rows.nth(1).getByText('AP').click();
  await expect(rows.nth(1)).toHaveAttribute('aria-current', 'true');
  await rows.nth(1).getByRole('checkbox').click();
  // Shift extends the selection from the second row to the fifth, which makes 4.
  await rows
    .nth(4)
    .getByRole('checkbox')
    .click({ modifiers: ['Shift'] });
  await expect(page.getByText('4 de 1.000 selecionados')).toBeVisible();

  // Emulating print media does not fire this event, so it is sent by hand to make the table lay
  // out all its rows.
  await page.evaluate(() => dispatchEvent(new Event('beforeprint')));
  await page.emulateMedia({ media: 'print' });
  await expect(page.getByRole('grid')).toBeHidden();
  await expect(page.getByRole('table').locator('tbody tr')).toHaveCount(1001);
  await page.emulateMedia({ media: null });
  const paper = await page.pdf();
  expect(paper.toString('latin1').match(/\/Type \/Page\b/g)!.length).toBeGreaterThan(18);
  // The full table exists for printing only and must be removed again.
  await expect(page.locator('data-table table')).toHaveCount(0);
  await expect(rows.first()).toBeInViewport();
});

test('cells are edited as in a spreadsheet, and rows keep their order meanwhile', async ({ page }) => {
  await openShowcase(page, 'table');
  await page.getByRole('button', { name: 'to edit' }).click();
  await page.getByRole('button', { name: 'Price' }).click();
  const rows = page.getByRole('rowgroup').getByRole('row');
  const prices = page.getByLabel(/^Price of/);
  await page.getByLabel('Price of AP1', { exact: true }).fill('9.000.000');
  await page.keyboard.press('Enter');
  await expect(prices.nth(1)).toBeFocused();
  // 9,000,000 stays in the first row although the table is sorted by price, so the row does not
  // jump away during editing.
  await expect(prices.first()).toHaveValue('9.000.000,00');
  await expect(page.getByRole('button', { name: 'Copy to all' })).toHaveCount(1);
  await rows.nth(1).getByRole('button', { name: 'Copy to all' }).click();
  await page.getByRole('button', { name: 'Raise by a tenth' }).click();
  // The second row's price was copied to all and then raised: 420,000 plus a tenth is 462,000.
  await expect(prices.nth(9)).toHaveValue('462.000,00');
});
