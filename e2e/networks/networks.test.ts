/*
 * Takes networks through three walks: founding one and inviting an outsider, answering and
 * withdrawing requests, and managing one as its owner. The steps act on the pages through the
 * shared helpers, while `stored` reads the product's own record, so a change that shows on the
 * page but isn't saved still fails. The first walk keeps two users' pages open side by side, and
 * what one does has to reach the other without a reload. Steps within a walk build on one another,
 * but the product is started anew for each walk.
 */
import { expect, test } from '#e2e/product';
import {
  answer,
  button,
  card,
  feedTitle,
  item,
  loseNextWrite,
  openNetworks,
  stored,
  useMenu,
} from './network-steps.ts';

test('a network is created, a user of another agency accepts the invitation and sees its posts', async ({
  page,
  product,
  elsewhere,
}) => {
  const diego = await elsewhere();
  await Promise.all([openNetworks(page, product), openNetworks(diego, product, 'diego')]);

  await button(page, 'Adicionar rede').click();
  await page.getByRole('tab', { name: 'Criar rede' }).click();
  const wizard = page.locator('network-wizard');
  await wizard.getByLabel('Nome').fill('Zona Oeste');
  await button(wizard, 'Próximo').click();
  await wizard.getByLabel('E-mail', { exact: true }).fill('oeste@serraazul.exemplo');
  await button(wizard, 'Próximo').click();

  // The whole agency takes part until somebody is chosen.
  const everybody = wizard.getByRole('checkbox', { name: 'Todos os usuários' });
  await expect(everybody).toBeChecked();
  await wizard.getByRole('checkbox', { name: /Bruno/ }).click();
  await expect(everybody).not.toBeChecked();

  await wizard.getByLabel('E-mail de um usuário').fill('diego@kavori.local');
  // The address is typed but its owner isn't invited yet, so this click must not create the
  // network. The wizard stays open and asks for the invitation, which would otherwise be lost
  // unnoticed.
  await button(wizard, 'Criar rede').click();
  await expect(wizard.getByText('Convide a pessoa do e-mail digitado')).toBeVisible();
  await wizard.getByRole('button', { name: /Diego Vale.*Convidar/ }).click();
  await expect(button(wizard, 'Remover: Diego Vale')).toBeVisible();
  await button(wizard, 'Criar rede').dblclick();
  await expect(feedTitle(page)).toHaveText('Zona Oeste');
  // Several clicks create only one network.
  await expect(item(page, 'Zona Oeste')).toContainText('2 membros');
  // The contact fields are stored as lists: one address gives a list of one, and the phone that
  // was left out gives an empty list.
  expect(stored(product, 'zona-oeste')).toMatchObject({ email: ['oeste@serraazul.exemplo'], phone: [] });

  // The invitation appears on the open page.
  await button(diego.locator('invitations-received-card li', { hasText: 'Zona Oeste' }), 'Aceitar').click();
  await item(diego, 'Zona Oeste').click();
  await expect(feedTitle(diego)).toHaveText('Zona Oeste');
  // The count was 2 while the invitation was open and is 3 now, so an invited user counts as a
  // member only after accepting.
  await expect(item(diego, 'Zona Oeste')).toContainText('3 membros');
  // The empty feed is awaited before anything is posted. The post then arrives while Diego has the
  // feed open, so it is counted as new and waits behind a button until he asks for it.
  await expect(diego.locator('feed item-empty-message')).toBeVisible();
  await page.getByLabel('Texto da publicação').fill('Bem-vindo, Diego!');
  await button(page, 'Publicar').click();
  const badge = diego.locator('#menu-social_networking .badge');
  await expect(badge).toHaveText('1');
  await expect(item(diego, 'Zona Oeste').getByLabel('Novas publicações: 1')).toBeVisible();
  await button(diego, 'Ver novas publicações').click();
  await expect(diego.locator('post-content')).toContainText('Bem-vindo, Diego!');
  // Showing the post is enough to clear the count in the menu.
  await expect(badge).toBeHidden();
});

