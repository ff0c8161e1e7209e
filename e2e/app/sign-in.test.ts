/*
 * Covers the sign-in page and the life of a session: refused and failed attempts, the choice of an
 * agency, renewal of the token, and a session that ends while a form is open. Failures are
 * produced by intercepting requests, by editing the session in localStorage or by changing
 * documents behind the services. Several cases then sign in again from the same page, to show that
 * what was typed has survived.
 */
import { addButton } from '#e2e/add-button';
import { expect, PASSWORD, signIn, test } from '#e2e/product';

test('a person signs in, switches the language and signs out', async ({ page, product }) => {
  await signIn(page, product, 'rafael');
  await expect(page.getByRole('heading', { name: 'Início' })).toBeVisible();
  // The second click comes while the popover's code is loading, and must not open another one.
  await page.getByRole('button', { name: /Sua conta/ }).dblclick();
  await page.getByRole('menuitemradio', { name: 'English (US)' }).click();
  await expect(page.getByRole('heading', { name: 'Home' })).toBeVisible();
  await page.getByRole('button', { name: 'Sign out' }).click();
  await expect(page.getByRole('button', { name: 'Sign in' })).toBeVisible();
  // After signing out, a step back must not bring up a page of the ended session.
  await page.goBack();
  await expect(page.getByRole('button', { name: 'Sign in' })).toBeVisible();
});

test('a refused sign-in shows the reason and keeps the address', async ({ page, product, faults }) => {
  faults.expect(/404 POST \/identity\/sign-in/);
  await page.goto(product.address);
  const email = page.getByLabel('E-mail');
  const password = page.getByRole('textbox', { name: 'Senha' });
  await page.getByRole('button', { name: 'Entrar' }).click();
  await expect(page.getByText('Preencha este campo')).toHaveCount(2);

  await email.fill('ana@kavori.local');
  await password.fill('wrong');
  await password.press('Enter');
  await expect(page.getByText(/A senha não confere/)).toBeVisible();
  await expect(email).toHaveValue('ana@kavori.local');
  await expect(password).toBeFocused();

  await email.fill('nobody@kavori.local');
  // The password field still holds the wrong password, but the message has to be about the unknown
  // address.
  await password.press('Enter');
  await expect(page.getByText(/Ninguém se cadastrou/)).toBeVisible();

  await email.fill('carla@kavori.local');
  await password.fill(PASSWORD);
  await password.press('Enter');
  await expect(page.getByText(/não tem uma conta ativa/)).toBeVisible();
  await expect(email).toHaveValue('carla@kavori.local');
});

test('failing services and a missing network have different messages', async ({ page, product }) => {
  await page.goto(product.address);
  await page.getByLabel('E-mail').fill('ana@kavori.local');
  const password = page.getByRole('textbox', { name: 'Senha' });
  await password.fill(PASSWORD);
  const note = page.getByRole('alert');

  // An aborted request gets no reply at all, which the page must report as a missing connection.
  await page.route('**/identity/sign-in', (route) => route.abort());
  await password.press('Enter');
  await expect(note).toHaveText(/Não há conexão com o Kavori/);
  // One reply has an error status with valid JSON, the other a success status with a body that
  // isn't JSON. Both count as failing services, not as a missing connection.
  for (const reply of [
    { status: 500, body: '{"message":"500"}' },
    { status: 200, body: '<html>rubbish</html>' },
  ]) {
    await page.unroute('**/identity/sign-in');
    await page.route('**/identity/sign-in', (route) => route.fulfill(reply));
    await password.press('Enter');
    await expect(note).toHaveText(/não consegue abrir sua conta agora/);
  }
  await expect(page.getByLabel('E-mail')).toHaveValue('ana@kavori.local');

  // With the real service back, Enter alone is enough, because the address and password are still
  // filled in.
  await page.unroute('**/identity/sign-in');
  await password.press('Enter');
  await expect(page.getByRole('heading', { name: /, Ana/ })).toBeVisible();
});

test('users with several agencies can choose one at their next sign-in', async ({ page, product }) => {
  await signIn(page, product);
  await expect(page.locator('home-page')).toContainText('Serra Azul Imóveis');
  await page.getByRole('button', { name: 'Sair' }).click();

  const agency = page.getByLabel('Imobiliária', { exact: true });
  // The field stays empty until an address is typed, and then offers the agency that was open
  // before.
  await expect(agency).toHaveValue('');
  await page.getByLabel('E-mail').fill('ana@kavori.local');
  await expect(agency).toHaveValue('Serra Azul Imóveis');
  await agency.click();
  await page.getByRole('button', { name: 'Porto Serviços Condominiais' }).click();
  await page.getByRole('textbox', { name: 'Senha' }).fill(PASSWORD);
  await page.getByRole('button', { name: 'Entrar' }).click();
  await expect(page.locator('home-page')).toContainText('Porto Serviços Condominiais');
});

