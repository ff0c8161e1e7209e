import { inject, Injectable } from '@angular/core';
import { catchError, concatMap, EMPTY, filter, first, firstValueFrom, from, switchMap } from 'rxjs';
import { ConnectionStatusService } from '#core/environment/connection-status.service';
import { PlatformService } from '#core/environment/platform.service';
import type { BackgroundWork } from '#core/navigation/area';
import { CopyCheck } from '#core/offline/copy-check.service';
import { SyncService } from '#core/offline/sync.service';
import { housekeeping, KEPT_FOR } from '#core/offline/upkeep';
import { keepAgency } from '#core/requests/keep-agency';
import { listen } from '#core/utils/listen';
import { FormSetupService } from '../form/form-setup.service';
import { type LocalPropertyDoc, PropertiesDevice } from './properties-device.service';
import { PropertiesService } from '../properties.service';
import { PropertyPhotosService } from '../property-photos.service';

/**
 * In the installed app: reads uploaded properties again, deletes copies that are old or that the user may no longer see,
 * and stores the form's data.
 */
@Injectable({ providedIn: 'root' })
export class PropertiesUpkeep implements BackgroundWork {
  readonly #properties = inject(PropertiesService);
  readonly #device = inject(PropertiesDevice);
  readonly #photos = inject(PropertyPhotosService);
  readonly #checks = inject(CopyCheck);
  readonly #setup = inject(FormSetupService);
  readonly #sync = inject(SyncService);
  readonly #platform = inject(PlatformService);
  readonly #connection = inject(ConnectionStatusService);

  start(): () => void {
    if (!this.#platform.isInstalledApp) return () => undefined;
    // The server gives keys to new videos and copied photos. Without these, the next edit would add them again.
    const readBack = this.#sync.uploaded.pipe(
      filter(({ kind, deleted }) => kind === 'property' && !deleted),
      concatMap(({ _id }) => this.#properties.getProperty(_id).pipe(catchError(() => EMPTY))),
    );
    const tidy = housekeeping(this.#platform, () => from(this.#makeRoom()));
    // An app that starts without a connection stores the form's data later.
    const setup = this.#connection.isConnected().pipe(
      first(Boolean),
      switchMap(() => this.#setup.read()),
      catchError(() => EMPTY),
    );
    const check = this.#checks.follow('properties', (copy: LocalPropertyDoc) =>
      firstValueFrom(this.#properties.refreshCopy(copy)),
    );
    return listen(readBack, tidy, setup, check);
  }

  /** Deletes old copies, except for properties with queued photos, and queued photos without a property. */
  async #makeRoom(): Promise<void> {
    const here = keepAgency();
    const waiting = await firstValueFrom(this.#photos.getPropertyPhotosToSync());
    const known = new Set<string>();
    for (const id of new Set(waiting.map((photo) => photo.property_id)))
      if (await here(() => this.#device.store.get(id))) known.add(id);
    for (const { _id, property_id } of waiting)
      if (!known.has(property_id)) await here(() => firstValueFrom(this.#photos.deleteQueuedPropertyPhoto(_id)));
    await here(() => this.#device.dropOld(Date.now() - KEPT_FOR, known));
  }
}
