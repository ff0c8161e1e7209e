/*
 * Walks an administrator through the catalogues of the settings and then checks that what was
 * added there is offered in the forms for people and properties. Each test signs in through
 * openAdministrator, opens entries by their title and tries refused input before the input that is
 * accepted. The tests that visit several catalogues return with back() between them. Most checks
 * read the page, but one test also writes to the server's store through product.services, to
 * change a record while the page is in use.
 */
import type { Page } from '@playwright/test';
import { addButton } from '#e2e/add-button';
import { expect, test } from '#e2e/product';
import { add, button, choose as chooseInProperty, field } from '#e2e/properties/form-steps';
import { AGENCY, choose, loseNextWrite, openAdministrator, openEntry, save, useRowMenu } from '#e2e/users/steps';
import { mediaSources } from '#local/settings/media-sources';

const back = (page: Page): Promise<void> => button(page.locator('catalogue-frame'), 'Voltar').click();

/**
 * Fills in and saves a form that has little more than a name, then waits for the list to return,
 * so the next step doesn't start while the form is still closing. The form's tag is a parameter
 * because neighborhoods use one of their own.
 */
async function name(page: Page, text: string, form = 'name-form'): Promise<void> {
  await page.locator(form).getByLabel('Nome').fill(text);
  await save(page.locator(form));
  await expect(page.locator('catalogue-frame')).toBeVisible();
}

test('a new field, source and tag are offered in the form of a person', async ({ page, product }) => {
  await openAdministrator(page, product);
  await openEntry(page, 'Campos personalizados');
  await page.getByRole('tab', { name: 'Pessoas e leads' }).click();
  await addButton(page).click();
  const form = page.locator('custom-field-form');
  await form.getByLabel('Nome').fill('Time do coração');
  await choose(page, form.getByLabel('Tipo'), 'Vários de uma lista');
  // The form is saved too early on purpose. It asks first for an option, which this type of list
  // needs, then for the identifier, and last complains about the position: 1 is taken, while 40 is
  // free.
  await button(form, 'Salvar').click();
  await expect(form).toContainText('Adicione ao menos uma opção');
  await form.getByLabel('Adicionar opção').fill('Santos');
  await button(form, 'Salvar').click();
  await expect(form.locator('.complaint')).toContainText('Dê um identificador ao campo');
  await form.getByLabel('Identificador').fill('time_do_coracao');
  await form.getByLabel('Posição').fill('1');
  await button(form, 'Salvar').click();
  await expect(form).toContainText('Outro campo já está nesta posição');
  await form.getByLabel('Posição').fill('40');
  await save(form);
  await back(page);

  await openEntry(page, 'Mídia de origem');
  await addButton(page).click();
  await page.getByLabel('Nome').fill('Rádio');
  // Has to be set up before the click, as it makes the next write to this collection fail. The
  // form must then stay open with its text, so that the save below works without typing the name
  // again.
  await loseNextWrite(page, 'media-sources');
  await button(page, 'Salvar').click();
  await expect(page.locator('name-form')).toContainText('Isso não foi salvo');
  await save(page.locator('name-form'));
  // Renames the source in the server's store, past the page. When the page inactivates it
  // afterwards, that write must not bring the old name back, so the row has to show both the new
  // name and the inactive mark.
  const sources = mediaSources(product.services);
  const [instagram] = sources.all(AGENCY, { name: 'instagram' });
  sources.update(AGENCY, instagram!.db_id, { name: 'Instagram da loja' });
  await useRowMenu(page, 'Instagram', 'Inativar');
  await expect(page.locator('catalogue-row', { hasText: 'Instagram da loja' })).toContainText('Inativo');
  await back(page);

  await openEntry(page, 'Tags');
  await addButton(page).click();
  await name(page, 'Colecionador');
  await useRowMenu(page, 'Permuta', 'Excluir');
  await button(page.getByRole('alertdialog'), 'Excluir').click();
  await expect(button(page, 'Ações: Permuta')).toBeHidden();

  await page.locator('#menu-contacts').click();
  // Waits until the catalogue has gone, so that the next step can't act on the page being left.
  await expect(page.locator('catalogue-frame')).toBeHidden();
  await add(page, 'Pessoa');
  const person = page.locator('person-form');
  await expect(person).toContainText('Time do coração');
  await person.getByLabel('Tags', { exact: true }).click();
  await page.getByRole('option', { name: 'Colecionador' }).click();
  await person.getByLabel('Mídia de origem').first().click();
  // Finding the new source first proves that the list is open. Without it, the check that the
  // inactive source is hidden would also pass on a list that had not appeared yet.
  await expect(page.getByRole('option', { name: 'Rádio' })).toBeVisible();
  await expect(page.getByRole('option', { name: 'Instagram' })).toBeHidden();
});

