/*
 * Checks over HTTP that the dashboard's figures agree with the reports, the board, the ranking and
 * the stored records, and that rights hide what a user may not see. Each test runs against its own
 * server, with ana as the default client. Expected values are mostly read from a second route or
 * from the records, not written down as numbers, so a change in how one side counts makes the two
 * disagree.
 */
import { type Day, firstOfMonth, lastOfMonth } from '#core/dates/day';
import { sumMoney } from '#core/money/money';
import type { Deal } from '#deals/deal';
import type { DealsGroup, PipelineStageSummary, RankedUser } from '#deals/deal-board';
import { contactRecords } from '#local/contacts/contact-records';
import { agencyDay } from '#local/settings/agency-day';
import { dealRecords } from '#local/deals/deal-records';
import { pipelineGroups, usualGroup } from '#local/deals/pipelines/pipeline-records';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';
import type { ListedInMonth } from '#properties/property-answers';
import type { BirthdayContact, MediaSourceReport, UserBilling } from '#reports/dashboard-answers';
import { fillReport, type Report } from '#reports/report';
import type { TableReport } from '#reports/report-view';
import type { UserPerformanceReport } from '#reports/user-performance';

const AGENCY = 'serra-azul';
let server: TestServer;
let ana: TestClient;

beforeEach(async () => {
  server = await startTestServer();
  ana = server.as('ana');
});
afterEach(() => server.close());

/**
 * The status isn't checked here, so a refused request only shows when the body is compared.
 */
const read = async <T>(path: string, client = ana): Promise<T> => (await client.get<T>(path)).body;
const sum = (numbers: number[]): number => numbers.reduce((a, b) => a + b, 0);

/** Saves a report and returns a function that reads its columns for a month. */
async function report(source: string, columns: string, date: string): Promise<(month: Day) => Promise<unknown[][]>> {
  // The names are separated by spaces, and their order is the order of the columns returned.
  const fields = columns.split(' ').map((name) => ({ name, value_type: 'string' }));
  // The filter names the date field that counts; start_at and end_at of each request then choose
  // the month.
  const filters = [{ field: date, condition: 'this_month', value: '', value_type: 'date' }];
  const saved = await ana.post<{ db_id: string }>('/reports', {
    report: fillReport({ title: 'T', source, fields, filters } as Partial<Report>),
  });
  expect(saved.status).toBe(200);
  return async (month) => {
    const view = await read<Partial<TableReport>>(
      `/report/${saved.body.db_id}/view?start_at=${month}&end_at=${lastOfMonth(month)}`,
    );
    // Columns are found by label, because the view may hold more columns than were asked for. One
    // that is missing reads as an empty list.
    const at = (name: string): number => view.labels!.findIndex((label) => label.name === name);
    return fields.map(({ name }) => view.values?.['items']?.[at(name)] ?? []);
  };
}

it('bills the same deals as the reports count, month by month', async () => {
  // Two reports are needed, because won deals count in the month they closed and new ones in the
  // month they were made.
  const closed = await report('deal', 'status value commission', 'final_date');
  const made = await report('deal', 'code', 'created_at');
  const billings = await read<Required<UserBilling>[]>('/user-billing?all_users=true');
  expect([billings.length, billings.at(-1)!.month]).toEqual([12, firstOfMonth(agencyDay())]);
  // Without at least one sale, the loop below could pass by comparing zeros.
  expect(billings.some(({ total_sale }) => total_sale)).toBe(true);
  for (const { month, total_sale, total_rent, total_commission, new_deals } of billings) {
    const [status, values, commissions] = await closed(month);
    // Picks the rows whose status at the same position is won, whether the report gives the code
    // or the Portuguese word.
    const won = (column: unknown[] = []): number =>
      sumMoney(column.filter((_, i) => /^(win|Ganho)$/.test(String(status![i]))) as number[]);
    // The report doesn't split sales from rentals, so both totals are added first. The month
    // stands on both sides so that a failure shows which one differs.
    expect([month, sumMoney([total_sale, total_rent]), total_commission, new_deals]).toEqual([
      month,
      won(values),
      won(commissions),
      (await made(month))[0]!.length,
    ]);
  }
});

it('shows the same figures of a user on billing, ranking, x-ray and team', async () => {
  const bruno = server.as('bruno');
  const billings = await read<Required<UserBilling>[]>('/user-billing', bruno);
  // The latest month with a sale by Bruno; the test data must contain one.
  const { month, total_sale, new_deals } = billings.findLast((one) => one.total_sale)!;
  // '2027-03-01' gives '2027' and 3, matching the keys of the monthly counts, which have no
  // leading zero.
  const [year, number] = [month.slice(0, 4), Number(month.slice(5, 7))];
  const ranking = await read<RankedUser[]>(`/users/ranking?deal_interest=buy&year=${year}&month=${number}`);
  const own = await read<UserPerformanceReport>('/user/bruno-nakamura/performance', bruno);
  const team = await read<UserPerformanceReport[]>('/users/performance');
  expect(ranking.find(({ db_id }) => db_id === 'bruno-nakamura')!.value).toBe(total_sale);
  // A month without deals has no key at all, hence the 0.
  expect(own.deals[year]?.[number] ?? 0).toBe(new_deals);
  expect(team.find(({ user }) => user.db_id === 'bruno-nakamura')!.general).toEqual(own.general);
  // Guests and users who have left are not listed.
  expect(team.map(({ user }) => user.db_id.split('-')[0]).sort()).toEqual([
    'ana',
    'bruno',
    'leticia',
    'rafael',
    'sofia',
    'thiago',
  ]);
  const listed = await read<ListedInMonth[]>('/reports/properties?report_name=properties_catched', bruno);
  // Makes sure that the loop below has something to compare.
  expect(sum(listed.map(({ count }) => count))).toBeGreaterThan(0);
  for (const one of listed)
    expect(own.properties[one.month.slice(0, 4)]?.[Number(one.month.slice(5))] ?? 0).toBe(one.count);
});

