/*
 * Checks rules, invitations, sign-up, teams and hand-overs by sending requests to a server with
 * demo records. Ana administers the agency serra-azul, Bruno works there without that right, and
 * Diego belongs to another agency. Tests share the server and its records, so what one writes is
 * there for the next. Only the tests about Lia's address start a new server each time, and the
 * tests after them go on with the last one.
 */
import type { AgencyParameters } from '#core/agency/agency-parameters';
import type { UserEntry } from '#core/user/users.service';
import type { UserRules } from '#core/user/user-rules';
import type { UserTeam } from '#core/user/user-team';
import { contactRecords } from '#local/contacts/contact-records';
import type { NotificationListReply } from '#notifications/notification';
import { type GradedArea, offeredLevels } from '#users/access-rules';
import { registerHandOverStep, type HandOver } from './hand-over.ts';
import { rulePresets } from './rule-presets.ts';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';

/**
 * The clients belong to one server, so whoever replaces `server` must replace them too. `afterAll`
 * reads the variable at the end and so closes the latest server.
 */
let server: TestServer;
let ana: TestClient;
let bruno: TestClient;
beforeAll(async () => {
  server = await startTestServer();
  [ana, bruno] = [server.as('ana'), server.as('bruno')];
});
afterAll(() => server.close());

/**
 * Reduces a reply to its status and message, so that one comparison covers both. A refusal with
 * the right status but the wrong reason then fails.
 */
const message = async (
  answer: Promise<{ status: number; body: { message?: string } }>,
): Promise<[number, string | undefined]> => {
  const { status, body } = await answer;
  return [status, body.message];
};

it('lets administrators set the rules of others, and nobody those of the owner', async () => {
  // Kept as the reference for the comparison at the end of the test.
  const { body: rules } = await ana.get<UserRules>('/user/sofia-camargo/rules');
  expect(await message(bruno.get('/user/sofia-camargo/rules'))).toEqual([403, 'User has no permission']);
  expect((await bruno.post('/user/bruno-nakamura/rules', { rules: { admin: true } })).status).toBe(403);
  // The owner's rules are closed even to the owner, who is Ana herself here.
  expect(await message(ana.post('/user/ana-martins/rules', { rules }))).toEqual([
    403,
    'User is the agency administrator',
  ]);
  expect((await ana.post('/user/ana-martins?set-admin-or-active=true', { user: { active: false } })).status).toBe(403);

  // The administrator mark is stored in the account and read at each request, so Sofia can save a
  // team right after this, and no longer once the mark is withdrawn.
  await ana.post('/user/sofia-camargo/rules', { rules: { ...rules, admin: true, db_id: 4 } });
  expect((await server.as('sofia').post('/user-teams', { name: 'Plantão', users: [] })).status).toBe(200);
  await ana.post('/user/sofia-camargo/rules', { rules: { ...rules, admin: false } });
  // Equal to the first reply only if the rules survive both changes and Sofia was no administrator
  // before.
  expect((await ana.get('/user/sofia-camargo/rules')).body).toEqual(rules);
  expect((await server.as('sofia').post('/user-teams', { name: 'Outro', users: [] })).status).toBe(403);
});

it('offers profiles of such levels as the editor knows', () => {
  // Looks only at areas that hold several rules, and there only at levels beginning with "read". A
  // level that the editor doesn't offer fails under the name of its area and rule.
  for (const preset of Object.values(rulePresets))
    for (const [area, rules] of Object.entries(preset).filter(([, rule]) => typeof rule === 'object'))
      for (const [rule, level] of Object.entries(rules).filter(([, value]) => String(value).startsWith('read')))
        expect(offeredLevels(area as GradedArea, rule), `${area}.${rule}`).toContain(level);
});

