/*
 * Checks that input made while the page can't respond still reaches the controls it was aimed at.
 * Each entry of `forms` becomes a test that signs in, opens a form, hands the controls from `open`
 * to `enterWhileBusy`, then saves and compares the request's body with `sent`. The last test uses
 * the same helper without text, on a list whose entries change places when one is removed.
 */
import type { Locator, Page } from '@playwright/test';
import { addButton } from '#e2e/add-button';
import { AGENCY, choose, HOUSE, openDeal, stored } from '#e2e/deals/deal-page-steps';
import { expect, signIn, test } from '#e2e/product';
import { dealRecords } from '#local/deals/deal-records';

/** Presses the controls and types into the last one while the page is busy, so that all events wait. */
async function enterWhileBusy(page: Page, controls: Locator[], text: string): Promise<void> {
  // Wait until the form stands still.
  for (const control of controls) await control.click({ trial: true });
  // The positions are read before the page is blocked, because the page has to answer for them.
  // Every press goes to where its control stood then, even if an earlier press moves it.
  const boxes = await Promise.all(controls.map((control) => control.boundingBox()));
  // Playwright's own `click` would first wait for answers from the page. Raw protocol events need
  // only coordinates, so they can queue up behind the blocked script.
  const input = await page.context().newCDPSession(page);
  // The blocking script isn't awaited here. Its promise joins those of the events, since waiting
  // for it now would end the busy time before any input is sent.
  const events: Promise<unknown>[] = [
    page.evaluate(() => {
      // An empty loop is needed: a timer or a promise would let the page handle events in the
      // meantime.
      const end = performance.now() + 2000;
      while (performance.now() < end);
    }),
  ];
  // This lets the loop start first. Of its 2000 ms, about 1700 remain for queuing the input.
  await page.waitForTimeout(300);
  for (const box of boxes) {
    const { x, y, width, height } = box!;
    const press = { x: x + width / 2, y: y + height / 2, button: 'left', clickCount: 1 } as const;
    for (const type of ['mousePressed', 'mouseReleased'] as const)
      events.push(input.send('Input.dispatchMouseEvent', { type, ...press }));
  }
  // Keys go to whatever has the focus when they are handled, so the press on the last control must
  // have focused it by then. An empty text sends no keys.
  for (const key of text) events.push(input.send('Input.dispatchKeyEvent', { type: 'keyDown', key, text: key }));
  await Promise.all(events);
}

interface Entries {
  name: string;
  address: string;
  /** Opens the form and returns controls of different parts. The last one is a text field. */
  open: (page: Page) => Promise<Locator[]>;
  text: string;
  path: string;
  /**
   * The part of the request's body that must match. Further properties in the body are ignored.
   */
  sent: Record<string, unknown>;
}

const forms: Entries[] = [
  {
    name: 'a deal',
    address: 'deals',
    open: async (page) => {
      const form = page.locator('deal-form');
      await page.getByRole('button', { name: 'Novo negócio' }).click();
      await form.getByRole('combobox', { name: 'Contato' }).fill('Helena Prado');
      await page.getByRole('option', { name: 'Helena Prado' }).click();
      return [form.getByText('Alugar', { exact: true }), form.getByLabel('Valor *')];
    },
    text: '3500',
    path: '/deals',
    sent: { deal: { interest: 'rent', value: 3500 } },
  },
  {
    name: 'an appointment',
    address: 'calendar',
    open: async (page) => {
      const form = page.locator('calendar-item-form');
      await addButton(page).click();
      await page.getByRole('menuitem', { name: 'Visita' }).click();
      return [form.getByRole('switch', { name: 'Dia inteiro' }), form.getByLabel('Adicionar observação')];
    },
    text: 'Chaves',
    path: '/calendar-items',
    sent: { calendar_item: { all_day: true, description: 'Chaves' } },
  },
  {
    name: 'the cash book',
    address: 'financial/transactions',
    open: async (page) => {
      const form = page.locator('transaction-form');
      await addButton(page).click();
      await page.getByRole('menuitem', { name: 'Receita' }).click();
      await form.getByLabel('Descrição').fill('Reforma');
      return [form.getByText('Parcelada', { exact: true }), form.getByLabel('Valor')];
    },
    text: '3500',
    path: '/transactions',
    sent: { repeat_type: 'installment', value: 3500 },
  },
  {
    name: 'the site',
    address: 'site/layout',
    open: async (page) => {
      const section = page.locator('card-section').last();
      await section.getByRole('button', { expanded: false }).click();
      // Each of several presses counts.
      const shown = section.getByRole('switch').first();
      // An odd number of presses leaves a switch in the opposite state. If it starts on, it goes
      // off, on, off, and a single lost press would leave it on, against the `active: false`
      // below.
      return [shown, shown, shown, section.getByLabel('Nome da seção')];
    },
    text: ' hoje',
    path: '/site-configuration',
    sent: {
      sections: expect.arrayContaining([
        expect.objectContaining({ active: false, name: expect.stringMatching(/ hoje/) }),
      ]),
    },
  },
];

for (const { name, address, open, text, path, sent } of forms)
  test(`entries in two parts of a form are saved although the page was busy: ${name}`, async ({ page, product }) => {
    await signIn(page, product);
    await page.locator('home-page').waitFor();
    await page.goto(`${product.address}/#/${address}`);
    await enterWhileBusy(page, await open(page), text);
    // The wait starts before the click and is awaited after it. Otherwise the request could be
    // gone before anyone listens.
    const saved = page.waitForRequest((request) => request.method() === 'POST' && request.url().endsWith(path));
    await page.getByRole('button', { name: 'Salvar', exact: true }).click();
    expect((await saved).postDataJSON()).toMatchObject(sent);
  });

test('each click removes the entry that it was aimed at, although the page was busy', async ({ page, product }) => {
  const deal = stored(product, HOUSE);
  // Each entry gets its own `db_id` and a single neighborhood, so its text tells which entries are
  // left.
  const profile = ['Moema', 'Perdizes', 'Pinheiros', 'Sumaré'].map((name, i) => ({
    ...deal.profile[0]!,
    db_id: i + 1,
    neighborhoods: [name],
  }));
  dealRecords(product.services).update(AGENCY, deal.db_id, { profile });
  await openDeal(page, product, HOUSE);
  await choose(page, 'Editar');
  const entries = page.locator('deal-form-profile .entry');
  const remove = entries.getByRole('button', { name: 'Remover' });
  await expect(remove).toHaveCount(4);
  // Both places are measured while four entries stand there, so Moema and Perdizes must go. If the
  // list closed up before the second press was matched to a button, Pinheiros could be removed
  // instead of Perdizes.
  await enterWhileBusy(page, [remove.nth(0), remove.nth(1)], '');
  await expect(entries).toHaveText([/Pinheiros/, /Sumaré/]);
});
