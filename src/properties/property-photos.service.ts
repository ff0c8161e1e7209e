import { inject, Injectable } from '@angular/core';
import { from, map, type Observable } from 'rxjs';
import { download } from '#core/files/image-file-utils';
import type { DeviceDatabase } from '#core/offline/device-database';
import { DeviceDatabases, type StoreOwner } from '#core/offline/device-databases.service';
import type { OfflineDocument } from '#core/offline/offline-document';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';
import type { QueuedPropertyPhoto } from './property';

export interface StoredPropertyPhoto {
  id: number;
  url: string;
  image_key: string;
}

/** A queued photo. It includes the picture, because object URLs end with the app's run. */
type QueueDocument = OfflineDocument & { photo: Omit<QueuedPropertyPhoto, '_id' | 'url'>; picture: Blob };

/** In milliseconds. */
const A_WHILE = 60_000;

/** Uploads and changes photos of properties, and manages the device's queue of photos to upload. */
@Injectable({ providedIn: 'root' })
export class PropertyPhotosService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);
  readonly #stores = inject(DeviceDatabases);
  /** The object URLs of queued pictures, by the queue's key. */
  readonly #addresses = new Map<string, string>();

  insertPropertyPhoto(propertyDbId: string | number, form: FormData): Observable<StoredPropertyPhoto> {
    return this.#requests.new_postForm(`${this.#property(propertyDbId)}/photos`, form, 'id');
  }

  /** Emits the translation key of the success message. */
  updatePropertyPhoto(propertyDbId: string | number, photoDbId: string | number, form: FormData): Observable<string> {
    return this.#requests
      .new_postForm<{ message: string }>(this.#photo(propertyDbId, photoDbId), form)
      .pipe(map((reply) => reply.message));
  }

  deletePropertyPhoto(propertyDbId: string | number, photoDbId: string | number): Observable<unknown> {
    return this.#requests.new_delete(this.#photo(propertyDbId, photoDbId));
  }

  queuePropertyPhoto(photo: Omit<QueuedPropertyPhoto, '_id'>): Observable<{ id: string }> {
    return from(this.#queue(photo));
  }

  updateQueuedPropertyPhoto({ _id, url: _url, ...photo }: QueuedPropertyPhoto): Observable<unknown> {
    return from(
      this.#store().change(_id, (stored) => ({
        ...stored,
        photo: { ...stored.photo, ...photo },
        last_updated_at: Date.now(),
      })),
    );
  }

  /** The queued photos of a property by category. */
  getQueuedPhotosOfProperty(propertyId: string): Observable<Record<string, QueuedPropertyPhoto[]>> {
    return this.getPropertyPhotosToSync().pipe(
      map((photos) => {
        const groups: Record<string, QueuedPropertyPhoto[]> = {};
        for (const photo of photos) if (photo.property_id === propertyId) (groups[photo.category] ??= []).push(photo);
        return groups;
      }),
    );
  }

  /** All queued photos in the order in which they were added. */
  getPropertyPhotosToSync(owner?: StoreOwner): Observable<QueuedPropertyPhoto[]> {
    return from(this.#store(owner).all()).pipe(
      map((stored) =>
        stored
          .sort((a, b) => a.photo.position - b.photo.position)
          .map(({ _id, photo, picture }) => ({ ...photo, _id, url: this.#addressOf(_id, picture) })),
      ),
    );
  }

  /** The object URL of a photo in the queue. It stays valid for a while after the photo was removed. */
  readonly addressOf = (id: string): string | undefined => this.#addresses.get(id);

  deleteQueuedPropertyPhoto(id: string, owner?: StoreOwner): Observable<unknown> {
    // Wait until screens have replaced it by the server's address.
    setTimeout(() => {
      URL.revokeObjectURL(this.#addresses.get(id) ?? '');
      this.#addresses.delete(id);
    }, A_WHILE);
    return from(this.#store(owner).remove(id));
  }

  async #queue({ url, ...photo }: Omit<QueuedPropertyPhoto, '_id'>): Promise<{ id: string }> {
    const store = this.#store();
    const picture = await download(url);
    const stored = await store.insert({ db_id: '0', code: '0', last_updated_at: Date.now(), photo, picture });
    this.#addresses.set(stored._id, url);
    return { id: stored._id };
  }

  #addressOf(id: string, picture: Blob): string {
    const known = this.#addresses.get(id) ?? URL.createObjectURL(picture);
    this.#addresses.set(id, known);
    return known;
  }

  #store(owner?: StoreOwner): DeviceDatabase<QueueDocument> {
    return this.#stores.store<QueueDocument>('property_photos', owner);
  }

  #property(dbId: string | number): string {
    return `${this.#api.apiUrl()}/property/${encodeURIComponent(dbId)}`;
  }

  #photo(propertyDbId: string | number, photoDbId: string | number): string {
    return `${this.#property(propertyDbId)}/photo/${encodeURIComponent(photoDbId)}`;
  }
}
