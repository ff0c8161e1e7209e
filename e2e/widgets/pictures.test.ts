/*
 * Covers choosing, turning, cropping, refusing and removing pictures, the plain file box, and
 * printing. The photo is made in the browser with two known colors, and after each edit the colors
 * at the edges of the result tell which way up it is and what was cut off. Printing is checked by
 * counting the pages of the PDF.
 */
import type { Page } from '@playwright/test';
import { expect, openShowcase, test } from '#e2e/showcase';

/**
 * A photo as phones store it: rotated, with an EXIF orientation. Upright, its upper half is red and its lower half
 * blue.
 */
async function sidewaysPhoto(page: Page): Promise<{ name: string; mimeType: string; buffer: Buffer }> {
  const stored = await page.evaluate(async () => {
    const canvas = new OffscreenCanvas(400, 300);
    const context = canvas.getContext('2d')!;
    // As stored, the left half is red and the right half blue; the orientation turns left into
    // top.
    for (const [color, left] of [
      ['red', 0],
      ['blue', 200],
    ] as const) {
      context.fillStyle = color;
      context.fillRect(left, 0, 200, 300);
    }
    // Spread into a plain array, because evaluate hands its result over in serialized form.
    return [...new Uint8Array(await (await canvas.convertToBlob({ type: 'image/jpeg' })).arrayBuffer())];
  });
  const jpeg = Buffer.from(stored);
  const note = Buffer.from('ffe100224578696600004d4d002a00000008000101120003000000010006000000000000', 'hex');
  // The note goes directly behind the first two bytes, the marker that starts every JPEG; the rest
  // follows unchanged.
  return {
    name: 'IMG_0001.jpg',
    mimeType: 'image/jpeg',
    buffer: Buffer.concat([jpeg.subarray(0, 2), note, jpeg.subarray(2)]),
  };
}

/** The colors at the edges of a picture: top, right, bottom, left. */
function edges(page: Page, picture: string): Promise<string> {
  return page.locator(picture).evaluate(async (image: HTMLImageElement) => {
    // Until the image is decoded, its natural size may still be 0 and there may be nothing to
    // draw.
    await image.decode();
    const { naturalWidth: width, naturalHeight: height } = image;
    const context = new OffscreenCanvas(width, height).getContext('2d')!;
    context.drawImage(image, 0, 0);
    const at = (x: number, y: number): string => {
      const [red = 0, , blue = 0] = context.getImageData(
        Math.min(width - 1, x * width),
        Math.min(height - 1, y * height),
        1,
        1,
      ).data;
      // Thresholds instead of exact values, since JPEG compression shifts colors a little.
      return red > 200 ? 'red' : blue > 200 ? 'blue' : 'other';
    };
    // The points lie at 0.4, not in the middle, to keep clear of the border between the halves. In
    // a square of 300 the right one is at 294, 120, within the upper half.
    return [at(0.4, 0.02), at(0.98, 0.4), at(0.4, 0.98), at(0.02, 0.4)].join(' ');
  });
}

test('a phone photo is chosen, turned, cropped and removed again', async ({ page }) => {
  await openShowcase(page, 'pictures');
  const chooser = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: 'Adicionar uma imagem' }).click();
  const photo = await sidewaysPhoto(page);
  await (await chooser).setFiles(photo);
  await page.getByRole('button', { name: 'Usar imagem' }).click();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  // Upright, only the bottom is blue; the left and right points lie above the middle and so are
  // red.
  expect(await edges(page, '.avatar img')).toBe('red red blue red');

  await page.locator('.avatar button').click();
  const again = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: 'Enviar outra foto' }).click();
  await (await again).setFiles(photo);
  // Turning right brings the red upper half to the right side, which is why the crop below must
  // come out red at all four edges.
  await page.getByRole('button', { name: 'Girar para a direita' }).click();
  // By keyboard: zoom in, and move until only the right half is inside the frame.
  await page.getByRole('group', { name: 'Parte da imagem que fica' }).focus();
  for (let i = 0; i < 8; i++) await page.keyboard.press('+');
  for (let i = 0; i < 20; i++) await page.keyboard.press('ArrowLeft');
  await page.getByRole('button', { name: 'Usar imagem' }).click();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  expect(await edges(page, '.avatar img')).toBe('red red red red');

  await page.locator('.avatar button').click();
  await page.getByRole('button', { name: 'Remover a foto' }).click();
  await expect(page.getByRole('button', { name: 'Adicionar uma imagem' })).toBeVisible();
});

test('a file that is no picture is refused with a message, and a file box takes all files', async ({ page }) => {
  await openShowcase(page, 'pictures');
  await page.getByRole('button', { name: 'Trocar a imagem' }).click();
  // Name and type both claim a JPEG, so only the content can give the file away.
  await page
    .locator('image-cropper-modal input[type=file]')
    .setInputFiles({ name: 'contrato.jpg', mimeType: 'image/jpeg', buffer: Buffer.from('no picture') });
  await expect(page.getByRole('alert')).toContainText('não é uma imagem');
  await page.keyboard.press('Escape');

  // Each file contains its own name, hence the sizes 6 and 8 in the list.
  const texts = ['um.txt', 'dois.txt'].map((name) => ({ name, mimeType: 'text/plain', buffer: Buffer.from(name) }));
  await page.getByLabel('Escolha um arquivo').first().setInputFiles(texts);
  await expect(page.locator('.files li')).toHaveText(['um.txt · text/plain · 6', 'dois.txt · text/plain · 8']);
});

test('a long page is printed completely, without the app around it', async ({ page }) => {
  await openShowcase(page, 'pictures');
  // The word boundary keeps the /Pages nodes of the PDF out of the count. Latin1 turns each byte
  // into one character, so binary parts do no harm to the search.
  const pages = async (): Promise<number> =>
    (await page.pdf({ preferCSSPageSize: true })).toString('latin1').match(/\/Type\s*\/Page\b/g)!.length;
  expect(await pages()).toBe(1);
  await page.locator('pictures-showcase').evaluate((content) => {
    for (let i = 0; i < 100; i++)
      content.append(Object.assign(document.createElement('p'), { textContent: `Linha ${i}` }));
  });
  expect(await pages()).toBeGreaterThan(3);
  // The marks set for printing must be gone afterwards, or the screen would keep them.
  await expect(page.locator('[data-print], [data-print-away]')).toHaveCount(0);
});
