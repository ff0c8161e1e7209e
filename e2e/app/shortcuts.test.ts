/*
 * Edits a user's shortcuts with the keyboard and by dragging, starting each time from the same
 * three entries and an open editor. Results are compared in three places: the editor's list, the
 * cards in the menu and the stored document. The latter two change only after saving.
 */
import type { Locator, Page } from '@playwright/test';
import type { CurrentUser } from '#core/user/user-profile';
import { expect, type Product, signIn, test } from '#e2e/product';

const START = ['contacts', 'new_person', 'new_organization'];

const cards = (page: Page) => page.locator('menu-shortcuts li button > span');
const chosen = (page: Page) => page.getByRole('list', { name: 'Seus atalhos' }).locator('[data-position]');
const names = (page: Page) => chosen(page).locator('.shortcut > span');
const stored = ({ services }: Product) =>
  services.documents.get<CurrentUser>('users', 'leticia-prado')?.shortcuts?.['serra-azul']?.map(({ name }) => name);

test.beforeEach(async ({ page, product }) => {
  // The dotted key reaches the nested list that "stored" reads, and resets what an earlier test
  // may have saved.
  product.services.documents.update('users', 'leticia-prado', {
    'shortcuts.serra-azul': START.map((name) => ({ name })),
  });
  await signIn(page, product, 'leticia');
  await expect(cards(page)).toHaveText(['Contatos', 'Nova pessoa', 'Nova organização']);
  await page.getByRole('button', { name: 'Editar atalhos' }).click();
  await expect(chosen(page)).toHaveCount(3);
});

test('shortcuts can be ordered with the keyboard', async ({ page, product }) => {
  await chosen(page).getByRole('button', { name: 'Contatos' }).first().focus();
  await page.keyboard.press('Shift+ArrowRight');
  await page.keyboard.press('Shift+ArrowRight');
  await expect(page.getByRole('status').filter({ hasText: 'lugar 3' })).toBeAttached();
  // Contacts has moved from place 1 to 3, which leaves person, organization, contacts. The left
  // arrow goes to the organization, and Delete removes it.
  await page.keyboard.press('ArrowLeft');
  await page.keyboard.press('Delete');
  await expect(names(page)).toHaveText(['Nova pessoa', 'Contatos']);
  await page.getByRole('button', { name: 'Novo lead' }).press('Enter');
  // Without Tab, the next Enter would count as the second press of a double one.
  await page.keyboard.press('Tab');
  await page.getByRole('button', { name: 'Salvar' }).press('Enter');

  await expect(cards(page)).toHaveText(['Nova pessoa', 'Contatos', 'Novo lead']);
  expect(stored(product)).toEqual(['new_person', 'contacts', 'new_lead']);
  await page.reload();
  await expect(cards(page)).toHaveText(['Nova pessoa', 'Contatos', 'Novo lead']);
  await page.getByRole('button', { name: 'Nova pessoa' }).press('Enter');
  await expect(page.getByRole('dialog')).toBeVisible();
});

test('shortcuts can be added, moved and removed by dragging', async ({ page, product }) => {
  await drag(page, chosen(page).nth(2), chosen(page).nth(0));
  await expect(names(page)).toHaveText(['Nova organização', 'Contatos', 'Nova pessoa']);
  const lead = page.getByRole('button', { name: 'Novo lead' });
  await drag(page, lead, chosen(page).nth(1));
  await expect(names(page)).toHaveText(['Nova organização', 'Novo lead', 'Contatos', 'Nova pessoa']);
  // Contacts, now at index 2, is dropped on the list of further shortcuts, which removes it. The
  // button then removes the last entry.
  await drag(page, chosen(page).nth(2), page.getByRole('heading', { name: 'Mais atalhos' }).locator('~ ul'));
  await page.getByRole('button', { name: 'Remover: Nova pessoa' }).click();
  await expect(names(page)).toHaveText(['Nova organização', 'Novo lead']);

  // Closing without saving changes nothing.
  await page.keyboard.press('Escape');
  await expect(cards(page)).toHaveText(['Contatos', 'Nova pessoa', 'Nova organização']);
  expect(stored(product)).toEqual(START);
});

async function drag(page: Page, from: Locator, to: Locator): Promise<void> {
  const [start, end] = [(await from.boundingBox())!, (await to.boundingBox())!];
  await page.mouse.move(start.x + 30, start.y + 30);
  await page.mouse.down();
  // The CDK starts a drag only after the pointer has moved a few pixels, so a short move comes
  // before the long one.
  await page.mouse.move(start.x + 40, start.y + 40, { steps: 4 });
  await page.mouse.move(end.x + 30, end.y + 30, { steps: 12 });
  await page.mouse.up();
  // The preview stays until the item has settled. A drag begun earlier could measure places that
  // are still changing.
  await expect(page.locator('.cdk-drag-preview')).toHaveCount(0);
}
