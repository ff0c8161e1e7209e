/*
 * Checks the rules of the deals board, of property search, of rotations and of reserves, each
 * through functions that take plain values. Most tests are tables whose rows give the input and
 * the expected result. The matching and rotation tests share three fixtures: the property `home`,
 * the search `wish()` that accepts it, and the rotation rule `all` that sets no limits. A row
 * spreads its own change over a fixture, so a changed default there shifts the meaning of many
 * rows at once.
 */
import type { StoredProperty } from '#local/properties/property-records';
import type { StoredDeal, StoredProfile } from './deal-records.ts';
import type { DealView } from './deal-view.ts';
import { fitsFilter } from './board/deal-filters.ts';
import { holds } from './board/filter-conditions.ts';
import { fitsWish, type Wish } from './matching.ts';
import { keepLimits } from './reserves/reserve-rules.ts';
import { interestOfLead, nextUser, takesDeal, takesLead } from './rotations/rotation-rules.ts';
import { nextRun } from './rotations/rotation-times.ts';
import { placeStage } from './board/stage-places.ts';

/**
 * A string stands for a list of stages: 'ABC' becomes the ids 65, 66 and 67 at the positions 1, 2
 * and 3.
 */
const stages = (names: string): { db_id: number; position: number }[] =>
  [...names].map((name, i) => ({ db_id: name.charCodeAt(0), position: i + 1 }));
/**
 * Reads the letters back by position. It sorts a copy, because `sort` would reorder the list that
 * `move` still works on.
 */
const order = (list: { db_id: number; position: number }[]): string =>
  [...list]
    .sort((a, b) => a.position - b.position)
    .map((stage) => String.fromCharCode(stage.db_id))
    .join('');

/**
 * Writes the positions that `placeStage` returns into the list itself, so several moves in a row
 * build on each other.
 */
function move(list: { db_id: number; position: number }[], name: string, position: number, isNew = false): void {
  const id = name.charCodeAt(0);
  // A new stage must be in the list before the loop, which looks up each returned id and would
  // fail on one that is absent.
  if (isNew) list.push({ db_id: id, position });
  for (const { db_id, position: place } of placeStage(list, id, position, isNew))
    list.find((stage) => stage.db_id === db_id)!.position = place;
}

// Positions count from 1 and mean the place after the move: B sent to 4 ends as the fourth letter
// of ACDBE. A position beyond the end, such as 9 of 5, puts the stage last.
it.each([
  ['ABCDE', 'E', 2, 'AEBCD'],
  ['ABCDE', 'B', 4, 'ACDBE'],
  ['ABCDE', 'A', 9, 'BCDEA'],
  ['ABCDE', 'C', 3, 'ABCDE'],
])('moves a stage of %s: %s to %i', (before, name, position, after) => {
  const list = stages(before);
  move(list, name, position);
  expect(order(list)).toBe(after);
});

it('keeps the order of a form whose new stages arrive in any order', () => {
  // The order is to be N1 A N3 B. A and B already have their positions, which were saved with the group.
  for (const arriving of [
    ['1', '3'],
    ['3', '1'],
  ]) {
    // The saved positions 2 and 4 leave gaps at 1 and 3 for the two new stages.
    const list = [
      { db_id: 65, position: 2 },
      { db_id: 66, position: 4 },
    ];
    // The digit is both the name of the new stage and its target, so '1A3B' shows directly that
    // each one landed where it was sent.
    for (const name of arriving) move(list, name, Number(name), true);
    // The form also sends the old stages, with the positions that they should keep. These moves
    // must not disturb the new ones.
    move(list, 'B', 4);
    move(list, 'A', 2);
    expect(order(list)).toBe('1A3B');
  }
});