test('a new type, feature and neighborhood are offered in the form of a property', async ({ page, product }) => {
  await openAdministrator(page, product);
  await openEntry(page, 'Tipos de imóvel');
  await button(page.getByRole('group', { name: 'Residencial' }), 'Novo tipo').click();
  await page.getByLabel('Nome').fill('casa');
  await button(page, 'Salvar').click();
  // The refusal leaves the form open, so name() can put another text in the same field and save.
  await expect(page.locator('name-form')).toContainText('Já existe um tipo de imóvel com este nome');
  await name(page, 'Chalé');
  await back(page);

  await openEntry(page, 'Características do imóvel');
  await button(page.getByRole('group', { name: 'Imóvel' }), 'Nova característica').click();
  // The feature is marked for residential use, which is the purpose chosen for the property at the
  // end of this test.
  await page.getByRole('switch', { name: 'Residencial' }).check();
  const feature = page.locator('property-feature-form');
  await feature.getByLabel('Nome').fill('Abrigo de lenha');
  await button(feature, 'Criar').dblclick();
  await expect(button(page, 'Ações: Abrigo de lenha')).toBeVisible();
  // A second click must not open the row that was below the form.
  await expect(feature).toHaveCount(0);
  await back(page);

  await openEntry(page, 'Bairros');
  await addButton(page).click();
  await name(page, 'Vila Zatt', 'neighborhood-form');
  await page.getByRole('searchbox').fill('zat');
  // A list of one pattern demands exactly one row, so the search for a lower-case part of the name
  // must also drop the other neighborhoods. City and country appear although only the name was
  // typed.
  await expect(page.locator('catalogue-row')).toHaveText([/Vila Zatt\s*São Paulo, Brasil/]);

  await page.locator('#menu-properties').click();
  await expect(page.locator('catalogue-frame')).toBeHidden();
  await add(page);
  await chooseInProperty(page, 'Finalidade *', 'Residencial');
  await chooseInProperty(page, 'Tipo *', 'Chalé');
  // Only a part of the name is typed, key by key, so the new neighborhood has to come from the
  // suggestions.
  await field(page, 'Bairro *').pressSequentially('Vila Za');
  await page.getByRole('option', { name: /Vila Zatt/ }).click();
  await button(page, /^Características/).click();
  await expect(page.getByText('Abrigo de lenha')).toBeVisible();
});

test('a field of deals belongs to the ticked pipelines, and a built-in one keeps its type', async ({
  page,
  product,
}) => {
  await openAdministrator(page, product);
  await openEntry(page, 'Campos personalizados');
  await addButton(page).click();
  // A locator is looked up again at each use, so this one also serves for the form of the built-in
  // field opened further down.
  const form = page.locator('custom-field-form');
  await form.getByLabel('Nome').fill('Entrada');
  await form.getByLabel('Identificador').fill('valor_de_entrada');
  await choose(page, form.getByLabel('Tipo'), 'Valor em dinheiro');
  await button(form, 'Salvar').click();
  await expect(form).toContainText('Escolha os funis');
  await form.getByLabel('Funil').click();
  await page.getByRole('checkbox', { name: 'Vendas', exact: true }).check();
  // The pipelines are ticked in a dialog of their own, which has to be confirmed before the form
  // itself is saved.
  await save(page.locator('checks-dialog'), 'OK');
  await save(form);
  // The row is found by a child with exactly this text, because hasText would also accept rows
  // that merely contain the word.
  await expect(page.locator('catalogue-row').filter({ has: page.getByText('Entrada', { exact: true }) })).toContainText(
    'Valor em dinheiro · Vendas',
  );

  await page.getByRole('tab', { name: 'Pessoas e leads' }).click();
  await useRowMenu(page, 'Profissão', 'Editar');
  // Waits for the form to be filled in. Otherwise the next check, that the type is hidden, could
  // pass simply because the form was not there yet.
  await expect(form.getByLabel('Nome')).toHaveValue('Profissão');
  await expect(form.getByLabel('Tipo')).toBeHidden();
  await form.getByRole('switch', { name: 'Obrigatório' }).check();
  await save(form);
  await expect(page.locator('catalogue-row', { hasText: 'Profissão' })).toContainText('Obrigatório');
});
