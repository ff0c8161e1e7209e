import { inject, Injectable } from '@angular/core';
import { BackgroundRunner } from '#app/root/background-runner.service';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { PlatformService } from '#core/environment/platform.service';
import { Navigation } from '#core/navigation/navigation.service';
import { UsersService } from '#core/user/users.service';
import { Device } from '#platform/device/device';
import { Identity } from '#platform/identity/identity';
import { AuthService } from './auth.service';

/** Ends the session and, on phones, closes the app. `Entrance` then shows the sign-in page. */
@Injectable({ providedIn: 'root' })
export class SignOutService {
  readonly #auth = inject(AuthService);
  readonly #identity = inject(Identity);
  readonly #users = inject(UsersService);
  readonly #background = inject(BackgroundRunner);
  readonly #platform = inject(PlatformService);
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #device = inject(Device);
  /** Why the session ended. Undefined if it wasn't ended by this window. */
  #message: string | undefined;

  /** For the user's own sign-out. First asks the user if there is unsaved text. */
  async logout(): Promise<void> {
    if (!(await this.#navigation.mayLeave())) return;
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

  /** Ends the session. `message` tells the user the reason if they didn't sign out themselves. */
  async signOut(message = ''): Promise<void> {
    if (!this.#identity.currentUser) return;
    this.#message = message;
    this.#background.stop(true);
    this.#users.saveAuthStatus('logout');
    // Let the requests above leave first: they need the token.
    await new Promise((sent) => setTimeout(sent));
    await this.#auth.logout();
  }

  /** Returns the reason once. `elsewhere` is for sessions that another window or a new password has ended. */
  takeMessage(elsewhere: string): string {
    const message = this.#message ?? elsewhere;
    this.#message = undefined;
    return message;
  }

  #confirmExit(): Promise<boolean> {
    return this.#dialogs.confirm({ title: 'confirm_exit', message: 'exit_application' });
  }
}
