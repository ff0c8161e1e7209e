import type { MediaChanges } from '../device/told-media';
import type { CoverPhoto, Property, PropertyMultimedia, PropertyPhoto, QueuedPropertyPhoto } from '../property';

/** A photo in the gallery. A queued one has the queue's key as `_id` and `db_id`. */
export type GalleryPhoto = PropertyPhoto & Partial<Omit<QueuedPropertyPhoto, keyof PropertyPhoto>>;
export type MediaItem = GalleryPhoto | PropertyMultimedia;

/** The content of a gallery. `photos` has those of all categories in their order. */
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

/** The category of new photos until the user chooses another. */
export const DEFAULT_CATEGORY = 'photos';

/** Whether the item is a link. Photos have an `image_name`, also in a category that the agency calls "videos". */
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

/** The photos of a record as one list. `waiting` is the device's queue, if it has been read. */
export function photosOf(photos: Property['photos'], waiting?: readonly QueuedPropertyPhoto[]): GalleryPhoto[] {
  const named: GalleryPhoto[] = Object.entries(photos).flatMap(([key, list]) => (key === 'accessLevel' ? [] : list));
  const queued = waiting?.map((photo): GalleryPhoto => ({ private: false, ...photo }));
  const all = queued ? [...named.filter((photo) => !photo._id), ...queued] : named;
  return inOrder(all.map((photo) => (photo._id ? { ...photo, db_id: photo._id } : photo)));
}

/** Sorts the photos of each category by position. Categories keep their order. */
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

/** The photos by category, then the videos and tours in their order. */
export const itemsOf = ({ photos, multimidias }: Pick<Media, 'photos' | 'multimidias'>): MediaItem[] =>
  [...Object.values(byCategory(photos)).flat(), ...multimidias.filter(isLink)].filter(isShown);

export function withChanged(
  media: Media,
  items: readonly MediaItem[],
  change: Partial<Pick<PropertyPhoto, 'private' | 'description'>> | { action: 'DELETE' },
): Media {
  const keys = new Set(items.map(keyOf));
  const changed = <T extends MediaItem>(item: T): T => (keys.has(keyOf(item)) ? { ...item, ...change } : item);
  const photos = media.photos.map(changed);
  // A private photo can't be the public cover, so the next public one becomes it.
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

/** Moves the photos to the end of their new categories. */
export function withFiled(media: Media, filed: readonly GalleryPhoto[]): Media {
  const keys = new Set(filed.map(keyOf));
  return { ...media, photos: [...media.photos.filter((photo) => !keys.has(keyOf(photo))), ...filed] };
}

/** Replaces covers that are deleted. The public cover becomes the first public photo. */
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

/** The media to save: with positions from 1 in each category, and the action for each photo. */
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

/** The record's fields for photos and covers, without the keys of the queue. */
export function photoFields({ photos, cover_photo, cover_photo_private }: Media): Partial<Property> {
  const named = photos.map((photo) => (photo._id ? { ...photo, db_id: undefined } : photo));
  return { photos: byCategory(named), photos_count: photos.filter(isShown).length, cover_photo, cover_photo_private };
}

/**
 * Only the changed photos, links and covers, for the server. Others stay as they are there, because a colleague may have
 * changed them. Queued photos are uploaded separately.
 */
export function changedFields(next: Media, known: Media): MediaChanges {
  const before = new Map(known.photos.map((photo) => [photo.db_id, photo]));
  const stored = next.photos.filter(({ _id }) => !_id);
  const isOrdered = stored.some((photo) => {
    const was = before.get(photo.db_id);
    return was && isShown(photo) && photo.position !== was.position;
  });
  const changed = ({ db_id, upload_id, action, position, category, ...photo }: GalleryPhoto): Partial<GalleryPhoto> => {
    const was = before.get(db_id);
    return {
      db_id,
      // The copy was already requested, so this is a change of it.
      action: action === 'CLONE' ? 'PUT' : action,
      ...(upload_id && { upload_id }),
      ...((isOrdered || !was) && { position }),
      ...(category !== was?.category && { category }),
      ...(was && photo.private !== was.private && { private: photo.private }),
      ...(was && photo.description !== was.description && { description: photo.description }),
    };
  };
  // The server replaces a deleted cover itself. A queued photo becomes the cover when it is uploaded.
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

/**
 * The changes as a browser sends them. With deleted photos go the number of those left, and new covers for deleted ones:
 * other services may not choose these themselves.
 */
export function sentFields(next: Media, known: Media): Partial<Property> {
  const gone = next.photos.filter((photo) => !isShown(photo));
  const replaced = (['cover_photo', 'cover_photo_private'] as const).filter((name) =>
    gone.some((photo) => isCover(photo, known[name]?.db_id)),
  );
  return {
    ...changedFields(next, known),
    ...(gone.length && { photos_count: next.photos.length - gone.length }),
    ...Object.fromEntries(replaced.map((name) => [name, next[name]])),
  };
}

/** The text of the menu entry that makes the selected items private, or public if any of them is private. */
export function privacyLabel({ Photos, Videos }: SelectedMultimedia): string {
  const chosen = [...Photos, ...Videos];
  const kind = Photos.length && Videos.length ? 'media' : Videos.length ? 'video' : 'photo';
  return `${kind}${chosen.length > 1 ? 's' : ''}_make_${chosen.some((item) => item.private) ? 'public' : 'private'}`;
}
