/*
 * Checks that a running window obeys changed rights without a new sign-in, and that an installed
 * app deletes copies it may no longer keep. Rights are changed directly in the stored documents,
 * behind the page's back. The page learns of them either through the user's live record or with
 * the reply to its next request, and the tests cover both ways.
 */
import { addButton } from '#e2e/add-button';
import type { AgencyAccount } from '#core/user/user-profile';
import type { UserRules } from '#core/user/user-rules';
import { actAsInstalledApp, keptOnDevice } from '#e2e/installed-app';
import { expect, signIn, test } from '#e2e/product';
import { openHouse } from '#e2e/properties/details-steps';
import { changeAccount, rulesIn } from '#local/users/user-records';
import { AGENCY, button, openEntry, profileOf } from './steps.ts';

const BRUNO = 'bruno-nakamura';

test('an open window follows the rights that are taken away and given', async ({ page, product }) => {
  const { services } = product;
  // Read once, before any change: every later `store` starts from these rules and not from the
  // result of the previous call.
  const before = rulesIn(services, profileOf(product, BRUNO), AGENCY);
  // The spread is shallow, so a given group replaces the old one whole: `{ contact: { own: 'read'
  // } }` also drops the contact rights for `other` and `without_link`.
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
  // The rules must be stored first, because this change to the live record is what makes the
  // window look at them.
  tell();
  await expect(newPerson).toHaveCount(0);
  store({ contact: { own: 'read_write', other: 'read_write', without_link: 'read_write' } });
  tell();
  await expect(newPerson).toBeVisible();

  await page.locator('menu-shortcuts').getByText('Contatos', { exact: true }).click();
  const [list, details] = [page.locator('contacts-list'), page.locator('contact-frame')];
  await list.getByRole('row').first().click();
  await expect(button(details, 'Favorito')).toBeEnabled();
  await expect(addButton(list)).toBeVisible();
  // The window learns of this change only with its next reply.
  store({ contact: { own: 'read', other: 'read', without_link: 'read' } });
  // Opening another contact sends a request, and its reply brings the narrower rights. The add
  // button and the favourite button then follow without a reload.
  await list.getByRole('row').nth(1).click();
  await expect(addButton(list)).toHaveCount(0);
  await expect(button(details, 'Favorito')).toBeDisabled();

  tell({ admin: true });
  await page.locator('#menu-administrator').click();
  await openEntry(page, 'Usuários e equipes');
  await expect(page.getByText('Ana Martins').first()).toBeVisible();
  // The administrator's page is open at this moment, so losing the right must also lead the user
  // out of it, back to the home page.
  tell({ admin: false });
  await expect(page.locator('home-page')).toBeVisible();
  await expect(page.locator('#menu-administrator')).toBeDisabled();
});

test('copies on the device lose what a rule hides from now on', async ({ page, context, product }) => {
  const { documents } = product.services;
  const key = `${AGENCY}:sofia-camargo`;
  // Each call passes a complete `property` group, so the rights it should keep have to be
  // repeated.
  const store = (property: UserRules['property']): void => documents.update('rules', key, { property });
  store({ own: 'read_write', other: 'read_write' });
  // Keep the request to rate the app from opening.
  documents.update('usersProfile', 'sofia-camargo', { next_rating_date: '2100-01-01T00:00:00Z' });
  await actAsInstalledApp(context);
  await openHouse(page, product, 'sofia');
  // Copies may be written after the page is shown, so the device is asked repeatedly.
  await expect.poll(() => keptOnDevice(page)).toContain('Ipê Amarelo');
  store({ own: 'read_write', other: 'read_write', hide_property_owner: true });
  // The app learns of the change with its next reply.
  await page.locator('#menu-contacts').click();
  await expect.poll(() => keptOnDevice(page)).not.toContain('Ipê Amarelo');
  // Only the hidden text may go. This also proves that the second text is still there, without
  // which the last check would mean nothing.
  expect(await keptOnDevice(page)).toContain('Cayowaá');
  // Without `other`, colleagues' properties are no longer readable, so their copies must go too.
  store({ own: 'read_write' });
  await page.locator('#menu-deals').click();
  await expect.poll(() => keptOnDevice(page)).not.toContain('Cayowaá');
});
