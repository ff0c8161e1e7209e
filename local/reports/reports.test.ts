/*
 * Checks reports from end to end against one running test server: their figures, rights, public
 * links, files and scheduled e-mails. Most tests save a report or take a demo one by its title,
 * ask for its view over HTTP and compare the answer with another source of the same figures. A few
 * call the functions for rows, periods and files directly, with fixed days. The server and its
 * records are shared by all tests, so a test that changes rights, categories or accounts affects
 * those after it unless it puts them back.
 */
import { addDays, addMonths, firstOfMonth } from '#core/dates/day';
import type { UserProfile } from '#core/user/user-profile';
import type { UserRules } from '#core/user/user-rules';
import type { FinancialAccount } from '#financial/financial-account';
import type { FinancialCategoryList } from '#financial/financial-category';
import type { FinancialTransactionList } from '#financial/financial-transaction';
import { contactRecords, type StoredContact } from '#local/contacts/contact-records';
import { bookTransaction } from '#local/financial/cash-book';
import { fillInvoice, fillInvoiceItem, type Invoice } from '#invoices/invoice';
import type { LeaseList } from '#leases/lease-answers';
import { agencyDay } from '#local/settings/agency-day';
import { revisionRecords } from '#local/timeline/revisions';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';
import { fillReport, type Report, type ReportGroups, type ReportStructure } from '#reports/report';
import type { CashFlowReport, FinanceReport, FinanceReportRows, TableReport } from '#reports/report-view';
import type { PropertyMatch, SiteAnalytics } from '#reports/dashboard-answers';
import type { UserPerformanceReport } from '#reports/user-performance';
import { columnKey, fieldKey, sourceKey, valueKey } from '#reports/report-keys';
import { resultTable, totalsOf } from '#reports/view/tables/result-table';
import type { PipelineGroup } from '#deals/pipelines/pipeline';
import { reportedInvoices } from './sources/finance-source.ts';
import { propertyRecords } from '#local/properties/property-records';
import { lastDue, mailedChoices, mailsReports, sendDueReports } from './files/report-exports.ts';
import { reportRecords } from './report-records.ts';
import { sheetOf, toCsv } from './files/report-file.ts';
import { headingsFor } from './files/report-headings.ts';
import { chosenRows } from './results/report-rows.ts';

const AGENCY = 'serra-azul';
/**
 * Wide enough to take in the demo data and the entries that tests date decades ahead, so a test
 * with this period isn't limited by dates.
 */
const YEARS = 'start_at=2000-01-01&end_at=2090-12-31';
/**
 * The year comes from the agency's own day, not from the clock of the machine, so around New Year
 * the tests ask for the same year as the server.
 */
const year = Number(agencyDay().slice(0, 4));
/** Last year and this one. */
const MONTHS = `start_at=${year - 1}-01-01&end_at=${year}-12-31`;
let server: TestServer;
let ana: TestClient;
/**
 * Holds the reports that exist when the tests begin, by title. Reports that tests make later
 * aren't added, so those are reached by the id that make returns.
 */
let saved: Map<string, Report>;

beforeAll(async () => {
  server = await startTestServer();
  ana = server.as('ana');
  const groups = (await ana.get<ReportGroups>('/reports')).body;
  saved = new Map(Object.values(groups).flatMap(({ reports }) => reports.map((report) => [report.title, report])));
});
afterAll(() => server.close());

/**
 * Opens a demo report by its title. A title that isn't among the saved ones throws here, before
 * any request is sent.
 */
const view = async <T>(title: string, query = '', client = ana): Promise<T> =>
  (await client.get<T>(`/report/${saved.get(title)!.db_id}/view?${query}`)).body;
/**
 * fillReport completes the partial report, so a test names only what matters to it.
 */
const make = async (report: Partial<Report>, client = ana): Promise<string> =>
  (await client.post<{ db_id: string }>('/reports', { report: fillReport(report) })).body.db_id;
/**
 * One value type serves for every column because contentOf matches columns by name and stores the
 * source's own definition, not the one sent.
 */
const columns = (...names: string[]): Report['fields'] => names.map((name) => ({ name, value_type: 'string' }));

it('runs every demo report, each with columns of one length', async () => {
  expect(saved.size).toBeGreaterThan(11);
  for (const { title } of saved.values()) {
    const result = await view<TableReport>(title, YEARS);
    // The title stands on both sides so that a failure names the report that caused it.
    expect([title, result.title]).toEqual([title, title]);
    // The other sources answer with values of another shape, without a list for each column, so
    // the comparison of lengths below doesn't fit them.
    if (!['deal', 'property', 'contact_and_lead', 'calendar'].includes(result.source)) continue;
    // Values are kept by column, and one row is read across the lists at the same index. Lists of
    // different lengths would shift cells into the wrong row. An empty group has no length at all,
    // which is why the size may also be 0.
    for (const lists of Object.values(result.values))
      expect(new Set(lists.map((list) => list.length)).size).toBeLessThan(2);
  }
});

it('lists stages in the order of their board', async () => {
  const { data } = await view<TableReport>('Negócios por etapa', YEARS);
  const [stages] = data['items']!.group_values as unknown[][];
  const groups = (await ana.get<PipelineGroup[]>('/pipeline-groups?with_pipelines=true')).body;
  const board = groups.find(({ name }) => name === 'Vendas')!.pipelines.map(({ name }) => name);
  // Stages without deals may be absent from the report, so the board is first cut down to the
  // stages present. What is left must match in order as well as in content.
  expect(stages).toEqual(board.filter((name) => stages!.includes(name)));
});

