/*
 * Tests the settings through the REST interface of a running test server, and looks into the
 * record collections where a change must reach other areas. All tests share one server and its
 * data, so they see what earlier ones renamed or saved. Ana acts as administrator and Bruno as a
 * user who may only read these settings. The largest part deals with renaming: properties,
 * contacts, deals, filters, menus and reports store names, and these have to follow.
 */
import { contactRecords } from '#local/contacts/contact-records';
import { dealFilters } from '#local/deals/board/deal-filters';
import { dealRecords } from '#local/deals/deal-records';
import { categoryRecords } from '#local/financial/categories';
import { categoryFor } from '#local/invoices/category-for';
import { propertyRecords } from '#local/properties/property-records';
import { reportRecords } from '#local/reports/report-records';
import { siteMenuEntries } from '#local/site/menu-entries';
import type { AgencyParameters } from '#core/agency/agency-parameters';
import type { RealEstate } from '#core/agency/real-estate';
import { revisionRecords } from '#local/timeline/revisions';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';
import type { MediaSource } from '#settings/media-source';
import type { NeighborhoodPage } from '#settings/neighborhood';
import type { PropertyFeatureGroups } from '#settings/property-feature';

let server: TestServer;
let ana: TestClient;
let bruno: TestClient;
// Started once for the whole file. A test that renames a start entry changes it for the tests
// below.
beforeAll(async () => {
  server = await startTestServer();
  [ana, bruno] = [server.as('ana'), server.as('bruno')];
});
afterAll(() => server.close());

/**
 * The state is written in full, as in the entries that the agency starts with.
 */
const santos = { name: 'Santos', administrative_area_level_1: 'São Paulo', country: 'Brasil' };

// Each row gives the path of the list, the path of one entry, the key that wraps the record, a
// record and the message for a duplicate. The two paths differ for media sources and features. The
// types, features and neighborhoods used here must be missing from the start lists, or the first
// creation would already fail as a duplicate.
it.each<[path: string, one: string, wrap: string, record: object, taken: string]>([
  ['/media-sources', '/media-source', 'media_source', { name: 'Feira', active: true }, 'Media source already exists'],
  [
    '/property-types',
    '/property-types',
    'property_type',
    { type: 'Chalé', finality: 'rural' },
    'Property type already exists',
  ],
  [
    '/property-features',
    '/property-feature',
    'property_feature',
    { name: 'Ofurô', category: 'Imóvel' },
    'Property feature already exists',
  ],
  [
    '/neighborhoods',
    '/neighborhoods',
    'neighborhood',
    { name: 'Valongo', city: santos },
    'Neighborhood already exists',
  ],
])('%s can be read by all users and changed by administrators', async (path, one, wrap, record, taken) => {
  expect((await bruno.get(path)).status).toBe(200);
  // Tried before Ana creates the record, so the refusal can only come from Bruno's rights and not
  // from a duplicate.
  expect((await bruno.post(path, { [wrap]: record })).status).toBe(403);
  const { status, body } = await ana.post<{ db_id: number }>(path, { [wrap]: record });
  expect(status).toBe(200);
  expect((await ana.post(path, { [wrap]: record })).body).toEqual({ message: taken });
  // Types are named by `type` and the other lists by `name`. Blanking both lets one line serve all
  // rows.
  expect((await ana.post(path, { [wrap]: { ...record, name: ' ', type: ' ' } })).status).toBe(400);
  // The record may keep its own name.
  expect((await ana.post(`${one}/${body.db_id}`, { [wrap]: { ...record, active: false } })).status).toBe(200);
  // Ana works for this agency too, so she isn't refused for lack of rights. The key just doesn't
  // exist there, because each agency has its own entries.
  expect((await server.as('ana', 'porto-servicos').post(`${one}/${body.db_id}`, { [wrap]: record })).status).toBe(404);
  // Must come before Ana's deletion, while the entry still exists.
  expect((await bruno.delete(`${one}/${body.db_id}`)).status).toBe(403);
  expect((await ana.delete(`${one}/${body.db_id}`)).status).toBe(200);
  // A second deletion finds nothing. The entry is gone by now, so later tests meet the lists
  // without it.
  expect((await ana.delete(`${one}/${body.db_id}`)).status).toBe(404);
});

