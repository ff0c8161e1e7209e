/*
 * Drives the e-mail form, the WhatsApp form and the template settings in the browser, then reads
 * the product's records to check what was really stored. The sending tests start at `reachHelena`.
 * Failures are staged by answering one request with 503 in the browser, so the retry is the first
 * request that reaches the server. For WhatsApp, `catchWindows` has to run before sending, as its
 * list receives the address that would have been opened.
 */
import { addButton } from '#e2e/add-button';
import { calendarRecords } from '#local/calendar/calendar-records';
import { emailRecords } from '#local/mail/mail-records';
import { textTemplates } from '#local/mail/templates/text-templates';
import { expect, signIn, test } from '#e2e/product';
import { AGENCY, button, catchWindows, PICTURE, reachHelena } from './writing.ts';

test('an e-mail is sent with a template, a property, a file, a picture and a copy, also after a refusal', async ({
  page,
  product,
}) => {
  await reachHelena(page, product, 'E-mail');
  const mail = page.locator('send-email');
  const text = mail.getByRole('textbox', { name: 'Texto' });
  // This text is there before anything is typed; waiting for it means the form has finished its
  // own filling before the template changes the text.
  await expect(text).toContainText('Diretora');

  await button(mail, 'Cc / Cco').click();
  await mail.locator('#cc').fill('caio fer');
  await page.getByRole('option', { name: /Caio Ferreira/ }).click();
  // Caio is added and taken out again, so the stored mail must end up with an empty `cc`.
  await button(mail, 'Remover Caio Ferreira').click();
  // The address lacks its last part and stays in the field, which sets up the refusal at the first
  // send.
  await mail.locator('#bcc').fill('bruno@kavori');
  await button(mail, 'Modelo de texto').click();
  await page.getByText('Um imóvel para você').click();
  await expect(text).toContainText('Olá, Helena!');

  await button(mail, 'Anexar').click();
  await page.getByRole('menuitem', { name: 'Imóvel' }).click();
  await page.locator('search-properties property-item').first().click();
  await button(page, 'Confirmar').click();
  // Until a property is chosen, the template's property fields stay in the text as raw `{{imovel…`
  // marks.
  await expect(text).not.toContainText('{{imovel');
  await expect(mail.locator('mail-property-item')).toContainText('R$');
  await button(mail, 'Anexar').click();
  await page.locator('#popover-menu-files').setInputFiles({ ...PICTURE, name: 'planta.final.png' });
  // Just the last extension is cut from the shown name: `planta.final.png` becomes `planta.final`.
  await expect(mail.locator('mail-attachments b')).toHaveText('planta.final');
  await button(mail, 'Imagem').click();
  await page.locator('address-popover input[type=file]').setInputFiles(PICTURE);
  // The picture must point to an uploaded file before sending; the last check of this test relies
  // on the body holding no inline data.
  await expect(text.locator('img[src*="/files/"]')).toHaveCount(1);

  await button(mail, 'Enviar').click();
  // The refusal moves the focus to the field at fault.
  await expect(mail.locator('#bcc')).toBeFocused();
  // Escape on a started mail asks before closing. Going on with the editing must keep the
  // template, property and files, which the stored copies prove below.
  await page.keyboard.press('Escape');
  await button(page, 'Continuar editando').click();
  await mail.locator('#bcc').fill('bruno@kavori.local');
  // `times: 1` limits the fake answer to the first request, so the second click on send gets
  // through with the same form content.
  await page.route('**/v1/emails', (route) => route.fulfill({ status: 503, json: {} }), { times: 1 });
  await button(mail, 'Enviar').click();
  await expect(page.getByText('O e-mail não foi enviado')).toBeVisible();
  await button(mail, 'Enviar').click();
  await expect(mail).toHaveCount(0);

  // The attachment name singles out this test's mail; `?.` covers mails without attachments.
  const copies = emailRecords(product.services)
    .all(AGENCY)
    .filter(({ attachment }) => attachment[0]?.name === 'planta.final.png');
  // Matching against an array also fixes its length and order: one copy in Bruno's inbox, then
  // Ana's own. A third entry, say from the refused attempts, would fail here.
  expect(copies).toMatchObject([
    { uid: 'bruno-nakamura', folder: 'INBOX', read: false, subject: 'Um imóvel para você' },
    { uid: 'ana-martins', cc: [], bcc: ['bruno@kavori.local'], contact_id: expect.any(Number) },
  ]);
  expect(copies[1]!.properties).toHaveLength(1);
  expect(copies[0]!.body).not.toContain('data:');
});

