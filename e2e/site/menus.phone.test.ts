/*
 * Builds a footer group on a phone that also works as a link, then moves an existing entry into it
 * by editing that entry. The second half needs the group from the first, as it is offered as a
 * destination in the form.
 */
import { addButton } from '#e2e/add-button';
import { expect, test } from '#e2e/product';
import { AGENCY, button, choose, useRowMenu } from '#e2e/users/steps';
import { siteMenuEntries } from '#local/site/menu-entries';
import { openSection } from './menus-steps.ts';

test('on a phone the footer gets a group that is also a link, and an entry is moved into it', async ({
  page,
  product,
}) => {
  await openSection(page, product, 'Menus');
  const form = page.locator('site-menu-content-form');
  const group = page.getByRole('region', { name: 'Blog' });
  await choose(page, button(page, 'Menu principal'), 'Menu do rodapé');
  // A group of the footer menu must be visible before adding, so that the new one is not made in
  // the main menu.
  await expect(page.getByRole('region', { name: 'Redes' })).toBeVisible();
  await addButton(page.locator('site-menu')).tap();
  await form.getByLabel('Título').fill('Blog');
  await form.getByText('O grupo é um link').tap();
  await form.getByText('Outro endereço').tap();
  await form.getByRole('textbox', { name: 'Endereço' }).fill('blog.serraazul.exemplo');
  await button(form, 'Salvar').tap();
  await expect(group).toBeVisible();
  expect(siteMenuEntries(product.services).all(AGENCY, { group: 'Blog' })).toMatchObject([
    { menu: 'footer-menu', url: 'https://blog.serraazul.exemplo' },
  ]);

  await useRowMenu(page, 'Quem somos', 'Editar');
  await expect(button(form, 'Remover Quem somos')).toBeVisible();
  await form.getByText('Blog').tap();
  await button(form, 'Salvar').tap();
  // The array form also demands that the group holds exactly one entry.
  await expect(group.locator('.item .name')).toHaveText(['Quem somos']);
});
