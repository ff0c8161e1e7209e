/*
 * Holds the steps and locators that contract tests share. A test opens the list with
 * openContracts() or starts a form with newContract(), fills fields of the visible step, and ends
 * with save(). To check the result, contracts() and stored() read the server's records directly,
 * without the page.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, type Product, signIn } from '#e2e/product';
import { contractRecords, type StoredContract } from '#local/contracts/contract-records';
import { AGENCY, button, pickContact } from '../leases/wizard-steps.ts';

export const rows = (page: Page): Locator => page.locator('contracts-list [role=row]');
/**
 * The code has to end the row's text, so looking for 12 doesn't find the row with 'Cód 123'.
 */
export const rowOf = (page: Page, code: string): Locator =>
  rows(page).filter({ hasText: new RegExp(`Cód ${code}\\s*$`) });
export const details = (page: Page): Locator => page.locator('contract-details');
export const form = (page: Page): Locator => page.locator('contract-form');
/** A field of the visible step. */
export const field = (page: Page, label: string): Locator =>
  form(page).getByLabel(label, { exact: true }).locator(':scope:is(input, textarea)').filter({ visible: true });

export const contracts = (product: Product): StoredContract[] => contractRecords(product.services).all(AGENCY);
export const stored = (product: Product, code: string): StoredContract =>
  contractRecords(product.services).byCode(AGENCY, code)!;

export async function openContracts(page: Page, product: Product, code = 'all'): Promise<void> {
  await signIn(page, product);
  // Waits until the sign-in has led to the home page, so that its own navigation can't replace the
  // address opened next.
  await expect(page.locator('home-page')).toBeVisible();
  await page.goto(`${product.address}/#/contracts/${code}`);
}

export async function useMenu(page: Page, entry: string): Promise<void> {
  await button(details(page).locator('header').first(), 'Ações').click();
  await page.getByRole('menuitem', { name: entry }).click();
}

export async function choose(page: Page, label: string, option: string): Promise<void> {
  await field(page, label).click();
  await page.getByRole('option', { name: option, exact: true }).click();
}

export async function newContract(page: Page, product: Product, customer: string): Promise<void> {
  await openContracts(page, product);
  await page.locator('add-button button').click();
  await button(page, 'Adicionar contato').click();
  await pickContact(page, customer);
}

/** Opens the last step, if necessary, and saves. */
export async function save(page: Page): Promise<void> {
  // count() looks once and doesn't wait, so the form must already be drawn when this is called.
  if (!(await page.locator('#conclude-btn').count())) await form(page).locator('nav button').last().click();
  await page.locator('#conclude-btn').click();
}

export async function refuseNextSave(page: Page): Promise<void> {
  // Lets a single change fail: the first request that isn't a GET gets a 500, and a second attempt
  // reaches the server. Reads before it don't use up the refusal.
  let refused = false;
  await page.route(/\/v1\/contracts?(\/|$)/, (route) => {
    if (refused || route.request().method() === 'GET') return route.fallback();
    refused = true;
    return route.fulfill({ status: 500, json: {} });
  });
}
