import { inject, Injectable } from '@angular/core';
import { catchError, EMPTY, groupBy, mergeMap, switchMap, tap } from 'rxjs';
import { MenuCounters } from '#core/counters/menu-counters.service';
import type { BackgroundWork } from '#core/navigation/area';
import { listen } from '#core/utils/listen';
import { countNetworkNewPosts, type NetworkPostCount } from './network-membership';
import { NetworkService } from './network.service';

/** The badge in the menu: the number of unseen posts in all of the user's networks. */
@Injectable({ providedIn: 'root' })
export class NewNetworkPosts implements BackgroundWork {
  readonly #networks = inject(NetworkService);
  readonly #counters = inject(MenuCounters);

  start(): () => void {
    const networks = this.#networks;
    const counts: NetworkPostCount[] = [];
    const counting = networks.listenNetworkNewPosts().pipe(
      // An older answer must not replace the latest one of the same network.
      groupBy((key) => key),
      mergeMap((keys) => keys.pipe(switchMap((key) => networks.getNetwork(key).pipe(catchError(() => EMPTY))))),
      tap(({ db_id, new_posts }) =>
        networks.setNetworkNewPostsCount(countNetworkNewPosts(counts, String(db_id), new_posts)),
      ),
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