// Compares the same money along different routes: the rent portfolio with the list of leases, the
// incomes with the cash book, and the cash flow with both its own monthly sums and the book.
it('agrees with the lists of leases and transactions', async () => {
  const portfolio = await view<FinanceReport>(
    'Carteira de aluguéis',
    `${YEARS}&lease_type=residential,commercial,no_residential,industry,self_storage`,
  );
  const list = (await ana.get<LeaseList>('/leases')).body;
  const { items, total } = portfolio.values as FinanceReportRows;
  expect([items.length, total[0], total[3]]).toEqual([list.count, list.value_total, list.management_fee_total]);

  const book = (await ana.get<FinancialTransactionList>(`/financial/transactions?${MONTHS}`)).body;
  const incomes = await view<FinanceReport>(
    'Contas a Receber (Recebimentos)',
    `${MONTHS}&show_category_third_administration=true`,
  );
  const { income, income_pending, expense } = book.totals!;
  const [every, paid] = (incomes.values as FinanceReportRows).total;
  // The first total includes pending incomes and is a sum of two floating-point numbers here, so
  // it is compared to two decimals. The paid total is taken from the book as it is and must match
  // exactly.
  expect([every, paid]).toEqual([expect.closeTo(income + income_pending, 2), income]);

  const flow = await view<CashFlowReport>('Fluxo de caixa', MONTHS);
  // Two years make 24 monthly columns. One label stands before them and one for the total after
  // them, which gives 26.
  expect(flow.group_labels).toHaveLength(26);
  expect(flow.values.total_incomes.at(-1)).toBe(income);
  // The rows in values carry expenses as negative amounts, while the book gives them as positive
  // ones. In data they are positive again, which is why the balance below subtracts them.
  expect(flow.values.total_expenses.at(-1)).toBe(-expense);
  // Also where accounts were opened with money in them.
  const { accounts } = (await ana.get<{ accounts: FinancialAccount[] }>('/financial/accounts')).body;
  // Days are written with the year first, so sorting them as text puts the earliest opening first.
  const opened = accounts.map((account) => account.start_at!).sort()[0]!;
  // Starts 40 days before the first account was opened and ends 100 days after, so the opening
  // falls inside the period and its money has to show up in a balance on the way.
  const since = `start_at=${addDays(opened, -40)}&end_at=${addDays(opened, 100)}`;
  for (const { data } of [flow, await view<CashFlowReport>('Fluxo de caixa', since)]) {
    const at = (name: keyof CashFlowReport['data'], month: number): number => data[name]![month] as number;
    // Holds for each column: what was there before, plus incomes, minus expenses, is what remains.
    // With 100 before, 50 in and 30 out, the final balance has to be 120.
    for (const month of data.final_balance.keys())
      expect(at('final_balance', month)).toBeCloseTo(
        at('previous_balance', month) + at('total_incomes', month) - at('total_expenses', month),
        2,
      );
  }
  const both = await view<CashFlowReport>('Fluxo de caixa', `${MONTHS}&cash_flow_type=realized_and_predicted`);
  // When predictions are asked for, a cell becomes a pair: first the amount with pending entries,
  // then what has been paid.
  expect(both.values.total_incomes.at(-1)).toEqual([expect.closeTo(income + income_pending, 2), income]);

  // A period of many years gets one column for each year.
  const years = await view<CashFlowReport>('Fluxo de caixa', `start_at=2019-05-10&end_at=${year}-12-31`);
  // The period starts in May 2019, yet its first column is the whole label '2019'. Index 0 is the
  // label before the periods, so the years are read from index 1.
  expect(years.group_labels.map(({ name }) => name).slice(1, 3)).toEqual(['2019', '2020']);
  expect(years.group_labels.at(-2)!.name).toBe(String(year));
  // Both periods end on the same day, so the last balance must be the same whether the columns are
  // years or months, and however early the period starts.
  expect(years.data.final_balance.at(-1)).toBe(flow.data.final_balance.at(-1));
});

it("expects the open invoices of a firm of services in its cash flow, but not an estate agency's rents", async () => {
  const due = agencyDay();
  // Reads four pairs of [predicted, paid] for a single day: incomes and final balance from the
  // cash flow, then incomes and balance from the cash book. Keeping them in one order lets the
  // caller compare both answers before and after an invoice in a single step.
  const flowOf = async (agency: string): Promise<number[][]> => {
    const client = server.as('ana', agency);
    const groups = Object.values((await client.get<ReportGroups>('/reports')).body);
    const report = groups.flatMap(({ reports }) => reports).find(({ group_by }) => group_by === 'cash_flow')!;
    const query = `start_at=${due}&end_at=${due}&cash_flow_type=realized_and_predicted`;
    const book = await client.get<FinancialTransactionList>(`/financial/transactions?start_at=${due}&end_at=${due}`);
    const { data } = (await client.get<CashFlowReport>(`/report/${report.db_id}/view?${query}`)).body;
    const { totals, balances, previous_balance, previous_predicted_balance } = book.body;
    // If the day has no balance entry of its own, the balance from before the period still stands
    // and is used instead.
    return [
      data.total_incomes.at(-1) as number[],
      data.final_balance.at(-1) as number[],
      [totals!.income_pending, totals!.income],
      [
        balances?.at(-1)?.predicted_balance ?? previous_predicted_balance!,
        balances?.at(-1)?.balance ?? previous_balance!,
      ],
    ];
  };
  // The same steps run for both kinds of agency. An invoice of 90 must raise the predicted amounts
  // by 90 for the firm of services and by 0 for the estate agency.
  for (const [agency, expected] of [
    ['porto-servicos', 90],
    [AGENCY, 0],
  ] as const) {
    const before = await flowOf(agency);
    const [payer] = contactRecords(server.services).all(agency, { type: 'person' });
    const items = [fillInvoiceItem({ description: 'Vistoria', value: 90 })];
    const contact = { db_id: String(payer!.db_id) } as Invoice['contact'];
    const draft = fillInvoice({ contact, items, due_date: due });
    expect((await server.as('ana', agency).post('/invoices', draft)).status).toBe(200);
    const after = await flowOf(agency);
    // Only the difference counts, since both agencies already have entries on that day. For the
    // firm of services each pair becomes [90, 0]: more is expected, but nothing more has been
    // paid. Rounding removes the traces of floating-point subtraction.
    const more = after.map(([predicted, paid], i) => [predicted! - before[i]![0]!, paid! - before[i]![1]!]);
    expect(more.flat().map(Math.round)).toEqual([expected, 0, expected, 0, expected, 0, expected, 0]);
  }
});

