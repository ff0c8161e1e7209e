/*
 * Steps shared by browser tests of the report pages: they sign in, open a report by its title, set
 * its filters and columns, and read its figures back. The order matters: atReports comes first and
 * openReport next, because the filter and reading steps look for parts of an open report. Those
 * that depend on the result first wait for aria-busy to be false, so they don't act on figures
 * that are still loading.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, type Product, signIn } from '#e2e/product';

export const AGENCY = 'serra-azul';

export const button = (within: Page | Locator, name: string): Locator =>
  within.getByRole('button', { name, exact: true });
export const rows = (page: Page): Locator => page.locator('report-view-page data-table .row');

export async function atReports(page: Page, product: Product, who = 'ana'): Promise<void> {
  await signIn(page, product, who);
  // Waits for the home route that follows the sign-in, so that a late redirect can't replace the
  // reports address opened next.
  await page.waitForURL(/#\/home/);
  await page.goto(`${product.address}/#/reports`);
}

export async function openReport(page: Page, title: string): Promise<void> {
  await page.locator('button.report', { hasText: title }).click();
  await expect(page.locator('report-view-page h1')).toContainText(title);
}

export async function choose(within: Page | Locator, label: string, option: string): Promise<void> {
  const field = within.getByRole('textbox', { name: label, exact: true });
  await field.click();
  // The option is looked up on the whole page instead of inside `within`, so a list drawn outside
  // the form is found as well.
  await field.page().getByRole('option', { name: option, exact: true }).click();
}

export async function fromMenu(page: Page, entry: string): Promise<void> {
  await button(page.locator('report-view-page'), 'Ações').click();
  await page.getByRole('menuitem', { name: entry }).click();
}

/** The demo's records are dated around today, which may be near a new year. */
export async function showAllYears(page: Page): Promise<void> {
  await expect(page.locator('report-view-page .body')).toHaveAttribute('aria-busy', 'false');
  // The filter opens by itself when the result is empty.
  if ((await button(page, 'Filtrar').getAttribute('aria-expanded')) === 'false') await button(page, 'Filtrar').click();
  await page.getByRole('textbox', { name: 'Data inicial' }).fill('01/01/2020');
  await page.getByRole('textbox', { name: 'Data final' }).fill('31/12/2090');
}

export async function quantity(page: Page): Promise<number> {
  await expect(page.locator('report-view-page .body')).toHaveAttribute('aria-busy', 'false');
  // Keeps only the digits, so "1.234" is read as 1234, and a text with no digit gives 0.
  return Number((await page.locator('report-totals .quantity dd').innerText()).replace(/\D/g, ''));
}

/** The total of a report on money, which is the last cell of its table. */
export async function total(page: Page): Promise<string> {
  await expect(page.locator('report-view-page .body')).toHaveAttribute('aria-busy', 'false');
  return page.locator('report-finances-table .foot > div').last().innerText();
}

export async function chooseColumns(page: Page, ...names: string[]): Promise<void> {
  await page.locator('report-wizard').getByRole('textbox', { name: 'Colunas' }).click();
  const question = page.locator('app-question');
  for (const name of names) await question.getByRole('checkbox', { name, exact: true }).check();
  await button(question, 'OK').click();
}
