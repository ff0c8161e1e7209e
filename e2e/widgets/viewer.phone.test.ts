/*
 * Drives the picture viewer with simulated fingers: down to close, sideways for the next picture,
 * two apart to zoom. Touches are sent through the browser's debugging protocol, which is why these
 * tests need Chromium.
 */
import { expect, openShowcase, test } from '#e2e/showcase';

test('a swipe changes the picture, two fingers zoom, and a swipe down closes the viewer', async ({ page }) => {
  await openShowcase(page, 'viewer');
  const touch = await page.context().newCDPSession(page);
  // Eleven steps: the first puts the fingers down, the others move them. Each keeps its id
  // throughout, and the empty list at the end lifts them all.
  const stroke = async (fingers: (step: number) => { x: number; y: number }[]): Promise<void> => {
    for (let step = 0; step <= 10; step++) {
      const touchPoints = fingers(step).map((point, id) => ({ ...point, id }));
      await touch.send('Input.dispatchTouchEvent', { type: step ? 'touchMove' : 'touchStart', touchPoints });
    }
    await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  };
  await page.getByRole('button', { name: '200 photos' }).click();
  await expect(page.getByRole('img', { name: 'Photo 2', exact: true })).toBeInViewport();
  await stroke((step) => [{ x: 190, y: 300 + step * 45 }]);
  await expect(page.getByRole('dialog')).toHaveCount(0);

  // So soon after a swipe, the browser would treat a tap as its end.
  await page.getByRole('button', { name: '200 photos' }).click();
  await expect(page.getByRole('img', { name: 'Photo 2', exact: true })).toBeInViewport();
  await stroke((step) => [{ x: 360 - step * 33, y: 400 }]);
  await expect(page.getByRole('dialog', { name: '3 de 200' })).toBeVisible();
  await expect(page.getByRole('img', { name: 'Photo 3' })).toBeInViewport({ ratio: 1 });
  // The fingers start 60 pixels apart and end 260 apart, around the same center.
  await stroke((step) => [-1, 1].map((side) => ({ x: 195 + side * (30 + step * 10), y: 420 })));
  await expect(page.locator('.pswp--zoomed-in')).toBeVisible();
});
