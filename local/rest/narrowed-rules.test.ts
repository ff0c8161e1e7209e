/*
 * Checks that a broker with narrowed rights finds nothing in the server's replies that those
 * rights don't cover. The setup creates records of one user, Sofia, with unmistakable phrases in
 * them, and collects the GET routes while the server registers them. Each test then stores other
 * rules for Bruno with `narrow` and sends requests as him. `told` walks through the collected
 * routes and reports which phrases came back and from where. All tests share one server and its
 * records, so each has to set its rules before its first request.
 */
import { subscribe, unsubscribe } from 'node:diagnostics_channel';
import type { FastifyInstance } from 'fastify';
import type { UserRules } from '#core/user/user-rules';
import { usualAccount } from '#local/financial/account-records';
import { addLines } from '#local/financial/conciliation/statement-records';
import { emailRecords } from '#local/mail/mail-records';
import { tellMail } from '#local/mail/mail-history';
import { networkRecords } from '#local/networks/network-records';
import { keepProposal } from '#local/networks/proposals';
import { BANNER, keepSite } from '#local/site/site-records';
import { agencyDay } from '#local/settings/agency-day';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';
import { historyOf } from '#local/timeline/history';
import type { PropertyListResult, PropertySuggestions } from '#properties/property-answers';

const AGENCY = 'serra-azul';
const SOFIA = 'sofia-camargo';
/** Values that occur only in records of Sofia, so that any reply with one of them reveals a record. */
const FACTS = {
  street: 'Travessa do Segredo',
  owner: 'Olavo Dono',
  letter: 'Assunto da sócia',
  client: 'Quitéria Cliente',
  deal: 'Cobertura rara',
  terms: 'Sinal em dobro',
  payroll: 'Folha da equipe',
};
type Fact = keyof typeof FACTS;

let server: TestServer;
let bruno: TestClient;
/**
 * Bruno's rules before any test changed them. `narrow` starts from these, so the changes of one
 * test don't reach the next.
 */
let usual: UserRules;
let home: number;
const routes: string[] = [];
/** The keys of Sofia's records, and of Bruno's records that link to them, by the first part of a route. */
const keys: Record<string, (string | number)[]> = {};

/**
 * Replaces whole areas, without merging their fields. The API reads the stored rules for each
 * request, so the change applies from the next one without a new sign-in.
 */
const narrow = (changes: UserRules): void =>
  server.services.documents.set('rules', `${AGENCY}:bruno-nakamura`, { ...usual, ...changes });

