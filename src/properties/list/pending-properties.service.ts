import { inject, Injectable } from '@angular/core';
import { MenuCounters } from '#core/counters/menu-counters.service';
import type { BackgroundWork } from '#core/navigation/area';
import type { AgencyAccount, CurrentUser } from '#core/user/user-profile';
import { LiveValues } from '#platform/live-values/live-values';

/** The menu's badge with the number of properties that the user should review. The server counts them. */
@Injectable({ providedIn: 'root' })
export class PendingProperties implements BackgroundWork {
  readonly #values = inject(LiveValues);
  readonly #counters = inject(MenuCounters);

  start({ uid }: CurrentUser, { database }: AgencyAccount): () => void {
    return this.#counters.follow('properties', this.#values.value<number>(`properties_pending/${uid}/${database}`));
  }
}