it('groups contacts of the same name separately', async () => {
  const { services } = server;
  const [one, other] = contactRecords(services).page(AGENCY, { limit: 2 }).rows as [StoredContact, StoredContact];
  // The groups are compared as a whole below, so this has to be a day on which no other
  // transaction falls due.
  const date = '2089-05-10';
  // Two contacts are booked under one name. Grouping by name alone would give a single group of
  // 35; the expected groups are 30, from 10 and 20, and 5, told apart by the contact's code.
  for (const [contact, value] of [
    [one, 10],
    [one, 20],
    [other, 5],
  ] as const)
    bookTransaction(services, AGENCY, {
      transaction_type: 'income',
      value,
      due_date: date,
      contact: { db_id: String(contact.db_id), type: contact.type, name: 'Maria Silva' },
    });
  const id = await make({
    title: 'B',
    source: 'finances',
    fields: columns('contact', 'original_value'),
    group_by: 'contact',
  });
  const { values } = (await ana.get<FinanceReport>(`/report/${id}/view?start_at=${date}&end_at=${date}`)).body;
  const totals = Object.entries(values).map(([name, { total }]) => [name, total[0]]);
  expect(new Map(totals as [string, number][])).toEqual(
    new Map([
      [`Maria Silva (${one.code})`, 30],
      [`Maria Silva (${other.code})`, 5],
    ]),
  );
});

// A balance would give away the hidden expenses, as it could be compared with the incomes. The
// test therefore expects no previous balance and a final balance that is just the incomes of the
// same column.
it('leaves transactions that a reader may not see out of the cash flow and its balance', async () => {
  const { documents } = server.services;
  const [place, rafael] = ['serra-azul:rafael-antunes', server.as('rafael')];
  const rules = documents.get<UserRules>('rules', place)!;
  // Only the allowed transaction types are replaced. The other rules for finances are copied, so
  // the reader may still open the report.
  documents.set('rules', place, { ...rules, finances: { ...rules.finances, transaction_type: ['income'] } });
  const { data } = await view<CashFlowReport>('Fluxo de caixa', MONTHS, rafael);
  // The expected object refers to the answer's own incomes, so it tests the relation between the
  // rows, not the amounts. A previous_balance with a value would make the comparison fail.
  expect(data).toEqual({
    total_incomes: data.total_incomes,
    total_expenses: data.total_incomes.map(() => 0),
    final_balance: data.total_incomes,
  });
  const { filters } = (await rafael.get<ReportStructure[]>('/reports/structures')).body.find(
    ({ source }) => source === 'finances',
  )!;
  // The choice offered in the filter is narrowed too, so the reader isn't offered a type they may
  // not see.
  expect(filters.find(({ field }) => field === 'transaction_type')!.values).toEqual(['income']);
  // The server is shared, so the reader's former rules go back for the tests that follow.
  documents.set('rules', place, rules);
});

// Opens one report in three ways: as a whole, by month after its graph became a line, and by year.
// The number of deals must be the same however they are divided.
it('groups and counts, over all and month by month', async () => {
  const id = await make({ title: 'A', source: 'deal', fields: columns('code', 'value', 'status'), group_by: 'status' });
  const read = async (query: string): Promise<TableReport> =>
    (await ana.get<TableReport>(`/report/${id}/view?${query}`)).body;
  const whole = await read(`${YEARS}&pipeline_group_id=all`);
  // Without periods, group_values holds three lists of one length: the names, the number of deals
  // and their value, matched by index.
  const [names, counts, values] = whole.data['items']!.group_values as [string[], number[], number[]];
  expect(names).toContain('Em andamento');
  expect(values).toHaveLength(names.length);
  // The graph type is part of the saved report. From here on the same report answers by period, so
  // the read of the whole has to come before this.
  await ana.post(`/report/${id}`, { report: { graph_type: 'line' } });
  const months = [-2, -1, 0].map((later) => addMonths(firstOfMonth(agencyDay()), later));
  // Begins on the 15th of the month before last. A month that is only partly covered still gets
  // its own key, so three are expected.
  const line = await read(`start_at=${addDays(months[0]!, 14)}&end_at=${agencyDay()}`);
  // Keys are written as month and year: '2026-03-01' becomes '03-2026'.
  expect(Object.keys(line.data)).toEqual(months.map((day) => `${day.slice(5, 7)}-${day.slice(0, 4)}`));
  const years = await read(`${YEARS}&periodicity=year`);
  // By period, the first entry of group_values maps each group to its count. Adding up all groups
  // of all years gives the number to compare with the whole.
  const sum = Object.values(years.data).flatMap(({ group_values }) =>
    Object.values((group_values as Record<string, number>[])[0]!),
  );
  expect(sum.reduce((a, b) => a + b, 0)).toBe(counts.reduce((a, b) => a + b, 0));
  // A period without deals gives an empty object, not periods full of zeros.
  expect((await read('start_at=1990-01-01&end_at=1990-12-31')) as object).toEqual({});
});

it('has a translation for every source, field, filter and value', async () => {
  // Takes the keys from the structures that the server offers, so a new source, field or filter
  // value is covered without a change here. Columns are looked up in both forms of their key.
  const keys = (await ana.get<ReportStructure[]>('/reports/structures')).body.flatMap(
    ({ source, fields, filters, groups }) => [
      sourceKey(source),
      ...[...fields, ...groups].flatMap(({ name }) => [fieldKey(source, name), columnKey(name), columnKey(name, true)]),
      ...filters.flatMap(({ field, conditions, values }) => [
        fieldKey(source, field),
        ...conditions,
        ...values.map((value) => valueKey(source, field, value)),
      ]),
    ],
  );
  const textOf = headingsFor({});
  // A key without a translation comes back unchanged. Filtering for those names the missing keys
  // when the test fails.
  expect(keys.filter((key) => textOf(key) === key)).toEqual([]);
});

