/*
 * Follows the reserves and proposals of a deal from the form to the win, the online release of a
 * rental, and the answers to a partner's proposal. Where a test needs special records, it arranges
 * them before the page opens and reads them. answer and pickProperty carry the dialogs: a test
 * names the questions in the order in which the page asks them, so a missing question stops it.
 * reservesOf and releases look the deal up by title at the time of the call, which matters once
 * withoutVisits has put another deal under that title.
 */
import type { Page } from '@playwright/test';
import { expect, type Product, test } from '#e2e/product';
import { contactRecords } from '#local/contacts/contact-records';
import { dealRecords } from '#local/deals/deal-records';
import { pipelineStages } from '#local/deals/pipelines/pipeline-records';
import { reserveRecords, type StoredReserve } from '#local/deals/reserves/reserve-records';
import { emailRecords } from '#local/mail/mail-records';
import { propertyRecords } from '#local/properties/property-records';
import { AGENCY, button, HOUSE, openDeal, refuseNextSave, stage, stored, STUDIO } from './deal-page-steps.ts';

const RELEASE = 'Liberar locação online';

const reservesOf = (product: Product, title: string): StoredReserve[] =>
  reserveRecords(product.services).all(AGENCY, { deal: stored(product, title).db_id });
/**
 * Releases are counted by the e-mails stored for the deal, so a repeated one would show as 2.
 */
const releases = (product: Product): number =>
  emailRecords(product.services)
    .all(AGENCY)
    .filter(({ subject, deal_id }) => subject.includes('Locação liberada') && deal_id === stored(product, STUDIO).db_id)
    .length;

/** Replaces the rental deal by a copy without visits and reserves. Returns the key of the wanted property. */
function withoutVisits(product: Product): number {
  const { db_id, code: _code, ...deal } = stored(product, STUDIO);
  // Read before the renaming, because reservesOf finds the deal by its title. The reserves stay
  // with the old db_id and so don't follow the copy.
  const property = reservesOf(product, STUDIO)[0]!.property_id;
  // stored returns the first deal with a title, so the old one must give up its title for STUDIO
  // to mean the copy.
  dealRecords(product.services).update(AGENCY, db_id, { title: 'Antigo' });
  dealRecords(product.services).insert(AGENCY, { ...deal, number: 9000 });
  return property;
}

async function answer(page: Page, question: string, name: string): Promise<void> {
  // Filtering by the question makes the click wait for the right dialog, even if the previous one
  // is still closing.
  const dialog = page.getByRole('alertdialog').filter({ hasText: question });
  await button(dialog, name).click();
}

/**
 * Searches by the property's address and takes the first match. The button that opens the search
 * has another name in the visit form, hence the last parameter.
 */
async function pickProperty(page: Page, product: Product, id: number, add = 'Adicionar imóvel'): Promise<void> {
  const { address } = propertyRecords(product.services).get(AGENCY, id)!;
  await button(page, add).click();
  await page.locator('search-properties').getByRole('searchbox').fill(address);
  await page.locator('search-properties').getByRole('row').filter({ hasText: address }).first().click();
  await button(page, 'Confirmar').click();
}

test('a property is reserved, the reserve becomes a proposal, and the win settles it', async ({ page, product }) => {
  const [old] = reservesOf(product, STUDIO);
  await openDeal(page, product, STUDIO);
  const [rows, form] = [page.locator('deal-reserves deal-panel-row'), page.locator('property-reserve-form')];
  await button(page, 'Reservas & Propostas: Adicionar').click();
  // Without a property the form must stay open and ask for one.
  await button(form, 'Salvar').click();
  await expect(form.getByText('Escolha o imóvel.').first()).toBeVisible();
  await pickProperty(page, product, old!.property_id);
  await button(page.locator('property-reserve-card'), 'Continuar').click();
  await form.getByLabel('Observação').fill('Até a análise de crédito');
  await button(form, 'Salvar').click();
  // An array fixes both the number and the order of the rows: the new reserve stands above the
  // expired one.
  await expect(rows).toHaveText([/Reserva ativa/, /Reserva vencida/]);
  // Holds the reserve as it was before it became a proposal, the base of the comparison below.
  const made = reservesOf(product, STUDIO).find(({ status }) => status === 'active')!;

  await rows.first().getByRole('button').first().click();
  await button(page, 'Transformar em proposta').click();
  await form.getByText('Fiador').click();
  // Another user changes the reserve.
  const description = 'Até a vistoria';
  // The open form was loaded with the older note. Its save must bring in the proposal and the
  // guarantee, but leave the other user's text in place.
  reserveRecords(product.services).update(AGENCY, made.db_id, { description });
  await button(form, 'Salvar').click();
  const details = page.locator('property-reserve-details');
  await expect(details).toContainText('Fiador');
  await button(details, 'Fechar').click();
  await expect(rows).toHaveText([/Proposta ativa/, /Reserva vencida/]);
  // toEqual covers the whole reserve: apart from the fields listed, it must still equal the
  // earlier one. The value comes from the deal.
  expect(reserveRecords(product.services).get(AGENCY, made.db_id)).toEqual({
    ...made,
    offered_at: expect.any(String),
    priced_at: expect.any(String),
    ...{ proposal: true, value: stored(product, STUDIO).value, guarantee: { guarantor: true }, description },
  });

  await rows.last().getByRole('button', { name: 'Remover' }).click();
  await expect(rows).toHaveCount(1);
  await button(page, 'Ganhar').click();
  // Declining the lease doesn't stop the win.
  await answer(page, 'Criar o aluguel', 'Não');
  await expect(rows).toHaveText([/Negócio ganho/]);
});

