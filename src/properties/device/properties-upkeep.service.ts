import { inject, Injectable } from '@angular/core';
import { catchError, concatMap, EMPTY, filter, forkJoin, type Observable, switchMap } from 'rxjs';
import { PlatformService } from '#core/environment/platform.service';
import type { BackgroundWork } from '#core/navigation/area';
import { SyncService } from '#core/offline/sync.service';
import { housekeeping, KEPT_FOR } from '#core/offline/upkeep';
import { listen } from '#core/utils/listen';
import { FormSetupService } from '../form/form-setup.service';
import { PropertiesDevice } from './properties-device.service';
import { PropertiesService } from '../properties.service';
import { PropertyPhotosService } from '../property-photos.service';

/** Keeps the properties on the installed app in order: what was taken is read back, old copies make room, and the form is ready to open anywhere. */
@Injectable({ providedIn: 'root' })
export class PropertiesUpkeep implements BackgroundWork {
  readonly #properties = inject(PropertiesService);
  readonly #device = inject(PropertiesDevice);
  readonly #photos = inject(PropertyPhotosService);
  readonly #setup = inject(FormSetupService);
  readonly #sync = inject(SyncService);
  readonly #platform = inject(PlatformService);

  start(): () => void {
    if (!this.#platform.isInstalledApp) return () => undefined;
    // Videos and copied photos have their keys then: without them the next edit would add these again.
    const readBack = this.#sync.uploaded.pipe(
      filter(({ kind, deleted }) => kind === 'property' && !deleted),
      concatMap(({ _id }) => this.#properties.getProperty(_id).pipe(catchError(() => EMPTY))),
    );
    const tidy = housekeeping(this.#platform, () => forkJoin([this.#makeRoom(), this.#setup.read()]));
    return listen(readBack, tidy);
  }

  /** Photos that still wait find their property through its copy. */
  #makeRoom(): Observable<unknown> {
    return this.#photos
      .getPropertyPhotosToSync()
      .pipe(
        switchMap((waiting) =>
          this.#device.dropOld(Date.now() - KEPT_FOR, new Set(waiting.map((photo) => photo.property_id))),
        ),
      );
  }
}
