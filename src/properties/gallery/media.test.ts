/*
 * Checks the gallery's pure functions: covers and numbering in a save, merging of queued photos,
 * privacy labels and the parsing of links. Small builders fill in the usual fields, so a case
 * names just what matters to it. The save tests pass media through `withChanged`, `settled` and
 * then `sentFields` or `photoFields`, the same order as in `GalleryMedia`.
 */
import { describe, expect, it } from 'vitest';
import type { PropertyMultimedia } from '../property';
import {
  coverOf,
  type GalleryPhoto,
  itemsOf,
  type Media,
  photoFields,
  photosOf,
  privacyLabel,
  selectionOf,
  sentFields,
  settled,
  withChanged,
} from './media';
import { videoAddress, webLink } from './links/media-links';

/**
 * Position 9 is the same for all, so positions 1, 2, 3 in a result can only come from renumbering.
 */
const photo = (db_id: number | string, more: Partial<GalleryPhoto> = {}): GalleryPhoto => ({
  ...{
    db_id,
    url: `/${db_id}`,
    image_name: `${db_id}.jpg`,
    position: 9,
    description: '',
    category: 'photos',
    private: false,
  },
  ...more,
});
/**
 * Shares key 1 with the first photo, so deleting that photo also shows that the video is left
 * alone.
 */
const video: PropertyMultimedia = { db_id: 1, category: 'videos', url: 'https://youtu.be/a', position: 1 };
const mediaOf = (photos: GalleryPhoto[], inner?: GalleryPhoto): Media => ({
  photos,
  multimidias: [video],
  cover_photo: coverOf(photos[0]!),
  cover_photo_private: inner ? coverOf(inner) : null,
});

describe('a save', () => {
  // One photo for each situation: public, already deleted, private, and in another category.
  const photos = [
    photo(1),
    photo(2, { action: 'DELETE' }),
    photo(3, { private: true }),
    photo(4, { category: 'videos' }),
  ];

  // In the first case photo 1 goes, 2 is already deleted and 3 is private, so the cover falls to 4
  // although its category differs. In the second no photo is left for either cover.
  it.each([
    ['passes the cover over deleted and private photos', [0], { db_id: 4, url: '/4' }, { db_id: 3, url: '/3' }],
    ['empties the covers that have no photo left', [0, 2, 3], { url: '' }, { url: '' }],
  ])('%s', (_, deleted, cover_photo, cover_photo_private) => {
    const media = withChanged(
      mediaOf(photos, photos[2]),
      deleted.map((i) => photos[i]!),
      { action: 'DELETE' },
    );
    expect(settled(media)).toMatchObject({ cover_photo, cover_photo_private, multimidias: [video] });
    expect(itemsOf(media)).toContain(video);
  });

  it('sends new covers only in place of deleted ones', () => {
    // Leaves photos 3 and 4, with photo 3 passed as both covers.
    const media = settled(mediaOf(photos.slice(2), photos[2]));
    const sent = (gone: GalleryPhoto): object =>
      sentFields(settled(withChanged(media, [gone], { action: 'DELETE' })), media);
    // Deleting photo 3 hits both covers: 4 takes over the public one, and no private photo remains
    // for the other.
    expect(sent(media.photos[0]!)).toMatchObject({
      photos_count: 1,
      cover_photo: { db_id: 4 },
      cover_photo_private: { url: '' },
    });
    // Photo 4 is neither cover, so its deletion must not add a cover field.
    expect(Object.keys(sent(media.photos[1]!))).toEqual(['photos', 'multimidias', 'photos_count']);
  });

  it('numbers each category from 1, and sends queued photos without a key', () => {
    const waiting = photo('q', { _id: 'q', property_id: 'p' });
    const sent = photoFields(settled(mediaOf([waiting, ...photos])));
    // The deleted photo 2 uses up no number and moves behind the others, so 3 gets position 3. The
    // count is five photos less the deleted one.
    expect(sent).toMatchObject({
      photos_count: 4,
      photos: {
        photos: [
          { db_id: undefined, position: 1, action: 'POST', cover_photo: true },
          { db_id: 1, position: 2, action: 'PUT' },
          { db_id: 3, position: 3 },
          { db_id: 2, action: 'DELETE' },
        ],
        videos: [{ db_id: 4, position: 1 }],
      },
    });
  });
});

// Photo 2 is private and is skipped in the first case. In the second the cover stays on photo 1
// although that is now private.
it.each([
  ['passes on to the first photo that is not', [photo(1), photo(2, { private: true }), photo(3)], 3],
  ['stays where there is no other', [photo(1), photo(2, { private: true })], 1],
])('a cover that is made private %s', (_, photos, db_id) =>
  expect(withChanged(mediaOf(photos), [photos[0]!], { private: true }).cover_photo).toMatchObject({ db_id }),
);

it('shows queued photos in their category, and drops those that have left the queue', () => {
  const waiting = { ...photo('q', { position: 1 }), _id: 'q', property_id: 'p' };
  // The photo "gone" has an `_id` but isn't in the queue passed below, so it is dropped. Photo 1
  // has no `_id` and stays.
  const record = { photos: [photo(1), photo('gone', { _id: 'gone' })], Photos: [waiting] };
  expect(photosOf(record, [waiting]).map(({ db_id }) => db_id)).toEqual(['q', 1]);
});

// One private item is enough to offer making the selection public.
it.each([
  [[photo(1)], 'photo_make_private'],
  [[photo(1), photo(2, { private: true })], 'photos_make_public'],
  [[video], 'video_make_private'],
  [[photo(1), video], 'medias_make_private'],
])('names the menu entry for the privacy of a selection: %#', (items, label) =>
  expect(privacyLabel(selectionOf(items))).toBe(label),
);

// With a slash at the end, nothing follows the last slash, so that "shorts" address is kept as
// typed. The last host merely ends in the same letters, without a dot before them.
it.each([
  ['https://www.youtube.com/watch?v=ab-1&t=4', 'https://www.youtube.com/watch?v=ab-1&t=4'],
  [' youtu.be/ab_1 ', 'https://youtu.be/ab_1'],
  ['https://m.youtube.com/shorts/ab1', 'https://youtu.be/ab1'],
  ['https://m.youtube.com/shorts/ab1/', 'https://m.youtube.com/shorts/ab1/'],
  ['https://www.youtube.com/embed/ab1?rel=0', 'https://www.youtube.com/embed/ab1?rel=0'],
  ['https://www.youtube.com/', ''],
  ['https://notyoutube.com/watch?v=ab1', ''],
])('stores the video %s as "%s"', (typed, stored) => expect(videoAddress(typed)).toBe(stored));

// Refused in turn for the scheme, a host without a dot, the space, and the scheme again.
it.each(['javascript:alert(1)', 'tour', 'meu tour.com', 'data:text/html,a.b'])('refuses the link "%s"', (typed) =>
  expect(webLink(typed)).toBeUndefined(),
);
