import { inject, Injectable } from '@angular/core';
import { catchError, EMPTY, map, tap } from 'rxjs';
import { MenuCounters } from '#core/counters/menu-counters.service';
import type { BackgroundWork } from '#core/navigation/area';
import { listen } from '#core/utils/listen';
import { NetworkService } from './network.service';

/** The badge in the menu: the number of unseen posts in all of the user's networks. */
@Injectable({ providedIn: 'root' })
export class NewNetworkPosts implements BackgroundWork {
  readonly #networks = inject(NetworkService);
  readonly #counters = inject(MenuCounters);

  start(): () => void {
    const networks = this.#networks;
    const counting = networks.unseenPosts().pipe(
      map((counts) => Object.values(counts).reduce((sum, count) => sum + count, 0)),
      tap((total) => networks.setNetworkNewPostsCount(total)),
    );
    const reading = networks.getNetworks().pipe(
      tap(({ networks_active }) =>
        networks.initNetworkListeners(networks_active.networks.map((network) => String(network.db_id))),
      ),
      // If the list can't be read, only the badge is missing.
      catchError(() => EMPTY),
    );
    return listen(counting, reading, this.#counters.follow('social_networking', networks.newPostsCount), () => {
      networks.stopNetworkListeners();
      networks.setNetworkNewPostsCount(0);
    });
  }
}
