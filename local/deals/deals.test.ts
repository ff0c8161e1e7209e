/*
 * Runs the deal features end to end against one test server: paging and moving on the board,
 * commission bookings, reserves and proposals, rotations, searches and access rules. A typical
 * test creates a deal over HTTP, changes it with further posts, and compares the replies with what
 * the record stores and the cash book hold. Some states are written straight into the stores
 * instead, such as a paid entry or an end date that has passed. The server and its data are shared
 * and aren't reset between tests, so each one must cope with what earlier ones left. That is why
 * several tests put back a status or release a home, and filter entries by the deal they made.
 */
import { addDays } from '#core/dates/day';
import type { UserProfile } from '#core/user/user-profile';
import type { UserRules } from '#core/user/user-rules';
import type { Deal, DealDetails, PresentedProperty } from '#deals/deal';
import type { DealsGroup, FoundDeals, RankedUser } from '#deals/deal-board';
import type { DealsMatchResult, PropertiesMatchResult } from '#deals/deal-matches';
import type { DealRotation } from '#deals/deal-rotation';
import { fillDealSearchProfile } from '#deals/deal-search-profile';
import type { Pipeline, PipelineGroup } from '#deals/pipelines/pipeline';
import type { PropertyReserve } from '#deals/property-reserve';
import { dealCode } from '#deals/inputs/deal-card';
import { dealProgress } from '#deals/inputs/stage-percentage';
import { contactRecords, type StoredContact } from '#local/contacts/contact-records';
import { changeTransaction, removeTransaction } from '#local/financial/cash-book';
import { type StoredTransaction, transactionRecords } from '#local/financial/transaction-records';
import { propertyRecords } from '#local/properties/property-records';
import { proposalsOfUnits } from '#local/properties/property-hooks';
import { agencyDay, writtenDay } from '#local/settings/agency-day';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';
import { historyOf, tellHistory } from '#local/timeline/history';
import { revisionRecords } from '#local/timeline/revisions';
import { rulesIn } from '#local/users/user-records';
import type { NotificationListReply } from '#notifications/notification';
import { setProgress } from '#properties/performance/figures';
import type { PropertyDealStatistics } from '#properties/property-answers';
import { dealRecords, type StoredCommission } from './deal-records.ts';
import { pipelineStages } from './pipelines/pipeline-records.ts';
import { expireReserves } from './reserves/reserve-changes.ts';
import { reserveRecords, type StoredReserve } from './reserves/reserve-records.ts';
import { enterRotation, redistribute } from './rotations/rotate.ts';
import { dealRotations } from './rotations/rotation-records.ts';

/**
 * The stores take the agency's key with each call, while the clients made from a user name alone
 * send no key here. Both must mean the same agency, because the tests read through the stores what
 * the clients have written.
 */
const AGENCY = 'serra-azul';
let server: TestServer;
let ana: TestClient;
let bruno: TestClient;
/**
 * A snapshot from the start of the run. Stages that tests add later aren't in it, so its first
 * stage stays the one where new deals begin, and its last stage the one that holds won deals.
 */
let sales: PipelineGroup;

// The tables given to `it.each` are evaluated before this hook runs. They can't use the server,
// the clients or `sales`, so they hold only plain values, and the test bodies look up the records
// they need.
beforeAll(async () => {
  server = await startTestServer();
  ana = server.as('ana');
  bruno = server.as('bruno');
  sales = (await ana.get<PipelineGroup[]>('/pipeline-groups?with_pipelines=true')).body[0]!;
});
afterAll(() => server.close());

/**
 * Reads the first page of each stage, as the cursor is empty. `query` is appended to a finished
 * query string, so it must begin with `&`. The reply is keyed by stage id, and matches from
 * outside the group appear under `other_deals`.
 */
const board = async (query = ''): Promise<DealsGroup> =>
  (
    await ana.get<DealsGroup>(
      `/deals?cursor=&cursor_page=0&deal_type=all&deal_status=all&user_id=all&pipeline_group_id=${sales.db_id}${query}`,
    )
  ).body;
/**
 * Reads the deal as its page would, with this user's rights. Tests also keep the result as a form
 * that was opened at that moment, and post it back later.
 */
const read = async (id: string): Promise<Deal> => (await ana.get<DealDetails>(`/deal/${id}`)).body.deal;
/**
 * `more` is spread last, so it can replace the title, the value and the group. The default value
 * is 100 because a value of zero is refused. Some callers cast to `never`, since the entries a
 * form sends, with their `action` marks and shortened contacts, don't have the type of a stored
 * deal.
 */
const make = async (more: Partial<Deal> = {}): Promise<Deal> =>
  (await ana.post<Deal>('/deals', { deal: { title: 'Casa', value: 100, pipeline_group_id: sales.db_id, ...more } }))
    .body;

it('reads all pages of each stage while other users move deals', async () => {
  // This user works in another agency, so the cards moved here don't change the boards that the
  // other tests read.
  const crowd = server.as('diego', 'vale-grande');
  const [group] = (await crowd.get<PipelineGroup[]>('/pipeline-groups?with_pipelines=true')).body;
  const [first, second] = group!.pipelines.map((stage) => String(stage.db_id));
  const query = `&deal_status=all&user_id=all&pipeline_group_id=${group!.db_id}`;
  const start = (await crowd.get<DealsGroup>(`/deals?cursor=${query}`)).body;
  // JavaScript lists integer-like keys in ascending order, whatever the order of insertion. The
  // comparison therefore also needs the stage ids of this group to rise along the board.
  expect(Object.keys(start)).toEqual(group!.pipelines.map((stage) => String(stage.db_id)));
  // `count` is the total of a stage and not the length of its first page, so the sum covers the
  // whole group.
  expect(Object.values(start).reduce((sum, stage) => sum + stage.count, 0)).toBe(200);

  const seen = start[first!]!.deals.map((deal) => deal.db_key);
  let { cursor } = start[first!]!;
  // With pages counted by offset, a card that leaves after it was read would shift the rest up and
  // make the next page skip one, and a card that enters would shift them down and repeat one.
  // `seen[page]` is a card that was read already, and the remainder keeps the other index among
  // the first twenty of the second stage. The loop ends when a page brings no further cursor.
  for (let page = 1; cursor; page++) {
    // Between two pages, one deal leaves the stage and another enters it.
    await crowd.post(`/deal/${seen[page]}`, { deal: { stage: second } });
    await crowd.post(`/deal/${start[second!]!.deals[page % 20]!.db_key}`, { deal: { stage: first } });
    const next = (await crowd.get<DealsGroup>(`/deals?cursor=${cursor}${query}`)).body;
    // A cursor belongs to one stage, so a request that carries one is answered with that stage
    // alone.
    expect(Object.keys(next)).toEqual([first]);
    seen.push(...next[first!]!.deals.map((deal) => deal.db_key));
    ({ cursor } = next[first!]!);
  }
  expect(new Set(seen).size).toBe(seen.length);
  // The total is the count from before the moves. The cards that left had been read by then, and
  // those that entered meanwhile must not turn up on later pages, so exactly the original cards
  // are expected.
  expect(seen).toHaveLength(start[first!]!.count);
});

it('moves a deal with a partial record, and keeps the move when an older form is saved', async () => {
  const [from, to] = sales.pipelines;
  const { db_key } = await make();
  // This copy still names the first stage. It plays the form that a colleague had open while the
  // card was moved.
  const opened = await read(db_key);
  // A card dragged on the board sends only its id and the new stage. The value of 100 checked
  // further down shows that fields left out of the record are kept.
  expect(
    (await server.as('thiago').post(`/deal/${db_key}`, { deal: { db_id: db_key, stage: to!.db_id } })).status,
  ).toBe(200);
  // The stage sent along with a pin is the one that the sender's board still shows. The deal lies
  // in `to` by now, and must stay there although the request names `from`.
  await ana.post(`/deal/${db_key}`, { deal: { db_id: db_key, stage: from!.db_id, favorite: true } });
  await ana.post(`/deal/${db_key}`, { deal: { ...opened, description: 'Quer quintal' } });
  expect(await read(db_key)).toMatchObject({ stage: to!.db_id, description: 'Quer quintal', value: 100 });
  // The same stage does count as a move when the rest of the record is fresh. Without this check,
  // a server that ignored the stage of full records altogether would pass as well.
  await ana.post(`/deal/${db_key}`, { deal: { ...(await read(db_key)), stage: from!.db_id } });
  expect((await read(db_key)).stage).toBe(from!.db_id);
});

it('refuses a move on an outdated board', async () => {
  const [first, second] = sales.pipelines;
  const { db_key } = await make();
  const stage = await ana.post<Pipeline>('/pipelines', {
    pipeline: { name: 'Passageira', pipeline_group_id: sales.db_id },
  });
  // The stage exists just long enough to get an id. A board loaded before the deletion could still
  // offer it, and a move there must leave the deal where it was.
  await ana.delete(`/pipeline/${stage.body.db_id}`);
  expect(await ana.post(`/deal/${db_key}`, { deal: { db_id: db_key, stage: stage.body.db_id } })).toMatchObject({
    status: 409,
    body: { message: 'Pipeline not found' },
  });
  expect((await read(db_key)).stage).toBe(first!.db_id);
  // A win puts the deal into the last stage. A board that doesn't know of the win may still send a
  // move to the second stage, which must be refused without changing the status or the stage.
  await ana.post(`/deal/${db_key}`, { deal: { status: 'win' } });
  expect((await ana.post(`/deal/${db_key}`, { deal: { db_id: db_key, stage: second!.db_id } })).status).toBe(409);
  expect(await read(db_key)).toMatchObject({ status: 'win', stage: sales.pipelines.at(-1)!.db_id });
});

