/*
 * Lets two users chat at the same time, each in a page of their own, and checks on one side what
 * the other side does. The first test sends messages of several kinds and follows them from sent
 * to seen. The second works on a long chat, where the number of loaded messages, the scroll
 * position and the unsent text must survive new messages and a change of room. Both sides must be
 * signed in before the first message, or there would be nobody to receive it live.
 */
import { expect, test } from '#e2e/product';
import { button, composer, lastMessage, openChats, openRoom, PHOTO, roomRow, say } from './steps.ts';

test('colleagues chat with a photo, a PDF, a property and a contact, and see which messages were seen', async ({
  page,
  product,
  elsewhere,
}) => {
  const other = await elsewhere();
  await Promise.all([openChats(page, product, 'ana'), openChats(other, product, 'bruno')]);
  await openRoom(page, 'Bruno Nakamura');
  // Locators are resolved at each use, so these two always mean the newest message at that moment,
  // not the one that was last when they were made.
  const [sent, received] = [lastMessage(page), lastMessage(other)];
  const badge = other.locator('#menu-crewTalk .badge');
  // Starting from 2, the new message raises the badge to 3, and opening its room brings it back to
  // 2.
  await expect(badge).toHaveText('2');
  await expect(page.locator('chat header .active')).toHaveText('online');

  // The text looks like it holds a tag. Were it treated as markup, the middle would vanish from
  // the row or the message.
  await composer(page).fill('a<b e c>d');
  await composer(page).press('Enter');
  await expect(composer(page)).toHaveValue('');
  await expect(roomRow(other, 'Ana Martins')).toContainText('a<b e c>d');
  await expect(badge).toHaveText('3');
  // Checked before the other user opens the room, because from then on the message counts as seen.
  await expect(sent.getByRole('img', { name: 'Enviada' })).toBeVisible();
  await openRoom(other, 'Ana Martins');
  await expect(received).toContainText('a<b e c>d');
  await expect(sent.locator('.message-seen')).toBeVisible();
  await expect(badge).toHaveText('2');

  await page.locator('#upload-image').setInputFiles(PHOTO);
  await page.locator('chat-multimedia input').fill('A sala');
  await page.keyboard.press('Enter');
  await received.getByRole('img', { name: 'Sala.png' }).click();
  await expect(other.locator('chat-multimedia img')).toBeVisible();
  await button(other.locator('chat-multimedia'), 'Voltar').click();

  const pdf = { name: 'Ficha.pdf', mimeType: 'application/pdf', buffer: Buffer.from('%PDF-1.4') };
  // The text is typed first and goes along with the document, so the box must be empty afterwards
  // although nobody pressed Enter.
  await composer(page).fill('A ficha dele');
  await page.locator('#upload-document').setInputFiles(pdf);
  await expect(button(received, 'Ficha.pdf')).toBeEnabled();
  await expect(received).toContainText('A ficha dele');
  await expect(composer(page)).toHaveValue('');

  await button(page.locator('chat-attachment'), 'Imóveis').click();
  await page.getByRole('dialog').locator('property-item').first().click();
  await button(page.getByRole('dialog'), 'Confirmar').click();
  await expect(received.locator('property-message')).toContainText('R$');

  await button(page.locator('chat-attachment'), 'Contatos').click();
  await page.getByRole('dialog').locator('input').first().fill('Helena');
  await page.getByRole('dialog').getByText('Helena Prado').first().click();
  await button(received, 'Helena Prado').click();
  await expect(other.getByRole('heading', { name: 'Helena Prado' })).toBeVisible();
  // Closing the page ends the colleague's presence, and the header changes from "online" to the
  // time last seen. It has to be the last step, as the checks on received need that page.
  await other.close();
  await expect(page.locator('chat header')).toContainText('Visto por último');
});

test('a long chat loads older messages, keeps its scroll position for new ones, and can be searched', async ({
  page,
  product,
  elsewhere,
}) => {
  const other = await elsewhere();
  await Promise.all([openChats(page, product, 'ana'), openChats(other, product, 'rafael')]);
  await Promise.all([openRoom(page, 'Rafael Antunes'), openRoom(other, 'Ana Martins')]);
  const messages = page.locator('view-message');
  await expect(messages).toHaveCount(100);
  await page.getByRole('log').evaluate((area) => (area.scrollTop = 0));
  // The chat opens with its newest 100 messages. Scrolling to the top adds the 23 older ones,
  // which makes 123.
  await expect(messages).toHaveCount(123);
  // Counting from zero, number 23 is the message that was first before the older ones were put
  // above it. It must still be in view, or the reader would have lost the place.
  await expect(messages.nth(23)).toBeInViewport();

  await composer(page).fill('Ainda escrevendo');
  const place = await messages.nth(23).boundingBox();
  await say(other, 'O chaveiro foi pago.');
  await expect(messages).toHaveCount(124);
  // The position is compared exactly: a message that arrives at the bottom may not move what is
  // being read by even a pixel.
  expect(await messages.nth(23).boundingBox()).toEqual(place);
  await button(page, 'Ir para a última mensagem').click();
  await expect(lastMessage(page)).toBeInViewport();
  await say(other, 'Obrigado!');
  // Back at the end the chat holds 100 messages again, although 123 and the 2 new ones make 125.
  // Scrolling up once more brings all 125.
  await expect(messages).toHaveCount(100);
  await page.getByRole('log').evaluate((area) => (area.scrollTop = 0));
  await expect(messages).toHaveCount(125);

  await button(page, 'Opções da conversa').click();
  await page.getByRole('option', { name: 'Buscar' }).click();
  await page.locator('room-search input').fill('CHAVEIRO');
  // The search ignores case: the capitals find the word as it was written in the chat.
  await expect(page.locator('room-search')).toContainText('1 de 9');
  await button(page, 'Resultado anterior').click();
  // The hits are counted backward through the chat, so going to the previous one raises the number
  // from 1 to 2.
  await expect(page.locator('room-search')).toContainText('2 de 9');
  await expect(page.locator('.highlight-select')).toBeInViewport();

  await openRoom(page, 'Sofia Camargo');
  // Unsent text belongs to its room. It must not turn up here, and must be back when the first
  // room is opened again.
  await expect(composer(page)).toHaveValue('');
  await button(lastMessage(page), 'Aceitar').click();
  await expect(lastMessage(page)).toContainText('Solicitação de contato aceita');
  await openRoom(page, 'Rafael Antunes');
  await expect(composer(page)).toHaveValue('Ainda escrevendo');
});
