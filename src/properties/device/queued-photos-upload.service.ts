/*
 * Moves photos from the device's queue to the server, in the installed app. A regained connection
 * or the retry timer goes through the properties that still have photos waiting, while a finished
 * property upload leads straight to the photos of that property; both ways meet in uploadPhotosOf.
 * There a set of keys shared by overlapping calls reserves the photos before they are sent. A
 * failure that is worth another try starts the retry timer.
 */
import { inject, Injectable } from '@angular/core';
import { defer, filter, firstValueFrom, mergeMap, type Observable, tap } from 'rxjs';
import { ConnectionStatusService } from '#core/environment/connection-status.service';
import { PlatformService } from '#core/environment/platform.service';
import { blobToFile, download, resizeImage } from '#core/files/image-file-utils';
import type { BackgroundWork } from '#core/navigation/area';
import { DeviceDatabases, type StoreOwner } from '#core/offline/device-databases.service';
import { RetryTimer } from '#core/offline/retry-timer';
import { isPending } from '#core/offline/offline-document';
import { verdictOf } from '#core/offline/settle-upload';
import { SyncService } from '#core/offline/sync.service';
import { keepAgency } from '#core/requests/keep-agency';
import { RequestError } from '#core/requests/request-error';
import { ImageOutput } from '#core/utils/enumerations';
import { listen } from '#core/utils/listen';
import { runEach } from '#widgets/lists/run-each';
import { PropertyChanges } from '../list/property-changes.service';
import { isValidDbId, type QueuedPropertyPhoto } from '../property';
import { photoForm } from '../photo-form';
import { PropertiesDevice } from './properties-device.service';
import { PropertiesServer, type SavedProperty } from '../properties-server.service';
import { PropertyPhotosService } from '../property-photos.service';

/** Uploads the photos in the device's queue, after their property has been uploaded. */
@Injectable({ providedIn: 'root' })
export class QueuedPhotosUpload implements BackgroundWork {
  readonly #sync = inject(SyncService);
  readonly #photos = inject(PropertyPhotosService);
  readonly #device = inject(PropertiesDevice);
  readonly #stores = inject(DeviceDatabases);
  readonly #server = inject(PropertiesServer);
  readonly #changes = inject(PropertyChanges);
  readonly #platform = inject(PlatformService);
  readonly #connection = inject(ConnectionStatusService);
  /** The keys of photos that are being uploaded, so that none is sent twice. */
  readonly #underWay = new Set<string>();
  readonly #retry = new RetryTimer(() => void this.#tryLeftOver());

  start(): () => void {
    if (!this.#platform.isInstalledApp) return () => undefined;
    const connected = this.#connection.isConnected().pipe(filter(Boolean));
    const uploaded = this.#sync.uploaded.pipe(filter(({ kind }) => kind === 'property'));
    return listen(
      connected.pipe(
        tap(() => this.#retry.reset()),
        mergeMap(() => this.#tryLeftOver()),
      ),
      uploaded.pipe(mergeMap((saved) => this.uploadPhotosOf(saved._id, saved, saved.owner).catch(() => undefined))),
      () => this.#retry.stop(),
    );
  }

  /**
   * Here propertyId is the device's key (`_id`), whereas the server is addressed with the
   * property's db_id. The default owner is read when the call starts, so the queue is read and
   * later cleaned for the same owner.
   */
  async uploadPhotosOf(propertyId: string, property: SavedProperty, owner = this.#stores.owner()): Promise<void> {
    const here = keepAgency();
    const queued = await firstValueFrom(this.#photos.getPropertyPhotosToSync(owner));
    // Nothing is awaited between this filter and the reservation below, so two overlapping calls
    // can't both pick the same photo.
    const own = queued.filter((photo) => photo.property_id === propertyId && !this.#underWay.has(photo._id));
    if (!own.length) return;
    for (const { _id } of own) this.#underWay.add(_id);
    // Becomes true when at least one photo fails with the verdict 'later', and `||=` keeps it true
    // whatever happens to the others.
    let unanswered = false;
    const step = (photo: QueuedPropertyPhoto): Observable<unknown> =>
      defer(() => this.#upload(photo, property, owner)).pipe(
        tap({ error: (error) => (unanswered ||= verdictOf(RequestError.from(error), 'POST') === 'later') }),
      );
    const outcomes = await here(() => runEach(own, step, true));
    // Photos that failed are released too, or a later try would pass over them.
    for (const { _id } of own) this.#underWay.delete(_id);
    // Refused photos stay in the queue until the property's next upload or the next connection.
    if (unanswered) this.#retry.schedule();
    else this.#retry.reset();
    // One success is enough: if two of three photos fail, the change is still announced.
    if (outcomes.some(({ error }) => error === undefined)) this.#changes.tell();
  }

  /**
   * Rejections end here, because an error inside mergeMap would end the connection stream and
   * later reconnections would no longer start an upload.
   */
  #tryLeftOver(): Promise<void> {
    return this.uploadLeftOver().catch(() => undefined);
  }

  /** Uploads photos that are left from an earlier try. It skips those that the user hasn't filed in the gallery yet. */
  async uploadLeftOver(): Promise<void> {
    const here = keepAgency();
    const queued = await firstValueFrom(this.#photos.getPropertyPhotosToSync());
    for (const id of new Set(queued.filter((photo) => photo.action === 'POST').map((photo) => photo.property_id))) {
      const property = await here(() => this.#device.store.get(id));
      // Photos need the server's key of their property. If the property itself still waits for its
      // upload, its photos follow through the `uploaded` stream in start().
      if (property && isValidDbId(property.db_id) && !isPending(property))
        await here(() => this.uploadPhotosOf(id, property));
    }
  }

  async #upload(photo: QueuedPropertyPhoto, { db_id, code }: SavedProperty, owner: StoreOwner): Promise<void> {
    const here = keepAgency();
    const { file_data } = await firstValueFrom(
      resizeImage(blobToFile(await download(photo.url), 'property'), ImageOutput.Blob),
    );
    const form = await photoForm(file_data, photo);
    const { id, url } = await here(() => firstValueFrom(this.#photos.insertPropertyPhoto(db_id, form)));
    // This takes a second request, since it needs the id that the insert has just returned.
    if (photo.private) {
      const form = new FormData();
      form.append('private', 'true');
      await here(() => firstValueFrom(this.#photos.updatePropertyPhoto(db_id, id, form)));
    }
    // The covers point to the server's id and URL instead of the queue's. A photo that is no cover
    // gives an empty object, and no request is made.
    const covers = {
      ...(photo.cover_photo && { cover_photo: { db_id: id, url } }),
      ...(photo.cover_photo_private && { cover_photo_private: { db_id: id, url } }),
    };
    // The upload has succeeded even if setting the cover fails.
    if (Object.keys(covers).length)
      await here(() => firstValueFrom(this.#server.updatePropertyWs({ db_id, code, ...covers }))).catch(
        () => undefined,
      );
    // Comes last, so that a photo whose insert fails is still in the queue for another try.
    await firstValueFrom(this.#photos.deleteQueuedPropertyPhoto(photo._id, owner));
  }
}
