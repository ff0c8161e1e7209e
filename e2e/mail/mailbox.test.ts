/*
 * Runs the mailbox through connecting an account, searching, linking, moving, forwarding and
 * sharing e-mails. Mail is put into the store first where a test needs special content, then the
 * page is used as a user would, and the stored records are compared with what was done. Some tests
 * answer single requests with a 503 in place of the server to see how a refusal is handled. Others
 * open a second page for a colleague and watch what appears there.
 */
import { calendarRecords } from '#local/calendar/calendar-records';
import { emailRecords } from '#local/mail/mail-records';
import { expect, signIn, test } from '#e2e/product';
import { choose, openMailbox, receive, row, TABLE } from './mailbox.ts';
import { AGENCY, button } from './writing.ts';

const CUSTOMER = 'André Kawasaki';
const OFFER = 'Um imóvel para você';
const COVER = 'position:fixed;inset:0;z-index:99999;width:3000px;height:3000px;background:red';
/**
 * Each part tries another way out of the e-mail: a stylesheet that would hide the list and the
 * buttons, a script and a failing image that would set a flag on window, and two boxes that would
 * cover the page. The negative margin of the last one would pull it beyond its corner.
 */
const HOSTILE = `<style>mail-list, button { display: none !important } :host, .cover { ${COVER} }</style>
  <script>window.intruder = 1</script><img src="data:," onerror="window.intruder = 1">
  <div class="cover cdk-overlay-backdrop">Prêmio</div>
  <div style="${COVER};margin:-900px">Prêmio</div>`;

test('a mail account is connected with a signature, and allowed at the provider', async ({ page, product }) => {
  await openMailbox(page, product, 'sofia');
  await button(page, 'Conectar conta de e-mail').click();
  const form = page.locator('mail-account-config');
  await form.getByLabel('Nome do remetente').fill('Sofia Camargo');
  await form.locator('input[type=email]').fill('sofia@kavori.local');
  await form.getByLabel('Servidor de e-mail').fill('mail.kavori.local');
  await form.getByRole('textbox', { name: 'Texto' }).fill('Abraço da Sofia');
  // The second click must not disturb the save; after one removal no account may be left, so the
  // connect button has to return.
  await button(form, 'Salvar').dblclick();
  await button(page, 'Permitir').click();
  await choose(page.locator('mail-list'), 'Configurações');
  await expect(form).toContainText('Abraço da Sofia');
  await expect(form).not.toContainText('Falta permitir');
  await button(form, 'Remover esta conta de e-mail').click();
  await button(page, 'Remover').click();
  await expect(button(page, 'Conectar conta de e-mail')).toBeVisible();
});

test('an e-mail is found, linked and turned into a task; several are moved at once, and refusals are shown', async ({
  page,
  product,
}) => {
  await openMailbox(page, product);
  const [list, view, dialog] = [page.locator('mail-list'), page.locator('mail-view'), page.getByRole('dialog')];
  // Answers the first request with this method by 503 and lets everything else pass. Each call
  // adds a route of its own, which stays in place but does nothing once it has refused.
  const refuse = (method: string): Promise<unknown> => {
    let refused = false;
    return page.route('**/v1/email/*', (route) => {
      if (refused || route.request().method() !== method) return route.fallback();
      refused = true;
      return route.fulfill({ status: 503, json: {} });
    });
  };
  await list.locator('search-box input').fill('Residencial Mirante');
  await expect(row(page, TABLE)).toContainText('Entrada');
  // Opening the e-mail fails once, so the page has to offer a second try.
  await refuse('GET');
  await row(page, TABLE).click();
  await button(view, 'Tentar de novo').click();
  await button(view, 'Construtora Horizonte').click();
  await page.getByRole('menuitem', { name: 'Vincular a um contato existente' }).click();
  await dialog.locator('input').first().fill(CUSTOMER);
  await dialog.getByText(CUSTOMER).first().click();
  await expect(view).toContainText(`${CUSTOMER} <vendas@horizonte.exemplo>`);
  const linkDeal = async (): Promise<void> => {
    await button(view, 'Vincular um negócio').click();
    await page.locator('deal-search').getByRole('row').first().click();
  };
  // Linking is refused the first time. The button must remain, since the second call of linkDeal
  // clicks it again.
  await refuse('POST');
  await linkDeal();
  await expect(page.getByText('Erro ao atualizar o e-mail').last()).toBeVisible();
  await linkDeal();
  await expect(button(view, 'Vincular um negócio')).toBeHidden();
  await button(view, 'Criar tarefa').click();
  await button(dialog, 'Salvar').click();
  await expect(dialog).toBeHidden();
  const linked = emailRecords(product.services)
    .all(AGENCY)
    .find(({ subject }) => subject === TABLE)!;
  // A list with one entry also demands that a single task was made. Its link holds the deal as
  // text, hence String.
  expect(
    calendarRecords(product.services)
      .all(AGENCY)
      .filter(({ title }) => title === TABLE),
  ).toMatchObject([
    { kind: 'task', contact_id: linked.contact_id, links: [{ type: 'Deal', link_id: String(linked.deal_id) }] },
  ]);

  // A search ends the filter.
  await button(list, 'Filtrar').click();
  await page.locator('mail-filter').getByRole('option', { name: 'Não lido' }).click();
  await expect(row(page, TABLE)).toBeHidden();
  await list.locator('search-box input').fill('Residencial Mirante');
  await expect(row(page, TABLE)).toBeVisible();
  await list.locator('search-box input').fill('');
  // Read e-mails in the list show that emptying the search does not bring the filter back.
  await expect(list.locator('mail-item:not(.unread)').first()).toBeVisible();

  const trashed = (): number => emailRecords(product.services).all(AGENCY, { folder: 'deleted' }).length;
  const before = trashed();
  const check = (at: number): Promise<void> =>
    list
      .locator('mail-item')
      .nth(at)
      .click({ modifiers: ['ControlOrMeta'] });
  for (const at of [0, 1]) await check(at);
  // Each e-mail is deleted by its own request, so one of the two is refused: it stays checked
  // while the other goes to the trash.
  await refuse('DELETE');
  await button(list, 'Excluir').click();
  await expect(list.getByRole('row', { selected: true })).toHaveCount(1);
  expect(trashed()).toBe(before + 1);
  await button(list, 'Excluir').click();
  await expect(page.getByText('E-mails movidos para a lixeira').last()).toBeVisible();
  expect(trashed()).toBe(before + 2);

  // Those that are checked meanwhile stay checked.
  const { promise: checked, resolve: goOn } = Promise.withResolvers<void>();
  // Holds the next request back until goOn is called, which gives time to check another row while
  // the deletion is under way.
  await page.route('**/v1/email/*', (route) => checked.then(() => route.fallback()), { times: 1 });
  await check(0);
  await button(list, 'Excluir').click();
  await check(1);
  goOn();
  // The click does not wait for the server, so the count is polled.
  await expect.poll(trashed).toBe(before + 3);
  await expect(page.getByText('E-mails movidos para a lixeira').last()).toBeVisible();
  await expect(list.getByRole('row', { selected: true })).toHaveCount(1);
});

