/*
 * Causes faults of several kinds on a page from `elsewhere` and checks that the `faults` fixture
 * reports exactly these, then passes each pattern to `faults.expect`.
 */
import { notify } from '#local/notifications/notifications';
import { expect, signIn, test } from '#e2e/product';

test('a walk fails on errors in any of its browsers', async ({ elsewhere, faults, product }) => {
  const page = await elsewhere();
  await page.route('**/v1/made-up', (route) => route.fulfill({ status: 500 }));
  await signIn(page, product, 'leticia');
  await expect(page.getByRole('heading', { name: /, Letícia/ })).toBeVisible();
  await page.evaluate(async () => {
    console.error('Something is wrong');
    // The error is thrown in a timer, outside the evaluated function, which would otherwise reject
    // and end the test here.
    setTimeout(() => JSON.parse('{'));
    await Promise.all([fetch('/v1/nothing'), fetch('/v1/made-up')]);
  });
  notify(product.services, 'serra-azul', 'leticia-prado', { type: 'system', title: 'no_such_text' });
  await page.locator('#menu-notifications').click();

  // The patterns stand in alphabetical order because the reports are sorted before they are
  // compared one by one.
  const brought = [
    /^console error: Something/,
    /^missing text: no_such_text$/,
    /^reply 404 GET \/v1\/nothing$/,
    /^uncaught: /,
  ];
  await expect
    .poll(async () => (await faults.unexpected()).sort())
    .toEqual(brought.map((fault) => expect.stringMatching(fault)));
  for (const fault of brought) faults.expect(fault);
});
