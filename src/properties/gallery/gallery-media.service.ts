import { computed, inject, Injectable, signal } from '@angular/core';
import { firstValueFrom, type Observable, tap } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { PlatformService } from '#core/environment/platform.service';
import { NoticeService } from '#core/notices/notice.service';
import { SyncService } from '#core/offline/sync.service';
import { keepAgency } from '#core/requests/keep-agency';
import { runEach } from '#widgets/lists/run-each';
import { PropertyChanges } from '../list/property-changes.service';
import type { Property, QueuedPropertyPhoto } from '../property';
import { PropertyPhotosService } from '../property-photos.service';
import { PropertiesService } from '../properties.service';
import { propertyRefusals } from '../server-refusals';
import {
  changedFields,
  type GalleryPhoto,
  isCover,
  isLink,
  isShown,
  itemsOf,
  type Media,
  type MediaItem,
  photoFields,
  photosOf,
  selectionOf,
  sentFields,
  settled,
  withChanged,
} from './media';

export type GalleryKeys = Pick<Property, '_id' | 'db_id' | 'code'>;
type Change = Partial<Pick<GalleryPhoto, 'private' | 'description'>>;

const NOTHING: Media = { photos: [], multimidias: [], cover_photo: null, cover_photo_private: null };
const INNER_COVER = propertyRefusals.coverIsInner;

/**
 * The stored photos, videos and covers of the property whose gallery is open. A change appears after it was saved. The
 * installed app saves to the device, which uploads later.
 */
@Injectable()
export class GalleryMedia {
  readonly #properties = inject(PropertiesService);
  readonly #photos = inject(PropertyPhotosService);
  readonly #changes = inject(PropertyChanges);
  readonly #sync = inject(SyncService);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #onDevice = inject(PlatformService).isInstalledApp;
  readonly #media = signal<Media | undefined>(undefined);
  /** Counts reads and writes, so that a late reply doesn't overwrite newer media. */
  #turn = 0;
  #database = '';

