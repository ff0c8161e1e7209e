/*
 * Checks the notification list, its count in the menu, the push settings and the push messages.
 * New notifications are created straight through the product's services, which run in the same
 * process as the walk, so the open pages have to learn of them by themselves. For pushes, `pushTo`
 * drives the real service worker through the browser's debugging protocol and returns functions to
 * deliver a message, read what was shown and simulate a tap. It needs a page whose app is already
 * loaded, because it waits for that page's worker.
 */
import type { BrowserContext, Page } from '@playwright/test';
import { addButton } from '#e2e/add-button';
import { notify } from '#local/notifications/notifications';
import { expect, type Product, signIn, test } from '#e2e/product';

const AGENCY = 'serra-azul';
const badge = (page: Page) => page.locator('#menu-notifications .badge');
const tabIcon = (page: Page) => page.locator('link[rel="icon"]');
const row = (page: Page, title: string) => page.locator('notification-item', { hasText: title });
const openList = (page: Page): Promise<void> => page.locator('#menu-notifications').click();

function tell(product: Product, uid: string, title: string): void {
  notify(product.services, AGENCY, uid, { type: 'system', title });
}

test('the count and the tab’s icon follow the live value', async ({ page, product, elsewhere }) => {
  product.services.values.set(`emails/bruno-nakamura/${AGENCY}`, 0);
  await signIn(page, product, 'bruno');
  await expect(badge(page)).toHaveText('3');
  tell(product, 'bruno-nakamura', 'A chave chegou');
  await expect(badge(page)).toHaveText('4');
  // While something is unread, the icon is a drawing made on the spot, as a data address. Once all
  // is read, the link points to the plain file again.
  await expect(tabIcon(page)).toHaveAttribute('href', /^data:image\/svg/);

  // A second session of the same user marks everything as read. The first page is left alone and
  // has to follow.
  const other = await elsewhere();
  await signIn(other, product, 'bruno');
  await openList(other);
  await other.getByRole('button', { name: 'Mais', exact: true }).click();
  await other.getByRole('menuitem', { name: 'Marcar todas como lidas' }).click();
  await expect(other.getByRole('switch', { name: 'Não lida', checked: true })).toHaveCount(0);
  // At zero the badge is removed from the page; it doesn't show a 0.
  await expect(badge(page)).toHaveCount(0);
  await expect(tabIcon(page)).toHaveAttribute('href', /kavori\.svg$/);
});

test('a double click opens the list once and leaves it open', async ({ page, product }) => {
  await signIn(page, product);
  const list = page.locator('notification');
  // The first time, the code is still loading at the second click; the second time, the list is already open below the
  // pointer.
  for (let time = 0; time < 2; time++) {
    // The delay holds the button down for 100 ms at each click, which keeps the two clicks apart
    // as a person's would be. A button that merely toggled the list would close it again at the
    // second click.
    await page.locator('#menu-notifications').dblclick({ delay: 100 });
    await expect(row(page, 'Proposta recebida')).toHaveCount(1);
    await page.keyboard.press('Escape');
    await expect(list).toHaveCount(0);
  }
});

test('notifications can be opened, marked as read and unread, and settled', async ({ page, product }) => {
  await signIn(page, product);
  await expect(badge(page)).toHaveText('7');
  await openList(page);

  const deal = row(page, 'Proposta recebida');
  // The switch works both ways: the count goes from 7 to 6 and back to 7, which leaves the
  // starting value for the steps below.
  await deal.getByRole('switch').click();
  await expect(badge(page)).toHaveText('6');
  await deal.getByRole('switch').click();
  await expect(badge(page)).toHaveText('7');

  const access = row(page, 'O suporte pode ver');
  await access.getByRole('button', { name: 'Revogar acesso' }).click();
  await expect(page.getByText('O acesso foi revogado')).toBeVisible();
  await expect(access.getByRole('switch')).not.toBeChecked();

  // The wait starts before the click, because the new window could otherwise open before anybody
  // listens for it.
  const report = page.waitForEvent('popup');
  await row(page, 'O relatório de comissões').click();
  await expect((await report).getByRole('heading', { name: 'Comissões a pagar' })).toBeVisible();
  // Two notifications were dealt with since the count was 7: revoking the access settled one and
  // opening the report settled the other, hence 5.
  await expect(badge(page)).toHaveText('5');

  // Scrolling loads further pages.
  await expect(async () => {
    // Each round jumps to the end of the list as it is at that moment, and the end moves down when
    // another page arrives. The check waits just 500 ms, so that a round which doesn't reach 46
    // rows soon gives way to the next jump.
    await page.locator('notification .scroller').evaluate((list) => list.scrollTo(0, list.scrollHeight));
    await expect(page.locator('notification [role=grid]')).toHaveAttribute('aria-rowcount', '46', { timeout: 500 });
  }).toPass();
});

test('push settings can be changed for one channel or for both', async ({ page, product }) => {
  await signIn(page, product, 'bruno');
  // Needs the list to be closed, since it starts with a click on the menu. That is why the walk
  // presses Escape before calling it a second time.
  const openSettings = async (): Promise<void> => {
    await openList(page);
    await page.getByRole('button', { name: 'Mais', exact: true }).click();
    await page.getByRole('menuitem', { name: 'Configurações' }).click();
  };
  const chooseScope = async (name: string): Promise<void> => {
    await page.getByRole('textbox', { name: 'Onde receber' }).click();
    await page.getByRole('option', { name, exact: true }).click();
  };
  const email = page.getByRole('switch', { name: 'E-mails' });
  await openSettings();
  // No channel is chosen here, so the change has to count for both. The second visit confirms this
  // by finding the switch off for the phone as well.
  await email.uncheck();
  await page.getByRole('button', { name: 'Salvar' }).click();
  await expect(email).toHaveCount(0);
  await page.keyboard.press('Escape');

  await openSettings();
  await expect(email).not.toBeChecked();
  await chooseScope('No celular');
  await expect(email).not.toBeChecked();
  // Turning the phone's emails on must leave the browser's off, which shows that the two channels
  // hold separate values.
  await email.check();
  await chooseScope('No navegador');
  await expect(email).not.toBeChecked();
});

