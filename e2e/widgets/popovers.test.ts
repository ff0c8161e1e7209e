/*
 * Opens each kind of popover from its own button and reads what it returned from the "Result:"
 * text on the page. The tests cover position, keyboard and focus, long lists, menus, picking users
 * and smart lists. The showcase is opened afresh before each test, so no result is carried from
 * one to the next, but within a test the steps depend on their order.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, openShowcase, test } from '#e2e/showcase';

const opener = (page: Page, name: string): Locator => page.getByRole('button', { name, exact: true });

test.beforeEach(async ({ page }) => {
  await openShowcase(page, 'popovers');
});

test('a popover stays on the screen, wherever it opens', async ({ page }) => {
  const button = opener(page, '2,000 users');
  // Top, right, bottom, left: the button is put into the four corners in turn, then near the
  // middle.
  for (const place of ['0 auto auto 0', '0 0 auto auto', 'auto 0 0 auto', 'auto auto 0 0', '50%']) {
    await button.evaluate((element, inset) => element.setAttribute('style', `position: fixed; inset: ${inset}`), place);
    await button.click();
    // The box is measured only once entries are there, as it may still change its size before
    // that.
    await page.getByRole('option').first().waitFor();
    const box = (await page.getByRole('dialog').boundingBox())!;
    expect(box.x).toBeGreaterThanOrEqual(0);
    expect(box.y).toBeGreaterThanOrEqual(0);
    expect(box.x + box.width).toBeLessThanOrEqual(1440);
    expect(box.y + box.height).toBeLessThanOrEqual(900);
    await page.keyboard.press('Escape');
    // Waits until the dialog is gone, so that the next round cannot measure the old one.
    await expect(page.getByRole('dialog')).toBeHidden();
  }
});

test('an entry is chosen by keyboard, and the focus returns', async ({ page }) => {
  // The focus stays on the list, which names its current entry by id in aria-activedescendant.
  // This returns the text of that entry, or null while there is none.
  const reached = (): Promise<string | null> =>
    page
      .getByRole('listbox')
      .evaluate(
        (list) => document.getElementById(list.getAttribute('aria-activedescendant') ?? '')?.textContent ?? null,
      );
  const press = async (...keys: string[]): Promise<void> => {
    for (const key of keys) await page.keyboard.press(key);
  };
  await opener(page, 'Choices').focus();
  await press('Enter');
  await expect.poll(reached).toBe('Ativo');
  await press('ArrowDown');
  await expect.poll(reached).toContain('Ana Martins');
  await press('End');
  await expect.poll(reached).toBe('Remover');
  await press('ArrowUp');
  await expect.poll(reached, 'what is disabled is passed over').toContain('Um nome comprido');
  // Typing "br" jumps to the entry that starts with it, and Enter returns that entry.
  await press('Home', 'b', 'r', 'Enter');
  await expect(
    page.getByText('Result: the very entry: {"name":"Bruno Nakamura","type":"item-inactive"}'),
  ).toBeVisible();
  await expect(opener(page, 'Choices')).toBeFocused();

  // Without Tab, the next Enter would count as the second press of a double one.
  await press('Tab');
  await opener(page, 'Choices').press('Enter');
  await expect(page.getByRole('listbox')).toBeFocused();
  await press('Escape');
  await expect(page.getByText('Result: none')).toBeVisible();
  await expect(opener(page, 'Choices')).toBeFocused();
});

test('2,000 choices scroll, and are found by typing', async ({ page }) => {
  await opener(page, '2,000 choices').click();
  const list = page.getByRole('listbox');
  await expect(list.getByRole('option', { name: 'Ana Almeida 1', exact: true })).toBeVisible();
  // Only a part of the 2,000 entries is in the document at a time, so entries further down can be
  // found only after scrolling.
  expect(await list.getByRole('option').count()).toBeLessThan(100);
  // Half the scroll height leads to entry 1001, which holds only if the height accounts for all
  // entries, drawn or not.
  await list.evaluate((element) => element.scrollTo(0, element.scrollHeight / 2));
  await expect(list.getByRole('option', { name: / 1001$/ })).toBeInViewport();
  await page.keyboard.press('End');
  await expect(list.getByRole('option', { name: / 2000$/ })).toBeInViewport();
  // Typed in lower case and without the accent, it must still find Érica. The number in the name
  // is one more than the reference: 155 and 154.
  await page.keyboard.type('erica holanda 15');
  await expect(list.getByRole('option', { name: 'Érica Holanda 155' })).toBeInViewport();
  await page.keyboard.press('Enter');
  await expect(page.getByText('Result: the very entry: {"name":"Érica Holanda 155","reference":154}')).toBeVisible();
});

test('a menu returns the action or the files, copies texts, and has disabled entries', async ({ page, context }) => {
  // Needed to read the clipboard back further down.
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  const menu = page.getByRole('menu', { name: 'Ações' });
  await opener(page, 'Actions').click();
  // Force skips Playwright's wait for an enabled element, which would never end on a disabled
  // entry. The click must neither choose anything nor close the menu.
  await menu.getByRole('menuitem', { name: 'Excluir' }).click({ force: true });
  await expect(menu).toBeVisible();
  // Awaited from before the keys are typed, as Enter opens the chooser at once.
  const chooser = page.waitForEvent('filechooser');
  await page.keyboard.type('doc');
  await page.keyboard.press('Enter');
  expect((await chooser).isMultiple()).toBe(true);
  await (await chooser).setFiles({ name: 'contrato.txt', mimeType: 'text/plain', buffer: Buffer.from('…') });
  await expect(page.getByText('Result: ["contrato.txt"]')).toBeVisible();

  await opener(page, 'Actions').click();
  await menu.getByRole('menuitem', { name: 'Copiar' }).click();
  // Copying counts as no choice: the menu returns nothing, and the text is found in the clipboard
  // alone.
  await expect(page.getByText('Result: none')).toBeVisible();
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe('https://kavori.example/AP0042');

  await opener(page, 'Picture buttons').click();
  await menu.getByRole('menuitem', { name: 'Google Play' }).click();
  await expect(page.getByText('Result: the very entry: {"name":"Google Play"')).toBeVisible();
});

test('users are added and removed; cancelling changes nothing', async ({ page }) => {
  const option = (name: string): Locator => page.getByRole('option', { name, exact: true });
  const ok = page.getByRole('button', { name: 'OK' });
  await opener(page, 'Users').click();
  // With no change made there is nothing to confirm.
  await expect(ok).toBeDisabled();
  await option('Ana Almeida 1').click();
  await expect(option('Ana Almeida 1')).toHaveAttribute('aria-selected', 'true');
  await ok.click();
  // The time of creation differs in every run, so anything ending in Z is accepted.
  await expect(
    page.getByText(/Result: \[\{"db_id":"0","fullname":"Ana Almeida 1","action":"CREATE","created_at":"[^"]+Z"\}\]/),
  ).toBeVisible();

  // Cancelling comes first: the second round finds the member still selected, which shows that the
  // first one left the data alone. The same click then gives a DELETE with OK.
  for (const button of ['Cancelar', 'OK']) {
    await opener(page, 'Members').click();
    await expect(option('Heitor Almeida 8')).toHaveAttribute('aria-selected', 'true');
    await option('Heitor Almeida 8').click();
    await expect(option('Heitor Almeida 8')).toHaveAttribute('aria-selected', 'false');
    await page.getByRole('button', { name: button }).click();
    await expect(
      page.getByText(
        button === 'OK' ? 'Result: [{"db_id":"1","name":"Heitor Almeida 8","action":"DELETE"}]' : 'Result: null',
      ),
    ).toBeVisible();
  }
});

test('smart lists show their counts and which one is chosen', async ({ page }) => {
  await opener(page, 'Smart lists: actives').press('Enter');
  await expect(page.getByRole('option', { name: /^Ativo/ })).toHaveAttribute('aria-selected', 'true');
  await expect(page.getByRole('option', { name: /^Para revisar.* 4$/ })).toBeVisible();
  // The exact name leaves no room for a number, so a list with nothing waiting must show no count.
  await expect(page.getByRole('option', { name: 'Propostas de parceria', exact: true }), 'nothing waits').toBeVisible();
  await page.keyboard.press('Escape');
  await expect(opener(page, 'Smart lists: actives')).toBeFocused();
  await opener(page, 'Smart lists: actives').press('Enter');
  await expect(page.getByRole('listbox')).toBeFocused();
  await page.keyboard.press('End');
  await page.keyboard.press('Enter');
  // The last entry was chosen with End and Enter, and the button now carries the new choice in its
  // name.
  await expect(opener(page, 'Smart lists: inactives')).toBeVisible();

  await opener(page, 'Smart lists in a modal').click();
  await page.getByRole('option', { name: /^Propostas/ }).click();
  await expect(page.getByText('Result: {"filter":"pendings"')).toBeVisible();
  await opener(page, 'Smart lists in a modal').click();
  await page.getByRole('button', { name: 'Fechar' }).click();
  // Closing the modal by its button gives false, unlike a popover left with Escape, which shows
  // none.
  await expect(page.getByText('Result: false')).toBeVisible();
});
