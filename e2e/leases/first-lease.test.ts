/*
 * Starts with an agency that has just signed up and builds what its first lease needs: a property
 * with a new owner, then a lease with a new tenant. After the sign-up all data is entered through
 * the forms. The order matters, because the address, the owner and the rent that were saved with
 * the property must appear again in the lease.
 */
import type { Page } from '@playwright/test';
import { addDays } from '#core/dates/day';
import * as propertyForm from '#e2e/properties/form-steps';
import { expect, PASSWORD, signIn, test } from '#e2e/product';
import { agencyDay } from '#local/settings/agency-day';
import { addProperty, button, choose, field, next, typed, wizard } from './wizard-steps.ts';

/** Expects the form to start with the name that the search didn't find. */
async function create(page: Page, first: string): Promise<void> {
  const form = page.locator('create-contact-popover');
  await expect(form.getByLabel('Nome *', { exact: true })).toHaveValue(first);
  await button(form, 'Criar').click();
}

test('a new agency enters its first home, and its tenant from within the first lease', async ({ page, product }) => {
  const signup = { email: 'vera@kavori.local', profile: { firstname: 'Vera', lastname: 'Melo' }, password: PASSWORD };
  // A direct request creates the account, so the browser's part begins with signing in.
  await page.request.post(`${product.address}/v1/signup`, {
    data: { signup, initial_config: { account_type: 'estate_agent' } },
  });
  await signIn(page, product, 'vera');
  await expect(page.locator('home-page')).toBeVisible();
  await page.locator('#menu-properties').click();
  await propertyForm.add(page);
  await propertyForm.field(page, 'Rua e número *').fill('Capote Valente 500');
  await page.getByRole('option', { name: /Rua Capote Valente, 500/ }).click();
  await propertyForm.choose(page, 'Finalidade *', 'Residencial');
  await propertyForm.choose(page, 'Tipo *', 'Apartamento');
  await propertyForm.field(page, 'Valor do aluguel').fill('3200');
  const owners = page.locator('property-form-owners');
  await button(owners, /Adicionar/).click();
  await owners.getByRole('combobox').fill('Olga Ribeiro');
  await page.getByRole('option', { name: /Criar um contato/ }).click();
  // The name typed into the search is split: "Nome" starts with "Olga" alone, while the owner is
  // shown as "Olga Ribeiro" afterwards.
  await create(page, 'Olga');
  await expect(owners).toContainText('Olga Ribeiro');
  await propertyForm.save(page);

  await page.goto(`${product.address}/#/leases/all`);
  await page.locator('leases-page add-button button').click();

  await button(page, 'Adicionar inquilino').click();
  const picker = page.locator('search-modal');
  await picker.getByRole('textbox').fill('Tina Moura');
  await expect(picker).toContainText('Ninguém encontrado');
  await button(picker, 'Criar um contato').click();
  await create(page, 'Tina');
  await expect(wizard(page)).toContainText('Tina Moura');

  await addProperty(page);
  // The `s` flag lets the pattern run across line breaks between the address and the owner.
  await expect(wizard(page)).toContainText(/Rua Capote Valente, 500.*Olga Ribeiro/s);
  // The 3200 typed for the property arrives here as the rent of the lease, written as 3.200,00.
  await expect(field(page, 'Valor do aluguel')).toHaveValue('3.200,00');

  // The guarantee follows the start of the lease, also while that is typed.
  await choose(page, 'Tipo de garantia', 'Caução');
  const start = typed(addDays(agencyDay(), 9));
  await field(page, 'Início *').fill('');
  // Keys are sent one by one, where fill would set the whole date at once, so the form also has to
  // cope with half-typed dates.
  await field(page, 'Início *').pressSequentially(start);
  // "Início" without the asterisk belongs to the guarantee, which must show the date typed for the
  // lease.
  await expect(field(page, 'Início')).toHaveValue(start);
  await choose(page, 'Tipo de garantia', 'Sem garantia');
  await next(page);
  await expect(page.locator('next-invoice-box')).toBeVisible();
});