// Today is 2024-05-15 in these cases, so last month is April; 01:30 UTC on May 1 is 22:30 of the
// day before in São Paulo. Amounts compare as numbers: as text, '900' would come after '1000'. For
// a list, `equal` needs one matching item and `not_equal` needs that none matches. An empty value
// asks with `equal` whether the field is empty, but with `contains` it lets even null pass.
it.each<[unknown, string, string | number, string, boolean]>([
  // In São Paulo, this is still April 30.
  ['2024-05-01T01:30:00Z', 'last_month', '', 'date', true],
  ['2024-05-01', 'greater_equal', '2024-05-01', 'date', true],
  ['', 'less_equal', '2024-05-01', 'date', false],
  [900, 'greater_equal', '1000', 'currency', false],
  ['À vista', 'equal', 'a vista', 'select', true],
  [null, 'not_equal', 'Permuta', 'select', true],
  [['RG', 'Renda'], 'equal', 'Renda', 'select', true],
  [['RG', 'Renda'], 'not_equal', 'Renda', 'select', false],
  [['VIP', 'Investidor'], 'contains', 'invest', 'text', true],
  [['VIP'], 'equal', '', 'text', false],
  [[], 'equal', '', 'text', true],
  [null, 'equal', '', 'text', true],
  ['Sim', 'not_equal', '', 'text', true],
  [null, 'contains', '', 'text', true],
])('compares %o: %s %s', (held, condition, value, value_type, fits) =>
  expect(holds(held, { condition, value, value_type }, '2024-05-15')).toBe(fits),
);

it("filters by the agency's own field, even if it is called like a part of every filter", () => {
  // The deal keeps its own fields under their ids. The view can be an empty object, because
  // neither condition needs anything from it.
  const [deal, view] = [{ values: { 7: 'Ana' } } as unknown as StoredDeal, {} as DealView];
  const condition = { field: 'users', condition: 'equal', value: 'Bia', value_type: 'text' };
  // With a `field_id`, the value under 7 counts, and 'Ana' is not 'Bia'. Without one, the same
  // condition does not hold the deal back.
  expect(fitsFilter(deal, view, [{ ...condition, field_id: '7' }])).toBe(false);
  expect(fitsFilter(deal, view, [condition])).toBe(true);
});

/**
 * For sale only: `rental_value` is null, which the cases about rentals rely on.
 */
const home = {
  code: '12',
  property_type: 'Apartamento',
  finality: 'residential',
  stage: 'ready',
  bedroom: 3,
  suite: 1,
  bathroom: 2,
  garage: 1,
  useful_area: 90,
  measure_type: 'M²',
  neighborhood: 'Perdizes',
  city: 'São Paulo',
  building_name: '',
  sale_value: 1_000_000,
  rental_value: null,
  vacation_rental: false,
  features: [{ db_id: 4, name: 'Piscina' }],
} as StoredProperty;

/**
 * By default the search has the type, finality and price of `home` and no other demands: zero
 * minimums and empty lists. `change` is spread last, so a `profile` in it would replace the whole
 * profile.
 */
const wish = (profile: Partial<StoredProfile> = {}, change: Partial<Wish> = {}): Wish => ({
  interest: 'buy',
  value: 1_000_000,
  range: { sale_max: 5, sale_min: 10, rent_max: 5, rent_min: 10 },
  profile: {
    db_id: 1,
    type: 'Apartamento',
    finality: 'residential',
    stage: 'none',
    bedroom: 0,
    suite: 0,
    bathroom: 0,
    garage: 0,
    minimum_area: 0,
    measure_type: 'M²',
    neighborhoods: [],
    cities: [],
    features: {},
    ...profile,
  },
  ...change,
});

