/*
 * Checks that work done without a connection reaches the server once, in the right agency and for
 * the right user, and that refusals come back to that user. Actions go through the page, while
 * called() reads the server's records directly and keptOnDevice() or onDevice() looks at what the
 * browser holds, so a test can compare both sides. The usual path is to sign in, open the contacts
 * while online, cut the connection, change records, reconnect and poll the server. The tests in
 * the describe block run without a service worker and, apart from the last, abort or answer
 * requests themselves.
 */
import type { Locator, Page, Route } from '@playwright/test';
import { addButton } from '#e2e/add-button';
import type { PhoneEntry, UserProfile } from '#core/user/user-profile';
import { contactRecords, type StoredContact } from '#local/contacts/contact-records';
import { changeAccount } from '#local/users/user-records';
import { actAsInstalledApp, appIsKept, keptOnDevice } from '#e2e/installed-app';
import { expect, type Product, signIn, test } from '#e2e/product';
import { editOpened } from './edit-opened.ts';

/**
 * The agency that is open after Ana signs in. Its database is serra-azul, the default of called(),
 * and that of SECOND is porto-servicos.
 */
const FIRST = 'Serra Azul Imóveis';
const SECOND = 'Porto Serviços Condominiais';

const button = (page: Page | Locator, name: string | RegExp): Locator =>
  page.getByRole('button', { name, exact: typeof name === 'string' });
const field = (page: Page | Locator, name: string): Locator => page.getByRole('textbox', { name, exact: true });
const row = (page: Page, name: string): Locator => page.getByRole('row').filter({ hasText: name }).first();
/**
 * The name matches as a part of the heading, so 'Adriana Gonçalves' also finds 'Adriana Gonçalves
 * Lima'. A test that must tell them apart has to compare the whole text.
 */
const opened = (page: Page, name: string): Locator => page.locator('contact-pane').getByRole('heading', { name });
/**
 * Compares the full name and reads the server's records anew at each call, so it can be polled. An
 * empty array means that nothing with this name has arrived in that database.
 */
const called = (product: Product, name: string, database = 'serra-azul'): StoredContact[] =>
  contactRecords(product.services)
    .all(database)
    .filter((contact) => contact.name === name);

test.use({ serviceWorkers: 'allow' });

test.beforeEach(async ({ context, product }) => {
  await actAsInstalledApp(context);
  // Keep the rating dialog from opening.
  product.services.documents.update('usersProfile', 'ana-martins', { next_rating_date: '2100-01-01T00:00:00Z' });
});

async function openContacts(page: Page): Promise<void> {
  await page.locator('#menu-contacts').click();
  await expect(addButton(page)).toBeVisible();
}

/**
 * The form disappears when the record was taken, by the server or by the device. Tests that expect
 * a save to fail click the button themselves, because this would wait for the form in vain.
 */
async function save(page: Page): Promise<void> {
  await button(page, 'Salvar').click();
  await expect(page.locator('contact-fields')).toHaveCount(0);
}

/**
 * Leaves the form open, so that a test can decide how the save goes. The surname is fixed: 'Nina'
 * is later looked up as 'Nina Serrano'.
 */
async function fillPerson(page: Page, firstname: string): Promise<void> {
  await addButton(page).click();
  await page.getByRole('menuitem', { name: 'Pessoa' }).click();
  await field(page, 'Nome *').fill(firstname);
  await field(page, 'Sobrenome *').fill('Serrano');
  await page.locator('#contact-form').getByText('Feminino').click();
}

async function addPerson(page: Page, firstname: string): Promise<void> {
  await fillPerson(page, firstname);
  await save(page);
  await expect(opened(page, `${firstname} Serrano`)).toBeVisible();
}

async function remove(page: Page): Promise<void> {
  await button(page, 'Ações').click();
  await page.getByText('Excluir', { exact: true }).click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Excluir' }).click();
}

/**
 * The e-mail field belongs to the sign-in form, so seeing it means that the sign-out is done and
 * another user can sign in.
 */
async function leave(page: Page): Promise<void> {
  await button(page, 'Sair').click();
  await page.getByRole('alertdialog').getByRole('button').last().click();
  await expect(page.getByLabel('E-mail')).toBeVisible();
}

