/*
 * Drives the showcase's wizard and its questions in a browser, finding elements by the labels and
 * roles that a user meets. The shared hook opens the page before each test. Within a test the
 * clicks build on each other, so an assertion depends on the step and the values that earlier
 * lines left behind. The outcome is read from the page's `output` element, which reads `none`
 * after a cancelled question or discarded edit.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, openShowcase, test } from '#e2e/showcase';

/**
 * Without `exact`, Playwright matches part of a name and ignores case, so "Edit" would also find
 * "Continuar editando".
 */
const button = (page: Page, name: string): Locator => page.getByRole('button', { name, exact: true });
const shownStep = (page: Page): Locator => page.locator('wizard-frame nav [aria-current]');
const complaint = (page: Page): Locator => page.locator('wizard-frame > .complaint');

test.beforeEach(({ page }) => openShowcase(page, 'wizard'));

test("a wizard stops at each error, shows the server's error on its step, and keeps the typed values", async ({
  page,
}) => {
  const [title, tenant] = [page.getByLabel('Title'), page.getByLabel('Tenant')];
  await button(page, 'New').click();
  await button(page, 'Próximo').click();
  await expect(complaint(page)).toHaveText('1 campo precisa de atenção');
  await expect(title).toBeFocused();
  await title.fill('Taken');
  // Typing alone clears the complaint, before another attempt to move on.
  await expect(complaint(page)).toBeEmpty();

  // Jumping to the last step still checks those between, so the empty tenant stops it at Contatos.
  await button(page, 'Concluir').click();
  await expect(shownStep(page)).toContainText('Contatos');
  await expect(tenant).toBeFocused();
  await tenant.fill('Helena');
  await button(page, 'Próximo').click();
  await button(page, 'Salvar').click();
  await expect(complaint(page)).toHaveText('Preencha este campo');
  await page.getByLabel('Both sides agree').check();
  await button(page, 'Salvar').click();
  // The form is now complete, so the server's error for "Taken" is what leads back to the first
  // step.
  await expect(title).toBeFocused();
  await expect(page.getByText('Confira este campo')).toBeVisible();

  await title.fill('Broken');
  await button(page, 'Concluir').click();
  await button(page, 'Salvar').click();
  await expect(complaint(page)).toContainText('não foi salvo');
  // Escape with unsaved values asks first, and the wizard stays open with them.
  await page.keyboard.press('Escape');
  await button(page, 'Continuar editando').click();
  await button(page, 'Dados').click();
  await title.fill('Casa');
  await button(page, 'Concluir').click();
  await button(page, 'Salvar').click();
  // "Helena" was typed before the failed saves and survives them; the untouched guarantor arrives
  // as an empty string.
  await expect(page.locator('output')).toHaveText('{"title":"Casa","tenant":"Helena","guarantor":"","agreed":true}');
});

test('saving an existing record from the first step stops at an error on a later one', async ({ page }) => {
  await button(page, 'Edit').click();
  await page.getByLabel('Title').fill('Casa');
  await button(page, 'Salvar').click();
  await expect(page.getByLabel('Tenant')).toBeFocused();
  await button(page, 'Fechar').click();
  await button(page, 'Descartar').click();
  await expect(page.locator('output')).toHaveText('none');
});

test("a read-only wizard isn't validated, and one that failed to load can try again", async ({ page }) => {
  await button(page, 'Read only').click();
  await button(page, 'Próximo').click();
  await button(page, 'Próximo').click();
  await expect(shownStep(page)).toContainText('Concluir');
  await expect(button(page, 'Salvar')).toHaveCount(0);
  await page.keyboard.press('Escape');
  await button(page, 'Not loaded').click();
  await button(page, 'Tentar de novo').click();
  await expect(page.getByLabel('Title')).toBeVisible();
});

test('a question returns the chosen value, even false, and undefined when cancelled', async ({ page }) => {
  const result = page.locator('output');
  await button(page, 'Question with a choice made').click();
  await button(page, 'Excluir').click();
  // A chosen `false` must not be mistaken for no answer, which shows as `none`.
  await expect(result).toHaveText('false');
  await button(page, 'Question with a choice made').click();
  await button(page, 'Cancelar').click();
  await expect(result).toHaveText('none');
  await button(page, 'Question with none made').click();
  await expect(button(page, 'Excluir')).toBeDisabled();
  await page.getByLabel('Este e os próximos').check();
  await page.keyboard.press('Enter');
  await expect(result).toHaveText('true');
});
