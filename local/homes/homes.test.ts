/*
 * Starts one test server and drives it over HTTP as different users, to check who holds a property
 * at each moment and what status, refusal or notice follows from that. A typical test takes a home
 * with no claims, opens a deal, proposes, wins it or writes a lease, then reads the stored status
 * or the `held_by` of a refusal. The server and its records are shared, so what one test writes is
 * still there for the next; tests stay apart by taking homes from `freeHome` and by filtering
 * lists down to their own records. Where time has to pass, a test changes a stored end and runs
 * the minute job itself.
 */
import { CalendarItemTypeEnum } from '#calendar/calendar-enums';
import { addDays, addMonths } from '#core/dates/day';
import type { Deal, DealDetails } from '#deals/deal';
import type { PropertyReserve } from '#deals/property-reserve';
import { calendarRecords } from '#local/calendar/calendar-records';
import { contractRecords } from '#local/contracts/contract-records';
import { bookLandlordEntry, landlordAccountOf } from '#local/financial/landlords/landlord-book';
import { placeInAdvert } from '#local/integrations/advert-records';
import { invoiceRecords } from '#local/invoices/invoice-records';
import { revisionRecords } from '#local/timeline/revisions';
import { contactRecords } from '#local/contacts/contact-records';
import { deals } from '#local/deals/deals';
import { reserveRecords, type StoredReserve } from '#local/deals/reserves/reserve-records';
import { leaseRecords } from '#local/leases/lease-records';
import { propertyRecords, type StoredProperty } from '#local/properties/property-records';
import { agencyDay } from '#local/settings/agency-day';
import { type Answer, startTestServer, type TestClient, type TestServer } from '#local/test-client';
import { fillLease, type Lease } from '#leases/lease';
import type { LeaseTenant } from '#leases/lease';
import type { NotificationListReply } from '#notifications/notification';
import type { HomeHolder } from '#properties/home-holder';
import { freeHomes } from './free-homes.ts';

const AGENCY = 'serra-azul';
/**
 * Read once at load, so lease dates in every test count from the same day. Proposals count from
 * the current moment instead.
 */
const today = agencyDay();
let server: TestServer;
let ana: TestClient;
let renters: number[];
let freeHome: () => StoredProperty;

// `freeHome` and `renters` depend on the running server, so they are filled here and not where
// they are declared. Tests pick renters by fixed index, up to 19, so the sample data must hold at
// least twenty persons with that tag; with fewer, an index gives undefined, which the `!` hides
// from the type checker.
beforeAll(async () => {
  server = await startTestServer();
  ana = server.as('ana');
  freeHome = freeHomes(server.services);
  renters = contactRecords(server.services)
    .all(AGENCY, { type: 'person', tags: { has: 'renter' } })
    .map((contact) => contact.db_id);
});
afterAll(() => server.close());

/**
 * Successes and refusals share this type. `message` and `held_by` are optional because they belong
 * to refusals, which is why helpers can take a missing `message` as success.
 */
type Reply = Answer<{ db_id: string; db_key: string; message?: string; held_by?: HomeHolder }>;

/**
 * Reads the property again by its id, because a test needs the status after its requests and not
 * the one in the object it was given at the start.
 */
const stateOf = ({ db_id }: StoredProperty): string => propertyRecords(server.services).get(AGENCY, db_id)!.status;

const openDeal = async (interest: Deal['interest'], contact: number): Promise<string> =>
  (await ana.post<Deal>('/deals', { deal: { title: 'Casa', value: 1000, interest, contact_id: String(contact) } })).body
    .db_id!;
/**
 * Returns the reply unchecked, since some tests expect a refusal. A test that relies on success
 * has to look at the reply itself.
 */
const setStatus = (deal: string, status: Deal['status']): Promise<Reply> =>
  ana.post(`/deal/${deal}`, { deal: { status } });

/**
 * Offsets in days, not dates: `propose` counts them from the current moment, `stay` from today's
 * date.
 */
interface Days {
  from: number;
  to: number;
}
/**
 * Makes a proposal that belongs to a deal, by default from now until two days ahead. The reply is
 * returned unchecked, so that the same helper serves tests of refusals.
 */
const propose = (
  home: StoredProperty,
  deal: string,
  contact: number,
  { from, to } = { from: 0, to: 2 },
): Promise<Reply> => {
  // A day is 86,400,000 ms, so `{ from: 9, to: 14 }` begins exactly 216 hours from now and ends
  // 336 hours from now, at the same time of day.
  const [start, end] = [from, to].map((days) => new Date(Date.now() + days * 86_400_000).toISOString());
  const reserve = {
    property_id: home.db_id,
    deal_id: deal,
    contact_id: contact,
    start,
    end,
    value: 1000,
    proposal: true,
  };
  return ana.post('/property-reserves', { reserve });
};

/**
 * Both steps are checked here, so a proposal or win that is refused fails at this point and not in
 * a later expectation about the status, where the cause would be hard to see.
 */
async function won(home: StoredProperty, interest: Deal['interest'], contact: number, days?: Days): Promise<string> {
  const deal = await openDeal(interest, contact);
  expect((await propose(home, deal, contact, days)).body.message).toBeUndefined();
  expect((await setStatus(deal, 'win')).body.message).toBeUndefined();
  return deal;
}

/**
 * `more` is spread last, so it can replace any default, including the dates, the status and the
 * lease type. Without it the lease starts today and runs for 30 months.
 */
