import { expect, test } from '#e2e/product';
import { button, pickContact } from '../leases/wizard-steps.ts';
import { catchWindows } from '../mail/writing.ts';
import { choose, complaint, conclude, form, openDocuments, paper, rows, stored } from './steps.ts';

test('files are attached, none lost on its way, and somebody is told of one by WhatsApp', async ({ page, product }) => {
  const handedOver = await catchWindows(page);
  await openDocuments(page, product);
  await page.locator('add-button button').click();
  await form(page).getByLabel('Nome do documento').fill('Vistoria de saída');
  const uploads = Promise.withResolvers<void>();
  await page.route('**/files/users/**', (route) => uploads.promise.then(() => route.fallback()));
  await form(page)
    .locator('input[type=file]')
    .setInputFiles([paper('sala.pdf'), paper('cozinha.pdf')]);
  await expect(form(page).locator('.in_transfer')).toHaveCount(2);
  await conclude(page);
  await expect(complaint(page)).toContainText('ainda está sendo enviado');
  uploads.resolve();
  await expect(complaint(page)).toBeEmpty();

  await button(form(page), /Adicionar link/).click();
  const link = page.locator('document-file-form');
  await link.getByLabel('URL do arquivo').fill('fotos');
  await button(link, 'Salvar').click();
  await expect(link).toContainText('Este endereço não está completo');
  await link.getByLabel('URL do arquivo').fill('fotos.exemplo/album');
  await button(link, 'Salvar').click();
  await expect(form(page)).toContainText('fotos.exemplo/album');
  await conclude(page);
  await expect(rows(page).first()).toContainText(/Vistoria de saída.*Arquivado/s);
  const { files } = stored(product, 'Vistoria de saída')[0]!;
  expect(files).toMatchObject([{ name: 'sala.pdf' }, { name: 'cozinha.pdf' }, { url: 'https://fotos.exemplo/album' }]);

  await page.locator('add-button button').click();
  await choose(form(page), 'Tipo', 'Notificar as pessoas');
  await form(page).getByLabel('Nome do documento').fill('Laudo');
  await form(page).locator('input[type=file]').setInputFiles(paper('sala.pdf'));
  await expect(button(form(page), 'Ações: sala.pdf')).toBeVisible();
  await form(page).locator('#next-btn').click();
  await button(form(page), 'Adicionar pessoa').click();
  await pickContact(page, 'Caio Ferreira');
  await button(form(page), 'Avisar por WhatsApp').click();
  await button(page.locator('whatsapp-send'), /^Enviar/).click();
  await expect(form(page).getByLabel('Situação')).toHaveValue('Pessoas notificadas');
  await expect.poll(() => decodeURIComponent(handedOver[0] ?? '')).toContain(`*${files[0]!.cript_sha256}*`);
});
