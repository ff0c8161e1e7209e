/*
 * Uses the backup page to look at earlier revisions and to bring records back. One test follows a
 * deleted contact from the list to its restored record, another opens many kinds of revision to
 * check that they can't be edited, and the last two restore a report and a page of the site. Each
 * picks a kind of record first, because the list shows revisions by kind.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, test } from '#e2e/product';
import { openAdministrator, openEntry } from '#e2e/users/steps';
import { button, choose, openAt } from './steps.ts';

const rows = (page: Page): Locator => page.locator('revisions-page [role=rowgroup] [role=row]');
const show = (page: Page, kind: string): Promise<void> => choose(page, page.getByLabel('Tipo de registro'), kind);

test('a deleted contact is shown, restored and opened', async ({ page, product }) => {
  await openAdministrator(page, product);
  await openEntry(page, 'Backup');
  await show(page, 'Contatos');
  await choose(page, page.getByLabel('Alteração'), 'Excluído');
  // Given as an array, the expectation also requires that this is the sole row.
  await expect(rows(page)).toHaveText([/Caio Ferreira Lopes/]);
  await rows(page).getByText('Caio Ferreira Lopes').click();
  await page.getByRole('tab', { name: 'Atividades' }).click();
  // The note editor is drawn but sits inside an inert timeline, so it can be seen and not used.
  await expect(page.locator('timeline[inert] note-editor')).toBeVisible();
  await button(page, 'Voltar').click();

  await button(rows(page), 'Restaurar').click();
  // The focus starts on the harmless button, so pressing Enter at once does not restore anything.
  await expect(button(page.getByRole('alertdialog'), 'Cancelar')).toBeFocused();
  await button(page.getByRole('alertdialog'), 'Restaurar').click();
  await button(page, 'Ver registro').click();
  await expect(page.locator('contact-pane')).toContainText('Caio Ferreira Lopes');
  // The restore leaves its own entry in the contact's timeline.
  await expect(page.locator('timeline')).toContainText('Restaurado como era antes');
});

test('other revisions open in read-only screens', async ({ page, product }) => {
  // Eight screens are opened in one test, so it gets three times the usual timeout.
  test.slow();
  await openAt(page, product, 'backup');
  await expect(rows(page).first()).toContainText('R$');
  // Each pair holds the kind to choose in the list and a selector that exists once its revision is
  // open.
  for (const [kind, screen] of [
    ['Negócios', 'deal-frame'],
    ['Imóveis', 'property-details'],
    ['Aluguéis', 'lease-details'],
    ['Contratos', 'contract-details'],
    ['Relatórios', 'revision-summary dl'],
    ['Páginas do site', 'revision-summary markup-viewer'],
    ['Modelos de texto', 'text-template-form'],
    ['Compromissos', 'calendar-item-details'],
  ] as const) {
    await show(page, kind);
    await rows(page).first().locator('[data-column=date]').click();
    await expect(page.locator(screen)).toBeVisible();
    // Just enabled buttons are counted. A screen may still show "Salvar" or "Editar" as long as it
    // is disabled.
    await expect(page.locator(screen).getByRole('button', { name: /^(Salvar|Editar)$/, disabled: false })).toHaveCount(
      0,
    );
    await page.goBack();
    // The old screen must be gone before the next kind is chosen, or the loop would go on while
    // the list is not back yet.
    await expect(page.locator(screen)).toHaveCount(0);
  }
});

test('a restored report opens', async ({ page, product }) => {
  await openAt(page, product, 'backup');
  await show(page, 'Relatórios');
  // Several revisions can carry the same name, so the first match is restored.
  await button(rows(page).filter({ hasText: 'Negócios por etapa' }).first(), 'Restaurar').click();
  await button(page.getByRole('alertdialog'), 'Restaurar').click();
  await button(page, 'Ver registro').click();
  await expect(page.locator('report-view-page')).toContainText('Negócios por etapa');
});

test('a restored page of the site opens', async ({ page, product }) => {
  await openAt(page, product, 'backup');
  await show(page, 'Páginas do site');
  await button(rows(page).filter({ hasText: 'Trabalhe conosco' }).first(), 'Restaurar').click();
  await button(page.getByRole('alertdialog'), 'Restaurar').click();
  await button(page, 'Ver registro').click();
  // The title is read in the normal page editor, which shows that the link leads to the restored
  // page and not to its revision.
  await expect(page.locator('site-content-editor').getByLabel('Título')).toHaveValue('Trabalhe conosco');
});
