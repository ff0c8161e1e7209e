/*
 * Runs the integration endpoints over HTTP against one local server that is started once, so
 * whatever a test saves is still there for the tests after it. Requests are made as different
 * users: ana acts as administrator, bruno as a user without that right, and thiago as someone who
 * may change adverts. A typical test reads an entry, posts it back with changes and reads it
 * again. Where an answer would hide a value, the test looks into the store through the server's
 * services instead.
 */
import { toQueryText } from '#core/requests/query-text';
import type { Advert, AdvertAnswer, AdvertList, AdvertLogsPage } from '#integrations/advert';
import type { Integrations, KavoriBankSlip, OruloDetails } from '#integrations/integration';
import { newIntegrations } from '#integrations/integration-defaults';
import { insurerRefusal } from '#integrations/insurer-refusal';
import type { ThirdPartyApp } from '#integrations/third-party-app';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';
import type { PortalMediaSource } from '#settings/media-source';
import { advertedProperties, placeInAdvert } from './advert-records.ts';
import { integrationOf } from './entries.ts';

let server: TestServer;
let ana: TestClient;
let bruno: TestClient;
beforeAll(async () => {
  server = await startTestServer();
  [ana, bruno] = [server.as('ana'), server.as('bruno')];
});
afterAll(() => server.close());
// Some tests move the clock. Without this reset, the tests after them would run at the faked time.
afterEach(() => void vi.useRealTimers());

/**
 * An empty kind returns the entries of all kinds, a given kind only that one.
 */
const entries = async (client: TestClient, kind = ''): Promise<Integrations> =>
  (await client.get<Integrations>(`/integrations?kind=${kind}`)).body;

// The stored key 'simulado-serra-azul' has 19 characters. The mask shows the smaller of 4 and half
// the length (9), which leaves 'azul' after the bullets.
it("never shows a partner's key, and keeps it when the entry is sent back", async () => {
  const { openai, crisp } = await entries(ana);
  expect(openai).toMatchObject({ active: true, admin: true, api_key: '••••••••azul', simulated: true });
  expect((await entries(bruno, 'openai')).openai).toMatchObject({ active: true, admin: false, api_key: '' });
  expect(Object.keys(await entries(bruno, 'crisp'))).toEqual(['crisp']);
  expect(crisp?.website_id).toBeTruthy();

  const template = { name: 'Anúncio', db_key: '4' };
  // The openai entry still contains the masked key here, as it would when a client saves a form it
  // has just loaded.
  expect(
    (await ana.post('/integrations', { integration: { ...openai, template_description: template } })).body,
  ).toEqual({ message: 'integration_updated' });
  // Read from the store, because an answer over HTTP would show the masked key even if the mask
  // had overwritten the real one.
  expect(integrationOf(server.services, 'serra-azul', 'openai')).toMatchObject({
    api_key: 'simulado-serra-azul',
    template_description: template,
  });
  // Both values contain the mask's bullet but differ from the exact hidden form: the first has
  // text added, the second lacks one bullet. Storing either would destroy the real key.
  for (const api_key of ['••••••••azul-e-mais', '•••••••azul'])
    expect((await ana.post('/integrations', { integration: { ...openai, api_key } })).body).toEqual({
      message: 'Invalid api key',
    });
  expect((await bruno.post('/integrations', { integration: openai })).status).toBe(403);
  expect((await ana.post('/integrations', { integration: { name: 'unknown' } })).status).toBe(400);
});

// This password lies one level down in the entry, so the test also covers the search for secrets
// in nested objects.
it("hides a city hall's password completely, and keeps it when the entry is sent back", async () => {
  const { eNotas } = await entries(ana, 'eNotas');
  const login = { ...eNotas!.configuracoesNFSeProducao, senhaAcessoProvedor: 'da-prefeitura' };
  await ana.post('/integrations', { integration: { ...eNotas, configuracoesNFSeProducao: login } });
  const shown = (await entries(ana, 'eNotas')).eNotas!;
  // The password is configured to show 0 last characters, so only the bullets remain and nothing
  // hints at its end.
  expect(shown.configuracoesNFSeProducao.senhaAcessoProvedor).toBe('••••••••');
  expect(JSON.stringify(await entries(bruno))).not.toContain('da-prefeitura');
  // Sends back the entry exactly as shown. The nested password must be restored from the stored
  // entry while the fields around it stay the same.
  await ana.post('/integrations', { integration: shown });
  expect(integrationOf(server.services, 'serra-azul', 'eNotas')?.configuracoesNFSeProducao).toEqual(login);
});

