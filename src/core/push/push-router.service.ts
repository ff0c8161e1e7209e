import { inject, Injectable } from '@angular/core';
import { first, firstValueFrom, skip, timeout } from 'rxjs';
import { writeChoice } from '#core/choices/local-choices';
import { currentDatabase } from '#core/choices/shared-choices';
import { Navigation } from '#core/navigation/navigation.service';
import { getCurrentDatabase } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import type { UserProfile } from '#core/user/user-profile';
import type { PushPayload } from '#platform/push/push';
import { pushRoute } from './push-routes';
import { showNotifications } from './show-notifications';

const PATIENCE = 5000;

/** Opens what a tapped message points to, in the agency that it belongs to. */
@Injectable({ providedIn: 'root' })
export class PushRouter {
  readonly #navigation = inject(Navigation);
  readonly #users = inject(CurrentUserService);

  async showPushNotification(message: PushPayload): Promise<void> {
    const profile = this.#users.user()?.profile;
    if (!message.open_page || !profile) return;
    const switched = await this.#enterAgency(profile, message.database);
    const route = pushRoute(message);
    if (!route || !this.#navigation.has(route.name)) {
      await this.#navigation.setRoot('home');
      await showNotifications(this.#navigation);
      return;
    }
    // No page of the agency that was left stays below the new one.
    if (switched && route.way === 'push') await this.#navigation.setRoot('home');
    // A pushed page resolves when it closes; nobody waits for that.
    void this.#navigation[route.way](route.name, route.params);
  }

  /** Makes the message's agency the one in use; false when it already is, or when the user doesn't work there. */
  async #enterAgency(profile: UserProfile, database = ''): Promise<boolean> {
    const known = profile.databases_config.some((agency) => agency.database === database && agency.active);
    if (!known || database === getCurrentDatabase(profile)) return false;
    writeChoice(currentDatabase, database);
    // The session follows the profile. A page that opened before would be left with the old agency.
    const followed = firstValueFrom(
      this.#users.currentUser.pipe(
        skip(1),
        first((user) => user?.profile.x_current_database === database),
        timeout(PATIENCE),
      ),
    );
    this.#users.setUserCurrentDatabase(database).catch(() => undefined);
    await followed.catch(() => undefined);
    return true;
  }
}