/** Writes a record into one of Ana's stores, as a form would, and returns the upload state of the stored one. */
function onDevice(page: Page, store: string, record?: object): Promise<string> {
  // Runs inside the browser, where variables of this module don't exist. All it needs must come in
  // through its one argument, hence the pair.
  const work = ([name, put]: readonly [string, object | undefined]): Promise<string> =>
    new Promise((resolve, reject) => {
      const opening = indexedDB.open(name, 1);
      // Runs just when the database doesn't exist yet. It is then created at version 1, and a
      // later opening with the same version gets no chance to add a store or an index, so they
      // have to be complete here.
      opening.onupgradeneeded = () => {
        const documents = opening.result.createObjectStore('documents', { keyPath: '_id' });
        for (const key of ['code', 'db_id']) documents.createIndex(key, key);
      };
      opening.onerror = () => reject(new Error(name));
      opening.onsuccess = () => {
        const documents = opening.result.transaction('documents', 'readwrite').objectStore('documents');
        // Writing and reading share one transaction, so the read sees the record that was just
        // put. Without a record this is a plain look at the state.
        if (put) documents.put(put);
        const reading = documents.get('a') as IDBRequest<{ db_id: string; refusal?: string } | undefined>;
        // A refusal wins over the number. Otherwise db_id decides: '0' becomes 0 and gives
        // 'waiting', '57' gives 'taken', and a missing record gives 'waiting' too, since
        // Number(undefined) is NaN.
        reading.onsuccess = () =>
          resolve(reading.result?.refusal ?? (Number(reading.result?.db_id) ? 'taken' : 'waiting'));
      };
    });
  // Each store is a database of its own, named by store, user and agency, for example
  // leads:ana-martins:serra-azul.
  return page.evaluate(work, [`${store}:ana-martins:serra-azul`, record] as const);
}

/** Switches to another agency, which takes a moment if its settings can't be read. */
async function switchTo(page: Page, agency: string): Promise<void> {
  const choice = page.locator('#menu-account_real_estate');
  await choice.click();
  await page.getByRole('button', { name: agency }).last().click();
  await expect(choice).toContainText(agency);
}

test('on a full device the user is told, and waiting changes are still uploaded', async ({
  page,
  context,
  product,
}) => {
  await signIn(page, product);
  await openContacts(page);
  await appIsKept(page);
  await context.setOffline(true);
  // Nina is saved while there is still room. The edit to Nora further down is the one that meets
  // the full device.
  await addPerson(page, 'Nina');

  // There is no room until the connection is back, and then only if the app gives up a part of its reserve.
  await page.evaluate(async () => {
    const reserve = await caches.open('reserve');
    // The real put is kept to be called later, and whole is the size of the untouched reserve. If
    // it has 4 entries, writes fail while 4 are there, even online, and go through once 3 are
    // left.
    const [put, whole] = [Cache.prototype.put, (await reserve.keys()).length];
    // Replaces put for every cache that this page opens. The service worker has its own globals
    // and isn't affected, and a reload would undo the change.
    Cache.prototype.put = async function (...file) {
      if (!navigator.onLine || (await reserve.keys()).length >= whole) throw new DOMException('', 'UnknownError');
      await put.apply(this, file);
    };
  });
  await editOpened(page);
  await field(page, 'Nome *').fill('Nora');
  await button(page, 'Salvar').click();
  await expect(page.getByText('Este aparelho está sem espaço').first()).toBeVisible();
  // The failed edit must not damage the record that was waiting before it. The server therefore
  // gets Nina, not Nora, and gets her once.
  expect(await keptOnDevice(page)).toContain('Nina');
  await context.setOffline(false);
  await expect.poll(() => called(product, 'Nina Serrano').length).toBe(1);
});

