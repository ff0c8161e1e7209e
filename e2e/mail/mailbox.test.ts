import { emailRecords } from '#local/mail/mail-records';
import { expect, test } from '#e2e/product';
import { openMailbox, row, TABLE } from './mailbox.ts';
import { AGENCY, button } from './writing.ts';

test.use({ actionTimeout: 10_000 });

test('a mail account is connected with a signature, and allowed at the provider', async ({ page, product }) => {
  await openMailbox(page, product, 'sofia');
  await button(page, 'Conectar conta de e-mail').click();
  const form = page.locator('mail-account-config');
  await form.getByLabel('Nome do remetente').fill('Sofia Camargo');
  await form.locator('input[type=email]').fill('sofia@kavori.local');
  await form.getByLabel('Servidor de e-mail').fill('mail.kavori.local');
  await form.getByRole('textbox', { name: 'Texto' }).fill('Abraço da Sofia');
  await button(form, 'Salvar').click();
  await button(page, 'Permitir').click();
  await button(page.locator('mail-list'), 'Mais opções').click();
  await page.getByRole('menuitem', { name: 'Configurações' }).click();
  await expect(form).toContainText('Abraço da Sofia');
  await expect(form).not.toContainText('Falta permitir');
});

test('an e-mail is found, linked and made a task; several are filed at once', async ({ page, product }) => {
  await openMailbox(page, product);
  const [list, view] = [page.locator('mail-list'), page.locator('mail-view')];
  await list.locator('search-box input').fill('Residencial Mirante');
  await expect(row(page, TABLE)).toContainText('Entrada');
  await row(page, TABLE).click();
  await button(view, 'Construtora Horizonte').click();
  await page.getByRole('menuitem', { name: 'Vincular a um contato existente' }).click();
  await page.getByRole('dialog').locator('input').first().fill('Helena Prado');
  await page.getByRole('dialog').getByText('Helena Prado').first().click();
  await expect(view).toContainText('Helena Prado <vendas@horizonte.exemplo>');
  await button(view, 'Vincular um negócio').click();
  await page.getByRole('dialog').getByRole('row').first().click();
  await expect(button(view, 'Vincular um negócio')).toBeHidden();
  await button(view, 'Criar tarefa').click();
  await button(page.getByRole('dialog'), 'Salvar').click();
  await expect(page.getByRole('dialog')).toBeHidden();

  await list.locator('search-box input').fill('');
  await expect(list.locator('mail-item small')).toHaveCount(0);
  const archived = (): number => emailRecords(product.services).all(AGENCY, { folder: 'archived' }).length;
  const before = archived();
  for (const at of [0, 1])
    await list
      .locator('mail-item')
      .nth(at)
      .click({ modifiers: ['Control'] });
  await button(list, 'Arquivar').click();
  await expect.poll(archived).toBeGreaterThanOrEqual(before + 2);
});

test('an answer stays with its e-mail, and a forward reaches only the colleague, unasked', async ({
  page,
  product,
  elsewhere,
}) => {
  const bruno = await elsewhere();
  await Promise.all([openMailbox(bruno, product, 'bruno'), openMailbox(page, product)]);
  const view = page.locator('mail-view');
  await row(page, TABLE).click();
  await button(view, 'Encaminhar').click();
  await expect(view.locator('mail-writer')).toContainText('Forwarded message');
  await page.locator('mail-item').filter({ hasNotText: TABLE }).first().click();
  await expect(button(view, 'Encaminhar')).toBeVisible();
  await row(page, TABLE).click();
  await expect(view.locator('mail-attachments')).toContainText('Tabela Mirante');
  await view.locator('#to').fill('bruno@kavori.local');
  await button(view, 'Enviar').click();
  await expect(row(bruno, `Fwd: ${TABLE}`)).toBeVisible();
  const sent = emailRecords(product.services)
    .all(AGENCY, { folder: 'sent' })
    .find(({ subject }) => subject === `Fwd: ${TABLE}`);
  expect(sent).toMatchObject({
    delivered_to: ['bruno@kavori.local'],
    cc: [],
    attachment: [{ name: 'Tabela Mirante.pdf' }],
  });
});

test("a contact's history opens its e-mails", async ({ page, product }) => {
  await openMailbox(page, product);
  await row(page, TABLE).waitFor();
  await page.locator('mail-item').filter({ hasNotText: TABLE }).first().click();
  await page.locator('mail-view .sender').click();
  await page.locator('email-card').getByRole('button').first().click();
  await expect(page.locator('mail-view-modal email-body').first()).toBeVisible();
});