// The range is in percent: 953,000 plus 5% is 1,000,650 and reaches the price of 1,000,000, but
// 952,000 plus 5% is 999,600 and does not. 900 square feet are about 84 m², less than the 90 of
// `home`. A neighborhood narrows only its own city: 'Gonzaga, Santos' leaves all of São Paulo
// open, while 'Moema, São Paulo' does not.
it.each<[string, Wish, boolean]>([
  ['anything of its kind', wish(), true],
  ['one more bedroom', wish({ bedroom: 4 }), false],
  ['a price that lies just within the range', wish({}, { value: 953_000 }), true],
  ['a price beyond it', wish({}, { value: 952_000 }), false],
  ['a home to let', wish({}, { interest: 'rent', value: 0 }), false],
  ['an area in another unit', wish({ minimum_area: 900, measure_type: 'Sqft' }), true],
  ['its neighborhood, without the accents', wish({ neighborhoods: ['perdizes, Sao Paulo'] }), true],
  ['another neighborhood of its city', wish({ neighborhoods: ['Moema, São Paulo'], cities: ['São Paulo'] }), false],
  ['another city besides its own', wish({ neighborhoods: ['Gonzaga, Santos'], cities: ['São Paulo'] }), true],
  ['its neighborhood, typed without the city', wish({ neighborhoods: ['perdizes'] }), true],
  ['the same with its city', wish({ neighborhoods: ['Perdizes'], cities: ['São Paulo'] }), true],
  ['the same with another city', wish({ neighborhoods: ['Perdizes'], cities: ['Santos'] }), false],
  ['another one, typed without the city', wish({ neighborhoods: ['Moema'], cities: ['São Paulo'] }), false],
  ['a feature that it lacks', wish({ features: { Outros: [{ db_id: 5, name: 'Sauna' } as never] } }), false],
])('matches a property with a search for %s', (_, wanted, fits) => expect(fitsWish(home, wanted)).toBe(fits));

// The predicate rejects c, so d follows b. After the last user the turn returns to the first, as
// it does when the last user is no longer in the list.
it.each([
  ['a', 'b'],
  ['b', 'd'],
  ['d', 'a'],
  ['somebody who has left', 'a'],
])('chooses the user after %s: %s', (last, next) =>
  expect(nextUser(['a', 'b', 'c', 'd'], last, (uid) => uid !== 'c')).toBe(next),
);

const all = {
  media_sources: [],
  interest: [],
  property_types: [],
  codes: [],
  buildings: [],
  neighborhoods: [],
  cities: [],
  initial_value: null,
  final_value: null,
  property_features: [],
};

// An undefined property means that the lead asked for none. A rule that limits properties then
// refuses the lead, while one that limits only the source still applies.
it.each([
  ['any lead', all, undefined, true],
  ['its source', { ...all, media_sources: ['Site'] }, undefined, true],
  ['another source', { ...all, media_sources: ['Placa'] }, undefined, false],
  ['properties, when nobody asked for one', { ...all, cities: ['São Paulo'] }, undefined, false],
  ['the city', { ...all, cities: ['sao paulo'], interest: ['buy'] }, home, true],
  ['rentals', { ...all, interest: ['rent'] }, home, false],
  ['dearer homes', { ...all, initial_value: 2_000_000 }, home, false],
])('applies a rotation for %s', (_, rule, property, takes) => expect(takesLead(rule, 'Site', property)).toBe(takes));

// With both prices set, the sale comes first unless the rule excludes it: a limit of 5000 rules
// out 360,000 but not 1750. A price of 0 means not on offer, so a rule for rentals still opens a
// purchase. If neither offer fits, the rule's interest decides.
it.each<[object, Partial<StoredProperty>, string]>([
  [{}, {}, 'buy'],
  [{ interest: ['rent'] }, {}, 'rent'],
  [{ final_value: 5000 }, {}, 'rent'],
  [{ interest: ['rent'], final_value: 1000 }, {}, 'rent'],
  [{ interest: ['rent'] }, { rental_value: 0 }, 'buy'],
  [{ interest: ['rent'] }, { sale_value: 0, rental_value: 0 }, 'rent'],
])('opens the deal of a rotation for %j and a home with %j to %s', (rule, prices, interest) => {
  const both = { ...home, sale_value: 360_000, rental_value: 1750, ...prices };
  expect(interestOfLead({ ...all, ...rule }, both)).toBe(interest);
});

