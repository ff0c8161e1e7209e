/*
 * Follows a colleague through the agency's page on a phone: he posts, looks at the members, starts
 * a chat and comes back. The tabs matter to the order, as posting works from the publications tab
 * and the members are listed under "Sobre".
 */
import { expect, test } from '#e2e/product';
import { enter, menuEntry } from './feed-steps.ts';

test("the agency's page takes a post, and opens a colleague's profile", async ({ page, product }) => {
  await enter(page, product, 'bruno');
  await page.locator('menu-button').getByRole('button').click();
  await menuEntry(page).click();
  await page.locator('network-about-card').getByText('Sua imobiliária').click();
  const agency = page.locator('page-real-estate');
  // Looked up anew at each check, so after publishing it means the new post and no longer the one
  // about the meeting.
  const first = agency.locator('post-content').first();
  await expect(first).toContainText('Reunião de metas');

  await agency.getByRole('tab', { name: 'Sobre' }).click();
  await expect(agency.getByRole('row').filter({ hasText: 'Bruno Nakamura' })).toContainText('você');
  await expect(agency.getByRole('button', { name: 'Nova publicação' })).toBeDisabled();
  await agency.getByRole('tab', { name: 'Publicações' }).click();
  await agency.getByRole('button', { name: 'Nova publicação' }).click();
  await expect(agency.getByRole('textbox')).toBeFocused();
  // Ratio 1 demands that the whole text box is on the screen, not just a part of it.
  await expect(agency.getByRole('textbox')).toBeInViewport({ ratio: 1 });
  // Goes to whichever element has the focus, hence the check above.
  await page.keyboard.type('Plantão no sábado');
  await agency.getByRole('button', { name: 'Publicar' }).click();
  await expect(first).toContainText('Plantão no sábado');

  await agency.getByRole('tab', { name: 'Sobre' }).click();
  await agency.getByRole('button', { name: 'Conversar com Ana Martins' }).click();
  await expect(page.locator('chat-compose')).toBeVisible();
  await page.goBack();
  await agency.getByRole('tab', { name: 'Publicações' }).click();
  await expect(first).toContainText('Plantão no sábado');
});
