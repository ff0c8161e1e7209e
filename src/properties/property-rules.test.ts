/*
 * Tests the rules for properties that work without a server or a rendered page: what is sent for
 * records and searches, how owners' shares add up, how queued photos are merged into a record, and
 * how keys and refusals are read. The two builders below supply photos and custom fields, so that
 * each case spells out only the values it is about.
 */
import type { CustomField } from '#core/fields/custom-field';
import { fillPropertyFeature } from '#settings/property-feature';
import { nextOwnerPercentage, ownersPercentageIsValid } from './owner-shares';
import { fillProperty, isValidDbId, type PropertyPhoto } from './property';
import { deleteErrorKey } from './property-refusals';
import { newPropertySearch, prepareSearchQuery, type PropertySearch } from './property-search';
import { prepareFeaturesSelectedForSearch, prepareFlexibleFields } from './property-wire';
import { withLiveAddresses, withQueuedPhotos } from './device/queued-photos';

/**
 * The overrides come last and win over the defaults. Their loose type lets a case add `_id`, which
 * PropertyPhoto doesn't declare.
 */
const photo = (url: string, more: object = {}): PropertyPhoto => ({
  url,
  image_name: '',
  position: 1,
  description: '',
  category: 'photos',
  private: false,
  ...more,
});
const field = (field_id: string, value: unknown): CustomField => ({
  field_id,
  name: field_id,
  value,
  configuration: { type: 'Input', typevalue: 'string' },
});

it('sends fields, features and photos in flat lists and leaves the record as it is', () => {
  const feature = fillPropertyFeature({ db_id: 1, name: 'Piscina' });
  const property = {
    code: '7',
    features: { A: [feature] },
    fields: { Outros: [[field('f', 2)]] },
    photos: { photos: [photo('a')], Plantas: [photo('b')] },
  };
  expect(prepareFlexibleFields(property)).toEqual({
    code: '7',
    features_values: [{ db_id: 1, name: 'Piscina' }],
    field_values: [{ field_id: 'f', value: 2 }],
    photos: [photo('a'), photo('b')],
  });
  // The caller's object must keep its groups, because the flat lists belong only to the copy that
  // is sent.
  expect(Object.keys(property)).toEqual(['code', 'features', 'fields', 'photos']);
  // Groups that are absent stay absent. An empty list in their place would add something the
  // caller never gave.
  expect(prepareFlexibleFields({ active: false })).toEqual({ active: false });
  expect(prepareFeaturesSelectedForSearch({ features: { A: [feature] } })).toEqual({
    features: [{ db_id: 1, name: 'Piscina' }],
  });
});

// Each row holds the shares, whether they are valid, and the share proposed for the next owner.
// Three times 33.33 makes 99.99 and leaves exactly 0.01, so the result can't carry a
// floating-point remainder. Shares typed as text are added as numbers, a zero share is invalid
// even if the sum is 100, and 70 + 40 proposes 0 instead of -10.
it.each([
  [[], true, 100],
  [[60, 25], false, 15],
  [[33.33, 33.33, 33.34], true, 0],
  [[33.33, 33.33, 33.33], false, 0.01],
  [['60', '40'], true, 0],
  [[100, 0], false, 0],
  [[70, 40], false, 0],
])('owners with %j', (shares, valid, next) => {
  const owners = shares.map((percentage) => ({ percentage }));
  expect(ownersPercentageIsValid(owners)).toBe(valid);
  expect(nextOwnerPercentage(owners)).toBe(next);
});

