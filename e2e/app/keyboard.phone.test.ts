/*
 * Sends a comment from a phone and checks where the focus goes afterwards.
 */
import { enter, openFeed } from '#e2e/networks/feed-steps';
import { expect, test } from '#e2e/product';

test('on a phone, the keyboard opens only when the user taps a field', async ({ page, product }) => {
  await enter(page, product, 'ana');
  await page.getByRole('button', { name: 'Menu' }).tap();
  await openFeed(page);
  const post = page.locator('post-content').first();
  await post.getByRole('button', { name: '0 comentário' }).tap();
  await post.getByRole('textbox').fill('Aceita pet?');
  await post.getByRole('button', { name: 'Enviar' }).press('Enter');
  await expect(post.locator('comment-item').last()).toContainText('Aceita pet?');
  // The focus must rest on the page itself. If it went back to the text field, the keyboard could
  // open without a tap.
  await expect(page.locator('.page:not(.below)')).toBeFocused();
});
