import type { StoredFile } from '#local/files/files';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import type { CoverPhoto, PropertyMultimedia, PropertyPhoto } from '#properties/property';
import type { StoredMultimedia, StoredPhoto, StoredProperty } from './property-records.ts';

type Media = Pick<StoredProperty, 'photos' | 'multimidias' | 'last_media' | 'cover_photo' | 'cover_photo_private'>;

interface SentMedia {
  photos?: readonly PropertyPhoto[];
  photos_count?: number;
  multimidias?: readonly PropertyMultimedia[];
  cover_photo?: CoverPhoto | null;
  cover_photo_private?: CoverPhoto | null;
}

const PICTURES = ['image/jpeg', 'image/png', 'image/webp', 'image/gif', 'image/avif', 'image/heic', 'image/svg+xml'];

/** Whether the file belongs to one property. The demo's pictures are shared, so they are never deleted. */
const isOwn = (key: string): boolean => key.startsWith('properties/');

/** Stores a picture for one property. */
export function keepPicture(
  { files }: Pick<Services, 'files'>,
  { type, content }: StoredFile,
  small?: StoredFile,
): Pick<StoredPhoto, 'url' | 'image_key'> {
  if (!PICTURES.includes(type)) refuse(400, 'Invalid image');
  const image_key = `properties/${crypto.randomUUID()}`;
  if (small && PICTURES.includes(small.type)) files.putSmall(image_key, small.type, small.content);
  return { image_key, url: files.put(image_key, type, content) };
}

export function forgetPictures({ files }: Pick<Services, 'files'>, photos: readonly StoredPhoto[]): void {
  for (const { image_key } of photos) if (isOwn(image_key)) files.remove(image_key);
}

/** Copies the file of another property's photo. */
export function copyPicture(
  services: Pick<Services, 'files'>,
  photo: StoredPhoto,
): Pick<StoredPhoto, 'url' | 'image_key'> {
  const key = /[?&]key=([\w-]+)/.exec(photo.url)?.[1] ?? '';
  const file = isOwn(photo.image_key) && services.files.get(photo.image_key, key);
  if (!file) return { url: photo.url, image_key: photo.image_key };
  const small = services.files.get(photo.image_key, key, true)!;
  return keepPicture(services, file, small.content.length < file.content.length ? small : undefined);
}

/**
 * The changes that a request makes to a property's photos and videos. Missing entries stay, as the client may have an
 * older copy. New photos aren't part of it: clients upload them one by one.
 */
export function mediaChanges(
  services: Pick<Services, 'files'>,
  before: Media,
  sent: SentMedia,
  source?: readonly StoredPhoto[],
): Partial<Media> {
  const changes: Partial<Media> = {};
  let last = before.last_media;
  /** The new keys of copied photos, by the original's key. */
  const copied = new Map<number, number>();
  if (sent.photos) {
    const { photos } = sent;
    // In older records several copied photos may have the same key, so compare `upload_id` too.
    const sentAs = (known: StoredPhoto): PropertyPhoto | undefined =>
      photos.find((photo) => Number(photo.db_id) === known.db_id && isSamePhoto(photo, known)) ??
      photos.find((photo) => isSamePhoto(photo, known));
    const kept = before.photos.filter((photo) => sentAs(photo)?.action !== 'DELETE');
    forgetPictures(
      services,
      before.photos.filter((photo) => !kept.includes(photo)),
    );
    const copies = sent.photos
      // A client that got no reply sends the same copy again.
      .filter((photo) => photo.action === 'CLONE' && !(photo.upload_id && kept.some((one) => isSamePhoto(photo, one))))
      .flatMap((photo) => {
        const original = source?.find((known) => known.url === photo.url);
        if (!original) return [];
        copied.set(Number(photo.db_id), ++last);
        const { upload_id: _, ...copy } = { ...original, ...copyPicture(services, original), ...shownAs(photo) };
        return [{ ...copy, db_id: last, ...(photo.upload_id && { upload_id: photo.upload_id }) }];
      });
    changes.photos = [
      ...kept.map((photo) => {
        const change = sentAs(photo);
        return change && change.action !== 'CLONE' ? { ...photo, ...shownAs(change) } : photo;
      }),
      ...copies,
    ];
  }
  if (sent.multimidias) {
    const links = sent.multimidias;
    // A client may send a new link again before it knows the link's key.
    const sentAs = (known: StoredMultimedia): PropertyMultimedia | undefined =>
      links.find((item) => (item.db_id ? Number(item.db_id) === known.db_id : isSameLink(item, known)));
    const kept = before.multimidias
      .filter((item) => sentAs(item)?.action !== 'DELETE')
      .map((item) => ({ ...item, ...videoOf(sentAs(item)) }));
    const fresh = links.filter((item) => !item.db_id && item.action !== 'DELETE');
    const added = fresh
      .filter((item, index) => ![...kept, ...fresh.slice(0, index)].some((other) => isSameLink(item, other)))
      .map((item) => ({ ...videoOf(item), db_id: ++last }) as StoredMultimedia);
    changes.multimidias = [...kept, ...added];
  }
  if (last !== before.last_media) changes.last_media = last;
  const here = (cover: CoverPhoto | null | undefined): CoverPhoto | null | undefined =>
    cover && !before.photos.length ? { ...cover, db_id: copied.get(Number(cover.db_id)) ?? 0 } : cover;
  // Clients that delete photos send the number of those left, and new covers in place of deleted ones. If a colleague has
  // chosen another cover since, it stays.
  const { photos } = changes;
  const gone = photos && sent.photos_count !== undefined ? before.photos.filter((one) => !hasPhoto(photos, one)) : [];
  const stays = (cover: CoverPhoto | null): boolean => !!gone.length && !!cover && !hasPhoto(gone, cover);
  const chosen = {
    cover_photo: stays(before.cover_photo) ? undefined : here(sent.cover_photo),
    cover_photo_private: stays(before.cover_photo_private) ? undefined : here(sent.cover_photo_private),
  };
  return { ...changes, ...covers(changes.photos ?? before.photos, before, chosen) };
}

