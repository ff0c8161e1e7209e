/*
 * Checks popovers by touch on a phone screen: the chosen entry is large enough for a finger, the
 * dialog stays within the screen, and going back closes a menu with no result.
 */
import { expect, openShowcase, test } from '#e2e/showcase';

test('an entry is chosen by touch, and the back button closes the popover', async ({ page }) => {
  await openShowcase(page, 'popovers');
  await page.getByRole('button', { name: '2,000 choices' }).tap();
  const option = page.getByRole('option', { name: 'Célia Almeida 3', exact: true });
  await expect(option).toBeInViewport();
  expect((await option.boundingBox())!.height).toBeGreaterThanOrEqual(44);
  const box = (await page.getByRole('dialog').boundingBox())!;
  // 390 by 844 is the size of the screen; the box must end inside it on both sides.
  expect(box.x + box.width).toBeLessThanOrEqual(390);
  expect(box.y + box.height).toBeLessThanOrEqual(844);
  await option.tap();
  await expect(page.getByText('Result: the very entry: {"name":"Célia Almeida 3"')).toBeVisible();

  await page.getByRole('button', { name: 'Actions', exact: true }).tap();
  await expect(page.getByRole('menu')).toBeVisible();
  await page.goBack();
  await expect(page.getByText('Result: none')).toBeVisible();
  await expect(page.getByRole('menu')).toBeHidden();
});