test('changes made without a connection are uploaded once', async ({ page, context, product }) => {
  const adriana = called(product, 'Adriana Gonçalves')[0]!;
  await signIn(page, product);
  await openContacts(page);
  // Contacts that were opened are among those kept on the device. Without this round the rows
  // couldn't be found and changed after the connection is cut.
  for (const name of ['Helena Prado', 'Adriana Gonçalves', 'Alice Lima']) {
    await row(page, name).click();
    await expect(opened(page, name)).toBeVisible();
    await expect(page.locator('contact-pane note-editor')).toBeVisible();
  }
  await appIsKept(page);

  await context.setOffline(true);
  await expect(page.getByText('Estes são os que ficam neste aparelho')).toBeVisible();
  await addPerson(page, 'Nina');
  await addPerson(page, 'Olga');
  // Olga is renamed before she was ever uploaded. The server must end up with one Olívia and no
  // Olga, not with a creation under the old name.
  await editOpened(page);
  await field(page, 'Nome *').fill('Olívia');
  await save(page);
  await row(page, 'Adriana').click();
  await button(page, 'Favorito').click();
  // Another user changes the same contact.
  contactRecords(product.services).update('serra-azul', adriana.db_id, { location: 'Sala 3' });
  await row(page, 'Alice').click();
  await remove(page);
  await expect(row(page, 'Alice')).toHaveCount(0);
  await row(page, 'Helena').click();
  await remove(page);
  await expect(row(page, 'Helena')).toHaveCount(0);

  await context.setOffline(false);
  await expect.poll(() => called(product, 'Alice Lima')).toEqual([]);
  await expect.poll(() => called(product, 'Olívia Serrano').length).toBe(1);
  expect(called(product, 'Nina Serrano')).toHaveLength(1);
  expect(called(product, 'Olga Serrano')).toHaveLength(0);
  // The favorite was set on the device and the location on the server, so a device that sent back
  // its whole old copy would lose 'Sala 3'.
  expect(called(product, 'Adriana Gonçalves')).toMatchObject([{ favorite: true, location: 'Sala 3' }]);
  // Helena owns a home, so the server refuses the deletion and the user is notified.
  await page.locator('#menu-notifications').click();
  await expect(page.getByText('Não foi possível enviar a pessoa Helena Prado')).toBeVisible();
  await expect(page.getByText('Há um imóvel ligado a este contato')).toBeVisible();
  // The row disappeared when she was deleted offline. After the refusal the notification must lead
  // to her details again.
  await page.getByText('Não foi possível enviar a pessoa Helena Prado').click();
  await expect(opened(page, 'Helena Prado')).toBeVisible();
});

test('phones that were added on the device and by others are both kept', async ({ page, context, product }) => {
  const { db_id, values } = called(product, 'Adriana Gonçalves')[0]!;
  // Reads the server at each call, which lets the same function give the numbers at the start and
  // be polled at the end.
  const phones = (): string[] =>
    (called(product, 'Adriana Gonçalves')[0]!.values['phone'] as PhoneEntry[]).map(({ number }) => number);
  const known = phones();
  await signIn(page, product);
  await openContacts(page);
  await row(page, 'Adriana').click();
  await expect(page.locator('contact-pane note-editor')).toBeVisible();
  await appIsKept(page);
  await context.setOffline(true);
  await editOpened(page);
  await button(page, 'Adicionar telefone').click();
  await expect(field(page, 'Telefone')).toHaveCount(known.length + 1);
  await field(page, 'Telefone').last().fill('11970001234');
  await save(page);
  // Built from the values read at the start, so this list lacks the number typed on the device. If
  // the contact had 2 phones, the server now has 3 and the device has another 3, and merging them
  // must give 4.
  const phone = [...(values['phone'] as PhoneEntry[]), { number: '1133334444', type: 'work' }];
  contactRecords(product.services).update('serra-azul', db_id, { values: { ...values, phone } });
  await context.setOffline(false);
  await expect.poll(phones).toHaveLength(known.length + 2);
  // The number from the form is covered by the count above, while the others are compared by their
  // text.
  expect(phones()).toEqual(expect.arrayContaining([...known, '1133334444']));
});

test('waiting records are uploaded to their own agency, after switches and sign-outs', async ({
  page,
  context,
  product,
}) => {
  await signIn(page, product);
  await button(page, 'Menu').click();
  // The device has the forms of agencies in which the user has worked.
  for (const [agency, database] of [
    [SECOND, 'porto-servicos'],
    [FIRST, 'serra-azul'],
  ] as const) {
    // The app reads them at once, maybe before the menu names the agency.
    const fields = page.waitForResponse(
      (reply) =>
        reply.url().endsWith('/organization-fields') && reply.request().headers()['x-current-database'] === database,
    );
    await switchTo(page, agency);
    await fields;
  }
  await openContacts(page);
  await appIsKept(page);
  await context.setOffline(true);
  await addPerson(page, 'Rita');
  await switchTo(page, SECOND);
  await addPerson(page, 'Sara');
  await switchTo(page, FIRST);
  // The list shows waiting records too, but just those of the agency that is open.
  await expect(row(page, 'Rita Serrano')).toBeVisible();
  await expect(row(page, 'Sara Serrano')).toHaveCount(0);
  await context.setOffline(false);
  await expect.poll(() => called(product, 'Rita Serrano').length).toBe(1);
  // The page still shows FIRST, so Sara's upload can't depend on her agency being open.
  await expect.poll(() => called(product, 'Sara Serrano', 'porto-servicos').length).toBe(1);
  expect([called(product, 'Sara Serrano'), called(product, 'Rita Serrano', 'porto-servicos')]).toEqual([[], []]);

  // The second agency removes Ana, and its records are deleted from the device. Those that still wait for the answer to
  // their upload would stay.
  await expect.poll(() => keptOnDevice(page)).not.toContain('"db_id":"0"');
  const { services } = product;
  const ana = services.documents.get<UserProfile>('usersProfile', 'ana-martins')!;
  changeAccount(services, ana, 'porto-servicos', { active: false });
  await expect.poll(() => keptOnDevice(page)).not.toContain('Sara Serrano');
  // Losing one agency must leave the records of the other on the device.
  expect(await keptOnDevice(page)).toContain('Rita Serrano');
});

