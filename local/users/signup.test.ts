/*
 * Tests how agencies and users come into being: free nicknames, the region and language of a new
 * agency, the lists it starts with, and invitations. New agencies are made through the signup
 * route and then used by their founder's own client, which signs in with the password just chosen.
 * The server is shared, so each signup needs an e-mail address of its own, built from the country
 * or the account type.
 */
import type { AgencyParameters } from '#core/agency/agency-parameters';
import type { UserProfile } from '#core/user/user-profile';
import { type Contract, fillContract } from '#contracts/contract';
import type { PipelineGroup } from '#deals/pipelines/pipeline';
import type { FinancialCategoryList } from '#financial/financial-category';
import { fillLease, type LeaseTenant } from '#leases/lease';
import { fillProperty } from '#properties/property';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';

let server: TestServer;
let client: TestClient;
beforeAll(async () => {
  server = await startTestServer();
  client = server.as('ana');
});
afterAll(() => server.close());

it('offers the first nickname that is free', async () => {
  const free = async (nickname: string): Promise<string> =>
    (await client.get<{ free: string }>(`/signup/nickname?nickname=${nickname}`)).body.free;
  // The nickname is taken although the capitals differ. The suggestion keeps them as typed and
  // starts counting at 2.
  expect(await free('Ana.Martins')).toBe('Ana.Martins2');
  expect(await free('nobody')).toBe('nobody');
});

// The region follows the phone's country, while the founder's language follows the browser:
// 'en-GB' leads to 'en-US', and 'pt-PT' or an empty header to 'pt-BR'. The two may differ, as in
// the first row.
it.each([
  ['br', 'en-GB,en', 'en-US', { language: 'pt-BR', currency: 'BRL', country: 'Brasil' }],
  ['pt', 'pt-PT', 'pt-BR', { language: 'pt-BR', currency: 'EUR', country: 'Portugal' }],
  ['us', '', 'pt-BR', { language: 'en-US', currency: 'USD', country: 'Estados Unidos' }],
])(
  'starts an agency in the region of a phone from "%s", and its founder in the language "%s"',
  async (alpha2Code, accepted, ownLanguage, region) => {
    // The dialling code is left empty, so the country can only come from alpha2Code.
    const phones = [{ alpha2Code, country_code: '', number: '1', type: 'cellphone' }];
    const profile = { firstname: 'Ivo', lastname: 'Sá', phones };
    const signup = { email: `${alpha2Code}@correio.exemplo`, profile, password: 'segredo' };
    const body = { signup, initial_config: { account_type: 'saas' } };
    const { uid, database } = (
      await client.post<{ uid: string; database: string }>('/signup', body, { 'accept-language': accepted })
    ).body;
    // The agency's region is stored with its parameters, and the founder's language in the
    // founder's entry for that agency, so both documents are read.
    const { documents } = server.services;
    expect(documents.get<AgencyParameters>('parameters', database)?.real_estate_data?.regional_settings).toEqual(
      region,
    );
    const founder = documents.get<UserProfile>('usersProfile', uid);
    expect(founder?.databases_config[0]?.regional_settings?.language).toBe(ownLanguage);
  },
);

/**
 * A replacer for JSON.stringify. Returning undefined drops the key 'settings' with all that is
 * below it, so names in there do not take part in the comparison.
 */
const withoutPortals = (key: string, value: unknown): unknown => (key === 'settings' ? undefined : value);

it("starts an agency with lists in its country's language", async () => {
  const namesIn = async (alpha2Code: string): Promise<string[]> => {
    const email = `eva.${alpha2Code}@correio.exemplo`;
    const phones = [{ alpha2Code, country_code: '', number: '1', type: 'cellphone' }];
    const signup = { email, profile: { firstname: 'Eva', lastname: 'Dias', phones }, password: 'segredo' };
    const sent = { signup, initial_config: { account_type: 'estate_agent' } };
    // The header is the same for both countries, so any difference between the lists comes from
    // the country of the phone.
    const headers = { 'accept-language': 'en-US' };
    const { database } = (await client.post<{ database: string }>('/signup', sent, headers)).body;
    const eva = server.as(email, database, 'segredo');
    const lists = ['/pipelines', '/deal/lost-reason', '/media-sources', '/property-types', '/property-features'];
    const answers = [
      ...lists,
      '/pipeline-groups',
      '/financial/categories',
      '/financial/accounts',
      '/text-templates?group=lease',
    ];
    const read = await Promise.all(
      answers.map(async (path) => JSON.stringify((await eva.get<object>(path)).body, withoutPortals)),
    );
    // Collects the values of four keys at any depth of the JSON text, so lists of different shapes
    // need no code of their own. Empty values are skipped.
    return read.flatMap((answer) =>
      [...answer.matchAll(/"(?:name|subcategory|type|title)":"([^"]+)"/g)].map((match) => match[1]!),
    );
  };
  const portuguese = new Set(await namesIn('br'));
  // Codes and plain words may rightly be the same in both agencies. The check below therefore
  // looks only at shared names with a character outside the range from space to '~', such as 'ã',
  // which point to Portuguese text left untranslated.
  const same = [...new Set(await namesIn('us'))].filter((name) => portuguese.has(name));
  // Names of portals are the same in every language.
  expect(same.filter((name) => /[^ -~]/.test(name))).toEqual(['Chaves na Mão', 'Olho Mágico']);
});