it('invites a person by mail, again on request, and forgets who never came', async () => {
  // No name is given, so the entry is expected to show "nina", the part before the @.
  const user = { profile: { email: 'nina@correio.exemplo' }, deals_rotations_ids: [3] };
  const { uid } = (await ana.post<{ uid: string }>('/users', { user })).body;
  expect(await message(ana.post('/users', { user }))).toEqual([409, 'user_linked_in_database']);
  expect((await ana.get<UserEntry>(`/user/${uid}`)).body).toMatchObject({
    fullname: 'nina',
    status: 'pending',
    active: true,
    admin: false,
  });
  await ana.post(`/user/${uid}/invite`);
  const mails = server.services.db.all<{ data: string }>('SELECT data FROM mails').map((row) => row.data);
  // One mail comes from the invitation itself and one from the repeated request.
  expect(
    mails.filter((mail) => mail.includes('nina@correio.exemplo') && mail.includes('/#/initial-config/invitation/')),
  ).toHaveLength(2);
  // Only people who never came can be deleted. Bruno already works here.
  expect((await ana.delete('/user/bruno-nakamura')).status).toBe(409);
  // A contact managed by Nina shows what happens to her records: after the deletion it must belong
  // to Ana, the owner.
  const person = { firstname: 'Iara', manager: { id: uid } };
  const given = (await ana.post<{ db_id: number }>('/persons', { person })).body.db_id;
  expect((await ana.delete(`/user/${uid}`)).status).toBe(200);
  expect(contactRecords(server.services).get('serra-azul', given)).toMatchObject({ manager: 'ana-martins' });
  expect(server.services.accounts.byEmail('nina@correio.exemplo')).toBeUndefined();
  // The same request gave 409 while Nina's entry existed, so a 200 shows that nothing of it blocks
  // the address.
  expect((await ana.post('/users', { user })).status).toBe(200);
});

