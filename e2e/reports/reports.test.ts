/*
 * Takes reports from the wizard to the finished result and checks figures, exports, sharing and
 * rights. Totals on the page are compared with the deal records of the same server or with an
 * earlier total of the same report. Most results arrive some time after a click, so they are
 * polled, and a wait for a request is started before the click that sends it. Reports open with a
 * limited period, which tests widen to all years before they compare with whole sets of records.
 */
import { addButton } from '#e2e/add-button';
import { expect, signIn, test } from '#e2e/product';
import { dealRecords } from '#local/deals/deal-records';
import { businessGroups } from '#local/deals/pipelines/pipeline-records';
import { reportRecords } from '#local/reports/report-records';
import {
  AGENCY,
  atReports,
  button,
  choose,
  chooseColumns,
  fromMenu,
  openReport,
  quantity,
  rows,
  showAllYears,
  total,
} from './steps.ts';

test('a scheduled report is built, viewed as chart and table, filtered and exported', async ({ page, product }) => {
  await signIn(page, product);
  await page.locator('#menu-reports').click();
  // The second click of the pair mustn't open a second wizard: with two of them, the steps below
  // would no longer find a single field.
  await addButton(page).dblclick();
  const wizard = page.locator('report-wizard');
  await wizard.getByRole('textbox', { name: 'Título' }).fill('Grandes negócios');
  // Going on without any column has to be refused with a message.
  await button(wizard, 'Próximo').click();
  await expect(wizard).toContainText('Escolha pelo menos um campo');
  await chooseColumns(page, 'Código', 'Título', 'Valor');
  const add = wizard.getByRole('button', { name: /Filtros.*Adicionar/ });
  await add.click();
  // Only one condition exists at this point, so the field can be found in the whole wizard. The
  // second one is addressed through its own row.
  await choose(wizard, 'Condição', 'Este ano');
  await add.click();
  const second = wizard.locator('report-filter-row').nth(1);
  await choose(second, 'Campo', 'Valor');
  // The amount is typed with a decimal comma and stored with a point, as '500000.5'.
  await second.getByRole('textbox', { name: 'Valor' }).fill('500000,5');
  await choose(wizard, 'Agrupar por', 'Situação');
  await button(wizard, 'Próximo').click();
  await wizard.locator('.tiles label', { hasText: 'Colunas' }).click();
  await button(wizard, 'Próximo').click();
  await choose(wizard, 'Frequência', 'Toda semana');
  await choose(wizard, 'Envio', 'Sexta-feira');
  // The suggested time is accepted unchanged, which gives the 08:00 expected in the field and in
  // the stored schedule.
  await page.locator('clock-picker-popover').getByRole('button', { name: 'OK' }).click();
  await expect(wizard.getByRole('textbox', { name: 'Envio' })).toHaveValue('Sexta-feira, 08:00');
  await wizard.locator('mail-search input').fill('socio@example.com');
  await button(wizard, 'Salvar').dblclick();

  await expect(page.locator('report-view-page h1')).toHaveText('Negócios - Grandes negócios');
  // The expected list has a single entry, so the double click on 'Salvar' must have saved just one
  // report. Friday is stored as weekday 5, and the first recipient is there without having been
  // typed.
  expect(
    reportRecords(product.services)
      .all(AGENCY)
      .filter(({ title }) => title === 'Grandes negócios'),
  ).toMatchObject([
    {
      filters: [{ condition: 'current_year' }, { field: 'value', value: '500000.5' }],
      graph_type: 'column',
      schedule: { freq: 'weekly', week_day: 5, hour: '08:00' },
      recipients: ['ana@kavori.local', 'socio@example.com'],
    },
  ]);

  // After a reload the report can only come from what was saved.
  await page.reload();
  await expect(page.locator('report-view-page .about')).toContainText(/01\/01.*31\/12/);
  await showAllYears(page);
  // The filter means at least this amount, so a deal of exactly 500,000.50 is included. A deal
  // without a value counts as 0 and drops out.
  const large = dealRecords(product.services)
    .all(AGENCY)
    .filter(({ value }) => (value ?? 0) >= 500_000.5);
  await expect.poll(() => quantity(page)).toBe(large.length);
  await expect(page.locator('chart-view canvas')).toBeVisible();

  await choose(page, 'Funil', 'Vendas');
  await choose(page, 'Etapa', 'Proposta');
  // The pipeline and the stage can only narrow the result, so the number has to fall below the one
  // before.
  await expect.poll(() => quantity(page)).toBeLessThan(large.length);
  const group = rows(page).filter({ hasText: 'Em andamento' });
  const count = Number(await group.locator('[data-column=quantity]').innerText());
  await group.click();
  // The heading counts as a row too: a group of 7 deals gives a row count of 8.
  await expect(page.locator('report-table [role=grid]')).toHaveAttribute('aria-rowcount', String(count + 1));
  // Kept for the comparison with the first line of the exported file.
  const code = await rows(page).first().locator('[data-column=code]').innerText();

  await fromMenu(page, 'Exportar');
  await expect(page.getByText('Estamos preparando o arquivo')).toBeVisible();
  // Leaving the report while the file is being made shows that the download doesn't depend on its
  // page.
  await rows(page).first().click();
  await expect(page.locator('deal-info')).toBeVisible();
  await page.locator('#menu-notifications').click();
  // The promise's own resolve function takes the place of window.open, so the address the app
  // wants to open ends up in this promise instead of a new window. It is deliberately not awaited
  // here, as the click that settles it comes next.
  const opened = page.evaluate(() => new Promise<string>((open) => Object.assign(window, { open })));
  await page.locator('notification-item', { hasText: 'Grandes negócios' }).getByText('Baixar').click();
  // The address may be relative, so it is resolved against the product's own.
  const lines = (await (await page.request.get(new URL(await opened, product.address).href)).text())
    .trim()
    .split('\r\n');
  // For 7 deals the file has 8 lines, the first with the headings. The grouping 'Situação' appears
  // as the last column although it wasn't among the chosen ones, and the first deal is the same as
  // in the table.
  expect([lines[0], lines.length, lines[1]!.split(';')[0]]).toEqual(['Código;Título;Valor;Situação', count + 1, code]);
});

