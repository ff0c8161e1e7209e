/*
 * Tests the deals board on a wide screen: moving cards, adding and finding deals, filtering, and
 * reaching a deal from a property. Cards are moved with real pointer, key and touch events, and
 * the result is checked both in the columns and in the stored deal. Because the page shows a move
 * before the server has confirmed it, the stored stage is polled rather than read once.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, signIn, test } from '#e2e/product';
import { dealRecords } from '#local/deals/deal-records';
import { card, cards, column, openBoard, storedStages } from './board-steps.ts';
import { AGENCY, button, HOUSE, refuseNextSave, stored, STUDIO } from './deal-page-steps.ts';

/** A point near the upper edge: a card dropped there is placed before this one. */
async function topOf(target: Locator): Promise<{ x: number; y: number }> {
  const { x, y } = (await target.boundingBox())!;
  return { x: x + 60, y: y + 20 };
}

async function drag(page: Page, what: Locator, before: Locator): Promise<void> {
  // Both points are measured before the button goes down, because the cards may shift as soon as
  // one is being carried.
  const [from, to] = [await topOf(what), await topOf(before)];
  await page.mouse.move(from.x, from.y);
  await page.mouse.down();
  // Several steps give the page a series of moves, as a hand would, instead of one jump.
  await page.mouse.move(to.x, to.y, { steps: 4 });
  await page.mouse.up();
}

const chip = (page: Page, name: string): Locator => page.locator('filter-panel label', { hasText: name });

test('a deal is moved by mouse, keyboard and touch, and a refused move is reverted', async ({ page, product }) => {
  // Looks up the name of the deal's stage in the store, not on the page.
  const stage = (): string =>
    storedStages(product, 'VND').find(({ db_id }) => db_id === stored(product, HOUSE).stage)!.name;
  await openBoard(page, product);
  const house = card(page, HOUSE);

  await drag(page, house, cards(page, 'Visita').last());
  // A favorite stays above the others.
  await expect(cards(page, 'Visita').first()).toContainText(HOUSE);
  await expect.poll(stage).toBe('Visita');
  // The figures of all columns are kept so that a refused move can be shown to restore them along
  // with the card.
  const figures = await page.locator('board-column board-figures').allTextContents();
  await refuseNextSave(page);
  await drag(page, house, cards(page, 'Atendimento').first());
  await expect(page.getByText(`“${HOUSE}” não foi movido`)).toBeVisible();
  await expect(cards(page, 'Visita').first()).toContainText(HOUSE);
  expect(await page.locator('board-column board-figures').allTextContents()).toEqual(figures);

  // The first row of the column is the deal that was just moved. Focus has to follow it into each
  // new column, or the second key press would have nothing to move.
  await column(page, 'Visita').getByRole('row').first().focus();
  for (const next of ['Proposta', 'Documentação']) {
    await page.keyboard.press('Shift+ArrowRight');
    await expect(column(page, next).getByRole('row').filter({ hasText: HOUSE })).toBeFocused();
  }
  await expect.poll(stage).toBe('Documentação');

  // Touch events are sent through the browser's debugging protocol, which lets the finger stay
  // down between steps. This works in Chromium only.
  const finger = await page.context().newCDPSession(page);
  const [from, to] = [await topOf(house), await topOf(cards(page, 'Proposta').first())];
  await finger.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [from] });
  // The finger may move only after the card has been picked up, because an earlier move could be
  // taken for scrolling.
  await expect(page.locator('.carried')).toBeVisible();
  // The first point lies 60 pixels below the start and the second is the target.
  for (const point of [{ ...from, y: from.y + 60 }, to])
    await finger.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: [point] });
  await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  await expect.poll(stage).toBe('Proposta');

  // The card is remembered by its code, since its place changes. Once it is a favorite, it rises
  // from third to second, behind the favorite that is already there.
  const plain = (await cards(page, 'Proposta').nth(2).locator('.code').textContent())!;
  await button(cards(page, 'Proposta').nth(2), 'Favorito').click();
  await expect(cards(page, 'Proposta').nth(1)).toContainText(plain);
  await drag(page, cards(page, 'Proposta').nth(1), house);
  await expect(cards(page, 'Proposta').first()).toContainText(plain);
  // The number in favorite is a rank. The other card was dropped before this one, so this one is
  // now second.
  await expect.poll(() => stored(product, HOUSE).favorite).toBe(2);
});

