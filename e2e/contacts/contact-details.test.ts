/*
 * Tests the panel that shows one contact, through the page and against the stored records. Locator
 * helpers find the panel, a list row or a menu item, while stored reads the record behind the
 * screen, so a change can be checked on both sides. Records and links that a test needs are
 * written before the sign-in, and refused or hanging requests are made with page routes. Changes
 * that the page sends are polled in the store where the screen may be ahead of the save.
 */
import type { Locator, Page } from '@playwright/test';
import { contactLinks, contactRecords, type StoredContact } from '#local/contacts/contact-records';
import { expect, type Product, signIn, test } from '#e2e/product';

const AGENCY = 'serra-azul';
const details = (page: Page): Locator => page.locator('contact-frame');
const row = (page: Page, name: string): Locator =>
  page.locator('contact-list').getByRole('row').filter({ hasText: name });
/**
 * Searches the whole page, not just the panel. The name also matches as part of a longer one,
 * since exact isn't set.
 */
const action = (page: Page, name: string): Locator => page.getByRole('menuitem', { name });

const showData = (page: Page): Promise<void> => details(page).getByRole('tab', { name: 'Dados' }).click();

/**
 * Compares the full name, so after a rename the record is found by its new name only. The
 * exclamation mark changes just the type: a missing contact still gives undefined, and the
 * deletion test relies on that.
 */
function stored(product: Product, name: string): StoredContact {
  return contactRecords(product.services)
    .all(AGENCY, {})
    .find((contact) => contact.name === name)!;
}

/** Searches the contact and opens it. */
async function open(page: Page, list: 'contacts' | 'leads', name: string): Promise<Locator> {
  // The list is chosen by the id of its menu entry, so list must be one of the two words used in
  // those ids.
  await page.locator(`#menu-${list}`).click();
  // Wait for the page: until then the search box belongs to the other list.
  await expect(page.getByRole('heading', { level: 1, name: list === 'leads' ? 'Leads' : 'Contatos' })).toBeVisible();
  await page.getByRole('searchbox').fill(name);
  // Results are in a grid of their own, named Buscar. Limiting the click to it keeps a row of the
  // normal list with the same name from matching.
  await page.getByRole('grid', { name: 'Buscar' }).getByRole('row').filter({ hasText: name }).click();
  // A second call may find the panel still showing the previous contact. Waiting for the new
  // heading makes sure that the tab is chosen for the right one.
  await expect(details(page).getByRole('heading', { name })).toBeVisible();
  await showData(page);
  // A locator is looked up again at each use. It stands for whatever the panel shows then, not for
  // the contact just opened.
  return details(page);
}

test('changes in the details are shown in the list, and refused ones are reverted', async ({ page, product }) => {
  await signIn(page, product);
  await page.locator('#menu-contacts').click();
  await row(page, 'Helena Prado').click();
  await showData(page);
  const helena = details(page);
  // This refuses each request under the path, whatever its method. It is therefore set after the
  // contact has been opened, and removed before the edit, which has to succeed.
  await page.route('**/v1/person/*', (route) => route.fulfill({ status: 400, json: { message: 'No' } }));
  const isPrivate = helena.getByRole('switch', { name: 'Privado' });
  await isPrivate.click();
  await expect(page.getByText('Não foi possível alterar esta pessoa')).toBeVisible();
  // Checked after the message has appeared. Before that, an unchecked switch could simply mean
  // that the click had not taken effect yet.
  await expect(isPrivate).not.toBeChecked();
  await page.unroute('**/v1/person/*');

  await helena.getByRole('button', { name: 'Ações' }).click();
  await action(page, 'Editar').click();
  await page.getByRole('dialog').getByLabel('Sobrenome').fill('Prado Leme');
  await page.getByRole('button', { name: 'Salvar' }).click();
  await expect(helena.getByRole('heading', { name: 'Helena Prado Leme' })).toBeVisible();
  await expect(row(page, 'Helena Prado Leme')).toBeVisible();

  const star = helena.getByRole('button', { name: 'Favorito' });
  await star.click();
  // One click must end at false, so the test needs a contact that starts as a favorite.
  await expect(star).toHaveAttribute('aria-pressed', 'false');
  await helena.getByRole('switch', { name: 'Inativo' }).check();
  // Polls because the page may show a new state before it is stored. The lookup uses the new last
  // name, so it also proves that the edit was saved.
  await expect.poll(() => stored(product, 'Helena Prado Leme')).toMatchObject({ favorite: false, active: false });
  // The list shows active contacts only.
  await expect(row(page, 'Helena Prado Leme')).toHaveCount(0);
});