function writeLease(home: StoredProperty, tenant: number, more: Partial<Lease> = {}): Promise<Reply> {
  const lease = fillLease({
    start_at: today,
    end_at: addMonths(today, 30),
    value: 3000,
    tenants: [{ db_id: String(tenant), type: 'person', payer: true } as LeaseTenant],
    property: { db_id: String(home.db_id), owners: [] },
    ...more,
  });
  return ana.post('/leases', lease);
}
/**
 * Arrival is at 14:00 and departure at 12:00, so a stay that ends on a day leaves two hours before
 * another that begins on it. `{ from: 0, to: 3 }` runs from today at 14:00 to 12:00 three days
 * later.
 */
const stay = ({ from, to }: Days): Partial<Lease> => ({
  lease_type: 'vacation_rental',
  start_at: `${addDays(today, from)}T14:00:00.000Z`,
  end_at: `${addDays(today, to)}T12:00:00.000Z`,
});

// Two claims can hold the home for the same tenant, the won deal and the lease, and it is free
// only when neither does. First the deal is lost while the lease goes on; then the lease is
// deleted while the deal stays won.
it('keeps a home let while a lease or a won rental holds it', async () => {
  const [home, tenant] = [freeHome(), renters[0]!];
  const deal = await won(home, 'rent', tenant);
  expect(stateOf(home)).toBe('rented');
  const { body: lease } = await writeLease(home, tenant);
  await setStatus(deal, 'in progress');
  expect(stateOf(home)).toBe('rented');
  await setStatus(deal, 'lost');
  expect(stateOf(home)).toBe('rented');
  await ana.delete(`/lease/${lease.db_id}`);
  expect(stateOf(home)).toBe('available');

  await won(home, 'rent', tenant);
  const { body: second } = await writeLease(home, tenant);
  await ana.delete(`/lease/${second.db_id}`);
  expect(stateOf(home)).toBe('rented');
  const { body: third } = await writeLease(home, tenant);
  // Ending differs from deleting. A deleted lease leaves the won deal in force, as the step before
  // shows, but an ended one has had its time, so `leaveHome` marks the deal's reserve as `over`
  // and nothing holds the home any more.
  await ana.post(`/lease/${third.db_id}`, { status: 'ended' });
  expect(stateOf(home)).toBe('available');
});

it('keeps a home let whose lease the agency leaves to its owner', async () => {
  const home = freeHome();
  expect((await writeLease(home, renters[13]!, { status: 'ended' })).status).toBe(200);
  expect(stateOf(home)).toBe('rented');
  // Both leases are entered as ended. The first starts today and has 30 months to go, so its
  // tenant still lives there; this one ran out yesterday and holds nothing.
  const past = { status: 'ended' as const, start_at: addMonths(today, -12), end_at: addDays(today, -1) };
  const other = freeHome();
  await writeLease(other, renters[13]!, past);
  expect(stateOf(other)).toBe('available');
});

it('sells a let home once, and lets its lease go on', async () => {
  const [home, tenant, buyer, late] = [freeHome(), renters[1]!, renters[2]!, renters[3]!];
  const { body: lease } = await writeLease(home, tenant);
  const deal = await won(home, 'buy', buyer);
  // Both states of the lease are tried because a change to it works the status out anew from all
  // claims. The sale has to outrank the lease each time, or the home would fall back to rented.
  for (const status of ['suspended', 'active']) {
    expect((await ana.post(`/lease/${lease.db_id}`, { status })).status).toBe(200);
    expect(stateOf(home)).toBe('solded');
  }
  const other = await openDeal('buy', late);
  const refused = await propose(home, other, late);
  expect([refused.status, refused.body.held_by?.kind]).toEqual([409, 'sale']);
  await ana.post(`/lease/${lease.db_id}`, { status: 'ended' });
  expect(stateOf(home)).toBe('solded');

  // The proposal of a won deal can't be deleted, which a colleague with an older list may try.
  const [proposal] = (await ana.get<PropertyReserve[]>(`/property-reserves?deal_id=${deal}`)).body;
  expect((await ana.delete(`/property-reserve/${proposal!.db_id}`)).status).toBe(409);
  await ana.delete(`/deal/${deal}`);
  expect(stateOf(home)).toBe('solded');
  // The agency offers it again for the buyer.
  await ana.post(`/property/${home.db_id}`, { property: { status: 'available' } });
  // Setting the state by hand makes `markHome` drop won sales that are stronger than the new
  // state. That is why the late buyer, refused with 409 above, can now propose.
  expect(stateOf(home)).toBe('available');
  expect((await propose(home, other, late)).status).toBe(200);
});

/**
 * Owners and status go in one request, so a case can change both in the same step. The list
 * replaces the former owners with a single one who has the whole property.
 */
const give = async (home: StoredProperty, id: number, more: { status?: string } = {}): Promise<void> => {
  const owners = [{ id: String(id), type: 'person', percentage: 100 }];
  expect((await ana.post(`/property/${home.db_id}`, { property: { owners, ...more } })).status).toBe(200);
};

