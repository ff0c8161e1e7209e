/*
 * Checks two widgets of the showcase: a list that folds its surplus entries behind a button, and a
 * ring that reports its progress to assistive technology.
 */
import { expect, openShowcase, test } from '#e2e/showcase';

test('a list shows three entries until the user wants more, and a ring shows a whole percentage', async ({
  page,
  faults,
}) => {
  // The showcase has a picture that doesn't load.
  faults.expect(/404 GET \/assets\/missing.png/);
  await openShowcase(page, 'display');
  const [rows, more] = [page.locator('view-more .visit'), page.locator('view-more button')];
  await expect(rows).toHaveCount(3);
  await more.click();
  await expect(rows).toHaveCount(4);
  await expect(more).toContainText('Ver menos');
  await page.getByRole('button', { name: 'One visit less' }).click();
  // Of four visits three are left, which fit without folding, so the button has to go.
  await expect(more).toHaveCount(0);
  await expect(page.getByRole('progressbar', { name: 'Stages' })).toHaveAttribute('aria-valuenow', '67');
});
