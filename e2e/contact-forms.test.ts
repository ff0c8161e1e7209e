/*
 * Fills in the contact form the way a hurried user does, with early saves, doubles, a lost
 * connection and attempts to leave, and then compares the stored contact with what was typed. The
 * first test makes a new person, and the second edits an existing one several times. Forms and
 * dialogs can lie on top of each other, so many locators take the last match, which is the one
 * added latest. Records are read after the form has closed, as that read doesn't wait.
 */
import type { Locator, Page } from '@playwright/test';
import { contactRecords, type StoredContact } from '#local/contacts/contact-records';
import { expect, type Product, signIn, test } from './product.ts';

/**
 * A string must match the whole name. A pattern is used for the sections, whose names may go on
 * after the title.
 */
const button = (page: Page | Locator, name: string | RegExp): Locator => page.getByRole('button', { name, exact: typeof name === 'string' });
const field = (page: Page | Locator, name: string): Locator => page.getByRole('textbox', { name, exact: true });
const form = (page: Page): Locator => page.locator('contact-fields').last();

/**
 * Gives the first contact with exactly this name, or undefined, in which case the callers' checks
 * fail.
 */
function stored(product: Product, name: string): StoredContact | undefined {
  return contactRecords(product.services)
    .all('serra-azul')
    .find((contact) => contact.name === name);
}

/**
 * Repeated parts, such as two keys, have lists with the same label. The last one belongs to the
 * part that was added latest.
 */
async function choose(page: Page, list: string, option: string | RegExp): Promise<void> {
  await page.getByLabel(list, { exact: true }).last().click();
  await page.getByRole('option', { name: option }).click();
}

test('a new person is saved with every kind of field, and nothing typed is lost on the way', async ({ page, product }) => {
  await signIn(page, product);
  await page.locator('#menu-contacts').click();
  await button(page, 'Adicionar').click();
  await page.getByRole('menuitem', { name: 'Pessoa' }).click();

  // Saving too early leads to the first mistake.
  await button(page, 'Salvar').click();
  await expect(page.getByText('3 campos precisam de atenção')).toBeVisible();
  await expect(field(page, 'Nome *')).toBeFocused();
  // Typing goes to the focused field, so this also proves that the user can go on without a click.
  await page.keyboard.type('Nina');
  await field(page, 'Sobrenome *').fill('Serrano');
  await page.getByText('Feminino').click();

  // Helena has this phone. Her form opens above, and this one stays as it was.
  await field(page, 'Telefone').fill('11984221706');
  // Filled in before the other form opens, so that there is more to lose. It is checked through
  // the stored record at the end.
  await field(page, 'E-mail').fill('nina@correio.exemplo');
  await expect(page.getByText('Helena Prado já tem este telefone')).toBeVisible();
  await button(page, 'Abrir').click();
  await expect(page.getByRole('heading', { name: 'Helena Prado' }).last()).toBeVisible();
  await page.keyboard.press('Escape');
  // With a number that nobody else has, the warning must go away by itself.
  await field(page, 'Telefone').fill('11970001234');
  await expect(page.getByText('já tem este telefone')).toHaveCount(0);

  await button(page, /^Dados pessoais/).click();
  await expect(field(page, 'CPF')).toBeFocused();
  // Opening the section puts the focus into its first field, so the digits land there. They are
  // stored as plain digits.
  await page.keyboard.type('11144477735');
  // Typed as day, month and year without separators: 17051990 is stored as 1990-05-17.
  await field(page, 'Data de nascimento').fill('17051990');
  // The comma is the decimal sign here: 12500,5 is stored as the number 12500.5.
  await field(page, 'Renda mensal').fill('12500,5');
  await page.getByText('Comprar').click();
  await page.getByText('Alugar').click();
  await choose(page, 'Tem animais de estimação', 'Sim');
  await button(page, /^Endereço/).click();
  // The keys are pressed one by one, as the suggestions come while the user types.
  await page.getByLabel('Buscar endereço').pressSequentially('capote 43');
  await page.getByRole('option', { name: 'Rua Capote Valente, 43' }).click();
  await expect(field(page, 'Bairro')).toHaveValue('Pinheiros');

  // Two keys that are the same aren't saved.
  for (const _ of [1, 2]) await button(page, /^Chaves Pix/).click();
  await button(page, 'Salvar').click();
  await expect(page.getByText('Esta chave já está na lista')).toBeVisible();
  // Both keys began as the same tax number. Changing the kind of the second one takes over the
  // e-mail typed further up, which makes the two differ.
  await choose(page, 'Tipo de chave', 'E-mail');
  await expect(field(page, 'Chave').last()).toHaveValue('nina@correio.exemplo');

  await button(page, /^Etiquetas/).click();
  await page.getByRole('option', { name: 'Nova etiqueta' }).click();
  await field(page.getByRole('dialog').last(), 'Nome *').fill('VIP');
  await page.keyboard.press('Enter');
  await expect(page.getByText('Esta etiqueta já existe')).toBeVisible();
  // The dialog has stayed open after the refused name, so a new name in the same field is enough.
  await field(page.getByRole('dialog').last(), 'Nome *').fill('Colecionadora');
  await page.keyboard.press('Enter');
  await page.getByRole('option', { name: 'Colecionadora' }).click();

  // The request is cut off as if the connection were lost. The route stays until it is removed
  // below, and the second save must then succeed with nothing typed again.
  await page.route('**/v1/persons', (route) => route.abort());
  await button(page, 'Salvar').click();
  await expect(page.getByText('A pessoa não foi salva')).toBeVisible();
  await page.unroute('**/v1/persons');
  await button(page, 'Salvar').click();
  await expect(page.locator('contact-fields')).toHaveCount(0);
  // Fields not named here are ignored, but lists must match in length, so a tag or a key too many
  // would fail.
  expect(stored(product, 'Nina Serrano')).toMatchObject({
    manager: 'ana-martins',
    tags: ['contact', 'Colecionadora'],
    pix: [
      { pix_key: '111.444.777-35', default: true },
      { pix_key: 'nina@correio.exemplo', default: false },
    ],
    values: {
      gender: 'Feminino',
      phone: [{ country_code: '+55', number: '(11) 97000-1234' }],
      email: ['nina@correio.exemplo'],
      cpf: '11144477735',
      birthday: '1990-05-17',
      monthly_income: 12500.5,
      interesses: ['Comprar', 'Alugar'],
      tem_pets: 'Sim',
      address: 'Rua Capote Valente, 43',
      city: 'São Paulo',
      zipcode: '05409-002',
      social_network: [],
    },
  });
});

