import { inject, Injectable } from '@angular/core';
import { Navigation } from '#core/navigation/navigation.service';
import { AgencySwitch } from '#core/user/agency-switch.service';
import { otherAgency } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import type { PushPayload } from '#platform/push/push';
import { pushRoute } from './push-routes';
import { showNotifications } from './show-notifications';

/** Opens the page that a tapped message is about, in the message's agency. */
@Injectable({ providedIn: 'root' })
export class PushRouter {
  readonly #navigation = inject(Navigation);
  readonly #agencies = inject(AgencySwitch);
  readonly #users = inject(CurrentUserService);

  async showPushNotification(message: PushPayload): Promise<void> {
    const user = this.#users.user();
    // Open dialogs would cover the new page. One with unsaved text may stay.
    if (!message.open_page || !user || !(await this.#navigation.makeRoom())) return;
    const agency = otherAgency(user.profile, message.database);
    // A change of agency closes all pages without asking.
    if (agency && !(await this.#navigation.mayLeave())) return;
    if (agency) await this.#agencies.enter(agency.database);
    const route = pushRoute(message);
    if (!route) {
      await this.#navigation.setRoot('home');
      await showNotifications(this.#navigation);
      return;
    }
    // Replace the old agency's pages, so that "back" doesn't lead to them.
    if (agency && route.way === 'push') await this.#navigation.setRoot('home');
    // `push` resolves only when the page closes, so don't wait for it.
    void this.#navigation[route.way](route.name, route.params);
  }
}
