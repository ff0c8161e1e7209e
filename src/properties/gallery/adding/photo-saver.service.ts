/*
 * Saves photos by one of three routes: as browser downloads, into the photo library on iOS, or as
 * downloads to the device in other installed apps. The private method picks the route, and the
 * public one turns its result into a notice and a boolean.
 */
import { inject, Injectable } from '@angular/core';
import { defer } from 'rxjs';
import { PlatformService } from '#core/environment/platform.service';
import { downloadImagesInBrowser, downloadImagesToDevice } from '#core/files/download-images';
import { download } from '#core/files/image-file-utils';
import { NoticeService } from '#core/notices/notice.service';
import { Device } from '#platform/device/device';
import { runEach } from '#widgets/lists/run-each';

interface Saved {
  url: string;
  db_id?: string | number;
}

const ALBUM = 'Kavori';
const LONG = { duration: 5000 };

/** Saves photos to the device's photo library or downloads. */
@Injectable({ providedIn: 'root' })
export class PhotoSaver {
  readonly #device = inject(Device);
  readonly #platform = inject(PlatformService);
  readonly #notices = inject(NoticeService);

  /** Resolves with whether all were saved. */
  async saveImagesInDevice(photos: readonly Saved[]): Promise<boolean> {
    // A rejection counts as not saved, so callers get false and need no catch of their own.
    const saved = await this.#save(photos).catch(() => false);
    if (!saved) this.#notices.error('slideshow_download_photo_error', LONG);
    // Browsers show their downloads themselves.
    else if (this.#platform.isInstalledApp) this.#notices.show('slideshow_download_photo', LONG);
    return saved;
  }

  async #save(photos: readonly Saved[]): Promise<boolean> {
    // A photo without a `db_id` is numbered by its place, so the third one gets "3".
    if (!this.#platform.isInstalledApp)
      return downloadImagesInBrowser(photos.map(({ url, db_id }, i) => ({ url, db_id: String(db_id ?? i + 1) })));
    if (!(await this.#platform.getStoragePermission())) return false;
    if (!this.#platform.is('ios'))
      return downloadImagesToDevice(photos, this.#platform.getRootDirectory(), this.#device);
    // `defer` starts a download only on subscription, not when the work is created.
    const outcomes = await runEach(photos, ({ url }) =>
      defer(async () => this.#device.saveToLibrary(await download(url), ALBUM)),
    );
    // One error makes the result false, even if other photos were saved.
    return outcomes.every(({ error }) => !error);
  }
}