it.each(['Negócios por etapa', 'Conversão do ano', 'Contatos por mídia de origem'])(
  'each group of "%s" opens as many records as it counts, but not for readers of a public link',
  async (title) => {
    const result = await view<TableReport>(title, YEARS);
    // The first row of a conversion report is left out, because its count isn't compared with a
    // list of records here.
    const groups = resultTable(result).rows.slice(result.group_by === 'conversion' ? 1 : 0);
    // The first cell is the group's name. With periods, each further cell is a count and they are
    // added up; without them, only the cell after the name is a count.
    const counted = groups.map(({ cells: [, ...cells] }) =>
      (result.periodicity ? cells : cells.slice(0, 1)).reduce((sum: number, cell) => sum + Number(cell), 0),
    );
    // With a key, resultTable gives the records behind that group, and there must be as many as
    // the group has counted.
    expect(groups.map(({ key }) => resultTable(result, key).rows.length)).toEqual(counted);
    expect(totalsOf(result).quantTotal).toBe(counted.reduce((sum, count) => sum + count));

    const { link } = (await ana.post<{ link: string }>(`/report/${saved.get(title)!.db_id}/link`)).body;
    // The address ends in '#/reports/12/abc', which splits into '#', 'reports', '12' and 'abc'.
    // The token is base64url, which has no slash, so it stays in one piece.
    const [, , id, token] = new URL(link).hash.split('/');
    const { body } = await ana.get<TableReport>(`/reports/${id}/view/${token}?${YEARS}`);
    // These reports show counts, so a visitor gets at most the id and value columns and no others
    // that would describe the single records.
    expect(body.labels.filter(({ name }) => name !== 'id' && name !== 'value')).toEqual([]);
  },
);

it('lets readers of a public link group money only by the columns that they see', async () => {
  const id = await make({ title: 'D', source: 'finances', fields: columns('category', 'original_value') });
  const token = (await ana.post<{ link: string }>(`/report/${id}/link`)).body.link.split('/').at(-1);
  const groupedBy = async (name: string): Promise<string> =>
    (await ana.get<FinanceReport>(`/reports/${id}/view/${token}?${YEARS}&group_by=${name}`)).body.group_by;
  // The column 'contact' isn't in the report, so grouping by it is ignored and comes back as ''.
  // Otherwise a visitor could read the names of contacts out of the group titles.
  expect([await groupedBy('category'), await groupedBy('contact')]).toEqual(['category', '']);
});

// The viewer asks for all groups, but a condition of 'different' still holds: of groups 3 and 4
// only the row of group 4 is left. This applies to signed-in readers too, as the last argument is
// false.
it('keeps a pipeline group that the report excludes out, whichever group the viewer chooses', () => {
  const rows = ['3', '4'].map((pipeline_group, id) => ({ id, created_at: '2026-03-05', pipeline_group }));
  const filters = [{ field: 'pipeline_group', condition: 'different', value: '3', value_type: 'select' }];
  expect(chosenRows(rows, { source: 'deal', filters }, { pipeline_group_id: 'all' }, '2026-03-10', false)).toEqual([
    rows[1],
  ]);
});

it('writes totals, subcategories and predictions into files as the screen has them', async () => {
  const expenses = await view<FinanceReport>(
    'Despesas por categoria',
    `${MONTHS}&show_category_third_administration=true`,
  );
  const { expense, expense_pending } = (await ana.get<FinancialTransactionList>(`/financial/transactions?${MONTHS}`))
    .body.totals!;
  // Handing over a function that returns its key keeps headings untranslated, so rows can be
  // recognised by key in any language.
  const { rows } = sheetOf(expenses, (key) => key);
  expect(rows.at(-1)!.at(-1)).toBeCloseTo(expense + expense_pending, 2);
  // One subtotal row is expected for each category.
  expect(rows.filter(([first]) => /^subscription_subtotal/.test(String(first)))).toHaveLength(
    Object.keys(expenses.values).length,
  );
  const flow = sheetOf(await view('Fluxo de caixa', `${MONTHS}&cash_flow_type=realized_and_predicted`), (key) => key);
  // Each row has one cell for the name, then two, predicted and paid, for each of the 24 months
  // and for the total: 1 + 2 * 25 = 51. The headings must have the same width.
  expect(new Set([flow.columns, ...flow.rows].map((row) => row.length))).toEqual(new Set([1 + 2 * 25]));
  // The four spaces in front belong to the expected text: they set a subcategory apart from its
  // category, since a file has no other indentation.
  expect(flow.rows.map(([name]) => name)).toContain('    Aluguel recebido');
});

it('shows each user what their rights allow', async () => {
  const deals = await make({ title: 'B', source: 'deal', fields: columns('user') });
  const users = async (client: TestClient): Promise<unknown[]> => {
    const { values } = (await client.get<TableReport>(`/report/${deals}/view?${YEARS}`)).body;
    // The first list holds the leading id column, so the only chosen column is at index 1.
    return [...new Set(values['items']![1])];
  };
  expect((await users(ana)).length).toBeGreaterThan(2);
  // Leaves the user only their own deals and no finances. These rules aren't put back, so they
  // also apply to this user in later tests.
  server.services.documents.update('rules', `${AGENCY}:bruno-nakamura`, {
    deal: { own: 'read_write', other: 'without_permission' },
    finances: {},
  });
  const bruno = server.as('bruno');
  expect(await users(bruno)).toEqual(['Bruno Nakamura']);
  expect(await bruno.get(`/report/${saved.get('Fluxo de caixa')!.db_id}/view`)).toMatchObject({
    status: 403,
    body: { message: 'User has no permission' },
  });
  expect((await bruno.get<ReportStructure[]>('/reports/structures')).body.map(({ source }) => source)).not.toContain(
    'finances',
  );
  // The user may read this report, since its source is open to them, but didn't make it and isn't
  // an administrator. Changing it and sharing it are therefore both refused.
  expect((await bruno.post(`/report/${deals}`, { report: { title: 'Mine' } })).status).toBe(403);
  expect((await bruno.post(`/report/${deals}/link`)).status).toBe(403);
});