test('a WhatsApp template is filled in, opened once in WhatsApp and saved as a finished activity', async ({
  page,
  product,
}) => {
  // Must be in place before the form sends, or a real window would open and the list would stay
  // empty.
  const windows = await catchWindows(page);
  await reachHelena(page, product, 'WhatsApp');
  const sheet = page.locator('whatsapp-send');
  await button(sheet, 'Escolher modelo de texto').click();
  await page.getByText('Imóveis selecionados').click();
  await expect(sheet.getByLabel('Mensagem')).toHaveValue(/^Olá, Helena!/);
  await sheet.getByRole('button', { name: 'Escolher imóveis' }).click();
  await page.locator('search-properties property-item').first().click();
  await button(page, 'Confirmar').click();
  // The chosen property adds its code to the message in brackets.
  await expect(sheet.getByLabel('Mensagem')).toHaveValue(/\(código \w+\)/);
  // Replaces the template text with a line break and angle brackets, which the link and the saved
  // activity have to encode in different ways.
  await sheet.getByLabel('Mensagem').fill('Olá, Helena!\nValor <b> 5 mil');

  // Fails the first attempt to save the activity, while the message itself has already been handed
  // over.
  await page.route('**/v1/calendar-items', (route) => route.fulfill({ status: 503, json: {} }), { times: 1 });
  await button(sheet, 'Enviar WhatsApp').click();
  await button(sheet, 'Tentar de novo').click();
  await expect(page.getByText('foi salva nas atividades do contato', { exact: false }).last()).toBeVisible();
  await expect(sheet).toHaveCount(0);
  // One address after two attempts shows that trying again repeats the saving and not the opening.
  // In the link the line break becomes `%0A` and `<b>` becomes `%3Cb%3E`.
  expect(windows).toEqual([`https://wa.me/5511984221706?text=${encodeURIComponent('Olá, Helena!\nValor <b> 5 mil')}`]);
  const kept = calendarRecords(product.services)
    .all(AGENCY)
    .filter(({ title }) => title === 'WhatsApp enviado para Helena Prado');
  // The description is HTML, so here the line break turns into `<br>` and `<b>` into `&lt;b&gt;`;
  // unescaped, it would be read as a tag.
  expect(kept).toMatchObject([{ kind: 'whatsapp', done: true, description: 'Olá, Helena!<br>Valor &lt;b&gt; 5 mil' }]);
});

test("templates are written with fields and a picture, found, deleted, and the product's are restored", async ({
  page,
  product,
}) => {
  await signIn(page, product);
  await expect(page.locator('home-page')).toBeVisible();
  await page.goto(`${product.address}/#/settings/text-templates/emails`);
  const form = page.locator('text-template-form');
  // Gives a locator that is looked up anew at each use, so it can be made before the card exists
  // and also prove that it is gone.
  const card = (title: string): ReturnType<typeof button> =>
    page.locator('text-templates article').filter({ hasText: title });
  // Puts `{{cliente.primeiro_nome}}` into the open form. The contacts group has to be unfolded
  // before its field can be clicked.
  const insertName = async (): Promise<void> => {
    await button(form, 'Inserir campo').click();
    await page.locator('summary', { hasText: 'Contatos' }).click();
    await page.getByRole('button', { name: 'Primeiro nome' }).click();
  };

  await addButton(page).click();
  await form.getByLabel('Título').fill('Chaves prontas');
  // The editor's code arrives after the form.
  await expect(form.getByRole('textbox', { name: 'Texto' })).toBeVisible();
  // Saving without a text is refused and puts the focus into the editor, and the typing below
  // depends on that focus.
  await button(form, 'Salvar').click();
  await expect(form.getByRole('textbox', { name: 'Texto' })).toBeFocused();
  await page.keyboard.type('Oi, ');
  await insertName();
  await button(form, 'Imagem').click();
  await page.locator('address-popover input[type=file]').setInputFiles(PICTURE);
  await button(form, 'Salvar').click();
  // In the settings the field stays a raw mark, since there is no recipient to fill it in.
  await expect(card('Chaves prontas')).toContainText('Oi, {{cliente.primeiro_nome}}');
  // The stored body must refer to the picture by its address under `/files/texts/`.
  expect(
    textTemplates(product.services)
      .all(AGENCY)
      .find(({ title }) => title === 'Chaves prontas')!.body,
  ).toMatch(/<img src="[^"]*\/files\/texts\//);

  await page.getByRole('tab', { name: 'WhatsApp' }).click();
  await addButton(page).click();
  await insertName();
  // Selects the inserted field so that bold wraps all of it in WhatsApp's asterisks.
  await page.keyboard.press('ControlOrMeta+a');
  await button(form, 'Negrito').click();
  await expect(form.locator('textarea')).toHaveValue('*{{cliente.primeiro_nome}}*');
  await button(form, 'Fechar').click();
  // The form was never saved, so closing it asks first.
  await button(page, 'Descartar').click();

  // Renames a template that comes with the product; restoring it must bring back the old title,
  // from "Até já" to "Lembrete de visita".
  await card('Lembrete de visita').getByText('Lembrete de visita').click();
  await form.getByLabel('Título').fill('Até já');
  await button(form, 'Salvar').click();
  await button(page, 'Ações: Até já').click();
  await page.getByRole('menuitem', { name: 'Restaurar' }).click();
  await button(page, 'Restaurar').click();
  await expect(card('Lembrete de visita')).toBeVisible();

  await button(page, 'Buscar').click();
  await page.getByRole('searchbox').fill('chaves prontas');
  await button(page, 'Ações: Chaves prontas').click();
  await page.getByRole('menuitem', { name: 'Excluir' }).click();
  // The menu entry has the role `menuitem`, so this finds the button that confirms the deletion.
  await button(page, 'Excluir').click();
  await expect(card('Chaves prontas')).toHaveCount(0);
});

test('no activity is saved if the agency has turned that off', async ({ page, product }) => {
  // Set before signing in, so the page starts with the setting already off.
  product.services.documents.update('parameters', AGENCY, { save_calendar_when_send_whatsapp: false });
  const windows = await catchWindows(page);
  await reachHelena(page, product, 'WhatsApp');
  const sheet = page.locator('whatsapp-send');
  await sheet.getByLabel('Mensagem').fill('Oi');
  await button(sheet, 'Enviar WhatsApp').click();
  await expect(page.getByText('não ficou salva nas atividades').last()).toBeVisible();
  // The setting stops only the saving: WhatsApp is still opened once.
  expect(windows).toHaveLength(1);
  const titles = calendarRecords(product.services)
    .all(AGENCY)
    .map(({ title }) => title);
  // This is the title under which the earlier test finds its saved activity.
  expect(titles).not.toContain('WhatsApp enviado para Helena Prado');
});
