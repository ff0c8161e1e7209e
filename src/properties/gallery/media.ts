import type { MediaChanges } from '../device/told-media';
import type { CoverPhoto, Property, PropertyMultimedia, PropertyPhoto, QueuedPropertyPhoto } from '../property';

/** One that waits on the device has the key of its place in the queue, as `_id` and as `db_id`. */
export type GalleryPhoto = PropertyPhoto & Partial<Omit<QueuedPropertyPhoto, keyof PropertyPhoto>>;
export type MediaItem = GalleryPhoto | PropertyMultimedia;

/** All that a gallery shows. The photos stand in their order, those of all categories in one list. */
export interface Media {
  photos: readonly GalleryPhoto[];
  multimidias: readonly PropertyMultimedia[];
  cover_photo: CoverPhoto | null;
  cover_photo_private: CoverPhoto | null;
}

export interface SelectedMultimedia {
  Photos: readonly GalleryPhoto[];
  Videos: readonly PropertyMultimedia[];
  VirtualTour: readonly PropertyMultimedia[];
}

/** Where new photos go until somebody files them. */
export const DEFAULT_CATEGORY = 'photos';

/** An agency may call a category of photos "videos"; only photos have a file's name. */
export const isLink = (item: object): item is PropertyMultimedia =>
  !('image_name' in item) && 'category' in item && (item.category === 'videos' || item.category === 'virtual_tour');
export const isShown = ({ action }: MediaItem): boolean => action !== 'DELETE';
export const isCover = (photo: GalleryPhoto, dbId: CoverPhoto['db_id']): boolean =>
  !!dbId && String(dbId) === String(photo.db_id);
export const keyOf = (item: MediaItem): string =>
  isLink(item) ? `${item.category} ${item.db_id ?? item.url}` : `photo ${item.db_id}`;
export const coverOf = ({ db_id, url }: GalleryPhoto): CoverPhoto => ({ db_id, url });

export function byCategory(photos: readonly GalleryPhoto[]): Record<string, GalleryPhoto[]> {
  return Object.groupBy(photos, (photo) => photo.category) as Record<string, GalleryPhoto[]>;
}

/** A record's photos, each in the category that it names itself. `waiting` is the device's queue, where it has been read. */
export function photosOf(photos: Property['photos'], waiting?: readonly QueuedPropertyPhoto[]): GalleryPhoto[] {
  const named: GalleryPhoto[] = Object.entries(photos).flatMap(([key, list]) => (key === 'accessLevel' ? [] : list));
  const queued = waiting?.map((photo): GalleryPhoto => ({ private: false, ...photo }));
  const all = queued ? [...named.filter((photo) => !photo._id), ...queued] : named;
  return inOrder(all.map((photo) => (photo._id ? { ...photo, db_id: photo._id } : photo)));
}

/** By their positions; the categories keep their order. */
export function inOrder(photos: readonly GalleryPhoto[]): GalleryPhoto[] {
  return Object.values(byCategory(photos)).flatMap((list) => list.sort((a, b) => a.position - b.position));
}

export function selectionOf(items: readonly MediaItem[]): SelectedMultimedia {
  const links = items.filter(isLink);
  return {
    Photos: items.filter((item): item is GalleryPhoto => !isLink(item)),
    Videos: links.filter(({ category }) => category === 'videos'),
    VirtualTour: links.filter(({ category }) => category === 'virtual_tour'),
  };
}

/** The photos by category, then the videos, then the tours. */
export function itemsOf({ photos, multimidias }: Pick<Media, 'photos' | 'multimidias'>): MediaItem[] {
  const { Videos, VirtualTour } = selectionOf(multimidias);
  return [...Object.values(byCategory(photos)).flat(), ...Videos, ...VirtualTour].filter(isShown);
}

export function withChanged(
  media: Media,
  items: readonly MediaItem[],
  change: Partial<Pick<PropertyPhoto, 'private' | 'description'>> | { action: 'DELETE' },
): Media {
  const keys = new Set(items.map(keyOf));
  const changed = <T extends MediaItem>(item: T): T => (keys.has(keyOf(item)) ? { ...item, ...change } : item);
  const photos = media.photos.map(changed);
  // What is to stay inside can't go on standing for the property outside.
  const hides = 'private' in change && change.private && items.some((item) => isItsCover(media, item));
  const next = hides ? firstPublic(photos) : undefined;
  return {
    ...media,
    photos,
    multimidias: media.multimidias.map(changed),
    ...(next && { cover_photo: coverOf(next) }),
  };
}

const isItsCover = ({ cover_photo }: Media, item: MediaItem): boolean =>
  !isLink(item) && isCover(item, cover_photo?.db_id);

const inView = (photos: readonly GalleryPhoto[]): GalleryPhoto[] =>
  Object.values(byCategory(photos.filter(isShown))).flat();
