/*
 * Plays a partnership between two agencies: one user proposes it from the property's page, and the
 * owner accepts it in the chat. Both pages stay open, so each step on one side is checked on the
 * other. The order matters, because the proposal must be seen as open by both before it is
 * accepted, and the result messages are used again at the end to open the property.
 */
import { expect, test } from '#e2e/product';
import { propertyRecords } from '#local/properties/property-records';
import { button, composer, lastMessage, openChats, openRoom, roomRow } from './steps.ts';

test("a partner's proposal is accepted in the chat, and both see the result", async ({ page, product, elsewhere }) => {
  const owner = await elsewhere();
  await Promise.all([openChats(page, product, 'ana'), openChats(owner, product, 'diego')]);
  // The code is looked up in the records of the owner's agency and not written down here. If no
  // property matched, this line would throw at once.
  const { code } = propertyRecords(product.services)
    .all('vale-grande')
    .find(({ neighborhood }) => neighborhood === 'Sion')!;
  // The address names the agency besides the code, since the code alone could mean a property of
  // either one.
  await page.goto(`${product.address}/#/properties/${code}/vale-grande`);
  await button(page, 'Propor parceria').click();
  // The property waits above the text box until the message is sent, so both leave together.
  await expect(page.locator('chat-compose proposal-item')).toContainText('Sion');
  await composer(page).fill('Tenho uma cliente para este.');
  await composer(page).press('Enter');

  // A page that was opened for one room stays with it.
  await roomRow(page, 'Bruno Nakamura').click();

  await expect(roomRow(owner, 'Ana Martins')).toContainText('Imóvel');
  await openRoom(owner, 'Ana Martins');
  // The text picks out this proposal even if the room holds others.
  const proposal = { hasText: 'Tenho uma cliente para este.' };
  // Who made the proposal gets no button to accept it. This has to be checked while it is still
  // open, because afterwards the button is gone for the owner as well.
  await expect(page.locator('proposal-message', proposal)).not.toContainText('Aceitar');
  await button(owner.locator('proposal-message', proposal), 'Aceitar').click();
  // The result arrives as a new message on both sides. The pattern allows any white space, or
  // none, between the status and the neighborhood.
  for (const one of [page, owner]) await expect(lastMessage(one)).toContainText(/Proposta aceita\s*Sion/);
  await expect(owner.locator('proposal-message', proposal)).not.toContainText('Aceitar');

  // A partner's contact is copied into the user's own agency.
  await button(page.locator('chat-attachment'), 'Contatos').click();
  await page.getByRole('dialog').locator('input').first().fill('Helena');
  await page.getByRole('dialog').getByText('Helena Prado').first().click();
  await button(lastMessage(owner), 'Adicionar aos contatos').click();
  await expect(lastMessage(owner)).toContainText('Contato adicionado');

  // Both agencies have a property with this code. Each user must see the right one.
  for (const one of [page, owner]) {
    await one.locator('proposal-result').last().getByRole('button').click();
    await expect(one.locator('property-details').last()).toContainText('Rua Grão Mogol');
  }
  await expect(page.locator('network-proposal').last()).toContainText('Parceria aceita');
});
