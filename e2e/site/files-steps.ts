/*
 * Makes small SVG files in memory and feeds them to the file manager through the browser's file
 * chooser. The other steps find a file by its exact name and pick it, which ends with the manager
 * gone from the page.
 */
import type { Locator, Page } from '@playwright/test';
import { expect } from '#e2e/product';

export interface PickedFile {
  name: string;
  mimeType: string;
  buffer: Buffer;
}

/**
 * The colour ends up in the file's content, so a test can tell which of two drawings was stored.
 */
export const drawing = (name: string, color = '#23425a'): PickedFile => ({
  name,
  mimeType: 'image/svg+xml',
  buffer: Buffer.from(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 3 2"><path d="M0 0h3v2H0z" fill="${color}"/></svg>`,
  ),
});

/** The checkbox of a file in the open file manager. */
export const fileBox = (page: Page, name: string): Locator =>
  page.locator('file-manager').getByRole('checkbox', { name, exact: true });

export async function chooseWith(button: Locator, files: PickedFile[]): Promise<void> {
  // Listening starts before the click, or the chooser event could be missed.
  const chooser = button.page().waitForEvent('filechooser');
  await button.click();
  await (await chooser).setFiles(files);
}

export const uploadFiles = (page: Page, files: PickedFile[]): Promise<void> =>
  chooseWith(page.locator('file-manager').getByRole('button', { name: /^Enviar/ }), files);

/** Picks this file, which closes the picker. */
export async function pickFile(page: Page, name: string): Promise<void> {
  await fileBox(page, name).check();
  await page.getByRole('button', { name: 'Usar arquivo' }).click();
  await expect(page.locator('file-manager')).toHaveCount(0);
}
