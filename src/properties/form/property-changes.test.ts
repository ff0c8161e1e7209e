/*
 * Checks the rules that a property passes through between the form and the server: validation,
 * clean-up before a save, the choice of changed fields, copying, and taking over a building's
 * data. The lookup query for duplicates and the small rules of the form's sections follow. The
 * cases start from one valid flat and change just what they are about, so a change to that flat
 * can affect many of them.
 */
import type { CustomField } from '#core/fields/custom-field';
import { changedPart } from '#core/offline/changed-parts';
import { fillNeighborhood } from '#settings/neighborhood';
import { placeQuery } from './place-query';
import { fillProperty, type OwnerShare, type Property } from '../property';
import { missingForOnlineRental, propertyFault } from '../property-validation';
import { buildPropertyToSave, copyOf, prepareBuildingClone } from './property-changes';
import { isRegistered } from './sections/address-rules';
import { bindAreasValues, createMenuYears, knownMeasure, withFinality } from './sections/data-rules';

/**
 * The fields in `more` win over these defaults, so a case can take away a value by passing null or
 * 0.
 */
const flat = (more: Partial<Property> = {}): Property =>
  fillProperty({ finality: 'residential', property_type: 'Apartamento', sale_value: 500_000, ...more });
/**
 * Ids and codes count from 0: owners(60, 40) gives the owners 0 and 1 with these percentages.
 */
const owners = (...shares: number[]): OwnerShare[] =>
  shares.map((percentage, id) => ({ id, type: 'person', code: `${id}`, name: 'Ana', rate: '0', percentage }));
/**
 * The row as it is before the user picks a contact: a share of 100 but no id or name.
 */
const nobody = { percentage: 100 } as OwnerShare;
const field = (field_id: string, value: unknown): CustomField => ({ field_id, value }) as CustomField;
const online = { available_digital_real_estate: true, rental_value: 3000 };
const photo = {
  db_id: 1,
  url: '/a.jpg',
  image_name: 'a',
  position: 1,
  description: '',
  category: 'Sala',
  private: false,
};

// Undefined means that the property may be saved. The shares must add up to 100 without a zero
// among them: 60 and 30 make 90, while 100 and 0 have the right sum and still fail. An owner
// marked DELETE doesn't count, so 100 plus a leaving 50 passes.
it.each<[string, Partial<Property>, string | undefined]>([
  ['no type', { property_type: '' }, 'property-type-subtype-required'],
  ['no value', { sale_value: 0 }, 'property-value-required'],
  ['a building without a value', { sale_value: null, building: true }, undefined],
  ['an untouched owner row', { owners: [nobody] }, undefined],
  ['online rental with that row', { ...online, owners: [nobody] }, 'digital_lease_value'],
  ['online rental without a rent', { ...online, rental_value: 0, owners: owners(100) }, 'digital_lease_value'],
  ['online rental with hidden owners', { ...online, withheld: { address: false, owners: true } }, undefined],
  ['a row without a contact', { owners: [...owners(60), { ...nobody, percentage: 40 }] }, 'owner_name_not_set'],
  ['60 and 40', { owners: owners(60, 40) }, undefined],
  ['60 and 30', { owners: owners(60, 30) }, 'percentage_should_be_100'],
  ['100 and 0', { owners: owners(100, 0) }, 'percentage_should_not_be_0'],
  ['an owner who goes', { owners: [...owners(100), { ...owners(50)[0]!, action: 'DELETE' }] }, undefined],
  [
    'a link without a role',
    { links: [{ contact_id: 1, contact_type: 'person', name: 'Rui', link_type: '' }] },
    'property_link_field_required',
  ],
])('finds the fault of %s', (_, more, fault) => expect(propertyFault(flat(more))).toBe(fault));

it('lists what renting online needs, in order', () => {
  const guarantee = (value: unknown): Partial<Property> => ({ fields: { guarantee: [[field('bail', value)]] } });
  // The flat has a sale value but neither owners nor a rent, and its guarantee field is null, so
  // all three entries appear.
  expect(missingForOnlineRental(flat(guarantee(null)))).toEqual([
    'property_owner',
    'rent_value',
    'rental_guarantee_optional',
  ]);
  expect(missingForOnlineRental(flat({ ...online, ...guarantee(true), owners: owners(100) }))).toEqual([]);
});

// The description also becomes the site's text for a new property, but not for one that already
// has a db_id. Blank entries in `nearby` and the untouched owner row are dropped.
it.each<[Partial<Property>, Partial<Property>]>([
  [
    { nearby: ['', '  ', 'Metrô'], owners: [nobody] },
    { nearby: ['Metrô'], owners: [] },
  ],
  [{ description: 'A' }, { site_description: 'A' }],
  [{ description: 'A', db_id: '4' }, { site_description: '' }],
  [{ zipcode: '05435000' }, { zipcode: '05435-000' }],
  [{ country: 'Brazil', zipcode: '04015011' }, { zipcode: '04015-011' }],
])('saves %o as %o', (typed, saved) => expect(buildPropertyToSave(flat(typed))).toMatchObject(saved));

