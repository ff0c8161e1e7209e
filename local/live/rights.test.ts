/*
 * Checks who may read and write user records, calling the rights directly on an in-memory database
 * without a server. The users joined at the top are shared by both tables, and no test changes
 * them.
 */
import type { UserProfile } from '#core/user/user-profile';
import { Database } from '#local/store/database';
import { type Data, Documents } from './documents.ts';
import { rightsOn } from './rights.ts';

const db = new Database(':memory:');
const documents = new Documents(db);
const directory = { db, documents };
/**
 * The agency stays in `databases` even when `active` is false, so that carla differs from the
 * others only in that flag.
 */
const join = (uid: string, agency: string, active = true): void => {
  const profile = {
    uid,
    fullname: uid,
    email: `${uid}@x.exemplo`,
    databases: [agency],
    databases_config: [{ database: agency, name: '', active, admin: false }],
  };
  documents.set('usersProfile', uid, profile satisfies Partial<UserProfile>);
};
join('ana', 'serra');
join('bruno', 'serra');
join('carla', 'serra', false);
join('diego', 'vale');
// Taken here so that bruno's attempt at `Aninha` below shows that case makes no difference.
documents.update('usersProfile', 'ana', { nickname: 'aninha' });

it.each([
  ['ana', 'bruno', true],
  ['ana', 'carla', true],
  ['carla', 'ana', false],
  ['carla', 'carla', true],
  ['diego', 'ana', false],
])('shows %s the profile of %s: %s', (reader, uid, may) => {
  const account = { uid: reader, email: '' };
  // Both collections must give the same answer for the same pair of users.
  for (const collection of ['users', 'usersProfile'])
    expect(!!rightsOn(collection)!.read(account, uid, {}, directory)).toBe(may);
});

it.each([
  [{ nickname: 'bru' }, true],
  [{ nickname: 'Aninha' }, false],
  [{ uid: 'ana' }, false],
  [{ email: 'ana@x.exemplo' }, false],
  [{ databases: ['vale'] }, false],
  [{ databases_config: [{ database: 'serra', name: '', active: true, admin: true }] }, false],
])('lets users change %o in their own record: %s', (changes, may) => {
  const before = documents.get<Data>('usersProfile', 'bruno')!;
  expect(
    rightsOn('usersProfile')!.write({ uid: 'bruno', email: '' }, 'bruno', before, { ...before, ...changes }, directory),
  ).toBe(may);
  // Even changes that bruno may make himself are refused when ana sends them.
  expect(
    rightsOn('usersProfile')!.write({ uid: 'ana', email: '' }, 'bruno', before, { ...before, ...changes }, directory),
  ).toBe(false);
});