beforeAll(async () => {
  const listen = (message: unknown): void => {
    const { fastify } = message as { fastify: FastifyInstance };
    // Fastify calls this hook only for routes registered after it was added, so it's added as soon
    // as the instance exists. The prefix is cut off because the test clients' paths don't have it.
    fastify.addHook('onRoute', ({ method, url, websocket }) => {
      if (method === 'GET' && !websocket && url.startsWith('/v1/')) routes.push(url.slice('/v1'.length));
    });
  };
  // Has to come before the server starts, because the channel's message is sent while Fastify
  // creates the instance.
  subscribe('fastify.initialization', listen);
  server = await startTestServer();
  unsubscribe('fastify.initialization', listen);
  const { services } = server;
  usual = services.documents.get<UserRules>('rules', `${AGENCY}:bruno-nakamura`)!;
  bruno = server.as('bruno');
  const ana = server.as('ana');
  const make = async (path: string, body: object): Promise<{ db_id: string; db_key?: string }> => {
    const { status, body: made } = await ana.post<{ db_id: string; db_key?: string }>(path, body);
    // Comparing the path along with the status makes a failure name the request that went wrong.
    expect([path, status]).toEqual([path, 200]);
    return made;
  };
  // The name has to be two words: "Olavo Dono" gives the first name "Olavo" and the last name
  // "Dono". Sofia manages all these persons, so Bruno's level for records of others applies to
  // them.
  const person = async (name: string, more: object = {}): Promise<string> => {
    const [firstname, lastname] = name.split(' ');
    const own = { firstname, lastname, manager: { id: SOFIA }, ...more };
    return String((await make('/persons', { person: own })).db_id);
  };
  const client = await person(FACTS.client);
  // This contact is private, yet the name also stands in the property, the document and an e-mail.
  // The first two cases below still expect it, until `hide_property_owner` is set.
  const owner = await person(FACTS.owner, { private: true });
  const partner = await person('Rita Sócia');
  const place = { address: `${FACTS.street}, 77`, neighborhood: 'Moema', city: 'São Paulo' };
  const listed = await make('/properties', {
    property: {
      ...place,
      property_type: 'Casa',
      sale_value: 900_000,
      latitude: -23.6,
      longitude: -46.6,
      owners: [owner, partner].map((id) => ({ id, type: 'person', percentage: 50 })),
      links: [
        { contact_id: SOFIA, contact_type: 'user', link_type: 'listing broker' },
        { contact_id: client, contact_type: 'person', link_type: 'janitor' },
      ],
    },
  });
  home = Number(listed.db_id);
  const seller = { db_id: SOFIA };
  const deal = await make('/deals', {
    deal: { title: FACTS.deal, value: 900_000, contact_id: client, user: seller },
  });
  const deal_key = String(deal.db_id);
  // Bruno keeps access to his own deal in all cases below. It links to Sofia's client, property
  // and deal, so reading it must not reveal their names, address or title once those are closed to
  // him.
  const his = await make('/deals', {
    deal: {
      title: 'Do Bruno',
      value: 1,
      contact_id: client,
      user: { db_id: 'bruno-nakamura' },
      properties_presented: [
        { date: '2026-01-05', property_id: home, property_address: place.address, action: 'POST' },
      ],
      participants: [{ participant_id: client, participant_type: 'person', type: 'Mãe', action: 'POST' }],
      deals_links: { origin: [{ deal_id: deal_key, action: 'POST' }] },
    },
  });
  // The items lie one day (86,400,000 ms) ahead, and `queriesOf` asks for the month of that same
  // day.
  const item = {
    initial_date: new Date(Date.now() + 86_400_000).toISOString(),
    user: { uid: SOFIA },
    parent: { db_id: client },
    properties: [{ db_id: String(home) }],
    links_timeline: [{ type: 'Deal', link_id: deal_key, title: FACTS.deal }],
  };
  // Names and addresses also stand in free text here, so hiding the linked fields alone wouldn't
  // be enough to pass.
  const visit = { ...item, title: `Visita com ${FACTS.client}`, description: `Em ${place.address}` };
  const task = { ...item, title: `Vistoria: ${place.address}` };
  const [start, end] = [1, 2].map((days) => new Date(Date.now() + days * 86_400_000).toISOString());
  const reserve = {
    property_id: home,
    contact_id: client,
    deal_id: deal_key,
    user_id: SOFIA,
    start,
    end,
    description: FACTS.terms,
  };
  const document = {
    name: `Autorização – ${place.address}`,
    property: { db_id: String(home), code: '', address: place.address },
    contacts: [{ db_id: owner, contact_type: 'person', name: FACTS.owner }],
    status: 'signed',
    document_type: 'face_to_face_signature',
  };
  // The names are the first parts of routes for single records: "/property/:id" is requested with
  // the values under "property". Routes whose first part is missing here are requested with 1.
  Object.assign(keys, {
    property: [home],
    person: [client, owner],
    deal: [deal_key, his.db_id],
    'calendar-item': [
      (await make('/calendar-items', { item_type: 'visit', calendar_item: { ...visit, type: 'visit' } })).db_id,
      (await make('/calendar-items', { item_type: 'task', calendar_item: { ...task, type: 'task' } })).db_id,
    ],
    'property-reserve': [(await make('/property-reserves', { reserve })).db_id],
    document: [(await make('/documents', document)).db_id],
    report: [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14],
    user: [SOFIA, 'bruno-nakamura'],
  });

  const { db_id: debit } = usualAccount(services, AGENCY)!;
  const salary = { day: agencyDay(), value: 3145.55, description: FACTS.payroll };
  const { transaction_id } = (
    await ana.post<{ transaction_id: string }>('/financial/transactions', {
      ...{ transaction_type: 'expense', value: salary.value, description: FACTS.payroll, tags: [FACTS.payroll] },
      ...{ due_date: salary.day, paid: true, account_debit: { db_id: String(debit), name: '' } },
    })
  ).body;
  // The bank's line has the negative amount, -3145.55, for the expense of 3145.55 on the same day.
  // The query for "conciliation-match" asks for exactly this day and value.
  addLines(services, AGENCY, debit, [{ ...salary, key: 'salary', value: -salary.value }]);
  // Routes below "/financial" get both keys. One that doesn't fit a route may be refused, but must
  // not cause a server error.
  keys['financial'] = [debit, transaction_id];

  // An e-mail from Sofia to the owners about the home.
  const { db_id: _id, code: _code, ...letter } = emailRecords(services).all(AGENCY, { uid: SOFIA })[0]!;
  // The copied e-mail lends its other fields to three new ones, without its own key and code. The
  // one to the partner carries the "letter" phrase, which the cases below expect to disappear
  // together with the owners.
  const about = { ...letter, private: false, deal_id: null, properties: [home], told: null };
  keys['email'] = [
    { contact_id: Number(owner), subject: `Proposta para ${FACTS.owner}`, body: `<p>${place.address}</p>` },
    { contact_id: Number(partner), subject: FACTS.letter, body: '' },
    { contact_id: Number(client), deal_id: Number(deal_key), subject: `Para ${FACTS.client}`, body: FACTS.street },
  ].map(
    (one) => `told-${tellMail(services, AGENCY, emailRecords(services).insert(AGENCY, { ...about, ...one })).code}`,
  );
  // Read after the records and e-mails were made, so that their entries in the property's history
  // are requested too.
  keys['timeline'] = historyOf(services, AGENCY, 'property', home).map((entry) => entry.db_id);

  // The site's banner and the proposal to another agency also refer to the property, so routes
  // that answer with these are tested with it as well.
  keepSite(services, AGENCY, { places: { [BANNER]: [home] } });
  const [network] = networkRecords(services).all('');
  keepProposal(services, {
    kind: 'property',
    item: home,
    owner: AGENCY,
    member_database: 'vale-verde',
    user_id: 'diego-farias',
    network_group_database: network?.database ?? '',
    message: '',
    status: 'pending',
    created_at: new Date().toISOString(),
  });
});
afterAll(() => server.close());

