/*
 * Drives a list of 10,000 people of which the page holds just a small part at a time. Rows are
 * found by aria-rowindex, their place in the whole list, or by data-key, which stays with a person
 * when places shift. Showcase buttons switch the source of the list and change its rows. Since
 * drawing follows scrolling and loading with a delay, many checks wait or poll before they compare
 * positions.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, openShowcase, test } from '#e2e/showcase';

const list = (page: Page): Locator => page.getByRole('grid', { name: 'People', exact: true });
/**
 * Indexes start at 1. A row far from the visible part may have no element, so a count of 0 doesn't
 * mean that the list lacks it.
 */
const row = (page: Page, index: number): Locator => list(page).locator(`[aria-rowindex="${index}"]`);
const choose = (page: Page, name: string): Promise<void> => page.getByRole('button', { name, exact: true }).click();

/** The vertical position of a row on the screen. */
async function top(locator: Locator): Promise<number> {
  // Rounding hides differences of less than a pixel, so that positions can be compared exactly.
  return Math.round((await locator.boundingBox())!.y);
}

async function scrollTo(page: Page, distance: number): Promise<void> {
  // The grid's parent is what scrolls. The browser limits the distance, so 1e6 means the end of
  // what is loaded.
  await list(page).evaluate((element, to) => (element.parentElement!.scrollTop = to), distance);
}

/** A row in the middle of the visible part. */
async function rowInView(page: Page): Promise<Locator> {
  // The box and elementFromPoint both use viewport coordinates. The wait below goes on until a row
  // with an index lies at that point.
  const box = (await page.locator('long-list').first().boundingBox())!;
  // After a jump, the rows are drawn one frame later.
  const index = await page.waitForFunction(
    ([x, y]) => document.elementFromPoint(x!, y!)?.closest('[role=row]')?.getAttribute('aria-rowindex'),
    [box.x + 100, box.y + box.height / 2],
  );
  // A locator made from the index finds the row again after a redraw, which a fixed element might
  // not survive.
  return row(page, Number(await index.jsonValue()));
}

test.beforeEach(async ({ page }) => {
  await openShowcase(page, 'lists');
  await expect(row(page, 1)).toBeVisible();
});

test('draws the visible rows below their heading, and loads more near the end', async ({ page }) => {
  await expect(list(page)).toHaveAttribute('aria-rowcount', '10000');
  // Rows arrive in pages of 50, and these are the first rows of the next three pages. Each jump to
  // the end has to load one more.
  for (const index of [51, 101, 151]) {
    await scrollTo(page, 1e6);
    await expect(row(page, index)).toBeAttached();
  }
  // At least 151 rows are loaded by now, so a count below 60 shows that those out of view aren't
  // kept in the page.
  expect(await list(page).getByRole('row').count()).toBeLessThan(60);

  await scrollTo(page, 3000);
  const first = await rowInView(page);
  await expect(first).toBeVisible();
  const heading = list(page).locator('.heading').first();
  // The heading has to stay at the top edge of the list. While it has no box, Infinity makes the
  // poll try again.
  const box = (await page.locator('long-list').first().boundingBox())!;
  // The heading is drawn again while rows are loading.
  await expect.poll(async () => Math.abs(((await heading.boundingBox())?.y ?? Infinity) - box.y)).toBeLessThan(2);
});

test('works with the keyboard, and keeps the focus while scrolling', async ({ page }) => {
  // End can reach row 10,000 only when no page is left to load.
  await choose(page, 'all at once');
  // Wait until the old rows are replaced.
  await expect(page.locator('long-list').first().locator('.shapes.more')).toHaveCount(0);
  await expect(row(page, 1)).toBeVisible();
  await page.getByRole('button', { name: 'Select', exact: true }).focus();
  // A single Tab enters the list at its first row, and the arrows move on from there.
  await page.keyboard.press('Tab');
  await expect(row(page, 1)).toBeFocused();
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('ArrowDown');
  await expect(row(page, 3)).toBeFocused();

  await page.mouse.move(...(await centre(row(page, 3))));
  await page.mouse.wheel(0, 20_000);
  await expect(row(page, 3)).not.toBeInViewport();
  // The focused row must keep its element even far out of view. Otherwise the focus would be lost
  // and ArrowDown couldn't go on to row 4.
  await expect(row(page, 3)).toBeFocused();
  // Wait until the scroll by the wheel has ended, which would move the list away from the next row.
  const moved = async (): Promise<boolean> => {
    const before = await row(page, 3).boundingBox();
    await page.waitForTimeout(150);
    // Two different positions 150 ms apart mean that the list is still moving.
    return before?.y !== (await row(page, 3).boundingBox())?.y;
  };
  await expect.poll(moved).toBe(false);
  await page.keyboard.press('ArrowDown');
  await expect(row(page, 4)).toBeFocused();
  await expect(row(page, 4)).toBeInViewport({ ratio: 1 });

  await page.keyboard.press('End');
  await expect(row(page, 10_000)).toBeFocused();
  await expect(row(page, 10_000)).toBeInViewport({ ratio: 1 });
  await page.keyboard.press('PageUp');
  await expect(row(page, 10_000)).not.toBeFocused();
  // How far PageUp goes depends on the height of the list, so the focused row is checked instead
  // of an index.
  await expect(page.locator('.row:focus')).toBeInViewport({ ratio: 1 });
  await page.keyboard.press('Home');
  await expect(row(page, 1)).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(row(page, 1)).toHaveAttribute('aria-current', 'true');

  // Removing the focused row moves the focus to the next one.
  await page.getByRole('button', { name: 'Delete' }).evaluate((button: HTMLElement) => button.click());
  await expect(row(page, 1)).toHaveAttribute('data-key', '2');
  await expect(row(page, 1)).toBeFocused();
});

