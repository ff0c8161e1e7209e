/*
 * Plays the installed app by faking its native bridge, then adds pictures in three places: as an
 * avatar, in a file box and through a picker with several files. Each file chooser is awaited from
 * before the click that opens it, since the event could otherwise be missed.
 */
import { expect, openShowcase, test } from '#e2e/showcase';

const PHOTO = {
  name: 'foto.gif',
  mimeType: 'image/gif',
  buffer: Buffer.from('R0lGODlhAQABAIAAAP8AAP///yH5BAAAAAAALAAAAAABAAEAAAICRAEAOw==', 'base64'),
};

test('the installed app takes photos with the camera and picks them from the library', async ({ page }) => {
  // Runs before the page's own scripts, so it must be registered before the showcase opens.
  await page.addInitScript(() => Object.assign(window, { Capacitor: { isNativePlatform: () => true } }));
  await openShowcase(page, 'pictures');

  await page.getByRole('button', { name: 'Adicionar uma imagem' }).click();
  let chooser = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: 'Tirar uma foto' }).click();
  await (await chooser).setFiles(PHOTO);
  await expect(page.locator('.avatar img')).toHaveAttribute('src', /^data:image\/jpeg;base64,/);
  await page.locator('.avatar button').click();
  await page.getByRole('button', { name: 'Remover a foto' }).click();
  await expect(page.getByRole('button', { name: 'Adicionar uma imagem' })).toBeVisible();

  await page.locator('.any').getByRole('button').click();
  chooser = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: 'Tirar uma foto' }).click();
  await (await chooser).setFiles(PHOTO);
  // The GIF comes out as a JPEG under a new name with 13 digits.
  await expect(page.locator('.files li')).toHaveText([/^image_\d{13} · image\/jpeg · \d+$/]);

  chooser = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: 'Open' }).click();
  await (await chooser).setFiles([PHOTO, { ...PHOTO, name: 'sala.gif' }, { ...PHOTO, name: 'cozinha.gif' }]);
  await page.getByRole('checkbox', { name: 'sala.gif' }).click();
  await page.getByRole('checkbox', { name: 'cozinha.gif' }).click();
  // The second click on sala.gif undoes the first, so only cozinha.gif ends up changed and one
  // photo is counted.
  await page.getByRole('checkbox', { name: 'sala.gif' }).click();
  await page.getByRole('button', { name: 'Avançar' }).click();
  await expect(page.locator('.photos')).toHaveText('1');
});
