/*
 * Measures a building with 100 and with 1000 units: the mirror that shows them and the table in
 * which they are edited. `openMirror` is the common start, from which `leaveMirror` goes to
 * another tab and `openTable` into the table. Thus the opening of a view is measured from the step
 * before it, and scrolling or editing with the view already open.
 */
import type { Page } from '@playwright/test';
import { propertyRecords } from '#local/properties/property-records';
import type { Services } from '#local/services';
import type { Bench } from './kit/bench.ts';
import { clickUntil, openAt, scrollThrough } from './kit/measures.ts';
import { A_MOMENT, block, size, time } from './kit/rows.ts';

const BUILDING = '93';
const ROW = 'property-sales-mirror [role=row] unit-status';
const EDIT = 'property-sales-mirror > header button';
const CELL = 'property-unities [data-column=sale_value] input';
/**
 * Places count from 1: the mirror is at 1, and `leaveMirror` goes to 2.
 */
const tab = (place: number): string => `property-tabs [role=tab]:nth-of-type(${place})`;

const openMirror = (page: Page): Promise<void> => openAt(page, `properties/${BUILDING}`, ROW);

async function leaveMirror(page: Page): Promise<void> {
  await openMirror(page);
  await page.locator(tab(2)).click();
  // While the old rows are still in the page, the measured return to the mirror could end at once,
  // so they have to be gone first.
  await page.locator(ROW).first().waitFor({ state: 'detached' });
}

async function openTable(page: Page): Promise<void> {
  await openMirror(page);
  await clickUntil(page, EDIT, CELL);
}

/**
 * Goes through three changes in a row: it types a price into the first cell, copies it by way of a
 * dialog and readjusts prices in a popover. The last two depend on the table that `openTable` has
 * opened.
 */
async function changePrices(page: Page): Promise<void> {
  await page.locator(CELL).first().pressSequentially('750000');
  await page.locator('property-unities .copy').click();
  await page.locator('checkbox-list-modal .main').click();
  await page.locator('property-unities .head .icon-button').first().click();
  await page.locator('annual-readjustment-popover .main').click();
}

/** Adds buildings with a hundred units each. */
function fill(services: Services, database: string, count: number): void {
  const records = propertyRecords(services);
  const units = records.all(database, { building_id: records.byCode(database, BUILDING)!.db_id });
  // Counts on from the units that the building has, so `count` is the total. With 30 of them and a
  // `count` of 100, 70 are added. At least one must exist, because the new ones are copies of them
  // in turn.
  for (let i = units.length; i < count; i++) {
    // `db_id` and `code` are left out, so that a copy doesn't claim the identity of its model.
    // `building_id` stays, which keeps the copies in the same building.
    const { db_id: _, code: __, ...unit } = units[i % units.length]!;
    // A block has a hundred numbers, from 100 to 199: the unit with `i` 250 gets block 3 and
    // number 150.
    records.insert(database, {
      ...unit,
      property_block: String(Math.floor(i / 100) + 1),
      property_unity: String(100 + (i % 100)),
    });
  }
}

export const bench: Bench = {
  crowd: { few: 100, many: 1000, fill },
  rows: [
    size('code that the mirror adds to the details', openMirror, {
      // Starting from another property's details loads the code they have in common, so that it
      // doesn't count for the mirror.
      before: (page) => openAt(page, 'properties/81', 'property-data'),
    }),
    size('code that the units table adds', (page) => clickUntil(page, EDIT, CELL), { before: openMirror }),
    time('the mirror opens', (page) => clickUntil(page, tab(1), ROW), { before: leaveMirror, limit: A_MOMENT }),
    block('longest block while the mirror is scrolled', (page) => scrollThrough(page, ROW, 12, 400), {
      before: openMirror,
    }),
    time('the units table opens', (page) => clickUntil(page, EDIT, CELL), { before: openMirror, limit: A_MOMENT }),
    block('longest block while the units table is scrolled', (page) => scrollThrough(page, CELL, 12, 200), {
      before: openTable,
    }),
    block('longest block while prices are typed, copied and readjusted', changePrices, { before: openTable }),
  ],
};