it('shows a shared report to everybody who has its link, and no other report', async () => {
  const filters = [{ field: 'status', condition: 'equal', value: 'win', value_type: 'select' }];
  const id = await make({ title: 'C', source: 'deal', fields: columns('title', 'status'), filters });
  const path = `/report/${id}/link`;
  // Reading the link doesn't create one: before the first post the answer is empty, and afterwards
  // it repeats the address that the post gave.
  expect((await ana.get(path)).body).toEqual({});
  const { link } = (await ana.post<{ link: string }>(path)).body;
  expect((await ana.get(path)).body).toEqual({ link });
  expect((await server.as('thiago').get(path)).status).toBe(403);
  const [, , key, token] = new URL(link).hash.split('/');
  expect(key).toBe(id);
  // Diego works in another agency and has no rights in this one.
  const stranger = server.as('diego', 'vale-grande');
  const open = (query = ''): ReturnType<typeof stranger.get<TableReport>> =>
    stranger.get(`/reports/${id}/view/${token}?${YEARS}${query}`);
  const { body } = await open('&pipeline_group_id=all');
  expect(body.report_shared).toBe(true);
  // Two columns were chosen, and the leading id makes three. The status is thus at index 2.
  expect(body.values['items']).toHaveLength(3);
  expect(new Set(body.values['items']![2])).toEqual(new Set(['Ganho']));
  expect(body.values['items']![0]![0]).toBe(1);
  // The token is valid, but for another report. sharedReport compares the id in the path with the
  // link's own report and answers 404 if they differ.
  expect((await stranger.get(`/reports/${saved.get('Fluxo de caixa')!.db_id}/view/${token}`)).status).toBe(404);
  await ana.delete(path);
  // Removing the link takes effect at once, because each visit looks the token up again.
  expect((await open()).status).toBe(404);
});

it('lets viewers of a shared report choose a period, but only within its own dates and pipeline groups', () => {
  const rows = ['2026-01-05', '2026-02-05', '2026-03-05'].map((created_at, id) => ({
    id,
    created_at,
    pipeline_group: id === 1 ? '4' : '3',
  }));
  const filters = [
    { field: 'created_at', condition: 'greater_equal', value: '2026-02-01', value_type: 'date' },
    { field: 'pipeline_group', condition: 'equal', value: '3', value_type: 'select' },
  ];
  const asked = { start_at: '2026-01-01', end_at: '2026-12-31', pipeline_group_id: 'all' };
  const ids = (shared: boolean): number[] =>
    chosenRows(rows, { source: 'deal', filters }, asked, '2026-03-10', shared).map((row) => row.id);
  // A signed-in reader's choices replace the saved dates and group, so all three rows are found.
  // On a public link they only narrow further: row 0 is before February, row 1 belongs to group 4,
  // and only row 2 passes both filters.
  expect([ids(false), ids(true)]).toEqual([[0, 1, 2], [2]]);
});

it('writes report files, and sends each scheduled report once', async () => {
  const before = (await ana.get<{ notifications: unknown[] }>('/notifications')).body.notifications.length;
  for (const format of ['pdf', 'csv'])
    for (const { db_id } of saved.values())
      expect(
        (await ana.post(`/report/${db_id}/export`, { format, start_at: `${year}-01-01`, end_at: `${year}-12-31` }))
          .status,
      ).toBe(200);
  const { notifications } = (await ana.get<{ notifications: { url?: string }[] }>('/notifications')).body;
  expect(notifications.length).toBeGreaterThanOrEqual(before);
  const csv = notifications.find((one) => one.url?.includes('.csv'))!.url!;
  // The path has a random id and then a readable file name made of plain letters and hyphens,
  // followed by the query with the key.
  expect(csv).toMatch(/\/[0-9a-f-]{36}\/[a-z][a-z-]*\.csv\?/);
  expect(
    server.services.files
      .get(csv.slice(7).split('?')[0]!, new URL(csv, 'http://a').searchParams.get('key')!)!
      .content.toString(),
  ).toMatch(/^\ufeff.+;.+\r\n/);

  const sent: string[] = [];
  // Replaces the sending of mail for this server by a function that records the subject, so the
  // test can count what would have gone out.
  mailsReports.set(server.services, (_, { subject }) => sent.push(subject));
  // Finds the reports that have both a schedule and at least one recipient, which is what the
  // 'sent' column stands for.
  const scheduled = reportRecords(server.services).all(AGENCY, { sent: true });
  // 40 days ahead is longer than any month, so daily, weekly and monthly reports have all come due
  // by then.
  const later = new Date(Date.now() + 40 * 86_400_000);
  sendDueReports(server.services, later);
  // A second run at the same moment must send nothing more. The comparison below would otherwise
  // find each title twice.
  sendDueReports(server.services, later);
  expect(sent.sort()).toEqual(scheduled.map((report) => report.title).sort());
});

