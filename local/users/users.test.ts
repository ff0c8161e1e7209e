import type { UserEntry } from '#core/user/users.service';
import type { UserRules } from '#core/user/user-rules';
import type { UserTeam } from '#core/user/user-team';
import { contactRecords } from '#local/contacts/contact-records';
import { type GradedArea, offeredLevels } from '#users/access-rules';
import { handsOver, type HandOver } from './hand-over.ts';
import { rulePresets } from './rule-presets.ts';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';

let server: TestServer;
let ana: TestClient;
let bruno: TestClient;
beforeAll(async () => {
  server = await startTestServer();
  [ana, bruno] = [server.as('ana'), server.as('bruno')];
});
afterAll(() => server.close());

const message = async (
  answer: Promise<{ status: number; body: { message?: string } }>,
): Promise<[number, string | undefined]> => {
  const { status, body } = await answer;
  return [status, body.message];
};

it('lets administrators set the rules of others, and nobody those of the owner', async () => {
  const { body: rules } = await ana.get<UserRules>('/user/sofia-camargo/rules');
  expect(await message(bruno.get('/user/sofia-camargo/rules'))).toEqual([403, 'User has no permission']);
  expect((await bruno.post('/user/bruno-nakamura/rules', { rules: { admin: true } })).status).toBe(403);
  expect(await message(ana.post('/user/ana-martins/rules', { rules }))).toEqual([
    403,
    'User is the agency administrator',
  ]);
  expect((await ana.post('/user/ana-martins?set-admin-or-active=true', { user: { active: false } })).status).toBe(403);

  await ana.post('/user/sofia-camargo/rules', { rules: { ...rules, admin: true, db_id: 4 } });
  expect((await server.as('sofia').post('/user-teams', { name: 'Plantão', users: [] })).status).toBe(200);
  await ana.post('/user/sofia-camargo/rules', { rules: { ...rules, admin: false } });
  expect((await ana.get('/user/sofia-camargo/rules')).body).toEqual(rules);
  expect((await server.as('sofia').post('/user-teams', { name: 'Outro', users: [] })).status).toBe(403);
});

it('offers profiles of such levels as the editor knows', () => {
  for (const preset of Object.values(rulePresets))
    for (const [area, rules] of Object.entries(preset).filter(([, rule]) => typeof rule === 'object'))
      for (const [rule, level] of Object.entries(rules).filter(([, value]) => String(value).startsWith('read')))
        expect(offeredLevels(area as GradedArea, rule), `${area}.${rule}`).toContain(level);
});

it('invites a person by mail, again on request, and forgets who never came', async () => {
  const user = { profile: { email: 'nina@correio.exemplo' }, deals_rotations_ids: [3] };
  const { uid } = (await ana.post<{ uid: string }>('/users', { user })).body;
  expect(await message(ana.post('/users', { user }))).toEqual([409, 'user_linked_in_database']);
  expect(await message(server.as('diego', 'vale-grande').post('/users', { user }))).toEqual([
    409,
    'user_linked_another_database',
  ]);
  expect((await ana.get<UserEntry>(`/user/${uid}`)).body).toMatchObject({
    fullname: 'nina',
    status: 'pending',
    active: true,
    admin: false,
  });
  await ana.post(`/user/${uid}/invite`);
  const mails = server.services.db.all<{ data: string }>('SELECT data FROM mails').map((row) => row.data);
  expect(
    mails.filter((mail) => mail.includes('nina@correio.exemplo') && mail.includes('/#/initial-config/invitation/')),
  ).toHaveLength(2);
  expect((await ana.delete('/user/bruno-nakamura')).status).toBe(409);
  const person = { firstname: 'Iara', manager: { id: uid } };
  const given = (await ana.post<{ db_id: number }>('/persons', { person })).body.db_id;
  expect((await ana.delete(`/user/${uid}`)).status).toBe(200);
  expect(contactRecords(server.services).get('serra-azul', given)).toMatchObject({ manager: 'ana-martins' });
  expect(server.services.accounts.byEmail('nina@correio.exemplo')).toBeUndefined();
  expect((await ana.post('/users', { user })).status).toBe(200);
});

it('keeps the members of a team that were not taken out', async () => {
  const users = [
    { db_id: 'sofia-camargo', action: 'CREATE' },
    { db_id: 'bruno-nakamura', action: 'DELETE' },
    { db_id: 'thiago-barreto' },
  ];
  const { body: team } = await ana.post<UserTeam>('/user-teams', { name: 'Lançamentos', users });
  expect(team.users.map((user) => user.name)).toEqual(['Sofia Camargo', 'Thiago Barreto']);
  expect((await bruno.get<UserTeam[]>('/user-teams')).body).toContainEqual(team);
  const change = { ...team, users: [{ db_id: 'sofia-camargo', action: 'DELETE' }, { db_id: 'diego-vale' }] };
  // Thiago isn't marked as removed. Users of other agencies can't join.
  const { body: changed } = await ana.post<UserTeam>('/user-teams', change);
  expect(changed.users.map((user) => user.name)).toEqual(['Thiago Barreto']);
  expect((await ana.post('/user-teams', { ...team, db_id: '999' })).status).toBe(404);
});

it("hands a user's records over area by area", async () => {
  const seen: HandOver[] = [];
  handsOver(server.services, 'test', (change) => seen.push(change) + 4);
  const transfer = { user_from: 'bruno-nakamura', user_to: 'sofia-camargo', migration_type: true };
  expect((await ana.post('/user/migration-data', transfer)).body).toMatchObject({ moved: { test: 5 } });
  expect(seen).toEqual([{ database: 'serra-azul', from: 'bruno-nakamura', to: 'sofia-camargo', everything: true }]);
  expect((await bruno.post('/user/migration-data', transfer)).status).toBe(403);
  expect(await message(ana.post('/user/migration-data', { ...transfer, user_to: 'carla-siqueira' }))).toEqual([
    400,
    'User is inactive',
  ]);
  expect((await ana.post('/user/migration-data', { ...transfer, user_to: 'diego-vale' })).status).toBe(404);
});

it('opens a new agency for a new person, and for a known one only with the password', async () => {
  const sign = (
    signup: object,
    account_type = 'estate_agent',
  ): Promise<{ status: number; body: { database: string } }> =>
    ana.post('/signup', { signup, initial_config: { account_type, amount_people: 'only_me' } });
  const profile = { email: 'Vera@correio.exemplo', firstname: 'Vera', lastname: 'Lúcia' };
  const { body } = await sign({ profile, password: 'segredo' });
  expect(body.database).toBe('vera-lucia');
  const vera = server.as('vera@correio.exemplo', 'vera-lucia', 'segredo');
  expect((await vera.get<object[]>('/media-sources')).body).not.toHaveLength(0);
  expect((await vera.post('/parameters', { codes: [] })).status).toBe(200);

  expect((await sign({ profile, password: 'segredo' })).status).toBe(409);
  expect((await sign({ profile, password: 'errado', userAlreadyHasAccount: true })).status).toBe(401);
  expect((await sign({ profile, password: 'segredo', userAlreadyHasAccount: true }, 'saas')).body.database).toBe(
    'vera-lucia-2',
  );
  expect((await sign({ profile, password: 'segredo' }, 'none')).status).toBe(400);
});
