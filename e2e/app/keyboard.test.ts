/*
 * Checks that keyboard users keep their place when a control vanishes, is disabled or is covered
 * by a notice, and that mouse users' focus is left alone. It also checks what a dialog hides from
 * screen readers, and that clicks outside a menu don't reach what lies below.
 */
import { addButton } from '#e2e/add-button';
import { pause } from '#e2e/presses';
import { expect, signIn, test } from '#e2e/product';
import { enter, openFeed } from '#e2e/networks/feed-steps';

test('keyboard focus stays in place when the focused control disappears', async ({ page, product }) => {
  await signIn(page, product);
  await page.locator('home-page').waitFor();
  await page.goto(`${product.address}/#/deals`);
  const search = page.getByRole('button', { name: 'Buscar', exact: true });

  // `press` focuses the button before it sends the key. The button then disappears, and without a
  // new target the focus would fall back to the document.
  await page.getByRole('button', { name: 'Remover Meus negócios' }).press('Enter');
  await expect(search).toBeFocused();
  await pause(page);
  await search.press('Enter');
  await expect(page.getByRole('searchbox')).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(search).toBeFocused();

  // For mouse users, the focus isn't moved.
  await search.click();
  await page.getByRole('button', { name: 'Voltar' }).click();
  await expect(search).toBeVisible();
  await expect(search).not.toBeFocused({ timeout: 1000 });
});

test('screen readers can read notices while a dialog is open', async ({ page, product }) => {
  await signIn(page, product);
  await page.locator('home-page').waitFor();
  // `getByRole` skips elements that are hidden from screen readers, so this locator finds the
  // notices only while they can be read out.
  const notices = page.getByRole('status').and(page.locator('app-notices'));
  await expect(notices).toBeAttached();
  await page.goto(`${product.address}/#/deals`);
  await page.getByRole('button', { name: 'Novo negócio' }).click();
  await page.getByRole('dialog').waitFor();
  // This also proves that the dialog really hides the rest of the page. Without it, the count of
  // notices below would say little.
  await expect(page.getByRole('button', { name: 'Novo negócio' }), 'what lies below is hidden from them').toHaveCount(
    0,
  );
  await expect(notices).toHaveCount(1);
});

test('keyboard focus returns after errors, after notices and when a button is disabled', async ({ page, product }) => {
  await enter(page, product, 'ana');
  await openFeed(page);
  const post = page.locator('post-content').first();
  await post.getByRole('button', { name: '0 comentário' }).click();
  const text = post.getByRole('textbox');
  const send = post.getByRole('button', { name: 'Enviar' });
  await text.fill('Aceita pet?');
  // The aborted request brings up a notice, whose button takes the focus. Once it is pressed, the
  // focus must return to the button that caused the error.
  await page.route('**/comment*', (route) => route.abort());
  await send.press('Enter');
  await page.locator('app-notices button').press('Enter');
  await expect(send).toBeFocused();
  await page.unroute('**/comment*');
  await send.press('Enter');
  await expect(post.locator('comment-item').last()).toContainText('Aceita pet?');
  // A disabled button can't be used by keyboard, so after a successful comment the focus has to
  // move on to the text field.
  await expect(send).toBeDisabled();
  await expect(text).toBeFocused();

  await page.locator('#menu-contacts').click();
  await addButton(page).click();
  await page.getByRole('menuitem', { name: 'Pessoa' }).click();
  await page.getByLabel('Tags', { exact: true }).click();
  await page.getByRole('option', { name: 'Nova tag' }).click();
  const tag = page.getByRole('dialog', { name: 'Nova tag' });
  await tag.getByRole('textbox').fill('VIP');
  // The name is already taken, so the dialog stays open with an error, and the focus must still be
  // on the button that was pressed.
  await tag.getByRole('button', { name: 'Criar' }).press('Enter');
  await expect(page.getByText('Esta tag já existe')).toBeVisible();
  await expect(tag.getByRole('button', { name: 'Criar' })).toBeFocused();
});

test('a double click outside a menu closes it and does nothing else', async ({ page, product }) => {
  await enter(page, product, 'ana');
  await openFeed(page);
  await page.locator('post-content').first().getByRole('button', { name: 'Opções da publicação' }).click();
  const menu = page.getByRole('menuitem').first();
  await expect(menu).toBeVisible();
  // The target is an entry of the side menu. If either click got through, it would open the
  // contacts and the feed would disappear.
  const below = (await page.locator('#menu-contacts').boundingBox())!;
  await page.mouse.dblclick(below.x + 20, below.y + below.height / 2, { delay: 60 });
  await expect(menu).toBeHidden();
  // A page change would take a moment. Without this wait, the next check could pass before the
  // feed is replaced.
  await page.waitForTimeout(500);
  await expect(page.locator('post-content').first()).toBeVisible();
});
