/*
 * Tests the contact list on a phone, where list and contact take turns on the screen instead of
 * standing side by side. The tests go through touch, the browser's history and direct links, and
 * check that the list comes back as it was left. The last two cover an app without a connection
 * and a tap made while text is selected. Most begin at the list through the menu, with
 * openContacts waiting for its first row.
 */
import type { Locator, Page } from '@playwright/test';
import { catchHandOvers } from '#e2e/hand-overs';
import { actAsInstalledApp, appIsKept } from '#e2e/installed-app';
import { expect, signIn, test } from '#e2e/product';

// Lets the pages of these tests register service workers.
test.use({ serviceWorkers: 'allow' });

const rows = (page: Page): Locator => page.locator('contact-list').getByRole('row');
const button = (page: Page, name: string): Locator => page.getByRole('button', { name, exact: true });

async function openContacts(page: Page): Promise<void> {
  await button(page, 'Menu').tap();
  await page.locator('#menu-contacts').tap();
  await expect(rows(page).first()).toBeVisible();
}

test('a contact opens above the list, which keeps its scroll position', async ({ page, product }) => {
  await signIn(page, product);
  await openContacts(page);
  // The grid itself doesn't scroll; its parent does.
  await page.getByRole('grid').evaluate((list) => (list.parentElement!.scrollTop = 2500));
  // Gives the list time to draw the rows for the new position before one is picked by its index.
  await page.waitForTimeout(300);
  // Find the row by its key, because indexes change when the list scrolls.
  const key = await rows(page).nth(14).getAttribute('data-key');
  const row = page.locator(`[data-key="${key}"]`);
  await row.scrollIntoViewIfNeeded();
  // Measured after the row was scrolled into view and before the tap, as this is the position to
  // which the list must return.
  const before = (await row.boundingBox())!.y;
  await row.tap();
  await expect(page).toHaveURL(new RegExp(`#/contacts/${key}$`));
  await expect(button(page, 'Ligar').first()).toBeVisible();

  await button(page, 'Voltar').tap();
  await expect(page).toHaveURL(/#\/contacts$/);
  // Polls because the list may need a moment to get back to its position.
  await expect.poll(async () => (await row.boundingBox())!.y).toBe(before);

  // A link opens the contact alone; "back" leads to the list.
  await page.goto('about:blank');
  // Only the part after the hash would differ from the address before. Without the blank page in
  // between, the browser would keep the loaded document, and the link wouldn't be tested from a
  // fresh start.
  await page.goto(`${product.address}/#/contacts/${key}`);
  await expect(button(page, 'Ligar').first()).toBeVisible();
  // Unlike in the first half of the test, there is no list behind this contact. Going back has to
  // create it.
  await expect(rows(page)).toHaveCount(0);
  await button(page, 'Voltar').tap();
  await expect(rows(page).first()).toBeVisible();
});

test('a swipe shows the call button, and the search closes with a choice or "back"', async ({ page, product }) => {
  await signIn(page, product);
  await openContacts(page);
  await button(page, 'Buscar').tap();
  await page.getByRole('searchbox').fill('98422 1706');
  const found = page.getByRole('grid', { name: 'Buscar' }).getByRole('row');
  await expect(found).toContainText('Helena Prado');

  const { x, y, width, height } = (await found.boundingBox())!;
  // Swipes are sent through the browser's debugging protocol, which takes single touch points.
  // This ties the test to Chromium.
  const touch = await page.context().newCDPSession(page);
  // Must be in place before the first tap on the call button, whose phone link it collects.
  const calls = await catchHandOvers(page);
  const swipe = async (): Promise<void> => {
    // The second argument is a share of the row's width. From 0.3 to 0.6, the finger moves right
    // by 30 percent of the row, at half its height.
    const move = (type: 'touchStart' | 'touchMove', across: number): Promise<unknown> =>
      touch.send('Input.dispatchTouchEvent', { type, touchPoints: [{ x: x + width * across, y: y + height / 2 }] });
    await move('touchStart', 0.3);
    // Several small steps make a gradual movement, as a finger would, rather than one jump.
    for (const across of [0.35, 0.4, 0.5, 0.6]) await move('touchMove', across);
    // The protocol expects an empty list of points when the touch ends.
    await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  };
  const call = found.getByRole('button', { name: 'Ligar' });
  await swipe();
  await call.tap();
  await expect.poll(() => calls).toEqual(['tel:11984221706']);
  await swipe();
  await expect(call).toBeVisible();
  // With the button uncovered, a tap on the row only hides it again. The next tap, further down,
  // opens the contact.
  await found.getByText('Helena Prado').tap();
  await expect(call).toHaveCount(0);

  // Checks the list in three ways: no search box, visible rows, and an address without a contact.
  const isAtList = async (): Promise<void> => {
    await expect(page.getByRole('searchbox')).toHaveCount(0);
    await expect(rows(page).first()).toBeVisible();
    await expect(page).toHaveURL(/#\/contacts$/);
  };
  await found.tap();
  await expect(page.locator('contact-pane').getByRole('heading', { name: 'Helena Prado' })).toBeVisible();
  // One step back from a found contact leads to the list, not to the search results.
  await page.goBack();
  await isAtList();
  await button(page, 'Buscar').tap();
  await expect(page.getByRole('searchbox')).toBeVisible();
  await page.goBack();
  await isAtList();
});

test('the installed app shows its contacts without a connection', async ({ page, context, product }) => {
  await actAsInstalledApp(context);
  await signIn(page, product);
  await openContacts(page);
  // Contacts stay on the device once they have been opened. The wait for the note editor makes
  // sure that each has loaded before going back.
  for (const index of [3, 5]) {
    await rows(page).nth(index).tap();
    await expect(button(page, 'Ligar').first()).toBeVisible();
    await expect(page.locator('note-editor')).toBeVisible();
    await page.goBack();
  }
  // Read while the connection is there, because the indexes 3 and 5 mean nothing in the short list
  // shown later.
  const names = await Promise.all([3, 5].map((index) => rows(page).nth(index).locator('.main').innerText()));

  // Must come before the connection is cut, since nothing more can be fetched afterwards.
  await appIsKept(page);
  await context.setOffline(true);
  await expect(page.getByText('Estes são os que ficam neste aparelho')).toBeVisible();
  // Exactly the two opened contacts are left, which tells that the list isn't just the old one
  // still on the screen.
  await expect(rows(page)).toHaveCount(2);
  await rows(page).filter({ hasText: names[1]! }).tap();
  await expect(page.locator('contact-pane').getByRole('heading', { name: names[1]! })).toBeVisible();
  await page.goBack();

  await context.setOffline(false);
  // A sixth row can't come from the two kept contacts, so the full list has been loaded again.
  await expect(rows(page).nth(5)).toBeVisible();
});

test('a row opens even if text is selected elsewhere', async ({ page, product }) => {
  await signIn(page, product);
  await openContacts(page);
  // Selects the text of the side menu, away from the list. A tap on a row must not be taken for
  // the end of a selection.
  await page.locator('side-menu').evaluate((menu) => getSelection()!.selectAllChildren(menu));
  await rows(page).first().tap();
  await expect(button(page, 'Ligar').first()).toBeVisible();
});