// Each row has a name, the reminders expected for the lease, and the way of selling. What matters
// is whether the buyer owns the home by the time it counts as sold: then `applyHomeState` passes
// the owners to `tellOfSale` as the buyers. In the last row owners and status change together, so
// the owners differ before and after, `isTransferred` is true, and no reminder is expected.
it.each<[string, string[], (home: StoredProperty, buyer: number, tenant: number) => Promise<unknown>]>([
  ['won in a deal', ['let_home_sold'], (home, buyer) => won(home, 'buy', buyer)],
  ['won by its tenant', ['let_home_sold_to_tenant'], (home, _, tenant) => won(home, 'buy', tenant)],
  ['marked as sold', ['let_home_sold'], (home) => mark(home, 'solded')],
  ['given to the buyer before the win', [], (home, id) => give(home, id).then(() => won(home, 'buy', id))],
  [
    'given to its tenant, who bought it',
    ['let_home_sold_to_tenant'],
    (home, _, id) => give(home, id, { status: 'solded' }),
  ],
  [
    'given to its tenant before the win',
    ['let_home_sold_to_tenant'],
    (home, _, id) => give(home, id).then(() => won(home, 'buy', id)),
  ],
  ['marked as sold with its new owner', [], (home, id) => give(home, id, { status: 'solded' })],
])('gives the right reminders of the landlord if a let home is %s', async (_, reminders, sell) => {
  const [home, tenant, buyer] = [freeHome(), renters[3]!, renters[4]!];
  const { body: lease } = await writeLease(home, tenant);
  await sell(home, buyer, tenant);
  const { code } = leaseRecords(server.services).get(AGENCY, lease.db_id)!;
  const { notifications } = (await ana.get<NotificationListReply>('/notifications')).body;
  // The user's list also holds notices from the other rows and tests, so only those linked to this
  // lease's code count. Comparing the whole list also proves that no second reminder came.
  expect(notifications.flatMap(({ link, title }) => (link?.lease_code === code ? title : []))).toEqual(reminders);
});

// The number is how many notices the broker should get. The optional last entry is what the
// visitor's own deal is for; giving it also puts a sale price on the home, which decides whether a
// let home is still of use to that visitor.
it.each<
  [
    string,
    notices: number,
    (home: StoredProperty, visitor: number, other: number) => Promise<unknown>,
    interest?: Deal['interest'],
  ]
>([
  ['sold to someone else', 1, (home, _, other) => won(home, 'buy', other)],
  ['sold to the visitor', 0, (home, visitor) => won(home, 'buy', visitor)],
  ['let to someone else', 1, (home, _, other) => writeLease(home, other)],
  ['inactivated', 1, (home) => ana.post(`/property/${home.db_id}`, { property: { active: false } })],
  ['let, but still for sale to the visitor', 0, (home, _, other) => writeLease(home, other), 'buy'],
  ['let, but still for sale to others', 1, (home, _, other) => writeLease(home, other), 'rent'],
])('tells the broker who is going to show a home if it is %s', async (_, notices, take, interest) => {
  const [home, bruno, start] = [freeHome(), server.as('bruno'), new Date(Date.now() + 86_400_000).toISOString()];
  // With no price, a let home is gone for everyone, as `isTaken` says. With 500,000 it can still
  // be bought: `isGone` is false, the hook gets `stillForSale` as true, and only the visitor who
  // wants to rent has lost it.
  propertyRecords(server.services).update(AGENCY, home.db_id, { sale_value: interest ? 500_000 : null });
  const deal = interest && (await openDeal(interest, renters[5]!));
  // Another user books the visit than the one who then takes the home, so the notice has to reach
  // the broker who will show it. Without a deal, the spread adds no `links_timeline` at all.
  const { body: visit } = await bruno.post<{ db_id: number }>('/calendar-items', {
    calendar_item: {
      title: 'Visita',
      initial_date: start,
      final_date: start,
      parent: { db_id: String(renters[5]), type: 'person' },
      ...(deal && { links_timeline: [{ type: 'Deal', link_id: deal, title: 'Casa' }] }),
      properties: [{ db_id: String(home.db_id), code: home.code, address: home.address }],
    },
    item_type: CalendarItemTypeEnum.visit,
  });
  await take(home, renters[5]!, renters[6]!);
  const { notifications } = (await bruno.get<NotificationListReply>('/notifications')).body;
  // Matching the visit's id keeps out notices from earlier rows, which go to the same broker under
  // the same title.
  const own = notifications.filter(({ title, link }) => title === 'visited_home_lost' && link?.db_id === visit.db_id);
  expect(own).toHaveLength(notices);
});

it('gives a home to one of two deals that have reserved it', async () => {
  const [home, first, second] = [freeHome(), renters[4]!, renters[5]!];
  const [one, other] = [await openDeal('rent', first), await openDeal('rent', second)];
  await propose(home, one, first);
  await setStatus(one, 'win');
  const refused = await propose(home, other, second);
  expect(refused.body).toMatchObject({ message: 'Property not available', held_by: { kind: 'rental' } });
  expect((await writeLease(home, second)).body).toMatchObject({ held_by: { kind: 'rental' } });
  // When the first deal is lost, the second one gets the property. The first one can't take it back.
  await setStatus(one, 'in progress');
  await setStatus(one, 'lost');
  expect((await propose(home, other, second)).status).toBe(200);
  await setStatus(other, 'win');
  await setStatus(one, 'in progress');
  // Two rows and not three: the second deal's first proposal was refused and left no reserve
  // behind. Reopening the first deal changes neither row.
  const states = (await ana.get<PropertyReserve[]>(`/property-reserves?property_id=${home.db_id}`)).body;
  expect(states.map(({ deal_id, status }) => [deal_id, status])).toEqual([
    [one, 'canceled'],
    [other, 'deal_win'],
  ]);
});

