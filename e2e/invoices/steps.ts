/*
 * Helpers shared by the invoice tests: some work on the open invoice in the page, others read
 * contacts and landlord balances straight from the store, which lets a test compare both sides.
 */
import type { Locator, Page } from '@playwright/test';
import { AGENCY, button } from '#e2e/financial/steps';
import { expect, type Product } from '#e2e/product';
import { contactRecords, type StoredContact } from '#local/contacts/contact-records';
import { knownLandlordAccount, landlordBalance } from '#local/financial/landlords/landlord-book';

export const details = (page: Page): Locator => page.locator('invoice-details');

/**
 * The first hit is taken without a check, so the name must be one that the search finds and puts
 * first.
 */
export const contactNamed = ({ services }: Product, name: string): StoredContact =>
  contactRecords(services).page(AGENCY, { search: name }).rows[0]!;

/**
 * Goes from the name to the contact, from there to its landlord account, which must exist, and
 * then to the balance.
 */
export function balanceOf(product: Product, name: string): number {
  const account = knownLandlordAccount(product.services, AGENCY, contactNamed(product, name).db_id)!;
  return landlordBalance(product.services, AGENCY, account.db_id).balance;
}

export async function fromMenu(page: Page, entry: string): Promise<void> {
  // Some menu entries appear only after the agency's integrations have loaded.
  await expect(async () => {
    // Moving the pointer away first makes each attempt hover anew, and the short click timeout
    // leaves time for more attempts.
    await page.mouse.move(700, 10);
    await page.locator('#menu-contracts_management_title').hover();
    await page.getByText(entry, { exact: true }).last().click({ timeout: 1500 });
  }).toPass();
}

/** Chooses an action in the menu of the open invoice, and confirms it. */
export async function act(page: Page, name: string, asks = true): Promise<void> {
  await button(details(page), 'Ações').click();
  await page.getByRole('menuitem', { name }).click();
  // The confirming button carries the same name as the menu entry; pass false for actions that
  // open a form instead.
  if (asks) await button(page.getByRole('alertdialog'), name).click();
}

export const expectStatus = (page: Page, status: string): Promise<void> =>
  expect(details(page).locator('invoice-status')).toHaveText(status);
