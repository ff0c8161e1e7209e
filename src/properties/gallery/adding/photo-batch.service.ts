import { DestroyRef, inject, Injectable, type Signal, signal } from '@angular/core';
import { defer, finalize, firstValueFrom, type Observable } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { PlatformService } from '#core/environment/platform.service';
import { resizeImage } from '#core/files/image-file-utils';
import { MEDIUM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { keepAgency } from '#core/requests/keep-agency';
import { isUnanswered } from '#core/requests/request-error';
import { ImageOutput } from '#core/utils/enumerations';
import { runEach } from '#widgets/lists/run-each';
import { PropertyChanges } from '../../list/property-changes.service';
import { isValidDbId } from '../../property';
import { photoForm } from '../../photo-form';
import { PropertyPhotosService } from '../../property-photos.service';
import { GalleryMedia } from '../gallery-media.service';
import { DEFAULT_CATEGORY, type GalleryPhoto, withFiled } from '../media';
import { PhotoCategoryFormComponent } from './photo-category-form.component';

/** A picture to upload. `read` loads it only when its turn comes, because many photos would fill a phone's memory. */
export interface PickedPicture {
  name: string;
  read: () => Promise<File>;
  /** Stays the same when the upload is repeated, so that the server doesn't store the photo twice. */
  upload_id: string;
  /** Taken with the camera, which limits its size. */
  isCapture: boolean;
}

export const picked = (name: string, read: PickedPicture['read'], isCapture = false): PickedPicture => ({
  name,
  read,
  upload_id: crypto.randomUUID(),
  isCapture,
});

/** Uploads picked pictures, a few at a time. Offline, the installed app puts them into the device's queue. */
@Injectable()
export class PhotoBatch {
  readonly #gallery = inject(GalleryMedia);
  readonly #photos = inject(PropertyPhotosService);
  readonly #changes = inject(PropertyChanges);
  readonly #platform = inject(PlatformService);
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #life = inject(DestroyRef);

  /** Set while pictures are resized and uploaded. */
  readonly progress = signal<{ done: number; count: number } | undefined>(undefined);
  /** The pictures of the last batch that failed. */
  readonly failed = signal<readonly PickedPicture[]>([]);

  /** Resolves with true when the new photos are in their categories and can be sorted. */
  async uploadPhotos(pictures: readonly PickedPicture[], categories: Signal<readonly string[]>): Promise<boolean> {
    if (!pictures.length || this.progress()) return false;
    const here = keepAgency();
    const prepared = await this.#prepareAll(pictures);
    // After a failure, uploaded photos stay in the default category. Those for the queue still have to be stored.
    const newPhotos = this.failed().length ? prepared.filter((photo) => photo.property_id) : prepared;
    // Show the uploaded ones, or the user would pick them again.
    if (newPhotos.length < prepared.length) void here(() => this.#gallery.updateGallery());
    if (!newPhotos.length) return false;
    // If the gallery was closed in the meantime, the photos stay in the default category.
    const filed = this.#life.destroyed
      ? newPhotos.filter((photo) => photo.property_id)
      : await this.#openPhotoSettingsModal(newPhotos, categories());
    if (!filed) {
      for (const { property_id, url } of newPhotos) if (property_id) URL.revokeObjectURL(url);
      void here(() => this.#gallery.updateGallery());
      return false;
    }
    const kept = await this.#dialogs.during(here(() => this.#queue(filed)));
    return !!kept.length && here(() => this.#gallery.arrange(withFiled(this.#gallery.media(), kept)));
  }

  async #prepareAll(pictures: readonly PickedPicture[]): Promise<GalleryPhoto[]> {
    const count = pictures.length;
    const here = keepAgency();
    this.failed.set([]);
    this.progress.set({ done: 0, count });
    const direct =
      !this.#platform.isInstalledApp ||
      (isValidDbId(this.#gallery.keys.db_id) && (await firstValueFrom(this.#platform.hasConnection())));
    const there = this.#gallery.media().photos.filter(({ category }) => category === DEFAULT_CATEGORY).length;
    const slots: (GalleryPhoto | undefined)[] = [];
    const prepare = ([index, picture]: [number, PickedPicture]): Observable<unknown> =>
      defer(async () => (slots[index] = await this.#prepareImage(picture, there, index, direct))).pipe(
        finalize(() => this.progress.update((before) => before && { count, done: before.done + 1 })),
      );
    const all = [...pictures.entries()];
    // The server makes the first uploaded photo the cover, so upload that one before the others.
    const ahead = this.#gallery.media().photos.length ? 0 : 1;
    await here(() => runEach(all.slice(0, ahead), prepare));
    await here(() => runEach(all.slice(ahead), prepare));
    this.progress.set(undefined);
    this.failed.set(pictures.filter((_, index) => !slots[index]));
    if (this.failed().length) this.#notices.error('photo_insert_error');
    this.#changes.tell();
    return slots.filter((photo) => !!photo);
  }

  async #prepareImage(
    { name, read, upload_id, isCapture }: PickedPicture,
    there: number,
    index: number,
    direct: boolean,
  ): Promise<GalleryPhoto> {
    const photo = { image_name: name, description: '', category: DEFAULT_CATEGORY, private: false };
    const { _id, db_id, code } = this.#gallery.keys;
    const here = keepAgency();
    const file = await read();
    const { file_data } = await firstValueFrom(resizeImage(file, ImageOutput.Blob));
    if (direct)
      try {
        const position = there + index + 1;
        const form = await photoForm(file_data, { ...photo, position, upload_id });
        const { id, url, image_key } = await here(() => firstValueFrom(this.#photos.insertPropertyPhoto(db_id, form)));
        return { ...photo, position, db_id: id, url, image_key };
      } catch (error) {
        // The device is online, but the services don't answer: use the queue.
        if (!isUnanswered(error)) throw error;
      }
    if (!_id) throw new Error('The device has no copy of the property.');
    const queued = { ...photo, upload_id, property_id: _id };
    // The queue's upload scales it.
    if (isCapture) return { ...queued, position: there || 1, property_code: code, url: URL.createObjectURL(file) };
    return {
      ...queued,
      position: there,
      url: URL.createObjectURL(file_data),
      ...(isValidDbId(code) && { property_code: code }),
      ...(isValidDbId(db_id) && { property_db_id: Number(db_id) }),
    };
  }

  #openPhotoSettingsModal(
    propertyPhotos: readonly GalleryPhoto[],
    categoryList: readonly string[],
  ): Promise<readonly GalleryPhoto[] | undefined> {
    return this.#navigation.openModal(
      PhotoCategoryFormComponent,
      { propertyPhotos, categoryList },
      { ...MEDIUM, closeOnOutside: false },
    );
  }

  /** Puts photos that aren't on the server into the queue, and returns all that are stored now. */
  async #queue(photos: readonly GalleryPhoto[]): Promise<GalleryPhoto[]> {
    const kept: GalleryPhoto[] = [];
    const here = keepAgency();
    for (const photo of photos) {
      const { property_id } = photo;
      try {
        const queued =
          property_id && (await here(() => firstValueFrom(this.#photos.queuePropertyPhoto({ ...photo, property_id }))));
        kept.push(queued ? { ...photo, _id: queued.id, db_id: queued.id } : photo);
      } catch {
        this.#notices.error('photo_insert_error');
      }
    }
    return kept;
  }
}