it('ends a deal once, and lets it name its home afterwards', async () => {
  const [home, deal] = [freeHome(), await openDeal('buy', renters[6]!)];
  await setStatus(deal, 'win');
  // The deal is already won when it names its home, so the proposal alone has to sell it; no later
  // change of the deal would do so.
  await propose(home, deal, renters[6]!);
  expect(stateOf(home)).toBe('solded');
  const late = { status: 'lost', lost_reason: 'Preço', lost_comment: '' };
  expect((await ana.post(`/deal/${deal}`, { deal: late })).body).toEqual({ message: 'Deal has ended' });
  const { deal: read } = (await ana.get<DealDetails>(`/deal/${deal}`)).body;
  // The refused request carried a reason for the loss as well as a status. Neither may be stored,
  // so the deal is read again.
  expect(read).toMatchObject({ status: 'win', lost_reason: '' });
  // Sends the whole deal back, including its status `win`, as a form would. Repeating the status a
  // deal already has must not count as ending it again.
  expect((await ana.post(`/deal/${deal}`, { deal: { ...read, title: 'Outra' } })).status).toBe(200);
});

it('books the days of a holiday home once, whoever asks for them', async () => {
  const [home] = propertyRecords(server.services).all(AGENCY, { status: 'available', active: true, vacation: true });
  const [guest, other] = [renters[7]!, renters[8]!];
  // Moves the ranges far ahead, so days(40, 45) means 340 to 345 days from now. This home does not
  // come from `freeHome`, and nearer stays in its calendar could otherwise get in the way.
  const days = (from: number, to: number): Days => ({ from: from + 300, to: to + 300 });
  await won(home!, 'vacation_rental', guest, days(40, 45));
  expect(stateOf(home!)).toBe('available');
  const deal = await openDeal('vacation_rental', other);
  // Days 43 to 47 overlap the won stay of 40 to 45. The home as a whole is still available, since
  // a stay holds only its own days, so the refusal must come from comparing dates and not from the
  // status.
  expect((await propose(home!, deal, other, days(43, 47))).body.held_by?.kind).toBe('stay');
  expect((await writeLease(home!, other, stay(days(43, 47)))).status).toBe(400);
  // The same days as the won deal, and the same guest: a lease that carries out a deal must not be
  // refused because of it.
  expect((await writeLease(home!, guest, stay(days(40, 45)))).status).toBe(200);

  expect((await propose(home!, deal, other, days(50, 53))).status).toBe(200);
  const refused = await writeLease(home!, guest, stay(days(51, 52)));
  expect(refused.body).toMatchObject({ message: 'Property unavailable in this date', held_by: { kind: 'proposal' } });
  const search = { interest: 'vacation_rental', vacation_rental_dates: { initial_date: '', final_date: '' } };
  // Each call changes the shared `search` object, so the calls are awaited one after another and
  // each request carries its own dates.
  const isFound = async ({ from, to }: Days): Promise<boolean> => {
    search.vacation_rental_dates = { initial_date: addDays(today, from), final_date: addDays(today, to) };
    const found = await ana.post<{ properties: { db_id: string }[] }>('/properties/search', { search });
    return found.body.properties.some(({ db_id }) => db_id === String(home!.db_id));
  };
  // The three ranges lie inside the won stay of 40 to 45, inside the open proposal of 50 to 53,
  // and outside both. An open proposal hides its days from the search just as a won stay does.
  expect([await isFound(days(41, 44)), await isFound(days(51, 52)), await isFound(days(60, 62))]).toEqual([
    false,
    false,
    true,
  ]);
  await setStatus(deal, 'lost');
  expect(await isFound(days(51, 52))).toBe(true);
});

it('offers a home again as soon as its reserve is over, and keeps ended reserves as they are', async () => {
  const home = freeHome();
  const deal = await openDeal('buy', renters[9]!);
  const { body } = await propose(home, deal, renters[9]!);
  const end = new Date(Date.now() - 1000).toISOString();
  reserveRecords(server.services).update(AGENCY, body.db_id, { end });
  expect(stateOf(home)).toBe('with_proposal');
  // The end was moved into the past directly in the records, which leaves the property's status as
  // it was. The minute job notices that the reserve is over and frees the home; the test runs it
  // by hand to avoid waiting.
  deals.everyMinute!(server.services);
  expect(stateOf(home)).toBe('available');
  const longer = { reserve: { end: new Date(Date.now() + 86_400_000).toISOString() } };
  expect((await ana.post(`/property-reserve/${body.db_id}`, longer)).status).toBe(200);
  expect(stateOf(home)).toBe('with_proposal');
  await setStatus(deal, 'lost');
  // A reserve that merely ran out could be extended above, but one whose deal is lost is closed
  // for good, even with the same request.
  expect((await ana.post(`/property-reserve/${body.db_id}`, longer)).status).toBe(409);
});

it('accepts a state set by hand, unless a claim holds the home', async () => {
  const [home, tenant] = [freeHome(), renters[10]!];
  await mark(home, 'rented');
  expect((await writeLease(home, tenant)).status).toBe(200);
  // The lease is stronger than the state `available`, and the status stays rented as before, so
  // `markHome` refuses and names the lease. Marking as sold below succeeds because a sale outranks
  // a lease.
  const refused = await mark(home, 'available');
  expect([refused.status, refused.body.held_by, stateOf(home)]).toMatchObject([409, { kind: 'lease' }, 'rented']);
  await mark(home, 'solded');
  expect(stateOf(home)).toBe('solded');
});