/** The query parameters that lists require. */
function queriesOf(route: string): string[] {
  // The date is tomorrow, like that of the calendar items. On 31 January the query therefore asks
  // for February, where the items are.
  const [today, { person = [], deal = [] }] = [new Date(Date.now() + 86_400_000), keys];
  const month = `year=${today.getFullYear()}&month=${today.getMonth() + 1}&user_id=${SOFIA}`;
  const address = encodeURIComponent(`${FACTS.street}, 77`);
  // Routes that aren't in this table are requested once, without parameters.
  return (
    {
      '/calendar-items': [month, `${month}&schedule=true`],
      '/timeline': [
        `parent_type=property&parent_id=${home}`,
        ...person.map((id) => `parent_type=person&parent_id=${id}`),
        ...deal.map((id) => `parent_type=deal&parent_id=${id}`),
      ],
      '/contacts': ['contact_type=person&limit=500'],
      '/contacts/search': ['search_text=quiteria', 'search_text=olavo'],
      '/deals': ['user_id=all'],
      '/deals/search': ['search_text=cobertura'],
      '/deals/matching': [`property_id=${home}`],
      '/property-reserves': [`property_id=${home}`, `contact_id=${person[0]}`],
      '/financial/transactions/conciliation-match': [`due_date=${agencyDay()}&value=-3145.55`],
      '/properties': ['', 'smart_list=new_properties', 'bounds=-24,-47,-23,-46'],
      '/property/exists': [`address=${address}&city=S%C3%A3o%20Paulo`],
      '/realtors': ['search_text=o&contact_type=all'],
    }[route] ?? ['']
  );
}

/** Requests all routes as Bruno and returns the facts in the replies, with the routes that revealed them. */
async function told(): Promise<Partial<Record<Fact, string[]>>> {
  const found: Partial<Record<Fact, string[]>> = {};
  for (const route of routes) {
    const ids = keys[route.split('/')[1]!] ?? [1];
    // Only the first parameter is replaced. A route with a second one still contains a colon and
    // is left out by the filter in the next line.
    const paths = route.includes('/:') ? ids.map((id) => route.replace(/:\w+/, String(id))) : [route];
    for (const path of paths.filter((one) => !one.includes(':')))
      for (const query of queriesOf(route)) {
        const { status, body } = await bruno.get(`${path}?${query}`);
        // Refusals such as 403 and 404 are fine here, but a crash would look like a reply without
        // facts.
        expect([path, status < 500]).toEqual([path, true]);
        const text = status === 200 ? JSON.stringify(body) : '';
        // Notes the route's pattern instead of the requested path, so several keys or queries that
        // reveal the same fact count once.
        for (const [fact, words] of Object.entries(FACTS) as [Fact, string][])
          if (text.includes(words)) found[fact] = [...new Set([...(found[fact] ?? []), route])];
      }
  }
  return found;
}