test('a category of the cash flow opens down to its entries, and the print has all of them', async ({
  page,
  product,
}) => {
  await atReports(page, product, 'rafael');
  await openReport(page, 'Fluxo de caixa');
  await button(page, 'Filtrar').click();
  await page.getByText('Realizado e previsto').click();
  await button(page.locator('report-filter'), 'Buscar').click();
  await expect(page.getByRole('columnheader', { name: 'Total Previsto' })).toBeVisible();
  // The number of rows while the categories are still closed, for the comparison with the print.
  const closed = await page.locator('report-finances-table [role=grid]').getAttribute('aria-rowcount');

  // The browser's own print dialog would get in the way, so printing does nothing here and the
  // media is switched by hand.
  await page.evaluate(() => (window.print = () => undefined));
  await fromMenu(page, 'Imprimir');
  await page.emulateMedia({ media: 'print' });
  const paper = page.locator('report-finances-table table');
  await expect(paper).toContainText('Aluguel recebido');
  await expect(paper.locator('thead tr')).toHaveCount(2);
  // More rows than in the closed table means that the print also has what is folded up on the
  // screen.
  expect(await paper.locator('tbody tr').count()).toBeGreaterThan(Number(closed));
  await expect(page.locator('report-filter')).toBeHidden();
  await page.emulateMedia({ media: 'screen' });
  // The replaced print function never fires this event, so it is sent by hand to tell the page
  // that printing is over.
  await page.evaluate(() => dispatchEvent(new Event('afterprint')));

  await button(page, 'Locação').first().click();
  const cell = rows(page).filter({ hasText: 'Aluguel recebido' }).locator('.has-items').first();
  // Dropping all but the digits turns 'R$ 1.234,56' into 123456. Whole cents add up exactly, where
  // fractions could miss the amount by a rounding error. The sign is lost as well, so this fits
  // amounts that all point the same way.
  const cents = (text: string): number => Number(text.replace(/\D/g, ''));
  const amount = cents(await cell.innerText());
  await cell.click();
  const entries = page.locator('popover-finances-items .amount');
  await entries.first().waitFor();
  // The entries behind a cell must add up to the amount shown in it.
  expect((await entries.allInnerTexts()).reduce((sum, text) => sum + cents(text), 0)).toBe(amount);
  await entries.first().click();
  await expect(page.locator('transaction-form')).toBeVisible();
});