it('names the holder of a home only to users who may see them', async () => {
  const [home, tenant] = [freeHome(), renters[11]!];
  const { body: lease } = await writeLease(home, tenant);
  const [start, end] = [1, 2].map((days) => new Date(Date.now() + days * 86_400_000).toISOString());
  const wanted = { reserve: { property_id: home.db_id, start, end, finality: 'rent' } };
  const { code } = leaseRecords(server.services).get(AGENCY, lease.db_id)!;
  // Both users send the same request and both are refused, so nothing is stored and the second
  // meets the same lease. The kind of holder is shown to both; its code and contact only to the
  // user who may see them.
  const held = async (by: string): Promise<HomeHolder | undefined> =>
    (await server.as(by).post<{ held_by?: HomeHolder }>('/property-reserves', wanted)).body.held_by;
  expect(await held('ana')).toMatchObject({ kind: 'lease', code, contact: expect.stringMatching(/./) as string });
  expect(await held('bruno')).toMatchObject({ kind: 'lease', code: '', contact: '' });
});

/**
 * Stands for a notice: the lease goes on until `move_out_date`. The other fields of `termination`
 * come from an empty lease, since the request sends that object whole.
 */
const cancelLease = (lease: string, move_out_date: string): Promise<Reply> =>
  ana.post(`/lease/${lease}`, { status: 'canceled', termination: { ...fillLease().termination, move_out_date } });
/**
 * Tables further up use this helper before its declaration, which works because their callbacks
 * run only once the whole file has loaded.
 */
const mark = (home: StoredProperty, status: string): Promise<Reply> =>
  ana.post(`/property/${home.db_id}`, { property: { status } });

it('offers a home from the day of the notice, and lets it from the day after the tenant leaves', async () => {
  const [home, present, next] = [freeHome(), renters[17]!, renters[18]!];
  const { body: lease } = await writeLease(home, present);
  await cancelLease(lease.db_id, addDays(today, 35));
  expect(stateOf(home)).toBe('available');
  // The next rental can be won while the present tenant still lives there, even though the
  // proposal itself runs from now on. Only the start of the new lease is held to the move-out
  // date.
  await won(home, 'rent', next);
  const early = await writeLease(home, next, { start_at: addDays(today, 35) });
  // The tenant still has the day of leaving itself: a start on day 35 is refused with that day as
  // `until`, and day 36 is the first that works.
  expect(early.body.held_by).toMatchObject({ kind: 'lease', until: addDays(today, 35) });
  expect((await writeLease(home, next, { start_at: addDays(today, 36) })).status).toBe(200);
});

it('enters a former lease beside the present one, or in a vacant home', async () => {
  // Ended early: it began 16 months ago and would have run for 14 more. Entered this way it holds
  // nothing, although its end still lies ahead.
  const former = { status: 'ended' as const, start_at: addMonths(today, -16), end_at: addMonths(today, 14) };
  const [let_, vacant] = [freeHome(), freeHome()];
  await writeLease(let_, renters[17]!);
  expect((await writeLease(let_, renters[18]!, former)).status).toBe(200);
  await writeLease(vacant, renters[18]!, former);
  expect([stateOf(let_), stateOf(vacant)]).toEqual(['rented', 'available']);
  // Now the agency has only found the tenant, and bills the first rent.
  const { body: found } = await writeLease(vacant, renters[18]!, { ...former, next_invoice: 'generate_now' });
  expect(stateOf(vacant)).toBe('rented');
  await ana.post(`/lease/${found.db_id}`, { status: 'active' });
  await ana.post(`/lease/${found.db_id}`, { status: 'ended' });
  // Once the agency has managed the lease as active, ending it is an ordinary end and the tenant
  // is taken to have left, unlike when it was entered as ended with a first invoice to come.
  expect(stateOf(vacant)).toBe('available');
  // So it has if the lease was stored while it was prepared.
  const { body: prepared } = await writeLease(vacant, renters[18]!, { status: 'in_progress' });
  await ana.post(`/lease/${prepared.db_id}`, { status: 'ended', next_invoice: 'generate_now' });
  expect(stateOf(vacant)).toBe('rented');
});

it('replaces a mark by the deal or lease that confirms it', async () => {
  const [let_, sold] = [freeHome(), freeHome()];
  await mark(let_, 'rented');
  const { body: lease } = await writeLease(let_, renters[17]!);
  await ana.post(`/lease/${lease.db_id}`, { status: 'ended' });
  // The lease confirmed the mark, so `applyHomeState` set the state by hand back to available. If
  // the mark had stayed, the home would still count as rented after the lease ended.
  expect(stateOf(let_)).toBe('available');
  const deal = await openDeal('buy', renters[17]!);
  await propose(sold, deal, renters[17]!);
  await mark(sold, 'solded');
  await setStatus(deal, 'win');
  await setStatus(deal, 'in progress');
  // The win took the place of the mark in the same way, so reopening the deal falls back to its
  // open proposal and not to sold.
  expect(stateOf(sold)).toBe('with_proposal');
  await setStatus(deal, 'lost');
  expect(stateOf(sold)).toBe('available');
});

