/*
 * Adds two kinds of link to one group of the main menu, a page and a property search, and then
 * changes the order of the groups. Along the way it saves incomplete forms, loses writes and
 * discards a change, to show that a later attempt still works. Results are checked both on the
 * page and in the stored entries.
 */
import { expect, test } from '#e2e/product';
import { AGENCY, button, choose, loseNextWrite, useRowMenu } from '#e2e/users/steps';
import { siteContents } from '#local/site/site-contents';
import { siteMenuEntries } from '#local/site/menu-entries';
import { openSection } from './menus-steps.ts';

test('a page and a search are linked in a menu, which is then reordered', async ({ page, product }) => {
  await openSection(page, product, 'Menus');
  const group = page.getByRole('region', { name: 'Anuncie' });
  const items = group.locator('.item .name');
  const form = page.locator('site-menu-content-form');

  await button(group, 'Adicionar item').click();
  await form.getByLabel('Título').fill('Carreira');
  await form.getByText('Página do site').click();
  await expect(button(form, 'Escolher página')).toBeVisible();
  // Saving without a page still creates the entry, together with a request to choose one. That is
  // why the test goes on by editing "Carreira" instead of adding it again.
  await button(form, 'Salvar').click();
  await expect(page.getByText('Escolha a página a que o link leva')).toBeVisible();
  await expect(items).toHaveText(['Carreira']);
  await useRowMenu(page, 'Carreira', 'Editar');
  await button(form, 'Escolher página').click();
  await page.getByRole('row').filter({ hasText: 'Trabalhe conosco' }).click();
  await expect(button(form, 'Remover Trabalhe conosco')).toBeVisible();
  // The wildcard matches the write of a single entry. The reorder at the end uses the path without
  // it.
  await loseNextWrite(page, 'site-menu/main-menu/*');
  await button(form, 'Salvar').click();
  await expect(form.getByText('O menu não foi salvo')).toBeVisible();
  // The form stays open after the failure with the chosen page in it, and the list must still show
  // one "Carreira", not two.
  await button(form, 'Salvar').click();
  await expect(items).toHaveText(['Carreira']);
  // Linking a page also changes the page's own record, which is marked as linked and has to be
  // published.
  await expect
    .poll(() => siteContents(product.services).all(AGENCY, { url: 'trabalhe-conosco' })[0])
    .toMatchObject({ publish: true, linked_menu: true });

  await button(group, 'Adicionar item').click();
  await form.getByLabel('Título').fill('Em Pinheiros');
  await form.getByRole('radiogroup', { name: 'Interesse' }).getByText('Alugar').click();
  await choose(page, form.getByLabel('Ordem'), 'Menor preço');
  // Text that matches no neighbourhood must not be saved as a filter. The form stays open and puts
  // the focus back on the field.
  await form.getByLabel('Bairro').fill('Bairro que não existe');
  await button(form, 'Salvar').click();
  await expect(form.getByRole('combobox', { name: 'Bairro' })).toBeFocused();
  await form.getByRole('combobox', { name: 'Bairro' }).fill('pinh');
  await page.getByRole('option', { name: /^Pinheiros, São Paulo/ }).click();
  await expect(button(form, 'Remover Pinheiros - São Paulo')).toBeVisible();
  await button(form, 'Salvar').click();
  await expect(items).toHaveText(['Carreira', 'Em Pinheiros']);
  const saved = siteMenuEntries(product.services).all(AGENCY, { group: 'Anuncie' });
  // One choice in the form can fill several parameters: "Menor preço" becomes order min_value with
  // direction asc. Neighbourhoods are grouped under their city.
  expect(saved.find(({ title }) => title === 'Em Pinheiros')?.link?.query_params).toMatchObject({
    availability: 'rent',
    order: 'min_value',
    direction: 'asc',
    neighborhood: [{ city: 'São Paulo', neighborhoods: ['Pinheiros'] }],
  });

  const order = page.locator('reorder-site-menu-modal');
  const groups = page.locator('site-menu .head .name');
  // The Home key takes the focused group to the first place, and the list is checked before
  // anything else is clicked.
  const moveToTop = async (name: string): Promise<void> => {
    await button(page, 'Ordenar grupos').click();
    await order.getByRole('button', { name }).press('Home');
    await expect(order.getByRole('listitem').first()).toContainText(name);
  };
  // This move is thrown away. "Contato" is last in the final order, which shows that nothing of it
  // was kept.
  await moveToTop('Contato');
  await button(order, 'Cancelar').click();
  await button(page, 'Descartar').click();
  await expect(order).toHaveCount(0);
  await moveToTop('Anuncie');
  // The failed save leaves the dialog open with the new order, so the same button can simply be
  // clicked again.
  await loseNextWrite(page, 'site-menu/main-menu');
  await button(order, 'Salvar').click();
  await expect(order.getByText('Erro', { exact: true })).toBeVisible();
  await button(order, 'Salvar').click();
  await expect(groups).toHaveText(['Anuncie', 'Comprar', 'Alugar', 'Contato']);
});