describe('an address whose user works in no agency', () => {
  const LIA = 'lia@correio.exemplo';
  const user = { profile: { email: LIA, fullname: 'Lia' } };
  const ELSEWHERE = [409, 'user_linked_another_database'];
  let diego: TestClient;
  let uid: string;
  // Reads the newest mail, so call it right after the request that sends the invitation. The check
  // for the address catches a mail to somebody else.
  const invitation = (): string => {
    const { data } = server.services.db.one<{ data: string }>('SELECT data FROM mails ORDER BY id DESC LIMIT 1')!;
    expect(data).toContain(LIA);
    return /invitation\/([\w-]+)/.exec(data)![1]!;
  };
  // The route is public and the token alone decides whose account it is, so it doesn't matter that
  // Ana's client sends it.
  const accept = (token: string): ReturnType<typeof message> =>
    message(ana.post('/signup', { signup: { token, password: 'segredo', profile: {} } }));
  // Leaves out `userAlreadyHasAccount`, so this asks for a new account under Lia's address. Her
  // names lead to the database "lia-reis".
  const signUp = (password: string): ReturnType<typeof message> => {
    const signup = { email: LIA, password, profile: { firstname: 'Lia', lastname: 'Reis' } };
    return message(ana.post('/signup', { signup, initial_config: { account_type: 'estate_agent' } }));
  };
  const activate = (active: boolean): ReturnType<typeof message> =>
    message(ana.post(`/user/${uid}?set-admin-or-active=true`, { user: { active } }));
  const exists = async (): Promise<unknown> => (await ana.get(`/user/emailvalid/exists?email=${LIA}`)).body;

  // Each test changes who holds the address, so each needs new records. `uid` is the account that
  // Ana's agency has just invited, and its mail is the newest at the start of every test.
  beforeEach(async () => {
    await server.close();
    server = await startTestServer();
    [ana, bruno, diego] = [server.as('ana'), server.as('bruno'), server.as('diego', 'vale-grande')];
    uid = (await ana.post<{ uid: string }>('/users', { user })).body.uid;
  });

  it('can be invited by several agencies, until one invitation is accepted', async () => {
    const first = invitation();
    const theirs = (await diego.post<{ uid: string }>('/users', { user })).body.uid;
    const second = invitation();
    // Until somebody accepts, each agency has its own account for the same address, and the
    // address counts as free.
    expect(theirs).not.toBe(uid);
    expect(await exists()).toEqual({ exists: false });
    expect((await ana.get(`/signup/invitation?token=${first}`)).body).toMatchObject({ email: LIA });
    expect((await accept(first))[0]).toBe(200);
    expect((await server.as(LIA, 'serra-azul', 'segredo').get('/user-profile')).body).toMatchObject({ uid });
    expect(await exists()).toEqual({ exists: true });
    // `invitedUser` refuses with "resetExpired", which reaches the client as "reset-expired".
    expect(await accept(second)).toEqual([410, 'reset-expired']);
    expect(await message(diego.post(`/user/${theirs}/invite`))).toEqual(ELSEWHERE);
    // The agency that came too late can still remove its pending entry, but can't invite the
    // address again.
    expect((await diego.delete(`/user/${theirs}`)).status).toBe(200);
    expect(await message(diego.post('/users', { user }))).toEqual(ELSEWHERE);
    expect((await signUp('outrasenha'))[0]).toBe(409);
  });

  it('can open an agency, without access to the earlier account', async () => {
    await accept(invitation());
    const before = server.as(LIA, 'serra-azul', 'segredo');
    expect((await before.get('/user-profile')).status).toBe(200);
    // Serra-azul is Lia's only agency, so deactivating her there releases the address.
    await activate(false);
    expect(await exists()).toEqual({ exists: false });
    expect((await signUp('outrasenha'))[0]).toBe(200);
    const lia = server.as(LIA, 'lia-reis', 'outrasenha');
    expect((await lia.get<UserEntry>('/user-profile')).body.uid).not.toBe(uid);
    // The new password leads to the new account, which has no entry in serra-azul, hence 403 and
    // not the earlier profile.
    expect((await server.as(LIA, 'serra-azul', 'outrasenha').get('/user-profile')).status).toBe(403);
    // Neither agency can take her sign-in away.
    expect(await activate(true)).toEqual(ELSEWHERE);
    // Differs from `ELSEWHERE` because the earlier, inactive account still belongs to Ana's
    // agency.
    expect(await message(ana.post('/users', { user }))).toEqual([409, 'user_linked_in_database']);
    expect((await lia.get('/user-profile')).status).toBe(200);
  });

  it('returns to the first agency with the earlier account', async () => {
    await accept(invitation());
    await activate(false);
    await diego.post('/users', { user });
    const theirs = invitation();
    // An invitation that nobody has accepted doesn't hold the address, so the earlier account gets
    // it back with its old password, and Diego's invitation expires.
    expect((await activate(true))[0]).toBe(200);
    expect((await server.as(LIA, 'serra-azul', 'segredo').get('/user-profile')).body).toMatchObject({ uid });
    expect(await accept(theirs)).toEqual([410, 'reset-expired']);
  });
});

it('keeps the members of a team that were not taken out', async () => {
  // Only "DELETE" has a meaning for the route. "CREATE" and a missing action both add the user.
  const users = [
    { db_id: 'sofia-camargo', action: 'CREATE' },
    { db_id: 'bruno-nakamura', action: 'DELETE' },
    { db_id: 'thiago-barreto' },
  ];
  const { body: team } = await ana.post<UserTeam>('/user-teams', { name: 'Lançamentos', users });
  expect(team.users.map((user) => user.name)).toEqual(['Sofia Camargo', 'Thiago Barreto']);
  expect((await bruno.get<UserTeam[]>('/user-teams')).body).toContainEqual(team);
  // Sofia is removed, Diego is dropped as a stranger to the agency, and Thiago stays because the
  // stored members are merged in.
  const change = { ...team, users: [{ db_id: 'sofia-camargo', action: 'DELETE' }, { db_id: 'diego-vale' }] };
  // Thiago isn't marked as removed. Users of other agencies can't join.
  const { body: changed } = await ana.post<UserTeam>('/user-teams', change);
  expect(changed.users.map((user) => user.name)).toEqual(['Thiago Barreto']);
  // An unknown id must not create a team.
  expect((await ana.post('/user-teams', { ...team, db_id: '999' })).status).toBe(404);
});

