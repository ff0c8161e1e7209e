/*
 * Runs the signed-in application through changes of agency, keyboard use, lost services, ended
 * sessions and a support chat. Most cases change the data behind the running services, or the
 * browser's storage, and then wait for the open window to follow without a reload. The agency in
 * use is read in three places: the text of the home page, the account row of the menu and the
 * header that requests carry. The function at the end is sent to the browser as a script and
 * stands in for a chat.
 */
import type { Page } from '@playwright/test';
import { addButton } from '#e2e/add-button';
import type { AgencyAccount, UserProfile } from '#core/user/user-profile';
import { useSettings } from '#e2e/installed-app';
import { expect, PASSWORD, signIn, test } from '#e2e/product';

const FIRST = 'Serra Azul Imóveis';
const SECOND = 'Porto Serviços Condominiais';

/**
 * The row's label starts with one of two words, depending on the account, so the pattern finds it
 * before and after a change of agency.
 */
const accountRow = (page: Page) => page.getByRole('button', { name: /^(Imobiliária|Empresa):/ });

test('after a change of agency nothing of the first one is shown', async ({ page, product }) => {
  // A request without the header adds undefined, so a mix of named and unnamed requests is noticed
  // as well.
  const databases: (string | undefined)[] = [];
  page.on(
    'request',
    (request) => request.url().includes('/v1/') && databases.push(request.headers()['x-current-database']),
  );
  const unread = { read: false };
  // The counts differ, three against two, so the badge tells which agency's notifications are
  // shown.
  product.services.values.set('notifications/ana-martins/serra-azul', { a: unread, b: unread, c: unread });
  product.services.values.set('notifications/ana-martins/porto-servicos', { a: unread, b: unread });
  await signIn(page, product);
  await expect(page.getByText(FIRST)).toBeVisible();
  await page.getByRole('button', { name: 'Menu' }).click();
  const badge = page.locator('#menu-notifications .badge');
  await expect(badge).toHaveText('3');

  // Delay a reply for the first agency until the second one is open.
  let late: (() => void) | undefined;
  // The handler must be in place before the change of agency. It holds back requests that name the
  // first agency and lets others pass at once. If none is held, "late" stays undefined, hence the
  // optional call below.
  await page.route('**/v1/parameters', async (route) => {
    if (route.request().headers()['x-current-database'] === 'serra-azul') await new Promise<void>((go) => (late = go));
    await route.continue();
  });
  await accountRow(page).click();
  await page.getByRole('button', { name: SECOND }).click();
  await expect(accountRow(page)).toContainText(SECOND);
  await expect(page.locator('home-page')).toContainText(SECOND);
  await expect(page.locator('home-page')).not.toContainText(FIRST);
  late?.();
  await expect(badge).toHaveText('2');

  // An update of the profile reaches the open window, and must not take it back to the first
  // agency.
  product.services.documents.update('usersProfile', 'ana-martins', { fullname: 'Ana Maria Martins' });
  await expect(page.getByText('Ana Maria Martins')).toBeVisible();
  await expect(accountRow(page)).toContainText(SECOND);

  // The listener keeps pushing into this same array, so it is emptied in place.
  databases.length = 0;
  await page.reload();
  await expect(page.locator('home-page')).toContainText(SECOND);
  await expect.poll(() => databases.length).toBeGreaterThan(0);
  // Two requests for "porto-servicos" give a set of one and pass. A start in one agency followed
  // by a switch to the other would give two values and fail.
  expect(new Set(databases)).toEqual(new Set([databases[0]]));
  await page.goBack();
  await expect(page.getByText(FIRST)).toHaveCount(0);
  product.services.documents.update('usersProfile', 'ana-martins', { fullname: 'Ana Martins' });
});

test('a change of agency also changes other windows', async ({ page, product }) => {
  await signIn(page, product);
  await expect(page.locator('home-page')).toContainText(FIRST);
  // Change only the browser's storage, not the profile.
  const other = await page.context().newPage();
  // A plain file from the same origin shares the localStorage without starting the application in
  // the second tab. Browsers send the storage event to the other tabs, so the first page hears of
  // the change.
  await other.goto(`${product.address}/manifest.json`);
  await other.evaluate(() => localStorage.setItem('x_current_database', 'porto-servicos'));
  await expect(page.locator('home-page')).toContainText(SECOND);
});

