/*
 * Shared steps for the lease tests: they find controls on the page, drive the wizard, and read
 * leases and contacts of one agency straight from the store. A test calls openWizard first, which
 * signs in, goes to the lease or the list and waits for the first step. It then fills fields, adds
 * a property or people, and ends with save. The store readers do not touch the page, so they see
 * only what has been saved.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, type Product, signIn } from '#e2e/product';
import { contactRecords, type StoredContact } from '#local/contacts/contact-records';
import { leaseRecords, type StoredLease } from '#local/leases/lease-records';

export const AGENCY = 'serra-azul';

export const wizard = (page: Page): Locator => page.locator('lease-form');
/**
 * A string must match the whole name, while a pattern may match a part of it, such as /^Remover/.
 */
export const button = (within: Page | Locator, name: string | RegExp): Locator =>
  within.getByRole('button', { name, exact: typeof name === 'string' });
/** A field of the current step. */
export const field = (page: Page, label: string): Locator =>
  wizard(page).getByLabel(label, { exact: true }).locator('input:scope').filter({ visible: true });

export const leases = (product: Product): StoredLease[] => leaseRecords(product.services).all(AGENCY);
/**
 * Takes the highest db_id as the lease created last, so it is meant to be called right after a
 * save.
 */
export const newest = (product: Product): StoredLease => leases(product).toSorted((a, b) => b.db_id - a.db_id)[0]!;
export const contact = (product: Product, fits: (one: StoredContact) => unknown): StoredContact =>
  contactRecords(product.services).all(AGENCY).find(fits)!;

export async function openLeases(page: Page, product: Product, code = 'all'): Promise<void> {
  await signIn(page, product);
  await expect(page.locator('home-page')).toBeVisible();
  await page.goto(`${product.address}/#/leases/${code}`);
}

export async function useMenu(page: Page, entry: string): Promise<void> {
  await button(page.locator('lease-details header').first(), 'Ações').click();
  await page.getByRole('menuitem', { name: entry }).click();
}

/** Opens the wizard for a new lease, or for the lease with the given code. */
export async function openWizard(page: Page, product: Product, code?: string): Promise<void> {
  // Without a code, undefined lets the default 'all' apply, and the list with its add button
  // opens.
  await openLeases(page, product, code);
  await (code ? useMenu(page, 'Editar') : page.locator('add-button button').click());
  await expect(field(page, 'Tipo de aluguel')).toBeVisible();
}

export async function choose(page: Page, label: string, option: string): Promise<void> {
  // Labels can occur more than once, as with several items, so the last visible field is the one
  // that is opened.
  await field(page, label).last().click();
  await page.getByRole('option', { name: option, exact: true }).click();
}

/** Adds the first property of the search. */
export async function addProperty(page: Page): Promise<void> {
  await button(page, 'Adicionar imóvel').click();
  await page.locator('property-item').first().click();
  await button(page, 'Confirmar').click();
  await expect(page.locator('lease-owners')).toBeVisible();
}

export async function pickContact(page: Page, name: string): Promise<void> {
  const search = page.locator('search-modal');
  await search.getByRole('textbox').fill(name);
  await search.getByRole('option').filter({ hasText: name }).first().click();
  await button(search, /^Selecionar/).click();
}

export async function addTenant(page: Page, name: string): Promise<void> {
  await button(page, 'Adicionar inquilino').click();
  await pickContact(page, name);
}

export const next = (page: Page): Promise<void> => page.locator('#next-btn').click();

/** Goes to the last step and saves. */
export async function save(page: Page): Promise<void> {
  // count() does not wait. If the last step is not open yet, its entry in the navigation is
  // clicked first; on the last step this is left out.
  if (!(await page.locator('#conclude-btn').count())) await wizard(page).locator('nav button').last().click();
  await page.locator('#conclude-btn').click();
}

/** Formats a day as typed: "01/03/2026". */
export const typed = (day: string): string => day.split('-').toReversed().join('/');
