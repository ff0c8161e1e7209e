/*
 * Holds the steps that the tests of the deals board share: finding columns and cards, reading the
 * stored stages, opening the board and making a request fail.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, type Product, signIn } from '#e2e/product';
import { pipelineGroups, stagesOf } from '#local/deals/pipelines/pipeline-records';
import { AGENCY, button } from './deal-page-steps.ts';

/**
 * The name matches any part of a heading, so it must not occur in the heading of another column.
 */
export const column = (page: Page, name: string): Locator =>
  page.locator('board-column', { has: page.locator('h2', { hasText: name }) });
export const cards = (page: Page, stage: string): Locator => column(page, stage).locator('deal-item-card');
export const card = (page: Page, title: string): Locator =>
  page.locator('board-column deal-item-card', { hasText: title });

/** The stages of a group as the server has them, in their order. */
export function storedStages({ services }: Product, key: string): { db_id: number; name: string }[] {
  // Keys are looked up in lower case, so VND finds the group vnd. An unknown key gives an empty
  // list.
  const [group] = pipelineGroups(services).all(AGENCY, { key: key.toLowerCase() });
  return group ? stagesOf(services, AGENCY, group.db_id) : [];
}

export async function openBoard(page: Page, product: Product, who = 'ana'): Promise<void> {
  await signIn(page, product, who);
  await page.locator('home-page').waitFor();
  // Below 1024 pixels the entry for deals is reached through the menu button.
  if (page.viewportSize()!.width < 1024) await button(page, 'Menu').click();
  await page.locator('#menu-deals').click();
  await expect(page.locator('deal-item-card').first()).toBeVisible();
}

export async function setUp(page: Page, entry: string): Promise<void> {
  await button(page, 'Configurar funis').click();
  await page.getByRole('menuitem', { name: entry }).click();
}

/** The next request of this kind fails before it reaches the server. */
export async function refuseOnce(page: Page, method: string, address: RegExp): Promise<void> {
  let refused = false;
  await page.route(address, (route) => {
    // Requests of other methods must pass without using up the refusal, which a route limited to
    // one call could not ensure.
    if (refused || route.request().method() !== method) return route.fallback();
    refused = true;
    return route.fulfill({ status: 500, json: {} });
  });
}
