/*
 * Works on a deal by touch: one test links it to another deal, follows the link and removes it,
 * the other leaves the form with unsaved input.
 */
import { expect, test } from '#e2e/product';
import { button, HOUSE, openDeal, stored, STUDIO } from './deal-page-steps.ts';

test('a deal is linked to another, which opens from it, and the link is removed', async ({ page, product }) => {
  await openDeal(page, product, HOUSE);
  await page.getByRole('tab', { name: 'Vínculos' }).tap();
  await button(page, 'Vínculos: Adicionar').tap();
  await button(page, 'Negócios: Adicionar').tap();
  await page.locator('deal-search').getByRole('searchbox').fill('morar perto');
  await page.locator('deal-search').getByRole('row').filter({ hasText: STUDIO }).tap();
  // Without a link type the first attempt must be refused with a message, and the chosen deal must
  // be kept for the second.
  await button(page, 'Criar').tap();
  await expect(page.getByText('Escolha o tipo de vínculo.').first()).toBeVisible();
  await page.getByLabel('Tipo de vínculo').tap();
  await page.getByRole('option', { name: 'Depende de' }).tap();
  await button(page, 'Criar').tap();

  const links = page.locator('deal-linked-items');
  await expect(links.locator('h4')).toHaveText('Depende de');
  await links.getByText(STUDIO).tap();
  // The first deal may still be on the page behind the linked one, so the visible heading is
  // checked.
  await expect(page.locator('deal-info h2:visible')).toContainText(STUDIO);
  await page.getByRole('button', { name: 'Voltar' }).tap();
  await button(links, `Remover ${STUDIO}`).tap();
  await button(page, 'Sim').tap();
  await expect(links).toContainText('Nenhum negócio está vinculado');
  await expect.poll(() => stored(product, HOUSE).links).toEqual([]);
});

test('leaving the form asks about a percentage that is still being typed', async ({ page, product }) => {
  await openDeal(page, product, HOUSE);
  await button(page, 'Ações').tap();
  await page.getByRole('menuitem', { name: 'Editar' }).tap();
  // fill doesn't leave the field, so the 3 has not been converted into an amount when the page
  // goes back. The form must still count it as a change.
  await page.locator('deal-form').getByLabel('Comissão (%)').fill('3');
  await page.goBack();
  await expect(page.getByRole('alertdialog')).toContainText('Sair sem salvar');
});
