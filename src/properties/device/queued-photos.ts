import type { CoverPhoto, Property, PropertyPhoto, QueuedPropertyPhoto } from '../property';

/** A photo of a record on the device carries the key of its place in the queue. */
type Named = PropertyPhoto & { _id?: string };

/**
 * A property whose waiting photos have the addresses of this run of the app; those that were written
 * down in an earlier one lead nowhere.
 */
export function withLiveAddresses<T extends Property>(property: T, waiting: readonly QueuedPropertyPhoto[]): T {
  if (!waiting.length) return property;
  const addresses = new Map(waiting.map(({ _id, url }) => [_id, url]));
  const live = (photo: Named): Named => ({ ...photo, url: addresses.get(photo._id ?? '') ?? photo.url });
  const cover = (chosen: CoverPhoto | null): CoverPhoto | null =>
    chosen && { ...chosen, url: addresses.get(String(chosen.db_id)) ?? chosen.url };
  const photos = Object.fromEntries(
    Object.entries(property.photos).map(([category, list]) => [category, list.map(live)]),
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
export function withQueuedPhotos<T extends Property>(property: T, waiting: readonly QueuedPropertyPhoto[]): T {
  if (!waiting.length) return property;
  const ids = new Set(waiting.map((photo) => photo._id));
  const known = new Set<string>();
  const others = (photo: Named): boolean => {
    if (photo._id && ids.has(photo._id)) known.add(photo._id);
    return !photo._id || !ids.has(photo._id);
  };
  const photos = Object.fromEntries(
    Object.entries(property.photos).map(([category, list]) => [category, list.filter(others)]),
  );
  photos['Photos'] = [
    ...(photos['Photos'] ?? []),
    ...waiting.map((photo) => ({ ...photo, private: photo.private ?? false })),
  ];
  const added = waiting.filter((photo) => photo.action === 'POST' && !known.has(photo._id)).length;
  return withLiveAddresses({ ...property, photos, photos_count: property.photos_count + added }, waiting);
}
