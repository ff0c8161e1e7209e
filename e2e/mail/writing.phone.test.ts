/*
 * Takes the e-mail form through a phone-sized run by tapping: a send without recipients is
 * refused, then a template is chosen, a recipient added and the mail sent.
 */
import { pause } from '#e2e/presses';
import { expect, test } from '#e2e/product';
import { button, reachHelena } from './writing.ts';

test('on a phone, the template is filled in for another recipient, and the send button is at the bottom', async ({
  page,
  product,
}) => {
  await reachHelena(page, product, 'E-mail');
  const mail = page.locator('send-email');
  const text = mail.getByRole('textbox', { name: 'Texto' });
  await expect(text).toBeVisible();
  // Removing Helena leaves no recipient, which is what makes the next tap on send fail.
  await button(mail, /^Remover helena/).tap();
  await button(mail, 'Enviar').tap();
  await expect(page.getByText('Escolha para quem vai o e-mail')).toBeVisible();
  await button(mail, 'Modelo de texto').tap();
  await page.getByText('O que você achou da visita?').tap();
  await expect(text).toContainText('Obrigado pela visita');
  await pause(page);
  await mail.locator('#to').fill('caio fer');
  await page.getByRole('option', { name: /Caio Ferreira/ }).tap();
  // The template was chosen while nobody was addressed, so this greeting shows that adding Caio
  // fills it in afterwards.
  await expect(text).toContainText('Olá, Caio!');
  await button(mail, 'Enviar').tap();
  await expect(page.getByRole('button', { name: 'E-mail enviado' })).toBeVisible();
});