test('selects many rows', async ({ page }) => {
  const selected = list(page).getByRole('row', { selected: true });
  // Row 2 becomes the fixed end of the range. Shift and row 5 select 2 to 5, four rows, and Shift
  // and row 3 replace that with 2 and 3. A plain click on row 5 then adds it, which makes three.
  await row(page, 2).click({ modifiers: ['ControlOrMeta'] });
  await row(page, 5).click({ modifiers: ['Shift'] });
  await expect(selected).toHaveCount(4);
  await row(page, 3).click({ modifiers: ['Shift'] });
  await expect(selected).toHaveCount(2);
  await row(page, 5).click();
  await expect(page.getByText('3 de 10.000 selecionados')).toBeVisible();

  // The range goes on from row 5, so rows 6 and 7 join and five are selected.
  await page.keyboard.press('Shift+ArrowDown');
  await page.keyboard.press('Shift+ArrowDown');
  await expect(page.getByText('5 de 10.000 selecionados')).toBeVisible();
  await page.getByRole('toolbar').getByRole('button', { name: 'Delete' }).click();
  await expect(page.getByText('0 de 9.995 selecionados')).toBeVisible();

  await page.getByRole('checkbox', { name: 'Selecionar tudo' }).click();
  // Selecting all takes the loaded rows, not the whole list: 50 less the five deleted ones.
  await expect(page.getByText('45 de 9.995 selecionados')).toBeVisible();
  await row(page, 1).press('Escape');
  await expect(selected).toHaveCount(0);
  await expect(page.getByRole('toolbar')).toBeHidden();
});

test('keeps its scroll position while rows are added, removed and changed', async ({ page }) => {
  // Loads the second page first, so that scrolling to 2000 doesn't start a load that could disturb
  // the measurements.
  await scrollTo(page, 1e6);
  await expect(row(page, 51)).toBeAttached();
  await scrollTo(page, 2000);
  await page.waitForTimeout(300);
  const shown = await rowInView(page);
  const key = await shown.getAttribute('data-key');
  // Found by key, because three rows inserted above raise its index by three.
  const same = list(page).locator(`[data-key="${key}"]`);
  const before = await top(same);

  await choose(page, 'Insert 3 above');
  // The new rows are above the visible part, so the first of them isn't drawn.
  await expect(row(page, 1)).toHaveCount(0);
  await expect.poll(() => top(same)).toBe(before);

  await choose(page, 'Read again');
  // The position is right before the answer arrives too, so a poll would pass at once. The test
  // waits and then looks once.
  await page.waitForTimeout(400);
  expect(await top(same)).toBe(before);

  await choose(page, 'Leave the list');
  await choose(page, 'Come back');
  await expect.poll(() => top(same)).toBe(before);

  await same.click();
  // Keeps the element itself, to show that renaming updates the row in place instead of replacing
  // it.
  const element = await same.elementHandle();
  await choose(page, 'Rename');
  await expect(same).toContainText('renamed');
  expect(await top(same)).toBe(before);
  expect(await same.evaluate((now, then) => now === then, element)).toBe(true);

  // The next person has to move up into exactly the place of the deleted one.
  const next = list(page).locator(`[data-key="${Number(key) + 1}"]`);
  await choose(page, 'Delete');
  await expect(same).toHaveCount(0);
  expect(await top(next)).toBe(before);
});

test('says what is missing, and offers to try again after a failure', async ({ page }) => {
  await choose(page, 'loading');
  await expect(page.getByRole('status').filter({ hasText: 'Carregando' })).toBeVisible();
  await choose(page, 'empty');
  await expect(page.getByText('Nobody here yet')).toBeVisible();
  await choose(page, 'failed');
  await expect(page.getByText('Não foi possível carregar esta lista', { exact: false })).toBeVisible();
  await page.getByRole('button', { name: 'Tentar de novo' }).click();
  // Trying again has to bring back the loading state.
  await expect(page.getByRole('status').filter({ hasText: 'Carregando' })).toBeVisible();

  await choose(page, 'next page fails');
  await expect(row(page, 1)).toBeVisible();
  await scrollTo(page, 1e6);
  await expect(page.getByText('Não foi possível carregar as próximas linhas.')).toBeVisible();
  // When a later page fails, the rows already loaded stay, down to the last of the first page.
  await expect(row(page, 50)).toBeVisible();
});

/**
 * Gives a pair that can be spread into the arguments of mouse.move, which takes viewport
 * coordinates as well. The row must be drawn, or it has no box.
 */
async function centre(locator: Locator): Promise<[number, number]> {
  const box = (await locator.boundingBox())!;
  return [box.x + box.width / 2, box.y + box.height / 2];
}
