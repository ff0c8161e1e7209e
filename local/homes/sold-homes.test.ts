/*
 * Checks, with requests to a running test server, how a sale's contract changes its property's
 * status and which later deals, reserves, leases and contracts are then refused. The tests share
 * one server, one signed-in client and one list of contacts, all set in beforeAll, so state left
 * by one test is still there for the next. A typical test takes a home from freeHome, sells it,
 * changes something, and reads the stored status before another customer tries for the home. Some
 * steps write straight to the records to set up a state without the checks of a request.
 */
import { type Contract, fillContract } from '#contracts/contract';
import { addMonths } from '#core/dates/day';
import type { Deal } from '#deals/deal';
import { contactRecords } from '#local/contacts/contact-records';
import { contractRecords, type StoredContract } from '#local/contracts/contract-records';
import { propertyRecords, type StoredProperty } from '#local/properties/property-records';
import { agencyDay } from '#local/settings/agency-day';
import { type Answer, startTestServer, type TestClient, type TestServer } from '#local/test-client';
import { fillLease, type LeaseTenant } from '#leases/lease';
import type { HomeHolder } from '#properties/home-holder';
import { freeHomes } from './free-homes.ts';
import { holdEarlierSales } from './sold-homes.ts';

const AGENCY = 'serra-azul';
const today = agencyDay();
let server: TestServer;
let ana: TestClient;
let people: number[];
let freeHome: () => StoredProperty;

beforeAll(async () => {
  server = await startTestServer();
  ana = server.as('ana');
  freeHome = freeHomes(server.services);
  // The tests use the first two of these contacts as buyer and rival, so at least two must carry
  // the tag.
  people = contactRecords(server.services)
    .all(AGENCY, { type: 'person', tags: { has: 'renter' } })
    .map((contact) => contact.db_id);
});
afterAll(() => server.close());

type Reply = Answer<{ db_id: string; code: string; message?: string; held_by?: HomeHolder }>;
type Terms = Partial<Contract>;

/**
 * Looks the record up again by its id, because the status in the object that a test holds may date
 * from before the sale.
 */
const statusOf = ({ db_id }: StoredProperty): string => propertyRecords(server.services).get(AGENCY, db_id)!.status;

function sell(home: StoredProperty, buyer: number, terms: Terms = {}): Promise<Reply> {
  // Twelve monthly payments of 50,000 make up the value of 600,000. The terms are spread last, so
  // a case can replace any of these defaults.
  const sale = fillContract({
    contract_type: 'sale',
    value: 600_000,
    monthly_value: 50_000,
    start_at: today,
    end_at: addMonths(today, 12),
    contacts: [{ db_id: String(buyer), type: 'person', payer: true }] as unknown as Contract['contacts'],
    property: { db_id: String(home.db_id) } as Contract['property'],
    ...terms,
  });
  return ana.post('/contracts', sale);
}

/**
 * Enters a deal first, because the reserve refers to it. The deal's id is returned too, so that
 * the caller can win it afterwards.
 */
async function hold(home: StoredProperty, contact: number, proposal: boolean): Promise<{ reply: Reply; deal: string }> {
  const deal = { title: 'Casa', value: 1000, interest: 'buy', contact_id: String(contact) };
  const { db_id } = (await ana.post<Deal>('/deals', { deal })).body;
  // Gives now and 172,800,000 ms later, which is a reserve of two days.
  const [start, end] = [0, 2].map((days) => new Date(Date.now() + days * 86_400_000).toISOString());
  const reserve = { property_id: home.db_id, deal_id: db_id, contact_id: contact, start, end, value: 1000, proposal };
  return { reply: await ana.post('/property-reserves', { reserve }), deal: db_id! };
}

