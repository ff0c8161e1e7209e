/*
 * Tests the form that creates and edits contacts: what it checks, what it keeps after failures,
 * and what reaches the store. Small helpers open the form, fill it to a known state and save it,
 * each building on the one before. Failures are made by routes that drop a request, drop only its
 * reply or report an ended session. Most results are read from the contact records after the form
 * has closed, since its closing is the sign of an accepted save.
 */
import type { Locator, Page } from '@playwright/test';
import { addButton } from '#e2e/add-button';
import { contactRecords, type StoredContact } from '#local/contacts/contact-records';
import { expect, PASSWORD, type Product, signIn, test } from '#e2e/product';
import { editOpened } from './edit-opened.ts';

/**
 * A plain string must match the whole name. Patterns are for section buttons, of which only the
 * start of the name is given.
 */
const button = (page: Page | Locator, name: string | RegExp): Locator =>
  page.getByRole('button', { name, exact: typeof name === 'string' });
/**
 * Exact matching matters: a loose match ignores case and accepts parts, so 'Nome *' would also
 * find 'Sobrenome *'.
 */
const field = (page: Page | Locator, name: string): Locator => page.getByRole('textbox', { name, exact: true });

/**
 * Gives undefined if no contact has exactly this full name.
 */
function stored(product: Product, name: string): StoredContact | undefined {
  return contactRecords(product.services)
    .all('serra-azul')
    .find((contact) => contact.name === name);
}

async function choose(page: Page, list: string, option: string | RegExp): Promise<void> {
  // The same label can occur several times, for example once for each payment key. The last one
  // belongs to the entry added most recently.
  await page.getByLabel(list, { exact: true }).last().click();
  await page.getByRole('option', { name: option }).click();
}

async function openNewPerson(page: Page, product: Product): Promise<void> {
  await signIn(page, product);
  await page.locator('#menu-contacts').click();
  await addButton(page).click();
  await page.getByRole('menuitem', { name: 'Pessoa' }).click();
}

/**
 * A refused or failed save leaves the form open, so its disappearance tells that the save went
 * through. Use this only where success is expected.
 */
async function saved(page: Page): Promise<void> {
  await button(page, 'Salvar').click();
  await expect(page.locator('contact-fields')).toHaveCount(0);
}

test('the form keeps its input if a save fails or another contact has the phone', async ({ page, product }) => {
  await openNewPerson(page, product);
  // Saving an incomplete form focuses the first mistake.
  await button(page, 'Salvar').click();
  await expect(page.getByText('3 campos precisam de atenção').first()).toBeVisible();
  // The text below is typed on the keyboard without a click, so it reaches this field only if the
  // form has put the focus there.
  await expect(field(page, 'Nome *')).toBeFocused();
  await page.keyboard.type('Nina');
  await field(page, 'Sobrenome *').fill('Serrano');
  await page.getByText('Feminino').click();

  // Helena has this phone. Her form opens above this one, which keeps its values.
  await field(page, 'Telefone').fill('11984221706');
  // Filling this field also takes the focus away from the phone, and leaving the phone field
  // starts the search for a contact that has the number.
  await field(page, 'E-mail').fill('nina@correio.exemplo');
  await expect(page.getByText('Helena Prado já tem este telefone').first()).toBeVisible();
  await button(page, 'Abrir').click();
  await expect(page.getByRole('heading', { name: 'Helena Prado' }).last()).toBeVisible();
  // Closes the upper form alone. The steps below go on with the values typed in the first one.
  await page.keyboard.press('Escape');
  // The agency refuses repeated phones.
  await button(page, 'Salvar').click();
  await expect(page.getByText('Este telefone já é de outro contato').first()).toBeVisible();
  await field(page, 'Telefone').fill('11970001234');
  // The warning belongs to the old number and must go once the number changes.
  await expect(page.getByText('já tem este telefone')).toHaveCount(0);

  // An aborted request looks to the page like a lost connection, not like a refusal by the server.
  await page.route('**/v1/persons', (route) => route.abort());
  await button(page, 'Salvar').click();
  await expect(page.getByText('A pessoa não foi salva').first()).toBeVisible();
  // The route must go before the second try, which sends the same request and has to arrive.
  await page.unroute('**/v1/persons');
  await saved(page);
  // The phone is stored formatted and with a country code: 11970001234 becomes (11) 97000-1234
  // with +55. Arrays must match in length too, so one more phone or tag would fail.
  expect(stored(product, 'Nina Serrano')).toMatchObject({
    manager: 'ana-martins',
    tags: ['contact'],
    values: {
      gender: 'Feminino',
      phone: [{ country_code: '+55', number: '(11) 97000-1234' }],
      email: ['nina@correio.exemplo'],
      social_network: [],
    },
  });
});