it('returns a reopened deal to its stage before the win, where its proposal expires', async () => {
  const where = { status: 'available', building: false, vacation: false, for_sale: true };
  const property_id = propertyRecords(server.services).all(AGENCY, where)[0]!.db_id;
  const { db_key } = await make();
  // The reserve runs from now until this time tomorrow, so it is active when the deal is won.
  const [start, end] = [0, 1].map((days) => new Date(Date.now() + days * 86_400_000).toISOString());
  const reserve = { property_id, deal_id: db_key, start, end, value: 100, proposal: true };
  const { db_id } = (await ana.post<{ db_id: number }>('/property-reserves', { reserve })).body;
  await ana.post(`/deal/${db_key}`, { deal: { status: 'win' } });
  // The end is set back to the start while the deal is won. By the time the deal is reopened, the
  // proposal's time is over, so reopening must expire it and release the home instead of making
  // the proposal active again.
  reserveRecords(server.services).update(AGENCY, db_id, { end: start });
  await ana.post(`/deal/${db_key}`, { deal: { status: 'in progress' } });
  expect((await read(db_key)).stage).toBe(sales.pipelines[0]!.db_id);
  expect(reserveRecords(server.services).get(AGENCY, db_id)!.status).toBe('expired');
  expect(propertyRecords(server.services).get(AGENCY, property_id)!.status).toBe('available');
});

it('keeps the order of ten favorites', async () => {
  // A group of its own starts without favorites, so the limit is reached exactly at the eleventh
  // pin, and the titles on its board are those made below.
  const { db_id } = (
    await ana.post<{ db_id: number }>('/pipeline-groups', { pipeline_group: { name: 'Ordem', description_key: 'ord' } })
  ).body;
  const stage = (
    await ana.post<{ db_id: number }>('/pipelines', { pipeline: { name: 'Única', pipeline_group: { db_id } } })
  ).body.db_id;
  const keys: string[] = [];
  for (let i = 0; i < 11; i++) keys.push((await make({ pipeline_group_id: db_id, title: `${i}` })).db_key);
  const pin = (key: string): ReturnType<typeof ana.post> =>
    ana.post(`/deal/${key}`, { deal: { db_id: key, stage, favorite: true } });
  for (const key of keys.slice(0, 10)) expect((await pin(key)).status).toBe(200);
  expect(await pin(keys[10]!)).toMatchObject({
    status: 400,
    body: { message: 'Can only have 10 favorite deals per pipeline group' },
  });
  // The card goes directly before the one named in `deal_before_id`. From 0, 1, 2 … 9, moving 9
  // before 1 gives 0, 9, 1, 2. The request leaves out `favorite`, and the card must still keep its
  // place among the pinned ones.
  await ana.post(`/deal/${keys[9]}`, { deal: { db_id: keys[9], stage, deal_before_id: keys[1] } });
  const order = (await ana.get<DealsGroup>(`/deals?cursor=&pipeline_group_id=${db_id}`)).body[stage]!.deals.map(
    (deal) => deal.title,
  );
  expect(order.slice(0, 4)).toEqual(['0', '9', '1', '2']);
});

it('counts codes by group, and refuses invalid ones', async () => {
  // Sends the whole group with one changed field. The changes made with it below are all meant to
  // be refused, so `sales` still describes the group afterwards.
  const save = (change: object): ReturnType<typeof ana.post> =>
    ana.post(`/pipeline-groups/${sales.db_id}`, { pipeline_group: { ...sales, pipelines: [], ...change } });
  const deal = await make();
  // A code is the key of the group followed by the deal's number in it, and it can take the place
  // of the id in the path.
  expect((await ana.get<DealDetails>(`/deal/VND-${deal.code}`)).body.deal.db_id).toBe(deal.db_id);
  // The counter may not be set back to numbers that are in use. The message names the code of the
  // deal just made, not the 3 that was asked for.
  expect(await save({ new_code: 3 })).toMatchObject({
    status: 400,
    body: { message: `has_deal_with_code:${deal.code}` },
  });
  // `LOC` is the key of another group. As codes begin with this key, two groups sharing one could
  // give different deals the same code.
  expect(await save({ description_key: 'LOC' })).toMatchObject({
    body: { message: 'PipelineGroup description key invalid!' },
  });
  // Agreeing to lose the deals isn't enough to delete a group, because a rotation still hands out
  // deals into it.
  expect(await ana.delete(`/pipeline-groups/${sales.db_id}?pipeline_to_id=&exclude_all_deals=true`)).toMatchObject({
    body: { message: 'Pipeline Group have deal rotation!' },
  });
  expect(await ana.post('/deals', { deal: { title: 'Nada', value: 0, pipeline_group_id: sales.db_id } })).toMatchObject(
    {
      body: { message: 'Kavori Error: Parameter "value" must be greater than zero' },
    },
  );
});

it('refuses records that name a contact who has been deleted while their form was open', async () => {
  const { db_id } = (await ana.post<{ db_id: string }>('/persons', { person: { firstname: 'Nina', lastname: 'Reis' } }))
    .body;
  const deal = await make({ contact_id: db_id });
  // The deal lets go of the contact first, so that the contact can be deleted. What follows plays
  // forms that still name it, both for a new deal and for an existing one. Neither may end up
  // pointing to a contact that is gone.
  await ana.post(`/deal/${deal.db_id}`, { deal: { contact_id: null } });
  expect((await ana.delete(`/person/${db_id}`)).status).toBe(200);
  const gone = { status: 400, body: { message: 'Contact not found' } };
  const refused = async (path: string, body: object): Promise<void> =>
    expect(await ana.post(path, body)).toMatchObject(gone);
  await refused('/deals', { deal: { title: 'Casa', value: 100, pipeline_group_id: sales.db_id, contact_id: db_id } });
  await refused(`/deal/${deal.db_id}`, { deal: { contact_id: db_id } });
});

it('keeps the deals of a deleted stage', async () => {
  const stage = (
    await ana.post<{ db_id: number }>('/pipelines', {
      pipeline: { name: 'Breve', position: 2, pipeline_group: { db_id: sales.db_id } },
    })
  ).body.db_id;
  const places = async (): Promise<string[]> =>
    (await ana.get<Pipeline[]>('/pipelines')).body
      .filter((one) => one.pipeline_group?.db_id === sales.db_id)
      .map((one) => one.name);
  // Positions count from 1, so a stage created at position 2 comes second, at index 1, and pushes
  // the later ones back.
  expect((await places())[1]).toBe('Breve');
  const { db_key } = await make({ stage });
  // The stage holds a deal, so it can't be deleted without saying where its deals go.
  expect((await ana.delete(`/pipeline/${stage}`)).status).toBe(400);
  // The target lies in another group on purpose. The deal has to change its group together with
  // its stage, which the new group key shows.
  const rentals = pipelineStages(server.services).all(AGENCY, { group: 2 }, ['position'])[0]!;
  expect((await ana.delete(`/pipeline/${stage}?pipeline_to_id=${rentals.db_id}&exclude_all_deals=`)).status).toBe(200);
  expect(await read(db_key)).toMatchObject({ pipeline_group_key: 'LOC', stage: rentals.db_id });
  expect(await places()).not.toContain('Breve');
});

// The customer owes 60, of which 24 belong to another payee. Booked in gross, the agency receives
// all 60 and passes on 24. Otherwise the customer pays the payee directly, and only 60 − 24 = 36
// enters the books.
it.each([
  [
    'all of it and the parts',
    true,
    [
      ['expense', 24],
      ['income', 60],
    ],
  ],
  ['what is left where the customer pays the others', false, [['income', 36]]],
])('books the commission of a won deal once: %s', async (_, generate_gross_receipt, booked) => {
  const { db_id } = contactRecords(server.services).page(AGENCY, { limit: 1 }).rows[0]!;
  // The date lies ahead of the sale, so the win has no reason to move it, and the statement can be
  // checked for the very date that was typed.
  const due_date = addDays(agencyDay(), 60);
  const commission = {
    contact: { db_id: 'ana-martins' },
    function: 'Corretora',
    percentage: 40,
    value: 24,
    due_date,
    action: 'POST',
  };
  const money = {
    value: 1000,
    commission: 60,
    generate_financial_income: true,
    generate_gross_receipt,
  };
  const { db_key } = await make({ ...money, contact_id: db_id, commissions: [commission] } as never);
  // Sorting by type puts the expense before the income, which is the order used in the table.
  const entries = (): [string, number][] =>
    transactionRecords(server.services)
      .all(AGENCY, { deal: db_key }, ['type'])
      .map((one) => [one.transaction_type, one.value]);
  const move = (status: string): Promise<unknown> => ana.post(`/deal/${db_key}`, { deal: { status } });
  expect(entries()).toEqual([]);
  await move('win');
  expect(entries()).toEqual(booked);
  // Reopening takes the unpaid entries out of the books and clears the mark on the commission. The
  // mark has to go too, because the next win is expected to book the share again.
  await move('in progress');
  expect([entries(), (await read(db_key)).commissions]).toMatchObject([[], [{ has_transaction: false }]]);
  await move('win');
  expect(entries()).toEqual(booked);
  expect((await read(db_key)).commissions).toMatchObject([{ has_transaction: true }]);
  const statement = { dealId: db_key, commissionStatement: true };
  const { body } = await ana.post<{ body: string }>('/reports/landlord/account/onlending', statement);
  expect(body.body).toContain(`vence em ${writtenDay(due_date)}`);
  // Without a request, it asks for the receipt of the first commission and reads its id anew on
  // each call. With a `dealId`, it asks for the receipt of the deal as a whole.
  const receipt = async (request?: object): Promise<string> => {
    const dealCommission = (await read(db_key)).commissions[0]!.db_id!;
    const sent = request ?? { dealCommission };
    return (await ana.post<{ body: string }>('/reports/landlord/account/onlending', sent)).body.body;
  };
  expect(await receipt()).toContain('Total a receber');
  // Only the gross case has an expense, so `entry` is undefined in the other one. The checks below
  // branch on it: with a paid entry the receipt speaks of money received, and without one the
  // amount stays outstanding.
  const entry = transactionRecords(server.services)
    .all(AGENCY, { deal: db_key })
    .find((one) => one.transaction_type === 'expense');
  if (entry) changeTransaction(server.services, AGENCY, entry.db_id, { paid: true });
  const paidReceipt = await receipt();
  expect(paidReceipt).toContain(entry ? 'Total recebido' : 'Total a receber');
  expect(paidReceipt.includes('vence em')).toBe(!entry);
  const today = writtenDay(agencyDay());
  // In the net case, both sides are undefined, as the pattern finds no payment and `entry` doesn't
  // exist. In the gross case, the captured date must be today.
  expect(/Recebido de Serra Azul.*, CNPJ .*?, em (.*?)</.exec(paidReceipt)?.[1]).toBe(entry && today);
  // The entry has to be unpaid again. A paid one would survive the restore below, and the books
  // wouldn't be empty.
  if (entry) changeTransaction(server.services, AGENCY, entry.db_id, { paid: false });

  // Restore a state from before the commissions were booked.
  const [first] = revisionRecords(server.services).all(AGENCY, { kind: 'deal', record: db_key }, ['at']);
  // Restoring a deal also brings its books in line with the restored state. The first revision
  // lies before the win, so its entries must disappear.
  expect((await ana.post(`/revision/deal/${first!.db_id}`)).status).toBe(200);
  expect(entries()).toEqual([]);
  await move('win');
  expect(entries()).toEqual(booked);

  // Paid commissions stay paid and aren't booked again.
  const [paid] = transactionRecords(server.services).all(AGENCY, { deal: db_key, type: 'income' });
  changeTransaction(server.services, AGENCY, paid!.db_id, { paid: true });
  expect(await receipt({ dealId: db_key })).toContain(`Recebido em ${today}`);
  const owner = { name: 'Clara Lima' };
  // The receipt takes the payer from the entry in the cash book, so changing the contact there
  // changes the name on the receipt, while the deal keeps its own contact.
  changeTransaction(server.services, AGENCY, paid!.db_id, { contact: owner });
  expect(await receipt({ dealId: db_key })).toContain(`Recebido de ${owner.name}, em ${today}`);
  // From here on, the income is paid. Reopening, losing and deleting the deal may remove the
  // unpaid share but not this entry. Each later win or restore must add only what is missing,
  // since a second income of the same amount would be a double booking.
  await move('in progress');
  await move('lost');
  expect(entries()).toEqual([['income', paid!.value]]);
  await move('in progress');
  await move('win');
  expect(entries()).toEqual(booked);
  await ana.delete(`/deal/${db_key}`);
  expect(entries()).toEqual([['income', paid!.value]]);
  // The last revision after the deletion is the one that brings the deal back, still as won, so
  // its unpaid share is booked again next to the paid income.
  const deleted = revisionRecords(server.services).all(AGENCY, { kind: 'deal', record: db_key }, ['at']).at(-1)!;
  expect((await ana.post(`/revision/deal/${deleted.db_id}`)).status).toBe(200);
  expect(entries()).toEqual(booked);
});