it('tells the author once that a scheduled report is no longer sent because they may not read it', async () => {
  const { services } = server;
  const id = await make({ title: 'Perdido', source: 'leases', fields: columns('code') }, server.as('leticia'));
  const { created_by } = reportRecords(services).get(AGENCY, id)!;
  const schedule = { freq: 'daily', week_day: 1, day: 1, month: 1, hour: '08:00' } as const;
  // Last sent three days ago, so a daily report is due now, whatever the time of day.
  const sent_at = new Date(Date.now() - 3 * 86_400_000).toISOString();
  reportRecords(services).update(AGENCY, id, { schedule, recipients: ['socio@correio.exemplo'], sent_at });
  const rules = ['rules', `${AGENCY}:${created_by}`] as const;
  const before = services.documents.get(...rules)!;
  // Empty rules take away the author's right to read the source while the report and its schedule
  // stay as they are.
  services.documents.set(...rules, {});
  const mailed: string[] = [];
  mailsReports.set(services, (_, { subject }) => mailed.push(subject));
  // Several runs in a row show that the notice isn't repeated: three runs must leave one
  // notification and no mail.
  for (let minute = 0; minute < 3; minute++) sendDueReports(services);
  services.documents.set(...rules, before);
  expect(mailed).not.toContain('Perdido');
  const { notifications } = (
    await server.as('leticia').get<{ notifications: { description: string }[] }>('/notifications')
  ).body;
  expect(notifications.filter(({ description }) => description === 'Perdido')).toHaveLength(1);
});

it('stops sending reports to colleagues when their access ends', async () => {
  const { services } = server;
  const report = { title: 'Equipe', source: 'deal', fields: columns('code') };
  const id = await make(report);
  const schedule = { freq: 'daily', week_day: 1, day: 1, month: 1, hour: '08:00' } as const;
  const { email, databases_config } = services.documents.get<UserProfile>('usersProfile', 'rafael-antunes')!;
  const recipients = [email.toLowerCase(), 'socio@correio.exemplo'];
  // Sets the colleague's access, makes the report due again by moving sent_at back, and returns
  // who would get it. Without the new sent_at the second call would find nothing to send.
  const mailed = (active: boolean): string[] => {
    const sent_at = new Date(Date.now() - 3 * 86_400_000).toISOString();
    reportRecords(services).update(AGENCY, id, { schedule, recipients, sent_at });
    const accounts = databases_config.map((account) => ({ ...account, active }));
    services.documents.update('usersProfile', 'rafael-antunes', { databases_config: accounts });
    const addresses: string[] = [];
    // Other reports may be due in the same run, so only the recipients of this one are collected.
    mailsReports.set(services, (_, { to, subject }) => subject === 'Equipe' && addresses.push(...to));
    sendDueReports(services);
    return addresses;
  };
  // Without access only the outside recipient is left; with access both are. The active state
  // comes last, so the colleague ends the test with access.
  expect([mailed(false), mailed(true)]).toEqual([recipients.slice(1), recipients]);
});

it("shows the system's words in the reader's language", async () => {
  const id = await make({ title: 'A', source: 'deal', fields: columns('status') });
  const { link } = (await ana.post<{ link: string }>(`/report/${id}/link`, {})).body;
  // This request goes to the server directly, not through a test client, so the path needs its
  // '/v1' and the language header can be set freely.
  const url = `/v1/reports/${id}/view/${link.split('/').at(-1)}?${YEARS}`;
  const read = async (language: string): Promise<string> =>
    (await server.app.inject({ url, headers: { 'accept-language': language } })).body;
  expect([await read('en-US,en;q=0.9'), await read('pt-BR')]).toEqual([
    expect.stringContaining('In progress'),
    expect.stringContaining('Em andamento'),
  ]);
});

it('keeps sending the reports of a user who leaves the agency', async () => {
  const { services } = server;
  const report = { title: 'Semana', source: 'deal', fields: columns('code') };
  // Two ways of leaving are tested: the first report is handed over with its maker's data, while
  // the second stays behind when its maker's account is closed.
  const [given, left] = [await make(report, server.as('bruno')), await make(report, server.as('thiago'))];
  const makerOf = (id: string): string => reportRecords(services).get(AGENCY, id)!.created_by;
  await ana.post('/user/migration-data', { user_from: 'bruno-nakamura', user_to: 'sofia-camargo' });
  expect(makerOf(given)).toBe('sofia-camargo');
  // A state from before doesn't give the report back to the user who left.
  const [first] = revisionRecords(services).all(AGENCY, { kind: 'report', record: given });
  expect((await ana.post(`/revision/report/${first!.db_id}`)).status).toBe(200);
  expect(makerOf(given)).toBe('sofia-camargo');
  const save = (): Promise<unknown> => ana.post(`/report/${left}`, { report: { title: 'Mês' } });
  await save();
  // While the maker is still active, an edit by somebody else doesn't change whose report it is.
  expect(makerOf(left)).toBe('thiago-barreto');
  const profile = services.documents.get<UserProfile>('usersProfile', 'thiago-barreto')!;
  const databases_config = profile.databases_config.map((account) => ({ ...account, active: false }));
  services.documents.update('usersProfile', 'thiago-barreto', { databases_config });
  // Pretends that the report had been handed over before, so that the save below has an older
  // sent_as to replace.
  reportRecords(services).update(AGENCY, Number(left), { sent_as: 'bruno-nakamura' });
  await save();
  // Once the maker has left, whoever saves the report becomes its owner. The rights used for the
  // e-mails become theirs as well, instead of staying with the earlier user.
  expect(reportRecords(services).get(AGENCY, left)).toMatchObject({
    created_by: 'ana-martins',
    sent_as: 'ana-martins',
  });

  // Nor do offer letters send customers to somebody who has left.
  const { db_id } = propertyRecords(services).all(AGENCY, { links: { has: 'thiago-barreto listing broker' } })[0]!;
  const texts = { description: 'Dono aceita menos', site_description: 'Vista livre' };
  propertyRecords(services).update(AGENCY, db_id, texts);
  await ana.post('/reports/offer-letter', { properties_ids: [db_id], with_my_user: false });
  const { notifications } = (await ana.get<{ notifications: { url?: string; title: string }[] }>('/notifications'))
    .body;
  const { url } = notifications.find(({ title }) => title === 'Carta de oferta')!;
  // Reads the bytes as latin1, one character for each byte, so that plain text can be searched for
  // inside the file.
  const letter = (await server.app.inject(url!)).rawPayload.toString('latin1');
  const told = ['Thiago Barreto', 'Ana Martins', ...Object.values(texts)].map((text) => letter.includes(text));
  // The broker who left is missing and the user who asked is named instead. Of the two texts only
  // the site's description appears; the internal one must not reach a customer.
  expect(told).toEqual([false, true, false, true]);
});