/** What another customer may want of the same property. */
const wanted: Record<string, (home: StoredProperty, contact: number) => Promise<Reply>> = {
  // A deal is won only after its reserve was accepted. Otherwise the reserve's refusal is the
  // answer, so that its held_by reaches the test.
  deal: async (home, contact) => {
    const { reply, deal } = await hold(home, contact, true);
    return reply.status === 200 ? ana.post(`/deal/${deal}`, { deal: { status: 'win' } }) : reply;
  },
  reserve: async (home, contact) => (await hold(home, contact, false)).reply,
  lease: (home, contact) =>
    ana.post(
      '/leases',
      fillLease({
        start_at: today,
        end_at: addMonths(today, 30),
        value: 3000,
        tenants: [{ db_id: String(contact), type: 'person', payer: true } as LeaseTenant],
        property: { db_id: String(home.db_id), owners: [] },
      }),
    ),
  contract: (home, contact) => sell(home, contact),
};

/**
 * Began 20 months ago and ends in 20, which makes a duration of 40 with installment 20 as the
 * current one.
 */
const old = { start_at: addMonths(today, -20), end_at: addMonths(today, 20), duration: 40, current_installment: 20 };
const ALL = ['deal', 'reserve', 'lease', 'contract'];
type Then = (contract: string, home: StoredProperty) => unknown;
/**
 * Posts the whole contract back with only its status replaced, so it has to read the contract
 * first.
 */
const become =
  (status: Contract['status']): Then =>
  async (code) =>
    ana.post(`/contract/code/${code}`, { ...(await ana.get<Contract>(`/contract/code/${code}`)).body, status });
/**
 * Changes the property itself and leaves the contract as it is, hence the ignored first parameter.
 */
const offer: Then = (_, { db_id }) => ana.post(`/property/${db_id}`, { property: { status: 'available' } });
const buyerOwns = true;

// The last two rows differ only in the start. One month after a start 20 months ago is before
// today, so the buyer's ownership counts and the home is available. One month after today is not,
// so the new sale still holds the home.
it.each<[sale: string, terms: Terms, then: Then | undefined, status: string, refused: string[], owns?: boolean]>([
  ['an active sale', {}, undefined, 'solded', ALL],
  ['a suspended sale', {}, become('suspended'), 'solded', ALL],
  ['a sale under review', { status: 'in_review' }, undefined, 'solded', ALL],
  ['a canceled sale', {}, become('canceled'), 'available', []],
  // Its new owner may sell it again with another contract, or offer it first.
  ['a sale that was paid off', {}, become('ended'), 'solded', ['deal', 'reserve', 'lease']],
  ['a sale of a property that is offered again', {}, offer, 'available', []],
  ['a sale entered as ended', { ...old, status: 'ended' }, undefined, 'available', []],
  ['an old sale that is still being paid', { ...old, in_progress: true, initial_value: 1 }, undefined, 'solded', ALL],
  ['an old sale whose buyer owns the property', { ...old }, undefined, 'available', [], buyerOwns],
  ['a new sale whose buyer owns the property', {}, undefined, 'solded', ALL, buyerOwns],
])('holds a property for %s', async (_, terms, then, status, refused, owns) => {
  const [buyer, other] = people as [number, number];
  for (const [name, want] of Object.entries(wanted)) {
    // Each kind of request needs a home of its own, since an accepted one may take the property
    // and spoil the result of the next.
    const home = freeHome();
    // Must come before the sale, because ownership is compared with the contract's buyers at the
    // moment the contract is entered.
    if (owns)
      propertyRecords(server.services).update(AGENCY, home.db_id, { owners: [{ ...home.owners[0]!, id: buyer }] });
    const { body } = await sell(home, buyer, terms);
    // A refusal carries a message, so this stops the case here if the sale itself was not
    // accepted.
    expect(body.message).toBeUndefined();
    await then?.(body.code, home);
    expect(statusOf(home)).toBe(status);
    const reply = await want(home, other);
    // A refusal must also name the holder, so a request that fails for some other reason doesn't
    // pass as refused. The name is on both sides only to show in a failure which request it was.
    expect([name, reply.status === 200, !!reply.body.held_by]).toEqual([
      name,
      !refused.includes(name),
      refused.includes(name),
    ]);
  }
});