it('sends only changed fields in an update', () => {
  const before = flat({
    fields: { costs: [[field('iptu', 900)], [field('gas', null)]], marks: [[field('plaque', true)]] },
  });
  const fields = { costs: [[field('iptu', null)], [field('gas', '')]], marks: [[field('plaque', true)]] };
  // Clearing 900 to null is a change and is sent. Going from null to an empty text is not, so
  // `gas` is left out, as is the whole unchanged group `marks`.
  expect(changedPart({ ...before, fields, sale_value: null, nearby: [] }, before)).toEqual({
    sale_value: null,
    fields: { costs: [[field('iptu', null)]] },
  });
});

it('copies a property without its keys, its state and the fields that a device has added', () => {
  const notes = { _id: 'a', _rev: 3, action: 'PUT', changed: ['active'], field_values: [] } as Partial<Property>;
  const source = flat({
    ...notes,
    db_id: '4',
    code: '9',
    new_code: '9',
    site_url: 'x/imovel/a-code-9',
    active: false,
    status: 'rented',
    photos: { Sala: [photo, { ...photo, action: 'DELETE' }] },
  });
  // The photo marked DELETE isn't copied. The other keeps its db_id, which names the original, and
  // gets an upload_id of its own.
  expect(copyOf(source)).toEqual(
    flat({ photos: { Sala: [{ ...photo, action: 'CLONE', upload_id: expect.any(String) }] } }),
  );
});

it("gives a unit its building's data, except for keys, owners and status", () => {
  const own = {
    _id: 'u',
    db_id: '4',
    code: '9',
    new_code: '9',
    owners: owners(100),
    property_unity: '12',
    active: false,
    photos_count: 1,
    cover_photo: { db_id: 1, url: 'own' },
    status: 'solded' as const,
    // Fields that buildings don't have.
    sale_value: 640_000,
    bedroom: 3,
    sun_position: 'north face' as const,
    fields: { additional_values: [[field('condominium', 700), field('iptu', 90)]] },
  };
  const building = flat({
    sale_value: null,
    fields: { additional_values: [[field('condominium', null), field('iptu', 80)]] },
    _id: 'b',
    db_id: '1',
    code: '1',
    building_name: 'Aurora',
    visit_time: '9h',
    site_url: 'x',
    photos: { Sala: [photo] },
    photos_count: 1,
    cover_photo: { db_id: 1, url: 'theirs' },
  });
  // Where both have a value, the building's wins: iptu becomes 80, not 90. Where the building has
  // null, the unit's stays, as with condominium 700 and the sale value. The second spread must
  // follow `own` to replace its `fields`.
  expect(prepareBuildingClone(flat(own), building)).toMatchObject({
    ...own,
    ...{ building: false, building_name: 'Aurora', visit_time: '', site_url: '', site_publish: true },
    fields: { additional_values: [[{ value: 700 }, { value: 80 }]] },
    photos: { Sala: [{ action: 'CLONE' }] },
  });
});

it('looks for duplicates only with a complete address, and never by the code "0"', () => {
  const place = { address: 'Rua A & B', neighborhood: 'Lapa', city: 'Santos', property_unity: '12' };
  expect(placeQuery(flat({ ...place, neighborhood: '' }))).toBe('');
  // Comparing the whole parsed query shows that empty parts are left out and that the "&" in the
  // street name doesn't split it.
  expect(Object.fromEntries(new URLSearchParams(placeQuery(flat(place))))).toEqual({
    address: 'Rua A & B',
    city: 'Santos',
    property_unity: '12',
  });
});

it('recognises a neighborhood in upper or lower case, but only in the same city', () => {
  const known = [
    fillNeighborhood({ name: 'Lapa', city: { name: 'São Paulo', administrative_area_level_1: '', country: '' } }),
  ];
  // The neighborhood is compared without regard to case, but the city must match exactly, so 'são
  // paulo' fails.
  expect(['São Paulo', 'são paulo'].map((city) => isRegistered(known, { neighborhood: 'LAPA', city }))).toEqual([
    true,
    false,
  ]);
});

it('adapts units, areas and years to other fields', () => {
  expect([withFinality('residential').measure_type, withFinality('commercial').measure_type]).toEqual([
    'M²',
    undefined,
  ]);
  const measures = ['Sqft', 'M²', 'Ha'].map((initials) => ({ initials, name: '' }));
  // 'Alq' isn't in the list and falls back to 'M²', even though 'Sqft' comes first.
  expect(['Ha', 'Alq'].map((initials) => knownMeasure(measures, initials))).toEqual(['Ha', 'M²']);
  // An empty area is filled from the useful area. In the next case the area itself was edited, and
  // nothing else changes.
  expect(bindAreasValues(flat({ useful_area: 80 }), 'useful_area')).toEqual({ area: 80 });
  expect(bindAreasValues(flat({ useful_area: 80, area: 95 }), 'area')).toEqual({});
  const [ready, rising] = [createMenuYears('ready', 2026), createMenuYears('in_construction', 2026)];
  // Years run downwards to 1700. A building under construction may be finished later, so its list
  // starts ten years ahead: 2026 + 10 = 2036.
  expect([ready[0], rising[0], rising.at(-1)]).toEqual(['2026', '2036', '1700']);
});
