import { inject, Injectable } from '@angular/core';
import { filter, firstValueFrom, mergeMap } from 'rxjs';
import { ConnectionStatusService } from '#core/environment/connection-status.service';
import { PlatformService } from '#core/environment/platform.service';
import { blobToFile, buildPhotoUploadForm, download, resizeImage } from '#core/files/image-file-utils';
import type { BackgroundWork } from '#core/navigation/area';
import type { StoreOwner } from '#core/offline/device-databases.service';
import { isPending } from '#core/offline/offline-document';
import { SyncService } from '#core/offline/sync.service';
import { ImageOutput } from '#core/utils/enumerations';
import { listen } from '#core/utils/listen';
import { isValidDbId, type QueuedPropertyPhoto } from './property';
import { PropertiesDevice } from './properties-device.service';
import { PropertiesServer, type SavedProperty } from './properties-server.service';
import { PropertyPhotosService } from './property-photos.service';

/** Takes the photos that wait on the device up to their property, once the server has taken the property itself. */
@Injectable({ providedIn: 'root' })
export class QueuedPhotosUpload implements BackgroundWork {
  readonly #sync = inject(SyncService);
  readonly #photos = inject(PropertyPhotosService);
  readonly #device = inject(PropertiesDevice);
  readonly #server = inject(PropertiesServer);
  readonly #platform = inject(PlatformService);
  readonly #connection = inject(ConnectionStatusService);
  /** A photo that is on its way doesn't start again. */
  readonly #underWay = new Set<string>();

  start(): () => void {
    if (!this.#platform.isInstalledApp) return () => undefined;
    const connected = this.#connection.isConnected().pipe(filter(Boolean));
    const uploaded = this.#sync.uploaded.pipe(filter(({ kind }) => kind === 'property'));
    return listen(
      connected.pipe(mergeMap(() => this.uploadLeftOver().catch(() => undefined))),
      uploaded.pipe(mergeMap((saved) => this.uploadPhotosOf(saved._id, saved, saved.owner).catch(() => undefined))),
    );
  }

  async uploadPhotosOf(propertyId: string, property: SavedProperty, owner?: StoreOwner): Promise<void> {
    const queued = await firstValueFrom(this.#photos.getPropertyPhotosToSync(owner));
    await Promise.all(
      queued.filter((photo) => photo.property_id === propertyId).map((photo) => this.#upload(photo, property, owner)),
    );
  }

  /** Photos whose upload failed after their property had gone up. Those that nobody has put in order yet still wait for that. */
  async uploadLeftOver(): Promise<void> {
    const queued = await firstValueFrom(this.#photos.getPropertyPhotosToSync());
    for (const id of new Set(queued.filter((photo) => photo.action === 'POST').map((photo) => photo.property_id))) {
      const property = await this.#device.store.get(id);
      if (property && isValidDbId(property.db_id) && !isPending(property)) await this.uploadPhotosOf(id, property);
    }
  }

  /** A photo that can't go now stays in the queue. */
  async #upload(photo: QueuedPropertyPhoto, { db_id, code }: SavedProperty, owner?: StoreOwner): Promise<void> {
    if (this.#underWay.has(photo._id)) return;
    this.#underWay.add(photo._id);
    try {
      const { file_data } = await firstValueFrom(
        resizeImage(blobToFile(await download(photo.url), 'property'), ImageOutput.Blob),
      );
      const stored = await firstValueFrom(
        this.#photos.insertPropertyPhoto(db_id, buildPhotoUploadForm(file_data, photo)),
      );
      await firstValueFrom(this.#photos.deleteQueuedPropertyPhoto(photo._id, owner));
      const cover_photo = { db_id: stored.id, url: stored.url };
      // The photo is there even if it can't become the cover.
      if (photo.cover_photo)
        this.#server.updatePropertyWs({ db_id, code, cover_photo }).subscribe({ error: () => undefined });
    } catch {
      // Its next turn comes with the property's next upload, or with the next connection.
    } finally {
      this.#underWay.delete(photo._id);
    }
  }
}