  keys: GalleryKeys = { db_id: '0', code: '0' };
  readonly media = computed(() => this.#media() ?? NOTHING);
  readonly items = computed(() => itemsOf(this.media()));
  /** Whether the media have been read or passed by the opener. */
  readonly known = computed(() => !!this.#media());
  readonly failure = signal<unknown>(undefined);
  /** Whether it is a partner's property, after it was read here. */
  readonly isNetwork = signal(false);
  /** The user's access level, after the property was read here. */
  readonly accessLevel = signal<string | null | undefined>(undefined);

  open(keys: GalleryKeys, media: Media): void {
    this.keys = keys;
    this.#media.set(media);
  }

  /** Reads the property when only its code is known. */
  async openByCode(code: string, database: string): Promise<void> {
    this.keys = { db_id: '', code };
    this.#database = database;
    this.failure.set(undefined);
    await this.updateGallery();
  }

  /** Reads the media again and shows the old ones until then. Resolves with false when it failed. */
  async updateGallery(): Promise<boolean> {
    const turn = ++this.#turn;
    try {
      const { _id, code, db_id } = this.keys;
      const { property, accessLevel } = await firstValueFrom(
        this.#properties.getProperty(_id, code, db_id, this.#database),
      );
      this.keys = { _id: property._id, code: property.code, db_id: property.db_id };
      const queue = property._id && (await firstValueFrom(this.#photos.getQueuedPhotosOfProperty(property._id)));
      const { multimidias, cover_photo, cover_photo_private } = property;
      const photos = photosOf(property.photos, queue ? Object.values(queue).flat() : undefined);
      this.accessLevel.set(accessLevel);
      this.isNetwork.set(!!property.network?.name);
      if (turn === this.#turn) this.#media.set({ photos, multimidias, cover_photo, cover_photo_private });
      return true;
    } catch (error) {
      this.failure.set(error);
      return false;
    }
  }

  /** Reads the media again, blocks the screen meanwhile, and tells a failure. */
  async reload(): Promise<void> {
    if (await this.#dialogs.during(this.updateGallery())) return;
    this.#notices.error('property_get_error');
  }

  /** Shows photos in an order that isn't saved. Their positions stay those of the stored order. */
  showOrder({ photos }: Media): void {
    this.#media.update((media) => media && { ...media, photos });
  }

  /** Saves order, categories and covers. */
  async arrange(media: Media): Promise<boolean> {
    const send = (next: Media): Observable<unknown> =>
      this.#properties.updatePropertyPhotos(
        { ...this.keys, ...this.#fieldsOf(next) },
        changedFields(next, this.media()),
      );
    const inner = media.photos.find((photo) => !photo.private && isCover(photo, media.cover_photo_private?.db_id));
    if (!(await this.#attempt(this.#save(media, send), 'update_error'))) return false;
    if (inner) await this.change([inner], { private: true });
    return true;
  }

  async remove(items: readonly MediaItem[], failure: string): Promise<boolean> {
    return this.#attempt(this.#save(withChanged(this.media(), items, { action: 'DELETE' })), failure);
  }

  /** Deletes one item. The server chooses a new cover by the same rule as `withCovers`. */
  async removeOne(item: MediaItem): Promise<boolean> {
    if (isLink(item)) return this.remove([item], 'slideshow_delete_video_error');
    if (this.#onDevice) return this.remove([item], 'slideshow_delete_photo_error');
    const send = (): Observable<unknown> => this.#photos.deletePropertyPhoto(this.keys.db_id, item.db_id!);
    const next = withChanged(this.media(), [item], { action: 'DELETE' });
    return this.#attempt(this.#save(next, send), 'slideshow_delete_photo_error');
  }

  /** Changes each item, also after a failure. Resolves with true when all succeeded. */
  async change(items: readonly MediaItem[], change: Change): Promise<boolean> {
    const errors = await this.#dialogs.during(this.#change(items, change));
    if (errors.some((error) => error.includes(INNER_COVER))) this.#notices.error('slideshow_update_inner_photo_error');
    if (errors.some((error) => !error.includes(INNER_COVER)))
      this.#notices.error(items.some(isLink) ? 'update_error' : 'slideshow_update_photo_error');
    if (errors.length) void this.updateGallery();
    return !errors.length;
  }

  async #change(items: readonly MediaItem[], change: Change): Promise<string[]> {
    const { Photos } = selectionOf(items);
    const here = keepAgency();
    const inner = this.media().cover_photo_private?.db_id;
    // The server refuses this itself.
    const stays = this.#onDevice && change.private === false;
    const refused: MediaItem[] = stays ? Photos.filter((photo) => isCover(photo, inner)) : [];
    const allowed = items.filter((item) => !refused.includes(item));
    const inRecord = allowed.filter((item) => this.#onDevice || isLink(item));
    const alone = allowed.filter((item) => !inRecord.includes(item));
    const outcomes = await runEach(alone, (photo) => this.#updatePhoto(photo, change));
    const errors = [...refused.map(() => INNER_COVER), ...outcomes.flatMap(({ error }) => error ?? [])];
    if (inRecord.length)
      await here(() => this.#save(withChanged(this.media(), inRecord, change))).then(
        () => this.#notices.show('gallery_updated'),
        (error) => errors.push(String(error)),
      );
    return errors;
  }

  #updatePhoto(photo: MediaItem, change: Change): Observable<unknown> {
    const form = new FormData();
    for (const [field, value] of Object.entries(change)) form.append(field, String(value));
    return this.#photos.updatePropertyPhoto(this.keys.db_id, photo.db_id!, form).pipe(
      tap((message) => {
        this.#saved(withChanged(this.media(), [photo], change));
        this.#notices.show(message);
      }),
    );
  }

  async #save(
    media: Media,
    send = (next: Media): Observable<unknown> =>
      this.#properties.updateProperty({ ...this.keys, ...this.#fieldsOf(next) }, changedFields(next, this.media())),
  ): Promise<void> {
    this.#turn++;
    const here = keepAgency();
    const all = settled(media);
    // Deleted photos from the queue aren't sent, because the server never had them.
    const isNamed = (photo: GalleryPhoto): boolean => isShown(photo) || !photo._id;
    const next = { ...all, photos: all.photos.filter(isNamed) };
    for (const photo of all.photos.filter(({ _id }) => _id))
      await here(() =>
        firstValueFrom(
          isShown(photo)
            ? this.#photos.updateQueuedPropertyPhoto(photo as QueuedPropertyPhoto)
            : this.#photos.deleteQueuedPropertyPhoto(photo._id!),
        ),
      );
    await here(() => firstValueFrom(send(next)));
    // The device's copy must keep deleted items until the deletion has been uploaded.
    if (this.#onDevice) this.#saved(next);
    else this.#saved({ ...next, photos: next.photos.filter(isShown), multimidias: next.multimidias.filter(isShown) });
  }

  /** The fields to save. The device needs complete lists, the server only the changes. */
  #fieldsOf(next: Media): Partial<Property> {
    return this.#onDevice
      ? { ...photoFields(next), multimidias: [...next.multimidias] }
      : sentFields(next, this.media());
  }

  #saved(media: Media): void {
    this.#turn++;
    this.#media.set(media);
    this.#sync.dataSync();
    this.#changes.tell();
  }

  async #attempt(work: Promise<void>, failure: string): Promise<boolean> {
    try {
      await this.#dialogs.during(work);
      return true;
    } catch {
      this.#notices.error(failure);
      // A colleague may have deleted the item.
      void this.updateGallery();
      return false;
    }
  }
}
