/*
 * Tests the rules behind the users screens without rendering a component: menu items, filtering,
 * site addresses, team merging, profile changes and the check for free values. Tables of cases
 * cover the simple functions, with the expected result written as one short string where order
 * matters. The last group replaces the lookup with an observable it controls, so that failures and
 * late answers can be produced at will.
 */
import { Subject, throwError } from 'rxjs';
import type { UserProfile } from '#core/user/user-profile';
import { teamOver } from '#core/user/user-team';
import type { UserEntry } from '#core/user/users.service';
import { applyFilter, menuItems } from './list/user-rows';
import { FreeCheck } from './profile-form/free-check';
import { profileChanges, toDraft } from './profile-form/profile-draft';
import { siteAddress } from '#core/utils/site-address';
import { UserFilter } from './user-enums';

// Parentheses mark an item that is shown but disabled. A pending user can't remove themselves, and
// an online one isn't offered `inactivate` for their own account.
it.each([
  [true, 'pending', 'other', 'resend_invite access_permissions remove'],
  [true, 'pending', 'me', 'resend_invite access_permissions (remove)'],
  [true, 'online', 'other', 'inactivate access_permissions'],
  [true, 'online', 'me', 'access_permissions'],
  [false, 'pending', 'other', 'reactivate remove'],
  [false, 'offline', 'other', 'reactivate'],
])('offers for a user who is active: %s, %s, %s', (active, status, uid, offered) => {
  const items = menuItems({ active, status, uid }, 'me');
  expect(items.map(({ name, enabled }) => (enabled ? name : `(${name})`)).join(' ')).toBe(offered);
});

// The text ignores case and accents, may match the function, and its words may come in any order.
// The last row finds nobody because Carla is inactive: filter and text must both match.
it.each([
  [UserFilter.actives, '', 'a'],
  [UserFilter.inactives, '', 'b'],
  [UserFilter.all, 'CORRET', 'ab'],
  [UserFilter.all, 'prado leticia', 'a'],
  [UserFilter.actives, 'carla@', ''],
])('finds users by filter %s and "%s"', (filter, text, found) => {
  const users = [
    { uid: 'a', fullname: 'Letícia Prado', email: 'le@casa.com', function: 'Corretora', active: true },
    { uid: 'b', fullname: 'Carla Lima', email: 'carla@casa.com', function: 'Corretora', active: false },
  ] as UserEntry[];
  expect(
    applyFilter(users, filter, text)
      .map(({ uid }) => uid)
      .join(''),
  ).toBe(found);
});

it.each([
  ['casa.com', 'http://casa.com'],
  [' HTTPS://casa.com', 'HTTPS://casa.com'],
  ['javascript:alert(1)', 'http://javascript:alert(1)'],
])('makes a web address of the site %s', (site, address) => expect(siteAddress(site)).toBe(address));

it('does not add members again whom a colleague has removed', () => {
  const [ana, bia, caio] = ['ana', 'bia', 'caio'].map((db_id) => ({ db_id }));
  const before = { db_id: '1', name: 'Vendas', users: [ana!, bia!] };
  const added = { ...caio!, action: 'CREATE' } as const;
  const now = { ...before, name: 'Plantão', users: [ana!] };
  // Bia was in the team when it was opened and is gone from the stored one, so she stays out. Caio
  // is new in the edit and is added. The name follows the stored team because the edit didn't
  // touch it.
  expect(teamOver({ ...before, users: [...before.users, added] }, before, now)).toEqual({
    ...now,
    users: [ana, added],
  });
});

it('sends of a profile only what was edited, and never a password', () => {
  const profile = { uid: 'a', fullname: 'Ana de Sá', email: 'ana@casa.com' } as UserProfile;
  const original = toDraft(profile, { language: 'pt-BR', local: 'pt-BR' });
  // None of these counts as an edit: the account is blank, the email differs only by outer spaces,
  // and the password is left out of the profile changes.
  const emptyRows = { social_networks: [{ name: 'X', account: ' ' }], email: ' ana@casa.com ', newPassword: 'segredo' };
  expect(profileChanges({ ...original, ...emptyRows }, original)).toEqual({});
  // A changed first name also rebuilds `fullname` from the trimmed "Anna" and the untouched rest,
  // "de Sá".
  expect(profileChanges({ ...original, firstname: 'Anna ' }, original)).toEqual({
    firstname: 'Anna',
    fullname: 'Anna de Sá',
  });
});

describe('whether a value is free', () => {
  const [words, own] = [
    { taken: 'taken', unknown: 'unknown' },
    { uid: 'me', value: 'mine' },
  ];

  // The lookup failing with `user_not_found` means that nobody has the value, so there is no
  // fault. Another failure leaves the question open.
  it.each([
    ['user_not_found', undefined],
    ['no-connection', 'unknown'],
  ])('after the answer %s', async (message, fault) => {
    const check = new FreeCheck(() => throwError(() => new Error(message)), words);
    await check.check('new', own);
    expect(check.errorOf('new')?.message).toBe(fault);
  });

  it("isn't decided by a late answer about another", async () => {
    const answer = new Subject<{ uid: string }>();
    const check = new FreeCheck(() => answer, words);
    // Not awaited, since the subject has yet to answer. The trailing space is dropped: the result
    // is read below as "old".
    const asked = check.check('old ', own);
    // One's own value must resolve without the lookup, or this line would wait forever for the
    // subject.
    await check.check('mine', own);
    answer.next({ uid: 'other' });
    await asked;
    expect([check.errorOf('old')?.message, check.errorOf('mine'), check.busy()]).toEqual(['taken', undefined, false]);
  });
});