test('accounts and links are added once, however often the contact is edited', async ({ page, product }) => {
  await signIn(page, product);
  await page.goto(`${product.address}/#/contacts/person-${stored(product, 'Otávio Bittencourt')!.code}`);
  await button(page.locator('contact-pane'), 'Editar').first().click();

  await button(page, /^Relacionamentos/).click();
  await page.getByLabel('Contato *').pressSequentially('Zuleica Abranches');
  // Enter picks the suggestion, so the suggestion must be there first.
  await expect(page.getByRole('option', { name: 'Criar um contato' })).toBeVisible();
  await page.keyboard.press('Enter');
  const quick = page.locator('create-contact-popover');
  // The typed name is split at the space, and its second part becomes the surname.
  await expect(field(quick, 'Sobrenome')).toHaveValue('Abranches');
  await button(quick, 'Criar').click();
  await choose(page, 'Relacionamento', 'Amigo(a)');

  await button(page, /^Contas bancárias/).click();
  // The new account's bank list has the focus, and the bank is found by its number, which is also
  // the stored id.
  await page.keyboard.type('341');
  await page.getByRole('option', { name: 'Itaú' }).click();
  // The contact already has an account, so the last field is that of the new one.
  await field(page, 'Agência *').last().fill('0123');
  await field(page, 'Conta *').last().fill('4567-8');
  await button(page, 'Salvar').click();
  await expect(page.locator('contact-fields')).toHaveCount(0);

  await button(page.locator('contact-pane'), 'Editar').first().click();
  // The account saved a moment ago is changed from 0123 to 0999. A form that added it again would
  // leave three accounts.
  await field(page, 'Agência *').last().fill('0999');
  await button(page, 'Salvar').click();
  await expect(page.locator('contact-fields')).toHaveCount(0);
  // Exactly two accounts are expected, in this order. The branch numbers are texts, so 0999 keeps
  // its leading zero.
  expect(stored(product, 'Otávio Bittencourt')!.bank_data.map(({ bank_id, agency }) => [bank_id, agency])).toEqual([
    [237, '1204'],
    [341, '0999'],
  ]);

  await button(page.locator('contact-pane'), 'Editar').first().click();
  await expect(form(page).locator('.link-item-list')).toHaveText([/Marina Bittencourt/, /Zuleica Abranches/]);
  // This is the unsaved change that makes the form ask. It is never saved, so the link must still
  // be there at the end.
  await button(form(page), 'Remover Zuleica Abranches').click();

  // Whoever leaves with changes is asked, however they leave.
  for (const leave of [() => page.keyboard.press('Escape'), () => button(page, 'Cancelar').click(), () => page.goBack()]) {
    // The ways out are kept as functions, so each runs in its own turn. After every answer to go
    // on editing, the form must still be open for the next one.
    await leave();
    await button(page, 'Continuar editando').click();
  }
  await button(page, 'Cancelar').click();
  await button(page, 'Descartar').click();
  await expect(page.locator('contact-fields')).toHaveCount(0);
  await expect(page.locator('contact-pane')).toContainText('Zuleica Abranches');
});
