/*
 * Creates a lead by touch, from the menu to the stored record, and checks on the way that the form
 * fits a small screen and asks before it drops input.
 */
import type { Locator, Page } from '@playwright/test';
import { addButton } from '#e2e/add-button';
import { contactRecords } from '#local/contacts/contact-records';
import { expect, signIn, test } from '#e2e/product';

/**
 * Strings must match the whole name, while a pattern decides for itself how much it matches.
 */
const button = (page: Page, name: string | RegExp): Locator =>
  page.getByRole('button', { name, exact: typeof name === 'string' });

test('a lead is created on a phone', async ({ page, product }) => {
  await signIn(page, product);
  await button(page, 'Menu').tap();
  await page.locator('#menu-leads').tap();
  await addButton(page).tap();

  // The form has one column, and the save button is always visible.
  const [first, last] = [
    await page.getByLabel('Nome', { exact: false }).first().boundingBox(),
    await page.getByLabel('Sobrenome').boundingBox(),
  ];
  // Equal left edges mean that the two fields are stacked. In two columns the second would start
  // further right.
  expect(last!.x).toBe(first!.x);
  await expect(button(page, 'Salvar')).toBeInViewport({ ratio: 1 });

  await page.getByRole('textbox', { name: 'Nome *', exact: true }).fill('Caíque');
  await page.getByRole('textbox', { name: 'Sobrenome *', exact: true }).fill('Barros');
  await page.getByText('Masculino').tap();
  await page.getByRole('textbox', { name: 'Telefone', exact: true }).fill('11970009876');
  // Closing with unsaved input raises a question. Carrying on must leave the form as it was, or
  // the save below would lack its values.
  await button(page, 'Fechar').tap();
  await button(page, 'Continuar editando').tap();
  await button(page, 'Salvar').tap();
  await expect(page.locator('contact-fields')).toHaveCount(0);
  // Takes the first hit of a phone search. Without a hit, lead is undefined and the match fails.
  const [lead] = contactRecords(product.services).page('serra-azul', { search: 'phone:11970009876' }).rows;
  expect(lead).toMatchObject({ type: 'lead', name: 'Caíque Barros', manager: 'ana-martins', tags: ['lead'] });
});
