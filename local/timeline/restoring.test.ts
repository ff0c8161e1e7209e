/*
 * Restores earlier states of deals, contacts, leases, properties and settings through the revision
 * route, after something they depend on has changed: a property is sold, a code or phone is taken,
 * a payee is missing or a user has left. The tests read kept states with `statesOf`, send one to
 * `restore` and compare the answer and the stored records. They share one server and its database,
 * so whatever a test changes stays changed for those after it.
 */
import type { AgencyParameters } from '#core/agency/agency-parameters';
import { formatDate } from '#core/dates/date-format';
import type { Deal } from '#deals/deal';
import { contactLinks, contactRecords } from '#local/contacts/contact-records';
import { dealRecords } from '#local/deals/deal-records';
import { reserveRecords } from '#local/deals/reserves/reserve-records';
import { transactionRecords } from '#local/financial/transaction-records';
import { freeHomes } from '#local/homes/free-homes';
import { leaseRecords } from '#local/leases/lease-records';
import { propertyRecords, type StoredProperty, usersOf } from '#local/properties/property-records';
import { agencyParameters } from '#local/settings/parameters';
import { type Answer, startTestServer, type TestClient, type TestServer } from '#local/test-client';
import type { RegisterType, RevisionRestoreResult, Revisions } from '#timeline/revision';
import { keepRevision, revisionRecords, type StoredRevision } from './revisions.ts';

const AGENCY = 'serra-azul';
const DAY = 86_400_000;
let server: TestServer;
let ana: TestClient;
/**
 * The persons that exist at the start. Contacts that tests add later aren't in it.
 */
let people: number[];
let freeHome: () => StoredProperty;

beforeAll(async () => {
  server = await startTestServer();
  ana = server.as('ana');
  freeHome = freeHomes(server.services);
  people = contactRecords(server.services)
    .all(AGENCY, { type: 'person' })
    .map((contact) => contact.db_id);
});
afterAll(() => server.close());

/**
 * A refusal is recognized by `message`, a success by `details`.
 */
type Restored = Answer<RevisionRestoreResult & { message?: string }>;

/**
 * The oldest comes first, so `.at(-1)` is the latest state and `.slice(-2)` gives the last two.
 * Revisions hold the record's key as a string, hence the conversion.
 */
function statesOf(kind: RegisterType, id: string | number): StoredRevision[] {
  return revisionRecords(server.services).all(AGENCY, { kind, record: String(id) }, ['at']);
}
/**
 * Posts the key of the revision, not that of the record. The answer is returned unchecked, because
 * some tests expect a refusal.
 */
const restore = ({ kind, db_id }: StoredRevision): Promise<Restored> => ana.post(`/revision/${kind}/${db_id}`);

/**
 * Expects no message in the answer, so that a refused change fails here and not in some later
 * comparison.
 */
const setStatus = async (deal: string, status: Deal['status']): Promise<void> => {
  expect((await ana.post<{ message?: string }>(`/deal/${deal}`, { deal: { status } })).body.message).toBeUndefined();
};

/**
 * Creates a deal and a proposal for the home that runs for two days from now. The deal itself
 * doesn't name the home; only the reserve connects them. Returns the deal's key.
 */
async function proposed(home: StoredProperty, contact: number): Promise<string> {
  // Half of the deal's commission of 100 is the 50 in `value`.
  const commissions = [{ contact: { db_id: 'bruno-nakamura' }, percentage: 50, value: 50, action: 'POST' }];
  const deal = {
    title: 'Casa',
    value: 1000,
    interest: 'buy',
    contact_id: String(contact),
    commission: 100,
    commissions,
  };
  const { db_id } = (await ana.post<Deal>('/deals', { deal })).body;
  const [start, end] = [0, 2 * DAY].map((later) => new Date(Date.now() + later).toISOString());
  const reserve = {
    property_id: home.db_id,
    deal_id: db_id,
    contact_id: contact,
    start,
    end,
    value: 1,
    proposal: true,
  };
  expect((await ana.post('/property-reserves', { reserve })).status).toBe(200);
  return db_id!;
}
/**
 * The number of transactions of a deal: 1 while it is won, 0 once the win is undone.
 */
const booked = (deal: string): number => transactionRecords(server.services).count(AGENCY, { deal });

