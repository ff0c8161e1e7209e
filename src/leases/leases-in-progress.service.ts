import { inject, Injectable } from '@angular/core';
import { MenuCounters } from '#core/counters/menu-counters.service';
import type { BackgroundWork } from '#core/navigation/area';
import type { AgencyAccount, CurrentUser } from '#core/user/user-profile';
import { LiveValues } from '#platform/live-values/live-values';

/** Shows the number of incomplete leases in the menu. The server counts them only for users who manage leases. */
@Injectable({ providedIn: 'root' })
export class LeasesInProgress implements BackgroundWork {
  readonly #values = inject(LiveValues);
  readonly #counters = inject(MenuCounters);

  start({ uid }: CurrentUser, { database }: AgencyAccount): () => void {
    return this.#counters.follow('leases', this.#values.value<number>(`leases_in_progress/${uid}/${database}`));
  }
}
