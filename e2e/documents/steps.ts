import type { Locator, Page } from '@playwright/test';
import { expect, type Product, signIn } from '#e2e/product';
import { documentRecords, type StoredDocument } from '#local/documents/document-records';
import { AGENCY, button } from '../leases/wizard-steps.ts';

export const form = (page: Page): Locator => page.locator('document-form');
export const complaint = (page: Page): Locator => form(page).locator('.complaint');
export const rows = (page: Page): Locator => page.locator('documents-list .content [role=row]');
export const signers = (page: Page): Locator => form(page).locator('document-signer');
export const conclude = (page: Page): Promise<void> => form(page).locator('#conclude-btn').click();

export const stored = (product: Product, name: string): StoredDocument[] =>
  documentRecords(product.services)
    .all(AGENCY)
    .filter((document) => document.name === name);

export const paper = (name: string): { name: string; mimeType: string; buffer: Buffer } => ({
  name,
  mimeType: 'application/pdf',
  buffer: Buffer.from(`%PDF-1.4 ${name}`),
});

export async function openDocuments(page: Page, product: Product): Promise<void> {
  await signIn(page, product);
  await expect(page.locator('home-page')).toBeVisible();
  await page.goto(`${product.address}/#/documents`);
  await expect(rows(page).first()).toBeVisible();
}

export async function choose(within: Locator, label: string, option: string): Promise<void> {
  await within.getByLabel(label, { exact: true }).click();
  await within.page().getByRole('option', { name: option }).click();
  await expect(within.page().getByRole('option')).toHaveCount(0);
}

export async function linkLeaseOf(page: Page, tenant: string): Promise<void> {
  await button(form(page), 'Vincular aluguel').click();
  await page.locator('lease-search input').fill(tenant);
  await page.keyboard.press('Enter');
  await expect(page.locator('lease-search [role=row]')).toHaveCount(1);
  await page.locator('lease-search [role=row]').filter({ hasText: tenant }).click();
  await expect(form(page).locator('document-links')).toContainText(tenant);
}

/** Removes the lease and its home. */
export async function unlinkLease(page: Page): Promise<void> {
  for (const link of [/^Remover Aluguel/, /^Remover Rua/]) await button(form(page), link).click();
}

export async function useMenu(row: Locator, entry: string): Promise<void> {
  await row.getByRole('button', { name: /^Ações/ }).click();
  await row.page().getByRole('menuitem', { name: entry }).click();
}

export async function answer(page: Page, word: 'Sim' | 'Não'): Promise<void> {
  await page.getByRole('alertdialog').getByRole('button', { name: word }).click();
  await expect(page.getByRole('alertdialog')).toHaveCount(0);
}