// The three ways to undo a win before another deal sells the same home.
it.each(['deleted', 'reopened', 'lost'])(
  'sells no property twice when a won deal that was %s is restored',
  async (how) => {
    const home = freeHome();
    const deal = await proposed(home, people[0]!);
    await setStatus(deal, 'win');
    // Taken right after the win, because the next steps keep further states of this deal.
    const won = statesOf('deal', deal).at(-1)!;
    expect(booked(deal)).toBe(1);
    if (how === 'deleted') {
      await ana.delete(`/deal/${deal}`);
      await ana.post(`/property/${home.db_id}`, { property: { status: 'available' } });
    } else await setStatus(deal, 'in progress');
    // 'lost' takes two steps: the line above has already reopened the deal.
    if (how === 'lost') await setStatus(deal, 'lost');
    // An expired proposal no longer blocks the next one.
    for (const { db_id } of reserveRecords(server.services).all(AGENCY, { deal: Number(deal), status: 'active' }))
      reserveRecords(server.services).update(AGENCY, db_id, { status: 'expired' });
    const other = await proposed(home, people[1]!);
    await setStatus(other, 'win');

    // Restoring the win now would sell the home to two customers. The refusal must also leave no
    // transaction behind, so the first deal still has 0 and the other keeps its 1.
    const refused = await restore(won);
    expect([refused.status, refused.body.message]).toEqual([409, 'Property not available']);
    expect([booked(deal), booked(other)]).toEqual([0, 1]);

    // Once the other deal has lost the home, the very same revision can be restored, and the sale
    // is booked once.
    await setStatus(other, 'in progress');
    await setStatus(other, 'lost');
    expect((await restore(won)).status).toBe(200);
    expect([booked(deal), propertyRecords(server.services).get(AGENCY, home.db_id)!.status]).toEqual([1, 'solded']);
  },
);

// Covers both outcomes: the home is still free, or another deal has proposed for it in the
// meantime.
it('restores a deleted deal with its proposal, or reports that the property is taken', async () => {
  const home = freeHome();
  const deal = await proposed(home, people[0]!);
  await ana.delete(`/deal/${deal}`);
  const last = statesOf('deal', deal).at(-1)!;
  expect(propertyRecords(server.services).get(AGENCY, home.db_id)!.status).toBe('available');
  // `toEqual` also rules out remarks, so nothing was left behind, and the deal has its old key
  // again.
  expect((await restore(last)).body.details).toEqual({ db_key: deal });
  expect(reserveRecords(server.services).all(AGENCY, { deal: Number(deal) })).toMatchObject([{ status: 'active' }]);
  expect(propertyRecords(server.services).get(AGENCY, home.db_id)!.status).toBe('with_proposal');

  await ana.delete(`/deal/${deal}`);
  // The second customer's proposal now holds the home. The deal still comes back, but without its
  // proposal, and the remark names the home by its code.
  await proposed(home, people[1]!);
  const { details } = (await restore(statesOf('deal', deal).at(-1)!)).body;
  expect(details.remarks).toEqual([{ text: 'revision_without_proposals', names: [home.code] }]);
});

it('gives a restored deal a new code if its own is taken', async () => {
  const deal = await proposed(freeHome(), people[0]!);
  await ana.delete(`/deal/${deal}`);
  const last = statesOf('deal', deal).at(-1)!;
  const { number, group } = last.state as { number: number; group: number };
  const other = await proposed(freeHome(), people[0]!);
  // Gives the number of the deleted deal to another one, so that the restored deal finds it in
  // use.
  dealRecords(server.services).update(AGENCY, Number(other), { number });
  await restore(last);
  // Two hits would mean that both deals have the same number.
  expect(dealRecords(server.services).all(AGENCY, { group, number })).toHaveLength(1);
});

it('restores a deleted contact with its relationships, unless another contact has its phone', async () => {
  const { services } = server;
  const phone = [{ type: 'cellphone', country_code: '55', number: '11955550199' }];
  const field_values = [{ field_id: 'phone', value: phone }];
  const [first, second] = people;
  const add = async (firstname: string, more = {}): Promise<number> =>
    (await ana.post<{ db_id: number }>('/persons', { person: { firstname, lastname: 'Reis', field_values, ...more } }))
      .body.db_id;
  // Two relationships, which the counts below refer to: 0 after the deletion, 2 after the
  // restoration.
  const persons_associated = [first, second].map((id) => ({ db_id: id, associate_type: 'Irmão', action: 'POST' }));
  const id = await add('Ivo', { persons_associated });
  expect((await ana.delete(`/person/${id}`)).status).toBe(200);
  expect(contactLinks(services).count(AGENCY, { from: id })).toBe(0);
  const last = statesOf('contact', id).at(-1)!;

  // Switched on after the first contact is deleted, so the second can still be added with the same
  // phone. The setting isn't reset at the end of the test.
  services.documents.update('parameters', AGENCY, { block_duplicate_contacts: true });
  const other = await add('Davi');
  expect((await restore(last)).body.message).toBe('Phone belongs to another contact');
  await ana.delete(`/person/${other}`);
  // With the other contact gone the phone is free again. No remarks means that nothing had to be
  // left out.
  expect((await restore(last)).body.details).not.toHaveProperty('remarks');
  expect(contactLinks(services).count(AGENCY, { from: id })).toBe(2);
});

