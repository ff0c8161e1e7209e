/*
 * Reads, answers and files e-mails on a narrow screen, where the list and the open e-mail take
 * turns. One test zooms a wide table with simulated fingers and answers it; the other follows the
 * filter of the list from opening an e-mail to archiving it.
 */
import { expect, test } from '#e2e/product';
import { choose, openMailbox, row, TABLE } from './mailbox.ts';
import { button } from './writing.ts';

test('a wide e-mail fits the screen, is zoomed with two fingers, answered to all and archived', async ({
  page,
  product,
}) => {
  await openMailbox(page, product);
  await row(page, TABLE).click();
  const view = page.locator('mail-view');
  const table = view.locator('email-body table');
  await expect(table).toBeInViewport({ ratio: 0.97 });
  const { y, width } = (await table.boundingBox())!;
  // Playwright itself has no gesture with two fingers, so the touches go through the DevTools
  // protocol, which needs a Chromium browser.
  const fingers = await page.context().newCDPSession(page);
  // Two points around x = 195: with 30 they are 60 pixels apart, with 120 they are 240, four times
  // as far.
  const apart = (by: number): { x: number; y: number }[] => [195 - by, 195 + by].map((x) => ({ x, y: y + 10 }));
  await fingers.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: apart(30) });
  for (const by of [60, 90, 120])
    await fingers.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: apart(by) });
  await fingers.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  await expect.poll(async () => (await table.boundingBox())!.width).toBeGreaterThan(2 * width);

  await button(view.locator('.answers'), 'Responder a todos').click();
  await expect(page.locator('send-email')).toContainText('plantao@horizonte.exemplo');
  await button(page.locator('send-email'), 'Enviar').click();
  await expect(page.locator('send-email')).toBeHidden();
  await choose(view, 'Arquivar');
  // Waits until the list is back; toBeHidden also passes for a row that is merely not drawn yet.
  await expect(page.locator('mail-item').first()).toBeVisible();
  await expect(row(page, TABLE)).toBeHidden();
});

test('the list keeps its filter until the open e-mail is moved', async ({ page, product }) => {
  await openMailbox(page, product);
  const rows = page.locator('mail-item');
  await expect(rows.first()).toBeVisible();
  await button(page, 'Filtrar').click();
  await page.locator('mail-filter').getByText('Não lido').click();
  await expect(page.locator('result-strip')).toBeVisible();
  // The second line of the row's text identifies the e-mail when the list returns.
  const first = (await rows.first().innerText()).split('\n')[1]!;
  await rows.first().click();
  await expect(page.locator('mail-view article')).toBeVisible();
  await button(page.locator('mail-view'), 'Voltar').click();
  await expect(rows.first()).toContainText(first);
  await expect(page.locator('result-strip')).toBeVisible();
  await rows.first().click();
  await choose(page.locator('mail-view'), 'Arquivar');
  // Going back kept the filter; archiving the e-mail ends it.
  await expect(page.locator('result-strip')).toBeHidden();
  await expect(rows.first()).toBeVisible();
});