// A number sets the deal's value, `pay` and `restore` act on the books or the revisions, and other
// words are statuses. The commission is 6 percent: 120,000 gives 7200 and 80,000 gives 4800. A
// paid 6000 can't change, so the difference becomes an entry of its own, 1200 or −1200. If the
// value returns to 100,000 or the deal is reopened, the unpaid difference is dropped and only the
// 6000 remain.
it.each<[string, (string | number)[], number[]]>([
  ['won again at a higher value', ['win', 'in progress', 120_000, 'win'], [7200]],
  ['won again after it was paid', ['win', 'pay', 'in progress', 120_000, 'win'], [6000, 1200]],
  ['corrected downwards', ['win', 80_000], [4800]],
  ['corrected downwards after it was paid', ['win', 'pay', 80_000], [6000, -1200]],
  ['corrected upwards and back', ['win', 'pay', 120_000, 100_000], [6000]],
  ['corrected upwards and then restored', ['win', 120_000, 'restore'], [6000]],
  ['corrected upwards and reopened', ['win', 'pay', 120_000, 'in progress', 130_000], [6000]],
])('books the commission of a deal that is %s', async (_, steps, expected) => {
  const { db_id } = contactRecords(server.services).page(AGENCY, { limit: 1 }).rows[0]!;
  // With a percentage set, the commission follows the value. No shares are given, so the books
  // hold nothing but the income.
  const money = { value: 100_000, commission: 6000, commission_percent: 6, generate_gross_receipt: true };
  const { db_key } = await make({ ...money, contact_id: db_id, generate_financial_income: true } as never);
  const booked = (): StoredTransaction[] => transactionRecords(server.services).all(AGENCY, { deal: db_key });
  for (const step of steps) {
    if (step === 'pay') changeTransaction(server.services, AGENCY, booked()[0]!.db_id, { paid: true });
    else if (step === 'restore') {
      // The first revision is the deal before its win and the second is the won deal at its
      // original value, so restoring the second must bring the income back from 7200 to 6000.
      const [, won] = revisionRecords(server.services).all(AGENCY, { kind: 'deal', record: db_key }, ['at']);
      await ana.post(`/revision/deal/${won!.db_id}`);
    } else await ana.post(`/deal/${db_key}`, { deal: typeof step === 'number' ? { value: step } : { status: step } });
  }
  expect(booked().map(({ value }) => value)).toEqual(expected);
});

// Each deal starts at 100,000 with a commission of 6000 and is won at 80,000, which gives 4800. A
// share of 40 percent falls from 2400 to 1920, or to twice 960 in installments, but stays at 2400
// once it is paid. If the customer pays the payee directly, the agency books 4800 − 1920 = 2880. A
// share of 2 percent of the price is 1600, which leaves 3200.
it.each<[string, 'unbooked' | 'booked' | 'halved' | 'paid', object, number[]]>([
  ['books commissions at the value of the win', 'unbooked', {}, [4800, 1920]],
  ['lets booked commissions follow the value of the win', 'booked', {}, [4800, 1920]],
  ['lets commissions in installments follow the value of the win', 'halved', {}, [4800, 960, 960]],
  ['keeps paid commissions at the value of the win', 'paid', {}, [4800, 2400]],
  ['books what customers pay the agency itself', 'booked', { generate_gross_receipt: false }, [2880]],
  [
    'books what the agency keeps of a commission on the price',
    'unbooked',
    { generate_gross_receipt: false, commission_mode_calc: 'incorporators' },
    [3200],
  ],
])('%s', async (_, state, changes, expected) => {
  // The percentage has a different base in each mode. With `incorporators`, 2 percent of the price
  // of 100,000 make 2000. Otherwise, 40 percent of the commission of 6000 make 2400.
  const share = 'commission_mode_calc' in changes ? { percentage: 2, value: 2000 } : { percentage: 40, value: 2400 };
  // `generate_financial_transactions` books the commission at once, before any win. Only the
  // unbooked cases leave that to the win.
  const { db_key } = await make({
    ...{ value: 100_000, commission: 6000, commission_percent: 6 },
    ...{ generate_financial_income: true, generate_gross_receipt: true, ...changes },
    commissions: [{ ...share, contact: { db_id: 'bruno-nakamura' }, function: 'Corretor', action: 'POST' }],
    generate_financial_transactions: state !== 'unbooked',
  } as never);
  // Ids rise in the order of booking, so the income comes first and the share has index 1. The
  // steps below rely on that index.
  const booked = (): StoredTransaction[] =>
    transactionRecords(server.services).all(AGENCY, { deal: db_key }, ['db_id']);
  if (state === 'paid') changeTransaction(server.services, AGENCY, booked()[1]!.db_id, { paid: true });
  if (state === 'halved')
    await ana.post(`/financial/transaction/${booked()[1]!.db_id}`, { repeat_type: 'installment', repeat_total: 2 });
  // The status and the value change in one request. Bookings worked out from the stored value
  // instead of the one sent would still show 6000.
  expect((await ana.post(`/deal/${db_key}`, { deal: { status: 'win', value: 80_000 } })).status).toBe(200);
  expect(booked().map(({ value }) => value)).toEqual(expected);
  expect((await read(db_key)).commissions[0]).toMatchObject({ has_transaction: true, percentage: share.percentage });
});

/**
 * The table marks a share with this payee, and the test then pays the entries of that payee before
 * it saves the form. Both need the value, so it stands outside the test.
 */
const paid = { db_id: 'ana-martins' };
// The columns are the extra settings, the shares, the changes posted, and the entries expected,
// with the income first. Two percent of 80,000 are 1600, and 25 percent of 8000 are 2000. Where
// one of two shares is paid, the other follows to 40 percent of 8000, or 3200, and the paid one
// keeps its 1200. Half of 100.01 is 50.005, so one share is rounded up to 50.01 and the other gets
// 50, and together they still make the whole.
it.each<[string, object, object[], object, number[]]>([
  [
    'a percentage of the price',
    { commission_mode_calc: 'incorporators' },
    [{ percentage: 2, value: 2000 }],
    { value: 80_000, commission: 4800 },
    [4800, 1600],
  ],
  ['an amount', {}, [{ percentage: 25, value: 1500 }], { commission: 8000 }, [8000, 2000]],
  [
    'the unpaid one of two',
    {},
    [
      { percentage: 40, value: 2400 },
      { percentage: 20, value: 1200, contact: paid },
    ],
    { commission: 8000 },
    [8000, 3200, 1200],
  ],
  [
    'halves of an odd amount',
    {},
    Array(2).fill({ percentage: 50, value: 3000 }),
    { commission: 100.01 },
    [100.01, 50.01, 50],
  ],
  [
    'another value and another base',
    {},
    [{ percentage: 40, value: 2400 }],
    { value: 80_000, commission: 4800, commission_mode_calc: 'incorporators' },
    [4800, 1920],
  ],
  ['no other base', {}, [{ percentage: 40, value: 2400 }], { commission_mode_calc: 'incorporators' }, [6000, 2400]],
])('lets booked commissions follow the form: %s', async (_, mode, parts, changes, expected) => {
  // In the last two cases, the mode is switched on a share that was agreed as part of the
  // commission. It must not turn into 40 percent of the price. It becomes 1920 when the commission
  // falls to 4800, and stays at 2400 when nothing but the mode changes.
  const { db_key } = await make({
    ...{ value: 100_000, commission: 6000, commission_percent: 6, ...mode },
    ...{ generate_financial_income: true, generate_gross_receipt: true, generate_financial_transactions: true },
    commissions: parts.map((part) => ({ contact: { db_id: 'bruno-nakamura' }, ...part, action: 'POST' })),
  } as never);
  const booked = (): StoredTransaction[] =>
    transactionRecords(server.services).all(AGENCY, { deal: db_key }, ['db_id']);
  for (const { db_id, contact } of booked())
    if (contact?.db_id === paid.db_id) changeTransaction(server.services, AGENCY, db_id, { paid: true });
  // The form sends back the shares with the amounts it was opened with. These are out of date next
  // to the changed totals, so the server has to work out the unpaid ones again rather than store
  // them as sent.
  const { commissions } = await read(db_key);
  expect((await ana.post(`/deal/${db_key}`, { deal: { ...changes, commissions } })).status).toBe(200);
  expect(booked().map(({ value }) => value)).toEqual(expected);
  // The amounts listed in the deal must agree with the cash book. The first expected number is the
  // income, which isn't part of that list.
  expect((await read(db_key)).commissions.map(({ value }) => value)).toEqual(expected.slice(1));
});

