/*
 * Works with the agency's property lists on a wide screen: searching, filtering, acting on several
 * rows, drawing on the map and picking a property for a form. Expected numbers aren't written down
 * but counted in the server's own records with the same conditions, so they follow the sample
 * data. Tests start by signing in and waiting for rows, and actions on several properties go
 * through a toolbar that needs a selection first.
 */
import type { Locator, Page } from '@playwright/test';
import { addButton } from '#e2e/add-button';
import { expect, type Product, signIn, test } from '#e2e/product';
import { propertyRecords } from '#local/properties/property-records';

const AGENCY = 'serra-azul';
const button = (page: Page | Locator, name: string): Locator => page.getByRole('button', { name, exact: true });
/**
 * A page can hold more than one grid, and only the rows of the first are meant.
 */
const rows = (page: Page | Locator): Locator => page.getByRole('grid').first().getByRole('row');
const count = (page: Page): Locator => page.locator('list-head .count');

async function openProperties(page: Page, product: Product, who?: string): Promise<void> {
  await signIn(page, product, who);
  await page.locator('#menu-properties').click();
  // The first row tells that the list has loaded, so callers can search or select at once.
  await expect(rows(page).first()).toBeVisible();
}

async function chooseList(page: Page, name: string): Promise<void> {
  // The list's title is itself the button that opens the choice of lists.
  await page.locator('list-head h1').getByRole('button').click();
  await page.getByRole('option', { name }).click();
}

/**
 * Needs at least one selected row, because the toolbar is there only during a selection.
 */
async function act(page: Page, name: string): Promise<void> {
  await button(page.getByRole('toolbar'), 'Ações').click();
  await page.getByRole('menuitem', { name }).click();
}

