/*
 * Checks the rules that restore a stored property search and keep its fields consistent when one
 * of them changes. The rules are pure functions, so each case passes in a small partial search and
 * compares the result. One case goes on through `prepareSearchQuery`, to cover how a restored
 * neighborhood ends up in the query.
 */
import { newPropertySearch, prepareSearchQuery } from '../../property-search';
import { restoredSearch, withFinality, withinSmartList, withStay } from './filter-rules';

/**
 * Serves only for comparison, so that the expectations follow the defaults of a new search without
 * repeating them.
 */
const fresh = newPropertySearch();

describe('a stored search', () => {
  it.each([null, 'text', 7, { fields: 'none', neighborhoods: {}, link: {}, search_value: '', smart_list: 'pending' }])(
    'says nothing when it is %j',
    (stored) => expect(restoredSearch(stored)).toEqual(fresh),
  );

  it('restores all of its fields, also empty ones', () => {
    // Empty values are dropped only at the top level of a stored search. Those inside `fields` are
    // merged as they are, so the empty status replaces the default.
    const { interest, fields } = restoredSearch({ interest: 'rent', fields: { status: '', garage: 7 } });
    expect([interest, fields]).toEqual(['rent', { ...fresh.fields, status: '', garage: 7 }]);
  });

  it("turns the search bar's neighborhood into one of the filter's", () => {
    // Splitting at the comma leaves the city as " Santos", with a space; the query must have it
    // without.
    const search = restoredSearch({ search_field: 'neighborhood', search_value: 'Centro, Santos' });
    expect(prepareSearchQuery(search)).toMatchObject({
      search_field: '',
      search_value: '',
      fields: { neighborhood: ['Centro'], city: ['Santos'] },
    });
  });
});

it.each([
  ['pending', 'pending', 'available'],
  ['pendings', undefined, 'rented'],
])('the smart list %s is carried as %s, with the status %s', (key, carried, status) => {
  // Starts within another list and with the status "rented". A known key replaces both, while an
  // unknown one such as "pendings" removes the old list and leaves the status alone.
  const search = withinSmartList({ smart_list: 'inactives', fields: { status: 'rented' } }, key);
  expect([search.smart_list, search.fields?.status]).toEqual([carried, status]);
});

it.each([
  ['rural', { finality: 'rural', measure_type: 'Ha' }],
  ['commercial', { finality: 'commercial', measure_type: 'M²' }],
  [undefined, { measure_type: 'M²' }],
])('the finality %s resets the fields that depend on it', (finality, fields) => {
  // "Ha" is already set here: `withFinality` keeps the unit for "rural" and sets "M²" for
  // everything else.
  const before = {
    fields: { finality: 'rural', measure_type: 'Ha', property_type: ['Sítio'] },
    features: { Outros: [] },
  };
  expect(withFinality(before, finality)).toEqual({ fields, features: {} });
});

it.each([
  ['initial_date', '03-10', { initial_date: '03-10', final_date: '03-10' }],
  ['initial_date', '03-04', { initial_date: '03-04', final_date: '03-05' }],
  ['final_date', '03-01', { initial_date: '03-01', final_date: '03-01' }],
  ['final_date', undefined, {}],
] as const)('nobody leaves before they arrive: %s %s', (end, date, dates) => {
  // An arrival on 03-10 is after the departure on 03-05, which moves to 03-10. A departure on
  // 03-01 likewise pulls the arrival back from 03-03. Dates compare as text, which works as long
  // as the larger unit comes first and has leading zeros.
  const stay = { vacation_rental_dates: { initial_date: '03-03', final_date: '03-05' } };
  expect(withStay(stay, end, date).vacation_rental_dates).toEqual(dates);
});