it('protects the settings of listing portals from changes by the agency', async () => {
  const { body } = await bruno.get<MediaSource[]>('/media-sources?only_integrations=true');
  const portal = body.find((source) => source.name === 'Imovelweb')!;
  expect(portal.settings!.fields[0]).toMatchObject({ name: 'Código do cliente', required: true });
  // Sends a new name together with emptied settings. The name has to be taken over and the
  // settings must survive.
  await ana.post(`/media-source/${portal.db_id}`, {
    media_source: { ...portal, name: 'Imovelweb SP', settings: null },
  });
  const after = (await bruno.get<MediaSource[]>('/media-sources')).body.find((source) => source.db_id === portal.db_id);
  expect(after).toMatchObject({ name: 'Imovelweb SP', settings: portal.settings });
  // Even an administrator can't delete the entry of a portal.
  expect((await ana.delete(`/media-source/${portal.db_id}`)).status).toBe(403);
});

it('finds active neighborhoods by the beginnings of words, in one city or in all', async () => {
  const find = async (query: string): Promise<string[]> =>
    (await bruno.get<NeighborhoodPage>(`/neighborhoods?${query}`)).body.neighborhoods.map(
      (one) => `${one.name}, ${one.city.name}`,
    );
  // Both entries have the same name, so the order by name alone doesn't separate them; the
  // expected order is the one in which the start list inserts the cities.
  expect(await find('search_text=pompeia')).toEqual(['Pompeia, São Paulo', 'Pompeia, Santos']);
  expect(await find('search_text=pompeia&city=Santos')).toEqual(['Pompeia, Santos']);
  // "Brás" starts inactive, so the search finds it only with `with_inactives`. This also shows
  // that accents don't matter and that the country "Brasil" isn't searched.
  expect(await find('search_text=bras')).toEqual([]);
  expect(await find('search_text=bras&with_inactives=true')).toEqual(['Brás, São Paulo']);
});

it('offers every feature for some kind of property, by category', async () => {
  // Neither category nor use is sent: the feature must land in "Outros" and count as commercial.
  await ana.post('/property-features', { property_feature: { name: 'Adega' } });
  const { body } = await bruno.get<PropertyFeatureGroups>('/property-features');
  // Also checks the order of the groups. "features_by_url" is missing since no feature belongs to
  // it.
  expect(Object.keys(body)).toEqual(['Imóvel', 'Áreas Comuns', 'Outros']);
  expect(body['Outros']!.find((feature) => feature.name === 'Adega')).toMatchObject({
    type_commercial: true,
    type_rural: false,
  });
});