test('a suggestion finds a neighborhood, which the filter narrows further and a restart remembers', async ({
  page,
  product,
}) => {
  const records = propertyRecords(product.services);
  await openProperties(page, product);
  await chooseList(page, 'Meus imóveis');
  await page.getByRole('searchbox').fill('pinh');
  await page.getByRole('option', { name: 'Bairro: Pinheiros, São Paulo' }).click();
  // The count asks for the neighborhood alone, so the search covers the whole agency although
  // 'Meus imóveis' was chosen before.
  await expect(page.locator('result-strip')).toContainText(
    `${records.count(AGENCY, { neighborhood: 'pinheiros' })} resultados`,
  );
  // Escape keeps the search.
  await page.getByRole('searchbox').press('Escape');
  // The first result opens beside the list by itself, and its row is marked as the current one.
  await expect(page).toHaveURL(/#\/properties\/\d+\/serra-azul$/);
  await expect(rows(page).first()).toHaveAttribute('aria-current');

  await page.reload();
  await button(page.locator('list-head'), 'Filtrar').click();
  const filter = page.locator('property-filter');
  await expect(filter.getByRole('listitem')).toContainText('Pinheiros - São Paulo');
  await filter.getByText('Alugar').click();
  await filter.getByRole('radiogroup', { name: 'Quartos' }).getByText('2+').click();
  await button(filter, 'Aplicar').click();
  // The test picks only renting and two or more bedrooms. That the property is active and
  // available is added by the filter on its own.
  const wanted = { neighborhood: 'pinheiros', active: true, status: 'available', for_rent: true, bedroom: { from: 2 } };
  await expect(count(page)).toHaveText(String(records.count(AGENCY, wanted)));

  await button(page.locator('result-strip'), 'Limpar').click();
  // Clearing leads back to the ordinary list, which holds active properties and leaves buildings
  // out.
  await expect(count(page)).toHaveText(String(records.count(AGENCY, { active: true, building: false })));
});

test('several are shared, inactivated within a search, and activated again', async ({ page, product }) => {
  await openProperties(page, product);
  await page.getByRole('searchbox').fill('moema');
  await page.keyboard.press('Enter');
  await expect(page.locator('result-strip')).toContainText('resultados');
  // A click with Ctrl, or Cmd on a Mac, selects a row instead of opening it.
  const selectTwo = async (): Promise<void> => {
    for (const place of [0, 1])
      await rows(page)
        .nth(place)
        .click({ modifiers: ['ControlOrMeta'] });
  };
  await selectTwo();
  await act(page, 'Compartilhar no WhatsApp');
  const message = page.getByRole('dialog').locator('textarea');
  // The pattern is anchored at the end and allows exactly two links after the greeting. Removing a
  // property must take its link out, and choosing another must bring the number back to two.
  await expect(message).toHaveValue(/para você:\n🏠 https:\S+\n\n🏠 https:\S+\n$/);
  await page.locator('whatsapp-send .property button').first().click();
  await expect(message).toHaveValue(/para você:\n🏠 https:\S+\n$/);
  await page.getByRole('button', { name: 'Escolher imóveis' }).click();
  await page.locator('search-properties property-item').nth(4).click();
  await button(page, 'Confirmar').click();
  await expect(message).toHaveValue(/para você:\n🏠 https:\S+\n\n🏠 https:\S+\n$/);
  await page.keyboard.press('Escape');
  // The selection has to be gone before two rows are selected again, as the helper counts on
  // starting with none.
  await expect(page.getByRole('toolbar')).toHaveCount(0);

  await selectTwo();
  await act(page, 'Inativar');
  await expect(page.getByText('Inativados: 2')).toBeVisible();
  // Inactivated properties stay within the search result and are only marked there, so the search
  // isn't lost.
  await expect(rows(page).first()).toContainText(/Inativo.*Moema/s);
  await expect(page.locator('result-strip')).toBeVisible();

  await chooseList(page, 'Inativos');
  // Choosing a list ends the search, so the two rows selected next are simply the first inactive
  // ones.
  await expect(page.locator('result-strip')).toHaveCount(0);
  await selectTwo();
  await act(page, 'Ativar');
  // Without exact this would also match the earlier notice 'Inativados: 2', since text is
  // otherwise found inside longer words and regardless of case.
  await expect(page.getByText('Ativados: 2', { exact: true })).toBeVisible();
  // Counted after the activation was confirmed, so the two properties are already missing from the
  // number.
  const inactive = propertyRecords(product.services).count(AGENCY, { active: false });
  await expect(count(page)).toHaveText(String(inactive));
});

test("a broker isn't offered to delete, and learns which properties weren't theirs to change", async ({
  page,
  product,
}) => {
  // An active property of another broker, which the user signing in next may see but not change.
  const [theirs] = propertyRecords(product.services).all(AGENCY, { active: true, users: { has: 'sofia-camargo' } });
  await openProperties(page, product, 'bruno');
  await page.getByRole('searchbox').fill(theirs!.code);
  await page.getByRole('option', { name: /^Código/ }).click();
  await expect(page.locator('result-strip')).toContainText('resultado');
  // The row is found by its exact code, because a short code could also be part of another text.
  await rows(page)
    .filter({ has: page.getByText(theirs!.code, { exact: true }) })
    .click({ modifiers: ['ControlOrMeta'] });
  await button(page.getByRole('toolbar'), 'Ações').click();
  await expect(page.getByRole('menuitem', { name: 'Inativar' })).toBeVisible();
  // The entry above shows that the menu is open; before that, a count of zero would prove nothing.
  await expect(page.getByRole('menuitem', { name: 'Excluir' })).toHaveCount(0);
  await page.getByRole('menuitem', { name: 'Inativar' }).click();
  await expect(page.getByText('Você não tem permissão para alterar este imóvel')).toBeVisible();
});

test('an area drawn on the map finds what lies inside', async ({ page, product }) => {
  await openProperties(page, product);
  await button(page, 'Mapa').click();
  const map = page.locator('properties-map');
  // The wording tells whether the number belongs to the whole map or to the drawn area. Waiting
  // for it keeps an earlier number from being read.
  const found = async (where: string): Promise<number> => {
    await expect(map.locator('section > p')).toContainText(where);
    return Number(/\d+/.exec(await map.locator('section > p').innerText())![0]);
  };
  const all = await found('no mapa');
  const { x, y, width, height } = (await map.locator('map-view').boundingBox())!;
  // Draw two triangles that cover the map together.
  const halves: number[] = [];
  // On a map of 400 by 300 the first path runs from (4, 4) over (396, 4) and (396, 296) back to
  // the start, the second over (4, 296) and (396, 296). They share the diagonal and together fill
  // the map up to a margin of 4 pixels.
  for (const corner of [
    [width - 4, 4],
    [4, height - 4],
  ] as const) {
    await button(map, 'Desenhar área').click();
    await expect(map.locator('map-sketch')).toBeVisible();
    await page.mouse.move(x + 4, y + 4);
    await page.mouse.down();
    // The steps produce moves between the corners, so the sketch receives a line and not just its
    // ends.
    for (const [across, down] of [corner, [width - 4, height - 4], [4, 4]])
      await page.mouse.move(x + across!, y + down!, { steps: 4 });
    await page.mouse.up();
    halves.push(await found('na área desenhada'));
    await button(map, 'Apagar desenho').click();
  }
  // If one half found everything and the other nothing, the sum would still be right, so both must
  // find something.
  expect(Math.min(...halves)).toBeGreaterThan(0);
  expect(halves[0]! + halves[1]!).toBe(all);
});

test("partners' properties follow the agency's own, and can be seen alone", async ({ page, product }) => {
  await openProperties(page, product);
  const group = page.locator('network-group').first();
  // The partners' groups come after the agency's own properties, so the list has to be scrolled to
  // reach them.
  await group.scrollIntoViewIfNeeded();
  await expect(group.getByRole('row')).toHaveCount(3);
  await button(group, 'Só esta rede').click();
  await expect(page.locator('result-strip')).toContainText('Imóveis sem Fronteiras');
  // The group showed three rows before. A fifth row exists only when the partners' properties are
  // listed in full.
  await rows(page).nth(4).click();
  // The address must name neither the plain list nor the agency itself, so the opened property
  // belongs to a partner.
  await expect(page).not.toHaveURL(/\/all\/$|serra-azul$/);
  await expect(page.locator('long-list [aria-current]')).toHaveCount(1);
});

test('a form picks its property, while the filter searches as it changes', async ({ page, product }) => {
  await signIn(page, product);
  await page.locator('#menu-contacts').click();
  await addButton(page).click();
  await page.getByRole('menuitem', { name: 'Pessoa' }).click();
  await page.locator('linked-property').getByRole('button').click();
  const picker = page.locator('search-properties');
  await picker.getByRole('searchbox').fill('sumaré');
  await button(picker, 'Filtrar').click();
  // The choice takes effect at once, with no click on 'Aplicar' as in the list's own filter.
  await picker.getByRole('radiogroup', { name: 'Quartos' }).getByText('3+').click();
  // A typed text also finds properties that aren't available.
  const wanted = { neighborhood: 'sumare', active: true, for_sale: true, bedroom: { from: 3 } };
  // The typed name has an accent and the one in the query doesn't, and both must find the same
  // properties. At least one has to fit, as the first is picked below.
  const fitting = propertyRecords(product.services).all(AGENCY, wanted, ['touched']);
  await expect(rows(picker)).toHaveCount(fitting.length);
  await rows(picker).filter({ hasText: fitting[0]!.address }).click();
  await button(picker, 'Confirmar').click();
  await expect(page.locator('linked-property')).toContainText(`${fitting[0]!.code} - ${fitting[0]!.address}`);
});
