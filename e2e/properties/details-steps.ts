import type { Locator, Page } from '@playwright/test';
import { expect, type Product } from '#e2e/product';
import { propertyRecords, type StoredProperty } from '#local/properties/property-records';
import { enter, stored } from './form-steps.ts';

export const AGENCY = 'serra-azul';
/** A property that is only for sale, isn't published and has all its fields filled in. */
export const house = (product: Product): StoredProperty => stored(product, 'Rua Cayowaá, 918')[0]!;
export const toggle = (page: Page, name: string): Locator => page.getByRole('switch', { name, exact: true });

export function changeHouse(product: Product, changes: Partial<StoredProperty>): StoredProperty {
  return propertyRecords(product.services).update(AGENCY, house(product).db_id, changes)!;
}

/** Opens the house from the list. A later `updated_at` puts it first there. */
export async function openHouse(page: Page, product: Product, who?: string): Promise<void> {
  changeHouse(product, { updated_at: new Date(Date.now() + 2 * 3_600_000).toISOString() });
  await enter(page, product, who);
  await page.getByRole('row').filter({ hasText: 'Cayowaá, 918' }).click();
  await expect(page.locator('property-label')).toContainText(`Cód: ${house(product).code}`);
}

export async function useMenu(page: Page, entry: string): Promise<void> {
  await page.locator('property-toolbar').last().getByRole('button', { name: 'Ações' }).click();
  await page.getByRole('menuitem', { name: entry }).click();
}
