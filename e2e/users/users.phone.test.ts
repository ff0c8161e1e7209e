/*
 * Follows an administrator on a phone through a user's profile and the list of teams. A changed
 * name and photo must show up in the list, and a failed deletion must be reported and leave the
 * team there for a second try.
 */
import { expect, test } from '#e2e/product';
import { addPicture, button, choose, loseNextWrite, openAdministrator, openEntry, profileOf, save } from './steps.ts';

test("the first tap opens a user, whose photo an administrator sets; a team's failed deletion is told", async ({
  page,
  product,
}) => {
  const useMenu = async (option: string): Promise<void> => {
    await button(page.locator('details-bar'), 'Ações').click();
    await page.getByRole('menuitem', { name: option }).click();
  };
  await openAdministrator(page, product);
  await openEntry(page, 'Usuários e equipes');
  await page.locator('user-item').getByText('Sofia Camargo').click();
  await useMenu('Editar');
  await page.getByLabel('Sobrenome').fill('Camargo Lima');
  await addPicture(page);
  await save(page.locator('user-profile-form'));
  // `save` has waited for the form to close, so the stored profile can be read without polling.
  expect(profileOf(product, 'sofia-camargo').profile_image_url).toContain('sofia-camargo/profile-photo');
  await page.getByRole('tab', { name: 'Imóveis' }).click();
  await page.locator('user-properties property-item').first().click();
  await expect(page.locator('property-details')).toBeVisible();
  // Returns from the property to the user; the bar's own button then leads from the user to the
  // list.
  await page.goBack();
  await button(page.locator('details-bar'), 'Voltar').click();
  await expect(page.locator('user-item').getByText('Sofia Camargo Lima')).toBeVisible();

  await choose(page, page.locator('users h1 button'), 'Equipes');
  await page.locator('user-teams-list').getByText('Financeiro').click();
  // Set up just before the deletion, so that this is the write that gets lost. The second attempt
  // goes through.
  await loseNextWrite(page, 'user-team/*');
  await useMenu('Excluir');
  await expect(page.getByText('Não foi possível excluir')).toBeVisible();
  await useMenu('Excluir');
  // The array fixes both the number and the order of the rows, so it also proves that the deleted
  // team is gone.
  await expect(page.locator('user-teams-list').getByRole('row')).toHaveText([/Locação/, /Vendas/]);
});