const firstPublic = (photos: readonly GalleryPhoto[]): GalleryPhoto | undefined =>
  inView(photos).find((photo) => !photo.private);

/** Each of the photos goes to the end of the category that it names. */
export function withFiled(media: Media, filed: readonly GalleryPhoto[]): Media {
  const keys = new Set(filed.map(keyOf));
  return { ...media, photos: [...media.photos.filter((photo) => !keys.has(keyOf(photo))), ...filed] };
}

/** Covers are photos that are there. The public one passes to the first photo that everybody may see. */
export function withCovers(media: Media): Media {
  const shown = inView(media.photos);
  const chosen = (cover: CoverPhoto | null): GalleryPhoto | undefined =>
    shown.find((photo) => isCover(photo, cover?.db_id));
  const cover = chosen(media.cover_photo) ?? firstPublic(shown);
  const inner = chosen(media.cover_photo_private);
  const noInner = media.cover_photo_private?.url ? { url: '' } : media.cover_photo_private;
  return {
    ...media,
    cover_photo: cover ? coverOf(cover) : { url: '' },
    cover_photo_private: inner ? coverOf(inner) : noInner,
  };
}

/** As a save leaves it: each category counted from 1, and every photo marked with what is to become of it. */
export function settled(given: Media): Media {
  const media = withCovers(given);
  const marked = (photo: GalleryPhoto, index: number): GalleryPhoto => {
    const placed = { ...photo, position: index + 1 };
    if (!photo._id) return { ...placed, action: photo.action === 'CLONE' ? 'CLONE' : 'PUT' };
    return {
      ...placed,
      action: 'POST',
      cover_photo: isCover(photo, media.cover_photo?.db_id),
      cover_photo_private: isCover(photo, media.cover_photo_private?.db_id),
    };
  };
  const shown = Object.values(byCategory(media.photos.filter(isShown))).flatMap((list) => list.map(marked));
  return { ...media, photos: [...shown, ...media.photos.filter((photo) => !isShown(photo))] };
}

/** What the property's record says of its photos. The server knows nothing of the queue's keys. */
export function photoFields({ photos, cover_photo, cover_photo_private }: Media): Partial<Property> {
  const named = photos.map((photo) => (photo._id ? { ...photo, db_id: undefined } : photo));
  return { photos: byCategory(named), photos_count: photos.filter(isShown).length, cover_photo, cover_photo_private };
}

/**
 * The same for the server, which has them already: no more than what is changed here, for others may have changed the
 * rest meanwhile. What one doesn't name stays. Photos that wait on the device go up by themselves.
 */
export function changedFields(next: Media, known: Media): MediaChanges {
  const before = new Map(known.photos.map((photo) => [photo.db_id, photo]));
  const stored = next.photos.filter(({ _id }) => !_id);
  const isOrdered = stored.some((photo) => isShown(photo) && photo.position !== before.get(photo.db_id)?.position);
  const changed = ({ db_id, upload_id, action, position, category, ...photo }: GalleryPhoto): Partial<GalleryPhoto> => {
    const was = before.get(db_id);
    return {
      db_id,
      // The copy has been asked for already; this changes it.
      action: action === 'CLONE' ? 'PUT' : action,
      ...(upload_id && { upload_id }),
      ...(isOrdered && { position }),
      ...(category !== was?.category && { category }),
      ...(was && photo.private !== was.private && { private: photo.private }),
      ...(was && photo.description !== was.description && { description: photo.description }),
    };
  };
  // A cover that is deleted passes to the next photo by itself, and one that waits comes with its upload.
  const chosen = (name: 'cover_photo' | 'cover_photo_private'): MediaChanges => {
    const [now, was] = [next[name]?.db_id, known[name]?.db_id].map((key) => String(key || ''));
    const comesAlone = next.photos.some(
      (photo) => (!isShown(photo) && isCover(photo, was)) || (photo._id && isCover(photo, now)),
    );
    const upload_id = stored.find((photo) => isCover(photo, now))?.upload_id;
    return now === was || comesAlone ? {} : { [name]: upload_id ? { ...next[name], upload_id } : next[name] };
  };
  return {
    photos: { all: stored.map(changed) as PropertyPhoto[] },
    multimidias: next.multimidias.filter((item) => !known.multimidias.includes(item)),
    ...chosen('cover_photo'),
    ...chosen('cover_photo_private'),
  };
}

/** The words of the entry that makes a selection private, or public where some of it is private. */
export function privacyLabel({ Photos, Videos }: SelectedMultimedia): string {
  const chosen = [...Photos, ...Videos];
  const kind = Photos.length && Videos.length ? 'media' : Videos.length ? 'video' : 'photo';
  return `${kind}${chosen.length > 1 ? 's' : ''}_make_${chosen.some((item) => item.private) ? 'public' : 'private'}`;
}
