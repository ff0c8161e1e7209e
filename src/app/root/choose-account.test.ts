/*
 * Checks which agency is opened for a given profile and device choice, and how agencies are named
 * and sorted. The small builders fill in the required fields, so each case shows just what matters
 * to it.
 */
import type { AgencyAccount, UserProfile } from '#core/user/user-profile';
import { accountName, activeAccounts, chooseAccount } from './choose-account';

const account = (database: string, active = true): AgencyAccount => ({
  database,
  name: database.toUpperCase(),
  active,
  admin: false,
});
const profile = (accounts: AgencyAccount[], x_current_database?: string): UserProfile => ({
  uid: 'u',
  email: '',
  fullname: '',
  database: 'a',
  databases: [],
  databases_config: accounts,
  ...(x_current_database && { x_current_database }),
});

describe('the agency to open', () => {
  // The order is deliberately not alphabetical: `chooseAccount` falls back to the first in stored
  // order, "b", whereas `activeAccounts` sorts by name and puts "A" first.
  const two = [account('b'), account('a')];
  it.each([
    ['the one chosen on this device', profile(two, 'b'), 'a', 'a'],
    ['the one last chosen anywhere', profile(two, 'a'), undefined, 'a'],
    ['the first, where none was chosen', profile(two), undefined, 'b'],
    [
      'the first active one, where the chosen is inactive',
      profile([account('c', false), account('b'), account('a')], 'c'),
      'c',
      'b',
    ],
    ['none, where none is active', profile([account('a', false)], 'a'), 'a', undefined],
  ])('is %s', (_, user, here, expected) => {
    expect(chooseAccount(user, here)?.database).toBe(expected);
  });

  it('is named by its database where it has no name', () => {
    // An empty name is falsy, so `accountName` moves on to the database.
    const unnamed = { ...account('x'), name: '' };
    expect(accountName(unnamed)).toBe('x');
    expect(activeAccounts(profile([account('b'), account('c', false), account('a')])).map(accountName)).toEqual([
      'A',
      'B',
    ]);
  });
});