it.each(['estate_agent', 'saas'])(
  'starts an agency of the type "%s" that can be worked in at once',
  async (account_type) => {
    const email = `${account_type}@correio.exemplo`;
    const signup = { email, profile: { firstname: 'Íris', lastname: 'Luz' }, password: 'segredo' };
    const { database } = (
      await client.post<{ database: string }>('/signup', { signup, initial_config: { account_type } })
    ).body;
    const iris = server.as(email, database, 'segredo');
    // Stores a record and requires status 200. The path and the body are part of the comparison
    // only so that a failure shows which request failed and what it answered. The id is returned
    // as text, whatever type the route gives.
    const made = async (path: string, record: object): Promise<{ db_id: string }> => {
      const { status, body } = await iris.post<{ db_id: string }>(path, record);
      expect([path, status, body]).toEqual([path, 200, body]);
      return { db_id: String(body.db_id) };
    };
    // Turns a plain object into the list of field ids and values that the route takes.
    const field_values = Object.entries({
      cpf: '529.982.247-25',
      email: ['lia@correio.exemplo'],
      address: 'Rua Um, 1',
      zipcode: '01001-000',
    }).map(([field_id, value]) => ({ field_id, value }));
    // The person comes first, because the home, the deal, the lease and the contract below all
    // refer to this id.
    const person = await made('/persons', { person: { firstname: 'Lia', lastname: 'Souza', field_values } });
    const owners = [{ id: person.db_id, type: 'person', percentage: 100 }];
    const home = await made('/properties', {
      property: { ...fillProperty(), address: 'Rua Sete, 7', rental_value: 2000, owners },
    });
    // A new agency must already have a group of pipelines, as the deal cannot be placed without
    // one.
    const [group] = (await iris.get<PipelineGroup[]>('/pipeline-groups')).body;
    await made('/deals', {
      deal: { title: 'Casa', value: 100, interest: 'buy', contact_id: person.db_id, pipeline_group_id: group!.db_id },
    });
    const terms = { start_at: '2026-01-01', value: 2400 };
    const tenants = [{ ...person, type: 'person', payer: true }] as LeaseTenant[];
    // The lease combines the person and the home made above. fillLease completes the fields that
    // are not given here.
    await made('/leases', fillLease({ ...terms, end_at: '2028-06-30', tenants, property: { ...home, owners: [] } }));
    const payer = { ...person, payer: true } as Contract['contacts'][number];
    await made(
      '/contracts',
      fillContract({
        ...terms,
        contract_type: 'monthly_signature',
        monthly_value: 200,
        due_day: '5',
        description: 'Jardim',
        contacts: [payer],
      }),
    );
    await made('/financial/transactions', { transaction_type: 'income', value: 10, due_date: '2026-01-05' });
    const { revenue } = (await iris.get<FinancialCategoryList>('/financial/categories')).body;
    // The category for contract fees must be there from the start, without the founder adding it.
    expect(revenue['Receitas']!.map((line) => line.subcategory)).toContain('Mensalidade de contrato');
  },
);

it('offers who is invited a nickname of their name', async () => {
  // The e-mail says 'ana.luz' but the name says 'Ána Martins'. The suggestion goes by the name,
  // without accent and in small letters, and gets a 2 because 'ana.martins' is taken.
  const user = { profile: { email: 'ana.luz@correio.exemplo', firstname: 'Ána', lastname: 'Martins' } };
  await client.post('/users', { user });
  // The code of a password reset also serves as the token of an invitation.
  const { code } = server.services.accounts.startPasswordReset(user.profile.email);
  const { body } = await client.get(`/signup/invitation?token=${code}`);
  expect(body).toMatchObject({ profile: { nickname: 'ana.martins2' } });
});

it('takes an invitation once, and only with a nickname that is free', async () => {
  const { code: token } = server.services.accounts.startPasswordReset('marcos@kavori.local');
  // Each attempt uses the same token, so the answers show when it is used up.
  const accept = (nickname: string): ReturnType<TestClient['post']> =>
    client.post('/signup', {
      signup: { token, password: 'segredo', profile: { firstname: 'Marcos', lastname: 'Vidal', nickname } },
    });
  // A refused nickname must not use up the invitation: the next request still finds it, and the
  // second attempt succeeds.
  expect(await accept('ana.martins')).toMatchObject({ status: 409, body: { message: 'nickname-exists' } });
  expect((await client.get(`/signup/invitation?token=${token}`)).body).toMatchObject({ email: 'marcos@kavori.local' });
  expect(await accept('marcos.vidal')).toMatchObject({ status: 200, body: { database: 'serra-azul' } });
  // The same request as before now gives 410, since the accepted signup has spent the token.
  expect(await accept('marcos.vidal')).toMatchObject({ status: 410, body: { message: 'reset-expired' } });
  // Signing in with the new password shows that accepting the invitation has also set it.
  expect((await server.as('marcos', 'serra-azul', 'segredo').get('/user-profile')).status).toBe(200);
});
