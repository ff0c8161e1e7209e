/*
 * Takes one draft through the list of analyses on a phone: it is filtered, gets its applicant
 * anew, is renamed and deleted. The filter stays on drafts all the time, so the renamed draft is
 * still listed, and the list is empty once it is gone.
 */
import { expect, signIn, test } from '#e2e/product';
import { answer, applicant, choose, form, input, rows } from './analysis-steps.ts';
import { button, pickContact } from './wizard-steps.ts';

test('on a phone drafts are found by the filter, edited and deleted', async ({ page, product }) => {
  await signIn(page, product, 'bruno');
  await button(page, 'Menu').tap();
  await page.locator('#menu-analysis_financing').tap();
  await expect(rows(page)).toHaveCount(4);
  await button(page, /^Filtrar/).tap();
  await page.locator('filter-choice').getByText('Rascunho').tap();
  await button(page, 'Aplicar').tap();
  // An array with one pattern also demands that exactly one row is left of the four.
  await expect(rows(page)).toHaveText([/Beatriz Nogueira/]);

  await rows(page).getByText('Beatriz Nogueira').tap();
  // A locator is resolved at each use, so this one also finds the applicant who is linked again
  // below.
  const beatriz = applicant(page, 'Beatriz Nogueira');
  await button(beatriz, 'Remover Beatriz Nogueira').tap();
  await button(form(page), 'Vincular contatos').tap();
  await pickContact(page, 'Beatriz Nogueira');
  await expect(input(beatriz, 'Movimentação mensal')).toHaveValue('6.900,00');
  await choose(beatriz, 'Papel no aluguel', 'Fiador');
  await input(form(page), 'Nome da análise (opcional)').fill('Fiadora');
  await button(form(page), 'Salvar e sair').tap();
  await expect(rows(page)).toHaveText([/Fiadora/]);

  await button(page, 'Ações: Fiadora').tap();
  await page.getByRole('menuitem', { name: 'Excluir' }).tap();
  await answer(page, 'Excluir esta análise?', 'Sim');
  await expect(page.getByText('Nenhuma análise nesta situação')).toBeVisible();
});