// A rule for a city accepts a search for one of its neighborhoods, but a rule for a neighborhood
// does not accept a search for the whole city. A property already shown there is enough, though.
it.each([
  ['any deal', all, {}, [], true],
  ['rentals', { ...all, interest: ['rent'] }, {}, [home], false],
  ['a city that is wanted', { ...all, cities: ['são paulo'] }, { neighborhoods: ['Moema, São Paulo'] }, [], true],
  ['a neighborhood', { ...all, neighborhoods: ['Perdizes, São Paulo'] }, { cities: ['São Paulo'] }, [], false],
  ['a neighborhood that was shown', { ...all, neighborhoods: ['Perdizes, São Paulo'] }, {}, [home], true],
  ['another property', { ...all, codes: ['13'] }, {}, [home], false],
])('applies a redistribution of %s', (_, rule, profile, properties, takes) =>
  expect(takesDeal(rule, { ...wish(), profile: [wish(profile).profile] }, () => properties)).toBe(takes),
);

it('runs a redistribution at the next occurrence of its time', () => {
  // 18:30 in São Paulo is 21:30 UTC, which is still ahead at 20:00 UTC.
  expect(nextRun('18:30', new Date('2026-03-10T20:00:00Z'))).toBe('2026-03-10T21:30:00.000Z');
  // At the very minute the next run is tomorrow's, so a run does not schedule itself again.
  expect(nextRun('18:30', new Date('2026-03-10T21:30:00Z'))).toBe('2026-03-11T21:30:00.000Z');
});

const now = Date.parse('2026-03-10T12:00:00Z');
/**
 * The limits are in minutes: 4320 are three days and 1440 are one.
 */
const limits = { time_limit: 4320, extend_limit: 60, new_reserve_after: 1440, max_reserves_active: 3 };
const days = (from: string, to: string): { start: string; end: string } => ({
  start: `${from}T12:00:00Z`,
  end: `${to}T12:00:00Z`,
});

// Limits are inclusive: exactly three days pass, and so does a third reserve beside two. An
// extension counts from `agreed_end`, not from the current end: from 13:00 to 14:00 is one hour,
// but two hours after the agreed 12:00. Renewing an expired reserve counts as holding one more, so
// three others block it.
it.each([
  ['three days', days('2026-03-10', '2026-03-13'), { holding: 2 }, undefined],
  ['four days', days('2026-03-10', '2026-03-14'), {}, 'reserve_limit_time'],
  ['a fourth one', days('2026-03-10', '2026-03-11'), { holding: 3 }, 'reserve_limit_count'],
  [
    'the same property on the next day',
    days('2026-03-10', '2026-03-11'),
    { last: days('2026-03-08', '2026-03-10') },
    'reserve_limit_again',
  ],
  [
    'a day more',
    days('2026-03-08', '2026-03-12'),
    { before: days('2026-03-08', '2026-03-11') },
    'reserve_limit_extension',
  ],
  [
    'an hour more for the second time',
    { ...days('2026-03-08', '2026-03-11'), end: '2026-03-11T14:00:00Z' },
    { before: { start: '', end: '2026-03-11T13:00:00Z', agreed_end: '2026-03-11T12:00:00Z' } },
    'reserve_limit_extension',
  ],
  [
    'an expired one again, beside three others',
    days('2026-03-08', '2026-03-11'),
    {
      before: { ...days('2026-03-08', '2026-03-10'), agreed_end: '2026-03-11T12:00:00Z', status: 'expired' as const },
      holding: 3,
    },
    'reserve_limit_count',
  ],
])("checks a broker's limits for reserves: %s", (_, sent, others, reason) => {
  const reserve = (): void =>
    keepLimits(limits, sent, { before: undefined, holding: 0, last: undefined, ...others }, now);
  // The check needs both branches, because `toThrow` without a reason would accept any error.
  if (reason) expect(reserve).toThrow(reason);
  else expect(reserve).not.toThrow();
});