it('takes back a mistaken mark, whatever else holds the home', async () => {
  const [offered, let_] = [freeHome(), freeHome()];
  await propose(offered, await openDeal('buy', renters[17]!), renters[17]!);
  await writeLease(let_, renters[17]!);
  for (const home of [offered, let_]) {
    await mark(home, 'solded');
    // The refusal in `markHome` applies only if the status stays what it was. Here it goes from
    // sold to rented or to a proposal, so the mark is gone and the request succeeds, although a
    // claim still keeps the home from being available.
    expect((await mark(home, 'available')).status).toBe(200);
  }
  expect([stateOf(offered), stateOf(let_)]).toEqual(['with_proposal', 'rented']);
});

it('gives a won rental its lease after the home was reserved and sold', async () => {
  const [reserved, sold, tenant, buyer] = [freeHome(), freeHome(), renters[17]!, renters[18]!];
  for (const home of [reserved, sold]) await won(home, 'rent', tenant);
  await propose(reserved, await openDeal('buy', buyer), buyer);
  await won(sold, 'buy', buyer);
  // The tenant's rental was won first, so neither a later proposal to buy nor a later sale may
  // keep its lease out. The next line shows that this holds for that tenant alone.
  for (const home of [reserved, sold]) expect((await writeLease(home, tenant)).status).toBe(200);
  expect((await writeLease(sold, renters[19]!)).status).toBe(400);
});

it('lets a home from the end of a lease that came through a deal, and extends that one only until then', async () => {
  const [home, present, next] = [freeHome(), renters[17]!, renters[18]!];
  await won(home, 'rent', present);
  const { body: lease } = await writeLease(home, present, { end_at: addDays(today, 60), indeterminate: false });
  await won(home, 'rent', next, { from: 70, to: 72 });
  const extend = (days: number): Promise<Reply> => ana.post(`/lease/${lease.db_id}`, { end_at: addDays(today, days) });
  // The next rental begins on day 70. An end on day 65 stays clear of it, while day 90 would run
  // into it. A notice with day 90 as the day of leaving is refused for the same reason.
  expect([(await extend(65)).status, (await extend(90)).body.held_by?.kind]).toEqual([200, 'rental']);
  expect((await cancelLease(lease.db_id, addDays(today, 90))).body.held_by?.kind).toBe('rental');
  expect((await writeLease(home, next, { start_at: addDays(today, 70) })).status).toBe(200);
});

it('sells a home with a proposal that is extended after the win, but reserves none for a closed deal', async () => {
  const [home, buyer] = [freeHome(), renters[17]!];
  const deal = await openDeal('buy', buyer);
  const { body: proposal } = await propose(home, deal, buyer);
  reserveRecords(server.services).update(AGENCY, proposal.db_id, { end: new Date(Date.now() - 1000).toISOString() });
  deals.everyMinute!(server.services);
  await setStatus(deal, 'win');
  // The proposal had run out before the win, so the deal holds no home and the win sells nothing.
  // Extending the proposal below makes it count, and the home is sold without another change of
  // the deal.
  expect(stateOf(home)).toBe('available');
  const longer = { reserve: { end: new Date(Date.now() + 86_400_000).toISOString() } };
  expect((await ana.post(`/property-reserve/${proposal.db_id}`, longer)).status).toBe(200);
  expect(stateOf(home)).toBe('solded');
  const other = freeHome();
  expect((await propose(other, deal, buyer)).body.message).toBe('Deal has ended');
  const lost = await openDeal('buy', buyer);
  await setStatus(lost, 'lost');
  expect((await propose(other, lost, buyer)).body.message).toBe('Deal has ended');
  expect(stateOf(other)).toBe('available');
});

it("gives a deal's new client and its new user its proposal, also after the win", async () => {
  const [home, first, second] = [freeHome(), renters[17]!, renters[18]!];
  const deal = await openDeal('buy', first);
  await propose(home, deal, first);
  await ana.post(`/deal/${deal}`, { deal: { contact_id: String(second) } });
  await setStatus(deal, 'win');
  await ana.post(`/deal/${deal}`, { deal: { user: { db_id: 'sofia-camargo' } } });
  await setStatus(deal, 'in progress');
  const people = (): unknown[] =>
    reserveRecords(server.services)
      .all(AGENCY, { property: home.db_id })
      .map(({ contact_id, user }) => [contact_id, user]);
  // The client changed before the win and the user after it, and the proposal followed both times.
  // Restoring the deal's first revision must then take the proposal back to the first client and
  // user as well.
  expect(people()).toEqual([[second, 'sofia-camargo']]);
  await ana.delete(`/deal/${deal}`);
  const [created] = revisionRecords(server.services).all(AGENCY, { kind: 'deal', record: String(deal) }, ['at']);
  await ana.post(`/revision/deal/${created!.db_id}`);
  expect(people()).toEqual([[first, 'ana-martins']]);
});