test('on a slow connection the first page waits for the user’s rights', async ({ page, product }) => {
  // The page's clock has to be replaced before the application loads, so that its timers can be
  // moved forward by hand.
  await page.clock.install();
  let answer = (): void => undefined;
  const slow = new Promise<void>((done) => (answer = done));
  await page.route('**/user/*/rules', async (route) => {
    await slow;
    await route.continue();
  });
  // Start waiting before the page opens, or the request could be missed.
  const asked = page.waitForRequest('**/user/*/rules');
  await page.goto(`${product.address}/#/contacts`);
  await page.getByLabel('E-mail').fill('ana@kavori.local');
  await page.getByRole('textbox', { name: 'Senha' }).fill(PASSWORD);
  await page.getByRole('button', { name: 'Entrar' }).click();
  await asked;
  // Runs the page's timers through six seconds without waiting that long, so a time limit within
  // this span would end here. The timer below belongs to the test process and still takes real
  // time.
  await page.clock.runFor(6000);
  // If the page didn't wait for the rules, it would open before this answer.
  setTimeout(answer, 1500);
  await expect(addButton(page.locator('contacts-page'))).toBeVisible();
});

test('an expired token is renewed silently, unless the session has ended', async ({ page, product }) => {
  await signIn(page, product, 'bruno');
  await expect(page.getByRole('heading', { name: /, Bruno/ })).toBeVisible();
  // Sets the expiry to 0 and keeps the rest of the session. Without an argument the refresh token
  // stays valid; with one it is replaced, and the renewal is refused.
  const expire = (refreshToken?: string): Promise<void> =>
    page.evaluate((token) => {
      const session = JSON.parse(localStorage.getItem('identity')!) as object;
      localStorage.setItem(
        'identity',
        JSON.stringify({ ...session, expires: 0, ...(token && { refreshToken: token }) }),
      );
    }, refreshToken);

  // The listener is set up before the reload, because the renewal happens while the page starts.
  const renewal = page.waitForResponse('**/identity/renew');
  await expire();
  await page.reload();
  expect((await renewal).status()).toBe(200);
  await expect(page.getByRole('heading', { name: /, Bruno/ })).toBeVisible();

  await expire('ended');
  await page.reload();
  await expect(page.getByText(/Sua sessão terminou/)).toBeVisible();
  await expect(page.getByRole('button', { name: 'Entrar' })).toBeVisible();
});

test('unsaved text is kept when the session ends', async ({ page, product }) => {
  await signIn(page, product);
  await page.locator('#menu-contacts').click();
  await addButton(page).click();
  await page.getByRole('menuitem', { name: 'Pessoa' }).click();
  const form = page.getByRole('dialog', { name: 'Adicionar', exact: true });
  await form.getByRole('textbox', { name: 'Nome *', exact: true }).fill('Olívia');
  await form.getByRole('textbox', { name: 'Sobrenome *' }).fill('Prado');
  await form.getByText('Feminino').click();

  const question = page.getByRole('dialog').filter({ hasText: 'Sua sessão terminou' });
  const password = question.getByRole('textbox', { name: 'Senha' });

  // Like a sign-in on another device.
  const { documents } = product.services;
  // Ends the sessions on the side of the services, while the browser still holds its own copy.
  for (const { id } of documents.find('usersToken')) documents.update('usersToken', id, { active: false });
  await page.getByRole('button', { name: 'OK' }).click();
  await password.fill('not-the-password');
  await password.press('Enter');
  await expect(question.getByText(/A senha não confere/)).toBeVisible();
  // Escape must leave the question open, since the unsaved form behind it depends on a new
  // sign-in. Filling the password again proves that it did.
  await page.keyboard.press('Escape');
  await password.fill(PASSWORD);
  await password.press('Enter');
  await expect(question).toHaveCount(0);

  // Like a change of password on another device.
  await page.evaluate(() => {
    const session = JSON.parse(localStorage.getItem('identity')!) as object;
    localStorage.setItem('identity', JSON.stringify({ ...session, expires: 0, refreshToken: 'ended' }));
    // Browsers don't send a storage event to the window that made the change, so it is dispatched
    // by hand.
    dispatchEvent(new StorageEvent('storage', { key: 'identity' }));
  });
  // Save is pressed once. After the password is given, the same attempt has to finish, and the new
  // contact appears in the list.
  await form.getByRole('button', { name: 'Salvar' }).click();
  await password.fill(PASSWORD);
  await password.press('Enter');
  await expect(page.locator('contacts-page')).toContainText('Olívia Prado');
});

test('the sign-in page shows an advert between its start and end', async ({ page, product, faults }) => {
  faults.expect(/404 GET .*missing.jpg/);
  // Fractions work too: day(-1) is this time yesterday, and day(-0.5) is twelve hours ago.
  const day = (days: number): string => new Date(Date.now() + days * 86_400_000).toISOString();
  const advert = {
    startAt: day(-1),
    endAt: day(1),
    image: 'assets/images/missing.jpg',
    title: 'Feira do imóvel',
    url: 'https://feira.exemplo/',
  };
  product.services.documents.set('_config', 'advert', advert);
  await page.goto(product.address);
  await expect(page.getByRole('link', { name: 'Feira do imóvel' })).toHaveAttribute('href', advert.url);
  // A missing picture is replaced by the default one.
  await expect(page.getByRole('img', { name: 'Feira do imóvel' })).toHaveAttribute('src', /navigation-background-full/);

  // The end now lies in the past, and the open page must drop the advert without a reload.
  product.services.documents.set('_config', 'advert', { ...advert, endAt: day(-0.5) });
  await expect(page.getByRole('link', { name: 'Feira do imóvel' })).toHaveCount(0);
  // At this width the cover must be absent from the document, not merely hidden, as the count of 0
  // demands.
  await page.setViewportSize({ width: 1023, height: 800 });
  await expect(page.locator('.background-cover')).toHaveCount(0);
});