test("a late reply doesn't replace a later choice", async ({ page, product }) => {
  await signIn(page, product);
  await page.locator('#menu-contacts').click();
  const slow = stored(product, 'Adriana Gonçalves');
  // The wait starts before the click and is awaited later. Started after the second choice, it
  // could miss the event.
  const cancelled = page.waitForEvent('requestfailed', (request) => request.url().endsWith(`/person/${slow.db_id}`));
  // The handler neither answers nor continues the request, so it hangs until the page itself
  // cancels it.
  await page.route(`**/v1/person/${slow.db_id}`, () => undefined);
  await row(page, slow.name).click();
  await expect(details(page).getByRole('heading', { name: slow.name })).toBeVisible();
  // The heading appears without the reply, but the star stays disabled as long as the full contact
  // hasn't come.
  await expect(details(page).getByRole('button', { name: 'Favorito' })).toBeDisabled();
  await row(page, 'Ipê Amarelo').click();
  // Resolves only if choosing another row ends the hanging request. If the page left it running,
  // the test would time out here.
  await cancelled;
  await showData(page);
  // The document number belongs to the second contact, so its data, and not only its heading, has
  // replaced the first.
  await expect(details(page).locator('personal-data')).toContainText('11.222.333/0001-81');

  // A linked contact opens above the current one.
  await details(page).getByRole('button', { name: 'Rogério Amaral Sócio' }).click();
  await expect(page.getByRole('heading', { name: 'Rogério Amaral' })).toBeVisible();
  // Going back closes the upper contact only, and the one below must still be there.
  await page.goBack();
  await expect(page.getByRole('heading', { name: 'Ipê Amarelo' })).toBeVisible();
});

test('a broker sees only allowed actions', async ({ page, product }) => {
  const [from, to] = [
    stored(product, 'Otávio Bittencourt').db_id,
    stored(product, 'Ipê Amarelo Participações Ltda.').db_id,
  ];
  // The link is written before the sign-in. It gives the broker's own contact a button that leads
  // to a contact with fewer rights, which the last part of the test needs.
  contactLinks(product.services).insert(AGENCY, { from, to, associate_type: 'partner' });
  await signIn(page, product, 'bruno');
  const others = await open(page, 'contacts', 'Ipê Amarelo');
  await expect(others.locator('contact-data')).toBeVisible();
  await expect(others.getByRole('button', { name: 'Favorito' })).toBeDisabled();
  // Switches are left out entirely here, while the star is shown but disabled. Both forms of
  // refusal are checked.
  await expect(others.getByRole('switch')).toHaveCount(0);

  const own = await open(page, 'contacts', 'Otávio Bittencourt');
  await expect(own.getByRole('button', { name: 'Favorito' })).toBeEnabled();
  await expect(own.getByRole('switch')).toHaveCount(2);
  await own.getByRole('button', { name: 'Ações', exact: true }).click();
  await expect(action(page, 'Editar')).toBeEnabled();
  await expect(action(page, 'Excluir')).toBeDisabled();
  // Closes the open menu before the next click goes to the panel.
  await page.keyboard.press('Escape');

  // The access level of a contact above doesn't apply to the one below.
  await own.getByRole('button', { name: 'Ipê Amarelo' }).click();
  await expect(page.getByRole('heading', { name: 'Ipê Amarelo' })).toBeVisible();
  await expect(details(page).getByRole('button', { name: 'Ações', exact: true })).toBeEnabled();
  await page.goBack();
  await expect(own.getByRole('heading', { name: 'Otávio Bittencourt' })).toBeVisible();
  // The star was disabled for the other contact, so being enabled after going back shows that the
  // rights belong to this contact again.
  await expect(own.getByRole('button', { name: 'Favorito' })).toBeEnabled();
});

