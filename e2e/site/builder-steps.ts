/*
 * Reads the stored site parameters of the test agency directly from the services, and saves a
 * builder page through the browser. A test can thus compare what a user saved with what the server
 * holds.
 */
import type { Locator } from '@playwright/test';
import type { SiteParameters } from '#core/agency/agency-parameters';
import { AGENCY, button } from '#e2e/integrations/steps';
import { expect, type Product } from '#e2e/product';
import { agencyParameters } from '#local/settings/parameters';

export const siteParameters = (product: Product): SiteParameters =>
  agencyParameters(product.services, AGENCY).site_params!;

/** Saves a page that stays open, and waits for the server's answer. */
export async function savePage(frame: Locator, path: string): Promise<void> {
  // The wait begins before the click, because an answer that arrived earlier would never be seen.
  const answer = frame
    .page()
    .waitForResponse((reply) => reply.request().method() === 'POST' && reply.url().endsWith(path));
  await button(frame, 'Salvar').click();
  await answer;
  await expect(button(frame, 'Salvar')).toHaveAttribute('aria-busy', 'false');
}
