/*
 * Changes the site settings through the page and three dialogs that save on their own, and then
 * saves the page itself. The order matters, because each save could overwrite values stored by
 * another. The last part opens the newest revision in the backup and checks that it shows the same
 * values without letting anyone edit them.
 */
import { expect, test } from '#e2e/product';
import { button, choose, openEntry, save, useRowMenu } from '#e2e/users/steps';
import { savePage, siteParameters } from './builder-steps.ts';
import { openSection } from './menus-steps.ts';

test('settings, scripts and orders are saved one after the other without undoing each other', async ({
  page,
  product,
}) => {
  await openSection(page, product, 'Configurações do site');
  const settings = page.locator('site-settings');
  // The title and the phone choice stay unsaved while the dialogs are used, and must still be
  // there when the page is saved at the end.
  await settings.getByLabel('Título do site').fill('Serra Azul Prime');
  await choose(page, settings.getByLabel('Número de telefone'), 'Telefone do corretor');

  // The script would throw if it ran. Its line break and indentation matter too, as the stored
  // text is compared with it exactly.
  const script = '<script>throw new Error("ran")</script>\n  <noscript><img src="/pixel"></noscript>';
  await button(settings, 'Editar código').click();
  const scripts = page.locator('site-scripts-modal');
  await scripts.getByLabel('No corpo das páginas').fill(script);
  await button(scripts, 'Salvar').click();
  await expect(page.getByText('Código salvo')).toBeVisible();
  // Closes without a question.
  await save(scripts, 'Fechar');

  await button(settings, 'Editar ordenação').click();
  const orders = page.locator('property-order-modal');
  // Making an order the default also moves it to the front, and an inactive one disappears from
  // the settings page. The list there thus starts with "Maior área" and lacks "Menor preço".
  await useRowMenu(page, 'Maior área', 'Tornar padrão');
  await expect(orders).toContainText('Maior área (padrão)');
  await useRowMenu(page, 'Menor preço', 'Inativar');
  await expect(orders.locator('.inactive')).toHaveText(/Menor preço/);
  await save(orders);
  await expect(settings.getByRole('listitem')).toHaveText([/Maior área/, 'Mais recentes', 'Maior preço', 'Menor área']);

  await button(settings, 'Editar link').click();
  const address = page.locator('site-parameters-form');
  await address.getByLabel('Palavra depois do domínio').fill('jardins');
  await save(address);
  await expect(settings).toContainText('www.serraazul.exemplo/jardins/imovel/');

  await savePage(settings, 'parameters');
  // Values from the page and from each dialog have to be present together. The script in the head
  // and the layout were not touched, so they must be as before.
  expect(siteParameters(product)).toMatchObject({
    meta_title: 'Serra Azul Prime',
    contact_buttons: { show_realtor_phone: true, show_real_estate_phone: false },
    site_script: { script_head: expect.stringContaining('theme-color'), script_body: script },
    property_order: expect.arrayContaining([expect.objectContaining({ value: 'max_area', default: true })]),
    site_url_addition: 'jardins',
    site_layout: 'Avenida',
  });
  await button(settings, 'Limpar cache').click();
  await expect(page.getByText('Cache do site limpo')).toBeVisible();

  await page.locator('#menu-administrator').click();
  await openEntry(page, 'Backup');
  await choose(page, page.getByLabel('Tipo de registro'), 'Parâmetros');
  // The first row is taken as the latest revision, the one that holds the values just saved.
  await page.locator('revisions-page [role=rowgroup] [data-column=date]').first().click();
  const revision = page.locator('parameters-revision');
  await choose(page, revision.getByLabel('Seção'), 'Configurações do site');
  await expect(revision.getByLabel('Título do site')).toHaveValue('Serra Azul Prime');
  await expect(revision.getByLabel('Título do site')).toBeDisabled();
  await choose(page, revision.getByLabel('Seção'), 'Código personalizado');
  await expect(revision.getByLabel('No corpo das páginas')).toHaveValue(script);
  // Unlike toBeDisabled, this check also accepts a field that is merely read-only, whose text can
  // still be selected.
  await expect(revision.getByLabel('No corpo das páginas')).not.toBeEditable();
  await expect(button(revision, 'Salvar')).toBeHidden();
});