test('a window stays in its agency until a form with typed text closes', async ({ page, product }) => {
  await signIn(page, product);
  await expect(page.locator('home-page')).toContainText(FIRST);
  await page.goto(`${product.address}/#/contacts`);
  await addButton(page).first().click();
  await page
    .getByRole('menuitem', { name: 'Pessoa' })
    .or(page.getByRole('option', { name: 'Pessoa' }))
    .first()
    .click();
  await page.getByRole('textbox', { name: 'Nome *', exact: true }).fill('Nina');
  const other = await page.context().newPage();
  await other.goto(`${product.address}/manifest.json`);
  await other.evaluate(() => localStorage.setItem('x_current_database', 'porto-servicos'));
  // Typing into the second field after the change proves that the form is still open. Once the
  // text is discarded, nothing holds the window back and it moves to the other agency.
  await page.getByRole('textbox', { name: 'Sobrenome' }).fill('Alves');
  await page.keyboard.press('Escape');
  await page.getByRole('alertdialog').getByRole('button', { name: 'Descartar' }).click();
  await expect(page.getByRole('button', { name: `Empresa: ${SECOND}` })).toBeVisible();
});

test('a device follows its user into the agency that they choose elsewhere', async ({ elsewhere, product }) => {
  const { documents } = product.services;
  const { databases_config: accounts } = documents.get<UserProfile>('usersProfile', 'ana-martins')!;
  // The list of accounts and the current agency go into one update, so the two are changed
  // together.
  const open = (databases_config: AgencyAccount[], x_current_database: string): void =>
    documents.update('usersProfile', 'ana-martins', { databases_config, x_current_database });
  // The phone starts with a single account, so that the second one arrives while it is already
  // signed in.
  open(
    accounts.filter(({ name }) => name === FIRST),
    'serra-azul',
  );
  const phone = await elsewhere({ viewport: { width: 390, height: 844 } });
  const databases = new Set<string | undefined>();
  await signIn(phone, product);
  await expect(phone.locator('home-page')).toContainText(FIRST);
  // Requests must name the agency as soon as there are two.
  open(accounts, 'serra-azul');
  // Wait until the browser has stored the agency before listening. Requests sent earlier may lack
  // the header and would put undefined into the set.
  await expect.poll(() => phone.evaluate(() => localStorage.getItem('x_current_database'))).toBe('serra-azul');
  phone.on('request', (request) => {
    if (request.url().includes('/v1/')) databases.add(request.headers()['x-current-database']);
  });
  await phone.goto(`${product.address}/#/contacts`);
  await expect(phone.getByText('Helena Prado').first()).toBeVisible();
  expect([...databases]).toEqual(['serra-azul']);
  open(accounts, 'porto-servicos');
  // The contact belongs to the first agency's list and has to vanish although nothing was pressed
  // on the phone.
  await expect(phone.getByText('Helena Prado')).toHaveCount(0);
  await phone.goto(`${product.address}/#/home`);
  await expect(phone.locator('home-page')).toContainText(SECOND);
});

test('the folded menu shows the names of its entries and of the agencies', async ({ page, product }) => {
  await signIn(page, product);
  const list = page.locator('menu-title-popover');
  await page.locator('#menu-dashboard').hover();
  await expect(list).toHaveText('Início');
  await page.locator('#menu-account_real_estate').hover();
  await expect(list.locator('li')).toHaveText([SECOND, FIRST]);
  // Moving the pointer away from the menu ends the hover, which must remove the list.
  await page.mouse.move(700, 500);
  await expect(list).toHaveCount(0);

  await page.locator('#menu-account_real_estate').hover();
  // Works from either agency: if the home page names the first one, the second is chosen, and the
  // other way round.
  const other = (await page.locator('home-page').innerText()).includes(FIRST) ? SECOND : FIRST;
  await list.getByText(other).click();
  await expect(page.locator('home-page')).toContainText(other);
});

test('sign-in and menu work with the keyboard alone', async ({ page, product }) => {
  await page.goto(product.address);
  await page.getByLabel('E-mail').focus();
  await page.keyboard.type('bruno@kavori.local');
  await page.keyboard.press('Tab');
  await page.keyboard.type(PASSWORD);
  await page.keyboard.press('Enter');
  await expect(page.getByRole('heading', { name: /, Bruno/ })).toBeVisible();
  await expect(page.locator('page-stack .page:not(.below)')).toBeFocused();

  // The menu comes before the page, and the arrow keys go from its last entry to the first.
  await page.keyboard.press('Shift+Tab');
  await expect(page.locator('side-menu :focus')).toBeVisible();
  await page.keyboard.press('ArrowDown');
  await expect(page.getByRole('button', { name: /Sua conta/ })).toBeFocused();
  await page.keyboard.press('ArrowDown');
  await expect(page.getByRole('button', { name: 'Início' })).toBeFocused();
  // From the first entry, the arrow wraps back to the account button, which Enter then opens.
  // Escape has to return the focus to that button.
  await page.keyboard.press('ArrowUp');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('button', { name: 'Meu perfil' })).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('button', { name: /Sua conta/ })).toBeFocused();
  // One step before the menu's entries is a control that moves the focus straight to the content.
  await page.keyboard.press('Shift+Tab');
  await page.keyboard.press('Enter');
  await expect(page.locator('#content')).toBeFocused();
});