test('a lead is reviewed and converted to a contact; a deleted one disappears from the list', async ({
  page,
  product,
}) => {
  await signIn(page, product);
  const camila = await open(page, 'leads', 'Camila Drummond');
  await camila.getByRole('button', { name: 'Lead revisado' }).click();
  await expect(camila.getByText('Este lead chegou pelo seu site')).toHaveCount(0);
  // The text can vanish before the change is stored, hence the poll.
  await expect.poll(() => stored(product, 'Camila Drummond').review_pending).toBe(false);

  await camila.getByRole('button', { name: 'Ações' }).click();
  await action(page, 'Passar para os contatos').click();
  // Set up before the click that sends the request, and awaited after it, so a quick request can't
  // be missed.
  const sent = page.waitForRequest((request) => request.method() === 'POST' && request.url().includes('/lead/'));
  await page.getByRole('alertdialog').getByRole('button', { name: 'Passar para os contatos' }).click();
  // Converting means sending the lead with a new type and new tags. The match ignores other
  // properties, but the tags must be exactly this one.
  expect((await sent).postDataJSON()).toMatchObject({ lead: { type: 'person', tags: ['contact'] } });
  await expect(page).toHaveURL(/#\/contacts\/person-/);

  // The lead to delete is picked from the records after the conversion, not by a fixed name. At
  // least one active lead must be left then.
  const { name } = contactRecords(product.services).all(AGENCY, { type: 'lead', active: true })[0]!;
  const other = await open(page, 'leads', name);
  await other.getByRole('button', { name: 'Ações' }).click();
  await action(page, 'Excluir').click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Excluir' }).click();
  await expect(row(page, name)).toHaveCount(0);
  // Read once, without a poll: when the row is gone, the record must be gone already.
  expect(stored(product, name)).toBeUndefined();
});

test('relationships are translated, except those typed by users', async ({ page, product }) => {
  const records = contactRecords(product.services);
  const [helena, other] = [stored(product, 'Helena Prado'), stored(product, 'Alice Lima')];
  // The contact gets a name that is also a field name in the records. It must be shown as typed,
  // although words of the program are translated.
  records.update(AGENCY, other.db_id, { name: 'private' });
  // The old values are spread first, so only the profession differs.
  records.update(AGENCY, helena.db_id, { values: { ...helena.values, profession: '<img src="x"> www.helena.com.br' } });
  const links = contactLinks(product.services);
  // One link starts at the opened contact and the other ends there. The direction decides the
  // wording: the first is shown as Procurador, the second as Parceiro de.
  links.insert(AGENCY, { from: helena.db_id, to: other.db_id, associate_type: 'attorney' });
  links.insert(AGENCY, {
    from: stored(product, 'Adriana Gonçalves').db_id,
    to: helena.db_id,
    associate_type: 'partner',
  });
  await signIn(page, product);
  const shown = await open(page, 'contacts', 'Helena Prado');
  await expect(shown.getByRole('button', { name: /private\s*Procurador/ })).toBeVisible();
  await expect(shown.getByRole('button', { name: /Parceiro de\s*Adriana/ })).toBeVisible();
  // The tag can be found as text only if it was escaped. Had it been parsed as markup, there would
  // be an image and no such text. The web address in the same value must still become a link.
  const typed = shown.locator('field-value', { hasText: '<img src="x">' });
  await expect(typed.getByRole('link', { name: 'www.helena.com.br' })).toBeVisible();
});
