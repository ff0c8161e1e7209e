/*
 * Takes a sign-in from the password to an open agency. The chosen agency is written first, then
 * the identity service checks the credentials, and then the code waits for `AgencySession` to
 * settle. Only the state 'ready' is recorded as a sign-in; otherwise the user is signed out again
 * and the failure is returned as a value.
 */
import { inject, Injectable } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { filter, firstValueFrom, of, timeout } from 'rxjs';
import { AgencySession } from '#app/root/agency-session.service';
import { writeChoice } from '#core/choices/local-choices';
import { currentDatabase } from '#core/choices/shared-choices';
import { CurrentUserService } from '#core/user/current-user.service';
import { UsersService } from '#core/user/users.service';
import { AuthService } from './auth.service';
import { rememberAccounts } from './known-accounts';
import { LoginService } from './login.service';
import { SessionWatch } from './session-watch.service';
import { type SignInFailure, signInFailure } from './sign-in-failure';

/** How many milliseconds to wait for the user's record after the identity service has signed them in. */
const PATIENCE = 15_000;

/** Signs in and opens an agency. */
@Injectable({ providedIn: 'root' })
export class SignInService {
  readonly #auth = inject(AuthService);
  readonly #login = inject(LoginService);
  readonly #session = inject(AgencySession);
  readonly #watch = inject(SessionWatch);
  readonly #users = inject(UsersService);
  readonly #currentUser = inject(CurrentUserService);
  /**
   * Created as a field because `toObservable` needs an injection context, which `signIn` no longer
   * has when it runs.
   */
  readonly #state = toObservable(this.#session.state);

  /**
   * Returns the failure, if any. `database` is the agency that the user has chosen. `Entrance` opens the first page.
   */
  async signIn(email: string, password: string, database = ''): Promise<SignInFailure | undefined> {
    let uid: string;
    writeChoice(currentDatabase, database);
    try {
      ({ uid } = await this.#auth.signIn(email, password));
    } catch (error) {
      return signInFailure(error);
    }
    const settled = this.#state.pipe(filter((now) => now === 'ready' || now === 'no-account'));
    // Other states are filtered out first and don't extend the wait: if neither settled state
    // comes within 15 seconds, 'failed' takes its place.
    const state = await firstValueFrom(settled.pipe(timeout({ first: PATIENCE, with: () => of('failed' as const) })));
    if (state !== 'ready') {
      await this.#auth.logout();
      return { message: state === 'failed' ? 'sign_in_failed' : 'no_active_account' };
    }
    this.#record(uid, email, password);
    return undefined;
  }

  /** Logs the sign-in without waiting for the result. */
  #record(uid: string, email: string, password: string): void {
    // Requires a selected account, which is why `signIn` calls this only in the state 'ready'.
    const chosen = this.#session.accountSelected()!.database;
    rememberAccounts(email, this.#session.accountsRealEstate(), chosen);
    // With agencies a and b, and b in the profile, choosing a updates the profile; choosing b
    // sends nothing.
    if (this.#session.accountsRealEstate().length > 1 && this.#session.user()?.profile.x_current_database !== chosen) {
      this.#currentUser.setUserCurrentDatabase(chosen).catch(() => undefined);
    }
    // Without an error handler, RxJS would report a failed request as an uncaught error.
    this.#login.doLogin(email, password).subscribe({ error: () => undefined });
    this.#users.saveAuthStatus('login');
    this.#watch.begin(uid);
  }
}
