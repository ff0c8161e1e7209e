/*
 * Follows a phone user from the store links and the web manifest to the first start from the home
 * screen.
 */
import { startFromHomeScreen, useSettings } from '#e2e/installed-app';
import { expect, test } from '#e2e/product';

test('the app can be installed on a phone, starts with a welcome and keeps its stored records', async ({
  page,
  context,
  product,
}) => {
  await useSettings(context, { androidStoreUrl: 'https://loja.exemplo/kavori' });
  await page.goto(product.address);
  await expect(page.getByRole('link', { name: 'play-store' })).toHaveAttribute('href', 'https://loja.exemplo/kavori');
  await expect(page.getByRole('link', { name: 'apple-store' })).toHaveCount(0);

  const { errors, data } = await (await context.newCDPSession(page)).send('Page.getAppManifest');
  expect(errors).toEqual([]);
  const { display, icons } = JSON.parse(data!) as { display: string; icons: { src: string; sizes: string }[] };
  expect(display).toBe('standalone');
  for (const { src, sizes } of icons) {
    // Decoding the image gives its real size in pixels, which must equal the manifest's text, such
    // as "192x192". An icon that declares several sizes would fail.
    const size = await page.evaluate(async (address) => {
      const { width, height } = await createImageBitmap(await (await fetch(address)).blob());
      return `${width}x${height}`;
    }, src);
    expect(size).toBe(sizes);
  }

  await startFromHomeScreen(context);
  // Init scripts run before a page's own scripts, but only in documents loaded later, so this must
  // precede `newPage`. The replaced `persist` leaves a mark on the root element and returns true.
  // `navigator.storage` exists only in secure contexts, hence the condition.
  await context.addInitScript(() => {
    if (isSecureContext)
      navigator.storage.persist = async () => !!(document.documentElement.dataset['stores'] = 'kept');
  });
  const app = await context.newPage();
  await app.goto(product.address);
  await expect(app.locator('introduction-page')).toBeVisible();
  await expect(app.locator('html')).toHaveAttribute('data-stores', 'kept');
});