/**
 * Fills the three required fields and leaves the form open and unsaved, so a test can add the
 * fields it is about.
 */
async function nameNewPerson(page: Page, product: Product, firstname: string): Promise<void> {
  await openNewPerson(page, product);
  await field(page, 'Nome *').fill(firstname);
  await field(page, 'Sobrenome *').fill('Quintão');
  await page.getByText('Feminino').click();
}

test('a person has fields of every kind', async ({ page, product }) => {
  await nameNewPerson(page, product, 'Iara');
  await button(page, /^Dados pessoais/).click();
  // Opening a section moves the focus to its first field, which the typing below depends on.
  await expect(field(page, 'CPF')).toBeFocused();
  await page.keyboard.type('11144477735');
  // The digits are day, month and year: 17051990 is stored as 1990-05-17.
  await field(page, 'Data de nascimento').fill('17051990');
  // The comma is the decimal sign, so 12500,5 must be stored as the number 12500.5, not as text.
  await field(page, 'Renda mensal').fill('12500,5');
  await page.getByText('Comprar').click();
  await page.getByText('Alugar').click();
  await choose(page, 'Tem animais de estimação', 'Sim');
  await button(page, /^Endereço/).click();
  const address = page.getByRole('combobox', { name: 'Buscar endereço' });
  // The suggestions come later, and the first Enter must not save the form.
  const { promise: pressed, resolve: goOn } = Promise.withResolvers<void>();
  // Holds the search for addresses until the promise is resolved. This makes sure that the first
  // Enter comes while there are no suggestions.
  await page.route('**/places?*', (route) => pressed.then(() => route.continue()));
  await address.fill('capote 43');
  await address.press('Enter');
  // Lets the held request go on, now that Enter has been pressed without effect.
  goOn();
  await expect(page.getByRole('option', { name: 'Rua Capote Valente, 43' })).toBeVisible();
  // With suggestions shown, the same key chooses one. The district, city and postal code are then
  // filled from it.
  await address.press('Enter');
  await expect(field(page, 'Bairro')).toHaveValue('Pinheiros');
  await saved(page);
  expect(stored(product, 'Iara Quintão')!.values).toMatchObject({
    cpf: '111.444.777-35',
    birthday: '1990-05-17',
    monthly_income: 12500.5,
    interesses: ['Comprar', 'Alugar'],
    tem_pets: 'Sim',
    address: 'Rua Capote Valente, 43',
    city: 'São Paulo',
    zipcode: '05409-002',
  });
});

test('payment keys are filled from the form, and a new tag can be chosen', async ({ page, product }) => {
  await nameNewPerson(page, product, 'Jandira');
  await field(page, 'E-mail').fill('jandira@correio.exemplo');
  await button(page, /^Dados pessoais/).click();
  await field(page, 'CPF').fill('11144477735');
  // Repeated keys can't be saved.
  for (const _ of [1, 2]) await button(page, /^Chaves Pix/).click();
  // Each click on the section button adds one key, so there are two now.
  await expect(field(page, 'Chave')).toHaveCount(2);
  // This changes the second key, because choose takes the last list. The first key already holds
  // the document number, so both become equal and the save is refused.
  await choose(page, 'Tipo de chave', 'CPF ou CNPJ');
  await button(page, 'Salvar').click();
  await expect(page.getByText('Esta chave já está na lista').first()).toBeVisible();
  await choose(page, 'Tipo de chave', 'E-mail');
  // Replaces the value of the second key, which ends the repetition.
  await field(page, 'Chave').last().fill('jandira@correio.exemplo');

  await choose(page, 'Tags', 'Nova tag');
  // Limited to the dialog, as the form behind it has name fields too.
  await field(page.getByRole('dialog', { name: 'Nova tag' }), 'Nome').fill('VIP');
  // This tag exists already, so the dialog must stay open with a message. The next name is typed
  // into the same dialog.
  await page.keyboard.press('Enter');
  await expect(page.getByText('Esta tag já existe').first()).toBeVisible();
  await field(page.getByRole('dialog', { name: 'Nova tag' }), 'Nome').fill('Colecionadora');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('dialog', { name: 'Nova tag' })).toHaveCount(0);
  // The new tag is chosen from the list like the existing ones.
  await choose(page, 'Tags', 'Colecionadora');

  await saved(page);
  // The order counts: the document number was first and is the default, the e-mail address second
  // and is not.
  expect(stored(product, 'Jandira Quintão')).toMatchObject({
    tags: ['contact', 'Colecionadora'],
    pix: [
      { pix_key: '111.444.777-35', default: true },
      { pix_key: 'jandira@correio.exemplo', default: false },
    ],
  });
});