it('keeps the limits of a broker who deletes or extends a reserve', async () => {
  const bruno = server.as('bruno');
  const limits = { own: 'read_write', new_reserve_after: 1440, extend_limit: 120 };
  server.services.documents.update('rules', `${AGENCY}:bruno-nakamura`, { reserve: limits });
  const home = freeHome();
  const until = (hours: number): object => ({
    reserve: {
      property_id: home.db_id,
      start: new Date().toISOString(),
      end: new Date(Date.now() + hours * 3_600_000).toISOString(),
    },
  });
  const { body } = await bruno.post<Reply['body']>('/property-reserves', until(4));
  const extend = async (hours: number): Promise<number> =>
    (await bruno.post(`/property-reserve/${body.db_id}`, until(hours))).status;
  // The reserve first ended after 4 hours. The limit counts from there and not from the latest
  // end: 5.9 hours is within two hours of it, but 7 is refused, although that adds only 1.1 hours
  // to the extension before.
  expect([await extend(5), await extend(5.9), await extend(7)]).toEqual([200, 200, 403]);
  await bruno.delete(`/property-reserve/${body.db_id}`);
  // Deleting the reserve doesn't let the broker start afresh on the same home. The other user, who
  // has no such limits, can reserve it at once.
  expect((await bruno.post<Reply['body']>('/property-reserves', until(4))).body.message).toBe('reserve_limit_again');
  expect((await ana.post('/property-reserves', until(4))).status).toBe(200);
});

it("doesn't delete contacts who are still needed", async () => {
  // Copies a stored contact without its id and code, so the insert gives new ones. Bank data and
  // values are emptied to keep the copy from sharing them.
  const person = (): number => {
    const { db_id: _id, code: _code, ...like } = contactRecords(server.services).get(AGENCY, renters[0]!)!;
    return contactRecords(server.services).insert(AGENCY, { ...like, name: 'Alguém', values: {}, bank_data: [] }).db_id;
  };
  const removed = async (id: number): Promise<unknown> =>
    (await ana.delete<Reply['body']>(`/person/${id}`)).body.message;
  // Eight of the nine get one tie each below. The ninth gets none and shows that a contact without
  // ties is deleted.
  const people = Array.from({ length: 9 }, person);
  const [client = 0, guarantor = 0, customer = 0, debtor = 0, landlord = 0, agent = 0, holder = 0, visitor = 0] =
    people;
  const [invoice] = invoiceRecords(server.services).all(AGENCY, { status: 'pending' });
  invoiceRecords(server.services).update(AGENCY, invoice!.db_id, { payer: debtor });
  await openDeal('buy', client);
  const participants = [{ participant_id: agent, participant_type: 'person', type: 'partner', action: 'POST' }];
  await ana.post(`/deal/${await openDeal('buy', renters[0]!)}`, { deal: { participants } });
  const [start, end] = [1, 2].map((days) => new Date(Date.now() + days * 86_400_000).toISOString());
  const reserve = { property_id: freeHome().db_id, contact_id: holder, start, end };
  expect((await ana.post('/property-reserves', { reserve })).status).toBe(200);
  const [visit] = calendarRecords(server.services).all(AGENCY, { kind: 'visit', open: true });
  // The visit's end is moved two days ahead, so that it still counts as planned whatever date the
  // sample had.
  calendarRecords(server.services).update(AGENCY, visit!.db_id, { contact_id: visitor, final_date: end });
  const { body } = await writeLease(freeHome(), renters[12]!);
  const { guarantee } = leaseRecords(server.services).get(AGENCY, body.db_id)!;
  leaseRecords(server.services).update(AGENCY, body.db_id, { guarantee: { ...guarantee, sponsors: [guarantor] } });
  const [contract] = contractRecords(server.services).all(AGENCY, { status: 'active' });
  contractRecords(server.services).update(AGENCY, contract!.db_id, { contacts: [{ id: customer, payer: true }] });
  const account = landlordAccountOf(server.services, AGENCY, landlord).db_id;
  bookLandlordEntry(server.services, AGENCY, account, {
    transaction_type: 'income',
    value: 100,
    paid_at: today,
  });
  // The messages follow the order of `people`, which `Promise.all` keeps although the requests
  // overlap. The client and the participant of a deal get the same message.
  expect(await Promise.all(people.map((id) => removed(id)))).toEqual([
    'Contact is linked to a deal',
    'Contact is linked to a lease',
    'Contact is linked to a contract',
    'Contact has open invoices',
    'Contact has a landlord balance',
    'Contact is linked to a deal',
    'Contact has a reserved property',
    'Contact has a planned visit',
    undefined,
  ]);
});

it('restores a home whose owner was deleted as pending', async () => {
  const { db_id: _id, code: _code, ...like } = freeHome();
  const owner = contactRecords(server.services).all(AGENCY, { type: 'person' })[0]!;
  const { db_id: _owner, code: _ownerCode, ...person } = owner;
  const gone = contactRecords(server.services).insert(AGENCY, { ...person, name: 'Dona' });
  const home = propertyRecords(server.services).insert(AGENCY, {
    ...like,
    owners: [{ id: gone.db_id, percentage: 100 }],
  });
  // The order matters: the home is deleted while its owner exists, so its last revision still
  // names that owner. The owner is then removed straight from the records.
  await ana.delete(`/property/${home.db_id}`);
  contactRecords(server.services).remove(AGENCY, gone.db_id);
  // Sorted by time and reversed, the first entry is the newest revision, which is the deletion.
  const [deleted] = revisionRecords(server.services)
    .all(AGENCY, { kind: 'property', record: String(home.db_id) }, ['at'])
    .toReversed();
  expect((await ana.post(`/revision/property/${deleted!.db_id}`)).status).toBe(200);
  expect(propertyRecords(server.services).get(AGENCY, home.db_id)).toMatchObject({ status: 'pending', owners: [] });
});