it('updates records when a name that they store is changed', async () => {
  const { services } = server;
  // The neighborhood is looked up in its folded form, "pinheiros", but the type as it is written.
  const home = propertyRecords(services).all('serra-azul', { type: 'Apartamento', neighborhood: 'pinheiros' })[0]!;
  const { media_source, db_id } = contactRecords(services).all('serra-azul', { source: 'Indicação' })[0]!;
  // Deals store a neighborhood together with its city, as "Pinheiros, São Paulo". The renaming has
  // to change the first part and keep the second.
  const deal = dealRecords(services)
    .all('serra-azul', { wants: { from: 1 } })
    .find(
      ({ profile }) => profile[0]!.type === 'Apartamento' && profile[0]!.neighborhoods.includes('Pinheiros, São Paulo'),
    )!;
  const filters = [{ field: 'media_source', condition: 'equal', value: media_source!, value_type: 'select' }];
  const filter = dealFilters(services).insert('serra-azul', { name: '', private: true, filters, group: 1, by: '' });
  // Reads the current entry from the list and sends it back whole with the change. Neighborhoods
  // come as a page with the rows inside, the other lists as a plain array. The exact comparison of
  // names matters: a search for "pinheiros" also finds "Alto de Pinheiros".
  const rename = async (list: string, one: string, kind: string, from: string, change: object): Promise<void> => {
    const { body } = await ana.get<{ neighborhoods?: object[] }>(list);
    const entries = (body.neighborhoods ?? body) as { db_id: number; name?: string; type?: string }[];
    const entry = entries.find(({ name, type }) => name === from || type === from)!;
    expect((await ana.post(`${one}/${entry.db_id}`, { [kind]: { ...entry, ...change } })).status).toBe(200);
  };
  const menus = siteMenuEntries(services);
  const places = [{ city: 'São Paulo', neighborhoods: ['Pinheiros'] }];
  const [menu] = menus.all('serra-azul');
  const query_params = { property_type: 'Apartamento', neighborhood: places };
  // Menus keep the type as a plain text and the neighborhoods grouped by city, a further form that
  // has to follow.
  menus.update('serra-azul', menu!.db_id, { link: { query_params, modal: '' } });
  const [report] = reportRecords(services).all('serra-azul', { source: 'property' });
  const condition = { field: 'neighborhood', condition: 'equal', value: 'Pinheiros', value_type: 'string' };
  reportRecords(services).update('serra-azul', report!.db_id, { filters: [condition] });
  // Creates a revision that still holds the old names. It has to happen before the renamings, as
  // the end of the test restores that state.
  await ana.post(`/property/${home.db_id}`, { property: { description: 'Engano' } });
  await rename('/property-types', '/property-types', 'property_type', 'Apartamento', { type: 'Apê' });
  await rename('/neighborhoods?search_text=pinheiros', '/neighborhoods', 'neighborhood', 'Pinheiros', {
    name: 'Baixo Pinheiros',
  });
  await rename('/media-sources', '/media-source', 'media_source', media_source!, { name: 'Recomendação' });
  // From here on, each kind of record is read again and must show the new names.
  expect(propertyRecords(services).get('serra-azul', home.db_id)).toMatchObject({
    property_type: 'Apê',
    neighborhood: 'Baixo Pinheiros',
  });
  expect(contactRecords(services).get('serra-azul', db_id)).toMatchObject({ media_source: 'Recomendação' });
  expect(dealFilters(services).get('serra-azul', filter.db_id)!.filters).toMatchObject([{ value: 'Recomendação' }]);
  expect(dealRecords(services).get('serra-azul', deal.db_id)!.profile[0]).toMatchObject({
    type: 'Apê',
    neighborhoods: expect.arrayContaining(['Baixo Pinheiros, São Paulo']) as string[],
  });
  expect(menus.get('serra-azul', menu!.db_id)!.link!.query_params).toEqual({
    property_type: 'Apê',
    neighborhood: [{ city: 'São Paulo', neighborhoods: ['Baixo Pinheiros'] }],
  });
  expect(reportRecords(services).get('serra-azul', report!.db_id)!.filters).toMatchObject([
    { value: 'Baixo Pinheiros' },
  ]);
  // A restored record gets the current names.
  const [before] = revisionRecords(services).all('serra-azul', { kind: 'property', record: String(home.db_id) }, [
    'at',
  ]);
  expect((await ana.post(`/revision/property/${before!.db_id}`)).status).toBe(200);
  // The description returns to its old text while type and neighborhood show the new names, so
  // restoring must apply the renamings made since.
  expect(propertyRecords(services).get('serra-azul', home.db_id)).toMatchObject({
    property_type: 'Apê',
    neighborhood: 'Baixo Pinheiros',
    description: home.description,
  });
});

it("keeps a report's neighborhood filter while another city has a neighborhood of that name", async () => {
  const { services } = server;
  const records = propertyRecords(services);
  const [home, other] = records.all('serra-azul', { building: false, active: true });
  // One property in each city, so that both neighborhoods named "Pompeia" are in use.
  records.update('serra-azul', home!.db_id, { neighborhood: 'Pompeia', city: 'São Paulo' });
  records.update('serra-azul', other!.db_id, { neighborhood: 'Pompeia', city: 'Santos' });
  const [report] = reportRecords(services).all('serra-azul', { source: 'property' });
  // The filter has the name alone, without a city, so it can mean either neighborhood.
  const filters = [{ field: 'neighborhood', condition: 'equal', value: 'Pompeia', value_type: 'string' }];
  reportRecords(services).update('serra-azul', report!.db_id, { filters });
  const rename = async (city: string, name: string): Promise<string | undefined> => {
    const { body } = await ana.get<NeighborhoodPage>('/neighborhoods?search_text=pompeia');
    const entry = body.neighborhoods.find((one) => one.city.name === city)!;
    // Only the name is sent. The city, which an entry can't do without, has to come from the
    // stored one.
    await ana.post(`/neighborhoods/${entry.db_id}`, { neighborhood: { name } });
    return reportRecords(services).get('serra-azul', report!.db_id)!.filters[0]!.value;
  };
  // "Pompeia" still exists in Santos, so the filter must keep that name. After the second renaming
  // no neighborhood is called so any more, and the filter follows to "Nova Pompeia".
  expect(await rename('São Paulo', 'Vila Pompeia')).toBe('Pompeia');
  expect(await rename('Santos', 'Nova Pompeia')).toBe('Nova Pompeia');
});

