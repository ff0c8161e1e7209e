/*
 * Selects rows by touch: a held finger starts the selection and taps extend it.
 */
import { expect, openShowcase, test } from '#e2e/showcase';

test('a long press starts a selection, and taps add to it', async ({ page }) => {
  await openShowcase(page, 'lists');
  const rows = page.getByRole('grid', { name: 'People', exact: true }).getByRole('row');
  await rows.nth(1).scrollIntoViewIfNeeded();
  const box = (await rows.nth(1).boundingBox())!;
  const point = { x: box.x + 150, y: box.y + box.height / 2 };

  // A Playwright tap lifts the finger at once. The DevTools protocol sends the start and the end
  // separately, so the finger can stay down until the row is selected.
  const touch = await page.context().newCDPSession(page);
  await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [point] });
  await expect(rows.nth(1)).toHaveAttribute('aria-selected', 'true');
  await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  await rows.nth(2).tap();
  await expect(page.getByText('2 de 10.000 selecionados')).toBeVisible();
  await page.getByRole('button', { name: 'Parar de selecionar' }).tap();
  // Outside a selection, the same tap makes the row current.
  await rows.nth(2).tap();
  await expect(rows.nth(2)).toHaveAttribute('aria-current', 'true');
});
