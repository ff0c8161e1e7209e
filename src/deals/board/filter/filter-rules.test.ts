/*
 * Checks how the deal board picks a pipeline group, carries its criteria into another group, turns
 * them into the conditions of a saved filter and back, and lists the users to filter by. The cases
 * call plain functions with literal data, so no component or server is set up. The round trip ties
 * the two sides together: what mandatoryConditions writes, withSavedFilter must be able to read.
 */
import { fillDealFilter } from '../../deal-filter';
import { newDealProfileFilter } from '../../deal-profile-filter';
import { fillPipelineGroup } from '../../pipelines/pipeline';
import { inOtherGroup, NO_FILTER, pickGroup, profileQuery, withSavedFilter } from '../board-criteria';
import { conditionOn, mandatoryConditions, needsValue, withCondition } from './saved-filter-rules';
import { userChoices } from './user-choices';

// Group 3 is the default, so it's shown without a choice and also for key 9, which no group has.
// Key 2 exists and wins over the default.
it.each([
  [undefined, 3],
  [{ db_id: 2 }, 2],
  [{ db_id: 9 }, 3],
])('after the choice %o the board opens group %i', (chosen, shown) => {
  const groups = [{ db_id: 1 }, { db_id: 2 }, { db_id: 3, default: true }];
  expect(pickGroup(groups.map(fillPipelineGroup), chosen && fillPipelineGroup(chosen))?.db_id).toBe(shown);
});

it('keeps the conditions of a filter that another board has, too', () => {
  const filter = {
    ...NO_FILTER,
    deal_status: 'win',
    filter_id: '4',
    user_id: 'me',
    only_new_properties: true,
  } as const;
  const [homes, cards] = [fillPipelineGroup(), fillPipelineGroup({ pipeline_type: 'cards' })];
  // Only the saved filter is let go here; the other criteria, the deal type included, stay as they
  // were.
  expect(inOtherGroup({ ...filter, deal_type: 'rent' }, homes)).toEqual({
    ...filter,
    deal_type: 'rent',
    filter_id: '',
  });
  // On a cards board just the status and the user survive. The deal type and only_new_properties
  // fall back to the values of NO_FILTER.
  expect(inOtherGroup({ ...filter, deal_type: 'rent' }, cards)).toEqual({
    ...NO_FILTER,
    deal_status: 'win',
    user_id: 'me',
  });
});

// Each row has the board type, its user and status, the expected condition fields in order, and
// the criteria read back. Every row passes "rent", but only the default board writes a
// type_of_deal condition, so the third row gets "all" back. "my_cards" and "card_win" return as
// "me" and "win".
it.each([
  ['default', 'my_deals', 'lost', ['type_of_deal', 'users', 'others'], { user_id: 'me', deal_type: 'rent' }],
  ['cards', 'my_cards', 'card_win', ['users', 'others'], { user_id: 'me', deal_status: 'win' }],
  ['others', 'all_users', 'all', ['users', 'others'], { user_id: 'all', deal_type: 'all' }],
  ['others', 'without_user', 'all', ['users', 'others'], { user_id: 'without_user' }],
  ['others', 'bruno', 'stagnant', ['users', 'others'], { user_id: 'bruno', deal_status: 'stagnant' }],
])(
  'a filter saved on a board of type %s for %s gives its criteria back',
  (type, user_id, deal_status, fields, back) => {
    // Without this entry, the uid "bruno" would be saved as an empty value and couldn't come back.
    const known = [{ reference: 'bruno' }];
    const filters = mandatoryConditions({ deal_type: 'rent', user_id, deal_status }, type, known);
    expect(filters.map(({ field }) => field)).toEqual(fields);
    expect(withSavedFilter(NO_FILTER, fillDealFilter({ db_id: 4, filters }), 'me')).toMatchObject({
      ...back,
      filter_id: '4',
    });
  },
);

it('conditions have a value only if they need one', () => {
  const today = '2024-05-15';
  const date = conditionOn({ field: 'created_at', conditions: ['this_month'], value_type: 'date', values: [] }, today);
  // The empty value isn't a day, so changing the condition fills in today.
  const since = withCondition({ ...date, value: '' }, 'greater_equal', today);
  expect([needsValue(date), needsValue(since), since.value]).toEqual([false, true, today]);
  const one = { field: 'users', condition: 'define_user', value: 'bruno', value_type: 'user' };
  // The uid has to go with the old condition, or "without_user" would still carry "bruno".
  expect(withCondition(one, 'without_user', today)).toMatchObject({ value: '', value_type: 'all' });
});

it('sorts users by name without case, inactive ones last, and leaves out pending ones', () => {
  const users = [
    { fullname: 'Abel', active: false },
    { fullname: 'Carla', active: true },
    { fullname: 'bruno', active: true },
    { fullname: 'Ana', active: true, status: 'pending' },
  ];
  const choices = userChoices(users.map((user) => ({ ...user, uid: user.fullname })));
  // Active users have an empty type, so only Abel's name gets a suffix, although he comes first by
  // name.
  expect(choices.map(({ name, type }) => name + type)).toEqual(['bruno', 'Carla', 'Abelitem-inactive']);
});

it('sends dates only for stays', () => {
  const profile = { ...newDealProfileFilter(), vacation_rental_dates: { initial_date: '2026-01-02' } };
  expect(profileQuery({ ...profile, interest: 'buy' })).toEqual({ interest: 'buy' });
  expect(profileQuery({ ...profile, interest: 'vacation_rental' })).toMatchObject({
    initial_date: '2026-01-02T00:00:00.000Z',
  });
});