test('a new deal is added to its column, and columns keep their scroll position after a deal was opened', async ({
  page,
  product,
}) => {
  // The id and the code are left out, so that the copies do not repeat those of the deal they are
  // made from.
  const { db_id: _id, code: _code, ...sample } = stored(product, HOUSE);
  for (let number = 1000; number < 1060; number++)
    dealRecords(product.services).insert(AGENCY, { ...sample, number, favorite: 0, title: `Compra ${number}` });
  await openBoard(page, product);
  const scroller = column(page, 'Proposta').locator('.scroller');
  const far = card(page, 'Compra 1050');
  // Scrolls by 600 pixels at a time until the whole card is in view. Each look is kept short and
  // the next try follows without a pause, which carries the test quickly through 60 extra deals.
  await expect(async () => {
    await scroller.evaluate((element) => element.scrollBy(0, 600));
    await expect(far).toBeInViewport({ ratio: 1, timeout: 150 });
  }).toPass({ intervals: [0] });
  const place = await far.boundingBox();
  await far.locator('.title').click();
  await expect(page.locator('deal-info h2')).toContainText('Compra 1050');
  // Renamed while the deal is open, so the board has to show newer data when the user comes back
  // and still keep its position. The new title contains the old one, which keeps the locator
  // valid.
  dealRecords(product.services).update(AGENCY, stored(product, 'Compra 1050').db_id, { title: 'Compra 1050 revista' });
  await page.goBack();
  await expect(far).toContainText('revista');
  // With a precision of 0 digits, the card may be off by less than half a pixel.
  expect((await far.boundingBox())!.y).toBeCloseTo(place!.y, 0);

  const fillDeal = async (title: string): Promise<void> => {
    await button(page, 'Novo negócio').click();
    await page.getByRole('combobox', { name: 'Contato' }).fill('Helena Prado');
    await page.getByRole('option', { name: 'Helena Prado' }).click();
    await page.getByRole('textbox', { name: 'Valor *' }).fill('900000,00');
    await page.getByRole('dialog').getByLabel('Título').fill(title);
  };
  await fillDeal('Cobertura com vista');
  await button(page, 'Salvar').click();
  await expect(cards(page, 'Novo contato').first()).toContainText(/Cobertura com vista.*VND-\d+/s);

  await fillDeal('Casa para alugar');
  await page.getByRole('dialog').getByLabel('Funil').click();
  await page.getByRole('option', { name: 'Locação' }).click();
  await button(page, 'Salvar').click();
  // A deal of another pipeline does not belong to the columns on show, so a message says where it
  // went.
  await expect(page.getByText('Criado no funil Locação')).toBeVisible();
});

test('the board is searched, filtered by a saved filter and by a profile', async ({ page, product }) => {
  const shown = page.locator('board-column deal-item-card');
  await openBoard(page, product);
  await button(page, 'Buscar').click();
  await page.getByRole('searchbox').fill('perto do trabalho');
  await button(page, 'Buscar por descrição ou título').click();
  // A match outside the open pipeline appears in a column of its own.
  await expect(cards(page, 'Em outros funis')).toHaveText([new RegExp(STUDIO)]);
  await page.getByRole('searchbox').fill('André Kawasaki');
  await page.locator('contact-search-bar').getByRole('row').first().click();
  await expect(shown).toHaveText([new RegExp(HOUSE)]);

  await button(page, 'Filtros').click();
  await button(page, 'Criar filtro').click();
  const editor = page.locator('deal-filter-field');
  await editor.getByLabel('Nome').fill('O preço da casa');
  await editor.getByRole('button', { name: 'Adicionar' }).click();
  const condition = editor.locator('filter-condition').first();
  for (const [field, choice] of [
    ['Campo', 'Valor'],
    ['Condição', 'é'],
  ] as const) {
    await condition.getByLabel(field).click();
    await page.getByRole('option', { name: choice, exact: true }).click();
  }
  await button(editor, 'Salvar').click();
  // Saving without a value must not close the editor but lead the user to the empty field.
  await expect(condition.getByLabel('Valor')).toBeFocused();
  await condition.getByLabel('Valor').fill(`${stored(product, HOUSE).value},00`);
  await button(editor, 'Salvar').click();
  await button(page, 'O preço da casa').click();
  await button(page, 'Aplicar').click();
  await expect(page.locator('deals-page chosen-chips')).toContainText('O preço da casa');
  await expect(shown).toHaveText([new RegExp(HOUSE)]);

  await button(page, /^Filtros/).click();
  await page.getByRole('radio', { name: 'Perfil de busca' }).check();
  await chip(page, 'Temporada').click();
  await button(page, 'Aplicar').click();
  await expect(page.locator('deals-page header board-figures').first()).toHaveText('Nenhum negócio');
  await button(page, 'Limpar').click();
  // Clearing takes away the profile, yet the board still shows this single deal and not all of
  // them.
  await expect(shown).toHaveText([new RegExp(HOUSE)]);

  const pickProperty = async (row: number): Promise<void> => {
    await button(page, 'Escolher imóvel').click();
    await page.locator('search-properties').getByRole('row').nth(row).click();
    await button(page, 'Confirmar').click();
  };
  const property = page.locator('filter-panel chosen-chips');
  await button(page, /^Filtros/).click();
  await page.getByRole('radio', { name: 'Filtros' }).check();
  await pickProperty(0);
  // The name of the applied property is kept to tell later whether an abandoned choice has
  // replaced it.
  const name = (await property.textContent())!;
  await button(page, 'Aplicar').click();
  await expect(page.locator('deals-page header chosen-chips')).toContainText(name.trim());
  await button(page, /^Filtros/).click();
  await property.getByRole('button').click();
  await pickProperty(1);
  await expect(property).not.toHaveText(name);
  // The second property was picked but never applied. Closing the panel must drop it, so that
  // opening it again shows the first one.
  await button(page, 'Fechar').click();
  await button(page, /^Filtros/).click();
  await expect(property).toHaveText(name);
});

test('a property shows its matching deals and opens one', async ({ page, product }) => {
  await signIn(page, product);
  await page.locator('home-page').waitFor();
  // Starts from a property that was presented in this deal, which should therefore be among the
  // matches.
  const { property_code } = stored(product, HOUSE).properties_presented[0]!;
  await page.goto(`${product.address}/#/properties/${property_code}/${AGENCY}`);
  await page
    .locator('property-toolbar')
    .getByRole('button', { name: /negócios/i })
    .click();
  await page.locator('deals-matching-profile').getByText(HOUSE).click();
  await expect(page.locator('deal-info h2')).toContainText(HOUSE);
  // The list of matches must close by itself once a deal has been opened from it.
  await expect(page.getByRole('dialog')).toHaveCount(0);
});