it.each<[interest: PropertySearch['interest'], expected: object]>([
  ['buy', { sale_value: { min: 1, max: 2 } }],
  ['rent', { rental_value: { min: 1, max: 2 }, vacation_rental: false }],
  ['vacation_rental', { rental_value: { min: 1, max: 2 }, vacation_rental: true }],
])('moves the value to the price field of the interest "%s"', (interest, expected) => {
  const before = { ...newPropertySearch(), interest, value: { min: 1, max: 2 } };
  // Prices left from an earlier interest. None of the 9s may survive, or the search would filter
  // by a price that the user no longer sees.
  const stale = {
    ...before,
    fields: {
      ...before.fields,
      sale_value: { min: 9, max: 9 },
      rental_value: { min: 9, max: 9 },
      vacation_rental: true,
    },
  };
  const { sale_value, rental_value, vacation_rental } = prepareSearchQuery(stale).fields!;
  // The round trip through JSON leaves out keys without a value, so only the fields that are
  // really set are compared.
  expect(JSON.parse(JSON.stringify({ sale_value, rental_value, vacation_rental }))).toEqual(expected);
});

it('sends each chosen neighborhood and each of their cities once', () => {
  // The spaces around the first city are trimmed before duplicates are removed; otherwise Santos
  // would be sent twice.
  const neighborhoods = [
    { name: 'Centro', city: ' Santos ' },
    { name: 'Gonzaga', city: 'Santos' },
  ];
  // 10:00 at three hours behind UTC becomes 13:00Z. The missing final date is skipped, since
  // converting an invalid date to ISO text throws.
  const dates = { initial_date: '2026-03-01T10:00:00-03:00' };
  const search = prepareSearchQuery({ ...newPropertySearch(), neighborhoods, vacation_rental_dates: dates });
  expect(search.fields).toMatchObject({ neighborhood: ['Centro', 'Gonzaga'], city: ['Santos'] });
  expect(search.vacation_rental_dates).toEqual({ initial_date: '2026-03-01T13:00:00.000Z' });
});

it('shows each queued photo once, also when the record already has it', () => {
  const waiting = {
    image_name: '',
    position: 1,
    description: '',
    category: 'Sala',
    property_id: 'p',
    action: 'POST' as const,
  };
  const queued = [
    { ...waiting, _id: 'a', url: 'blob:new-a' },
    { ...waiting, _id: 'b', url: 'blob:new-b' },
  ];
  // Photo "a" is both in the record and in the queue, and it is the cover too. Photo "b" is only
  // in the queue, so the count rises from 2 to 3, not to 4.
  const property = fillProperty({
    cover_photo: { db_id: 'a', url: 'blob:old-a' },
    photos: { Sala: [photo('blob:old-a', { _id: 'a' })], photos: [photo('kept', { db_id: 1 })] },
    photos_count: 2,
  });
  const shown = withQueuedPhotos(property, queued, (id) => `blob:new-${id}`);
  // The record's copy of "a" leaves its list, which stays behind empty, and both queued photos
  // follow in a list after the existing ones.
  expect(Object.values(shown.photos).map((list) => list.map((one) => one.url))).toEqual([
    [],
    ['kept'],
    ['blob:new-a', 'blob:new-b'],
  ]);
  expect(shown).toMatchObject({ photos_count: 3, cover_photo: { url: 'blob:new-a' } });

  // A photo that was just uploaded keeps its URL. URLs from an earlier run of the app are dropped.
  const urlsOf = (addressOf: (id: string) => string | undefined): string[] =>
    Object.values(withLiveAddresses(property, addressOf).photos).flatMap((list) => list.map((one) => one.url));
  // The callback answers for any id, yet "kept" is unchanged. Without an address the photo remains
  // in its list with an empty URL.
  expect([urlsOf(() => 'blob:new-a'), urlsOf(() => undefined)]).toEqual([
    ['blob:new-a', 'kept'],
    ['', 'kept'],
  ]);
});

it('recognises keys from the server, and explains refused deletions', () => {
  // The text "0" is truthy, so it needs its own check besides the one for empty values. As `map`
  // also passes the index, a second parameter on this function would receive it.
  expect(['0', '', undefined, null, 0].map(isValidDbId)).toEqual(Array(5).fill(false));
  expect(['12', 12].map(isValidDbId)).toEqual([true, true]);
  expect(['property_has_lease_error', 'Property has invoice', 'something else', undefined].map(deleteErrorKey)).toEqual(
    ['property_has_lease_error', 'property_has_invoice_error', 'error_on_delete', 'error_on_delete'],
  );
});
