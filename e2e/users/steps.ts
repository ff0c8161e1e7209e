/*
 * Holds the moves that the user tests share, from opening the administrator's page to saving a
 * form. They act through the page, except for `profileOf`, which reads the stored profile so that
 * a test can compare it with what the screen shows.
 */
import type { Locator, Page } from '@playwright/test';
import type { UserProfile } from '#core/user/user-profile';
import { expect, type Product, signIn } from '#e2e/product';
import { button } from '#e2e/integrations/steps';

export { AGENCY, button, loseNextWrite } from '#e2e/integrations/steps';

/**
 * Reads the store at each call, so call it again after a save instead of keeping an earlier
 * result.
 */
export const profileOf = (product: Product, uid: string): UserProfile =>
  product.services.documents.get<UserProfile>('usersProfile', uid)!;

/** Signs in and opens the administrator's page from the menu. */
export async function openAdministrator(page: Page, product: Product, who = 'ana'): Promise<void> {
  await signIn(page, product, who);
  await expect(page.locator('home-page')).toBeVisible();
  // In a window narrower than 720 pixels the menu is behind a button and has to be opened first.
  if (page.viewportSize()!.width < 720) await button(page, 'Menu').click();
  await page.locator('#menu-administrator').click();
}

export function openEntry(page: Page, title: string): Promise<void> {
  return page.locator('page-administrator b').getByText(title, { exact: true }).click();
}

export async function useRowMenu(page: Page, name: string, option: string): Promise<void> {
  await button(page, `Ações: ${name}`).click();
  await page.getByRole('menuitem', { name: option }).click();
}

/**
 * The defaults are the Portuguese labels; a test whose page is in English passes its own.
 */
export async function openProfileForm(page: Page, menu = 'Ações', option = 'Editar'): Promise<void> {
  await button(page.locator('details-bar'), menu).click();
  await page.getByRole('menuitem', { name: option }).click();
}

export async function choose(page: Page, field: Locator, option: string): Promise<void> {
  await field.click();
  await page.getByRole('option', { name: option, exact: true }).click();
}

/**
 * Waits until the form closes, which makes it unfit for a save that should be refused: there,
 * click the button directly.
 */
export async function save(form: Locator, label = 'Salvar'): Promise<void> {
  await button(form, label).click();
  await expect(form).toBeHidden();
}

/** Chooses a picture in the form's picture picker. */
export async function addPicture(page: Page): Promise<void> {
  // Starts waiting before the click, since the event could otherwise fire unnoticed. There is no
  // `await` here, because it would block the click.
  const chooser = page.waitForEvent('filechooser');
  await button(page, 'Adicionar uma imagem').click();
  await (await chooser).setFiles('src/assets/images/marcadagua-foto-preview.jpg');
  await save(page.locator('image-cropper-modal'), 'Usar imagem');
}
