/*
 * Signs a broker in, scrolls through the cards on the home page and then uses several of them to
 * reach dialogs and other screens. A contact is changed in the local records before the sign-in,
 * so that the birthdays card has somebody to congratulate.
 */
import { contactRecords } from '#local/contacts/contact-records';
import { agencyDay } from '#local/settings/agency-day';
import { expect, signIn, test } from '#e2e/product';
import { cardNames } from '#reports/home/dashboard-items';
import { button, card, place } from './steps.ts';

test.use({ homeCards: true });

test('every card fills its place as a broker scrolls, and opens its records', async ({ page, product }) => {
  const contacts = contactRecords(product.services);
  const { db_id, name, values } = contacts.all('serra-azul', {
    type: 'person',
    active: true,
    manager: 'bruno-nakamura',
  })[0]!;
  // Moves the birthday to today: on `2026-05-14`, `slice(5)` gives `05-14` and the birthday
  // becomes `1980-05-14`. As 1980 was a leap year, this also works on 29 February.
  contacts.update('serra-azul', db_id, { values: { ...values, birthday: `1980-${agencyDay().slice(5)}` } });
  await signIn(page, product, 'bruno');
  await card(page, 'billing');
  // Cards that haven't been scrolled into view aren't loaded yet.
  await expect(page.locator('site-card')).toHaveCount(0);

  const height = (): Promise<number> => page.locator('home-page .columns').evaluate((all) => all.clientHeight);
  const before = await height();
  for (const one of [...cardNames, 'kavori-news']) await card(page, one);
  await expect(page.locator('home-page').getByRole('alert')).toHaveCount(0);
  // A card that grew or shrank on loading would move the others while the broker scrolls.
  expect(await height()).toBe(before);

  await button(place(page, 'trainova'), 'Acessar os cursos').click();
  await expect(place(page, 'trainova')).toContainText(/Registrando seu acesso: \d:\d\d/);

  await button(place(page, 'birthdays'), `Parabenizar: ${name}`).click();
  await expect(page.getByRole('dialog').locator('textarea')).toHaveValue(/^Feliz aniversário/);
  // The reload closes the dialog and unloads the cards, so the next steps go through `card` again.
  await page.reload();

  await (await card(page, 'news')).getByRole('button', { name: 'Últimos contatos' }).click();
  await expect(page.getByRole('heading', { name: /Novos contatos/ })).toBeVisible();
  await page.goBack();
  await (await card(page, 'done_deal')).locator('.entry').first().click();
  await expect(page).toHaveURL(/#\/deal\//);
});
