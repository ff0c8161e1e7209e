import { inject, Injectable } from '@angular/core';
import { map } from 'rxjs';
import { MenuCounters } from '#core/counters/menu-counters.service';
import { notificationsCount } from '#core/counters/unread-choices';
import type { BackgroundWork } from '#core/navigation/area';
import type { AgencyAccount, CurrentUser } from '#core/user/user-profile';
import { LiveValues } from '#platform/live-values/live-values';

type Marks = Record<string, { read?: boolean } | null>;

/** Shows the count of unread notifications in the menu. Only the server writes the live value. */
@Injectable({ providedIn: 'root' })
export class UnreadNotifications implements BackgroundWork {
  readonly #values = inject(LiveValues);
  readonly #counters = inject(MenuCounters);

  start({ uid }: CurrentUser, { database }: AgencyAccount): () => void {
    const marks = this.#values.value<Marks>(`notifications/${uid}/${database}`);
    return this.#counters.follow('notifications', marks.pipe(map(countUnread)), notificationsCount);
  }
}

function countUnread(marks: Marks | null): number {
  return Object.values(marks ?? {}).filter((mark) => mark?.read === false).length;
}