it.each([
  ['a note of its user', 'ana-martins', true],
  ['an automatic e-mail', undefined, false],
])('checks whether %s is an interaction', async (_, by, counts) => {
  const { db_key } = await make();
  // The date lies after everything else in the deal's history, so `updated_at` can equal it only
  // if this entry counts as an interaction.
  const at = '2100-01-01T12:00:00.000Z';
  // Spreading an undefined `by` adds nothing, so the automatic entry has no `by` key at all.
  tellHistory(server.services, AGENCY, { of: [['deal', db_key]], type: 'note', details: {}, at, ...(by && { by }) });
  expect((await read(db_key)).updated_at === at).toBe(counts);
});

it('pays a booked commission to its present payee, unless the former one has the money already', async () => {
  const [client, other] = contactRecords(server.services).page(AGENCY, { limit: 2 }).rows;
  const part = (payee: string): object => ({
    ...{ contact: { db_id: payee }, function: 'Corretor', percentage: 40, value: 24, due_date: '2027-03-01' },
    action: 'POST',
  });
  const money = { value: 1000, commission: 60, generate_financial_income: true, generate_gross_receipt: true };
  const parts = [part('bruno-nakamura'), part('ana-martins')];
  const { db_key } = await make({ ...money, contact_id: client!.db_id, commissions: parts } as never);
  const save = async (deal: object): Promise<number> => (await ana.post(`/deal/${db_key}`, { deal })).status;
  const booked = (): StoredTransaction[] =>
    transactionRecords(server.services).all(AGENCY, { deal: db_key }, ['db_id']);
  const people = (): unknown[] => booked().map(({ contact, value }) => [contact?.db_id, value]);
  // Builds the change from the commission as it is stored now, because the request needs its
  // current id. The `action` given by the caller says whether the entry is changed or deleted.
  const entry = async (index: number, changes: object): Promise<object> => ({
    commissions: [{ ...(await read(db_key)).commissions[index], ...changes }],
    // As the form of a won deal sends it.
    generate_financial_transactions: true,
  });
  await save({ status: 'win' });
  const [income, first] = booked();
  // These payment details belong to the first payee. They must be emptied when the share passes to
  // someone else, or the money would still go to the former payee.
  changeTransaction(server.services, AGENCY, first!.db_id, { pix_key: 'bruno@kavori.local', pix_key_type: 'email' });
  const toSofia = { contact: { db_id: 'sofia-camargo' }, action: 'PUT' };
  expect(await save(await entry(0, toSofia))).toBe(200);
  // The income follows the contact of the deal just as a share follows its payee, as long as it is
  // unpaid.
  expect(await save({ contact_id: String(other!.db_id) })).toBe(200);
  expect(people()).toEqual([
    [String(other!.db_id), 60],
    ['sofia-camargo', 24],
    ['ana-martins', 24],
  ]);
  expect(booked()[1]!.pix_key).toBe('');

  changeTransaction(server.services, AGENCY, first!.db_id, { paid: true });
  changeTransaction(server.services, AGENCY, income!.db_id, { paid: true });
  // A paid share can't get another payee, so the request fails. Changing the contact of the deal
  // is still allowed, but the paid income keeps the payer it had. The second share is unpaid, so
  // deleting it also removes its entry.
  expect(await save(await entry(0, { ...toSofia, contact: { db_id: 'bruno-nakamura' } }))).toBe(409);
  expect(await save({ contact_id: String(client!.db_id) })).toBe(200);
  expect(await save(await entry(1, { action: 'DELETE' }))).toBe(200);
  expect(people()).toEqual([
    [String(other!.db_id), 60],
    ['sofia-camargo', 24],
  ]);

  // An entry that was deleted in the cash book is booked again with the next win.
  changeTransaction(server.services, AGENCY, first!.db_id, { paid: false });
  // The commission outlives the entry that was removed in the cash book. Reopening and winning the
  // deal must notice that nothing is booked for it any more, and book the 24 again.
  removeTransaction(server.services, AGENCY, first!.db_id);
  await save({ status: 'in progress' });
  await save({ status: 'win' });
  expect(people()).toContainEqual(['sofia-camargo', 24]);
});

/**
 * `income` and `gross` each flip a setting of the deal. `receive` pays the incomes as they are
 * booked, while `receive all` first raises the income to 60, as when the customer hands over the
 * whole commission. `pay` settles the shares, and `halve` halves the deal's value.
 */
type BookStep = 'income' | 'gross' | 'receive' | 'receive all' | 'pay' | 'add' | 'halve' | 'reopen' | 'win' | 'restore';
/** Wins a deal with a commission of 60, of which 24 are another's, and takes the steps. 'add' adds another part of 6. */
async function liveBooks(isOn: [income: boolean, gross: boolean], steps: readonly BookStep[]): Promise<number[][]> {
  const [generate_financial_income, generate_gross_receipt] = isOn;
  // The amount is worked out from the commission of 60, so 40 percent give 24 and 10 percent give
  // 6.
  const part = (percentage: number): object => ({
    ...{ contact: { db_id: 'ana-martins' }, percentage, value: (60 * percentage) / 100, action: 'POST' },
  });
  const { db_key } = await make({
    ...{ value: 1000, commission_percent: 6, commission: 60, commissions: [part(40)] as never },
    ...{ generate_financial_income, generate_gross_receipt },
  });
  const entries = (type: string): StoredTransaction[] =>
    transactionRecords(server.services).all(AGENCY, { deal: db_key, type }, ['db_id']);
  const pay = (type: string): void => {
    for (const { db_id } of entries(type)) changeTransaction(server.services, AGENCY, db_id, { paid: true });
  };
  const states = [];
  // The win comes before the given steps, so the result has one state more than there are steps,
  // and the first of them shows the books right after the win.
  for (const step of ['win', ...steps]) {
    // The deal is read before each step because flipping a setting and halving the value both
    // start from the present state. A step repeated in a row must undo or build on the one before.
    const deal = await read(db_key);
    if (step === 'receive') pay('income');
    else if (step === 'receive all') {
      const [income] = entries('income');
      changeTransaction(server.services, AGENCY, income!.db_id, { value: 60, paid: true });
    } else if (step === 'pay') pay('expense');
    else if (step === 'restore') {
      const revisions = revisionRecords(server.services).all(AGENCY, { kind: 'deal', record: db_key }, ['at']);
      // The last revision is the present state, so the one before it takes back the latest change.
      await ana.post(`/revision/deal/${revisions.at(-2)!.db_id}`);
    } else {
      // Paying and restoring aren't in this list, as the branches above have dealt with them. The
      // requests here must succeed, or the recorded states would silently repeat the one before.
      const changes: Partial<Record<string, object>> = {
        win: { status: 'win' },
        reopen: { status: 'in progress' },
        halve: { value: deal.value / 2 },
        income: { generate_financial_income: !deal.generate_financial_income },
        gross: { generate_gross_receipt: !deal.generate_gross_receipt },
        add: { commissions: [part(10)] },
      };
      expect((await ana.post(`/deal/${db_key}`, { deal: changes[step] })).status).toBe(200);
    }
    // Shares are written as negative amounts after the incomes. One list then shows the whole
    // books, and its sum is what the agency keeps, such as 60 − 24 = 36.
    const [income, shares] = ['income', 'expense'].map((type) => entries(type).map(({ value }) => value));
    states.push([...income!, ...shares!.map((value) => -value)]);
  }
  return states;
}

// The pair gives the starting settings, income and gross. Unpaid entries are rewritten, so an
// income of 36 becomes 60 and −24. Once 36 is received it stays, and 24 more are booked to reach
// 60. Switching from gross to net doesn't undo a share that is already in the books: the
// customer's 60 and the −24 remain. Likewise, when an income is added after a share was booked, it
// is the whole 60, as the agency pays that share itself.
it.each<[string, [boolean, boolean], BookStep[], number[]]>([
  ['net, and then gross', [true, false], ['gross'], [60, -24]],
  ['net, and then gross after it was received', [true, false], ['receive', 'gross'], [36, 24, -24]],
  ['gross, and then net', [true, true], ['gross'], [60, -24]],
  ['gross, and then net after it was received', [true, true], ['receive', 'gross'], [60, -24]],
  ['gross, and then net after the share was paid', [true, true], ['pay', 'gross'], [60, -24]],
  ['gross, net, and gross again', [true, true], ['receive', 'gross', 'gross'], [60, -24]],
  ['net after the share', [false, false], ['income'], [60, -24]],
  ['net after the share was paid', [false, false], ['pay', 'income'], [60, -24]],
  ['net, and then not at all', [true, false], ['income'], [-24]],
  ['net, and then not at all after it was received', [true, false], ['receive', 'income'], [36]],
  ['net, and restored as gross', [true, true], ['gross', 'restore'], [60, -24]],
  ['gross, with another part later', [true, true], ['receive', 'gross', 'add'], [60, -24, -6]],
  ['net, with another part later', [true, false], ['add'], [36, -6]],
  ['net, with another part after it was received', [true, false], ['receive', 'add'], [36, -6]],
  ['net, at half the price', [true, false], ['halve'], [18]],
  ['net, at half the price after it was received', [true, false], ['receive', 'halve'], [36, -30]],
  ['net, at half the price, and then gross', [true, false], ['halve', 'gross'], [30, -12]],
  ['gross, at half the price', [true, true], ['halve'], [30, -12]],
  ['gross, and then net at half the price', [true, true], ['gross', 'halve'], [30, -12]],
  ['net, and then gross after the customer paid the whole', [true, false], ['receive all', 'gross'], [60, -24]],
  ['net, with another part after the customer paid the whole', [true, false], ['receive all', 'add'], [60, -6]],
  ['net, received, not at all, and then gross', [true, false], ['receive', 'income', 'gross', 'income'], [36, 24, -24]],
  ['net, reopened, and won again at half the price', [true, false], ['receive', 'reopen', 'halve', 'win'], [36, -30]],
  ['net, reopened, and won again', [true, false], ['receive', 'reopen', 'win'], [36]],
  ['net, reopened, and won again without a payment', [true, false], ['reopen', 'halve', 'win'], [18]],
])('books an income %s', async (_, start, steps, expected) => {
  // Just the final state is compared. The states before it are kept in the result so that a
  // failing sequence can be followed step by step.
  expect((await liveBooks(start, steps)).at(-1)).toEqual(expected);
});

