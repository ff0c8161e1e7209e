/*
 * Checks the rules behind the property details as plain functions, without rendering a component:
 * the time window for an authorization, key figures, price comparison, text cutting, calendar
 * days, site links, a building made from a unit, and loan installments. The tests don't share
 * state and can run in any order. Most build their input with fillProperty, which completes the
 * few fields that matter to a case.
 */
import { fillProperty, type Property } from '../property';
import { markedDates } from './data/availability-calendar.component';
import { initPropertyValues, keyFigures, shortened, verifyValuesChange } from './data/property-facts';
import { siteLinks } from './data/site/site-links';
import { isAuthorization, minutesLeft } from './document-shortcut';
import { repayment } from './financing/financing';
import { buildingOf } from './building-of';

/**
 * A fixed time, passed to minutesLeft as an argument, so the results don't depend on the clock.
 */
const NOW = Date.parse('2026-03-05T12:00:00Z');

// Begun minutes count in the user's favour: read as UTC, 11:00:30 is 59.5 minutes ago, which is
// rounded down to 59 and leaves 1. At a full hour nothing is left. A time 10 minutes ahead counts
// like one 10 minutes ago and gives 50.
it.each([
  ['2026-03-05T12:00:00Z', 60],
  ['2026-03-05T11:00:30', 1],
  ['2026-03-05T11:00:00Z', undefined],
  [NOW + 10 * 60_000, 50],
  [undefined, undefined],
])('offers the authorization of a property changed at %s for %s minutes', (at, minutes) => {
  expect(minutesLeft(at, NOW)).toBe(minutes);
});

it('recognises an authorization in different spellings', () => {
  // The pattern has no accents and ignores case, so the first name matches only after its accents
  // are folded.
  const names = ['AUTORIZAÇÃO de venda', 'Termo de Exclusividade', 'Vistoria'];
  expect(names.map((name) => isAuthorization({ name }))).toEqual([true, true, false]);
});

// Zeros are left out, guests count just for a vacation rental, and a building takes its rooms from
// the ranges in building_details, not from its own bedroom field. The caption turns plural with
// the upper end, as in "1-3 bedrooms".
it.each<[Partial<Property>, string[]]>([
  [{ vacation_rental: true, vacation_rental_guests: 0 }, []],
  [{ vacation_rental_guests: 4, bedroom: 1, garage: 3 }, ['1-1 bedroom', '3-3 garages']],
  [{ building: true, bedroom: 2, vacation_rental: true, vacation_rental_guests: 4 }, ['4-4 guests']],
  [
    { building: true, bedroom: 1, building_details: { bedroom: { min: 1, max: 3 }, suite: { min: 0, max: 0 } } },
    ['1-3 bedrooms'],
  ],
])('the key figures of %j', (given, figures) => {
  expect(keyFigures(fillProperty(given)).map(({ min, max, caption }) => `${min}-${max} ${caption}`)).toEqual(figures);
});

it('compares the unrounded price of the first area that is known', () => {
  const areaOf = (given: Partial<Property>): number => initPropertyValues(fillProperty(given)).area;
  // The useful area of 80 goes before the area of 95, an area of 0 counts as unknown and gives way
  // to the lot's 300, and without any the result is 0.
  expect([areaOf({ useful_area: 80, area: 95 }), areaOf({ area: 0, lot_area: 300 }), areaOf({})]).toEqual([80, 300, 0]);
  // The price is 1000 / 3 = 333.333..., so an average of 333.33 is already lower and gives
  // upValue. Rounded to cents first, the two would be equal. An average that is not a number
  // counts as neutral.
  expect([333.33, 1000 / 3, 334, NaN].map((region) => verifyValuesChange(1000, region, 3))).toEqual([
    'upValue',
    'neutralValue',
    'downValue',
    'neutralValue',
  ]);
});

// The limit of 500 includes the dots, so 497 characters of a longer text remain. If that cut falls
// inside a tag, an entity or an emoji's two code units, it moves back to before it; tags left bare
// at the end go too, as with the second paragraph.
it.each([
  ['of 500 characters', 'a'.repeat(500), 'a'.repeat(500)],
  ['of 501', 'a'.repeat(501), `${'a'.repeat(497)}...`],
  ['within a tag', `${'a'.repeat(490)}<a href="https://x.exemplo">b</a>`, `${'a'.repeat(490)}...`],
  ['behind a paragraph', `<p>${'a'.repeat(487)}</p><p>bbbb</p>`, `<p>${'a'.repeat(487)}...`],
  ['within an entity', `${'a'.repeat(494)}&ccedil;bbb`, `${'a'.repeat(494)}...`],
  ['within an emoji', `${'a'.repeat(496)}🏠bbbb`, `${'a'.repeat(496)}...`],
])('cuts a text %s', (_, text, beginning) => {
  expect(shortened(text)).toBe(beginning);
});

