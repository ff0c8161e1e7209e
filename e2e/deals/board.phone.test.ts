/*
 * Runs the board with taps on a phone, where the stages are tabs. It moves a deal, closes the
 * filters by going back, and finds the deal again by search.
 */
import { expect, test } from '#e2e/product';
import { card, openBoard, storedStages } from './board-steps.ts';
import { button, HOUSE, stored } from './deal-page-steps.ts';

test('phones show one stage at a time, and a deal is moved to another one', async ({ page, product }) => {
  await openBoard(page, product);
  await page.getByRole('tab', { name: 'Proposta' }).tap();
  await button(card(page, HOUSE), 'Mover para outra etapa').tap();
  await page.getByRole('option', { name: 'Escritura' }).tap();
  await expect(card(page, HOUSE)).toHaveCount(0);
  // The stage chosen above is the last of its group, so the stored deal must carry that stage's
  // id.
  await expect.poll(() => stored(product, HOUSE).stage).toBe(storedStages(product, 'VND').at(-1)!.db_id);

  await page.getByRole('button', { name: 'Filtros: 1' }).tap();
  await expect(page.locator('filter-panel')).toBeVisible();
  // Going back has to close the panel only, as the test carries on with the board.
  await page.goBack();
  await expect(page.locator('filter-panel')).toHaveCount(0);
  await button(page, 'Buscar').tap();
  await page.getByRole('searchbox').fill(HOUSE);
  await button(page, 'Buscar por descrição ou título').tap();
  await expect(page.getByRole('tab', { selected: true })).toHaveText('Escritura');
  await card(page, HOUSE).getByText(HOUSE).tap();
  await expect(page.locator('deal-info h2')).toContainText(HOUSE);
});