const reads = { own: 'read_write', other: 'read', without_link: 'read' } as const;
/**
 * His own records stay open, so the cases also cover what these tell about the closed records of
 * others.
 */
const closed = { own: 'read_write', other: 'without_permission', without_link: 'without_permission' } as const;
const nothing = { property: closed, contact: closed, lead: closed, deal: closed };

// The last column has all facts that may still appear. The first six cases take away more and
// more. The last two open only finances: the payroll is an expense, so it must be gone when only
// incomes may be read.
it.each<[step: string, rules: UserRules, told: Fact[]]>([
  ['reads all but private contacts', { property: reads }, ['client', 'deal', 'letter', 'owner', 'street', 'terms']],
  [
    'sees no streets',
    { property: { ...reads, hide_property_address: true } },
    ['client', 'deal', 'letter', 'owner', 'terms'],
  ],
  [
    'sees no owners either',
    { property: { ...reads, hide_property_address: true, hide_property_owner: true } },
    ['client', 'deal', 'terms'],
  ],
  // In rules without access, the switches are off, too.
  ['sees no properties', { property: closed }, ['client', 'deal', 'terms']],
  ['sees no contacts', { property: closed, contact: closed, lead: closed }, ['deal', 'terms']],
  ['sees no deals', nothing, []],
  ['sees all payments', { ...nothing, finances: { finances: 'read' } }, ['payroll']],
  ['sees only incomes', { ...nothing, finances: { finances: 'read', transaction_type: ['income'] } }, []],
])('hides everything else from a broker who %s, on all routes', async (_, rules, expected) => {
  narrow(rules);
  const found = await told();
  // Works in both directions: an unexpected fact fails, and so does an expected one that no route
  // returned. That keeps the test from passing just because everything is refused. The routes
  // themselves may differ, but a failure prints them.
  expect(found).toEqual(Object.fromEntries(expected.map((fact) => [fact, expect.anything()])));
});

it.each<[string, UserRules['property'], found: boolean]>([
  ['known', reads, true],
  ['hidden', { ...reads, hide_property_address: true }, false],
  ['of a closed property', closed, false],
])('searches a street that is %s only for users who may see it', async (_, property = {}, found) => {
  narrow({ property });
  const finds = async (search: object, query = ''): Promise<boolean> => {
    const { body } = await bruno.post<PropertyListResult>(`/properties/search${query}`, { search });
    return body.properties.some(({ db_id }) => db_id === String(home));
  };
  // Leaves out the "do" of "Travessa do Segredo", so the search has to match the words separately.
  const street = { search_value: 'travessa segredo' };
  expect(await finds(street)).toBe(found);
  expect(await finds({ ...street, search_field: 'address' })).toBe(found);
  // The box reaches 0.01 degrees to each side of the property at -23.6, -46.6. Finding it there
  // would give away the location even with the street hidden.
  expect(await finds({}, '?bounds=-23.61,-46.61,-23.59,-46.59')).toBe(found);
  // Users who may read the property may know its neighborhood.
  expect(await finds({ search_value: 'moema' })).toBe(found || property.other === 'read');
  // Suggestions come from a route of their own, which could reveal the street although the search
  // itself doesn't.
  const suggested = await bruno.post<PropertySuggestions>('/property/search-suggestion', { search: street });
  expect(suggested.body.address.length > 0).toBe(found);
});

const times = { start: '2031-03-01T13:00:00.000Z', end: '2031-03-02T13:00:00.000Z' };
// Each case puts the property's key in the place where that request expects it, once directly and
// otherwise as `db_id` in a nested object.
it.each<[string, string, (id: string) => object]>([
  ['reserve', '/property-reserves', (property_id) => ({ reserve: { property_id, ...times } })],
  [
    'visit',
    '/calendar-items',
    (db_id) => ({ item_type: 2, calendar_item: { title: 'x', initial_date: times.start, properties: [{ db_id }] } }),
  ],
  ['name in a document', '/documents', (db_id) => ({ name: 'x', property: { db_id, code: '', address: '' } })],
  ['have analyzed', '/cf-analysis', (db_id) => ({ name: 'x', property: { db_id, code: '', address: '' } })],
])('refuses to %s a property that the user may not see', async (_, path, body) => {
  // Only the property area is closed, and the other areas keep Bruno's usual rules. Knowing the
  // key of Sofia's property must not be enough to link a new record to it.
  narrow({ property: closed });
  expect((await bruno.post(path, body(String(home)))).status).toBe(403);
});
