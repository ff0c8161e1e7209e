/*
 * Tests the contact list beside an open contact: search, filter, scrolling, bulk actions, links
 * and the badge for leads. The helpers tell three places apart, namely normal rows, search results
 * and the heading of the opened contact, because one name can be in all of them. Rows that must
 * keep their place are followed by their data-key and measured with top. Slow replies are made
 * with routes, and other people's changes by writing to the records.
 */
import type { Locator, Page } from '@playwright/test';
import { contactRecords } from '#local/contacts/contact-records';
import { notify } from '#local/notifications/notifications';
import { expect, type Product, signIn, test } from '#e2e/product';
import { editOpened } from './edit-opened.ts';

const AGENCY = 'serra-azul';
const rows = (page: Page): Locator => page.getByRole('row');
const row = (page: Page, name: string): Locator => rows(page).filter({ hasText: name });
/**
 * Looks only in the grid of search results, while row looks in the whole page.
 */
const found = (page: Page, name: string): Locator =>
  page.getByRole('grid', { name: 'Buscar' }).getByRole('row').filter({ hasText: name });
const search = (page: Page): Locator => page.getByRole('searchbox', { name: 'Buscar' });
const button = (page: Page, name: string): Locator => page.getByRole('button', { name, exact: true });
const open = (page: Page, name: string): Locator => page.locator('contact-pane').getByRole('heading', { name });
/**
 * Rounded, so that fractions of a pixel don't make two equal positions differ.
 */
const top = async (locator: Locator): Promise<number> => Math.round((await locator.boundingBox())!.y);

async function openContacts(page: Page, product: Product, who?: string): Promise<void> {
  await signIn(page, product, who);
  await page.locator('#menu-contacts').click();
  await expect(rows(page).first()).toBeVisible();
}

async function scrollTo(page: Page, distance: number): Promise<void> {
  // The distance is passed as an argument, because the function runs in the browser and can't see
  // the variables of the test.
  await page.getByRole('grid').evaluate((list, to) => (list.parentElement!.scrollTop = to), distance);
}

