import { type CoverPhoto, isValidDbId, type Property } from '../property';
import type { LocalPropertyDoc } from './properties-device.service';

/** Single changes of a property's photos, links and covers, so that an upload keeps other users' changes. */
export type MediaChanges = Partial<Pick<Property, 'photos' | 'multimidias' | 'cover_photo' | 'cover_photo_private'>>;

const MEDIA = new Set(['photos', 'photos_count', 'multimidias', 'cover_photo', 'cover_photo_private']);

/** Merges these changes with those that are still to be uploaded. */
export function toldMedia(stored: LocalPropertyDoc, changes: MediaChanges): MediaChanges {
  const told: MediaChanges = { ...stored.told };
  // Until a new property is uploaded, its copied photos have the keys of the originals.
  const isNamed = ({ upload_id }: { upload_id?: string }): boolean => isValidDbId(stored.db_id) || !!upload_id;
  const mayBeCover = (cover: CoverPhoto | null): boolean => !cover?.url || isNamed(cover);
  for (const [key, value] of Object.entries(changes) as [keyof MediaChanges, never][]) {
    // The form has changed the whole field, which is uploaded as a whole.
    if (stored.changed?.includes(key)) continue;
    if (key === 'multimidias') told.multimidias = merged(told.multimidias, value, linkKey);
    else if (key === 'photos')
      told.photos = { all: merged(listed(told.photos), listed(value).filter(isNamed), photoKey) };
    else if (mayBeCover(value)) told[key] = value;
  }
  return told;
}

/** The changed fields to upload as a whole, without the media whose single changes are uploaded. */
export function withoutToldMedia({ changed }: LocalPropertyDoc, keys: readonly string[]): string[] {
  return keys.filter((key) => !MEDIA.has(key) || changed?.includes(key));
}

const listed = (photos: Property['photos'] = {}): Property['photos'][string] => Object.values(photos).flat();
const photoKey = ({ db_id, upload_id }: Property['photos'][string][number]): string => upload_id ?? String(db_id);
const linkKey = ({ db_id, category, url }: Property['multimidias'][number]): string =>
  db_id ? String(db_id) : `${category} ${url}`;

function merged<T>(earlier: readonly T[] = [], later: readonly T[], keyOf: (item: T) => string): T[] {
  const items = new Map(earlier.map((item) => [keyOf(item), item]));
  for (const item of later) items.set(keyOf(item), { ...items.get(keyOf(item)), ...item });
  return [...items.values()];
}
