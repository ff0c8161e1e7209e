/*
 * Holds the locators and steps that the financial tests share. A test signs in and reaches its
 * page with openAt, fills a new transaction with begin and pick, stores it with save and reads the
 * records with stored. Both pick and save work on a transaction form that is already open.
 */
import type { Locator, Page } from '@playwright/test';
import { addButton } from '#e2e/add-button';
import { expect, type Product, signIn } from '#e2e/product';
import { type StoredTransaction, transactionRecords } from '#local/financial/transaction-records';

export const AGENCY = 'serra-azul';

export const button = (within: Page | Locator, name: string): Locator =>
  within.getByRole('button', { name, exact: true });
export const form = (page: Page): Locator => page.locator('transaction-form');
/**
 * Matches part of a row's text in either case, so it can find several rows; a click then fails
 * instead of taking the first.
 */
export const row = (page: Page, text: string): Locator => page.locator('data-table .row', { hasText: text });

export function stored({ services }: Product, description: string): StoredTransaction[] {
  return transactionRecords(services).all(AGENCY, {}, ['due_date'], { search: description });
}

export async function openAt(page: Page, product: Product, address: string, who = 'rafael'): Promise<void> {
  await signIn(page, product, who);
  // The jump to the address waits for the home page, so that it comes after the sign-in is
  // complete.
  await page.locator('home-page').waitFor();
  await page.goto(`${product.address}/#/${address}`);
}

/** Opens the form of a new transaction and fills in the required fields. */
export async function begin(page: Page, kind: string, value: string, description: string): Promise<void> {
  await addButton(page.locator('financial-transaction-page')).click();
  await page.getByRole('menuitem', { name: kind }).click();
  await page.locator('#inputValueFinancial').fill(value);
  await form(page).getByLabel('Descrição').fill(description);
}

export async function pick(page: Page, label: string, option: string): Promise<void> {
  await form(page).getByRole('textbox', { name: label }).click();
  await page.getByRole('option', { name: option }).first().click();
}

export async function save(page: Page): Promise<void> {
  await button(form(page), 'Salvar').click();
  // A refused save keeps the form open and fails here, so callers can go on to the records.
  await expect(form(page)).toHaveCount(0);
}
