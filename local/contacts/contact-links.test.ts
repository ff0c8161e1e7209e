/*
 * Sends requests to a local server to check which contacts a user may link and when two links
 * count as one relationship. Ana's contacts `secret` and `open` are created once and shared by the
 * cases, which make any further records themselves. Nothing is reset between cases, so they
 * compare the records they name and not totals. Most cases act as one user and then read as
 * another, because the links shown depend on who asks.
 */
import type { Contact } from '#contacts/contact';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';

let server: TestServer;
let ana: TestClient;
let bruno: TestClient;
let secret: string;
let open: string;

/**
 * `more` is spread last, so it can replace the default first name. The key is returned as text,
 * ready for paths and bodies.
 */
async function person(by: TestClient, more: object): Promise<string> {
  const made = await by.post<Contact>('/persons', { person: { firstname: 'Rui', ...more } });
  return String(made.body.db_id);
}
/**
 * Lists the links stored from this contact's side, as `by` sees them. Links made on the other
 * contact's page come in `associated_with`.
 */
const linksOf = async (by: TestClient, id: string): Promise<Contact['persons']> =>
  (await by.get<Contact>(`/person/${id}`)).body.persons_associated;
/**
 * Makes Bruno the manager, so that he may edit a contact that Ana creates.
 */
const his = { manager: { id: 'bruno-nakamura' } };

beforeAll(async () => {
  server = await startTestServer();
  [ana, bruno] = [server.as('ana'), server.as('bruno')];
  // Both contacts have Ana as manager, so for the access rules they differ only in `private`.
  secret = await person(ana, { firstname: 'Sigilo', private: true, manager: { id: 'ana-martins' } });
  open = await person(ana, { manager: { id: 'ana-martins' } });
});
afterAll(() => server.close());

const visit = { title: 'Visita', initial_date: '2031-03-01T13:00:00.000Z' };
const deal = { title: 'Casa', value: 100 };
const year = { start_at: '2031-01-01', end_at: '2031-12-31' };

// Letícia works with leases. She may not see private contacts of others, and neither may Bruno.
it.each<[what: string, who: string, path: string, body: (id: string) => object]>([
  ['a link', 'bruno', '/persons', (id) => ({ person: { firstname: 'Rui', persons_associated: [{ person_id: id }] } })],
  ["a deal's contact", 'bruno', '/deals', (id) => ({ deal: { ...deal, contact_id: id } })],
  [
    'a participant',
    'bruno',
    '/deals',
    (id) => ({ deal: { ...deal, participants: [{ participant_id: id, action: 'POST' }] } }),
  ],
  [
    'a visitor',
    'bruno',
    '/calendar-items',
    (id) => ({ item_type: 2, calendar_item: { ...visit, parent: { db_id: id } } }),
  ],
  ['an owner', 'bruno', '/properties', (id) => ({ property: { owners: [{ id, type: 'person', percentage: 100 }] } })],
  [
    "a property's contact",
    'bruno',
    '/properties',
    (id) => ({ property: { links: [{ contact_id: id, contact_type: 'person' }] } }),
  ],
  [
    'who reserves',
    'bruno',
    '/property-reserves',
    (id) => ({ reserve: { property_id: 1, contact_id: id, start: visit.initial_date, end: visit.initial_date } }),
  ],
  ['an applicant', 'bruno', '/cf-analysis', (id) => ({ suitors: [{ contact_id: id, suitor: {} }] })],
  ['a tenant', 'leticia', '/leases', (id) => ({ ...year, tenants: [{ db_id: id }] })],
  ["a contract's party", 'leticia', '/contracts', (id) => ({ ...year, contacts: [{ db_id: id }] })],
  [
    'a payer',
    'leticia',
    '/invoices',
    (id) => ({ due_date: year.end_at, items: [{ description: 'Taxa', value: 10 }], contact: { db_id: id } }),
  ],
])('accepts as %s only a contact that the user may see', async (_, who, path, body) => {
  // Both requests have the same body except for the contact. An incomplete record thus gives 403
  // for `secret` but may give 400 for `open`, which shows that the right is checked before the
  // missing fields are reported.
  expect(await server.as(who).post(path, body(secret))).toMatchObject({
    status: 403,
    body: { message: 'Not Permitted!' },
  });
  // Some of these records lack other required fields.
  expect([200, 400, 409]).toContain((await server.as(who).post(path, body(open))).status);
});

