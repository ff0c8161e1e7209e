/*
 * Checks two ways in which one property leads to others: a building that gets units, and a copy of
 * a single house. The walks prepare the demo house through `changeHouse`, work in the pages and
 * then compare the stored records with what the pages show. In the first walk the values build up
 * from step to step, from creating units through copying, readjusting and saving to the totals in
 * the mirror, so a changed number early on alters the checks further down.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, type Product, test } from '#e2e/product';
import { propertyRecords, type StoredProperty } from '#local/properties/property-records';
import { AGENCY, changeHouse, openHouse, useMenu } from './details-steps.ts';
import { button, enter, field, save, stored } from './form-steps.ts';

/**
 * Reads the records afresh at each call. Sorting by id gives the units a fixed order, which the
 * walk relies on when it picks one by its index.
 */
const unitsOf = (product: Product, building: StoredProperty): StoredProperty[] =>
  propertyRecords(product.services)
    .all(AGENCY, { building_id: building.db_id })
    .sort((a, b) => a.db_id - b.db_id);
const mirror = (page: Page): Locator => page.locator('property-sales-mirror');

test('a building gets its units, their prices are copied and readjusted, and the mirror follows', async ({
  page,
  product,
}) => {
  // The building itself starts without a price, so the prices seen later come from the walk.
  const building = changeHouse(product, {
    building: true,
    building_name: 'Vila Nova',
    sale_value: null,
    site_publish: true,
  });
  await enter(page, product);
  await page.goto(`${product.address}/#/properties/${building.code}`);
  await expect(mirror(page)).toContainText('Ainda não há nada aqui');
  await useMenu(page, 'Criar unidades');
  await page.getByLabel('Várias unidades').check();
  await page.getByLabel('Bloco', { exact: true }).fill('A');
  await page.getByLabel('Unidades por andar').fill('2');
  await page.getByLabel('Andares').fill('2');
  await button(page, 'Criar').click();
  // A unit's number is its floor followed by its place on the floor: two floors with two units
  // each give 11, 12, 21 and 22.
  await expect(mirror(page).locator('.units button')).toHaveText(['11', '12', '21', '22']);

  // A colleague changes a unit while the mirror is open.
  propertyRecords(product.services).update(AGENCY, unitsOf(product, building)[0]!.db_id, { area: 71 });
  await button(mirror(page), 'Editar todas as unidades').click();
  const table = page.locator('property-unities');
  const cells = (column: string): Locator => table.locator(`[data-column=${column}] input`);
  // The table has to show the colleague's 71, not the value from when the mirror was opened.
  // Saving an old value would undo that change.
  await expect(cells('area').first()).toHaveValue(/^71/);
  // Makes the last unit differ from the others in its bedrooms, which matters for the copying
  // below.
  await cells('bedroom').last().fill('9');
  await cells('sale_value').first().fill('1000');
  await button(table, 'Copiar para outras unidades').click();
  await button(page.locator('checkbox-list-modal'), 'Cancelar').click();
  // Cancelling must copy nothing, so the second unit still has no price.
  await expect(cells('sale_value').nth(1)).toHaveValue('');
  await button(table, 'Copiar para outras unidades').click();
  // Ticking this limits the copy to units with as many bedrooms as the first. Units 12 and 21 get
  // the price of 1000, while unit 22 with its 9 bedrooms gets none.
  await page.getByRole('checkbox', { name: /^Quarto/ }).check();
  await button(page, /^ok$/i).click();
  await button(table, 'Reajustar valores: Valor de venda').click();
  await expect(page.getByLabel('Índice')).toHaveValue('INCC-M');
  await expect(page.locator('annual-readjustment-popover li')).toHaveCount(12);
  await page.getByLabel('Percentual').fill('10');
  await button(page, 'Aplicar').click();
  await table.locator('[data-column=status] button').first().click();
  await page.getByRole('option', { name: 'Vendido' }).click();

  // Answers the first save of the second unit with a conflict, once. Other requests, and the
  // second attempt for this unit, reach the real server.
  const refused = `**/v1/property/${unitsOf(product, building)[1]!.db_id}`;
  const json = { message: 'Property not available', held_by: { kind: 'reserve' } };
  await page.route(refused, (route) => route.fulfill({ status: 409, json }), { times: 1 });
  const unsaved = table.getByRole('img', { name: 'Não foi salva: Este imóvel está reservado.' });
  // All four units have changes at first. Three are saved and the refused one stays marked, so the
  // second round counts 1, succeeds and closes the table.
  for (const count of [4, 1]) {
    await button(table, 'Salvar').click();
    await expect(page.getByRole('alertdialog')).toContainText(`alteradas: ${count}`);
    await button(page.getByRole('alertdialog'), 'Sim').click();
    await expect(unsaved).toHaveCount(count > 1 ? 1 : 0);
  }
  await expect(table).toHaveCount(0);
  // 10 percent on 1000 gives 1100 for three units. The unit without a price stays null and doesn't
  // become 0.
  expect(unitsOf(product, building).map((unit) => unit.sale_value)).toEqual([1100, 1100, 1100, null]);
  // New units have no texts for the site until they are saved.
  expect(unitsOf(product, building).every((unit) => unit.site_title && unit.site_meta_description)).toBe(true);
  // The total is 3 × 1100 = 3300; the unit without a price adds nothing.
  await expect(mirror(page).locator('dd')).toHaveText([/3\.300,00/, /1\.100,00/]);

  // The first unit was marked as sold in the table. Inactivating it replaces that state, and
  // activating it must bring back "Vendido", not make it available: the three available units stay
  // three in both rounds.
  for (const [entry, summary] of [
    ['Inativar', [/03\s+Disponíveis/, /01\s+Inativo/]],
    ['Ativar', [/03\s+Disponíveis/, /01\s+Vendido/]],
  ] as const) {
    await button(mirror(page), 'Ações').first().click();
    await page.getByRole('menuitem', { name: entry }).click();
    await button(page.getByRole('alertdialog'), 'Sim').click();
    // The message of the first round may still be visible in the second, hence `first()`.
    await expect(page.getByText('Situação da unidade alterada').first()).toBeVisible();
    // `as const` makes the list read-only, so a copy is passed where a changeable array is
    // expected.
    await expect(mirror(page).locator('.summary unit-status')).toHaveText([...summary]);
  }
  await button(mirror(page), 'Ver as propostas de compra').click();
  await expect(page.getByRole('dialog')).toContainText('Propostas');
  await page.keyboard.press('Escape');
  await button(mirror(page), '21').click();
  await expect(page.getByRole('dialog')).toContainText('Bloco A - Apto. 21');
});

test('one copy of a property is finished in the form, with keys and photos of its own', async ({ page, product }) => {
  // The source is sold, so that the check for an available copy proves the status wasn't simply
  // taken over.
  const source = changeHouse(product, { status: 'solded', set_status: 'solded' });
  await openHouse(page, product);
  await useMenu(page, 'Duplicar');
  await button(page, 'Avançar').click();
  await field(page, 'Complemento').fill('Fundos');
  await save(page);
  // Source and copy share the address, so the new complement is what tells them apart.
  const copy = stored(product, source.address).find(({ address_complement }) => address_complement === 'Fundos')!;
  await expect(page.locator('property-label')).toContainText(`Cód: ${copy.code}`);
  expect(copy.code).not.toBe(source.code);
  expect(copy).toMatchObject({ status: 'available', set_status: 'available' });
  expect(copy.photos).toHaveLength(source.photos.length);
  // The source must keep its own complement. Otherwise the form would have saved over it instead
  // of the copy.
  expect(propertyRecords(product.services).get(AGENCY, source.db_id)).toMatchObject({
    address_complement: source.address_complement,
  });
});
