/*
 * Edits the look of the site in the builder and compares the result with the stored records. The
 * first test is one long session: the logo, layout, button and a new section go through a refused
 * save and a lost one before they are stored, and later steps count on the section made earlier.
 * The second test leaves a change unsaved and tries to sign out.
 */
import { expect, test } from '#e2e/product';
import { AGENCY, button, loseNextWrite, save } from '#e2e/users/steps';
import { siteOf, type StoredSite } from '#local/site/site-records';
import { savePage, siteParameters } from './builder-steps.ts';
import { drawing, pickFile, uploadFiles } from './files-steps.ts';
import { openSection } from './menus-steps.ts';

test('a logo is uploaded and picked, a section is added, and both are saved', async ({ page, product }) => {
  // Reads the site again at each call, so every check sees what is stored at that moment.
  const stored = (): StoredSite => siteOf(product.services, AGENCY);
  const before = stored().home;
  await openSection(page, product, 'Aparência', 'Aparência do site');
  const editor = page.locator('site-configuration');

  await editor.getByRole('button', { name: /^Cabeçalho/ }).click();
  const logo = editor.getByRole('group', { name: 'Logotipo da página inicial' });
  await button(logo, 'Trocar imagem').click();
  await uploadFiles(page, [drawing('marca-nova.svg')]);
  await pickFile(page, 'marca-nova.svg');
  // Picking changes the preview in the editor at once. The stored logo is compared further down,
  // after the save.
  await expect(logo.locator('img')).not.toHaveAttribute('src', before.logo);

  await editor.getByRole('button', { name: /^Modelo do site: / }).click();
  await editor.getByRole('button', { name: 'Modelo do site Avenida' }).click();
  await button(editor, 'Mirante').click();

  await editor.getByRole('button', { name: /^Imagem de destaque/ }).click();
  await button(editor, 'Editar botão').click();
  const own = page.locator('site-home-button-modal');
  await own.getByLabel('Texto do botão').fill('Nosso blog');
  await own.getByText('Outro endereço').click();
  await own.getByRole('textbox', { name: 'Endereço' }).fill('https://blog.serraazul.exemplo');
  await save(own, 'Aplicar');

  await button(editor, 'Adicionar seção').click();
  await page
    .locator('new-card-modal')
    .getByRole('button', { name: /^Colunas/ })
    .click();
  const cards = editor.locator('card-section');
  // The count includes the section just added, which is the last one and is therefore reached with
  // last() below.
  await expect(cards).toHaveCount(8);
  await cards
    .last()
    .getByRole('button', { name: /^Colunas/ })
    .click();
  // An empty name must stop the save and bring up a message in the editor, so a valid name is
  // filled in before the next attempt.
  await cards.last().getByLabel('Nome da seção').fill('');
  await button(editor, 'Salvar').click();
  await expect(editor).toContainText('Uma seção precisa de atenção');
  await cards.last().getByLabel('Nome da seção').fill('Perto do parque');

  // The first write is made to fail. The edits have to stay in the editor, because the second save
  // sends them without anything being typed again.
  await loseNextWrite(page, 'site-configuration');
  await button(editor, 'Salvar').click();
  await expect(editor).toContainText('As alterações do site não foram salvas');
  await savePage(editor, 'site-configuration');
  await expect(logo.locator('img')).toHaveAttribute('src', stored().home.logo);
  expect(siteParameters(product).site_layout).toBe('Mirante');
  expect(stored().home.home_button).toMatchObject({
    label: 'Nosso blog',
    link: { url: 'https://blog.serraazul.exemplo' },
  });
  // The new section is last of eight and positions count from 1, so it holds position 8. Its db_id
  // is kept for the comparison after the next save.
  const added = stored().home.sections.at(-1)!;
  expect(added).toMatchObject({ name: 'Perto do parque', highlight: { total: 8 }, position: 8 });

  // After another save the new section keeps its key, and code stays as it was typed.
  const code = '<script>document.title = "ran"</script>\n<img src=x onerror="document.title = 1"><p>aberto';
  const quotes = cards.filter({ hasText: 'Depoimentos' });
  await quotes.getByRole('button', { name: /^Depoimentos/ }).click();
  // If this code ran it would change the document title, and its last paragraph is left open.
  // Comparing the stored text with the typed one shows that nothing was closed, escaped or
  // removed.
  await quotes.getByLabel('Código HTML da seção').fill(code);
  await button(editor, 'Excluir seção: Para morar já').click();
  await button(page.getByRole('alertdialog'), 'Excluir').click();
  await expect(cards).toHaveCount(7);
  await savePage(editor, 'site-configuration');
  // Of seven sections, slice(5) leaves the last two: the one with the code and the added one.
  // Deleting a section before them moved the added one from position 8 to 7, but its db_id must
  // stay the same.
  expect(stored().home.sections.slice(5)).toMatchObject([{ custom_html: code }, { db_id: added.db_id, position: 7 }]);

  await button(editor, 'Textos do site').click();
  const texts = page.locator('site-configuration-modal');
  await texts.getByRole('group', { name: 'Contato' }).getByLabel('Título', { exact: true }).fill('Vamos conversar');
  await expect(texts.getByLabel('Título da página inicial')).toBeHidden();
  await save(texts);
  expect(stored().texts['site_texts_contact']![0]!.value).toBe('Vamos conversar');

  await page.getByRole('tab', { name: 'Página do imóvel' }).click();
  await button(editor, 'Fundo inteiro').click();
  await page.getByRole('menuitem', { name: 'Fundo parcial' }).click();
  // No save button is clicked for this choice, so there is no answer to wait for and the stored
  // value is polled until it changes.
  await expect.poll(() => stored().details.property_details_background).toBe('partial');
});

test('a user who signs out with unsaved changes of the site is asked first', async ({ page, product }) => {
  await openSection(page, product, 'Aparência', 'Aparência do site');
  await page.getByRole('button', { name: /^Modelo do site: / }).click();
  await button(page, 'Modelo do site Avenida').click();
  await button(page, 'Mirante').click();
  // The question appears at both attempts. Staying must therefore keep the unsaved layout, or the
  // second sign-out would find nothing to discard and "Descartar" would not be there to click.
  const signOut = async (answer: string): Promise<void> => {
    await button(page, 'Sair').click();
    await button(page, answer).click();
  };
  await signOut('Continuar editando');
  await expect(page.locator('site-configuration')).toBeVisible();
  await signOut('Descartar');
  await expect(button(page, 'Entrar')).toBeVisible();
});