test('requests are answered and withdrawn, and only members see a feed', async ({ page, product }) => {
  await openNetworks(page, product);
  const request = page.locator('invitations-received-card li', { hasText: 'Lançamentos SP' });
  await button(request, 'Aceitar').click();
  await expect(request).toBeHidden();
  await expect(item(page, 'Lançamentos SP')).toContainText('4 membros');

  // A user with a pending request can't ask to join again.
  const details = page.locator('page-network-details');
  await button(page, 'Adicionar rede').click();
  await card(page, 'Alto Padrão').getByRole('button').click();
  await expect(button(details, 'Convite pendente')).toBeDisabled();
  await button(details, 'Voltar').click();
  // Withdrawing the request empties the card of sent invitations, which then disappears as a
  // whole.
  await button(page, 'Cancelar pedido').click();
  await expect(page.locator('invitations-send-card')).toBeHidden();

  await button(page, 'Adicionar rede').click();
  // A click between the name and the button doesn't open the network.
  await card(page, 'Sítios').click();
  await button(card(page, 'Sítios'), '+ Participar').click();
  await answer(page, 'Entrar na rede');
  await expect(card(page, 'Sítios')).toContainText('Participante');
  // Joining adds a membership at the end of the list, so `at(-1)` reads the one just made.
  expect(stored(product, 'sitios-e-fazendas-de-minas')!.memberships.at(-1)).toMatchObject({ all: true });
  // The same button that asked to join now opens the network. The wait for "Participante" above is
  // needed, because an earlier click could still hit the button in its old role.
  await card(page, 'Sítios').getByRole('button').click();
  await expect(feedTitle(page)).toHaveText('Sítios e Fazendas de Minas');
  await expect(page.locator('available-properties property-item')).toHaveCount(2);
  await button(page, 'Ver todos').click();
  await expect(page.locator('property-list result-strip')).toContainText('Sítios e Fazendas de Minas');
  await button(page.locator('property-list'), 'Voltar').click();
  await expect(page.locator('property-list')).toBeHidden();

  await button(page, 'Sobre').click();
  await button(details, 'Sair da rede').click();
  // Leaving has to remove the network from the list and also close its feed, which was open until
  // then.
  await expect(item(page, 'Sítios')).toBeHidden();
  await expect(feedTitle(page)).toBeHidden();
});

test('the owner edits a network, removes a member and activates its portal', async ({ page, product }) => {
  await openNetworks(page, product);
  await useMenu(page, 'Lançamentos SP', 'Sobre');
  // Neither element needs to exist yet: a locator is resolved when it is used, so the wizard can
  // be named before it is opened.
  const [about, wizard] = [page.locator('network-about'), page.locator('network-wizard')];

  await button(about, 'Editar rede').click();
  await wizard.getByLabel('Nome').fill('Outro nome');
  // Going back with a changed name brings up a question. Discarding must leave the old name in
  // place, which the heading then proves.
  await button(wizard, 'Voltar').click();
  await answer(page, 'Descartar');
  await expect(about.getByRole('heading', { name: 'Lançamentos SP' })).toBeVisible();

  await button(about, 'Editar rede').click();
  await wizard.getByLabel('Nome').fill('Lançamentos Paulistas');
  await wizard.getByLabel('Venda: só atualizados').fill('90');
  await button(wizard, 'Salvar').click();
  await expect(about.getByRole('heading', { name: 'Lançamentos Paulistas' })).toBeVisible();
  await expect(item(page, 'Lançamentos Paulistas')).toBeVisible();
  // The text 90 from the field has to be stored as a number, because the comparison is strict
  // about types. `private` was not touched in the wizard and must still be true after saving.
  expect(stored(product, 'lancamentos-sp')).toMatchObject({ sale_updated_days: 90, private: true });

  await button(about, 'Remover membro da rede').click();
  const members = page.locator('network-members-modal');
  await members.getByRole('searchbox').fill('sofia');
  await members.getByRole('searchbox').press('Enter');
  await button(members, 'Remover: Sofia Camargo').click();
  await answer(page, 'Sim');
  // The search for "sofia" still applies after the removal, so the list is empty although the
  // network has other members.
  await expect(members.getByText('Nenhum resultado')).toBeVisible();
  await button(members, 'Fechar').click();

  // This has to be in place before the portal is requested, since it acts on the next matching
  // write. The walk then expects a message about the failure and a closed dialog.
  await loseNextWrite(page, 'network/*/portal');
  await button(about, 'Ativar um portal para esta rede').click();
  await button(page, 'Ativar portal').click();
  await answer(page, 'Sim');
  await expect(page.getByText('Não foi possível ativar o portal')).toBeVisible();
  await expect(page.locator('network-portal-modal')).toBeHidden();
});