// What the same buyer already holds must not block them, whichever of deal and contract comes
// first, while the other customer is refused in both orders.
it("enters the buyer's deal and contract in either order, and a former sale beside a later one", async () => {
  const [buyer, other] = people as [number, number];
  const [first, second] = [freeHome(), freeHome()];
  expect((await wanted['deal']!(first, buyer)).status).toBe(200);
  const { body: refused } = await sell(first, other);
  expect(refused.held_by).toMatchObject({ kind: 'sale' });
  expect((await sell(first, buyer)).status).toBe(200);

  const { body: sale } = await sell(second, buyer);
  expect((await wanted['deal']!(second, buyer)).status).toBe(200);
  expect((await wanted['contract']!(second, other)).body.held_by).toMatchObject({ kind: 'sale' });
  // The same customer was just refused with a new contract. This one is in progress, so it skips
  // the check for a free property and is marked as offered again because a claim exists.
  expect((await sell(second, other, { ...old, in_progress: true, initial_value: 1 })).status).toBe(200);
  // The later sale still holds the property.
  await ana.delete(`/contract/${sale.db_id}`);
  // The deleted contract was one of two claims by the same buyer, whose won deal was entered
  // separately.
  expect(statusOf(second)).toBe('solded');
});

it('gives a property free when its contract is deleted or names another one', async () => {
  const [buyer] = people as [number];
  const [first, second] = [freeHome(), freeHome()];
  const { body } = await sell(first, buyer);
  const read = (await ana.get<Contract>(`/contract/code/${body.code}`)).body;
  // Saving the contract with another property has to update both homes: the former one is freed
  // and the new one is taken.
  await ana.post(`/contract/code/${body.code}`, { ...read, property: { db_id: String(second.db_id) } });
  expect([first, second].map(statusOf)).toEqual(['available', 'solded']);
  // Without a readjustment the agreed price is simply the contract's value, here 600,000.
  expect(propertyRecords(server.services).get(AGENCY, second.db_id)!.sold_value).toBe(read.value);
  expect((await ana.delete(`/contract/${body.db_id}`)).status).toBe(200);
  expect(statusOf(second)).toBe('available');
  expect(contractRecords(server.services).all(AGENCY, { property: second.db_id })).toEqual([]);
});

it.each<[sale: string, terms: Partial<StoredContract>, status: string]>([
  ['an active sale', {}, 'solded'],
  [
    'a sale with readjusted installments',
    { value: 620_000, initial_value: 600_000, last_annual_readjustment_at: '2999-01-01' },
    'solded',
  ],
  ['a sale whose buyer owns the property', { start_at: old.start_at }, 'available'],
  ['a sale that was paid off', { status: 'ended' }, 'available'],
])('lets %s hold its property that was stored before contracts did so', async (_, terms, status) => {
  const [home, buyer] = [freeHome(), people[0]!];
  const { body } = await sell(home, buyer);
  // The sale has just set the home to solded, and holdEarlierSales skips such homes, so the status
  // is put back first. Rows that expect an available home also get the buyer as owner.
  propertyRecords(server.services).update(AGENCY, home.db_id, {
    status: 'available',
    ...(status === 'available' && { owners: [{ ...home.owners[0]!, id: buyer }] }),
  });
  // Written straight to the record, so that the changed terms don't already update the property as
  // a posted contract would.
  contractRecords(server.services).update(AGENCY, body.db_id, terms);
  holdEarlierSales(server.services);
  // Only the readjusted case sets an initial value. The property must count at 600,000, the price
  // agreed at first, and not at the present 620,000.
  if (terms.initial_value)
    expect(propertyRecords(server.services).get(AGENCY, home.db_id)!.sold_value).toBe(terms.initial_value);
  // The second contact's reserve shows that the status has its effect: 409 on a held home, 200 on
  // a free one.
  expect([statusOf(home), (await wanted['reserve']!(home, people[1]!)).status]).toEqual([
    status,
    status === 'solded' ? 409 : 200,
  ]);
});