test("a new proposal replaces the contact's reserve, and wins the deal at its price", async ({ page, product }) => {
  const [reserve] = reservesOf(product, HOUSE);
  // Without a deal the reserve is tied to just the contact, so the new proposal can offer to take
  // it over.
  reserveRecords(product.services).update(AGENCY, reserve!.db_id, { deal_id: null });
  await openDeal(page, product, HOUSE);
  await button(page, 'Ganhar').click();
  // Closing the question ends the attempt, and the next click asks it again.
  await button(page.getByRole('alertdialog'), 'Fechar').click();
  await button(page, 'Ganhar').click();
  await answer(page, 'não tem proposta', 'Sim');
  await pickProperty(page, product, reserve!.property_id);
  // The property can't have both.
  await button(page.locator('property-reserve-card'), 'Não').click();
  // This save must not go through after the No. The card is still there, and its answer can be
  // changed.
  await button(page, 'Salvar').click();
  await button(page.locator('property-reserve-card'), 'Sim').click();
  // Without its property, the proposal lets go of the reserve.
  await page
    .locator('property-reserve-form')
    .getByRole('button', { name: /^Remover Rua/ })
    .click();
  // Picking the property again brings the question back, and it needs a new answer.
  await pickProperty(page, product, reserve!.property_id);
  await button(page.locator('property-reserve-card'), 'Sim').click();
  await page.locator('property-reserve-form').getByLabel('Valor *').fill('530000');
  await button(page, 'Salvar').click();
  await expect(page.locator('deal-reserves deal-panel-row')).toHaveText([/Proposta ativa/]);
  // Saving the proposal doesn't win the deal by itself, although the form was reached from the win
  // button.
  expect(stored(product, HOUSE).status).toBe('in progress');
  await button(page, 'Ganhar').click();
  await expect(page.locator('deal-reserves deal-panel-row')).toHaveText([/Negócio ganho/]);
  // The deal now shows the price of the proposal. \s also matches the non-breaking space that
  // currency formatting puts after R$.
  await expect(page.locator('deal-info')).toContainText(/R\$\s530\.000,00/);
  // The same db_id in a list of one shows that the reserve itself became the proposal and no
  // second record was added.
  expect(reservesOf(product, HOUSE)).toMatchObject([{ db_id: reserve!.db_id, proposal: true }]);
});

test("a new proposal doesn't offer the reserve of another broker", async ({ page, product }) => {
  const [reserve] = reservesOf(product, STUDIO);
  await openDeal(page, product, STUDIO, 'bruno');
  await button(page, 'Ganhar').click();
  await answer(page, 'não tem proposta', 'Sim');
  // Waiting starts before the property is picked, or the response could be missed. The save comes
  // after it, when the page knows the reserves it could offer.
  const answered = page.waitForResponse(/property-reserves\?contact_type/);
  await pickProperty(page, product, reserve!.property_id);
  await answered;
  await button(page, 'Salvar').click();
  // The new proposal is a record of its own, and the other broker's reserve stays a reserve.
  await expect(page.locator('deal-reserves deal-panel-row')).toHaveText([/Proposta ativa/, /Reserva vencida/]);
  expect(reserveRecords(product.services).get(AGENCY, reserve!.db_id)).toMatchObject({ proposal: false });
});

