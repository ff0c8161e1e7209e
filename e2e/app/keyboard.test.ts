import { expect, signIn, test } from '#e2e/product';

test('a control that goes leaves the keyboard where it stood', async ({ page, product }) => {
  await signIn(page, product);
  await page.locator('home-page').waitFor();
  await page.goto(`${product.address}/#/deals`);
  const search = page.getByRole('button', { name: 'Buscar', exact: true });

  await page.getByRole('button', { name: 'Remover Meus negócios' }).press('Enter');
  await expect(search).toBeFocused();
  await search.press('Enter');
  await expect(page.getByRole('searchbox')).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(search).toBeFocused();

  // Where somebody clicks, nothing jumps.
  await search.click();
  await page.getByRole('button', { name: 'Voltar' }).click();
  await expect(search).toBeVisible();
  await expect(search).not.toBeFocused({ timeout: 1000 });
});

test('notices are told to screen readers while a dialog is open', async ({ page, product }) => {
  await signIn(page, product);
  await page.locator('home-page').waitFor();
  const notices = page.getByRole('status').and(page.locator('app-notices'));
  await expect(notices).toBeAttached();
  await page.goto(`${product.address}/#/deals`);
  await page.getByRole('button', { name: 'Novo negócio' }).click();
  await page.getByRole('dialog').waitFor();
  await expect(page.getByRole('button', { name: 'Novo negócio' }), 'what lies below is hidden from them').toHaveCount(
    0,
  );
  await expect(notices).toHaveCount(1);
});