test('an unsent answer stays with its e-mail; an e-mail with a template, a property and a file is forwarded', async ({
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
  // Leaves the unsent answer by opening another e-mail. The button for forwarding there shows that
  // the draft did not come along.
  await page.locator('mail-item').filter({ hasNotText: TABLE }).first().click();
  await expect(button(view, 'Encaminhar')).toBeVisible();
  await row(page, TABLE).click();
  // Back at the first e-mail, the draft is open again with its attachment, and the forwarding goes
  // on from it.
  await expect(view.locator('mail-attachments')).toContainText('Tabela Mirante');
  await button(view, 'Modelo de texto').click();
  await page.getByRole('dialog').getByText(OFFER).click();
  await button(view, 'Anexar').click();
  await page.getByRole('menuitem', { name: 'Imóvel' }).click();
  await page.locator('search-properties property-item').first().click();
  await button(page, 'Confirmar').click();
  await expect(view.locator('mail-property-item')).toBeVisible();
  await view.locator('#to').fill('bruno@kavori.local');
  // Counted before sending, as the badge must rise by exactly one.
  const unseen = emailRecords(product.services).count(AGENCY, { uid: 'bruno-nakamura', folder: 'INBOX', unread: true });
  await button(view, 'Enviar').click();
  await expect(bruno.locator('mail-item.unread').first()).toContainText(OFFER);
  await expect(bruno.locator('#menu-emails .badge')).toHaveText(String(unseen + 1));
  const sent = emailRecords(product.services)
    .all(AGENCY, { folder: 'sent' })
    .filter(({ attachment }) => attachment[0]?.name === 'Tabela Mirante.pdf');
  expect(sent).toMatchObject([{ delivered_to: ['bruno@kavori.local'], cc: [], properties: [expect.anything()] }]);
  expect(sent[0]!.body).toContain('15:30');
});

test("a stranger's markup can't cover the page, even in a quotation; a history opens e-mails", async ({
  page,
  product,
}) => {
  const { attachment } = emailRecords(product.services)
    .all(AGENCY)
    .find(({ subject }) => subject === TABLE)!;
  // Its address answers with 503 below, so that the file can't be fetched for forwarding; the one
  // after it must still be attached.
  const lost = { name: 'perdido.pdf', url: `${product.address}/perdido.pdf` };
  await page.route(lost.url, (route) => route.fulfill({ status: 503 }));
  receive(product, { subject: 'inbox', body: HOSTILE, attachment: [lost, ...attachment] });
  await openMailbox(page, product);
  const view = page.locator('mail-view');
  // This click fails if something covers the row.
  await row(page, 'inbox').click();
  await expect(view.locator('email-body')).toContainText('Prêmio');
  await expect(view.locator('h2').first()).toHaveText('inbox');
  await button(view, 'Encaminhar').click();
  await expect(page.getByText('Não foi possível anexar: perdido.pdf').last()).toBeVisible();
  await expect(view.getByRole('textbox', { name: 'Texto' })).toContainText('Prêmio');
  await expect(view.locator('mail-attachments b')).toHaveText(['Tabela Mirante']);
  // A click needs the field to be reachable, so it fails if the quoted markup covers the writer.
  // The subject in the modal is clicked for the same reason.
  await view.locator('#to').click();
  await button(view, 'Responder a todos').click();
  const modal = page.locator('send-email');
  await expect(modal.getByRole('textbox', { name: 'Texto' })).toContainText('Prêmio');
  await modal.getByLabel('Assunto').click();
  await button(modal, 'Enviar').click();
  await expect(modal).toBeHidden();
  // Checked after the markup was shown in the e-mail, in the forward and in the answer, so the
  // flag would tell of a script run in any of them.
  expect(await page.evaluate(() => 'intruder' in window)).toBe(false);

  await row(page, CUSTOMER).click();
  await view.locator('.sender').click();
  await page.locator('timeline-item-email .head').first().click();
  await expect(page.locator('mail-view-modal email-body').first()).toBeVisible();
});

test('the filter applies to the next page; a refused change is undone', async ({ page, product }) => {
  const unread = 70;
  for (let at = 0; at < unread; at++) receive(product, { subject: `Aviso ${at}`, body: '<p>Novo</p>' });
  await openMailbox(page, product);
  const list = page.locator('mail-list');
  await button(list, 'Filtrar').click();
  await page.locator('mail-filter').getByRole('option', { name: 'Não lido' }).click();
  // Includes unread e-mails that were there before the 70, which is why the store is asked.
  const inAll = emailRecords(product.services).count(AGENCY, { uid: 'ana-martins', folder: 'INBOX', unread: true });
  // Rows are loaded while scrolling. Each round scrolls to the present end and waits only half a
  // second, so that a further page gets its turn.
  await expect(async () => {
    await list.locator('.scroller').evaluate((area) => area.scrollTo(0, area.scrollHeight));
    await expect(list.getByRole('grid')).toHaveAttribute('aria-rowcount', String(inAll), { timeout: 500 });
  }).toPass();
  await expect(list.locator('mail-item:not(.unread)')).toHaveCount(0);

  await list.locator('.scroller').evaluate((area) => area.scrollTo(0, 0));
  for (const at of [0, 1])
    await list
      .locator('mail-item')
      .nth(at)
      .click({ modifiers: ['ControlOrMeta'] });
  let asked = 0;
  // asked++ yields 0 for the first request, which is refused; the ones after it reach the server.
  await page.route('**/v1/email/*', (route) => (asked++ ? route.fallback() : route.fulfill({ status: 503, json: {} })));
  await button(list, 'Marcar como lido').click();
  await expect(page.getByText('Erro ao atualizar o e-mail').last()).toBeVisible();
  // Two were marked and one was refused, so one row turns read and the other returns to unread,
  // here and in the store.
  await expect(list.locator('mail-item:not(.unread)')).toHaveCount(1);
  expect(emailRecords(product.services).count(AGENCY, { uid: 'ana-martins', folder: 'INBOX', unread: true })).toBe(
    inAll - 1,
  );
});

test('a stranger becomes a contact with a deal; colleagues can read the e-mail but not change it', async ({
  page,
  product,
  elsewhere,
}) => {
  await openMailbox(page, product);
  const [view, dialog] = [page.locator('mail-view'), page.getByRole('dialog')];
  await row(page, 'Renata Lobo').click();
  await button(view, 'Renata Lobo').click();
  await page.getByRole('menuitem', { name: 'Adicionar novo contato' }).click();
  // The name of the sender is split for the form, with its last word as the surname.
  await expect(dialog.getByRole('textbox', { name: 'Sobrenome *' })).toHaveValue('Lobo');
  await dialog.getByText('Feminino').click();
  await button(dialog, 'Salvar').click();
  await expect(view).toContainText('Renata Lobo <renata.lobo@');
  await button(view, 'Vincular um negócio').click();
  await dialog.getByRole('textbox', { name: 'Valor *' }).fill('90000000');
  await dialog.getByRole('textbox', { name: 'Título' }).fill('Avaliar e vender');
  await button(dialog, 'Salvar').click();
  await expect(button(view, 'Avaliar e vender')).toBeVisible();
  const [linked] = emailRecords(product.services)
    .all(AGENCY)
    .filter(({ received_from_name }) => received_from_name[0] === 'Renata Lobo');
  expect(linked).toMatchObject({ contact_id: expect.any(Number), deal_id: expect.any(Number) });

  const leticia = await elsewhere();
  await signIn(leticia, product, 'leticia');
  // The address of the deal is opened only once the sign-in has led to the home page.
  await expect(leticia.locator('home-page')).toBeVisible();
  await leticia.goto(`${product.address}/#/deal/${linked!.deal_id}`);
  await leticia.locator('timeline-item-email .head').first().click();
  await button(leticia.locator('mail-view'), 'Mais opções').click();
  // The list of patterns also fixes the number of entries: forwarding is the only one a colleague
  // gets.
  await expect(leticia.getByRole('menuitem')).toHaveText([/Encaminhar/]);
});