test.describe('with a server that is in the way', () => {
  // Requests that pass through a service worker can escape page.route, so the tests that abort or
  // answer them need it out of the way.
  test.use({ serviceWorkers: 'block' });

  // The app's own wording for the 'Lastname is invalid' that refuse() sends, so finding it proves
  // that the server's answer was translated for the user.
  const REASON = 'Escreva o sobrenome sem números nem símbolos';
  // Has a name so that unroute can take away this handler alone and leave a refusal on the same
  // path in place.
  const cutOff = (route: Route): Promise<void> => route.abort();
  // Just POST is refused. Other methods fall through to the next handler or the server, so lists
  // and details still load.
  const refuse = (page: Page, path: string): Promise<unknown> =>
    page.route(path, (route) =>
      route.request().method() === 'POST'
        ? route.fulfill({ status: 400, json: { message: 'Lastname is invalid' } })
        : route.fallback(),
    );

  test('a refusal shows in the form, or later as a mark until the record is corrected', async ({ page, product }) => {
    await signIn(page, product);
    await openContacts(page);
    await refuse(page, '**/v1/persons');
    await fillPerson(page, 'Tônia');
    await button(page, 'Salvar').click();
    await expect(page.locator('person-form').getByText(REASON).first()).toBeVisible();
    // The user saw the reason in the open form, so nothing may be left on the device to be sent
    // later.
    expect(await keptOnDevice(page)).not.toContain('Tônia');

    await page.unroute('**/v1/persons');
    await page.route('**/v1/persons', cutOff);
    // The same form is saved again, now with the request cut off. This time the record is kept on
    // the device and the form closes.
    await save(page);
    await expect(opened(page, 'Tônia Serrano')).toBeVisible();
    // No page is open that could send the record at the same time.
    await page.goto('about:blank');
    await refuse(page, '**/v1/persons');
    await page.unroute('**/v1/persons', cutOff);
    await page.goto(product.address);
    await openContacts(page);
    await expect(row(page, 'Tônia Serrano')).toContainText('Não aceito');
    await page.locator('#menu-notifications').click();
    // A locator is looked up anew at each use, so this one also works after the reload and for the
    // final count.
    const told = page
      .locator('notification-item')
      .filter({ hasText: 'Não foi possível enviar a pessoa Tônia Serrano' });
    await expect(told).toContainText(`Erro: ${REASON}`);
    await page.unroute('**/v1/persons');
    await page.reload();
    await page.locator('#menu-notifications').click();
    await told.getByRole('button', { name: 'Editar' }).click();
    await expect(page.getByText('Este registro não foi aceito')).toBeVisible();
    // Nothing refuses the record anymore, yet it must not have been sent again unchanged. It goes
    // out after the surname is corrected.
    expect(called(product, 'Tônia Serrano')).toEqual([]);
    await button(page, 'Editar').first().click();
    await field(page, 'Sobrenome *').fill('Prado');
    await save(page);
    await expect.poll(() => called(product, 'Tônia Prado').length).toBe(1);
    await page.locator('#menu-notifications').click();
    // The correction must neither add a second notification nor remove the first.
    await expect(told).toHaveCount(1);
  });

  test('refused edits stay beside what the server has, until they are corrected', async ({ page, product }) => {
    const { db_id } = called(product, 'Adriana Gonçalves')[0]!;
    const path = `**/v1/person/${db_id}`;
    await signIn(page, product);
    await openContacts(page);
    await row(page, 'Adriana').click();
    await expect(page.locator('contact-pane note-editor')).toBeVisible();
    await page.route(path, cutOff);
    await editOpened(page);
    await field(page, 'Sobrenome *').fill('Gonçalves Lima');
    await save(page);
    await expect(opened(page, 'Adriana Gonçalves Lima')).toBeVisible();
    // The refusal is set up before the cut is lifted. In the other order the waiting edit could
    // reach the real server in between and be accepted.
    await refuse(page, path);
    await page.unroute(path, cutOff);
    // Starts listening before the reload, because the app may send the edit at once and the answer
    // would be missed.
    const refusal = page.waitForResponse((reply) => reply.status() === 400);
    await page.reload();
    await refusal;
    contactRecords(product.services).update('serra-azul', db_id, { location: 'Sala 3' });
    await openContacts(page);
    await row(page, 'Adriana').click();
    // toHaveText compares the whole heading, so this shows the server's surname and not the
    // refused 'Gonçalves Lima'.
    await expect(opened(page, 'Adriana Gonçalves')).toHaveText('Adriana Gonçalves');
    await expect(page.getByText('não foi aceito: Sobrenome')).toBeVisible();
    await page.locator('#menu-notifications').click();
    await expect(page.getByText('Não foi possível enviar a pessoa Adriana Gonçalves')).toBeVisible();
    await button(page, 'Fechar').click();
    await page.unroute(path);
    await button(page, 'Editar').first().click();
    // The form brings back the refused value, not the server's, so the user can correct what was
    // typed.
    await expect(field(page, 'Sobrenome *')).toHaveValue('Gonçalves Lima');
    await field(page, 'Sobrenome *').fill('Prado');
    await save(page);
    // The location changed on the server after the refusal, and the corrected edit must not
    // overwrite it.
    await expect.poll(() => called(product, 'Adriana Prado')).toMatchObject([{ location: 'Sala 3' }]);
    await expect(page.getByText('não foi aceito')).toHaveCount(0);
  });

  test('a waiting record is uploaded only for the user who wrote it', async ({ page, product }) => {
    await page.route('**/v1/persons', (route) => route.abort());
    await signIn(page, product);
    await openContacts(page);
    await row(page, 'Alice Lima').click();
    await expect.poll(() => keptOnDevice(page)).toContain('Alice Lima');
    await addPerson(page, 'Uma');
    await leave(page);
    // The device keeps only what the server doesn't have yet.
    await expect.poll(() => keptOnDevice(page)).not.toContain('Alice Lima');
    expect(await keptOnDevice(page)).toContain('Uma Serrano');
    await page.unroute('**/v1/persons');
    await signIn(page, product, 'bruno');
    await openContacts(page);
    // There is no event to wait for when nothing should happen. The pause gives a wrong upload
    // under Bruno's account time to arrive before the check.
    await page.waitForTimeout(2000);
    expect(called(product, 'Uma Serrano')).toEqual([]);
    await leave(page);
    await signIn(page, product);
    // The list must have exactly one entry, and its manager shows that the record was sent as
    // Ana's.
    await expect.poll(() => called(product, 'Uma Serrano').map(({ manager }) => manager)).toEqual(['ana-martins']);
    await openContacts(page);
    await row(page, 'Alice Lima').click();
    await expect.poll(() => keptOnDevice(page)).toContain('Alice Lima');
  });

  test('every kind of record is uploaded from its own store', async ({ page, context, product }) => {
    await signIn(page, product);
    await openContacts(page);
    const parent_id = String(called(product, 'Helena Prado')[0]!.db_id);
    // The keys are the store names that onDevice() puts into the database name. The timeline entry
    // repeats its _id inside details and hangs on Helena, a contact that the server already knows.
    const records: Record<string, object> = {
      media_sources: { name: 'Feira do bairro', active: true },
      neighborhoods: {
        name: 'Valongo',
        city: { name: 'Santos', administrative_area_level_1: 'São Paulo', country: 'Brasil' },
      },
      property_types: { type: 'Chalé', finality: 'rural' },
      property_features: { name: 'Ofurô', category: 'Imóvel' },
      leads: { type: 'lead', firstname: 'Vera', lastname: 'Serrano' },
      properties: { address: 'Rua das Flores, 10', city: 'São Paulo', type: 'Apartamento' },
      timelines: {
        details: {
          _id: 'a',
          parent_id,
          parent_type: 'person',
          type: 'note',
          content: 'Ligou',
          links_timeline: [],
          users_mentioned: [],
        },
      },
    };
    await context.setOffline(true);
    // Makes each one look like a new record that was never sent: '0' as db_id counts as waiting,
    // and 'a' is the key under which onDevice() reads it back.
    for (const [name, record] of Object.entries(records))
      await onDevice(page, name, { ...record, _id: 'a', _rev: 1, action: 'POST', db_id: '0', code: '0' });
    await context.setOffline(false);
    // Called without a record, so it just reads. If a record is refused, its reason appears in
    // place of 'taken' and the failed comparison shows which store it was.
    const states = (): Promise<string[]> => Promise.all(Object.keys(records).map((name) => onDevice(page, name)));
    await expect.poll(states).toEqual(Object.keys(records).map(() => 'taken'));
  });
});
