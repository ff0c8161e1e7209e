/*
 * The first stages of the walk: they open an agency's account, name the agency, and register an
 * owner and a property with a photo. Each stage drives the page it is given and returns nothing,
 * so what passes between them is the records they save and the page they leave open. Later stages
 * look for the names, numbers and address typed here, so a change here has to be followed there
 * too.
 */
import type { Locator, Page } from '@playwright/test';
import { card } from '#e2e/home/steps';
import { expect } from '#e2e/product';
import * as propertyForm from '#e2e/properties/form-steps';
import { gallery, openGallery, photo, pick, tile } from '#e2e/properties/gallery-steps';
import { choose, openEntry, save } from '#e2e/users/steps';
import { button, field, fill, openEmpty } from './steps.ts';

export async function signUp(page: Page): Promise<void> {
  await button(page, /Cadastre-se/).click();
  await expect(page.getByRole('heading', { name: 'Abra a conta da sua imobiliária' })).toBeVisible();
  await fill(page, { 'E-mail *': 'vera@correio.exemplo' });
  await button(page, 'Começar').click();
  await fill(page, { 'Nome *': 'Vera', 'Sobrenome *': 'Lúcia', 'Telefone *': '11987654321' });
  await fill(page, { 'Crie uma senha *': 'segredo', 'Repita a senha *': 'segredo' });
  // The nickname is proposed from both names, in lower case and without the accent: Vera Lúcia
  // gives vera.lucia.
  await expect(field(page, 'Apelido *')).toHaveValue('vera.lucia');
  await button(page, 'Continuar').click();
  await choose(page, field(page, /descreve você/), 'Imobiliária');
  await button(page, 'Abrir minha imobiliária').click();
  await expect(page.getByRole('heading', { name: /, Vera/ })).toBeVisible();
  // Without deals the card explains itself; the end of the walk expects figures in the same card.
  await expect(await card(page, 'billing')).toContainText('Cada negócio ganho entra neste gráfico');
  await expect(page.getByText('Novos recursos e melhorias')).toHaveCount(0);
}

export async function nameTheAgency(page: Page): Promise<void> {
  await page.locator('#menu-administrator').click();
  await openEntry(page, 'Empresa');
  const form = page.locator('real-estate-form');
  // The agency starts with the name of the person who signed up.
  await expect(field(form, 'Nome fantasia *')).toHaveValue('Vera Lúcia');
  // The company name and CNPJ must turn up later in the text of the agreement.
  await fill(form, {
    'Nome fantasia *': 'Vera Imóveis',
    'Razão social *': 'Vera Imóveis Ltda',
    CNPJ: '11222333000181',
  });
  await save(form);
}

/** Fills in all data that contracts need of their parties. */
export async function describeWoman(form: Locator, name: string, cpf: string): Promise<void> {
  // The name must be exactly two words: Olga Ribeiro gives Olga and Ribeiro, while a third word
  // would be dropped. The first also begins the e-mail in lower case.
  const [first, last] = name.split(' ') as [string, string];
  await fill(form, { 'Nome *': first, 'E-mail': `${first.toLowerCase()}@correio.exemplo` });
  // Matching the beginning of the label accepts it with or without the star of a required field,
  // as the helper fills in forms for both contacts and leads.
  await field(form, /^Sobrenome/).fill(last);
  await form.getByText('Feminino').click();
  // The CPF and the address are in sections that have to be opened before their fields can be
  // filled.
  await button(form, 'Dados pessoais: Preencher').click();
  await fill(form, { CPF: cpf });
  await button(form, 'Endereço: Preencher').click();
  await fill(form, { Endereço: 'Rua Harmonia, 20' });
}

export async function registerOwner(page: Page): Promise<void> {
  // The text for an empty list proves that no earlier contact exists.
  await openEmpty(page, 'contacts', 'Não há contatos ativos. Adicione um');
  await expect(page.getByText('Escolha alguém da lista')).toBeHidden();
  await propertyForm.add(page, 'Pessoa');
  const form = page.getByRole('dialog', { name: 'Adicionar', exact: true });
  await describeWoman(form, 'Olga Ribeiro', '11144477735');
  await save(form);
  await expect(page.getByRole('heading', { name: 'Olga Ribeiro' })).toBeVisible();
}

export async function registerProperty(page: Page): Promise<void> {
  await openEmpty(page, 'properties', 'Não há imóveis ativos. Adicione um');
  await propertyForm.add(page);
  await propertyForm.field(page, 'Rua e número *').fill('Capote Valente 500');
  await page.getByRole('option', { name: /Rua Capote Valente, 500/ }).click();
  // The district comes with the chosen suggestion, so waiting for it makes sure that the address
  // has been taken over.
  await expect(propertyForm.field(page, 'Bairro *')).toHaveValue('Pinheiros');
  await propertyForm.choose(page, 'Finalidade *', 'Residencial');
  await propertyForm.choose(page, 'Tipo *', 'Apartamento');
  // This differs on purpose from the 3000 of the later deal, so the lease shows which of the two
  // amounts it took.
  await propertyForm.field(page, 'Valor do aluguel').fill('3200');
  const owners = page.locator('property-form-owners');
  await button(owners, /Adicionar/).click();
  await owners.getByRole('combobox').fill('Olga');
  await page.getByRole('option', { name: 'Olga Ribeiro' }).click();
  // A single owner gets the whole share without typing it.
  await expect(field(owners, 'Participação')).toHaveValue('100');
  await propertyForm.save(page);
  await expect(page.locator('property-header')).toContainText('Adicionar fotos');
}

/**
 * Needs the page of the property to be open, as the stage before leaves it.
 */
export async function addPhoto(page: Page): Promise<void> {
  await openGallery(page);
  await pick(page, page.getByRole('menuitem', { name: 'Fotos' }), [photo('sala.jpg')]);
  await save(page.locator('photo-category-form'));
  await button(gallery(page), 'Salvar').click();
  // The button goes away once the order of saving is through, and only then is the tile checked
  // and the gallery left.
  await expect(button(gallery(page), 'Salvar')).toHaveCount(0);
  await expect(tile(page, 'sala.jpg')).toBeVisible();
  await button(gallery(page), 'Voltar').click();
  await expect(page.locator('property-header')).toContainText('1 Foto');
}
