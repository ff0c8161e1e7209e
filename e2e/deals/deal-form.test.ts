/*
 * Drives the deal form in a browser and compares what it shows with what the local records store.
 * The first test builds a new deal with a contact, amounts, a search profile, a participant and a
 * commission split, and follows it through a save made for a receipt and a second save of the same
 * deal. The second changes a stored deal through its profile page and its form, with the first
 * save refused in both. Seeding and the final checks go straight to dealRecords and
 * contactRecords, so that a wrong display and a wrong record fail separately.
 */
import { expect, signIn, test } from '#e2e/product';
import { contactRecords } from '#local/contacts/contact-records';
import { dealRecords } from '#local/deals/deal-records';
import { AGENCY, button, choose, HOUSE, openDeal, refuseNextSave, stored } from './deal-page-steps.ts';

test('a deal is created with contact, profile, participant and split, and shown in its column', async ({
  page,
  product,
}) => {
  // No step types this title. It has to come from the form's other input, here the 2+ bedrooms and
  // the value 500000, and both the card and the record are found by it below.
  const title = 'Comprar apartamento de 2 quartos até R$ 500.000,00';
  await signIn(page, product);
  await page.locator('#menu-deals').click();
  await page.locator('deal-item-card').first().waitFor();
  await page.locator('deals-page .add').first().click();
  const [form, profile] = [page.locator('deal-form'), page.locator('profile-form')];
  // Saving without a contact must show the error, which has to go away once a contact is picked.
  await button(form, 'Salvar').click();
  await expect(form.locator('.contact-label-error')).toBeVisible();
  await form.getByRole('combobox').first().fill('Helena Prado');
  await page
    .getByRole('option', { name: /Helena Prado/ })
    .first()
    .click();
  await expect(form.locator('.contact-label-error')).toHaveCount(0);
  await expect(page.locator('app-notices')).toHaveText('');
  await form.getByLabel('Comissão', { exact: true }).pressSequentially('25000');
  await form.getByLabel('Valor *').pressSequentially('500000');
  const percent = form.getByLabel('Comissão (%)');
  // The percentage is derived from the two amounts: 25,000 of 500,000 is 5.
  await expect(percent).toHaveValue('5');
  // A number that is still being typed must not be converted: after 10 the amount is still
  // 25.000,00. Leaving the field turns it into 10% of 500,000, which is 50.000,00.
  await percent.press('ControlOrMeta+a');
  await percent.press('Backspace');
  await percent.pressSequentially('10');
  await expect(form.getByLabel('Comissão', { exact: true })).toHaveValue('25.000,00');
  await percent.press('Tab');
  await expect(form.getByLabel('Comissão', { exact: true })).toHaveValue('50.000,00');
  // At 5% the commission is 25,000 again, the base for the split below and for the stored record.
  await percent.fill('5');

  await form.getByRole('button', { name: /Perfis de busca/ }).click();
  await profile.getByRole('radiogroup', { name: 'Quartos' }).getByText('2+').click();
  await profile.getByRole('button', { name: /Outras características/ }).click();
  await page.getByRole('checkbox', { name: 'Closet' }).check();
  await button(page.locator('features'), 'Confirmar').click();
  await button(profile, 'Salvar').click();

  await form.getByRole('button', { name: /Participantes/ }).click();
  await page.locator('search-modal input').first().fill('Adriana Gon');
  await page.locator('search-modal').getByText('Adriana Gonçalves').click();
  await page.getByRole('radio', { name: 'Cônjuge' }).check();
  await button(page.getByRole('alertdialog'), 'Adicionar').click();

  await button(form, 'Adicionar item').click();
  const entry = form.locator('commission-entry');
  await entry.getByRole('combobox').first().fill('Bruno');
  await page
    .getByRole('option', { name: /Bruno Nakamura/ })
    .first()
    .click();
  // 400 is cut to 100 when the field is left. The amount of 10,000 then sets the stored share:
  // 10,000 of 25,000 is 40%, and 15,000 remain as the net commission.
  await entry.getByLabel('Percentual').pressSequentially('400');
  await page.keyboard.press('Tab');
  await expect(entry.getByLabel('Percentual')).toHaveValue('100');
  await entry.getByLabel('Valor *').fill('10000');

  // The receipt needs a saved deal. The next save updates the same one.
  await button(entry, 'Recibo de comissão').click();
  await button(page, 'Sim').click();
  await button(page, 'Lançar agora').click();
  const report = page.locator('app-commission-reports');
  await expect(report.getByText('Bruno Nakamura')).toBeVisible();
  // The close button must not be printed. The emulation has to end before the next step, which
  // clicks that button.
  await page.emulateMedia({ media: 'print' });
  await expect(button(report, 'Fechar')).toBeHidden();
  await page.emulateMedia({ media: null });
  await button(report, 'Fechar').click();
  // After the posting the percentage is locked, and the record is expected to have has_transaction
  // set.
  await expect(entry.getByLabel('Percentual')).toBeDisabled();
  await form.locator('textarea[name=deal_description]').fill('Com varanda');
  await button(form, 'Salvar').click();

  // One card although the deal was saved twice, so the second save didn't create another deal.
  await expect(page.locator('board-column').first().locator('deal-item-card').filter({ hasText: title })).toHaveCount(
    1,
  );
  const made = dealRecords(product.services)
    .all(AGENCY)
    .filter((deal) => deal.title === title);
  // toMatchObject compares the length of arrays, so this also proves that a single deal has the
  // title. Fields not named here are not checked.
  expect(made).toMatchObject([
    {
      ...{ description: 'Com varanda', commission: 25_000, net_commission: 15_000 },
      profile: [{ type: 'Apartamento', bedroom: 2, features: { Imóvel: [{ name: 'Closet' }] } }],
      participants: [{ type: 'Cônjuge' }],
      commissions: [{ contact_id: 'bruno-nakamura', percentage: 40, has_transaction: true }],
    },
  ]);
});

