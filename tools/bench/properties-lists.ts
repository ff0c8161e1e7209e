/*
 * Measures the list of properties, its picker and its map with crowds of 100 and 10,000. Most rows
 * start from the open list, but scrolling needs a filtered one and the picker needs the form for a
 * person. The map rows build on each other: one measures its opening, which `openMap` then repeats
 * as the preparation for drawing an area.
 */
import type { Page } from '@playwright/test';
import { propertyRecords } from '#local/properties/property-records';
import { type Bench, fillUp } from './kit/bench.ts';
import { clickUntil, openAt, scrollThrough } from './kit/measures.ts';
import { A_MOMENT, block, pageSize, time } from './kit/rows.ts';

const ROW = 'property-list [role=row]';
const MAP = 'property-list .search > .icon-button';
const MARKER = 'properties-map .leaflet-marker-icon';
const limit = A_MOMENT;
const before = (page: Page): Promise<void> => openAt(page, 'properties', ROW);

/** Opens a list without partners' properties, because only such a list loads further pages by itself. */
async function openPublished(page: Page): Promise<void> {
  // The filter is stored before the list opens, which then starts with it. The page has to be in
  // the product already, since the storage belongs to its address.
  await page.evaluate(() => localStorage.setItem('property_smart_filter', 'site_publish'));
  await before(page);
  // The choice is needed just for the opening, so it is removed once the rows are there.
  await page.evaluate(() => localStorage.removeItem('property_smart_filter'));
}

async function openPersonForm(page: Page): Promise<void> {
  await openAt(page, 'contacts', 'add-button button');
  await page.locator('add-button button').click();
  await page.getByRole('menuitem').first().click();
  // The picker's button shows that the form is ready, and it is what the measured click needs.
  await page.locator('linked-property button').waitFor();
}

async function openMap(page: Page): Promise<void> {
  await before(page);
  await clickUntil(page, MAP, MARKER);
}

async function drawArea(page: Page): Promise<void> {
  await page.locator('properties-map .tools button').click();
  // The mouse works with coordinates of the window, so the sketch's position is added to the
  // distances within it.
  const { x, y, width, height } = (await page.locator('map-sketch').boundingBox())!;
  // Draws three sides of a rectangle around the middle and lets go at the fourth corner. On a
  // sketch of 1000 by 500 pixels the line goes from 400, 200 to 600, 200, then to 600, 300 and to
  // 400, 300. The steps produce moves in between, as a hand does.
  await page.mouse.move(x + width * 0.4, y + height * 0.4);
  await page.mouse.down();
  for (const [across, down] of [
    [0.6, 0.4],
    [0.6, 0.6],
    [0.4, 0.6],
  ] as const)
    await page.mouse.move(x + width * across, y + height * down, { steps: 8 });
  await page.mouse.up();
  await page.getByText('na área desenhada').waitFor();
}

export const bench: Bench = {
  crowd: {
    few: 100,
    many: 10_000,
    // The copies become properties of their own, outside any building, and are spread around their
    // models by up to 0.024 degrees of latitude and 0.022 of longitude. With `i` 0 both shifts are
    // at their lowest, -0.024 and -0.022. As 97 and 89 have no common divisor, a pair of shifts
    // returns only after 8633 records, so few markers coincide.
    fill: (services, database, count) =>
      fillUp(propertyRecords(services), database, count, (i, { latitude, longitude }) => ({
        building: false,
        building_id: null,
        latitude: latitude + ((i % 97) - 48) / 2000,
        longitude: longitude + ((i % 89) - 44) / 2000,
      })),
  },
  rows: [
    pageSize('properties', ROW),
    time('first rows', (page) => clickUntil(page, '#menu-properties', ROW), { limit }),
    time(
      'first rows of the picker',
      (page) => clickUntil(page, 'linked-property button', 'search-properties [role=row]'),
      { before: openPersonForm, limit },
    ),
    time('first markers of the map', (page) => clickUntil(page, MAP, MARKER), { before, limit }),
    block('longest block while rows are added', (page) => scrollThrough(page, ROW), { before: openPublished }),
    block('longest block while an area is drawn and read', drawArea, { before: openMap }),
  ],
};
