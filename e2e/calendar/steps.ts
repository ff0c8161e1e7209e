/*
 * Holds the steps that the calendar tests share: finding parts of the page, opening the calendar,
 * and reading what was saved. The locators look at the page anew at each use, so they may be made
 * before their target exists. The function stored goes past the browser to the server's records
 * and gives their state at that moment.
 */
import type { Locator, Page } from '@playwright/test';
import { addButton } from '#e2e/add-button';
import { expect, type Product, signIn } from '#e2e/product';
import { calendarRecords, type StoredItem } from '#local/calendar/calendar-records';

/**
 * The name must match in full. Otherwise "Próximo" would also find "Próximo mês" in the small
 * calendar.
 */
export const button = (within: Page | Locator, name: string): Locator =>
  within.getByRole('button', { name, exact: true });
/**
 * Hidden entries are left out, so counts mean what the user sees. The title may be just a part of
 * the entry's text.
 */
export const entries = (page: Page, title: string): Locator =>
  page.locator('calendar-grid .entry:visible', { hasText: title });
export const form = (page: Page): Locator => page.locator('calendar-item-form');
export const details = (page: Page): Locator => page.locator('calendar-item-details');

/**
 * Unlike entries, this compares the whole title. It gives an empty list when nothing matches.
 */
export function stored({ services }: Product, title: string): StoredItem[] {
  return calendarRecords(services)
    .all('serra-azul', {}, ['start'])
    .filter((item) => item.title === title);
}

export async function openCalendar(page: Page, product: Product, who = 'ana'): Promise<void> {
  await signIn(page, product, who);
  // Signing in must have led to the home page before the address is changed, or the two moves
  // could get in each other's way.
  await page.locator('home-page').waitFor();
  await page.goto(`${product.address}/#/calendar`);
  // The first entry has to be in the page but needn't be visible, since it may be hidden in its
  // cell.
  await expect(page.locator('calendar-grid .entry').first()).toBeAttached();
}

export async function add(page: Page, kind: string): Promise<void> {
  await addButton(page).click();
  await page.getByRole('menuitem', { name: kind }).click();
}

/**
 * The same panel holds the views, such as "Semana" and "Agenda", and nothing changes until
 * "Aplicar" is clicked.
 */
export async function filterBy(page: Page, name: string): Promise<void> {
  await button(page, 'Filtrar').click();
  await page.locator('calendar-filter').getByText(name, { exact: true }).click();
  await button(page, 'Aplicar').click();
}