it.each([true, false])('makes no commission due before the sale, booked in advance: %s', async (isEarly) => {
  const [past, today] = ['2026-01-10', agencyDay()];
  const part = { contact: { db_id: 'ana-martins' }, percentage: 40, value: 24, due_date: past, action: 'POST' };
  // In one case the commission is booked when the deal is created, in the other only by the win.
  // Both must lead to the same due dates.
  const { db_key } = await make({
    ...{ value: 1000, commission: 60, commission_percent: 6, commissions: [part] },
    ...{ generate_financial_income: true, generate_gross_receipt: true, generate_financial_transactions: isEarly },
  } as never);
  const booked = (): StoredTransaction[] => transactionRecords(server.services).all(AGENCY, { deal: db_key });
  // Entries booked in advance get a due date that has passed. If nothing is booked yet, the loop
  // has nothing to do, and the past date comes from the commission alone.
  for (const { db_id } of booked()) changeTransaction(server.services, AGENCY, db_id, { due_date: past });
  await ana.post(`/deal/${db_key}`, { deal: { status: 'win' } });
  // The win moves the dates of both the income and the share up to today, and the commission's own
  // date goes with them, so that the deal and the cash book agree.
  expect(booked().map(({ due_date }) => due_date)).toEqual([today, today]);
  expect((await read(db_key)).commissions[0]!.due_date).toBe(today);
});

it('books nothing while a reopened deal changes, and the rest when it is won again', async () => {
  const commissions = [{ contact: { db_id: 'ana-martins' }, percentage: 40, value: 24, action: 'POST' }];
  const income = { generate_financial_income: true, generate_gross_receipt: false };
  const { db_key } = await make({ ...income, value: 1000, commission: 60, commissions } as never);
  const booked = (): StoredTransaction[] => transactionRecords(server.services).all(AGENCY, { deal: db_key }, ['type']);
  await ana.post(`/deal/${db_key}`, { deal: { status: 'win' } });
  changeTransaction(server.services, AGENCY, booked()[0]!.db_id, { paid: true });
  await ana.post(`/deal/${db_key}`, { deal: { status: 'in progress' } });
  // The setting changes while the deal is open. The books must stay as they are until the next
  // win, which adds the missing income of 60 − 36 = 24 and the share of 24. Sorted by type, the
  // share comes first.
  await ana.post(`/deal/${db_key}`, { deal: { generate_gross_receipt: true } });
  expect(booked().map(({ value }) => value)).toEqual([36]);
  await ana.post(`/deal/${db_key}`, { deal: { status: 'win' } });
  expect(booked().map(({ value }) => value)).toEqual([24, 36, 24]);
});

it('restores the earlier split of a won deal, but not of what is paid', async () => {
  const part = (payee: string): object => ({ contact: { db_id: payee }, percentage: 20, value: 12, action: 'POST' });
  const parts = ['bruno-nakamura', 'ana-martins'].map(part);
  // No income is generated for this deal, so its entries are the shares alone, each 20 percent of
  // 60.
  const { db_key } = await make({ value: 1000, commission: 60, commissions: parts } as never);
  const booked = (): StoredTransaction[] => transactionRecords(server.services).all(AGENCY, { deal: db_key });
  await ana.post(`/deal/${db_key}`, { deal: { status: 'win' } });
  // Taken right after the win, this revision holds the original two payees, and is restored below
  // after the split has changed.
  const won = revisionRecords(server.services).all(AGENCY, { kind: 'deal', record: db_key }, ['at']).at(-1)!;
  const [first, second] = (await read(db_key)).commissions;
  const change = async (...commissions: object[]): Promise<unknown> =>
    ana.post(`/deal/${db_key}`, { deal: { commissions } });
  // Besides returning the payees, it checks that each commission is marked as booked, and that the
  // cash book lists the same payees in the same order.
  const payees = async (): Promise<unknown[]> => {
    const { commissions } = await read(db_key);
    expect(commissions.every((one) => one.has_transaction)).toBe(true);
    expect(booked().map(({ contact }) => contact!.db_id)).toEqual(commissions.map(({ contact }) => contact!.db_id));
    return commissions.map(({ contact }) => contact!.db_id);
  };
  const toSofia = { ...first, contact: { db_id: 'sofia-camargo' }, action: 'PUT' };
  // One request replaces the first payee, deletes the second share and adds a third.
  await change(toSofia, { ...second, action: 'DELETE' }, part('thiago-barreto'));
  expect(await payees()).toEqual(['sofia-camargo', 'thiago-barreto']);
  changeTransaction(server.services, AGENCY, booked()[0]!.db_id, { paid: true });
  // The first share is paid by now, so it keeps its new payee. The second returns to its original
  // one, and the share that was added later disappears.
  await ana.post(`/revision/deal/${won.db_id}`);
  expect(await payees()).toEqual(['sofia-camargo', 'ana-martins']);

  // A colleague's form may have been opened before the loss.
  await ana.post(`/deal/${db_key}`, { deal: { status: 'in progress' } });
  await ana.post(`/deal/${db_key}`, { deal: { status: 'lost' } });
  // The form still asks for a booking, but the deal is lost by now. The paid entry must stay the
  // only one.
  await ana.post(`/deal/${db_key}`, {
    deal: { commissions: [part('ana-martins')], generate_financial_transactions: true },
  });
  expect(booked()).toMatchObject([{ paid: true }]);
});

it("follows the user's rules on other people's deals and on commissions", async () => {
  const { db_key } = await make({ value: 1000, commission: 60, commission_percent: 6 });
  // A user may open a colleague's deal, and the headers tell the page which controls to lock: the
  // access to this deal, and the rules, in which the commission is read-only.
  const opened = await bruno.get<DealDetails>(`/deal/${db_key}`);
  expect(opened.headers).toMatchObject({
    'x-access-level': 'read',
    'x-user-rules': expect.stringContaining('"commission":"read"'),
  });
  expect((await bruno.post(`/deal/${db_key}`, { deal: { title: 'Minha' } })).status).toBe(403);
  await ana.post(`/deal/${db_key}`, { deal: { user: { db_id: 'bruno-nakamura', name: '' } } });
  // The deal is the user's own now, so the title and the value are saved. The commission sent with
  // them is ignored because of the read-only rule, and follows the value instead: 6 percent of
  // 2000 are 120, not 900.
  await bruno.post(`/deal/${db_key}`, { deal: { title: 'Minha', value: 2000, commission: 900 } });
  expect(await read(db_key)).toMatchObject({ title: 'Minha', commission: 120, net_commission: 120 });
  expect((await bruno.delete(`/deal/${db_key}`)).status).toBe(403);
  // Booked commissions don't follow the value, and can't exceed the commission.
  const booked = { contact_id: 'sofia-camargo', percentage: 50, value: 60, has_transaction: true };
  dealRecords(server.services).update(AGENCY, db_key, { commissions: [{ ...booked, db_id: 1 } as StoredCommission] });
  // At a value of 900, the commission would be 54, less than the 60 that are booked for the payee.
  // The request is refused as a whole, and the value stays at 2000.
  expect((await bruno.post(`/deal/${db_key}`, { deal: { value: 900 } })).status).toBe(400);
  expect(await read(db_key)).toMatchObject({ value: 2000, commission: 120 });
  // This group is only open to the sales team.
  const listings = (await ana.get<PipelineGroup[]>('/pipeline-groups')).body.find(
    (group) => group.pipeline_type === 'cards',
  )!;
  const leticia = server.as('leticia');
  // The group itself can still be read and says that the user has no permission. Its board and its
  // deals are refused, even when a deal is asked for by its code.
  expect((await leticia.get<PipelineGroup>(`/pipeline-groups/${listings.db_id}`)).body.has_permission).toBe(false);
  expect(await leticia.get(`/deals?pipeline_group_id=${listings.db_id}`)).toMatchObject({
    status: 403,
    body: { message: 'User has no permission' },
  });
  expect((await leticia.get('/deal/CAP-1')).status).toBe(403);

  // She may see that a property is reserved, but neither the deal nor the contact.
  const [home] = propertyRecords(server.services).all(AGENCY, { status: 'available', building: false });
  const [client] = contactRecords(server.services).all(AGENCY, { type: 'person', private: false });
  const unseen = await make({ title: 'Segredo', pipeline_group_id: listings.db_id, contact_id: String(client!.db_id) });
  const [start, end] = [0, 1].map((days) => new Date(Date.now() + days * 86_400_000).toISOString());
  const reserve = { property_id: home!.db_id, contact_id: client!.db_id, deal_id: unseen.db_key, start, end };
  const { db_id } = (await ana.post<{ db_id: number }>('/property-reserves', { reserve })).body;
  const seenBy = async (reader: TestClient): Promise<PropertyReserve> =>
    (await reader.get<PropertyReserve>(`/property-reserve/${db_id}`)).body;
  expect(await seenBy(ana)).toMatchObject({ deal_title: 'Segredo', contact_name: client!.name });
  // The reserve keeps the id of the deal, while the title and the contact's name are emptied. A
  // closed deal must not leak through the property that it reserves.
  expect(await seenBy(leticia)).toMatchObject({ deal_id: unseen.db_key, deal_title: '', contact_name: '' });
  // Deleting the reserve makes the home available to the tests below, which pick theirs by that
  // status.
  await ana.delete(`/property-reserve/${db_id}`);
});