test('an open window recovers when the services are back', async ({ page, product }) => {
  await signIn(page, product, 'bruno');
  await expect(page.getByRole('heading', { name: /, Bruno/ })).toBeVisible();
  await product.stop();
  await expect(page.getByText(/Sem conexão\./)).toBeVisible();
  await product.start();
  // The new name is written after the restart, so the greeting can show it only if the window has
  // connected again. Nothing reloads the page, hence the longer timeout.
  product.services.documents.update('usersProfile', 'bruno-nakamura', { firstname: 'Breno' });
  await expect(page.getByRole('heading', { name: /, Breno/ })).toBeVisible({ timeout: 20_000 });
  await expect(page.getByText(/Sem conexão\./)).toHaveCount(0);
});

test('a second sign-in on the same kind of device ends the first session', async ({ page, elsewhere, product }) => {
  await signIn(page, product, 'sofia');
  await expect(page.getByRole('heading', { name: /, Sofia/ })).toBeVisible();
  // The second browser differs in time zone and user agent, yet it counts as the same kind of
  // device, since its sign-in ends the first session.
  const other = await elsewhere({
    timezoneId: 'America/Manaus',
    userAgent: 'Mozilla/5.0 (X11; Linux x86_64) Elsewhere/1.0',
  });
  await signIn(other, product, 'sofia');
  await expect(other.getByRole('heading', { name: /, Sofia/ })).toBeVisible();

  await expect(page.getByText(/Você foi desconectado/)).toBeVisible();
  await page.getByRole('button', { name: 'OK' }).click();
  await expect(page.getByRole('button', { name: 'Entrar' })).toBeVisible();
  await expect(other.getByRole('heading', { name: /, Sofia/ })).toBeVisible();
});

test('a guest sees a notice, and is signed out when the agency revokes the access', async ({ page, product }) => {
  const { documents } = product.services;
  const { databases_config } = documents.get<{ databases_config: AgencyAccount[] }>('usersProfile', 'thiago-barreto')!;
  // Each call starts from the accounts as they were read above. The second call therefore sets
  // "active" to false without keeping the "temp_access" of the first.
  const change = (changes: Partial<AgencyAccount>): void =>
    documents.update('usersProfile', 'thiago-barreto', {
      databases_config: databases_config.map((account) => ({ ...account, ...changes })),
    });
  change({ temp_access: true });
  await signIn(page, product, 'thiago');
  await expect(page.getByText(/acessando temporariamente dados de outra conta/)).toBeVisible();
  change({ active: false });
  await expect(page.getByText(/não tem uma conta ativa/)).toBeVisible();
  await expect(page.getByRole('button', { name: 'Entrar' })).toBeVisible();
});

test('the support chat knows the user', async ({ page, product }) => {
  const support = page.locator('#menu-support');
  await useSettings(page.context(), { supportChatScript: '/chat.js', supportChatWebsite: 'kavori' });
  // The function's source text becomes the script, so its body can't use imports or constants of
  // this module.
  await page.route('**/chat.js', (route) =>
    route.fulfill({ contentType: 'text/javascript', body: `(${widget.toString()})()` }),
  );
  await signIn(page, product, 'leticia');
  await support.click();
  await expect(page.getByText('leticia@kavori.local in the chat')).toBeVisible();
  await support.click();
  await expect(page.getByText('in the chat')).toBeHidden();
});

/** Replaces the script of a support chat. It runs in the page. */
function widget(): void {
  type Command = [name: string, ...values: unknown[]];
  const chat = document.createElement('aside');
  // Does nothing until a "listen" command brings the real callback, so opening or closing earlier
  // doesn't fail.
  let tell: (event: string, detail?: object) => void = () => undefined;
  const run = ([name, value]: Command): void => {
    // The listener is stored first and then told at once that the chat is ready, with two unread
    // messages.
    if (name === 'listen') (tell = value as typeof tell)('ready', { unread: 2 });
    if (name === 'user' && (value as { email?: string }).email)
      chat.textContent = `${(value as { email: string }).email} in the chat`;
    // There is a single element, and appending it again only moves it, so a repeated "open" can't
    // show two chats.
    if (name === 'open') document.body.append(chat);
    if (name === 'close') chat.remove();
    if (name === 'open' || name === 'close') tell(name === 'open' ? 'opened' : 'closed');
  };
  const page = window as unknown as { supportChat: Command[] | { push: typeof run } };
  const waiting = page.supportChat as Command[];
  // Commands wait in an array until the script runs. The replacement comes before the replay,
  // because "listen" calls back into the application. A command pushed during that call would land
  // in the old array, where forEach doesn't visit added items.
  page.supportChat = { push: run };
  waiting.forEach(run);
}