it('shows other users only what their screens need, and no account numbers', async () => {
  const account = { db_id: 1, name: 'Conta Itaú', account_number: '38271-5' };
  const sent = {
    PJBank: { ...newIntegrations.PJBank, account },
    migraSeguros: { ...newIntegrations.migraSeguros, owner_cpf: '111.444.777-35', bank_account: '99999' },
  };
  for (const integration of Object.values(sent)) await ana.post('/integrations', { integration });
  expect((await entries(ana)).migraSeguros).toMatchObject({ owner_cpf: '111.444.777-35' });
  const { migraSeguros, PJBank, eNotas } = await entries(bruno);
  // No field of this kind is released to all users, so apart from name, state and the admin flag
  // bruno gets the defaults, not the saved CPF and bank account.
  expect(migraSeguros).toEqual(newIntegrations.migraSeguros);
  expect(eNotas?.permiteCancelamento).toBe((await entries(ana)).eNotas?.permiteCancelamento);
  // The account itself is released to all users, but its number is left out even for the
  // administrator who sent it.
  for (const bank of [PJBank, (await entries(ana)).PJBank])
    expect(bank?.account).toEqual({ db_id: 1, name: 'Conta Itaú' });
});

it("accepts the network's authorization once, and redirects only to its own pages", async () => {
  const read = async (): Promise<OruloDetails> => (await bruno.get<OruloDetails>('/orulo/credentials')).body;
  const { client_id, token_params, authorized_at } = await read();
  expect(authorized_at).toBeNull();
  // The token in this address tells the server which agency and user are coming back, since the
  // endpoint behind it is public.
  const back = `/orulo/auth?auth_token=${token_params}`;
  const authorize = (host: string): ReturnType<TestClient['get']> =>
    bruno.get(
      `/orulo/oauth/authorize?${toQueryText({ client_id, response_type: 'code', redirect_uri: `${host}/v1${back}` })}`,
    );
  // The path and token are right here and only the host differs, so the refusal comes from the
  // comparison of origins.
  expect((await authorize('https://outro.exemplo')).status).toBe(400);
  // Before the sign-in the stored code is empty. An empty code in the request must not count as a
  // match.
  expect((await bruno.get(`${back}&code=`)).status).toBe(403);
  // The redirect holds the public path with its /v1 prefix, while the test client takes paths
  // without it.
  const withCode = String((await authorize('http://localhost')).headers['location']).replace('/v1', '');
  // The same link is opened twice in order. The first visit replaces the token and clears the
  // code, so the second finds no grant and gets 403.
  expect([(await bruno.get(withCode)).status, (await bruno.get(withCode)).status]).toEqual([200, 403]);
  expect((await read()).authorized_at).toBeTruthy();
});

it('lets an agency issue bank slips once the bank has approved it', async () => {
  const slip = async (): Promise<KavoriBankSlip> => (await entries(ana, 'kavoriBankSlip')).kavoriBankSlip!;
  // Starts from the entry as currently stored, so each call changes only the named fields, and
  // returns the message of the answer.
  const ask = async (changes: object): Promise<string> =>
    (await ana.post<{ message: string }>('/integrations', { integration: { ...(await slip()), ...changes } })).body
      .message;
  // Tries to set what only the bank decides. The next read shows that state and fee have kept the
  // bank's values.
  await ask({ active: true, status: 'active', bank_slip_fee: 0 });
  expect(await slip()).toMatchObject({ active: false, status: 'inactive', bank_slip_fee: 2.49 });
  // Refused because the entry has no account yet. The next request adds one and goes through.
  expect(await ask({ request_authorization: true })).toBe('Invalid bank slip data');
  expect(await ask({ request_authorization: true, account: { db_id: 1, name: 'Conta' } })).toBe(
    'kavori_bank_slip_requested',
  );
  expect(await slip()).toMatchObject({ active: false, status: 'in_approval', request_authorization: false });
  // The simulated approval is due 60 seconds after the request, so 61 seconds are enough. Only
  // Date is faked, because the HTTP requests still need real timers.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 61_000 });
  expect(await slip()).toMatchObject({ active: true, status: 'active' });
});

it('says which field the insurer refused', async () => {
  // The register number is checked before the owner's CPF and the bank account, so '1' leads to a
  // refusal about the CNPJ whatever the other fields contain.
  const { body } = await ana.post<{ message: string }>('/integrations', {
    integration: { ...newIntegrations.migraSeguros, active: true, company_register_number: '1' },
  });
  // The refusal travels as a single message text, and insurerRefusal takes the field and the
  // explanation out of it again.
  expect(insurerRefusal(body.message)).toEqual({
    field: 'CNPJ',
    user: expect.stringContaining('Receita Federal') as string,
  });
  // Messages that don't come from the insurer must give undefined, so that callers can tell the
  // two apart.
  expect(insurerRefusal('Invalid request')).toBeUndefined();
});