// The period of a mailed report depends on when it goes out. A monthly report without a condition
// covers December if sent on 1 or 10 January, but January if sent on the 28th. 'today' means
// yesterday at 08:00 and the same day at 18:00. Weekly mail on Monday 4 January takes the week
// just ended, daily mail the current one. Calendar reports for 'this_month' look ahead and stay in
// the new month.
it.each([
  ['deal', '', 'monthly', '2027-01-01 08:00', '2026-12-01', '2026-12-31'],
  ['deal', '', 'monthly', '2027-01-10 08:00', '2026-12-01', '2026-12-31'],
  ['deal', '', 'monthly', '2027-01-28 08:00', '2027-01-01', '2027-01-31'],
  ['deal', 'last_month', 'monthly', '2027-01-01 08:00', '2026-12-01', '2026-12-31'],
  ['property', 'current_year', 'yearly', '2027-01-01 08:00', '2026-01-01', '2026-12-31'],
  // A Monday. Weeks begin on Sunday.
  ['contact_and_lead', 'this_week', 'weekly', '2027-01-04 08:00', '2026-12-27', '2027-01-02'],
  ['contact_and_lead', 'this_week', 'daily', '2027-01-04 08:00', '2027-01-03', '2027-01-09'],
  ['deal', 'this_month', 'weekly', '2027-01-04 08:00', '2026-12-01', '2026-12-31'],
  ['deal', 'this_month', 'weekly', '2027-01-11 08:00', '2027-01-01', '2027-01-31'],
  ['deal', 'today', 'daily', '2027-01-01 08:00', '2026-12-31', '2026-12-31'],
  ['deal', 'today', 'daily', '2027-01-01 18:00', '2027-01-01', '2027-01-01'],
  ['calendar', '', 'monthly', '2027-01-01 08:00', '2026-12-01', '2026-12-31'],
  ['calendar', 'this_month', 'monthly', '2027-01-01 08:00', '2027-01-01', '2027-01-31'],
  ['invoices', '', 'monthly', '2027-01-01 08:00', '2027-01-01', '2027-01-31'],
] as const)(
  'mails a %s report on "%s" that is sent %s on %s from %s to %s',
  (source, condition, freq, at, ...period) => {
    // Calendar entries are filtered by the day they begin, the other sources by the day they were
    // created. An empty condition stands for a report without a date filter.
    const filters = condition
      ? [{ field: source === 'calendar' ? 'initial_date' : 'created_at', condition, value: '', value_type: 'date' }]
      : [];
    const [day, hour] = at.split(' ') as [string, string];
    expect(mailedChoices({ source, filters }, { freq, hour }, day).period).toEqual(period);
  },
);

// São Paulo is three hours behind UTC here, so 08:00 is 11:00Z. At 10:59Z the daily report was
// last due the day before, at 11:00Z exactly now. Weekday 3 is Wednesday, 4 March. Day 31 falls
// back to the last day of a shorter month: 28 February, and 30 April for the yearly report.
it.each([
  ['daily', '2026-03-10T10:59:00Z', '2026-03-09T11:00:00Z'],
  ['daily', '2026-03-10T11:00:00Z', '2026-03-10T11:00:00Z'],
  ['weekly', '2026-03-10T12:00:00Z', '2026-03-04T11:00:00Z'],
  ['monthly', '2026-03-10T12:00:00Z', '2026-02-28T11:00:00Z'],
  ['yearly', '2026-03-10T12:00:00Z', '2025-04-30T11:00:00Z'],
] as const)('a %s report at %s was last due at %s', (freq, now, due) => {
  expect(lastDue({ freq, week_day: 3, day: 31, month: 4, hour: '08:00' }, new Date(now), 'America/Sao_Paulo')).toEqual(
    new Date(due),
  );
});

it.each(['Administração de terceiros', 'Managed for others'])(
  'leaves bills under "%s" out unless they are asked for',
  async (category) => {
    const day = '2031-03-05';
    const bill = { transaction_type: 'expense', value: 50, due_date: day, category, tags: [category] };
    await ana.post('/financial/transactions', bill);
    const id = await make({ title: category, source: 'finances', fields: columns('category') });
    const name = encodeURIComponent(category);
    const count = async (more = ''): Promise<number> => {
      // Filtering by the tag, which only this bill has, keeps other entries of the day out of the
      // count.
      const query = `start_at=${day}&end_at=${day}&tags=${name}${more}`;
      const { body } = await ana.get<FinanceReport>(`/report/${id}/view?${query}`);
      return (body.values as FinanceReportRows).items.length;
    };
    // The bill is left out by default. It appears when such bills are switched on, or when its
    // category is asked for by name.
    expect([
      await count(),
      await count('&show_category_third_administration=true'),
      await count(`&category=${name}`),
    ]).toEqual([0, 1, 1]);
  },
);