it('refuses a lease whose payee is gone', async () => {
  const { services } = server;
  const [lease] = leaseRecords(services)
    .all(AGENCY, { status: 'active', stay: false })
    .filter(({ beneficiaries }) => beneficiaries.length);
  // An id that is meant to match no contact. The state is handed to `keepRevision` directly, and
  // the lease itself stays as it is.
  const gone = { ...lease!.beneficiaries[0]!, id: 987_654 };
  const before = { ...lease!, beneficiaries: [gone] };
  keepRevision(services, AGENCY, { kind: 'lease', id: lease!.db_id, before, after: lease, by: 'ana-martins' });
  // The lease may have several states. Searching the JSON for the id finds the made-up one
  // wherever the payee is stored in it.
  const then = statesOf('lease', lease!.db_id).find(({ state }) => JSON.stringify(state).includes('987654'))!;
  expect((await restore(then)).body.message).toBe('it is necessary to restore contact first.');
});

it('stores the state before a change right before it, even if the record is old', async () => {
  const { services } = server;
  const [lease] = leaseRecords(services).all(AGENCY, { status: 'active', stay: false });
  expect((await ana.post(`/lease/${lease!.db_id}`, { status: 'suspended' })).status).toBe(200);
  // The change keeps two states, the one before it and the one after it, in this order.
  const [before, after] = statesOf('lease', lease!.db_id).slice(-2);
  expect([before!.state['status'], after!.state['status']]).toEqual(['active', 'suspended']);
  // Without this limit, a first state dated by the lease's own age would pass as well.
  expect(Date.parse(after!.at) - Date.parse(before!.at)).toBeLessThan(7 * DAY);
});

it('gives restored records of a user who has left to their successor', async () => {
  const { services } = server;
  const [BRUNO, SOFIA] = ['bruno-nakamura', 'sofia-camargo'];
  const home = propertyRecords(services).all(AGENCY, { users: { has: BRUNO } })[0]!;
  const contact = contactRecords(services).update(AGENCY, people[0]!, { shared: [BRUNO] })!;
  // The settings name the leaving user too, as the default user for rentals.
  const settings = { rental: { user_default: { db_id: BRUNO, fullname: 'Bruno Nakamura' } } };
  const parameters = { ...agencyParameters(services, AGENCY), ...settings } as unknown as AgencyParameters;
  const before: [RegisterType, string | number, object][] = [
    ['property', home.db_id, home],
    ['contact', contact.db_id, contact],
    ['parameters', AGENCY, parameters],
  ];
  // Makes the latest state of all three records one that names the leaving user. This has to come
  // before the migration, which replaces that user in the current records.
  for (const [kind, id, state] of before) keepRevision(services, AGENCY, { kind, id, after: state, by: 'ana-martins' });
  expect((await ana.post('/user/migration-data', { user_from: BRUNO, user_to: SOFIA })).status).toBe(200);
  await ana.post(`/user/${BRUNO}?set-admin-or-active=true`, { user: { active: false } });

  for (const [kind, id] of before) expect((await restore(statesOf(kind, id).at(-1)!)).status).toBe(200);
  // The exact list shows that the successor takes the place of the old user and isn't just added.
  expect(usersOf(propertyRecords(services).get(AGENCY, home.db_id)!)).toEqual([SOFIA]);
  expect(contactRecords(services).get(AGENCY, contact.db_id)!.shared).toEqual([SOFIA]);
  expect(agencyParameters(services, AGENCY).rental?.user_default?.db_id).toBe(SOFIA);
});

it('shows the state before a change with the date of the change and its own', async () => {
  const { services } = server;
  // Needs a home whose last state is more than 8 days old, so that its date differs from today's,
  // and was kept by someone other than the user who makes the change here.
  const old = propertyRecords(services)
    .all(AGENCY)
    .map((home) => ({ home, last: statesOf('property', home.db_id).at(-1) }))
    .find(({ last }) => !!last && last.by !== 'ana-martins' && Date.parse(last.at) < Date.now() - 8 * DAY)!;
  const { db_id, code, site_title } = old.home;
  await ana.post(`/property/${db_id}`, { property: { site_title: `${site_title} II` } });
  const days = 'start_at=2020-1-1&end_at=2099-12-31';
  const { revisions } = (await ana.get<Revisions>(`/revision/property?code=${code}&${days}`)).body;
  // A fixed time zone, so that the expected day doesn't depend on the machine that runs the test.
  const written = (at: string): string => formatDate(at, 'dd/MM/yyyy', { timeZone: 'America/Sao_Paulo' });
  const today = written(new Date().toISOString());
  // The latest comes first. The new state has today's date and no `since`; the one before it is
  // also listed under today, the day of the change, with its own older date in `since`.
  expect(revisions.slice(0, 2).map(({ details, since }) => [String(details['date']).slice(0, 10), since])).toEqual([
    [today, undefined],
    [today, written(old.last!.at)],
  ]);
});
