/*
 * Gives the deal tests their shared names, locators and steps: the steps click through the
 * interface, while stored reads the same deal from the records of the running product.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, type Product, signIn } from '#e2e/product';
import { dealRecords, type StoredDeal } from '#local/deals/deal-records';

export const AGENCY = 'serra-azul';
export const STUDIO = 'Studio para morar perto do trabalho';
export const HOUSE = 'Casa para a família';

export const button = (within: Page | Locator, name: string | RegExp): Locator =>
  within.getByRole('button', { name, exact: true });
export const stage = (page: Page): Locator => page.locator('pipeline-stage [aria-current=step]:visible');

/**
 * Despite the assertion the result is undefined if no deal has the title, which a test uses to
 * prove a deletion.
 */
export function stored({ services }: Product, title: string): StoredDeal {
  return dealRecords(services)
    .all(AGENCY, {})
    .find((deal) => deal.title === title)!;
}

export async function openDeal(page: Page, product: Product, title: string, who = 'ana'): Promise<void> {
  await signIn(page, product, who);
  // The home page shows that the sign-in is complete. Changing the address earlier could interrupt
  // it.
  await page.locator('home-page').waitFor();
  await page.goto(`${product.address}/#/deal/${stored(product, title).db_id}`);
  await expect(page.locator('deal-info h2')).toContainText(title);
}

export async function choose(page: Page, action: string): Promise<void> {
  await button(page.locator('deal-toolbar'), 'Ações').click();
  await page.getByRole('menuitem', { name: action }).click();
}

/**
 * Answers one POST with 500 and lets later ones and other methods through. Another refusal needs
 * another call, since a used handler stays installed and falls back.
 */
export async function refuseNextSave(page: Page): Promise<void> {
  let refused = false;
  await page.route('**/v1/deal/*', (route) => {
    if (refused || route.request().method() !== 'POST') return route.fallback();
    refused = true;
    return route.fulfill({ status: 500, json: {} });
  });
}