it("saves the marked entries of a form's lists once", async () => {
  const participant = {
    participant_id: '1',
    participant_type: 'person',
    type: 'Mãe',
    name: '',
    photo: '',
    code: '',
    action: 'POST' as const,
  };
  const commission = {
    contact: { db_id: 'ana-martins' },
    function: 'Corretora',
    percentage: 50,
    value: 3,
    action: 'POST',
  };
  const { db_key } = await make({ commission: 6, participants: [participant], commissions: [commission] as never });
  const deal = await read(db_key);
  expect(deal).toMatchObject({ participants: [{ type: 'Mãe' }], commissions: [{ contact: { name: 'Ana Martins' } }] });
  const [own] = deal.commissions;
  // The participant is sent once more with its `POST` mark, as when a form is saved twice, and
  // must not be added a second time. The commission carries `DELETE` and is removed.
  await ana.post(`/deal/${db_key}`, {
    deal: { ...deal, participants: [participant], commissions: [{ ...own, action: 'DELETE' }] },
  });
  expect(await read(db_key)).toMatchObject({ participants: [{ type: 'Mãe' }], commissions: [] });
});

it('reserves a property, sells it with a won deal and releases it again', async () => {
  const [home] = propertyRecords(server.services).all(AGENCY, {
    status: 'available',
    building: false,
    vacation: false,
    for_sale: true,
  });
  const status = (): string => propertyRecords(server.services).get(AGENCY, home!.db_id)!.status;
  // The second deal competes for the same home throughout the test.
  const [deal, other] = [await make(), await make()];
  const start = new Date().toISOString();
  const end = new Date(Date.now() + 86_400_000).toISOString();
  const reserve = { property_id: home!.db_id, deal_id: deal.db_key, start, end, value: 100, proposal: true };
  const made = await ana.post<{ db_id: number }>('/property-reserves', { reserve });
  expect([made.status, status()]).toEqual([200, 'with_proposal']);
  // The longer period must also appear in the deal's history, where the change just made comes
  // first.
  const later = new Date(Date.now() + 2 * 86_400_000).toISOString();
  await ana.post(`/property-reserve/${made.body.db_id}`, { reserve: { end: later } });
  expect(historyOf(server.services, AGENCY, 'deal', deal.db_key)[0]!.details).toMatchObject({ final_date: later });
  // Another deal can't make a proposal for a home that has one already. A plain reserve for the
  // same period is refused with a different status, because the periods collide.
  expect((await ana.post('/property-reserves', { reserve: { ...reserve, deal_id: other.db_key } })).status).toBe(422);
  expect((await ana.post('/property-reserves', { reserve: { ...reserve, proposal: false } })).status).toBe(409);
  expect((await ana.delete(`/property/${home!.db_id}`)).body).toEqual({ message: 'property_has_reserves_error' });

  const state = async (): Promise<string> =>
    (await ana.get<PropertyReserve>(`/property-reserve/${made.body.db_id}`)).body.status;
  // A win changes three records at once: the reserve, the home and the stage of the deal.
  // Reopening has to undo the first two together, or the home would stay sold without a buyer.
  await ana.post(`/deal/${deal.db_key}`, { deal: { status: 'win' } });
  expect([await state(), status(), (await read(deal.db_key)).stage_name]).toEqual([
    'deal_win',
    'solded',
    sales.pipelines.at(-1)!.name,
  ]);
  await ana.post(`/deal/${deal.db_key}`, { deal: { status: 'in progress' } });
  expect([await state(), status()]).toEqual(['active', 'with_proposal']);
  // Reopening a lost deal restores its proposal, unless the property is taken.
  await ana.post(`/deal/${deal.db_key}`, { deal: { status: 'lost' } });
  expect([await state(), status()]).toEqual(['canceled', 'available']);
  await ana.post(`/deal/${deal.db_key}`, { deal: { status: 'in progress' } });
  expect([await state(), status()]).toEqual(['active', 'with_proposal']);
  await ana.post(`/deal/${deal.db_key}`, { deal: { stage: sales.pipelines[0]!.db_id } });
  // The time passed in equals the end of the reserve, so a reserve is over at its end and not only
  // after it.
  expireReserves(server.services, AGENCY, new Date(later));
  expect([await state(), status()]).toEqual(['expired', 'available']);

  const second = (await ana.post<{ db_id: number }>('/property-reserves', { reserve })).body.db_id;
  await ana.post(`/deal/${deal.db_key}`, { deal: { status: 'lost' } });
  // The loss released the home, so the other deal can take it. When the first deal is reopened,
  // its proposal stays canceled, as the home now has another one.
  expect((await ana.post('/property-reserves', { reserve: { ...reserve, deal_id: other.db_key } })).status).toBe(200);
  await ana.post(`/deal/${deal.db_key}`, { deal: { status: 'in progress' } });
  expect(reserveRecords(server.services).get(AGENCY, second)!.status).toBe('canceled');

  // Reopening an old deal doesn't take the property from its new owners.
  await ana.post(`/deal/${other.db_key}`, { deal: { status: 'win' } });
  // The home was sold to the other deal and is offered again by hand, so a third deal can buy it.
  await ana.post(`/property/${home!.db_id}`, { property: { status: 'available' } });
  const last = await make();
  // This period starts two days from now, after the one-day reserve of the earlier sale has ended,
  // so the two don't overlap.
  const next = { ...reserve, deal_id: last.db_key, start: later, end: new Date(Date.parse(later) + 1).toISOString() };
  expect((await ana.post('/property-reserves', { reserve: next })).status).toBe(200);
  await ana.post(`/deal/${last.db_key}`, { deal: { status: 'win' } });
  // Reopening the earlier sale would normally release its home. Here the third deal has won the
  // home since, so it must stay sold.
  await ana.post(`/deal/${other.db_key}`, { deal: { status: 'in progress' } });
  expect(status()).toBe('solded');
});

it('wins a deal with the proposal that was last offered, whichever was made first', async () => {
  const where = { status: 'available', building: false, vacation: false, for_sale: true };
  // Leaves out the last available home, which other tests in this file pick for themselves.
  const homes = propertyRecords(server.services).all(AGENCY, where).slice(-3, -1);
  const deal = await make();
  const [start, end] = [0, 1].map((day) => new Date(Date.now() + day * 86_400_000).toISOString());
  const offers: number[] = [];
  for (const { db_id: property_id } of homes) {
    const reserve = { property_id, deal_id: deal.db_key, start, end, value: 100, proposal: true };
    offers.push((await ana.post<{ db_id: number }>('/property-reserves', { reserve })).body.db_id);
  }
  // A new price counts as a new offer, so the first proposal becomes the latest one. The change of
  // the description on the next line doesn't count. The list therefore ends with the first
  // proposal, and the win takes its 110 and its home.
  await ana.post(`/property-reserve/${offers[0]}`, { reserve: { value: 110 } });
  await ana.post(`/property-reserve/${offers[1]}`, { reserve: { description: 'Recusada' } });
  const { body } = await ana.get<PropertyReserve[]>(`/property-reserves?deal_id=${deal.db_key}`);
  expect(body.map(({ db_id }) => db_id)).toEqual([offers[1], offers[0]]);
  const sold = async (): Promise<unknown[]> => {
    await ana.post(`/deal/${deal.db_key}`, { deal: { status: 'win' } });
    const { value } = await read(deal.db_key);
    return [value, ...homes.map(({ db_id }) => propertyRecords(server.services).get(AGENCY, db_id)!.status)];
  };
  expect(await sold()).toEqual([110, 'solded', 'available']);
  // The buyer takes the other one after all. It has kept its price.
  await ana.post(`/deal/${deal.db_key}`, { deal: { status: 'in progress' } });
  // Extending the second proposal by a millisecond is enough to make it the latest offer, though
  // its price is still 100. The next win sells that home, and the other one is available again.
  await ana.post(`/property-reserve/${offers[1]}`, { reserve: { end: new Date(Date.parse(end!) + 1).toISOString() } });
  expect(await sold()).toEqual([100, 'available', 'solded']);
});

// The deal starts at 100,000 and each proposal offers 90,000, with a commission of 6 percent.
// Whichever was agreed last sets the value of the win: an offer after a typed value gives 90,000,
// and a value typed after the offer wins over it, even if it is the former one again. Extending a
// proposal doesn't make its price any newer, also when it had expired in between or the deal is
// already won.
it.each<[string, ('offer' | 'extend' | 'expire' | 'win' | 'in progress' | number)[], number, number]>([
  ['at the price of its proposal', ['offer', 'win'], 90_000, 5400],
  ['at a value that was agreed after the proposal', ['offer', 80_000, 'win'], 80_000, 4800],
  ['at its former value, typed again after the proposal', ['offer', 80_000, 100_000, 'win'], 100_000, 6000],
  ['at the price of a proposal that was made after its value', [80_000, 'offer', 'win'], 90_000, 5400],
  ['again, at a new value', ['offer', 'win', 'in progress', 80_000, 'win'], 80_000, 4800],
  ['before its proposal is entered', ['win', 'offer'], 90_000, 5400],
  ['at the value agreed since, though its proposal was extended', ['offer', 80_000, 'extend', 'win'], 80_000, 4800],
  ['likewise if the proposal had expired', ['offer', 80_000, 'expire', 'extend', 'win'], 80_000, 4800],
  ['likewise if it is only extended after the win', ['offer', 80_000, 'expire', 'win', 'extend'], 80_000, 4800],
])('wins a deal %s', async (_, steps, value, commission) => {
  const where = { status: 'available', building: false, vacation: false, for_sale: true };
  const property_id = propertyRecords(server.services).all(AGENCY, where).at(-1)!.db_id;
  const { db_key } = await make({ value: 100_000, commission: 6000, commission_percent: 6 });
  const [start, end, later] = [0, 1, 2].map((day) => new Date(Date.now() + day * 86_400_000).toISOString());
  const reserve = { property_id, deal_id: db_key, start, end, value: 90_000, proposal: true };
  const offered = (): number => reserveRecords(server.services).all(AGENCY, { deal: Number(db_key) })[0]!.db_id;
  for (const step of steps) {
    // The status is set in the store, so the reserve expires without waiting and without the
    // notices or releases that the regular run might cause.
    if (step === 'expire') {
      reserveRecords(server.services).update(AGENCY, offered(), { status: 'expired' });
      continue;
    }
    // The deal's page sends the whole deal.
    const deal = typeof step === 'number' ? { value: step } : { ...(await read(db_key)), status: step };
    // A status is saved with the complete deal, which repeats the stored value. That repetition
    // must not count as a value agreed after the offer, or the first case would win at 100,000
    // instead of 90,000.
    const saved = await (step === 'offer'
      ? ana.post('/property-reserves', { reserve })
      : step === 'extend'
        ? ana.post(`/property-reserve/${offered()}`, { reserve: { ...reserve, end: later } })
        : ana.post(`/deal/${db_key}`, { deal }));
    expect(saved.status).toBe(200);
  }
  expect(await read(db_key)).toMatchObject({ status: 'win', value, commission });
  // Reopening and then losing the deal releases the home, so the next case finds it available
  // again.
  for (const status of ['in progress', 'lost']) await ana.post(`/deal/${db_key}`, { deal: { status } });
});