test('a visitor without an account reads a shared report until its link is revoked', async ({
  page,
  product,
  elsewhere,
  faults,
}) => {
  const { documents } = product.services;
  const { real_estate_data } = documents.get<{ real_estate_data: object }>('parameters', AGENCY)!;
  const regional_settings = { language: 'pt-BR', currency: 'EUR' };
  // The old data is spread first, so only the regional settings differ. The euro is visible in the
  // report and shows that a reader without an account gets the agency's currency.
  documents.update('parameters', AGENCY, { real_estate_data: { ...real_estate_data, regional_settings } });
  await atReports(page, product);
  await openReport(page, 'Conversão do ano');
  await fromMenu(page, 'Compartilhar por link');
  await page.getByRole('switch').click();
  // The link is read after the switch has been turned on.
  const link = await page.getByRole('textbox', { name: 'Link público' }).inputValue();

  const reader = await elsewhere();
  await reader.goto(link);
  await expect(reader.locator('report-view-page .about')).toContainText(/01\/01.*31\/12/);
  await showAllYears(reader);
  const group = businessGroups(product.services, AGENCY);
  // A shared report must count the same deals as the records do, not a shortened set.
  await expect.poll(() => quantity(reader)).toBe(dealRecords(product.services).count(AGENCY, { group }));
  await expect(reader.locator('report-totals .value')).toContainText('€');
  await button(reader, 'Ações').click();
  // Printing is all that a reader may do with the report.
  await expect(reader.getByRole('menuitem')).toHaveText([/Imprimir/]);

  // Some services know no outlines.
  faults.expect(/404/);
  // Only the reader's page gets this answer. The report has to open with its title all the same.
  await reader.route(/\/outline/, (route) => route.fulfill({ status: 404 }));
  await reader.reload();
  await showAllYears(reader);
  await expect(reader.locator('report-view-page h1').first()).toHaveText('Negócios - Conversão do ano');

  await page.getByRole('switch').click();
  // The switch has to show the link as off before the reader loads the page again, or the old link
  // might still answer.
  await expect(page.getByRole('switch', { name: 'Link público desativado' })).toBeVisible();
  await reader.reload();
  await expect(reader.getByRole('alert').filter({ hasText: 'Este link não está mais ativo' })).toBeVisible();
  await expect(reader.locator('report-totals')).toHaveCount(0);
});