it('counts the stages as the board does, and the media sources as a report does', async () => {
  const stages = await read<PipelineStageSummary[]>('/deals/stages-summary?all_users=true');
  const board = await read<DealsGroup>('/deals?user_id=all');
  // Compares the order of the stages as well as their counts.
  expect(stages.map(({ count }) => count)).toEqual(Object.values(board).map(({ count }) => count));

  // An inactive contact still counts in the month in which it came.
  const contacts = contactRecords(server.services);
  // Taking the newest contact makes it likely that the change touches the running month, which is
  // compared below.
  const [newest] = contacts.all(AGENCY).toSorted((a, b) => b.created_at.localeCompare(a.created_at));
  contacts.update(AGENCY, newest!.db_id, { active: false });
  const [sources] = await (await report('contact_and_lead', 'media_source', 'created_at'))(firstOfMonth(agencyDay()));
  const { month, general } = await read<MediaSourceReport>('/reports/media-sources');
  const counted = [...Map.groupBy(sources!, String)].map(([name, found]) => [name, found.length]);
  // Compared as objects, since the two sides may list the sources in a different order.
  expect(Object.fromEntries(month.map((entry) => [entry.media_source, entry.count]))).toEqual(
    Object.fromEntries(counted),
  );
  // With 0 digits the sum may be off by less than 0.5, which leaves room for rounding.
  expect(sum(general.map(({ percentage }) => percentage))).toBeCloseTo(100, 0);
});

it('hides the deals that a user may not see', async () => {
  const { services } = server;
  const bruno = server.as('bruno');
  const sales = usualGroup(services, AGENCY)!.db_id;
  pipelineGroups(services).update(AGENCY, sales, { teams: [0] });
  const others = (await read<Deal[]>('/deals/done', bruno)).filter(({ user }) => user?.db_id !== 'bruno-nakamura');
  expect(others.filter((deal) => deal.pipeline_group_id === sales)).toEqual([]);
  const stages = await read<PipelineStageSummary[]>('/deals/stages-summary?all_users=true', bruno);
  // Bruno's own open deals in the restricted group must still count, even though those of others
  // are gone.
  expect(sum(stages.map(({ count }) => count))).toBe(
    dealRecords(services).count(AGENCY, { group: sales, status: 'in progress', user: 'bruno-nakamura' }),
  );

  // Without the right to other people's deals, all_users=true must change nothing, the team's
  // figures are refused, and the ranking shrinks to Bruno himself.
  services.documents.update('rules', `${AGENCY}:bruno-nakamura`, { 'deal.other': 'without_permission' });
  expect(await read('/user-billing?all_users=true', bruno)).toEqual(await read('/user-billing', bruno));
  expect((await bruno.get('/users/performance')).status).toBe(403);
  const ranking = await read<RankedUser[]>('/users/ranking?deal_interest=buy', bruno);
  expect(ranking.map(({ db_id }) => db_id)).toEqual(['bruno-nakamura']);
});

// Each row holds the day, the reader, the switch for all contacts and the expected result. 28
// February counts in 2027 but not in the leap year 2028. Sofia manages the contact and needs no
// switch, Ana finds it only with the switch on, and Bruno may not see it even then.
it.each([
  ['2027-02-28', 'ana', true, true],
  ['2028-02-28', 'ana', true, false],
  ['2028-02-29', 'ana', true, true],
  ['2028-02-29', 'ana', false, false],
  ['2028-02-29', 'sofia', false, true],
  ['2028-02-29', 'bruno', true, false],
])(
  "on %s, %s (all: %s) sees the birthday of Sofia's private contact of 29 February: %s",
  async (day, who, all, told) => {
    const records = contactRecords(server.services);
    const { db_id, values } = records.all(AGENCY, { type: 'person', active: true, manager: 'sofia-camargo' })[0]!;
    // With nobody in shared, only the manager and the reader's rights can decide who sees the
    // contact.
    records.update(AGENCY, db_id, { private: true, shared: [], values: { ...values, birthday: '1984-02-29' } });
    const found = await read<BirthdayContact[]>(`/reports/birthdays?day=${day}&all_contacts=${all}`, server.as(who));
    expect(found.some((contact) => contact.db_id === String(db_id))).toBe(told);
  },
);
