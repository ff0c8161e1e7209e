/*
 * Sends a photo, a property and a contact from a single page, with no second user watching, and
 * looks at the last message after each of them. An item has to be confirmed there before the next
 * one is sent, because the same locator then moves on to the newer message.
 */
import { expect, test } from '#e2e/product';
import { openRoom } from './steps.ts';

const PIXEL = 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==';

test('a photo, a property, a contact and an emoji go to a colleague', async ({ page, product }) => {
  await openRoom(page, product, 'ana', 'Bruno Nakamura');
  // This is looked up anew at each use, so it follows the chat: first it finds the photo, then the
  // property, then the contact.
  const last = page.locator('view-message').last();
  // The file is handed straight to the input, so no file chooser opens. Its name matters, as the
  // image is later found by it.
  await page
    .locator('#upload-image')
    .setInputFiles({ name: 'Sala.png', mimeType: 'image/png', buffer: Buffer.from(PIXEL, 'base64') });
  await page.locator('chat-multimedia input').fill('A sala');
  // Enter goes to whatever has the focus, which is still the caption field that was just filled.
  await page.keyboard.press('Enter');
  await expect(last.getByRole('img', { name: 'Sala.png' })).toBeVisible();
  await expect(last).toContainText('A sala');

  await page.locator('chat-attachment').getByRole('button', { name: 'Imóveis' }).click();
  await page.getByRole('dialog').locator('property-item').first().click();
  await expect(last.locator('proposal-item')).toContainText('R$');

  await page.locator('chat-attachment').getByRole('button', { name: 'Contatos' }).click();
  await page.getByRole('dialog').locator('input').first().fill('Otávio');
  // The pattern wants the name at the very start of the text and a space after it, so it finds a
  // full name and not a text that merely mentions it.
  await page
    .getByRole('dialog')
    .getByText(/^Otávio /)
    .first()
    .click();
  await expect(last.locator('proposal-item')).toContainText('Otávio');

  await page.getByRole('button', { name: 'Emojis' }).click();
  await page.locator('emoji-picker').getByRole('menuitem', { name: /😀/ }).first().click();
  // Choosing an emoji puts it into the text box, where it stays as unsent text.
  await expect(page.locator('chat-compose textarea')).toHaveValue('😀');
});