/** Simulates push messages, and taps on the notifications that the service worker shows. */
async function pushTo(page: Page, context: BrowserContext, product: Product) {
  // Waits until a worker is active. `void` drops the registration, so that the browser doesn't try
  // to send that object back to the walk.
  await page.evaluate(async () => void (await navigator.serviceWorker.ready));
  const tools = await context.newCDPSession(page);
  // The listener is attached before the domain is enabled, because enabling it reports the
  // registrations that already exist. A report can be empty, so `first` is checked; once an id is
  // found, later reports change nothing.
  const registered = new Promise<string>((found) =>
    tools.on(
      'ServiceWorker.workerRegistrationUpdated',
      ({ registrations: [first] }) => first && found(first.registrationId),
    ),
  );
  await tools.send('ServiceWorker.enable');
  const registrationId = await registered;
  const worker = context.serviceWorkers()[0]!;
  // Headless browsers don't show notifications, so the last one is stored.
  await worker.evaluate(() => {
    // The replacement lives in the worker's own global scope, where `shown` and `tap` read it
    // later. Each message overwrites the one before.
    const scope = self as unknown as { registration: { showNotification: unknown }; shown?: object };
    scope.registration.showNotification = async (title: string, options: object) =>
      void (scope.shown = { title, ...options });
  });
  return {
    deliver: (data: object) =>
      tools.send('ServiceWorker.deliverPushMessage', {
        origin: product.address,
        registrationId,
        data: JSON.stringify({ data }),
      }),
    shown: () => worker.evaluate(() => (self as unknown as { shown?: { title: string; data: object } }).shown),
    tap: (action = '') =>
      worker.evaluate(async (chosen) => {
        // A plain event is given the members that the worker's handler reads. Its `waitUntil`
        // keeps the promise it receives, which lets `tap` wait for the handler's work.
        const event = new Event('notificationclick');
        let work: Promise<unknown> | undefined;
        Object.assign(event, {
          action: chosen,
          notification: (self as unknown as { shown: object }).shown,
          waitUntil: (done: Promise<unknown>) => (work = done),
        });
        // Listeners run before `dispatchEvent` returns, so `work` is already set on the next line
        // if the handler called `waitUntil` right away.
        self.dispatchEvent(event);
        // Only a real tap may open a window. By then the worker has stored the message.
        await work?.catch(() => undefined);
      }, action),
  };
}

test.describe('with push messages', () => {
  // The Playwright config blocks service workers, and without one nothing could receive a push.
  test.use({ serviceWorkers: 'allow' });

  test('a push is shown while the app is out of view, and opens in its agency when tapped', async ({
    page,
    context,
    product,
  }) => {
    await signIn(page, product);
    await expect(badge(page)).toBeVisible();
    const push = await pushTo(page, context, product);
    // Leaves the app, so that the message arrives while no page of it is open.
    await page.goto('about:blank');

    const message = { title: 'Contrato a renovar', body: 'Termina em 30 dias', database: 'porto-servicos' };
    await push.deliver(message);
    // Delivering doesn't wait for the worker to show the message, hence the poll. The worker has
    // to pass the whole message on and add `open_page`, which the later tap relies on.
    await expect.poll(push.shown).toMatchObject({
      title: message.title,
      body: message.body,
      silent: false,
      data: { ...message, open_page: true },
    });
    // The dismissal comes first and must neither use up the message nor get in the way of the real
    // tap after it.
    await push.tap('dismiss');
    await push.tap();
    // The tap can't open a window here, so the walk opens the app itself. The app then has to find
    // what the worker stored.
    await page.goto(product.address);
    await expect(row(page, 'Contrato a renovar')).toBeVisible();
    // The same user starts with 7 unread in the walk above. The 1 here shows that the app has
    // opened in the agency that the message names.
    await expect(badge(page)).toHaveText('1');

    await page.keyboard.press('Escape');
    await expect(page.locator('notification')).toHaveCount(0);
    // This time the app is open, so the tap has to bring up the list on the current page. The
    // dismissal before it must not do so.
    await push.tap('dismiss');
    await push.tap('view');
    await expect(row(page, 'Contrato a renovar')).toBeVisible();

    await page.keyboard.press('Escape');
    await page.locator('#menu-contacts').click();
    await addButton(page).click();
    await page.getByRole('menuitem', { name: 'Pessoa' }).click();
    const firstName = page.getByRole('textbox', { name: 'Nome *', exact: true });
    await firstName.fill('Olívia');
    // The form now holds unsaved text, so the tap must bring up a question first. Continuing to
    // edit keeps the name and leaves the list closed.
    await push.tap('view');
    const question = page.getByRole('alertdialog');
    await question.getByRole('button', { name: 'Continuar editando' }).click();
    await expect(question).toHaveCount(0);
    await expect(firstName).toHaveValue('Olívia');
    await expect(row(page, 'Contrato a renovar')).toHaveCount(0);
  });
});
