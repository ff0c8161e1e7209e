/*
 * Takes stored deals through their page: presenting properties, planning visits, moving stages,
 * losing, reopening, deleting and winning. Steps act on panels and dialogs, and the record is then
 * read through stored, with expect.poll where a save may still be under way. refuseNextSave is
 * armed just before the step that is meant to fail, because it takes the next POST of a deal.
 * Reloads and reads of the records show that a change was stored and not just displayed.
 */
import { expect, signIn, test } from '#e2e/product';
import { reserveRecords } from '#local/deals/reserves/reserve-records';
import { AGENCY, button, choose, HOUSE, openDeal, refuseNextSave, stage, stored, STUDIO } from './deal-page-steps.ts';

test('a property is presented, a visit planned and canceled, and the deal moved', async ({ page, product }) => {
  const reads: string[] = [];
  // Registered before the deal opens, so that a repeated read would be noticed. /v1/deal/12 and
  // /v1/deal?x=1 add 'deal'. A longer path such as /v1/deal/12/files adds an empty entry, which is
  // dropped in the comparison.
  page.on('request', (request) =>
    reads.push(/\/v1\/(deal|property-reserves)(\/[\w-]+)?(\?|$)/.exec(request.url())?.[1] ?? ''),
  );
  await openDeal(page, product, STUDIO);
  // openDeal goes to the db_id, and the page replaces it by a code with the deal's number.
  await expect(page).toHaveURL(new RegExp(`#/deal/LOC-${stored(product, STUDIO).number}$`));
  await page.getByRole('button', { name: /Imóveis compatíveis \(\d+\)/ }).click();
  await expect(page.locator('profile-matching-properties property-item').first()).toBeVisible();
  expect(reads.filter(Boolean)).toEqual(['deal', 'property-reserves']);
  await button(page, 'Fechar').click();

  const presented = page.locator('deal-property-presented deal-panel-row');
  await button(page, 'Imóveis apresentados: Adicionar').click();
  for (const place of [0, 1]) await page.locator('search-properties').getByRole('row').nth(place).click();
  await button(page, 'Confirmar').click();
  // Two are added to the one already there. Waiting for the record also makes sure that the
  // refusal below hits the removal and not this save.
  await expect.poll(() => stored(product, STUDIO).properties_presented).toHaveLength(3);
  await refuseNextSave(page);
  await presented.first().getByRole('button', { name: 'Remover' }).click();
  await expect(page.getByText('O negócio não foi salvo')).toBeVisible();
  await expect(presented).toHaveCount(3);
  // A double click removes only one entry.
  await presented.first().getByRole('button', { name: 'Remover' }).dblclick({ delay: 150 });

  const visits = page.locator('deal-visits deal-panel-row');
  await button(page, 'Visitas: Adicionar').click();
  await button(page, 'Adicionar imóveis à visita').click();
  for (const place of [0, 1]) await page.locator('search-properties').getByRole('row').nth(place).click();
  await button(page, 'Confirmar').click();
  await button(page, 'Salvar').click();
  const details = page.locator('calendar-item-details');
  await button(details, 'Fechar').click();
  // The visit takes one row for each of its two properties, next to the row that was there before.
  await expect(visits).toHaveCount(3);
  // A single property is taken off in the visit's form.
  await visits.last().getByRole('button', { name: 'Remover' }).click();
  await button(details, 'Editar').click();
  await page.locator('item-properties remove-button').last().click();
  await button(page, 'Salvar').click();
  await button(page.getByRole('alertdialog', { name: 'Reenviar aviso' }), 'Sim').click();
  await expect(visits).toHaveCount(2);
  // With one property left in the visit, the same button removes the whole visit.
  await visits.last().getByRole('button', { name: 'Remover' }).click();
  await expect(page.getByText('Visita removida')).toBeVisible();

  await button(page.locator('pipeline-stage'), 'Proposta').click();
  // The notice of the previous save may still be visible.
  await expect(page.getByText('Negócio salvo').last()).toBeVisible();
  await page.getByRole('switch', { name: 'WhatsApp' }).check();
  // Reloading before the record has changed could cut off this save.
  await expect.poll(() => stored(product, STUDIO).send_property_match_by_whatsapp).toBe(true);
  await page.reload();
  await expect(stage(page)).toHaveText('Proposta');
  // Of the 3 presented, the double click removed one. The reload makes this the stored number.
  await expect(presented).toHaveCount(2);
  await expect(visits).toHaveCount(1);
});