it.each([{ action: 'DELETE' }, { associate_type: 'Sócio' }])(
  'leaves the link of two others alone: %o',
  async (wish) => {
    const theirs = await person(ana, { persons_associated: [{ person_id: open, associate_type: 'Irmão' }] });
    const before = await linksOf(ana, theirs);
    // Bruno may edit this contact, so the refusal can only come from the foreign link in the
    // request.
    const own = await person(bruno, his);
    const sent = { firstname: 'Outro', persons_associated: [{ id: before[0]!.id, ...wish }] };
    expect((await bruno.post(`/person/${own}`, { person: sent })).status).toBe(403);
    expect(await linksOf(ana, theirs)).toEqual(before);
    // The first name was sent along with the link. That it is still "Rui" shows that a refused
    // link undoes the whole save.
    expect((await bruno.get<Contact>(`/person/${own}`)).body.firstname).toBe('Rui');
  },
);

it('saves a contact without its link to one that was deleted meanwhile', async () => {
  const [own, gone] = [await person(ana, {}), await person(ana, {})];
  await ana.delete(`/person/${gone}`);
  const sent = { firstname: 'Raul', persons_associated: [{ person_id: gone }] };
  expect((await ana.post(`/person/${own}`, { person: sent })).status).toBe(200);
  expect((await ana.get<Contact>(`/person/${own}`)).body).toMatchObject({ firstname: 'Raul', persons_associated: [] });
});

// The number is how many links remain after both pages were saved: 1 if the second type tells the
// same relationship from the other side, as "Mãe" and "Filho(a)" do, and 2 if both are kept.
it.each([
  ['Cônjuge', 'Cônjuge', 1],
  ['Mãe', 'Filho(a)', 1],
  ['Filho(a)', 'Pai', 1],
  ['representative', 'representative', 2],
  ['Amigo(a)', 'Sócio', 2],
])('stores "%s" and, from the other page, "%s" as %i', async (first, second, count) => {
  const helena = await person(ana, {});
  const marcos = await person(ana, { persons_associated: [{ person_id: helena, associate_type: first }] });
  // Adds up both directions, since the first link starts at Marcos and the later ones at Helena.
  const shown = async (): Promise<number> => {
    const { persons_associated, associated_with } = (await ana.get<Contact>(`/person/${helena}`)).body;
    return persons_associated.length + associated_with.length;
  };
  const save = async (link: object): Promise<void> => {
    expect((await ana.post(`/person/${helena}`, { person: { persons_associated: [link] } })).status).toBe(200);
  };
  await save({ person_id: marcos, associate_type: second });
  expect(await shown()).toBe(count);
  await save({ person_id: marcos, associate_type: 'attorney' });
  expect(await shown()).toBe(count + 1);
  const added = (await linksOf(ana, helena)).find((link) => link.associate_type === 'attorney')!;
  // Changes the type of the extra link by its key. With a count of 1 it now repeats the link of
  // Marcos and is removed, so 2 links become 1. Otherwise it is updated and all 3 stay.
  await save({ id: added.id, associate_type: second });
  expect(await shown()).toBe(count === 1 ? 1 : 3);
});

it("hides and keeps another user's link to a private contact", async () => {
  const own = await person(ana, { ...his, persons_associated: [{ person_id: secret }, { person_id: open }] });
  const { body: seen } = await bruno.get<Contact>(`/person/${own}`);
  expect(seen.persons_associated).toMatchObject([{ db_id: open }]);
  // Bruno sends back just the link that he was shown. The one to `secret` must survive, because a
  // link is removed by a DELETE entry and not by being absent.
  expect((await bruno.post(`/person/${own}`, { person: { persons_associated: seen.persons_associated } })).status).toBe(
    200,
  );
  // Read as Ana, who sees both links.
  expect(await linksOf(ana, own)).toHaveLength(2);
});

it('lets a broker edit a deal that was assigned to him with a private contact', async () => {
  const given = { ...deal, contact_id: secret, user: { db_id: 'bruno-nakamura' } };
  const { db_key } = (await ana.post<{ db_key: string }>('/deals', { deal: given })).body;
  const calendar_item = { ...visit, parent: { db_id: secret }, links_timeline: [{ type: 'Deal', link_id: db_key }] };
  // The deal already has this contact, so sending it again isn't treated as a new link.
  expect((await bruno.post(`/deal/${db_key}`, { deal: given })).status).toBe(200);
  // The visit names the private contact too, but is tied to Bruno's deal. Without
  // `links_timeline`, the case "a visitor" above expects 403.
  expect((await bruno.post('/calendar-items', { item_type: 2, calendar_item })).status).toBe(200);
});
