/*
 * Gives the timeline tests their shared locators and moves: they sign in, open an address or a
 * contact's timeline, and choose options.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, type Product, signIn } from '#e2e/product';
import { contactRecords, type StoredContact } from '#local/contacts/contact-records';

export const AGENCY = 'serra-azul';

export const button = (within: Page | Locator, name: string): Locator =>
  within.getByRole('button', { name, exact: true });
export const entry = (page: Page, text: string): Locator => page.locator('entry-card', { hasText: text });

/**
 * Compares the whole name and takes the first match; the `!` hides a missing contact, so a
 * misspelt name fails later, at `.code` or `.db_id`.
 */
export const contact = ({ services }: Product, name: string): StoredContact =>
  contactRecords(services)
    .all(AGENCY)
    .find((one) => one.name === name)!;

export async function openAt(page: Page, product: Product, address: string, who = 'ana'): Promise<void> {
  await signIn(page, product, who);
  // Waits for the sign-in to land, so that its own navigation can't replace the address opened
  // next.
  await page.locator('home-page').waitFor();
  await page.goto(`${product.address}/#/${address}`);
}

export async function openTimeline(page: Page, product: Product, name: string): Promise<void> {
  await openAt(page, product, `contacts/person-${contact(product, name).code}`);
  await expect(page.locator('entry-card').first()).toBeVisible();
}

export async function choose(page: Page, field: Locator, name: string): Promise<void> {
  await field.click();
  await page.getByRole('option', { name, exact: true }).click();
}
