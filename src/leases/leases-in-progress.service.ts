import { inject, Injectable } from '@angular/core';
import { MenuCounters } from '#core/counters/menu-counters.service';
import type { BackgroundWork } from '#core/navigation/area';
import type { AgencyAccount, CurrentUser } from '#core/user/user-profile';
import { LiveValues } from '#platform/live-values/live-values';

/** The badge of the leases: how many aren't complete yet. The server counts them for those who look after leases. */
@Injectable({ providedIn: 'root' })
export class LeasesInProgress implements BackgroundWork {
  readonly #values = inject(LiveValues);
  readonly #counters = inject(MenuCounters);

  start({ uid }: CurrentUser, { database }: AgencyAccount): () => void {
    return this.#counters.follow('leases', this.#values.value<number>(`leases_in_progress/${uid}/${database}`));
  }
}
