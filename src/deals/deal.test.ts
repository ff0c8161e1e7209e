/*
 * Checks the functions that fill, convert and clean up deal records, and how a deal's code is put
 * together.
 */
import { fillDeal, settledDeal, withInterest } from './deal';
import { fillDealSearchProfile } from './deal-search-profile';
import { dealCode } from './inputs/deal-card';

it('clears the fields of other interests', () => {
  const deal = fillDeal({ value: 900_000, entry_value: 90_000, monthly_income: 20_000, vacation_start: '2026-03-01' });
  expect(deal).toMatchObject({ interest: 'buy', entry_value: 90_000, vacation_start: null });
  const rent = withInterest(deal, 'rent');
  expect([rent.entry_value, rent.monthly_income]).toEqual([null, null]);
  // Renting has set both fields to null, and buying again restores neither: the entry value
  // restarts at 0 through `?? 0`, the income stays null.
  expect(withInterest(rent, 'buy')).toMatchObject({ entry_value: 0, monthly_income: null });
});

it('removes deleted entries and marks after a save', () => {
  const profile = [fillDealSearchProfile(), { ...fillDealSearchProfile({ db_id: 3 }), action: 'DELETE' as const }];
  const after = settledDeal(fillDeal({ profile }));
  expect(after.profile).toHaveLength(1);
  expect(after.profile[0]).not.toHaveProperty('action');
});

// A number that already carries the initials isn't prefixed twice, and without initials no hyphen
// is left over.
it.each([
  ['VND', 12, 'VND-12'],
  ['VND', 'VND-12', 'VND-12'],
  ['2', 12, '2-12'],
  ['', 12, '12'],
])('with the initials %o and the number %o is called %s', (pipeline_group_key, code, name) =>
  expect(dealCode({ pipeline_group_key, code: code as string })).toBe(name),
);
