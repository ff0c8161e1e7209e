/*
 * Checks how contacts change when other records name them: leads become persons, and owners and
 * tenants get their tags. The tests send requests as a user and then read the stored contacts
 * directly to see the effect. They share one server and its data, so each works with contacts of
 * its own name or takes a home that is still free.
 */
import { fillContract } from '#contracts/contract';
import { addMonths, partsOf } from '#core/dates/day';
import type { UserRules } from '#core/user/user-rules';
import { fillInvoiceItem } from '#invoices/invoice';
import { fillLease, type LeaseOwner, type LeaseProperty } from '#leases/lease';
import { leaseRecords } from '#local/leases/lease-records';
import { propertyRecords } from '#local/properties/property-records';
import { agencyDay } from '#local/settings/agency-day';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';
import { historyOf } from '#local/timeline/history';
import { contactRecords, type StoredContact } from './contact-records.ts';
import { tagsPeople } from './new-clients.ts';

const AGENCY = 'serra-azul';
const today = agencyDay();
let server: TestServer;
let ana: TestClient;
beforeAll(async () => {
  server = await startTestServer();
  ana = server.as('ana');
});
afterAll(() => server.close());

/**
 * Reads the collection itself, without a request, so the rules of a user don't matter here.
 */
const stored = (id: string): StoredContact => contactRecords(server.services).get(AGENCY, id)!;
/**
 * Every lead gets the same CPF, so the tests tell them apart by name or key.
 */
const newLead = async (name: string): Promise<string> => {
  const field_values = [{ field_id: 'cpf', value: '529.982.247-25' }];
  const lead = { firstname: name, lastname: 'Serpa', tags: ['VIP'], manager: { id: 'ana-martins' }, field_values };
  return String((await ana.post<{ db_id: number }>('/leads', { lead })).body.db_id);
};
const isListed = async (name: string, kind = ''): Promise<boolean> => {
  const found = await ana.get<{ count: number }>(`/contacts/search?contact_type=${kind}&search_text=${name}`);
  return found.body.count > 0;
};
/**
 * Asks for the history of a person although the contact began as a lead, which works because it
 * keeps its key.
 */
const timesBecome = (id: string): number =>
  historyOf(server.services, AGENCY, 'person', id).filter(({ details }) => details['title'] === 'lead_became_contact')
    .length;

/**
 * Leases are counted anew at each call, so a home that an earlier test has let isn't returned
 * again. The owners are left empty, whoever owns the home.
 */
function freeHome(): LeaseProperty {
  const homes = propertyRecords(server.services).all(AGENCY, {
    status: 'available',
    for_rent: true,
    vacation: false,
    building: false,
  });
  const home = homes.find(({ db_id }) => !leaseRecords(server.services).count(AGENCY, { property: db_id }))!;
  return { db_id: String(home.db_id), owners: [] as LeaseOwner[] } as LeaseProperty;
}
const party = (db_id: string): object[] => [{ db_id, type: 'person', payer: true }];
const terms = { start_at: today, end_at: addMonths(today, 30) };
const items = [fillInvoiceItem({ description: 'Vistoria', value: 90 })];
// Each row builds a body around the key of the lead, since every kind of record names its contacts
// in a different field.
it.each<[string, string, (db_id: string) => object]>([
  ['a deal', '/deals', (contact_id) => ({ deal: { title: 'Casa', value: 100, contact_id } })],
  [
    'a lease',
    '/leases',
    (id) => fillLease({ ...terms, value: 3000, tenants: party(id) as never, property: freeHome() }),
  ],
  [
    'a contract',
    '/contracts',
    (id) =>
      fillContract({
        contract_type: 'monthly_signature',
        ...terms,
        monthly_value: 300,
        value: 9000,
        due_day: String(partsOf(today).day),
        description: 'Zeladoria',
        contacts: party(id) as never,
      }),
  ],
  ['an invoice', '/invoices', (db_id) => ({ contact: { db_id }, due_date: today, items })],
])('turns a lead into a contact once it has %s', async (name, path, body) => {
  // The second word of the case gives each lead its own name, such as "Lia deal", so the searches
  // below don't find leads of other cases.
  const firstname = `Lia ${name.split(' ')[1]}`;
  const id = await newLead(firstname);
  // Written while the contact is still a lead; the last check expects it in the history of the
  // person.
  const note = { parent_id: id, parent_type: 'lead', type: 'note', content: 'Quer varanda' };
  await ana.post('/timeline', { timeline: note });
  // The second lease is refused, because the home is taken.
  const [made] = await Promise.all([ana.post(path, body(id)), ana.post(path, body(id))]);
  expect(made).toMatchObject({ status: 200 });

  // `lead` is replaced by `contact` in its place, so it stays before `VIP`, while `renter` is
  // added at the end.
  const tags = ['contact', 'VIP', ...(path === '/leases' ? ['renter'] : [])];
  expect(stored(id)).toMatchObject({ type: 'person', tags, manager: 'ana-martins' });
  expect([await isListed(firstname, 'all'), await isListed(firstname, 'lead')]).toEqual([true, false]);
  // Two records were sent at once, but the contact is converted only while its type is still
  // `lead`, so the event must appear once.
  expect(timesBecome(id)).toBe(1);
  expect(historyOf(server.services, AGENCY, 'person', id).some(({ type }) => type === 'note')).toBe(true);
});

