/*
 * Checks form fields on a touch screen: lists open and close by tap, and neither the page nor a
 * phone number is cut off.
 */
import { expect, openShowcase, test } from '#e2e/showcase';

test.beforeEach(({ page }) => openShowcase(page, 'fields'));

test('suggestions are chosen by touch, and the page stays as wide as the phone', async ({ page }) => {
  const street = page.getByRole('combobox', { name: 'Street' });
  await street.tap();
  await page.getByRole('option', { name: 'Rua Harmonia, 6', exact: true }).tap();
  await expect(street).toHaveValue('Rua Harmonia, 6');
  await expect(page.getByRole('listbox')).toBeHidden();
  // A difference of 0 means that the page can't be scrolled sideways.
  expect(await page.locator('showcase-page .shown').evaluate((main) => main.scrollWidth - main.clientWidth)).toBe(0);
});

test('a phone row leaves room for its number', async ({ page }) => {
  const row = page.locator('phone-input').first();
  const number = row.getByRole('textbox', { name: 'Telefone' });
  // An input that is too narrow scrolls its text, which makes scrollWidth larger than clientWidth.
  expect(await number.evaluate((native: HTMLInputElement) => native.scrollWidth <= native.clientWidth)).toBe(true);
  await row.getByRole('button', { name: 'País +55' }).tap();
  // The row already has +55, so choosing Brasil again must leave a complete number in place.
  await page.getByRole('option', { name: /^Brasil/ }).tap();
  await expect(number).toHaveValue('(11) 98114-2050');
  await row.getByRole('button', { name: 'Adicionar telefone' }).tap();
  await expect(page.getByRole('button', { name: 'Remover este telefone' })).toHaveCount(2);
});
