/*
 * Checks a chart by its accessible table and by the pixels of its canvas, since drawn shapes can't
 * be found as elements. The legend, the values and a click on a column are each tried in turn.
 */
import { expect, openShowcase, test } from '#e2e/showcase';

test('a chart is drawn, has a table for screen readers, reacts to clicks, and follows its values and its legend', async ({
  page,
}) => {
  await openShowcase(page, 'charts');
  const cash = page.getByRole('figure', { name: 'Cash flow' });
  await expect(cash.getByRole('row', { name: 'Fev' })).toHaveText(/-R\$\s6\.000,00\s*R\$\s41\.000,00/);
  const hasGreen = (): Promise<boolean> =>
    cash.locator('canvas').evaluate((canvas: HTMLCanvasElement) => {
      // Each 32-bit number holds one pixel, with its bytes in reverse order on common processors:
      // alpha, blue, green, red. Only fully opaque pixels of exactly this color match.
      const { data } = canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height);
      // The theme's color `--good`, as a pixel.
      return new Uint32Array(data.buffer).includes(0xff5f7a0b);
    });
  await expect.poll(hasGreen).toBe(true);
  await cash.getByRole('button', { name: 'Receitas' }).click();
  await expect.poll(hasGreen).toBe(false);
  await page.getByRole('button', { name: '× 25' }).click();
  // The table follows the new values: 6.000 × 25 = 150.000. The hidden series must stay hidden
  // through the redraw.
  await expect(cash.getByRole('row', { name: 'Fev' })).toContainText('150.000,00');
  await expect(cash.getByRole('button', { name: 'Receitas' })).toHaveAttribute('aria-pressed', 'false');
  await cash.getByRole('button', { name: 'Receitas' }).click();
  await expect.poll(hasGreen).toBe(true);

  await page.getByRole('figure', { name: 'Columns' }).click({ position: { x: 72, y: 200 } });
  await expect(page.locator('output')).toHaveText('Jan');
});
