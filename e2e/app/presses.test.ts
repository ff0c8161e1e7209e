import type { Locator, Page } from '@playwright/test';
import { addButton } from '#e2e/add-button';
import { expect, signIn, test } from '#e2e/product';
import { sitePopups } from '#local/site/site-popups';

const button = (within: Page | Locator, name: string): Locator => within.getByRole('button', { name, exact: true });
/** The delay lets the page react to the first click before the second one. */
const twice = (control: Locator): Promise<void> => control.dblclick({ delay: 90 });

test('the second click of a double click is ignored if its target has changed', async ({ page, product }) => {
  await signIn(page, product);
  await page.locator('home-page').waitFor();

  // After a removal, the next phone moves into the same row. Adding two phones with a double click works.
  await page.locator('#menu-contacts').click();
  await addButton(page).click();
  await page.getByRole('menuitem', { name: 'Pessoa' }).click();
  const phones = page.locator('phone-form phone-input');
  await twice(button(page, 'Adicionar telefone'));
  await expect(phones).toHaveCount(3);
  await twice(button(phones, 'Remover este telefone').first());
  await expect(phones).toHaveCount(2);
  // The same with the keyboard.
  await button(phones, 'Remover este telefone').first().focus();
  for (const _ of [1, 2]) await page.keyboard.press('Enter');
  await expect(phones).toHaveCount(1);

  // The next invitation moves up.
  await page.goto(`${product.address}/#/networks`);
  const accept = button(page.locator('invitations-received-card'), 'Aceitar');
  await accept.first().waitFor();
  const count = await accept.count();
  expect(count).toBeGreaterThan(1);
  await twice(accept.first());
  await expect(accept).toHaveCount(count - 1);

  // The "activate" button becomes "deactivate".
  await page.goto(`${product.address}/#/site/popups`);
  await twice(button(page, 'Ativar').first());
  await expect(page.locator('.active-popup')).toHaveCount(1);
  expect(sitePopups(product.services).all('serra-azul')).toContainEqual(
    expect.objectContaining({ popup: expect.objectContaining({ active: true }) }),
  );
});
