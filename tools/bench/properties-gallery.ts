/*
 * Measures a property's gallery with 20 and with 200 photos: its code, its opening, scrolling and
 * an upload. The code is measured at the first opening, whereas the rows for time and scrolling
 * use `openedOnce` to leave the loading of code out. The upload is split: `choosePhotos` puts the
 * files into the field, and `upload` makes the page notice them.
 */
import type { Page } from '@playwright/test';
import { propertyRecords } from '#local/properties/property-records';
import type { Services } from '#local/services';
import type { Bench } from './kit/bench.ts';
import { clickUntil, openAt, scrollThrough } from './kit/measures.ts';
import { block, size, time } from './kit/rows.ts';

const CODE = '81';
const COVER = 'property-header button:enabled';
const TILE = 'property-gallery li img';
const BATCH = 40;

const before = (page: Page): Promise<void> => openAt(page, `properties/${CODE}`, COVER);
const open = (page: Page): Promise<number> => clickUntil(page, COVER, TILE);

/** Opens the gallery once, so that its code is loaded. */
async function openedOnce(page: Page): Promise<void> {
  await before(page);
  await open(page);
  await page.goBack();
  // The tiles must be gone, or the next `open` could find the old ones and end too early.
  await page.locator(TILE).first().waitFor({ state: 'detached' });
}

/** Prepares photos for the file field, in the size of a camera's. */
async function choosePhotos(page: Page): Promise<void> {
  await before(page);
  await open(page);
  await page.locator('property-gallery .button.main').click();
  // Setting `files` from a script triggers no `change` event, so the costly creation of the
  // pictures stays outside the measurement.
  await page.locator('#popover-menu-files').evaluate(async (field: HTMLInputElement, count) => {
    const canvas = new OffscreenCanvas(4000, 3000);
    // A photo of the gallery is enlarged to 12 megapixels, which gives the page real picture
    // content to scale down.
    canvas
      .getContext('2d')!
      .drawImage(document.querySelector<HTMLImageElement>('property-gallery li img')!, 0, 0, 4000, 3000);
    const picture = await canvas.convertToBlob({ type: 'image/jpeg' });
    const chosen = new DataTransfer();
    // The files share one picture and differ in name, from `0.jpg` to `39.jpg`.
    for (let i = 0; i < count; i++) chosen.items.add(new File([picture], `${i}.jpg`, picture));
    field.files = chosen.files;
  }, BATCH);
}

async function upload(page: Page): Promise<void> {
  // The page starts its work with this event, which is why it belongs to the measured part.
  await page.locator('#popover-menu-files').dispatchEvent('change');
  // `nth` counts from 0, so this waits for the fortieth entry. Three minutes leave room for a slow
  // upload.
  await page
    .locator('photo-category-form li')
    .nth(BATCH - 1)
    .waitFor({ timeout: 180_000 });
}

function fill(services: Services, database: string, count: number): void {
  const records = propertyRecords(services);
  // A single property has too few photos, so those of all properties are gathered.
  const all = records.all(database).flatMap((property) => property.photos);
  // Photos from different properties can have the same `db_id`, so they are numbered anew: the
  // first gets 1 for both its `db_id` and its position.
  const photos = all.slice(0, count).map((photo, i) => ({ ...photo, db_id: i + 1, position: i + 1 }));
  records.update(database, records.byCode(database, CODE)!.db_id, { photos, last_media: count });
}

export const bench: Bench = {
  crowd: { few: 20, many: 200, fill },
  rows: [
    size('code that the gallery adds', open, { before }),
    time('the gallery opens', open, { before: openedOnce }),
    block(
      'longest block while the gallery opens and is scrolled',
      async (page) => (await open(page), scrollThrough(page, TILE, 12, 600)),
      { before: openedOnce },
    ),
    block(`longest block while ${BATCH} photos are scaled and sent`, upload, { before: choosePhotos }),
  ],
};