it("tells a broker that a colleague's deal has taken the property they had reserved, and has given it back", async () => {
  const where = { status: 'available', building: false, vacation: false, for_sale: true };
  const property_id = propertyRecords(server.services).all(AGENCY, where).at(-1)!.db_id;
  const day = (days: number): string => new Date(Date.now() + days * 86_400_000).toISOString();
  const deal_id = (await make()).db_key;
  // The proposal covers the first day and the colleague's reserve the third, so both are accepted.
  // The win still affects the later one, since the home is sold.
  const proposal = { property_id, deal_id, start: day(0), end: day(1), value: 100, proposal: true };
  const reserve = { property_id, start: day(2), end: day(3), proposal: false };
  expect((await ana.post('/property-reserves', { reserve: proposal })).status).toBe(200);
  const { status: made, body } = await bruno.post<{ db_id: number }>('/property-reserves', { reserve });
  expect(made).toBe(200);
  // New notifications come first, so the title at index 0 tells what the last action caused.
  const latest = async (): Promise<string> =>
    (await bruno.get<NotificationListReply>('/notifications')).body.notifications[0]!.title;
  for (const [status, notice] of [
    ['win', 'reserve_taken'],
    ['in progress', 'reserve_restored'],
  ]) {
    await ana.post(`/deal/${deal_id}`, { deal: { status } });
    expect(await latest()).toBe(notice);
  }
  // Its time is over when the deal is reopened.
  await ana.post(`/deal/${deal_id}`, { deal: { status: 'win' } });
  // The reserve runs out while the home is sold. Reopening must then expire it rather than restore
  // it, so no second notice of a restored reserve arrives, and the latest one is still about the
  // loss.
  reserveRecords(server.services).update(AGENCY, body.db_id, { end: day(-1) });
  await ana.post(`/deal/${deal_id}`, { deal: { status: 'in progress' } });
  expect(await latest()).toBe('reserve_taken');
  expect(reserveRecords(server.services).get(AGENCY, body.db_id)!.status).toBe('expired');

  // Makes the reserve active again in the store, because the last two checks need one: its user
  // must be told both when the home is deactivated and when it is marked as sold by hand.
  reserveRecords(server.services).update(AGENCY, body.db_id, { end: day(3), status: 'active' });
  expect((await ana.post(`/property/${property_id}`, { property: { active: false } })).status).toBe(200);
  expect(await latest()).toBe('reserved_home_inactivated');
  expect((await ana.post(`/property/${property_id}`, { property: { status: 'solded' } })).status).toBe(200);
  expect(await latest()).toBe('reserved_home_marked');
});

it('counts the deals that want a property as its list shows them', async () => {
  const { services } = server;
  const home = propertyRecords(services)
    .all(AGENCY)
    .find((one) => one.vacation_rental && !one.sale_value)!;
  // A group with teams is closed to users outside them. Its stages are opened to matching below,
  // so that only the missing permission can hide its deals.
  const closed = (await ana.get<PipelineGroup[]>('/pipeline-groups')).body.find((one) => one.teams.length)!;
  for (const { db_id } of pipelineStages(services).all(AGENCY, { group: closed.db_id! }))
    pipelineStages(services).update(AGENCY, db_id, { radar_enabled: true });
  const profile = [{ ...fillDealSearchProfile(), type: home.property_type }];
  // Compares the number on the property's page with the length of the list behind it. The list is
  // asked for `rent`, and still has to include deals that look for a vacation rental.
  const counts = async (person: TestClient): Promise<number[]> => {
    const { count } = (await person.get<{ count: number }>(`/property/${home.db_id}/deals-match`)).body;
    const list = await person.get<DealsMatchResult>(`/deals/matching?property_id=${home.db_id}&interest=rent`);
    return [count, list.body.count];
  };
  // With no matches at the start, the counts below come from the two deals made here alone.
  expect(await counts(ana)).toEqual([0, 0]);
  const wish = { interest: 'vacation_rental', profile } as const;
  await make(wish);
  await make({ ...wish, pipeline_group_id: closed.db_id });
  expect(await counts(ana)).toEqual([2, 2]);
  // The second deal is in a group of another team.
  expect(await counts(server.as('suporte'))).toEqual([1, 1]);
});

it('gives each contact of a rotation to the next user', async () => {
  const { services } = server;
  const contacts = contactRecords(services).all(AGENCY, { type: 'lead' }).slice(-4);
  const rule = dealRotations(services)
    .all(AGENCY)
    .find((one) => one.description === 'Leads de venda')!;
  // Each contact gets a deal through the rotation, and the user of that deal also becomes the
  // contact's manager. Three users take turns, so the fourth contact goes to the first of them
  // again.
  const users = contacts.map((contact) => {
    const deal = enterRotation(services, AGENCY, contact.db_id, rule.db_id);
    expect(contactRecords(services).get(AGENCY, contact.db_id)!.manager).toBe(deal!.user);
    return deal!.user;
  });
  expect(users).toEqual(['bruno-nakamura', 'sofia-camargo', 'thiago-barreto', 'bruno-nakamura']);
  // Leads from other systems have no manager.
  const lead = (await ana.post<{ db_id: string }>('/leads', { lead: { name: 'Vinda do portal' } })).body;
  // A lead that arrives over the API goes through the same rotation. The turn had last gone to the
  // first user, so the second one is next, and a single deal is created for that user.
  expect(contactRecords(services).get(AGENCY, lead.db_id)!.manager).toBe('sofia-camargo');
  expect(dealRecords(services).all(AGENCY, { contact: Number(lead.db_id) })).toMatchObject([{ user: 'sofia-camargo' }]);
});

it('assigns idle deals to another user, once', async () => {
  const { services } = server;
  const rotations = (await ana.get<{ rotations: DealRotation[] }>('/deals-rotations?type=redistribution&active=true'))
    .body.rotations;
  const [{ pipeline, next_schedule }] = rotations as [DealRotation];
  const place = { status: 'in progress', stage: pipeline!.db_id };
  // The users are noted before the run, as comparing with them is the only way to tell which deals
  // it has moved.
  const before = new Map(
    dealRecords(services)
      .all(AGENCY, place)
      .map((deal) => [deal.db_id, deal.user]),
  );
  // A month after the next scheduled run, the run is due and the deals have been idle for long
  // enough.
  const later = new Date(Date.parse(next_schedule!) + 30 * 86_400_000);
  redistribute(services, AGENCY, later);
  const moved = dealRecords(services)
    .all(AGENCY, place)
    .filter((deal) => deal.user !== before.get(deal.db_id));
  expect(moved.length).toBeGreaterThan(0);
  const users = new Map(moved.map((deal) => [deal.db_id, deal.user]));
  // At the same moment, the deals that were just assigned no longer count as idle. Without that
  // rule, each run would hand them on again.
  redistribute(services, AGENCY, later);
  for (const [id, user] of users) expect(dealRecords(services).get(AGENCY, id)!.user).toBe(user);
});

it('finds deals by text, contact and code, even in other groups', async () => {
  // The contact has an open deal in another group than the board's, so a search for them must fill
  // the `other_deals` column.
  const { contact_id } = dealRecords(server.services).all(AGENCY, { group: 2, status: 'in progress' })[0]!;
  const byContact = await board(`&contact_id=${contact_id}`);
  expect(byContact['other_deals']!.count).toBeGreaterThan(0);
  // The words are searched without their accent and with other words between them, and yet they
  // must find this one title.
  const words = await board('&search_text=casa%20familia');
  expect(Object.values(words).flatMap((stage) => stage.deals.map((deal) => deal.title))).toEqual([
    'Casa para a família',
  ]);
  const found = await ana.get<FoundDeals>(`/deals/search?contact_id=${contact_id}&status=all&pipeline_type=all`);
  expect(found.body.count).toBe(found.body.deals.length);

  const deal = (await ana.get<FoundDeals>('/deals/search')).body.deals.find(({ contact }) => contact?.name);
  // The same field accepts a contact's name and a card's code. Both may contain characters that
  // have a meaning in a query string, so they are encoded.
  for (const text of [deal!.contact!.name, dealCode(deal!)]) {
    const { deals } = (await ana.get<FoundDeals>(`/deals/search?search_text=${encodeURIComponent(text)}`)).body;
    expect(deals.map(({ db_key }) => db_key)).toContain(deal!.db_key);
  }
});

it('finds the deal of a couple by its second person', async () => {
  const [one, other] = contactRecords(server.services).all(AGENCY, { type: 'person' }).slice(-2) as [
    StoredContact,
    StoredContact,
  ];
  const spouse = { participant_id: String(other.db_id), participant_type: 'person', type: 'Cônjuge', action: 'POST' };
  const { db_key } = await make({ contact_id: String(one.db_id), participants: [spouse] } as Partial<Deal>);
  const keys = async (path: string): Promise<string[]> =>
    (await ana.get<FoundDeals>(`/deals/search?${path}`)).body.deals.map((deal) => deal.db_key);
  // Asking for a participant's deals by id needs `with_participant`, because this person isn't the
  // main contact. The text search below finds them by name without it, and the board follows the
  // same rule as the search.
  expect(await keys(`contact_id=${other.db_id}&with_participant=true`)).toContain(db_key);
  expect(await keys(`search_text=${encodeURIComponent(other.name)}`)).toContain(db_key);
  const columns = await board(`&contact_id=${other.db_id}&with_participant=true`);
  expect(Object.values(columns).flatMap(({ deals }) => deals.map((deal) => deal.db_key))).toContain(db_key);
});

