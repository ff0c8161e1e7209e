/*
 * Takes a user on a small screen from an empty chat to a first text and a first photo. The new
 * room is opened through the user search, as there is no row for it yet, and at the end the list
 * of chats must show what was sent last.
 */
import { addButton } from '#e2e/add-button';
import { expect, test } from '#e2e/product';
import { button, composer, lastMessage, openChats, PHOTO, roomRow, say } from './steps.ts';

test('a first chat on a phone works with emoji and a photo', async ({ page, product }) => {
  await openChats(page, product, 'bruno');
  await addButton(page).click();
  await page.locator('search-user input').fill('rafa');
  await page.locator('search-user').getByText('Rafael Antunes').click();
  await expect(page.getByText('Escreva a primeira mensagem.')).toBeVisible();
  await say(page, 'Oi, Rafael');

  await button(page, 'Emojis').click();
  const grin = page.locator('emoji-picker').getByRole('menuitem', { name: /😀/ }).first();
  await grin.click();
  await expect(composer(page)).toHaveValue('😀');
  // This emoji takes two units in a JavaScript string. One tap must remove both, or half a
  // character would be left and the box wouldn't be empty.
  await button(page, 'Apagar').click();
  await expect(composer(page)).toHaveValue('');

  await button(page, 'Anexar').click();
  // Waiting for the file chooser starts together with the click. If it started after the click,
  // the event could already be over.
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), button(page, 'Galeria').click()]);
  await chooser.setFiles(PHOTO);
  await button(page.locator('chat-multimedia'), 'Enviar').click();
  await expect(lastMessage(page).getByRole('img', { name: 'Sala.png' })).toBeVisible();

  await button(page, 'Fechar conversa').click();
  // The photo was sent without a text, so the row names its kind instead.
  await expect(roomRow(page, 'Rafael Antunes')).toContainText('Foto');
});
