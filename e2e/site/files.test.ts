/*
 * Walks one set of files through the file manager opened from an e-mail: upload, name clash,
 * rename, replacement, deletion and picking. The steps build on each other, since the file
 * uploaded first is later renamed, given new content and put into the e-mail. Content is judged by
 * fetching the image that a tile shows.
 */
import { button, reachHelena } from '#e2e/mail/writing';
import { expect, test } from '#e2e/product';
import { chooseWith, drawing, fileBox, pickFile, uploadFiles } from './files-steps.ts';

test('files are uploaded, renamed, replaced and deleted, and one is picked for an e-mail', async ({
  page,
  product,
}) => {
  await reachHelena(page, product, 'E-mail');
  await button(page.locator('send-email'), 'Arquivos do site').click();
  const manager = page.locator('file-manager');
  const question = page.getByRole('alertdialog');
  const act = async (name: string, action: string): Promise<void> => {
    await button(manager, `Ações: ${name}`).click();
    await page.getByRole('menuitem', { name: action }).click();
  };
  // The name has to match a single tile, as evaluate fails when its locator finds several images.
  const stored = async (name: string): Promise<string> => {
    const tile = manager.locator('file-desktop').filter({ hasText: name });
    return (await page.request.get(await tile.locator('img').evaluate((img: HTMLImageElement) => img.src))).text();
  };
  await expect(fileBox(page, 'logo.svg')).toBeVisible();

  await uploadFiles(page, [drawing('marca.svg'), drawing('sobra.svg'), drawing('logo.svg', 'red')]);
  // Just the name that already exists is asked about. Cancelling keeps the old logo, while the
  // other two files are uploaded all the same.
  await expect(question.getByRole('listitem')).toHaveText(['logo.svg']);
  await button(question, 'Cancelar').click();
  await expect(fileBox(page, 'marca.svg')).toBeVisible();
  expect(await stored('logo.svg')).toContain('Serra Azul');

  await act('marca.svg', 'Renomear');
  const rename = page.locator('site-file-rename-modal');
  // Names are typed without the extension, so "logo" clashes with logo.svg and "marca-nova"
  // becomes marca-nova.svg.
  await rename.getByLabel('Nome').fill('logo');
  await button(rename, 'Salvar').click();
  await expect(rename.getByText('Outro arquivo já tem este nome').first()).toBeVisible();
  await rename.getByLabel('Nome').fill('marca-nova');
  await rename.getByLabel('Título').fill('Marca nova');
  await button(rename, 'Salvar').click();

  await act('marca-nova.svg', 'Substituir');
  const replace = page.locator('site-file-replace-modal');
  // Two files are chosen in turn before saving, and the later one, orange, must win.
  for (const color of ['green', 'orange']) {
    await chooseWith(button(replace, 'Escolher outro arquivo'), [drawing(`${color}.svg`, color)]);
    await expect(replace.getByText(`${color}.svg`)).toBeVisible();
  }
  await button(replace, 'Salvar').click();
  await expect(replace).toHaveCount(0);
  await expect.poll(() => stored('marca-nova.svg')).toContain('orange');

  await fileBox(page, 'sobra.svg').check();
  await button(manager, 'Excluir').click();
  await button(question, 'Sim').click();
  await expect(fileBox(page, 'sobra.svg')).toHaveCount(0);

  // Another file is ticked first, to show that picking replaces the earlier choice. The picture is
  // then found by the title given while renaming, which has outlived the replacement.
  await fileBox(page, 'logo.svg').check();
  await pickFile(page, 'marca-nova.svg');
  await expect(page.locator('send-email').getByRole('img', { name: 'Marca nova' })).toBeVisible();
});