it('finds the own deals of users in groups that are closed to them', async () => {
  const closed = (await ana.get<PipelineGroup[]>('/pipeline-groups')).body.find((one) => one.teams.length)!;
  const person = server.as('suporte');
  const place = { pipeline_group_id: closed.db_id, contact_id: '1' };
  // Both deals lie in the closed group with the same contact and a common word in their titles.
  // They differ in their user, so the result depends on ownership alone.
  const { db_key } = await make({ ...place, title: 'Chácara própria', user: { db_id: 'suporte-kavori' } } as never);
  await make({ ...place, title: 'Chácara alheia' } as never);
  const titles = async (query: string): Promise<string[]> =>
    (await person.get<FoundDeals>(`/deals/search?${query}`)).body.deals.map(({ title }) => title);
  expect(await titles('pipeline_type=all&search_text=ch%C3%A1cara')).toEqual(['Chácara própria']);
  expect(await titles('pipeline_type=all&contact_id=1&search_text=ch%C3%A1cara')).toEqual(['Chácara própria']);
  // The board of an open group shows the user's own deal from the closed group among the other
  // deals, and leaves out the colleague's.
  const onBoard = await person.get<DealsGroup>(`/deals?pipeline_group_id=${sales.db_id}&search_text=ch%C3%A1cara`);
  expect(onBoard.body['other_deals']!.deals.map((deal) => deal.db_key)).toEqual([db_key]);
});

it('ranks the users by the deals that they have won', async () => {
  const ranking = (await bruno.get<RankedUser[]>('/users/ranking?deal_interest=rent')).body;
  const won = dealRecords(server.services).all(AGENCY, { status: 'win', interest: 'rent' });
  // The totals add up to the number of won rentals, so each win is counted for one user only and
  // none is lost.
  expect(ranking.reduce((sum, user) => sum + user.total, 0)).toBe(won.length);
  // `map` makes a new array, so sorting it doesn't reorder the ranking it is compared with.
  expect(ranking.map((user) => user.total)).toEqual(ranking.map((user) => user.total).sort((a, b) => b - a));
});

it('hides streets that the user may not see', async () => {
  const { documents } = server.services;
  // The home must have no link to this user, since the rule that hides addresses is about homes
  // that belong to others.
  const home = propertyRecords(server.services)
    .all(AGENCY)
    .find(({ address, links }) => address && !JSON.stringify(links).includes('bruno-nakamura'))!;
  const shown = {
    action: 'POST' as const,
    date: '2026-03-05T12:00:00Z',
    property_id: home.db_id,
    property_code: home.code,
    property_address: home.address,
    property_situation: '',
    source: 'in person',
    seen: true,
  };
  const { db_key } = await make({ properties_presented: [shown] });
  // The visit links the deal and the home, which gives the deal a second place where the address
  // could appear.
  const visit = { title: 'x', links_timeline: [{ type: 'Deal', link_id: db_key, title: '' }], properties: [home] };
  const times = { initial_date: '2026-03-05T12:00:00Z', final_date: '2026-03-05T13:00:00Z' };
  await ana.post('/calendar-items', { item_type: 3, calendar_item: { ...visit, ...times } });
  // The complement shows whether a hidden address also hides the number of the unit.
  propertyRecords(server.services).update(AGENCY, home.db_id, { address_complement: 'Apto 71' });
  const user = documents.get<UserProfile>('usersProfile', 'bruno-nakamura')!;
  /** The addresses shown in the deal, in the building's proposals and in the notification. */
  const told = async (): Promise<unknown[]> => {
    // Gathers five texts from three sources on each call. The proposal is inserted directly with a
    // period in the past and then expired, which sends the user a notice. The notice is found by
    // the id of this proposal, because the first call leaves one behind that the second must not
    // pick up.
    const { properties_presented, visits } = (await bruno.get<DealDetails>(`/deal/${db_key}`)).body.deal;
    const [start, end] = ['2026-03-05T12:00:00.000Z', '2026-03-06T12:00:00.000Z'];
    const [by, value] = [{ property_id: home.db_id, user: user.uid, deal_id: null, contact_id: null }, 100];
    const proposal = { ...by, start, end, value, proposal: true, finality: 'sale', status: 'active' } as StoredReserve;
    const { db_id } = reserveRecords(server.services).insert(AGENCY, proposal);
    // The rules are read again here, as they change between the two calls.
    const reader = { database: AGENCY, user, rules: rulesIn(server.services, user, AGENCY) };
    const units = proposalsOfUnits.get(server.services)!(reader, [home.db_id]).sale.values.items[1];
    expireReserves(server.services, AGENCY, new Date(end));
    const { notifications } = (await bruno.get<NotificationListReply>('/notifications')).body;
    const notice = notifications.find(({ link }) => link?.type === 'PropertyReserve' && link.db_id === db_id);
    return [
      properties_presented[0]?.property_address,
      properties_presented[0]?.address_complement,
      visits[0]?.property?.address,
      units?.at(-1),
      notice?.description?.split(' · ')[0],
    ];
  };
  const rules = documents.get<UserRules>('rules', `${AGENCY}:bruno-nakamura`)!;
  const flat = `${home.address} - Apto 71`;
  expect(await told()).toEqual([home.address, 'Apto 71', home.address, 'Apto 71', flat]);
  const property = { ...rules.property, hide_property_address: true };
  documents.set('rules', `${AGENCY}:bruno-nakamura`, { ...rules, property });
  // Where the address was, the deal now shows nothing. The list of proposals falls back on the
  // home's code, and the notice on its type and code, so the user can still tell which home is
  // meant.
  expect(await told()).toEqual(['', '', '', home.code, `${home.property_type} ${home.code}`]);
  // Later tests use the same user, so the former rules are put back.
  documents.set('rules', `${AGENCY}:bruno-nakamura`, rules);
});

it('finds rented homes for buyers, from the deal as from the home', async () => {
  const home = propertyRecords(server.services)
    .all(AGENCY, { building: false, vacation: false, for_sale: true })
    .find(({ sale_value, rental_value, active }) => active && sale_value && rental_value)!;
  // A rented home can still be sold, but not let again. It should match the buyer and not the
  // tenant, although each asks for exactly its price.
  propertyRecords(server.services).update(AGENCY, home.db_id, { status: 'rented' });
  const profile = [fillDealSearchProfile({ action: 'POST', type: home.property_type })];
  const asked = { buy: home.sale_value!, rent: home.rental_value! };
  // Matching needs a stage that takes part in it. In any other stage, a missing match would say
  // nothing about the rented home.
  const stage = sales.pipelines.find((one) => one.radar_enabled)!.db_id;
  for (const interest of ['buy', 'rent'] as const) {
    const { db_key } = await make({ interest, stage, value: asked[interest], profile });
    const { db_id } = (await read(db_key)).profile[0]!;
    const { properties } = (
      await ana.get<PropertiesMatchResult>(`/deal/${db_key}/properties-match?profile_id=${db_id}`)
    ).body;
    const { deals } = (await ana.get<DealsMatchResult>(`/deals/matching?property_id=${home.db_id}`)).body;
    const finds = [
      properties.some((one) => String(one.db_id) === String(home.db_id)),
      deals.some((one) => one.db_key === db_key),
    ];
    // The interest is included so that a failure shows which round it came from. Both directions
    // must agree: found twice for `buy`, and not at all for `rent`.
    expect([interest, ...finds]).toEqual([interest, interest === 'buy', interest === 'buy']);
  }
  propertyRecords(server.services).update(AGENCY, home.db_id, { status: home.status });
});

it("shows a deal's progress alike on its page and among its property's figures", async () => {
  const { db_id: property_id } = propertyRecords(server.services).all(AGENCY).at(-1)!;
  const shown = { action: 'POST' as const, date: '2026-03-05T12:00:00Z', property_id } as PresentedProperty;
  // One deal for each stage, all presenting the same home, so its figures cover the progress of
  // every stage on the board.
  const deals = await Promise.all(
    sales.pipelines.map(({ db_id }) => make({ stage: db_id, properties_presented: [shown] })),
  );
  const figures = (await ana.get<PropertyDealStatistics>(`/property/${property_id}/deals-statistics`)).body.deals;
  // The two sides work out the progress with different functions, from the short record among the
  // figures and from the full deal, so a change to one must be made to the other.
  for (const { db_key } of deals)
    expect(setProgress(figures.find((one) => one.db_key === db_key)!)).toBe(dealProgress(await read(db_key)));
});

it('writes consistent demo records', async () => {
  const { services } = server;
  // This runs after the other tests, so for the first agency it also covers the records that they
  // made and changed.
  for (const database of [AGENCY, 'porto-servicos', 'vale-grande']) {
    const stages = new Map(
      pipelineStages(services)
        .all(database)
        .map((stage) => [stage.db_id, stage.group]),
    );
    const numbers = new Set<string>();
    for (const deal of dealRecords(services).all(database)) {
      // A deal stores its group beside its stage, so the two could drift apart. The map gives the
      // group that the stage really belongs to.
      expect(stages.get(deal.stage)).toBe(deal.group);
      if (deal.contact_id !== null) expect(contactRecords(services).get(database, deal.contact_id)).toBeDefined();
      for (const shown of deal.properties_presented)
        expect(propertyRecords(services).get(database, shown.property_id)).toBeDefined();
      // Numbers are only unique within a group, so the group is part of the key. If two deals
      // shared a code, the set would be smaller than the number of deals.
      numbers.add(`${deal.group}-${deal.number}`);
    }
    expect(numbers.size).toBe(dealRecords(services).count(database));
    for (const reserve of reserveRecords(services).all(database))
      expect(propertyRecords(services).get(database, reserve.property_id)).toBeDefined();
  }
  expect((await ana.get('/deals/stages-summary?all_users=true')).status).toBe(200);
});
