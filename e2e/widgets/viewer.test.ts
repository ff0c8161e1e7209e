/*
 * Exercises the viewer by keyboard, by its buttons and by the browser's back button. It opens over
 * the showcase, and closing must remove its elements from the page. The tests cover moving through
 * 200 photos, deleting the shown one, and pictures that are tours or cannot be loaded.
 */
import { expect, openShowcase, test } from '#e2e/showcase';

test('keys change the picture and continue at the other end; only neighbors are loaded; back closes the viewer', async ({
  page,
}) => {
  const fetched = new Set<string>();
  // Registered before the page opens; a set, so a photo requested twice counts once.
  page.on('request', (request) => /\.jpg\?/.test(request.url()) && fetched.add(request.url()));
  await openShowcase(page, 'viewer');
  await page.getByRole('button', { name: '200 photos' }).click();
  await expect(page.getByRole('img', { name: 'Photo 2', exact: true })).toBeInViewport();
  // From photo 2 the first press leads to photo 1, the second past the start to photo 200.
  await page.keyboard.press('ArrowLeft');
  await page.keyboard.press('ArrowLeft');
  await expect(page.getByRole('dialog', { name: '200 de 200' })).toContainText('Photo 200');
  await expect(page.getByRole('img', { name: 'Photo 200' })).toBeInViewport();
  expect(fetched.size).toBeLessThan(10);
  await page.keyboard.press('z');
  await expect(page.locator('.pswp--zoomed-in')).toBeVisible();

  await page.goBack();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expect(page.getByRole('button', { name: '200 photos' })).toBeFocused();
  // The focus is back on the button, so Enter alone opens the viewer again, at photo 2 and not
  // where it was left.
  await page.keyboard.press('Enter');
  await expect(page.getByRole('dialog', { name: '2 de 200' })).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page.locator('picture-viewer')).toHaveCount(0);
});

test("the screen's button deletes the picture, and deleting the last one closes the viewer", async ({ page }) => {
  await openShowcase(page, 'viewer');
  await page.getByRole('button', { name: 'Two photos' }).click();
  await page.getByRole('button', { name: 'Delete' }).click();
  // The arrow is pressed while the question is open and must not change the picture behind it;
  // Photo 1 has to be the one that remains.
  await page.getByRole('button', { name: 'Sim' }).press('ArrowLeft');
  await page.getByRole('button', { name: 'Sim' }).click();
  await expect(page.getByRole('img', { name: 'Photo 1' })).toBeInViewport();
  await page.getByRole('button', { name: 'Delete' }).click();
  await page.getByRole('button', { name: 'Sim' }).click();
  await expect(page.locator('picture-viewer, picture-stage')).toHaveCount(0);
});

test('a tour is shown in a frame, and a broken picture is reported', async ({ page }) => {
  await openShowcase(page, 'viewer');
  await page.getByRole('button', { name: 'Tours' }).click();
  await expect(page.locator('iframe')).toHaveAttribute('src', /terms/);
  await page.getByRole('button', { name: 'Próximo' }).click();
  await expect(page.locator('iframe')).toHaveAttribute('src', /privacy/);
  // The third entry cannot be shown, and the viewer must say so in place of the frame.
  await page.getByRole('button', { name: 'Próximo' }).click();
  await expect(page.getByRole('alert')).toContainText('Não foi possível mostrar');
  await page.goBack();
  await expect(page.getByRole('dialog')).toHaveCount(0);
});
