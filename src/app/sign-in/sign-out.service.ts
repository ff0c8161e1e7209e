import { inject, Injectable } from '@angular/core';
import { AgencySession } from '#app/root/agency-session.service';
import { MenuCounters } from '#core/counters/menu-counters.service';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { PlatformService } from '#core/environment/platform.service';
import { Navigation } from '#core/navigation/navigation.service';
import { clearLocalSession } from '#core/requests/clear-local-session';
import { UsersService } from '#core/user/users.service';
import { Device } from '#platform/device/device';
import { AuthService } from './auth.service';

/** The ways out: of the session, and on phones of the app. */
@Injectable({ providedIn: 'root' })
export class SignOutService {
  readonly #auth = inject(AuthService);
  readonly #users = inject(UsersService);
  readonly #session = inject(AgencySession);
  readonly #counters = inject(MenuCounters);
  readonly #navigation = inject(Navigation);
  readonly #platform = inject(PlatformService);
  readonly #dialogs = inject(Dialogs);
  readonly #device = inject(Device);

  async logout(): Promise<void> {
    if (this.#platform.isInstalledApp) return this.logoutApp();
    await this.signOut();
  }

  async logoutApp(): Promise<void> {
    if (!(await this.#confirmExit())) return;
    await this.signOut();
    this.#device.exitApp();
  }

  async exitMobileApp(): Promise<void> {
    if (await this.#confirmExit()) this.#device.exitApp();
  }

  /** Ends the session and leaves nothing of it on the screen; a message says why, where the user didn't ask for it. */
  async signOut(message?: string): Promise<void> {
    this.#users.saveAuthStatus('logout');
    // The log entry needs the token that the next line takes away.
    await new Promise((sent) => setTimeout(sent));
    await this.#auth.logout();
    this.#counters.clear();
    this.#session.clear();
    clearLocalSession();
    this.#navigation.forget();
    await this.#navigation.setRoot('login', message ? { message } : {});
  }

  #confirmExit(): Promise<boolean> {
    return this.#dialogs.confirm({ title: 'confirm_exit', message: 'exit_application' });
  }
}
