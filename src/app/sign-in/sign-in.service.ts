import { inject, Injectable } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { filter, firstValueFrom } from 'rxjs';
import { AgencySession } from '#app/root/agency-session.service';
import { readChoice, textChoice, writeChoice } from '#core/choices/local-choices';
import { SessionTokenService } from '#core/user/session-token.service';
import { UsersService } from '#core/user/users.service';
import { IdentityError } from '#platform/identity/identity';
import { AuthService } from './auth.service';
import { LoginService } from './login.service';

/** Names this browser's own sign-in among the user's sessions. */
const sessionToken = textChoice('session_token', 'user');

const MESSAGES: Record<string, string> = {
  'wrong-password': 'wrong_password',
  'user-not-found': 'user_not_registered',
  'no-connection': 'sign_in_no_connection',
};

export interface SignInFailure {
  /** The field that the message belongs to, where it belongs to one. */
  field?: 'email' | 'password';
  message: string;
}

/** The road from an address and a password to a signed-in agency. */
@Injectable({ providedIn: 'root' })
export class SignInService {
  readonly #auth = inject(AuthService);
  readonly #login = inject(LoginService);
  readonly #session = inject(AgencySession);
  readonly #sessions = inject(SessionTokenService);
  readonly #users = inject(UsersService);
  readonly #state = toObservable(this.#session.state);

  get ownToken(): string | undefined {
    return readChoice(sessionToken);
  }

  /** Signs in; a failure comes back in words. The root opens the first page. */
  async signIn(email: string, password: string): Promise<SignInFailure | undefined> {
    let uid: string;
    try {
      ({ uid } = await this.#auth.signIn(email, password));
    } catch (error) {
      const reason = error instanceof IdentityError ? error.reason : '';
      const field = reason === 'wrong-password' ? 'password' : reason === 'user-not-found' ? 'email' : undefined;
      return { message: MESSAGES[reason] ?? 'sign_in_failed', ...(field && { field }) };
    }
    const state = await firstValueFrom(this.#state.pipe(filter((now) => now === 'ready' || now === 'no-account')));
    if (state === 'no-account') return { message: 'no_active_account' };
    this.#record(uid, email, password);
    return undefined;
  }

  /** Nobody waits for the records of the sign-in. */
  #record(uid: string, email: string, password: string): void {
    const token = crypto.randomUUID();
    writeChoice(sessionToken, token);
    this.#login.doLogin(email, password).subscribe({ error: () => undefined });
    this.#users.saveAuthStatus('login');
    this.#sessions.create({ uid }, token).subscribe({
      next: (session) => this.#sessions.revokeOthersUserToken(uid, session.device, token),
      error: () => undefined,
    });
  }
}
