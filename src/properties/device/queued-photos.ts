import type { CoverPhoto, Property, PropertyPhoto, QueuedPropertyPhoto } from '../property';

/** A photo of a record on the device carries the key of its place in the queue. */
type Named = PropertyPhoto & { _id?: string };

/** Where this run of the app shows a photo, by its key in the queue. */
export type AddressOf = (id: string) => string | undefined;

/**
 * A property whose photos have the addresses of this run of the app, also for the moment in which one has gone up and
 * the record doesn't know it yet. Those that were written down in an earlier run lead nowhere.
 */
export function withLiveAddresses<T extends Property>(property: T, addressOf: AddressOf): T {
  const live = (id: unknown, url: string): string => (/^blob:/.test(url) ? (addressOf(String(id ?? '')) ?? '') : url);
  const cover = (chosen: CoverPhoto | null): CoverPhoto | null =>
    chosen && { ...chosen, url: live(chosen.db_id, chosen.url) };
  const photos = Object.fromEntries(
    // Records that nobody has opened for long may lack them.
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

/**
 * A property with the photos that still wait on the device, all under "Photos". Those that the
 * record names already aren't shown twice.
 */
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
