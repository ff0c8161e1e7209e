import { expect, test } from '#e2e/product';
import { button, lastMessage, openChats, openRoom } from './steps.ts';

test("a partner's proposal is accepted in the chat, and both see the result", async ({ page, product, elsewhere }) => {
  const partner = await elsewhere();
  await Promise.all([openChats(page, product, 'ana'), openChats(partner, product, 'diego')]);
  await Promise.all([openRoom(page, 'Diego Vale'), openRoom(partner, 'Ana Martins')]);
  const proposal = page.locator('proposal-message', { hasText: 'Professor universitário' });
  await button(proposal, 'Aceitar').click();
  for (const one of [page, partner]) await expect(lastMessage(one)).toContainText(/Proposta aceita\s*Perdizes/);
  await expect(button(proposal, 'Aceitar')).toBeHidden();

  // A partner's contact becomes one's own by a copy.
  await button(page.locator('chat-attachment'), 'Contatos').click();
  await page.getByRole('dialog').locator('input').first().fill('Helena');
  await page.getByRole('dialog').getByText('Helena Prado').first().click();
  await button(lastMessage(partner), 'Adicionar aos contatos').click();
  await expect(lastMessage(partner)).toContainText('Contato adicionado');

  for (const one of [page, partner]) {
    await one.locator('proposal-result').last().getByRole('button').click();
    await expect(one.locator('property-details')).toContainText('Perdizes');
  }
});