it('shows the key of an application only once', async () => {
  // The answer to the creation is the only place where the whole key appears.
  const { db_id, api_key } = (
    await ana.post<{ db_id: number; api_key: string }>('/third-party-apps', { third_party_app: { name: 'BI' } })
  ).body;
  const { body } = await ana.get<ThirdPartyApp[]>('/third-party-apps');
  expect(body.find((app) => app.db_id === db_id)).toMatchObject({
    name: 'BI',
    active: true,
    key_hint: api_key.slice(-4),
  });
  // Neither the prefix that new keys start with nor the name of the hash field may occur anywhere
  // in the list.
  expect(JSON.stringify(body)).not.toMatch(/kv_|hash/);
  expect((await bruno.get('/third-party-apps')).status).toBe(403);
  expect((await ana.delete(`/third-party-app/${db_id}`)).status).toBe(200);
});

it('accepts only webhooks with a valid address', async () => {
  const webhook = { name: '', active: true, url: 'https://parceiro.exemplo/leads', entity: 'lead', event: 'create' };
  const { db_id } = (await ana.post<{ db_id: number }>('/webhooks', webhook)).body;
  expect((await ana.post(`/webhook/${db_id}`, { ...webhook, url: 'javascript:alert(1)' })).status).toBe(400);
  expect((await ana.post(`/webhook/${db_id}`, { ...webhook, active: false })).status).toBe(200);
  expect((await ana.get<object[]>('/webhooks')).body).toContainEqual(expect.objectContaining({ db_id, active: false }));
  expect((await bruno.get('/webhooks')).status).toBe(403);
  expect((await ana.delete(`/webhook/${db_id}`)).status).toBe(200);
});

