import { inject, Injectable } from '@angular/core';
import { BackgroundRunner } from '#app/root/background-runner.service';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { PlatformService } from '#core/environment/platform.service';
import { Navigation } from '#core/navigation/navigation.service';
import { UsersService } from '#core/user/users.service';
import { Device } from '#platform/device/device';
import { Identity } from '#platform/identity/identity';
import { AuthService } from './auth.service';

/** The ways out: of the session, and on phones of the app. The entrance then shows the sign-in page. */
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
  /** Why the session ended; unset while nobody has ended it here. */
  #message: string | undefined;

  /** The user's own wish; typed text is asked about first. */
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

  /** Ends the session; a message says why, where the user didn't ask for it. */
  async signOut(message = ''): Promise<void> {
    if (!this.#identity.currentUser) return;
    this.#message = message;
    this.#background.stop(true);
    this.#users.saveAuthStatus('logout');
    // What has just been sent still needs the token that the next line takes away.
    await new Promise((sent) => setTimeout(sent));
    await this.#auth.logout();
  }

  /** Why the session ended. It may also have ended elsewhere: in another window, or with a new password. */
  takeMessage(elsewhere: string): string {
    const message = this.#message ?? elsewhere;
    this.#message = undefined;
    return message;
  }

  #confirmExit(): Promise<boolean> {
    return this.#dialogs.confirm({ title: 'confirm_exit', message: 'exit_application' });
  }
}