/** The fields of a stored photo that a request may change. */
function shownAs({
  position,
  description,
  category,
  private: isPrivate,
}: Partial<PropertyPhoto>): Partial<StoredPhoto> {
  return {
    ...(position !== undefined && { position: Number(position) || 0 }),
    ...(description !== undefined && { description }),
    ...(category && { category }),
    ...(isPrivate !== undefined && { private: isPrivate }),
  };
}

/** After copying a photo, clients know only the `upload_id` that they gave it, until they read its key. */
const isSamePhoto = ({ db_id, upload_id }: Partial<PropertyPhoto>, known: StoredPhoto): boolean =>
  upload_id ? upload_id === known.upload_id : Number(db_id) === known.db_id;

const hasPhoto = (photos: readonly StoredPhoto[], { db_id }: Pick<CoverPhoto, 'db_id'>): boolean =>
  photos.some((photo) => photo.db_id === Number(db_id));

const isSameLink = (one: PropertyMultimedia, other: PropertyMultimedia): boolean =>
  one.category === other.category && one.url === other.url;

function videoOf(item: PropertyMultimedia | undefined): Partial<StoredMultimedia> {
  if (!item) return {};
  const { category, url, position, private: isPrivate = false, description = '' } = item;
  if (!/^(https?:\/|\/files)\//i.test(url)) refuse(400, 'Invalid address');
  return { category, url, position: Number(position) || 1, private: isPrivate, description };
}

/** The photos by category, each sorted by position. Categories keep the order in which they first appear. */
export function photosByCategory<T extends Pick<StoredPhoto, 'category' | 'position'>>(
  photos: readonly T[],
): Record<string, T[]> {
  const groups: Record<string, T[]> = Object.create(null);
  for (const photo of photos) (groups[photo.category] ??= []).push(photo);
  for (const group of Object.values(groups)) group.sort((a, b) => a.position - b.position);
  return groups;
}

const coverOf = (photo: StoredPhoto | undefined): CoverPhoto | null =>
  photo ? { db_id: photo.db_id, url: photo.url } : null;

/** The default cover: the first photo that isn't private. */
export function firstCover(photos: readonly StoredPhoto[]): CoverPhoto | null {
  const shown = Object.values(photosByCategory(photos)).flat();
  return coverOf(shown.find((photo) => !photo.private));
}

/** The covers after a change. A cover must be one of the property's photos. */
export function covers(
  photos: readonly StoredPhoto[],
  before: Partial<Pick<Media, 'cover_photo' | 'cover_photo_private'>>,
  sent: SentMedia = {},
): Pick<Media, 'cover_photo' | 'cover_photo_private'> {
  const chosen = (cover: CoverPhoto | null | undefined): CoverPhoto | null =>
    coverOf(
      photos.find((one) => !!cover && isSamePhoto(cover, one)) ??
        photos.find((one) => !!cover?.url && one.url === cover.url),
    );
  const inner = sent.cover_photo_private === undefined ? before.cover_photo_private : sent.cover_photo_private;
  return {
    cover_photo: chosen(sent.cover_photo) ?? chosen(before.cover_photo) ?? firstCover(photos),
    cover_photo_private: chosen(inner),
  };
}
