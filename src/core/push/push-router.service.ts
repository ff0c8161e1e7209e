import { inject, Injectable } from '@angular/core';
import { Navigation } from '#core/navigation/navigation.service';
import { AgencySwitch } from '#core/user/agency-switch.service';
import { CurrentUserService } from '#core/user/current-user.service';
import type { PushPayload } from '#platform/push/push';
import { pushRoute } from './push-routes';
import { showNotifications } from './show-notifications';

/** Opens what a tapped message points to, in the agency that it belongs to. */
@Injectable({ providedIn: 'root' })
export class PushRouter {
  readonly #navigation = inject(Navigation);
  readonly #agencies = inject(AgencySwitch);
  readonly #users = inject(CurrentUserService);

  async showPushNotification(message: PushPayload): Promise<void> {
    // Typed text that the person wants to keep comes first.
    if (!message.open_page || !this.#users.user() || !(await this.#navigation.mayLeave())) return;
    const switched = await this.#agencies.enter(message.database ?? '');
    const route = pushRoute(message);
    if (!route) {
      await this.#navigation.setRoot('home');
      await showNotifications(this.#navigation);
      return;
    }
    // No page of the agency that was left stays below the new one.
    if (switched && route.way === 'push') await this.#navigation.setRoot('home');
    // A pushed page resolves when it closes; nobody waits for that.
    void this.#navigation[route.way](route.name, route.params);
  }
}
