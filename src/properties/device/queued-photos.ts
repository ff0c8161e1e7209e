import type { CoverPhoto, Property, PropertyPhoto, QueuedPropertyPhoto } from '../property';

/** A photo in a stored record. Queued ones have the queue's key as `_id`. */
type Named = PropertyPhoto & { _id?: string };

/** Returns the object URL of a queued photo, which is valid until the app is closed. */
export type AddressOf = (id: string) => string | undefined;

/**
 * Gives queued photos their present object URLs: stored ones are from an earlier run of the app and no longer work. A
 * photo that was just uploaded keeps its URL until the record is updated.
 */
export function withLiveAddresses<T extends Property>(property: T, addressOf: AddressOf): T {
  const live = (id: unknown, url: string): string => (/^blob:/.test(url) ? (addressOf(String(id ?? '')) ?? '') : url);
  const cover = (chosen: CoverPhoto | null): CoverPhoto | null =>
    chosen && { ...chosen, url: live(chosen.db_id, chosen.url) };
  const photos = Object.fromEntries(
    // Older copies may have no photos.
    Object.entries(property.photos ?? {}).map(([category, list]) => [
      category,
      list.map((photo: Named) => ({ ...photo, url: live(photo._id, photo.url) })),
    ]),
  );
  return {
    ...property,
    photos,
    cover_photo: cover(property.cover_photo),
    cover_photo_private: cover(property.cover_photo_private),
  };
}

/** Adds a property's queued photos to the category "Photos", except for those that the record already has. */
export function withQueuedPhotos<T extends Property>(
  property: T,
  waiting: readonly QueuedPropertyPhoto[],
  addressOf: AddressOf,
): T {
  if (!waiting.length) return withLiveAddresses(property, addressOf);
  const ids = new Set(waiting.map((photo) => photo._id));
  const known = new Set<string>();
  const others = (photo: Named): boolean => {
    if (photo._id && ids.has(photo._id)) known.add(photo._id);
    return !photo._id || !ids.has(photo._id);
  };
  const photos = Object.fromEntries(
    Object.entries(property.photos ?? {}).map(([category, list]) => [category, list.filter(others)]),
  );
  photos['Photos'] = [
    ...(photos['Photos'] ?? []),
    ...waiting.map((photo) => ({ ...photo, private: photo.private ?? false })),
  ];
  const added = waiting.filter((photo) => photo.action === 'POST' && !known.has(photo._id)).length;
  return withLiveAddresses({ ...property, photos, photos_count: property.photos_count + added }, addressOf);
}