it('finds the category of later commissions under its new name', async () => {
  const { services } = server;
  // Asks with the original names each time, as the code that books commissions would. Both calls
  // below must find where these names lead by then.
  const sales = (): object => categoryFor(services, 'serra-azul', 'revenue', 'Vendas', 'Comissão de venda');
  const [line] = categoryRecords(services).all('serra-azul', { name: 'vendas' });
  await ana.post(`/financial/category/${line!.db_id}`, { name: 'Honorários', subcategory: 'Intermediação' });
  expect(sales()).toEqual({ category: 'Honorários', subcategory: 'Intermediação' });
  const [other] = categoryRecords(services).all('serra-azul', { name: 'receitas financeiras' });
  const merged = { move_transactions_to: String(other!.db_id) };
  // Moves the transactions of the renamed category to another one. The original names now have to
  // lead over two steps: from "Vendas" to "Honorários" and on to the other category.
  await ana.post(`/financial/category/${line!.db_id}?action=move_transactions`, merged);
  expect(sales()).toEqual({ category: other!.name, subcategory: other!.subcategory });
});

it('replaces exactly the settings that are sent, and stores each state', async () => {
  const before = (await ana.get<AgencyParameters>('/parameters')).body;
  // Of these four keys, only `rental` is a group that clients can save. The others must vanish
  // without an error.
  await ana.post('/parameters', {
    rental: { billing_days: 5 },
    namespace_administrator: 'bruno-nakamura',
    database: 'other',
    more: 1,
  });
  const after = (await ana.get<AgencyParameters>('/parameters')).body;
  // Holds only if the new `rental` replaces the old one entirely and nothing else moves, neither
  // the owner nor the database name.
  expect(after).toEqual({ ...before, rental: { billing_days: 5 } });
  // Sorted by time in descending order, so the first row is the revision that was just written.
  const [latest] = revisionRecords(server.services).page('serra-azul', {
    where: { kind: 'parameters' },
    order: ['at'],
    descending: true,
  }).rows;
  expect(latest).toMatchObject({ by: 'ana-martins', state: after, changed: ['rental'] });
  expect((await bruno.post('/parameters', { rental: {} })).status).toBe(403);
  // Bruno lacks the right to the site's settings, so sending that group alone doesn't help him.
  expect((await bruno.post('/parameters', { site_params: {} })).status).toBe(403);
  // Thiago may change the agency's web site.
  expect(
    (await server.as('thiago').post('/parameters', { site_params: { site_url_addition: 'imoveis' } })).status,
  ).toBe(200);
  // The additional `codes` makes this more than a change to the site, so Thiago's right isn't
  // enough.
  expect((await server.as('thiago').post('/parameters', { site_params: {}, codes: [] })).status).toBe(403);
});

it("shows a partner agency's data with its cities and people, and stores none of these additions", async () => {
  // Ana has an active account in this agency, so she gets its data as her own. Arrays must match
  // in length here, which means that she is its only active user.
  const { body } = await ana.get<RealEstate>('/real-estate/porto-servicos');
  expect(body).toMatchObject({
    trade_mark: 'Porto Serviços',
    database: 'porto-servicos',
    users: [{ uid: 'ana-martins' }],
  });
  const { body: own } = await ana.get<RealEstate>('/real-estate');
  // Sends back the whole answer, including the computed cities and users. The group is replaced as
  // a whole, so `city` remains only because it is sent along.
  expect((await ana.post('/real-estate', { real_estate_data: { ...own, site: 'serraazul.exemplo' } })).body).toEqual({
    db_key: 'serra-azul',
  });
  const stored = (await ana.get<AgencyParameters>('/parameters')).body.real_estate_data;
  expect(stored).toMatchObject({ site: 'serraazul.exemplo', city: 'São Paulo' });
  expect(stored).not.toHaveProperty('users');
});