test('accounts and links are added once, however often the contact is edited', async ({ page, product }) => {
  // A function, not a value: each call reads the records again, so the state before and after can
  // be compared.
  const accounts = (): string[] => stored(product, 'Helena Prado')!.bank_data.map((account) => account.agency);
  const before = accounts();
  const edit = (): Promise<void> => editOpened(page);
  await signIn(page, product);
  await page.locator('#menu-contacts').click();
  await page.getByRole('row').filter({ hasText: 'Helena Prado' }).click();
  await edit();

  await button(page, /^Relacionamentos/).click();
  // Types key by key, as a user would, so the field reacts to each letter.
  await page.getByLabel('Contato *').pressSequentially('Zuleica Abranches');
  await page.getByRole('option', { name: 'Criar um contato' }).click();
  const quick = page.locator('create-contact-popover');
  // The typed text is split: its last word is already in the field for the last name.
  await expect(field(quick, 'Sobrenome *')).toHaveValue('Abranches');
  // Only the first request fails. The second click on the same button must then work without
  // typing the name again.
  await page.route('**/v1/persons', (route) => route.abort(), { times: 1 });
  await button(quick, 'Criar').click();
  await expect(quick.getByRole('alert')).toBeVisible();
  await button(quick, 'Criar').click();
  await choose(page, 'Relacionamento', 'Amigo(a)');
  // The linked contact is stored at once, before the form around it has been saved.
  expect(stored(product, 'Zuleica Abranches')!.manager).toBe('ana-martins');

  await button(page, /^Contas bancárias/).click();
  // Typed without a click, so the new account's bank field must have the focus after the section
  // was opened.
  await page.keyboard.type('341');
  await page.getByRole('option', { name: 'Itaú' }).click();
  await field(page, 'Agência *').last().fill('0123');
  await field(page, 'Conta *').last().fill('4567-8');
  await saved(page);
  await edit();
  // The last account is the one added in the first edit. It gets another branch number: 0123
  // becomes 0999.
  await field(page, 'Agência *').last().fill('0999');
  await saved(page);
  // Compares the complete list. If the second save added the account again instead of changing it,
  // there would be one entry too many.
  expect(accounts()).toEqual([...before, '0999']);

  await edit();
  // An array asks for exactly as many elements as it has entries, so a link saved twice would
  // fail.
  await expect(page.locator('.link-item-list')).toHaveText([/Zuleica Abranches/]);
});

// The form is opened with old data, the records change behind it, and then it is saved. Only the
// fields the user touched may be written; the rest must keep the newer state.
test('an edit keeps the changes of another user', async ({ page, product }) => {
  const records = contactRecords(product.services);
  const { db_id, values } = stored(product, 'Helena Prado')!;
  // The accounts are alike except for their ids and numbers, so a merge has to tell them apart by
  // these.
  const [account, other] = ['1', '2'].map((id) => ({
    ...{ id, bank_id: 341, bank_name: 'Itaú', agency: '1', account: id, account_type: 'checking_account' as const },
    notes: '',
  }));
  records.update('serra-azul', db_id, { bank_data: [account!, other!] });
  await signIn(page, product);
  await page.locator('#menu-contacts').click();
  await page.getByRole('row').filter({ hasText: 'Helena Prado' }).click();
  await editOpened(page);
  // The form must have loaded before the records change. Otherwise it would start from the new
  // state, and the test would prove nothing.
  await expect(field(page, 'Nome *')).toHaveValue('Helena');
  const phone = [{ country_code: '+55', alpha2Code: 'br', number: '(11) 97000-4321', type: '' }];
  // Stands for the other user: writes to the records directly while the form is open. The second
  // account gets branch 22, the first stays as it was.
  records.update('serra-azul', db_id, {
    ...{ private: true, tags: ['contact', 'Investidor'], values: { ...values, phone } },
    bank_data: [account!, { ...other!, agency: '22' }],
  });
  await field(page, 'Sobrenome *').fill('Prado Lima');
  // The user edits the other account of the same list, so a merge of whole lists would lose one of
  // the two changes.
  await field(page, 'Agência *').first().fill('11');
  await saved(page);
  // Branch 11 comes from the form and branch 22 from the other user, in the original order.
  expect(stored(product, 'Helena Prado Lima')).toMatchObject({
    private: true,
    tags: ['contact', 'Investidor'],
    values: { ...values, phone },
    bank_data: [{ agency: '11' }, { agency: '22' }],
  });
});