it('marks the days of the periods, except for those of another month', () => {
  const periods = [
    ['02-27', '03-01'],
    ['03-10', '03-12'],
    ['03-12', '03-13'],
  ].map(([from, to]) => ({ initial_date: `2024-${from}T00:00:00Z`, final_date: `2024-${to}T00:00:00Z` }));
  // Writes a period's first day with "[" and its last with "]", so that the 12th, where one period
  // ends and the next begins, reads "[12]". Of the period from February, just its end on the 1st
  // is marked.
  const taken = markedDates('2024-03-01', periods)
    .flat()
    .filter((day) => day.taken)
    .map(({ number, first, last }) => `${first ? '[' : ''}${number}${last ? ']' : ''}`);
  expect(taken).toEqual(['1]', '[10', '11', '[12]', '13]']);
});

// A path without a host, such as /imovel/casa, is no usable address: the link falls back to
// url_share or to the property's own page.
it.each<[Partial<Property>, Record<string, string>]>([
  [{ building_site_url: 'b.exemplo' }, { view_on_site: 'own.exemplo', view_building_on_site: 'b.exemplo' }],
  [{ site_url: '/imovel/casa', url_share: 'shared.exemplo/2' }, { view_on_site: 'shared.exemplo' }],
  [{ network: { name: 'Rede' } }, { view_on_advertise_site: 'own.exemplo' }],
  [
    { network: { name: 'Rede' }, site_url_member: '/imovel/casa' },
    { view_on_advertise_site: 'own.exemplo', view_on_portal: 'own.exemplo' },
  ],
  [
    { site_url_member: 'https://m.exemplo', building_site_url: 'b.exemplo' },
    { view_on_advertise_site: 'm.exemplo', view_on_portal: 'own.exemplo' },
  ],
])('the pages of %j', (given, hosts) => {
  const links = siteLinks(fillProperty({ site_url: 'own.exemplo/imovel', ...given }));
  // Entries are compared as a list, so the order of the links is checked as well.
  expect(links.map(({ name, address }) => [name, new URL(address).host])).toEqual(Object.entries(hosts));
});

it("never opens a partner's address that would run a script", () => {
  const links = siteLinks(fillProperty({ site_url_member: 'javascript:alert(1)' }));
  // The prefix turns the script into part of a web address. The second link is empty because the
  // property has neither site_url nor url_share.
  expect(links.map(({ address }) => address)).toEqual(['https://javascript:alert(1)', '']);
});

it('creates a building from a unit without the fields that belong to the unit', () => {
  const keys = { _id: 'here', db_id: '7', key_id: '7', code: '12', new_code: '12', site_url: 'site.exemplo/a-code-12' };
  const owners = [{ id: 1, type: 'person', code: '1', name: 'Ana', rate: '0', percentage: 100 }];
  const place = { property_block: 'A', property_unity: '93', address_complement: 'Bloco A - Apto. 93' };
  const unit = fillProperty({ ...keys, ...place, owners, status: 'rented', active: false, alternative_code: 'A7' });
  const building = buildingOf(unit);
  // The whole object is compared, so any field of the unit that slips through, such as its owners
  // or status, fails the test. A new unit field belongs in the input above to be covered.
  expect(building).toEqual({
    ...fillProperty({ building: true, property_base: '7', alternative_code: 'A7' }),
    ...{ code: null, new_code: null },
  });
});

// 12.6825 % a year equals 1 % a month.
it.each([
  ['SAC', 12.6825, 2200, 1010, 72_600],
  ['Price', 12.6825, 1721.65, 1721.65, 86_598],
  ['Price', 0, 1000, 1000, 0],
] as const)('repays 120,000 in ten years by %s at %d percent', (system, yearlyRate, first, last, interest) => {
  // With SAC each month repays 1,000. The first installment adds 1 % of 120,000 and is 2,200; the
  // last adds 1 % of the remaining 1,000 and is 1,010. The rate of 0 checks the case in which the
  // formula for Price would divide by zero.
  const plan = repayment({ amount: 120_000, months: 120, yearlyRate }, system);
  expect([plan.installments[0], plan.installments.at(-1), Math.round(plan.interest)]).toEqual([first, last, interest]);
});