it('leaves the same bills out after their category was renamed', async () => {
  const { body } = await ana.get<FinancialCategoryList>('/financial/categories');
  const [line] = body.expense['Administração de terceiros']!;
  const category = 'Contas de terceiros';
  const path = `/financial/category/${line!.db_id}`;
  expect((await ana.post(path, { ...line!, name: category })).status).toBe(200);
  const day = '2031-04-05';
  // One bill has the subcategory of the renamed entry, the other has one of its own under the same
  // category name.
  for (const subcategory of [line!.subcategory, 'Própria'])
    await ana.post('/financial/transactions', {
      ...{ transaction_type: 'expense', value: 50, due_date: day, category, subcategory, tags: [category] },
    });
  const id = await make({ title: category, source: 'finances', fields: columns('category') });
  const name = encodeURIComponent(category);
  const count = async (more = ''): Promise<number> => {
    const view = await ana.get<FinanceReport>(`/report/${id}/view?start_at=${day}&end_at=${day}&tags=${name}${more}`);
    return (view.body.values as FinanceReportRows).items.length;
  };
  // Only the bill of the renamed entry is left out, so 1 of 2 remains: the rule follows the entry,
  // not the wording of the category. Asking for the category by name shows both.
  expect([await count(), await count(`&category=${name}`)]).toEqual([1, 2]);

  // Moving entries doesn't change whose category it is.
  const [own, other] = body.expense['Escritório']!;
  const move = async (from: typeof line, to: typeof line): Promise<number> => {
    await ana.post(`/financial/category/${from!.db_id}?action=move_transactions`, { move_transactions_to: to!.db_id });
    return count();
  };
  // The first move brings other entries into the renamed one and touches neither tagged bill, so
  // the count stays 1. The second takes the bill that was left out to an ordinary office category,
  // where it counts, making 2.
  expect([await move(own, line), await move(line, other)]).toEqual([1, 2]);
  // The entry was read before the renaming, so posting it sends its old name again.
  await ana.post(path, line!);
});

it('writes typed text into spreadsheets as text', () => {
  const sheet = {
    title: '',
    columns: [{ name: 'a', value_type: 'string' as const }],
    rows: [['=1+1'], ['+55 (11) 9'], ['a;"b"'], ['-HYPERLINK()']],
  };
  // Spreadsheets take a cell that begins with '=' or '-' for a formula, so an apostrophe goes in
  // front. The phone number keeps its plus sign unchanged. A cell with a semicolon or quotes is
  // put in quotes, with its own quotes doubled.
  expect(toCsv(sheet, (name) => name).toString()).toBe(
    `\u{feff}a\r\n'=1+1\r\n+55 (11) 9\r\n"a;""b"""\r\n'-HYPERLINK()\r\n`,
  );
});

it('reports on the invoices that the invoices area hands over', async () => {
  const one = {
    invoice_id: '5',
    code: '9',
    contract_code: '',
    contact: null,
    description: '',
    due_date: '2026-03-05',
    paid_at: null,
    payment_method: '',
  };
  const sums = { category: '', subcategory: '', original_value: 100, interest_value: 2, total_value: 102 };
  const terms = { discount: 0, fine_percent: 0, interest_percent: 0, payments: [] };
  // Hands over one invoice of each status with the same amounts, so any total shows directly how
  // many invoices were counted.
  reportedInvoices.set(server.services, () =>
    (['pending', 'paid', 'canceled', 'deleted'] as const).map((status) => ({ ...one, ...sums, ...terms, status })),
  );
  const report = 'Faturas por situação';
  const { values, totals } = await view<FinanceReport>(report, 'group_by=status');
  // The deleted invoice has no group unless it is asked for.
  expect(Object.keys(values)).toEqual(['canceled', 'paid', 'pending']);
  expect((values as Record<string, FinanceReportRows>)['paid']!.total).toEqual([100, 0, 2, 102]);
  // Canceled invoices count only in their own group.
  expect((values as Record<string, FinanceReportRows>)['canceled']!.total).toEqual([100, 0, 2, 102]);
  // Paid and pending are added up, 2 * 100 and 2 * 102; the canceled one isn't.
  expect(totals).toEqual([200, 0, 4, 204]);
  const people = await view<FinanceReport>(report, 'group_by=contact');
  // Invoices without a contact share the group 'none'. It also holds the canceled one's status out
  // of its total, so it equals the overall totals.
  expect((people.values as Record<string, FinanceReportRows>)['none']!.total).toEqual(totals);
  const deleted = await view<FinanceReport>(report, 'group_by=contact&status=deleted');
  expect([deleted.values, deleted.totals]).toMatchObject([
    { none: { items: [{ status: 'deleted' }] } },
    [100, 0, 2, 102],
  ]);

  // Readers of a public link never see deleted invoices, even if they ask for them.
  const { link } = (await ana.post<{ link: string }>(`/report/${saved.get(report)!.db_id}/link`)).body;
  const [, , key, token] = new URL(link).hash.split('/');
  const { body } = await ana.get<FinanceReport>(`/reports/${key}/view/${token}?group_by=status&status=deleted`);
  expect(body.values).toEqual({});
});

it('answers the cards of the home page', async () => {
  const matches = (await ana.get<PropertyMatch[]>('/property/match-reports')).body;
  expect(matches.length).toBeGreaterThan(0);
  const { analytics, properties_most_seen } = (await ana.get<SiteAnalytics>('/reports/site-analytics')).body;
  expect([analytics?.simulated, properties_most_seen.length]).toEqual([true, 5]);
  const { general, deals } = (await ana.get<UserPerformanceReport>('/user/bruno-nakamura/performance')).body;
  const counted = Object.values(deals).flatMap((months) => Object.values(months));
  // The deals are given by group and month. Added up, they must match the number in the general
  // part.
  expect(counted.reduce((a, b) => a + b, 0)).toBe(general.deals);
  const { db_id } = matches[0]!.property;
  expect((await ana.post('/reports/offer-letter', { properties_ids: [db_id], with_my_user: false })).status).toBe(200);
  // No property has the id 0, so no letter is made and the answer is 404.
  expect((await ana.post('/reports/offer-letter', { properties_ids: [0] })).status).toBe(404);
  const first = await ana.post('/trainova/access');
  // A repeated request must get the same answer as the first, not a new one.
  expect((await ana.post('/trainova/access')).body).toEqual(first.body);
});