test('a deal is assigned to another user with its contact, and refused saves keep the input', async ({
  page,
  product,
}) => {
  const contacts = contactRecords(product.services);
  const contact = stored(product, HOUSE).contact_id!;
  // Set before the page opens. The contact is private, managed by ana-martins and shared with
  // nobody, so handing over the deal has to hand over the contact too, as the last check shows.
  contacts.update(AGENCY, contact, { manager: 'ana-martins', private: true, shared: [] });
  await openDeal(page, product, HOUSE);

  await button(page.locator('deal-property-profile'), 'Detalhes').click();
  await button(page.locator('deal-profile-page'), 'Ações').click();
  await page.getByRole('menuitem', { name: 'Editar' }).click();
  const profile = page.locator('profile-form');
  await profile.getByLabel('Finalidade').click();
  await page.getByRole('option', { name: 'Comercial' }).click();
  // A new purpose must leave the property type as it was.
  await expect(profile.getByLabel('Tipo de imóvel')).toHaveValue('Casa');
  await refuseNextSave(page);
  await button(profile, 'Salvar').click();
  await expect(page.getByText('O negócio não foi salvo').first()).toBeVisible();
  // Nothing is entered again, so the finality stored now is the one kept from the refused attempt.
  await button(profile, 'Salvar').click();
  await expect.poll(() => stored(product, HOUSE).profile).toMatchObject([{ finality: 'commercial' }]);
  await button(page.locator('deal-profile-page'), 'Fechar').click();

  await choose(page, 'Editar');
  const form = page.locator('deal-form');
  await form.getByLabel('Responsável').click();
  await page.getByRole('option', { name: 'Bruno Nakamura' }).click();
  await button(page.getByRole('alertdialog'), 'Sim').click();
  // This choice empties entry_value and brings up the desired period, both checked after the save.
  await form.getByText('Temporada').click();
  await refuseNextSave(page);
  await button(form, 'Salvar').click();
  await expect(form.getByText('O negócio não foi salvo')).toBeVisible();
  await button(form, 'Salvar').click();
  // Once the page shows the saved data, the records can be read directly, without polling.
  await expect(page.locator('deal-data')).toContainText('Período desejado');
  expect(stored(product, HOUSE)).toMatchObject({ user: 'bruno-nakamura', entry_value: null });
  expect(contacts.get(AGENCY, contact)!.manager).toBe('bruno-nakamura');
});
