/*
 * Drives the property form through the page and reads the outcome straight from the stored
 * records, so a test can compare what was typed with what was kept. A run signs in and opens the
 * list first, then opens a form, fills it in and saves it. Locators take the last form on the
 * page, because one form can lie over another.
 */
import type { Locator, Page } from '@playwright/test';
import { addButton } from '#e2e/add-button';
import { actAsInstalledApp, appIsKept } from '#e2e/installed-app';
import { expect, type Product, signIn } from '#e2e/product';
import { propertyRecords, type StoredProperty } from '#local/properties/property-records';

/**
 * A string has to match the whole name, while a pattern decides for itself how much it matches.
 */
export const button = (page: Page | Locator, name: string | RegExp): Locator =>
  page.getByRole('button', { name, exact: typeof name === 'string' });
/** A field of the topmost form. */
export const field = (page: Page, label: string): Locator =>
  page.locator('property-form').last().getByLabel(label, { exact: true });

/**
 * Reads the records afresh on each call, so it can be polled. No match gives an empty array.
 */
export const stored = (product: Product, address: string): StoredProperty[] =>
  propertyRecords(product.services)
    .all('serra-azul')
    .filter((property) => property.address === address);

export async function enter(page: Page, product: Product, who?: string): Promise<void> {
  // Keep the request to rate the app from opening.
  product.services.documents.update('usersProfile', 'ana-martins', { next_rating_date: '2100-01-01T00:00:00Z' });
  await signIn(page, product, who);
  // On a viewport under 720 pixels wide, the menu has to be opened before its entry can be
  // clicked. The viewport must have a fixed size.
  if (page.viewportSize()!.width < 720) await button(page, 'Menu').click();
  await page.locator('#menu-properties').click();
}

export async function add(page: Page, kind = 'Imóvel'): Promise<void> {
  await addButton(page).click();
  await page.getByRole('menuitem', { name: kind }).click();
}

export async function choose(page: Page, label: string, option: string): Promise<void> {
  await field(page, label).click();
  await page.getByRole('option', { name: option, exact: true }).click();
}

export async function fillFlat(page: Page): Promise<void> {
  await choose(page, 'Finalidade *', 'Residencial');
  await choose(page, 'Tipo *', 'Apartamento');
  await field(page, 'Valor de venda').fill('750000');
}

/**
 * `formsLeft` is the number of forms that stay open underneath, such as 1 after `editDevelopment`.
 * Waiting for that count also waits for the save to finish.
 */
export async function save(page: Page, formsLeft = 0): Promise<void> {
  await button(page, 'Salvar').last().click();
  await expect(page.locator('property-form')).toHaveCount(formsLeft);
}

/** Types a known name into the form of a new building, which opens the form of the known one. */
export async function editDevelopment(page: Page, name: string): Promise<void> {
  await add(page, 'Empreendimento');
  await field(page, 'Nome do empreendimento *').fill(name.toUpperCase());
  await page.keyboard.press('Tab');
  await button(page, 'Sim').click();
  await expect(field(page, 'Nome do empreendimento *')).toHaveValue(name);
}

/** Takes the installed app offline and fills in a new property's form. */
export async function beginOffline(page: Page, product: Product, address: string): Promise<void> {
  await actAsInstalledApp(page.context());
  // These waits start before `enter`, since the lists may arrive while it runs and a later wait
  // would miss them.
  const prepared = Promise.all(
    ['fields', 'features', 'types'].map((list) => page.waitForResponse(`**/property-${list}*`)),
  );
  await enter(page, product);
  await Promise.all([prepared, appIsKept(page)]);
  await page.context().setOffline(true);
  await add(page);
  await field(page, 'Rua e número *').fill(address);
  await field(page, 'Bairro *').fill('Cantareira');
  await field(page, 'Cidade *').fill('Mairiporã');
  await page.keyboard.press('Escape');
  await fillFlat(page);
}
