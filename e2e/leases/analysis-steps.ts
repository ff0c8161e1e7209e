/*
 * Shared steps for the tests of credit analyses. Some find parts of the form and of the list on
 * the page, while lastAnalysis and paidFees read the local records, so that a test can compare
 * what the user sees with what was stored. The steps that act also wait for their visible result,
 * so the next step can follow at once.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, type Product } from '#e2e/product';
import { transactionRecords } from '#local/financial/transaction-records';
import { analysisRecords, type StoredAnalysis } from '#local/leases/analyses/analysis-records';
import { AGENCY, button } from './wizard-steps.ts';

export const form = (page: Page): Locator => page.locator('analysis-financing-form');
export const rows = (page: Page): Locator => page.locator('analysis-list .row');
export const applicant = (page: Page, name: string): Locator => form(page).getByRole('group', { name });
export const input = (within: Locator, name: string): Locator => within.getByRole('textbox', { name, exact: true });

/**
 * Needs at least one stored analysis: with none, the result is undefined in spite of its type.
 */
export const lastAnalysis = ({ services }: Product): StoredAnalysis =>
  analysisRecords(services).page(AGENCY, { order: ['created_at'], descending: true }).rows[0]!;
export const paidFees = ({ services }: Product): { db_id: number; value: number }[] =>
  transactionRecords(services)
    .all(AGENCY)
    .filter(({ source }) => source?.type === 'CFAnalysis');

export async function choose(within: Locator, label: string, option: string): Promise<void> {
  await input(within, label).click();
  // The options are looked up on the whole page, as the opened list needn't lie inside `within`.
  await within.page().getByRole('option', { name: option, exact: true }).click();
  await expect(input(within, label)).toHaveValue(option);
}

export async function answer(page: Page, asked: string, reply: string): Promise<void> {
  const question = page.getByRole('alertdialog');
  await expect(question).toContainText(asked);
  await button(question, reply).click();
  // Without this wait, the next answer could still find the old question.
  await expect(question).toHaveCount(0);
}

export async function closeForm(page: Page): Promise<void> {
  await button(form(page), 'Fechar').click();
  await expect(form(page)).toHaveCount(0);
}