it('keeps the places of a home on portals when it gets another code, and offers no sold one', async () => {
  const { services } = server;
  const home = freeHome();
  services.documents.update('parameters', AGENCY, { codes: [] });
  const adverts = async (): Promise<string[]> =>
    (await ana.get<{ plan_name: string }[]>(`/property/${home.db_id}/adverts`)).body.map((one) => one.plan_name);
  placeInAdvert(services, AGENCY, 'ZAP', 'Destaque', [home.db_id]);
  expect(await adverts()).toContain('Destaque');
  await ana.post(`/property/${home.db_id}`, { property: { new_code: 'X-1' } });
  expect(propertyRecords(services).get(AGENCY, home.db_id)!.code).toBe('X-1');
  expect(await adverts()).toContain('Destaque');
  await ana.post(`/property/${home.db_id}`, { property: { status: 'solded' } });
  expect(await adverts()).toEqual([]);

  const wanting = async ({ db_id }: StoredProperty): Promise<number> =>
    (await ana.get<{ count: number }>(`/property/${db_id}/deals-match`)).body.count;
  const offers = propertyRecords(services).all(AGENCY, { status: 'available', active: true, building: false });
  let wanted = offers.pop()!;
  // Goes through the homes from the end of the list until one matches a deal, because a count of
  // zero after the sale proves nothing if it was zero before. The sample data must hold such a
  // home, or the list runs out and the test fails.
  while (!(await wanting(wanted))) wanted = offers.pop()!;
  await ana.post(`/property/${wanted.db_id}`, { property: { status: 'solded' } });
  expect(await wanting(wanted)).toBe(0);
});

it('gives the nights free that a guest no longer wants', async () => {
  const [home, guest, other] = [freeHome(), renters[7]!, renters[8]!];
  const deal = await won(home, 'vacation_rental', guest, { from: 9, to: 14 });
  const [{ db_id: reserve_id }] = reserveRecords(server.services).all(AGENCY, { property: home.db_id }) as [
    StoredReserve,
  ];
  const { body: lease } = await writeLease(home, guest, { ...stay({ from: 9, to: 14 }), reserve_id });
  const next = await openDeal('vacation_rental', other);
  // Days 12 to 14 lie within the won stay of 9 to 14. Once the lease moves to 20 to 22, the old
  // days are free again, although the deal behind it is still won for them.
  expect((await propose(home, next, other, { from: 12, to: 14 })).status).toBe(409);
  await ana.post(`/lease/${lease.db_id}`, stay({ from: 20, to: 22 }));
  expect((await propose(home, next, other, { from: 12, to: 14 })).status).toBe(200);
  await ana.post(`/lease/${lease.db_id}`, { status: 'ended' });
  // The lease now covers 20 to 22 and the won reserve 9 to 14. They don't overlap, so `leaveHome`
  // can let the reserve go only by knowing it as the lease's own, through `isSameReserve`.
  expect((await propose(home, await openDeal('vacation_rental', other), other, { from: 9, to: 11 })).status).toBe(200);
  expect((await setStatus(deal, 'in progress')).status).toBe(200);
});

it('keeps a home for its next tenant or stay when the present one ends', async () => {
  const [home, present, next, other] = [freeHome(), renters[14]!, renters[15]!, renters[16]!];
  const { body: lease } = await writeLease(home, present, { end_at: addDays(today, 60), indeterminate: false });
  await won(home, 'rent', next, { from: 70, to: 72 });
  await ana.post(`/lease/${lease.db_id}`, { status: 'ended' });
  // The next rental begins on day 70, after the agreed end on day 60, so `leaveHome` doesn't count
  // it as over. It also refuses a lease from day 80, although its proposal ends on day 72: a won
  // rental holds the home from its start on.
  expect(stateOf(home)).toBe('rented');
  const refused = await writeLease(home, other, { start_at: addDays(today, 80) });
  expect(refused.body).toMatchObject({ held_by: { kind: 'rental' } });

  const [house, guest] = [freeHome(), renters[14]!];
  const { body: first } = await writeLease(house, guest, stay({ from: 0, to: 3 }));
  await won(house, 'vacation_rental', guest, { from: 10, to: 12 });
  const taken = (): number => propertyRecords(server.services).get(AGENCY, house.db_id)!.property_calendar.length;
  expect(taken()).toBe(2);
  await ana.post(`/lease/${first.db_id}`, { status: 'ended' });
  expect(taken()).toBe(1);
  // Another stay of the same guest, which begins before the won one ends.
  const { body: second } = await writeLease(house, guest, stay({ from: 11, to: 14 }));
  const deal = await openDeal('vacation_rental', renters[15]!);
  // The proposal for 9 to 11 meets the won stay of 10 to 12, which must go on holding its days
  // beside the guest's second stay.
  expect((await propose(house, deal, renters[15]!, { from: 9, to: 11 })).body.held_by?.kind).toBe('stay');
  await ana.delete(`/lease/${second.db_id}`);
  const { body: later } = await writeLease(house, guest, stay({ from: 20, to: 23 }));
  await ana.post(`/lease/${later.db_id}`, { status: 'ended' });
  // The ended stay began on day 20, after the won one ends on day 12, so the won one keeps its
  // days although the guest is the same.
  expect(taken()).toBe(1);
});
