/*
 * Walks through a contact on a touch screen, from the list to the details and back, and checks the
 * actions that lead out of the product. Outside pages are answered locally, so what counts is the
 * address that each new window was sent to.
 */
import { expect, signIn, test } from '#e2e/product';

test('phones offer a call, a message and the route to a contact with one tap', async ({ page, product, context }) => {
  // The route is set on the whole context, since a route on the page wouldn't cover the windows it
  // opens.
  await context.route(/wa\.me|google\.com/, (route) => route.fulfill({ body: 'outside' }));

  await signIn(page, product);
  await page.getByRole('button', { name: 'Menu' }).tap();
  await page.locator('#menu-contacts').tap();
  await page.locator('contact-row', { hasText: 'Helena Prado' }).tap();
  const details = page.locator('contact-frame');
  await expect(details.getByRole('button', { name: 'Ligar', exact: true })).toBeInViewport();
  // Waiting starts before the taps and is awaited after them. Awaiting it here would block the
  // test, as no window opens until the button is tapped.
  const chat = page.waitForEvent('popup');
  await details.getByRole('button', { name: 'WhatsApp', exact: true }).tap();
  await page.getByRole('button', { name: 'Enviar WhatsApp' }).tap();
  // The number must be bare digits: 55 for Brazil, 11 for the area and nine more, without a plus
  // sign or spaces.
  expect((await chat).url()).toMatch(/^https:\/\/wa\.me\/5511\d{9}$/);

  await details.getByRole('tab', { name: 'Dados' }).tap();
  // The map is hidden until the user asks for it.
  await details.getByRole('button', { name: 'Mostrar o mapa' }).tap();
  await expect(details.locator('map-view').getByRole('button', { name: 'Rua Joaquim Távora, 842' })).toBeVisible();
  const way = page.waitForEvent('popup');
  await details.getByRole('button', { name: 'Traçar rota' }).tap();
  // The route is asked for with coordinates, latitude first, and not with the text of the address.
  expect(new URL((await way).url()).searchParams.get('q')).toMatch(/^-23\.\d+,-46\.\d+$/);

  // The name stays in the bar while the data scrolls.
  await expect(details.locator('contact-toolbar .title')).toHaveCSS('opacity', '1');
  await details.getByRole('button', { name: 'Voltar' }).tap();
  // Going back must show the list at the contact that was opened, without any scrolling by the
  // user.
  await expect(page.locator('contact-row', { hasText: 'Helena Prado' })).toBeInViewport();
});