test('a rental is released online after the e-mail address and the property were completed', async ({
  page,
  product,
}) => {
  const { services } = product;
  const contact = contactRecords(services).get(AGENCY, stored(product, STUDIO).contact_id!)!;
  // The other values are copied along, so that the update changes just the e-mail addresses.
  contactRecords(services).update(AGENCY, contact.db_id, { values: { ...contact.values, email: [] } });
  const property = reservesOf(product, STUDIO)[0]!.property_id;
  const values = { ...propertyRecords(services).get(AGENCY, property)!.values, bail: true };
  // With the address missing and the property not marked, the release has to stop for two forms
  // and go on after both.
  propertyRecords(services).update(AGENCY, property, { available_digital_real_estate: false, values });
  await openDeal(page, product, STUDIO);

  await button(page, RELEASE).click();
  await answer(page, 'não tem e-mail', 'Sim');
  await page.locator('email-input input').first().fill('tatiana@postal.exemplo');
  await button(page, 'Salvar').click();
  await answer(page, 'Liberar agora?', 'Sim');
  await answer(page, 'não está marcado', 'Sim');
  await page
    .locator('property-form')
    .getByRole('switch', { name: /online/ })
    .check();
  await button(page, 'Salvar').click();
  await answer(page, 'WhatsApp', 'Sim');
  await button(page.locator('.whatsapp-sharing-size'), 'Fechar').click();

  // A second try on the same day must end with a message and leave the count at 1.
  await button(page, RELEASE).click();
  await expect(page.getByText('já foi liberada hoje')).toBeVisible();
  expect(releases(product)).toBe(1);
});

test('a release asks for a proposal if there is no release stage, and can be repeated after an error', async ({
  page,
  product,
}) => {
  const { services } = product;
  // With the permission taken from the stages, the release asks for a proposal. With it in place,
  // a deal without visits is asked for a visit, as the next test shows.
  for (const { db_id } of pipelineStages(services).all(AGENCY))
    pipelineStages(services).update(AGENCY, db_id, { digital_real_estate_allow_lease_create: false });
  const property = withoutVisits(product);
  await openDeal(page, product, STUDIO);

  // Armed before the release starts. The handler ignores requests for reserves, so the proposal is
  // stored and the save of the deal is refused.
  await refuseNextSave(page);
  await button(page, RELEASE).click();
  await answer(page, 'registre a proposta', 'OK');
  await pickProperty(page, product, property);
  await button(page.locator('property-reserve-card'), 'Não').click();
  await button(page, 'Salvar').click();
  await expect(page.getByText('O negócio não foi salvo').first()).toBeVisible();
  expect(releases(product)).toBe(0);

  // The proposal of the first attempt is still there, so the repeat asks just for a confirmation.
  await button(page, RELEASE).click();
  await answer(page, 'Liberar agora?', 'Sim');
  await answer(page, 'WhatsApp', 'Não');
  // No step here planned a visit. The release made it, and two attempts left just one.
  await expect(page.locator('deal-visits deal-panel-row')).toHaveCount(1);
  expect(releases(product)).toBe(1);
});

test('a release without a visit creates one first', async ({ page, product }) => {
  const property = withoutVisits(product);
  await openDeal(page, product, STUDIO);
  await button(page, RELEASE).click();
  await answer(page, 'registre a visita', 'OK');
  await pickProperty(page, product, property, 'Adicionar imóveis à visita');
  // Saving the visit continues the release without another click on its button.
  await button(page, 'Salvar').click();
  await answer(page, 'WhatsApp', 'Não');
  await expect(stage(page)).toHaveText('Proposta');
  await expect(page.getByText('Locação liberada!')).toBeVisible();
});

/**
 * Finds the deal by its description but returns the title, because openDeal looks deals up by
 * title.
 */
const proposedDeal = (product: Product): string =>
  dealRecords(product.services)
    .all(AGENCY)
    .find(({ description }) => description.includes('FGTS na entrada'))!.title;

test("a partner's proposal on a deal is answered", async ({ page, product }) => {
  await openDeal(page, product, proposedDeal(product));
  await button(page, 'Responder à proposta').click();
  await button(page.locator('proposals-list'), 'Aceitar').click();
  // The answered proposal can't be accepted twice. After the list is closed, the details must show
  // the new state too.
  await expect(button(page.locator('proposals-list'), 'Aceitar')).toBeHidden();
  await button(page.locator('proposals-list'), 'Fechar').click();
  await expect(page.locator('proposals-details')).toContainText('Aceita');
  await expect(page.locator('proposal-slide-items')).toBeHidden();
});

test('a proposal refused in the list of partners disappears above the deal', async ({ page, product }) => {
  await openDeal(page, product, proposedDeal(product));
  // Here the answer is given in the details and not in the list, and the slide must disappear all
  // the same.
  await page.locator('proposals-details').getByRole('button', { name: 'Pendente' }).click();
  await page.getByRole('option', { name: 'Recusar' }).click();
  await button(page.getByRole('alertdialog'), 'Recusar').click();
  await expect(page.locator('proposals-details')).toContainText('Recusada');
  await expect(page.locator('proposal-slide-items')).toBeHidden();
});
