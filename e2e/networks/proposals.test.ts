/*
 * Follows one proposal between two users, each on a page of their own. Ana opens a partner's
 * property, looks at the partner's agency and sends the proposal through the chat, where Diego
 * accepts it. Back on the property, the card shows first the pending and then the accepted state,
 * so the order of the steps matters.
 */
import { expect, test } from '#e2e/product';
import { enter, openFeed } from './feed-steps.ts';

test("a partnership is proposed on a partner's property, and its card shows the answer", async ({
  page,
  product,
  elsewhere,
}) => {
  const partner = await elsewhere();
  await Promise.all([enter(page, product, 'ana'), enter(partner, product, 'diego')]);
  await openFeed(page);
  const property = page.locator('available-properties property-item').filter({ hasText: 'Savassi' });
  const card = page.locator('network-proposal');
  await property.click();

  await card.getByRole('button', { name: 'Ver página do parceiro' }).click();
  const agency = page.locator('page-real-estate');
  await expect(agency.locator('real-estate-users')).toContainText('Diego Vale');
  await expect(agency.getByRole('button', { name: 'Ações' })).toBeHidden();
  await agency.getByRole('button', { name: 'Voltar' }).click();
  await expect(agency).toBeHidden();

  await card.getByRole('button', { name: 'Propor parceria' }).click();
  const composer = page.locator('chat-compose');
  await expect(composer).toContainText('Savassi');
  await expect(composer.getByRole('textbox')).toHaveValue(/Tenho um cliente/);
  // The composer opens with the property and a text already filled in, so it can be sent without
  // typing.
  await composer.getByRole('button', { name: 'Enviar', exact: true }).click();
  await expect(page.locator('proposal-message').filter({ hasText: 'Savassi' })).toBeVisible();
  await page.goBack();
  // Going back from the chat leads to the property again. The disabled button keeps Ana from
  // proposing twice while an answer is due.
  await expect(card.getByRole('button', { name: 'Proposta pendente' })).toBeDisabled();

  await partner.locator('#menu-crewTalk').click();
  await partner.locator('chats-list').getByText('Ana Martins').click();
  await partner
    .locator('proposal-message')
    .filter({ hasText: 'Savassi' })
    .getByRole('button', { name: 'Aceitar' })
    .click();
  await expect(partner.locator('proposal-result').filter({ hasText: 'Savassi' })).toBeVisible();

  // Closes the property and opens it again, so that the card is read afresh after Diego's answer.
  await page.goBack();
  await expect(card).toBeHidden();
  await property.click();
  await expect(card).toContainText('Parceria aceita');
  await expect(card.locator('.button')).toBeHidden();
  await expect(page.locator('property-details')).toContainText('Rua Pernambuco, 1000');
});