it("hands a user's records over area by area", async () => {
  const seen: HandOver[] = [];
  // `push` returns the new length, 1, so the step reports 5. Finding 5 under "test" in the reply
  // shows that the step's own count is passed on.
  registerHandOverStep(server.services, 'test', (change) => seen.push(change) + 4);
  const transfer = { user_from: 'bruno-nakamura', user_to: 'sofia-camargo', migration_type: true };
  expect((await ana.post('/user/migration-data', transfer)).body).toMatchObject({ moved: { test: 5 } });
  expect(seen).toEqual([{ database: 'serra-azul', from: 'bruno-nakamura', to: 'sofia-camargo', everything: true }]);
  // The three refusals differ: Bruno may not transfer at all, Carla is inactive, and Diego isn't
  // found in this agency.
  expect((await bruno.post('/user/migration-data', transfer)).status).toBe(403);
  expect(await message(ana.post('/user/migration-data', { ...transfer, user_to: 'carla-siqueira' }))).toEqual([
    400,
    'User is inactive',
  ]);
  expect((await ana.post('/user/migration-data', { ...transfer, user_to: 'diego-vale' })).status).toBe(404);
});

it("tells of a transfer in the user's language, else in that of the agency", async () => {
  const { documents } = server.services;
  const { real_estate_data } = documents.get<AgencyParameters>('parameters', 'serra-azul')!;
  const regional_settings = { language: 'en-US', currency: 'BRL', country: 'Brasil' };
  // The other fields of `real_estate_data` are copied along, because the update gets the whole
  // object.
  documents.update('parameters', 'serra-azul', { real_estate_data: { ...real_estate_data, regional_settings } });
  // Sofia takes part in both transfers, once giving and once receiving, so the first entry in her
  // list is about the latest one.
  const told = async (user_from: string, user_to: string): Promise<string | undefined> => {
    await ana.post('/user/migration-data', { user_from, user_to });
    const { notifications } = (await server.as('sofia').get<NotificationListReply>('/notifications')).body;
    return notifications[0]!.description;
  };
  // Sofia's profile names no language yet, so the agency's en-US applies. Once the profile says
  // pt-BR, that wins although the agency's setting is unchanged.
  expect(await told('sofia-camargo', 'rafael-antunes')).toMatch(/ contacts?\b/);
  documents.update('usersProfile', 'sofia-camargo', { regional_settings: { language: 'pt-BR', local: 'pt-BR' } });
  expect(await told('rafael-antunes', 'sofia-camargo')).toMatch(/ contatos?\b/);
});

it('opens a new agency for a new person, and for a known one only with the password', async () => {
  const sign = (
    signup: object,
    account_type = 'estate_agent',
  ): Promise<{ status: number; body: { database: string } }> =>
    ana.post('/signup', { signup, initial_config: { account_type, amount_people: 'only_me' } });
  // The capital letter is deliberate: the sign-in below uses the address in lower case and must
  // find the same account.
  const profile = { email: 'Vera@correio.exemplo', firstname: 'Vera', lastname: 'Lúcia' };
  const { body } = await sign({ profile, password: 'segredo' });
  expect(body.database).toBe('vera-lucia');
  const vera = server.as('vera@correio.exemplo', 'vera-lucia', 'segredo');
  // Lists and rights must be there from the start: media sources exist, and Vera may save the
  // parameters as an administrator.
  expect((await vera.get<object[]>('/media-sources')).body).not.toHaveLength(0);
  expect((await vera.post('/parameters', { codes: [] })).status).toBe(200);

  expect((await sign({ profile, password: 'segredo' })).status).toBe(409);
  expect((await sign({ profile, password: 'errado', userAlreadyHasAccount: true })).status).toBe(401);
  // The second agency takes its name from the stored profile, and since "vera-lucia" is taken, it
  // gets the number 2.
  expect((await sign({ profile, password: 'segredo', userAlreadyHasAccount: true }, 'saas')).body.database).toBe(
    'vera-lucia-2',
  );
  expect((await sign({ profile, password: 'segredo' }, 'none')).status).toBe(400);
});
