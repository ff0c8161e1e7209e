/*
 * Tests changes to a user's own or another's account, the right to upload files, and the list of a
 * user's properties. One server is shared, and its demo accounts are first altered so that there
 * is a second administrator and a user with two agencies. Refused changes are compared with the
 * stored profile from before, so a partly saved change would show up.
 */
import type { UserProfile } from '#core/user/user-profile';
import { startTestServer, type TestServer } from '#local/test-client';
import { mayUpload } from './profiles.ts';
import { changeAccount } from './user-records.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
  // Make Thiago an administrator, and let Rafael work for a second agency.
  changeAccount(server.services, stored('thiago-barreto'), 'serra-azul', { admin: true });
  // With this entry Rafael's databases_config has two agencies, which is what makes changeProfile
  // refuse a new e-mail address set by somebody else.
  const elsewhere = { database: 'vale-grande', name: 'Vale', active: true, admin: true };
  const databases_config = [...stored('rafael-antunes').databases_config, elsewhere];
  server.services.documents.update('usersProfile', 'rafael-antunes', { databases_config });
});
afterAll(() => server.close());

/**
 * Reads the stored profile anew on each call. It may be used in beforeAll above, since that
 * callback runs after the whole module has been evaluated.
 */
const stored = (uid: string): UserProfile => server.services.documents.get<UserProfile>('usersProfile', uid)!;
/**
 * The demo accounts sign in with 'x'. The default new password is long enough to be accepted,
 * while the five letters of 'curta' are refused as weak.
 */
const passwords = (password: string, newPassword = 'segredo'): object => ({ user_password: { password, newPassword } });

it.each<[who: string, uid: string, body: { user?: object }, status: number, message: string]>([
  ['bruno', 'bruno-nakamura', { user: { nickname: 'Diego.Vale' } }, 409, 'nickname-exists'],
  ['bruno', 'bruno-nakamura', { user: { email: 'DIEGO@kavori.local' }, ...passwords('x') }, 409, 'email-exists'],
  ['bruno', 'bruno-nakamura', passwords('wrong'), 403, 'wrong-password'],
  ['bruno', 'bruno-nakamura', passwords('x', 'curta'), 400, 'weak-password'],
  ['bruno', 'sofia-camargo', {}, 403, 'User has no permission'],
  ['ana', 'bruno-nakamura', passwords('x'), 403, 'User has no permission'],
  ['thiago', 'ana-martins', { user: { email: 'meu@casa.com' } }, 403, 'User is the agency administrator'],
  ['ana', 'rafael-antunes', { user: { email: 'meu@casa.com' } }, 403, 'user_linked_another_database'],
])('refuses %s a change of %s, and stores none of it: %j', async (who, uid, body, status, message) => {
  const before = stored(uid);
  // Adds a harmless field to each request. If the change were not all or nothing, 'Novo' would be
  // stored in spite of the refusal.
  const answer = await server.as(who).post(`/user/${uid}`, { ...body, user: { ...body.user, about: 'Novo' } });
  expect([answer.status, answer.body]).toMatchObject([status, { message }]);
  expect(stored(uid)).toEqual(before);
  // Signing in with the old address and password shows that the account, which is kept apart from
  // the profile, is unchanged too.
  expect(server.services.accounts.signIn(before.email, 'x').uid).toBe(uid);
});

it('moves the sign-in with the e-mail, and ends the codes that went to the old one', async () => {
  const { accounts } = server.services;
  // The code is requested before the move, so it belongs to the old address and must stop working
  // with it.
  const { code } = accounts.startPasswordReset('sofia@kavori.local');
  await server.as('sofia').post('/user/sofia-camargo', { user: { email: ' Sofia@Casa.com' }, ...passwords('x') });
  expect(stored('sofia-camargo').email).toBe('sofia@casa.com');
  // Both changes came in one request. changeProfile sets the password under the old address first
  // and moves the address afterwards.
  expect(accounts.signIn('sofia@casa.com', 'segredo').uid).toBe('sofia-camargo');
  expect(() => accounts.resetOwner(code)).toThrow();
});

// The last place begins with Bruno's own folder, so only the check for '..' keeps him out of
// Ana's. Ana may replace Bruno's photo as his administrator, but has no access to his chat folder.
it.each([
  ['bruno-nakamura', 'users/bruno-nakamura/chat/a.pdf', true],
  ['ana-martins', 'users/bruno-nakamura/profile-photo', true],
  ['ana-martins', 'users/bruno-nakamura/chat/a.pdf', false],
  ['ana-martins', 'users/diego-vale/profile-photo', false],
  ['bruno-nakamura', 'users/ana-martins/profile-photo', false],
  ['bruno-nakamura', 'users/bruno-nakamura/../ana-martins/profile-photo', false],
])('lets %s upload to %s: %s', (uid, place, may) => expect(mayUpload(server.services, uid, place)).toBe(may));

it("lists a user's properties within the agency alone", async () => {
  interface Listed {
    count: number;
  }
  const own = await server.as('bruno').get<Listed>('/properties?smart_list=my_properties');
  // Without this check, the comparison below would also pass with two empty lists.
  expect(own.body.count).toBeGreaterThan(0);
  expect((await server.as('ana').get<Listed>('/user/bruno-nakamura/properties')).body.count).toBe(own.body.count);
  expect((await server.as('ana').get('/user/diego-vale/properties')).status).toBe(404);
});
