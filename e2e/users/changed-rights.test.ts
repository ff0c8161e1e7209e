import type { AgencyAccount } from '#core/user/user-profile';
import type { UserRules } from '#core/user/user-rules';
import { expect, signIn, test } from '#e2e/product';
import { changeAccount, rulesIn } from '#local/users/user-records';
import { AGENCY, button, openEntry, profileOf } from './steps.ts';

const BRUNO = 'bruno-nakamura';

test('an open window follows the rights that are taken away and given', async ({ page, product }) => {
  const { services } = product;
  const before = rulesIn(services, profileOf(product, BRUNO), AGENCY);
  const store = (changes: UserRules): void =>
    services.documents.set('rules', `${AGENCY}:${BRUNO}`, { ...before, ...changes });
  /** Changes the user's live record, which the open window follows without a request. */
  const tell = (changes: Partial<AgencyAccount> = {}): void =>
    changeAccount(services, profileOf(product, BRUNO), AGENCY, {
      rules_changed_at: new Date().toISOString(),
      ...changes,
    });

  await signIn(page, product, 'bruno');
  const newPerson = page.locator('menu-shortcuts').getByText('Nova pessoa');
  await expect(newPerson).toBeVisible();
  store({ contact: { own: 'read' } });
  tell();
  await expect(newPerson).toHaveCount(0);
  store({ contact: { own: 'read_write', other: 'read_write', without_link: 'read_write' } });
  tell();
  await expect(newPerson).toBeVisible();

  await page.locator('menu-shortcuts').getByText('Contatos', { exact: true }).click();
  const [list, details] = [page.locator('contacts-list'), page.locator('contact-frame')];
  await list.getByRole('row').first().click();
  await expect(button(details, 'Editar')).toBeEnabled();
  await expect(button(list, 'Adicionar')).toBeVisible();
  // The window learns of this change only with its next reply.
  store({ contact: { own: 'read', other: 'read', without_link: 'read' } });
  await list.getByRole('row').nth(1).click();
  await expect(button(list, 'Adicionar')).toHaveCount(0);
  await expect(button(details, 'Editar')).toBeDisabled();

  tell({ admin: true });
  await page.locator('#menu-administrator').click();
  await openEntry(page, 'Usuários e equipes');
  await expect(page.getByText('Ana Martins').first()).toBeVisible();
  tell({ admin: false });
  await expect(page.locator('home-page')).toBeVisible();
  await expect(page.locator('#menu-administrator')).toBeDisabled();
});