test('filters on money apply with the search, the last search wins, and a failure keeps the result', async ({
  page,
  product,
  faults,
}) => {
  await atReports(page, product);
  await openReport(page, 'Despesas por categoria');
  const all = await total(page);
  await button(page, 'Filtrar').click();
  const filter = page.locator('report-filter');
  const category = page.getByRole('textbox', { name: 'Categoria', exact: true });
  await category.click();
  await page
    .getByRole('option', { name: /Repasse/ })
    .first()
    .click();
  await page.locator('transaction-categories .main').click();
  // Choosing a category changes nothing yet; the total moves only after 'Buscar'.
  expect(await total(page)).toBe(all);
  await button(filter, 'Buscar').click();
  await expect.poll(() => total(page)).not.toBe(all);
  await button(filter, 'Limpar').click();
  await expect.poll(() => total(page)).toBe(all);
  await choose(page, 'Situação', 'Em aberto');
  // Changing the period sends a request of its own, which has to carry the chosen filter although
  // 'Buscar' wasn't clicked.
  const nextPeriod = page.waitForRequest(/view\?/);
  await button(page, 'Próximo período').click();
  expect((await nextPeriod).url()).toContain('status=pending');
  await button(filter, 'Limpar').click();
  // The period had moved on, and the full total is back, so clearing resets the period along with
  // the filters.
  await expect.poll(() => total(page)).toBe(all);
  await choose(page, 'Situação', 'Em aberto');
  await button(filter, 'Fechar').click();
  const unfiltered = page.waitForRequest(/view\?/);
  await button(page, 'Próximo período').click();
  // Closing the filter drops a choice that was never searched with. The & right behind the equals
  // sign shows that the status is sent empty.
  expect((await unfiltered).url()).toContain('status=&');
  await button(page, 'Filtrar').click();
  await button(filter, 'Limpar').click();
  await expect.poll(() => total(page)).toBe(all);
  await expect(page.getByRole('textbox', { name: 'Agrupar por' })).toHaveValue('Nenhum');
  await expect(page.locator('chart-view')).toHaveCount(0);

  const counterpart = async (name: string): Promise<void> => {
    await page.getByRole('textbox', { name: 'Contato', exact: true }).click();
    await page.locator('search-contact input').fill(name);
    await page.getByRole('option', { name }).first().click();
  };
  await counterpart('Helena');
  // The second choice takes the place of the first, and the two are of different kinds: one is
  // sent as contact_id, the other as user_id. The request below must have a user and an empty
  // contact.
  await counterpart('Bruno Nakamura');
  const asked = page.waitForRequest(/view\?.*user_id=\w/);
  await button(filter, 'Buscar').click();
  expect((await asked).url()).toContain('contact_id=&');
  await button(page, 'Limpar Contato').click();

  // A handler that does nothing leaves the request open forever. The search by contact never gets
  // its answer, and the later one by category has to show its chart regardless.
  await page.route(/view\?.*group_by=contact/, () => undefined);
  await choose(page, 'Agrupar por', 'Contato');
  await button(filter, 'Buscar').click();
  await choose(page, 'Agrupar por', 'Categoria');
  await button(filter, 'Buscar').click();
  await expect(page.locator('chart-view')).toBeVisible();

  faults.expect(/503/);
  // Only the first request for paid entries fails, so trying again gets through.
  await page.route(/view\?.*status=paid/, (route) => route.fulfill({ status: 503 }), { times: 1 });
  await choose(page, 'Situação', 'Pago');
  await button(filter, 'Buscar').click();
  await expect(page.getByText('O relatório não foi carregado')).toBeVisible();
  await expect(page.getByText('ainda são os da consulta anterior')).toBeVisible();
  // The old result stays in place after the failure, together with the note that it belongs to the
  // previous search.
  expect(await total(page)).toBe(all);
  await button(page, 'Tentar de novo').click();
  await expect(page.getByText('ainda são os da consulta anterior')).toBeHidden();
});

test("a list without groups is saved and deleted, and a colleague's report is read-only", async ({ page, product }) => {
  await atReports(page, product, 'bruno');
  await button(page, 'Ações: Negócios por etapa').click();
  // The list with a single pattern leaves no room for another entry, such as deleting a
  // colleague's report.
  await expect(page.getByRole('menuitem')).toHaveText([/Definição do relatório/]);
  await page.getByRole('menuitem').click();
  const wizard = page.locator('report-wizard');
  await expect(wizard.locator('input').first()).toHaveValue('Negócios por etapa');
  // The definition can be opened and read, but there is nothing to save it with.
  await expect(button(wizard, 'Salvar')).toHaveCount(0);
  await button(wizard, 'Fechar').first().click();

  await addButton(page).click();
  await wizard.getByRole('textbox', { name: 'Título' }).fill('Meus contatos');
  await choose(wizard, 'Fonte dos dados', 'Contato e lead');
  await chooseColumns(page, 'Nome');
  await wizard.getByRole('button', { name: /Filtros.*Adicionar/ }).click();
  await choose(wizard, 'Condição', 'a partir de');
  await wizard.getByRole('textbox', { name: 'Data' }).fill('10/03/2001');
  // The wizard's steps can be reached by name, without going through those in between.
  await wizard.getByRole('button', { name: 'Envio' }).click();
  await button(wizard, 'Salvar').click();
  // No record is that old, so the filter opens by itself and shows the chosen period.
  await expect(page.getByRole('textbox', { name: 'Data final' })).toHaveValue('09/04/2001');
  await showAllYears(page);
  await rows(page).first().click();
  // The source covers both contacts and leads, so the first row may open either kind.
  await expect(page).toHaveURL(/#\/(contacts|leads)\/.+/);

  await page.locator('#menu-reports').click();
  await button(page, 'Ações: Meus contatos').click();
  await page.getByRole('menuitem', { name: 'Excluir' }).click();
  // The menu entry only asks; this button confirms the deletion.
  await button(page, 'Excluir').click();
  await expect(page.locator('button.report', { hasText: 'Meus contatos' })).toHaveCount(0);
});
