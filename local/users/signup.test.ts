import type { AgencyParameters } from '#core/agency/agency-parameters';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';

let server: TestServer;
let client: TestClient;
beforeAll(async () => {
  server = await startTestServer();
  client = server.as('ana');
});
afterAll(() => server.close());

it('offers the first nickname that is free', async () => {
  const free = async (nickname: string): Promise<string> => (await client.get<{ free: string }>(`/signup/nickname?nickname=${nickname}`)).body.free;
  expect(await free('Ana.Martins')).toBe('Ana.Martins2');
  expect(await free('nobody')).toBe('nobody');
});

it('starts an agency in the chosen language and money, and in the usual ones for what it does not know', async () => {
  const settings = async (email: string, regional_settings: object): Promise<unknown> => {
    const signup = { email, profile: { firstname: 'Ivo', lastname: 'Sá' }, password: 'segredo' };
    const { body } = await client.post<{ database: string }>('/signup', { signup, initial_config: { account_type: 'saas', regional_settings } });
    return server.services.documents.get<AgencyParameters>('parameters', body.database)?.real_estate_data?.regional_settings;
  };
  const chosen = { language: 'en-US', currency: 'EUR', country: 'Portugal' };
  expect(await settings('ivo@correio.exemplo', chosen)).toEqual(chosen);
  expect(await settings('iva@correio.exemplo', { language: 'xx', currency: 'XXX' })).toEqual({ language: 'pt-BR', currency: 'BRL', country: 'Brasil' });
});

it('takes an invitation once, and only with a nickname that is free', async () => {
  const { code: token } = server.services.accounts.startPasswordReset('marcos@kavori.local');
  const accept = (nickname: string): ReturnType<TestClient['post']> =>
    client.post('/signup', { signup: { token, password: 'segredo', profile: { firstname: 'Marcos', lastname: 'Vidal', nickname } } });
  expect(await accept('ana.martins')).toMatchObject({ status: 409, body: { message: 'nickname-exists' } });
  expect((await client.get(`/signup/invitation?token=${token}`)).body).toMatchObject({ email: 'marcos@kavori.local' });
  expect(await accept('marcos.vidal')).toMatchObject({ status: 200, body: { database: 'serra-azul' } });
  expect(await accept('marcos.vidal')).toMatchObject({ status: 410, body: { message: 'reset-expired' } });
  expect((await server.as('marcos', 'serra-azul', 'segredo').get('/user-profile')).status).toBe(200);
});
