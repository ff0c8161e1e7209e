import { inject, Injectable } from '@angular/core';
import { catchError, concatMap, EMPTY, filter, firstValueFrom, forkJoin, of, tap } from 'rxjs';
import { PlatformService } from '#core/environment/platform.service';
import type { BackgroundWork } from '#core/navigation/area';
import { NoticeService } from '#core/notices/notice.service';
import { CopyCheck } from '#core/offline/copy-check.service';
import { SyncService } from '#core/offline/sync.service';
import { housekeeping, KEPT_FOR } from '#core/offline/upkeep';
import { keepAgency } from '#core/requests/keep-agency';
import { listen } from '#core/utils/listen';
import { FormSetupService } from '../form/form-setup.service';
import { type LocalPropertyDoc, PropertiesDevice } from './properties-device.service';
import { placeQuery } from '../place-query';
import { PropertiesService } from '../properties.service';
import type { Property } from '../property';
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
  readonly #notices = inject(NoticeService);

  start(): () => void {
    if (!this.#platform.isInstalledApp) return () => undefined;
    // The server gives keys to new videos and copied photos. Without these, the next edit would add them again.
    const readBack = this.#sync.uploaded.pipe(
      filter(({ kind, deleted }) => kind === 'property' && !deleted),
      concatMap(({ _id, unchecked }) =>
        this.#properties.getProperty(_id).pipe(
          tap(({ property }) => unchecked && void this.#tellTwin(property)),
          catchError(() => EMPTY),
        ),
      ),
    );
    const tidy = housekeeping(this.#platform, () => forkJoin([this.#makeRoom(), this.#setup.read()]));
    const check = this.#checks.follow('properties', (copy: LocalPropertyDoc) =>
      firstValueFrom(this.#properties.refreshCopy(copy)),
    );
    return listen(readBack, tidy, check);
  }

  /** Colleagues may have entered the same property while this device had no connection. */
  async #tellTwin(entered: Property): Promise<void> {
    const query = placeQuery(entered);
    if (!query) return;
    const { property } = await firstValueFrom(
      this.#properties.propertyExists(query).pipe(catchError(() => of({ property: undefined }))),
    );
    if (!property) return;
    const params = { address: entered.address, code: property.code };
    this.#notices.show('property_entered_twice', { params, duration: 10_000 });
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