test('a deal is lost for a reason, reopened, and deleted', async ({ page, product }) => {
  await signIn(page, product);
  await page.locator('#menu-deals').click();
  // The locator is evaluated on use, so it also serves after the deletion to show that the card is
  // gone.
  const card = page.locator('deal-item-card', { hasText: HOUSE });
  await card.getByText(HOUSE).click();
  const form = page.locator('lost-reason-form');
  await button(page, 'Perder').click();
  await form.getByLabel('Comentário').fill('O banco não aprovou.');
  // Without a reason the form must stay open.
  await button(form, 'Salvar').click();
  await expect(page.getByText('Escolha o motivo da perda.').first()).toBeVisible();
  await form.getByLabel('Por que').click();
  await page.getByRole('option', { name: 'Preço acima do orçamento' }).click();
  await refuseNextSave(page);
  await button(form, 'Salvar').click();
  await expect(page.getByText('O negócio não foi salvo')).toBeVisible();
  // The refused comment stays for the next answer.
  await button(page, 'Perder').click();
  await form.getByLabel('Por que').click();
  await page.getByRole('option', { name: 'Preço acima do orçamento' }).click();
  await button(form, 'Salvar').click();
  await expect
    .poll(() => stored(product, HOUSE))
    .toMatchObject({ status: 'lost', lost_reason: 'Preço acima do orçamento', lost_comment: 'O banco não aprovou.' });
  await expect(button(page, 'Perdido')).toBeVisible();
  await expect(page.locator('#win, .button-favorite')).toHaveCount(0);
  // A lost deal can have visits, but no reserves.
  await button(page, 'Adicionar atividade').click();
  // The visible entry proves that the menu is open. Without it, the zero count below could pass
  // before the menu appears.
  await expect(page.getByRole('menuitem', { name: 'Adicionar visita' })).toBeVisible();
  await expect(page.getByRole('menuitem', { name: 'Adicionar reserva' })).toHaveCount(0);
  await page.keyboard.press('Escape');

  await choose(page, 'Editar');
  const edited = page.locator('deal-form');
  const closed = edited.getByLabel('Negócio perdido');
  // Kept to put the day back after a date in the far future has been refused.
  const day = await closed.inputValue();
  await closed.fill('15/12/2090');
  await button(edited, 'Salvar').click();
  await expect(edited.locator('.complaint')).toContainText('Este dia não pode ser escolhido');
  await closed.fill(day);
  await button(edited, 'Salvar').click();
  await expect(edited).toHaveCount(0);

  await choose(page, 'Reabrir');
  await expect.poll(() => stored(product, HOUSE)).toMatchObject({ status: 'in progress', lost_reason: '' });
  await expect(button(page, 'Favorito')).toHaveAttribute('aria-pressed', 'false');
  await choose(page, 'Excluir');
  await button(page, 'Excluir').click();
  await expect(page.locator('deal-details')).toHaveCount(0);
  // Waits until the list has cards, as a list that is still empty would also satisfy the next
  // check.
  await expect(page.locator('deal-item-card').first()).toBeVisible();
  await expect(card).toHaveCount(0);
  expect(stored(product, HOUSE)).toBeUndefined();
});

test('the address of an unknown deal shows an error and no deal', async ({ page, product, faults }) => {
  // Announced before the request is made, since this 404 is meant to happen.
  faults.expect(/404 GET \/v1\/deal\//);
  await openDeal(page, product, HOUSE);
  // Another deal is open at this point, so the last check also proves that it doesn't stay on the
  // page.
  await page.goto(`${product.address}/#/deal/VND-9999`);
  await expect(page.getByText('Não foi possível abrir o negócio')).toBeVisible();
  await expect(page.locator('deal-details')).toHaveCount(0);
});

test('the panels show entries added in the form, and keep them after their own saves', async ({ page, product }) => {
  await openDeal(page, product, HOUSE);
  // The last dialog is the one on top, so the same step saves a form above the deal form and then
  // the deal form itself.
  const saveForm = (): Promise<void> => button(page.getByRole('dialog').last(), 'Salvar').click();
  const addHelena = async (role: string): Promise<void> => {
    await page.locator('search-contact input').fill('Helena Prado');
    await page.locator('found-contact', { hasText: 'Helena Prado' }).click();
    await page.getByRole('radio', { name: role }).check();
    await button(page.getByRole('alertdialog'), 'Adicionar').click();
    await saveForm();
  };
  await button(page, 'Participantes: Adicionar').click();
  await addHelena('Cônjuge');
  await expect(page.locator('deal-participants-info')).toContainText('Cônjuge');

  await button(page, 'Participantes: Adicionar').click();
  // The search opens above the form.
  await expect(page.locator('search-contact input')).toBeFocused();
  await page.keyboard.press('Escape');
  await button(page.locator('deal-form'), 'Remover Helena Prado').click();
  await saveForm();
  await expect(page.locator('deal-participants-info')).not.toContainText('Cônjuge');
  await button(page, 'Participantes: Adicionar').click();
  await addHelena('Procurador');
  await expect(page.locator('deal-participants-info')).toContainText('Procurador');

  await button(page, 'Perfil de busca: Adicionar').click();
  // The new profile opens above the deal form. The first save closes the profile, the second saves
  // the deal with it.
  await expect(page.getByRole('dialog')).toHaveCount(2);
  await saveForm();
  await expect(page.getByRole('dialog')).toHaveCount(1);
  await saveForm();
  await expect(page.locator('deal-property-profile profile-card')).toHaveCount(2);

  await button(page, 'Favorito').click();
  await button(page, 'Remover Helena Prado').click();
  // The empty objects check just the number of profiles: the panels' own saves must not drop the
  // one added in the form.
  await expect.poll(() => stored(product, HOUSE)).toMatchObject({ favorite: 0, participants: [], profile: [{}, {}] });
});

test("a rental with a proposal is won, and its lease has the deal's data", async ({ page, product }) => {
  const reserves = reserveRecords(product.services);
  const [held] = reserves.all(AGENCY, { deal: stored(product, STUDIO).db_id });
  // The end lies far ahead so that the proposal doesn't count as expired. The value 2950 is
  // expected again in the lease.
  reserves.update(AGENCY, held!.db_id, { proposal: true, status: 'active', value: 2950, end: '2999-01-01T00:00:00Z' });
  await openDeal(page, product, STUDIO);
  await button(page, 'Ganhar').click();
  await expect(page.getByRole('alertdialog')).toContainText('Criar o aluguel?');
  // Leaving the question must not win the deal, so the same button can ask again.
  await page.keyboard.press('Escape');
  await button(page, 'Ganhar').click();
  await button(page, 'Sim').click();
  const wizard = page.locator('lease-form');
  await expect(wizard).toContainText('Tatiana Moreira');
  await expect(wizard).toContainText('Rua Aspicuelta');
  await expect(wizard.getByLabel('Valor do aluguel')).toHaveValue(/2\.950,00/);
  // The deal is already won while the lease form is still open.
  expect(stored(product, STUDIO).status).toBe('win');
});