test('the form asks before unsaved changes are lost, however the user leaves', async ({ page, product }) => {
  await openNewPerson(page, product);
  await field(page, 'Nome *').fill('Quitéria');
  // These are functions, so that each way of leaving is tried only when the loop calls it.
  const ways = [() => page.keyboard.press('Escape'), () => button(page, 'Fechar').click(), () => page.goBack()];
  for (const leave of ways) {
    await leave();
    // Each way must raise the question, and the form must be open again after the answer, or the
    // next round would have nothing to leave.
    await button(page, 'Continuar editando').click();
    await expect(field(page, 'Nome *')).toHaveValue('Quitéria');
  }
  await button(page, 'Fechar').click();
  await button(page, 'Descartar').click();
  await expect(page.locator('contact-fields')).toHaveCount(0);
});

async function typeNewPerson(page: Page, product: Product): Promise<void> {
  await openNewPerson(page, product);
  await field(page, 'Nome *').fill('Olívia');
  await field(page, 'Sobrenome *').fill('Quental');
  await page.getByText('Feminino').click();
}

// Each pair holds the last name used for the second save and how often the notice about the first
// attempt is expected. Only a changed name brings the notice.
for (const [lastname, told] of [
  ['Quental', 0],
  ['Quental Reis', 1],
] as const) {
  test(`a lost reply creates no second person, saved again as ${lastname}`, async ({ page, product }) => {
    await typeNewPerson(page, product);
    // The request is really sent and the person is stored, then the reply is dropped. The page
    // can't tell this from a save that never arrived. It happens once, so the second save gets its
    // answer.
    await page.route('**/v1/persons', (route) => route.fetch().then(() => route.abort()), { times: 1 });
    await button(page, 'Salvar').click();
    await expect(page.getByText('A pessoa não foi salva').first()).toBeVisible();
    // In the first case this is the same name again, so both saves hold the same input.
    await field(page, 'Sobrenome *').fill(lastname);
    await saved(page);
    // Exact, and the same for both cases: even after the longer name was typed, the person from
    // the first attempt is shown.
    await expect(page.getByRole('heading', { name: 'Olívia Quental', exact: true })).toBeVisible();
    await expect(page.getByText('A primeira tentativa já tinha sido salva')).toHaveCount(told);
    const all = contactRecords(product.services).all('serra-azul');
    // Both names start with the shorter one, so a second person would be counted under either
    // name.
    expect(all.filter(({ name }) => name.startsWith('Olívia Quental'))).toHaveLength(1);
  });
}

/**
 * The reply to a request whose session is over. It is shared by the renewal and by the request
 * under test.
 */
const ENDED = { status: 401, json: { message: 'session-ended' } };

for (const [asked, path] of [
  ['the save', '**/v1/persons'],
  ['the search for a known phone', '**/v1/contacts/exists*'],
] as const) {
  test(`the form keeps its input if ${asked} finds that the sign-in has ended`, async ({ page, product }) => {
    await typeNewPerson(page, product);
    // The renewal has to fail as well. Otherwise the page could get a new session and carry on
    // without asking.
    await page.route('**/identity/renew', (route) => route.fulfill(ENDED));
    await page.route(path, (route) => route.fulfill(ENDED));
    await field(page, 'Telefone').fill('11970001234');
    // The search starts when the phone field is left, for which Tab is enough. The save needs its
    // button.
    await (asked === 'the save' ? button(page, 'Salvar').click() : page.keyboard.press('Tab'));
    const question = page.getByRole('dialog').filter({ hasText: 'Sua sessão terminou' });
    await expect(question).toBeVisible();
    // Removed before the password is sent, so that the sign-in and all later requests reach the
    // server again.
    await page.unrouteAll();
    await question.getByRole('textbox', { name: 'Senha' }).fill(PASSWORD);
    await page.keyboard.press('Enter');
    await expect(question).toHaveCount(0);
    // Signing in doesn't end the test by itself: the form is saved here in both cases, with the
    // values typed before the session ended.
    await button(page, 'Salvar').click();
    await expect(page.locator('contact-fields')).toHaveCount(0);
    expect(stored(product, 'Olívia Quental')).toBeDefined();
  });
}

// The two names lie near opposite ends of the alphabet, so the new rows belong in distant parts of
// the list.
for (const firstname of ['Abel', 'Zulmira']) {
  test(`the new contact ${firstname} is visible in the list, however far it was scrolled`, async ({
    page,
    product,
  }) => {
    await typeNewPerson(page, product);
    // Replaces the first name that the helper typed. The last name stays and is used to find the
    // row.
    await field(page, 'Nome *').fill(firstname);
    await saved(page);
    const row = page.locator('contact-row', { hasText: `${firstname} Quental` });
    await expect(row).toBeInViewport();
    await expect(row).toHaveCount(1);
  });
}