it('finds new owners where landlords are searched', async () => {
  const person = { firstname: 'Dora', lastname: 'Serpa' };
  const id = String((await ana.post<{ db_id: number }>('/persons', { person })).body.db_id);
  const landlords = async (): Promise<number> =>
    (await ana.get<{ count: number }>('/contacts/search?search_text=Dora&tags=property-owner')).body.count;
  // The count must start at zero, or the check after saving would prove nothing.
  expect(await landlords()).toBe(0);
  const owners = [{ id, type: 'person', percentage: 100 }];
  const home = freeHome().db_id;
  const save = async (property: object): Promise<void> =>
    expect(await ana.post(`/property/${home}`, { property })).toMatchObject({ status: 200 });
  await save({ owners });
  expect(await landlords()).toBe(1);

  // A tag that a user has removed doesn't come back with every save.
  contactRecords(server.services).update(AGENCY, id, { tags: [] });
  // The owner was already in the record before this save, so `tagsPeople` doesn't treat them as
  // new.
  await save({ owners, description: 'Reformada' });
  expect(await landlords()).toBe(0);
});

// Uses a tag of its own, so that no mark in `tagged_people` exists yet. The first start goes
// through the stored homes and sets the mark; the second finds it and leaves the removed tag
// alone.
it('tags the people of records from before once', () => {
  const homes = propertyRecords(server.services);
  const owner = homes.all(AGENCY).find(({ owners }) => owners.length)!.owners[0]!.id;
  const start = (): void => tagsPeople(server.services, homes, 'dono', ({ owners }) => owners.map(({ id }) => id));
  start();
  expect(stored(String(owner)).tags).toContain('dono');
  contactRecords(server.services).update(AGENCY, owner, { tags: [] });
  start();
  expect(stored(String(owner)).tags).toEqual([]);
});

it("doesn't convert a lead that the user may not see", async () => {
  const { documents } = server.services;
  const rules = documents.get<UserRules>('rules', `${AGENCY}:bruno-nakamura`)!;
  // The test depends on these rules: Bruno may read the contacts of others but not their leads. If
  // the deal converted the lead, he could open it as a person.
  expect([rules.lead?.other, rules.contact?.other]).toEqual(['without_permission', 'read']);
  const id = await newLead('Teca');
  const bruno = server.as('bruno');
  const deal = { title: 'Casa', value: 100, contact_id: id };
  expect((await bruno.post('/deals', { deal })).status).toBe(403);
  // The type shows that the refusal came before any conversion, and the second request that the
  // lead is still closed to him.
  expect([stored(id).type, (await bruno.get(`/person/${id}`)).status]).toEqual(['lead', 403]);
});