// These tests share the adverts of the server and change them as they go, so a new test should not
// rely on their initial state.
describe('adverts', () => {
  const list = async (client: TestClient): Promise<Advert[]> =>
    (await client.get<AdvertList>('/adverts?with_networks=true')).body.adverts;
  const named = async (name: string): Promise<Advert> => (await list(ana)).find((advert) => advert.name === name)!;

  it('can be changed by users with that right, and read by all', async () => {
    // The header tells the client what the user may do: 'admin', 'true' for the right to change
    // adverts, or 'without_permission'. Reading succeeds for all three.
    const levels = await Promise.all(
      ['ana', 'thiago', 'bruno'].map(async (who) => (await server.as(who).get('/adverts')).headers['x-access-level']),
    );
    expect(levels).toEqual(['admin', 'true', 'without_permission']);
    const advert = await named('ZAP');
    expect((await bruno.post(`/advert/${advert.db_key}`, { advert })).status).toBe(403);
    expect(
      (await server.as('thiago').post(`/advert/${advert.db_key}`, { advert: { ...advert, description: 'Novo' } }))
        .status,
    ).toBe(200);
    // Saving a new description must leave the feed address and the lead integration as they were.
    expect(await named('ZAP')).toMatchObject({
      description: 'Novo',
      xml_url: advert.xml_url,
      settings: { lead_integration_active: true },
    });
  });

  it('take as many properties as their plans allow, and show their current data', async () => {
    // Replaces the lookup of properties with a fixed one: numbers below 9 exist, others are
    // unknown. The properties pass the filters 'all' and 'sale' but not 'rental', which matters
    // for the last filter below.
    advertedProperties.set(server.services, (_, by) => {
      const code = 'code' in by ? by.code : String(by.db_id);
      const plain = { address_complement: '', active: true, status: 'available', cover_photo: null };
      return Number(code) < 9
        ? { db_id: Number(code), shown: { ...plain, code, address: `Rua ${code}` }, passes: ['all', 'sale'] }
        : undefined;
    });
    const demo = await named('Imovelweb');
    // Empties the plans first, so that the order of the places and the number of log rows below
    // are known.
    const advert_plans = demo.advert_plans.map((plan) => ({ ...plan, properties: [] }));
    await ana.post(`/advert/${demo.db_key}`, { advert: { ...demo, advert_plans } });
    // Places five properties directly in the store. Number 9 is unknown to the lookup and
    // therefore appears as 'not_found' instead of disappearing.
    placeInAdvert(server.services, 'serra-azul', 'Imovelweb', 'Simples', [1, 2, 3, 4, 9]);
    const advert = await named('Imovelweb');
    const [simple, featured] = advert.advert_plans;
    expect(simple!.properties.map((property) => property.address || property.code)).toEqual([
      'Rua 1',
      'Rua 2',
      'Rua 3',
      'Rua 4',
      'not_found',
    ]);
    // Reduces the plan to 2 places while it holds more properties than that, so the whole change
    // is refused.
    const full = { ...advert, advert_plans: [{ ...simple!, quantity: 2 }, featured] };
    expect((await ana.post(`/advert/${advert.db_key}`, { advert: full })).body).toEqual({
      message: 'Advert plan is full',
    });
    expect((await bruno.get<{ name: string }[]>('/property/1/adverts')).body.map((one) => one.name)).toEqual([
      'Imovelweb',
      'Olho Mágico',
    ]);
    const open = await named('Olho Mágico');
    // Property 1 doesn't pass the 'rental' filter, so this advert must drop out of the property's
    // list once it is saved.
    const rentalsOnly = {
      ...open,
      unlimited_plan: true,
      settings: { ...open.settings, filters: { status: 'rental' } },
    };
    expect((await ana.post(`/advert/${open.db_key}`, { advert: rentalsOnly })).status).toBe(200);
    expect((await bruno.get<{ name: string }[]>('/property/1/adverts')).body.map((one) => one.name)).toEqual([
      'Imovelweb',
    ]);

    // Five places with five events each give 25 rows. The first page holds 20 of them and the
    // second 5, each in five columns.
    const first = (await ana.get<AdvertLogsPage>(`/advert/${advert.db_key}/logs`)).body;
    const second = (await ana.get<AdvertLogsPage>(`/advert/${advert.db_key}/logs?cursor=${first.cursor}`)).body;
    expect([first, second].map((page) => page.advert_logs_report.values.items.map((column) => column.length))).toEqual([
      Array(5).fill(20),
      Array(5).fill(5),
    ]);
    // An empty cursor marks the last page.
    expect(second.cursor).toBe('');
    // One o'clock in UTC on 2 March is still the evening of 1 March for the agency. The latest row
    // must carry the agency's day, not the UTC day.
    vi.useFakeTimers({ toFake: ['Date'], now: Date.parse('2026-03-02T01:00:00Z') });
    const inTheEvening = (await ana.get<AdvertLogsPage>(`/advert/${advert.db_key}/logs`)).body;
    expect(inTheEvening.advert_logs_report.values.items[0]![0]).toBe('2026-03-01');
  });

  it('store the answers of their portals', async () => {
    const imovelweb = await named('Imovelweb');
    // Asks to enable the lead integration with the given client code in the first field.
    const coded = (value: string): object => ({
      ...imovelweb,
      lead_integration_action: 'enabled',
      settings: { ...imovelweb.settings, fields: [{ ...imovelweb.settings.fields[0], value }] },
    });
    // A code with letters is refused, and the read that follows shows that the stored code has not
    // changed.
    expect((await ana.post(`/advert/${imovelweb.db_key}`, { advert: coded('abc') })).status).toBe(409);
    expect((await named('Imovelweb')).settings.fields[0]!.value).toBe('48213');
    expect((await ana.post(`/advert/${imovelweb.db_key}`, { advert: coded('50001') })).status).toBe(200);

    const portals = (await ana.get<PortalMediaSource[]>('/media-sources?only_integrations=true')).body;
    // The client chooses a portal by the id of its media source, so the name is looked up in the
    // list of portals first.
    const create = (name: string): Promise<{ status: number; body: AdvertAnswer }> =>
      ana.post('/adverts', {
        advert: { name, media_source_id: String(portals.find((portal) => portal.name === name)!.db_id) },
      });
    expect((await create('Chaves na Mão')).body).toMatchObject({
      simulated: true,
      xml_url: expect.stringContaining('.xml') as string,
    });
    // ZAP already has an advert, so a second one is refused.
    expect((await create('ZAP')).status).toBe(409);

    const { db_key } = (await create('Mercado Livre')).body;
    const auth = new URL((await ana.get<Advert>(`/advert/${db_key}`)).body.settings.auth_url!);
    // The authorization link is shown to the administrator only.
    expect((await bruno.get<Advert>(`/advert/${db_key}`)).body.settings.auth_url).toBeNull();
    // Without a valid code the return from the portal is refused. The next call uses the query of
    // the real link and activates the lead integration.
    expect((await ana.get('/adverts/serra-azul/auth-mercado-livre?code=')).status).toBe(403);
    await ana.get(`/adverts/serra-azul/auth-mercado-livre${auth.search}`);
    const joined = await named('Mercado Livre');
    expect(joined.settings.lead_integration_active).toBe(true);
    await ana.post(`/advert/${db_key}`, { advert: { ...joined, status: 'deleted' } });
    // Deleting the advert also ends its authorization link.
    expect((await ana.get(`/adverts/serra-azul/auth-mercado-livre${auth.search}`)).status).toBe(403);
    // The entry sent here still says that the lead integration is active. The server must not take
    // that from the client, so it stays off until a new authorization.
    await ana.post(`/advert/${db_key}`, { advert: joined });
    expect((await named('Mercado Livre')).settings.lead_integration_active).toBe(false);
  });
});
