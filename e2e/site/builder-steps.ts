import type { Locator, Page } from '@playwright/test';
import type { SiteParameters } from '#core/agency/agency-parameters';
import { AGENCY, button, start } from '#e2e/integrations/steps';
import { expect, type Product } from '#e2e/product';
import { agencyParameters } from '#local/settings/parameters';

export const siteParameters = (product: Product): SiteParameters =>
  agencyParameters(product.services, AGENCY).site_params!;

/** Signs in and goes by the menu to the builder's page with this title key. */
export async function openBuilder(page: Page, product: Product, entry: string, name: string): Promise<void> {
  await start(page, product, '');
  if (page.viewportSize()!.width < 720) {
    await button(page, 'Menu').click();
    await page.locator('#menu-site_management').click();
    return page.locator(`#menu-${entry}`).click();
  }
  await expect(async () => {
    await page.mouse.move(700, 10);
    await page.locator('#menu-site_management').hover();
    await page.getByText(name, { exact: true }).last().click({ timeout: 1500 });
  }).toPass();
}

/** Saves a page that stays open, and waits until it has taken the answer. */
export async function savePage(frame: Locator, path: string): Promise<void> {
  const answer = frame
    .page()
    .waitForResponse((reply) => reply.request().method() === 'POST' && reply.url().endsWith(path));
  await button(frame, 'Salvar').click();
  await answer;
  await expect(button(frame, 'Salvar')).toHaveAttribute('aria-busy', 'false');
}
