/*
 * Opens a property's gallery and feeds it pictures from memory. The picture is read once, when the
 * module loads, and each made-up file shares its bytes, so photos differ by name alone.
 */
import { readFileSync } from 'node:fs';
import type { Locator, Page } from '@playwright/test';
import { button } from './form-steps.ts';

interface PickedFile {
  name: string;
  mimeType: string;
  buffer: Buffer;
}

const PICTURE = readFileSync('src/assets/images/marcadagua-foto-preview.jpg');

export const photo = (name: string, buffer = PICTURE): PickedFile => ({ name, mimeType: 'image/jpeg', buffer });
export const gallery = (page: Page): Locator => page.locator('property-gallery');
/**
 * Finds a photo's list item by the exact alternative text of its picture.
 */
export const tile = (page: Page, name: string): Locator =>
  gallery(page)
    .getByRole('listitem')
    .filter({ has: page.getByAltText(name, { exact: true }) });

export async function openGallery(page: Page): Promise<void> {
  await page.locator('property-header button:enabled').click();
  await gallery(page).waitFor();
}

export async function useGalleryMenu(page: Page, entry: string): Promise<void> {
  await button(gallery(page), 'Ações').click();
  await page.getByRole('menuitem', { name: entry }).click();
}

/** Clicks the opener and chooses files in the file chooser. */
export async function pick(page: Page, opener: Locator, files: PickedFile[]): Promise<void> {
  // The wait is set up together with the click, because the chooser may open before a later wait
  // begins.
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), opener.click()]);
  await chooser.setFiles(files);
}
