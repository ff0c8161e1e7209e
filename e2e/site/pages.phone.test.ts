/*
 * Follows a page from its first draft to publication and checks how its address is made, then
 * edits it again while its record changes elsewhere. It ends by deleting a different page from the
 * list. The browser does the writing, and the services confirm what was stored.
 */
import { addButton } from '#e2e/add-button';
import { expect, test } from '#e2e/product';
import { AGENCY, button, save, useRowMenu } from '#e2e/users/steps';
import { siteContents } from '#local/site/site-contents';
import { openSection } from './menus-steps.ts';

test('a page is written and published, and a draft is deleted', async ({ page, product }) => {
  await openSection(page, product, 'Páginas', 'Páginas do site');
  const list = page.locator('site-contents');
  await addButton(list).click();
  const editor = page.locator('site-content-editor');
  await editor.getByLabel('Título').fill('Quem somos?');
  // The address follows the title: "Quem somos?" turns into "quem-somos", in lower case, with a
  // hyphen for the space and no question mark.
  await expect(editor.getByLabel('Endereço da página')).toHaveValue('quem-somos');
  await editor.getByRole('textbox', { name: 'Conteúdo' }).fill('Vinte anos nos Jardins.');
  await editor.getByRole('switch', { name: 'Publicar' }).check();
  await button(editor, 'Salvar').click();
  await expect(editor).toContainText('Outra página já tem este endereço');
  // A typed address is tidied in the same way, here to "nossa-historia". The title is changed
  // afterwards on purpose, since it must no longer overwrite an address that was set by hand.
  await editor.getByLabel('Endereço da página').fill('Nossa história');
  await editor.getByLabel('Título').fill('Vinte anos');
  await save(editor);
  const row = list.getByRole('row', { name: /Vinte anos/ });
  await expect(row).toContainText('/nossa-historia');
  expect(siteContents(product.services).all(AGENCY, { url: 'nossa-historia' })).toMatchObject([
    { content: expect.stringContaining('Vinte anos nos Jardins.'), publish: true },
  ]);

  await row.getByText('Vinte anos').click();
  await expect(editor.getByRole('textbox', { name: 'Conteúdo' })).toHaveText('Vinte anos nos Jardins.');
  // Nothing was edited, so the editor must close without asking.
  await button(editor, 'Fechar').click();
  await expect(editor).toBeHidden();

  // A colleague links the page in a menu while it is open here.
  await row.getByText('Vinte anos').click();
  await editor.getByLabel('Título').fill('Trinta anos');
  const pages = siteContents(product.services);
  const [stored] = pages.all(AGENCY, { url: 'nossa-historia' });
  const linked = { menu_id: { 'main-menu': 1 }, linked_menu: true };
  // The record changes behind the open editor, which still holds the older values. Saving there
  // has to keep the menu link and store the new title as well.
  pages.update(AGENCY, stored!.db_id, linked);
  await save(editor);
  expect(pages.get(AGENCY, stored!.db_id)).toMatchObject({ ...linked, title: 'Trinta anos' });

  await useRowMenu(page, 'Trabalhe conosco', 'Excluir');
  await button(page.getByRole('alertdialog'), 'Excluir').click();
  await expect(list.getByText('Trabalhe conosco')).toBeHidden();
});