test('a broker finds a person by name, phone, document and e-mail address', async ({ page, product }) => {
  await openContacts(page, product);
  // All five must find the same person: part of the name, start of the e-mail address, start of
  // the document number, phone with country code, and phone without its ninth digit (8422-1706 for
  // 98422-1706).
  for (const typed of ['prado', 'Helena.Prado@', '529982', '+55 11 984221706', '11 8422-1706']) {
    await search(page).fill(typed);
    // The typed text is given as the message, so a failure tells which of the five searches it
    // was.
    await expect(found(page, 'Helena Prado'), typed).toBeVisible();
    await search(page).fill('');
  }

  // The head counts what the search has found.
  await search(page).pressSequentially('helena prado');
  await expect(found(page, 'Helena Prado')).toBeVisible();
  await expect(page.locator('list-head .count')).toHaveText('1');
  await page.keyboard.press('Enter');
  await expect(open(page, 'Helena Prado')).toBeVisible();
  await search(page).fill('ninguém assim');
  await expect(page.getByText('Nenhum resultado')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(search(page)).toHaveValue('');
  // Escape has to bring back the whole list, not only empty the box. A sixth row shows that.
  await expect(rows(page).nth(5)).toBeVisible();
});

test('an edit beside the list updates the row in place', async ({ page, product }) => {
  await openContacts(page, product);
  await button(page, 'Filtrar').click();
  await page.getByText('Clientes', { exact: true }).click();
  await button(page, 'Aplicar').click();
  await expect(page.getByText('Clique para limpar o filtro')).toBeVisible();
  // Kept for the end: deleting one contact must lower this number by one while the filter stays
  // on.
  const filtered = await page.getByRole('grid').getAttribute('aria-rowcount');
  await scrollTo(page, 700);
  await page.waitForTimeout(300);
  // The row is followed by its key from here on, since the index of a row changes as the list
  // scrolls.
  const key = await rows(page).nth(18).getAttribute('data-key');
  const same = page.locator(`[data-key="${key}"]`);
  await same.scrollIntoViewIfNeeded();
  const before = await top(same);

  await same.click();
  await editOpened(page);
  await page.getByLabel('Sobrenome').fill('Zambelli Corrigido');
  await button(page, 'Salvar').click();
  await expect(same).toContainText('Zambelli Corrigido');
  // Compared directly, without a poll: at the time the new name is shown, the row must not have
  // moved.
  expect(await top(same)).toBe(before);

  const next = page.locator(`[data-key="${key}"] + [data-key]`);
  // Read before the deletion. Afterwards the selector has no row to start from and would match
  // nothing.
  const nextKey = await next.getAttribute('data-key');
  await page.locator('contact-pane').getByRole('button', { name: 'Ações' }).click();
  await page.getByRole('menuitem', { name: 'Excluir' }).click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Excluir' }).click();
  await expect(same).toHaveCount(0);
  await expect(page.getByText('Escolha um contato')).toBeVisible();
  // The next row must move up to exactly where the deleted one was, so the list has kept its
  // scroll position.
  await expect.poll(() => top(page.locator(`[data-key="${nextKey}"]`))).toBe(before);
  // The attribute is text, hence the way through a number and back.
  await expect(page.getByRole('grid')).toHaveAttribute('aria-rowcount', String(Number(filtered) - 1));
});

test('a bulk action names the contacts for which it failed, and ends the selection', async ({ page, product }) => {
  const records = contactRecords(product.services);
  const add = (name: string, linked_to_lease = false): void => {
    // An existing person serves as the pattern, so the new one has all the fields a record needs.
    const [sample] = records.all(AGENCY, { type: 'person' });
    // The id and the code are taken out, because the copy must not share them with its pattern.
    // The one bank account carries the flag that blocks a deletion.
    const {
      db_id: _,
      code: __,
      ...person
    } = { ...sample!, name, favorite: false, values: {}, bank_data: [{ linked_to_lease }] as never };
    records.insert(AGENCY, person);
  };
  const names = ['Abaeté Um', 'Abaeté Dois', 'Abaeté Três', 'Abaeté Quatro', 'Abaeté Cinco'];
  names.forEach((name) => add(name, name === 'Abaeté Dois'));
  await openContacts(page, product);
  // In alphabetical order Cinco comes first and Um last, so the range from one to the other takes
  // in all five, although they were inserted differently.
  await row(page, 'Abaeté Cinco').click({ modifiers: ['ControlOrMeta'] });
  await row(page, 'Abaeté Um').click({ modifiers: ['Shift'] });
  // Matches part of the text, so the total only has to begin with this digit.
  await expect(page.getByText('5 de 3')).toBeVisible();
  const act = async (name: string): Promise<void> => {
    await page.locator('bulk-actions').getByRole('button', { name: 'Ações' }).click();
    await page.getByRole('menuitem', { name }).click();
  };
  await act('Excluir');
  await expect(page.getByRole('alertdialog')).toContainText('Tem certeza disso?');
  await page.getByRole('alertdialog').getByRole('button', { name: 'Excluir' }).click();

  // Five were selected and the one with a lease is refused, which leaves four deleted. The dialog
  // then names the fifth and the reason.
  await expect(page.getByText('Excluídos: 4')).toBeVisible();
  await expect(page.getByRole('dialog')).toContainText('Abaeté Dois');
  await expect(page.getByRole('dialog')).toContainText('Há um aluguel ligado a este contato');
  await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click();
  await expect(row(page, 'Abaeté')).toHaveCount(1);
  // The selection ends even though one contact failed, so the next action has to select it again.
  await expect(page.locator('bulk-actions')).toHaveCount(0);

  await row(page, 'Abaeté').click({ modifiers: ['ControlOrMeta'] });
  await act('Inativar');
  await page.getByRole('alertdialog').getByRole('button', { name: 'Inativar' }).click();
  await expect(page.getByText('Inativados: 1')).toBeVisible();
  // The list holds active contacts, so an inactive one leaves it without being deleted.
  await expect(row(page, 'Abaeté')).toHaveCount(0);
});

test('a letter with two pages has one heading, and a link opens its contact in a new window', async ({
  page,
  product,
}) => {
  await openContacts(page, product);
  const letters = new Set<string>();
  // Fifteen steps from 0 to 5600, close enough together to read the headings of one stretch after
  // another.
  for (let distance = 0; distance < 6000; distance += 400) {
    await scrollTo(page, distance);
    await page.waitForTimeout(60);
    // Headings longer than one character aren't letters and are left out.
    const shown = (await page.locator('long-list .heading').allInnerTexts()).filter((text) => text.length === 1);
    // A letter drawn twice at the same time would make the set smaller than the list.
    expect(new Set(shown).size).toBe(shown.length);
    shown.forEach((letter) => letters.add(letter));
  }
  // A set keeps the order of insertion, which here is the order met while scrolling down. It must
  // equal the alphabetical order.
  expect([...letters]).toEqual([...letters].sort());

  // The eighth organization by name. The link is built from its code, not from its database id.
  const { code, name } = contactRecords(product.services).all(AGENCY, { type: 'organization' }, ['name'])[7]!;
  await page.goto('about:blank');
  await page.goto(`${product.address}/#/contacts/organization-${code}`);
  await expect(open(page, name)).toBeVisible();
  await expect(rows(page).first()).toBeVisible();
});

test("a late reply doesn't replace a newer choice", async ({ page, product }) => {
  await openContacts(page, product);
  let late: (() => void) | undefined;
  // Holds just the search for the first name. The second search passes without delay and so
  // overtakes it.
  await page.route(/contacts\/search.*helena/, async (route) => {
    await new Promise<void>((go) => (late = go));
    // The page may have cancelled the old request by now, and continuing it would then throw. That
    // is a fine outcome here, so the error is dropped.
    await route.continue().catch(() => undefined);
  });
  await search(page).fill('helena');
  // Set only when the request has reached the handler. Typing on earlier could mean that the first
  // search was never sent.
  await expect.poll(() => late).toBeDefined();
  await search(page).fill('otávio');
  await expect(found(page, 'Otávio').first()).toBeVisible();
  late!();
  // An absent row would pass the check below at once. The pause gives the late reply time to do
  // harm first.
  await page.waitForTimeout(300);
  await expect(found(page, 'Helena')).toHaveCount(0);
});

test('leads have their own page, and its badge follows new leads', async ({ page, product }) => {
  await signIn(page, product);
  const entry = page.locator('#menu-leads');
  // Waits for a digit, since an entry without its badge would be read as 0 below.
  await expect(entry).toContainText(/\d/);
  const before = Number((await entry.innerText()).replace(/\D/g, ''));
  const records = contactRecords(product.services);
  const [sample] = records.all(AGENCY, { type: 'lead' });
  // Copies a lead without its id and code. The current time as its creation date should put it
  // first in the list.
  const {
    db_id: _,
    code: __,
    ...lead
  } = { ...sample!, name: 'Zuleica Recém-Chegada', review_pending: true, created_at: new Date().toISOString() };
  const { code } = records.insert(AGENCY, lead);
  // The record was written without the page knowing. The notification is what makes it update the
  // badge.
  notify(product.services, AGENCY, 'ana-martins', { type: 'system', title: 'Novo lead' });
  await expect(entry).toContainText(String(before + 1));

  await entry.click();
  await page.getByRole('heading', { name: 'Leads' }).getByRole('button').click();
  await page.getByRole('option', { name: /Pendentes/ }).click();
  // The s flag lets the dot match line breaks too, as the name and the date may be on separate
  // lines. Only the form of the date is checked, not its value.
  await expect(rows(page).first()).toContainText(/Zuleica Recém-Chegada.*\(\d\d\/\d\d\/\d{4} às \d\d:\d\dh\)/s);
  await rows(page).first().click();
  await expect(open(page, 'Zuleica Recém-Chegada')).toBeVisible();
  await expect(page).toHaveURL(new RegExp(`#/leads/${code}$`));

  await button(page, 'Lead revisado').click();
  await expect(entry).toContainText(String(before));
  // Reviewed leads leave the list of pending ones, but the opened lead must stay on the screen
  // beside it.
  await expect(row(page, 'Zuleica')).toHaveCount(0);
  await expect(open(page, 'Zuleica Recém-Chegada')).toBeVisible();
});

test('Enter opens the first result once it has come, unless the user types on', async ({ page, product }) => {
  // Delays each search by half a second, so that Enter is pressed before there is a result.
  // Afterwards fallback hands the request on unchanged.
  await page.route('**/v1/contacts/search*', async (route) => {
    await page.waitForTimeout(500);
    await route.fallback();
  });
  await openContacts(page, product);
  await search(page).fill('caio');
  await page.keyboard.press('Enter');
  // Typing on takes back the earlier Enter: the results for the longer text appear, yet no contact
  // is opened.
  await page.keyboard.type(' ferreira');
  await expect(found(page, 'Caio Ferreira')).toBeVisible();
  await expect(page.getByText('Escolha um contato')).toBeVisible();
  await search(page).fill('helena prado');
  await page.keyboard.press('Enter');
  // Here nothing is typed after Enter, so the first result opens by itself when the delayed reply
  // comes.
  await expect(open(page, 'Helena Prado')).toBeVisible();
});
