/*
 * Drives the map showcase in a real browser: choosing markers, drawing an area, placing a pin,
 * reporting the center and loading tiles. Every test opens the showcase itself, acts by mouse or
 * keyboard, and reads the result from the page, mostly from labelled outputs beside the map.
 * Listeners and settings are put in place before the page opens, so that they cover its loading
 * too.
 */
import { useSettings } from '#e2e/installed-app';
import { expect, openShowcase, test } from '#e2e/showcase';

test('markers are chosen, those of one building together, and 10,000 form clusters', async ({ page, baseURL }) => {
  const asked = new Set<string>();
  // Registered before the page opens, so that the requests of its loading are recorded as well.
  // The set keeps each origin once.
  page.on('request', (request) => asked.add(new URL(request.url()).origin));
  await openShowcase(page, 'map');
  const map = page.locator('map-view').first();
  await map.getByRole('button', { name: 'Home 26' }).press('Enter');
  await expect(page.getByLabel('Chosen')).toHaveText('Home 26');
  await expect(map.getByRole('button', { name: 'Home 26' })).toHaveAttribute('aria-current', 'true');
  await map.getByRole('button', { name: '3 nesta região' }).click();
  await expect(page.getByLabel('Chosen')).toHaveText('Home 0, Home 1, Home 2');

  await page.getByRole('button', { name: '10000 markers' }).click();
  // Three or more digits, so only clusters of at least 100 markers match, not the group of 3
  // above.
  const large = map.getByRole('button', { name: /^\d{3,} nesta região/ });
  await expect(large.first()).toBeAttached();
  expect(await map.locator('.custom_marker').count()).toBeLessThan(150);
  await large.first().press('Enter');
  // Polled, because count() does not wait for the map to redraw after Enter.
  await expect.poll(() => large.count()).toBeLessThan(10);
  // Exactly one origin may have been asked, which also means that baseURL must be written without
  // a path or a final slash.
  expect([...asked]).toEqual([baseURL]);
});

test('an area is drawn with one line; a very short line and Escape draw none', async ({ page }) => {
  await openShowcase(page, 'map');
  await page.getByRole('button', { name: 'Draw' }).click();
  // Press and release at the same point make a line without length.
  await page.locator('map-sketch').click();
  await page.keyboard.press('Escape');
  await expect(page.locator('map-sketch')).toHaveCount(0);
  await expect(page.getByLabel('Area')).toBeEmpty();

  await page.getByRole('button', { name: 'Draw' }).click();
  // This position counts from the corner of the sketch, while the moves below count from that of
  // the window. Start, turn and end give the 3 corners.
  await page.locator('map-sketch').hover({ position: { x: 300, y: 100 } });
  await page.mouse.down();
  await page.mouse.move(900, 180);
  await page.mouse.move(700, 400);
  await page.mouse.up();
  await expect(page.getByLabel('Area')).toHaveText('3 corners');
  await expect(page.locator('.drawn-area')).toBeVisible();
});

test('a postal code sets the pin, which is then dragged and moved by keys', async ({ page }) => {
  await openShowcase(page, 'map');
  const section = page.getByRole('region', { name: 'Dragged pin' });
  await section.getByRole('button', { name: 'Find 05433-000' }).click();
  await expect(section).toContainText('Rua Girassol -23.5565 -46.6905');
  const pin = section.getByRole('button', { name: 'Posição' });
  await pin.press('ArrowRight');
  // One key press moves the pin east by 0.0004 degrees: -46.6905 becomes -46.6901.
  await expect(section.locator('output')).toContainText('-46.6901');

  const { x, y } = (await pin.boundingBox())!;
  await pin.hover();
  await page.mouse.down();
  await page.mouse.move(x + 120, y + 20, { steps: 3 });
  await page.mouse.up();
  await expect(section.locator('output')).toContainText('-46.68');
});

test('a map reports its center only after the user has moved it', async ({ page, context }) => {
  await openShowcase(page, 'map');
  const section = page.getByRole('region', { name: 'Fixed pin' });
  await section.getByRole('button', { name: 'Mostrar o mapa' }).click();
  await section.getByRole('application').hover();
  await expect(section.locator('.marker')).toBeVisible();
  // Without Ctrl the wheel only brings up the hint; the output stays empty because the map has not
  // moved.
  await page.mouse.wheel(0, -100);
  await expect(section.getByText('Segure Ctrl')).toBeVisible();
  await expect(section.locator('output')).toHaveText('');

  // An empty list grants nothing, so locating fails with the message until the permission is given
  // below.
  await context.grantPermissions([]);
  await section.getByRole('button', { name: 'Minha localização' }).click();
  await expect(page.getByText('Não foi possível encontrar sua localização')).toBeVisible();
  await context.grantPermissions(['geolocation']);
  await context.setGeolocation({ latitude: -22.9, longitude: -43.2 });
  await section.getByRole('button', { name: 'Minha localização' }).click();
  await expect(section.locator('output')).toHaveText('-22.9 -43.2');
  await section.getByRole('application').press('ArrowRight');
  await expect(section.locator('output')).toContainText('-43.1995');
});

test('tiles come from the address in the settings, with their attribution', async ({ page, context }) => {
  // The placeholders stand in the query, so every tile loads the same local image while its
  // address still shows the numbers filled in.
  await useSettings(context, { mapTilesUrl: 'assets/images/logo.png?{z}/{x}/{y}' });
  await openShowcase(page, 'map');
  const map = page.locator('map-view').first();
  await expect(map.locator('img.leaflet-tile-loaded').first()).toHaveAttribute('src', /\?\d+\/\d+\/\d+$/);
  await expect(map.getByRole('link', { name: 'OpenStreetMap' })).toBeVisible();
});
