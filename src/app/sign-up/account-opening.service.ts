import { computed, inject, Injectable } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { filter, firstValueFrom, map, takeUntil, timer } from 'rxjs';
import { AgencySession } from '#app/root/agency-session.service';
import { SignInService } from '#app/sign-in/sign-in.service';
import { writeChoice } from '#core/choices/local-choices';
import { newAccount } from '#core/choices/shared-choices';
import { Navigation } from '#core/navigation/navigation.service';
import { findRefusal } from '#core/requests/find-refusal';
import { RequestError } from '#core/requests/request-error';
import { CurrentUserService } from '#core/user/current-user.service';
import { accountRefusals } from '#core/user/server-refusals';
import type { UserProfile } from '#core/user/user-profile';
import { UsersService } from '#core/user/users.service';
import type { SignupAnswers } from './signup';
import { SignupService } from './signup.service';

export interface Newcomer {
  email: string;
  /** The code of an invitation. */
  token: string;
  /** Somebody who is signed in and opens a further agency. */
  userProfile: UserProfile | undefined;
}

export interface SignupFailure {
  /** The field that the message belongs to, where it belongs to one. */
  field?: 'email' | 'nickname' | 'password';
  message: string;
}

const REFUSALS: Partial<Record<keyof typeof accountRefusals, SignupFailure>> = {
  accountExists: { field: 'email', message: 'signup_email_already_created' },
  nicknameTaken: { field: 'nickname', message: 'user_nickname_exists' },
  weakPassword: { field: 'password', message: 'password_too_short' },
  wrongPassword: { field: 'password', message: 'signup_wrong_password' },
  resetExpired: { message: 'signup_invitation_expired' },
};

/** How long a new agency may take to reach the user's profile. */
const PATIENCE = 15_000;

/** The road from the wizard's answers to the first page of one's own agency. */
@Injectable({ providedIn: 'root' })
export class AccountOpening {
  readonly #signup = inject(SignupService);
  readonly #signIn = inject(SignInService);
  readonly #session = inject(AgencySession);
  readonly #navigation = inject(Navigation);
  readonly #currentUser = inject(CurrentUserService);
  readonly #users = inject(UsersService);
  readonly #accounts = toObservable(this.#session.accountsRealEstate);
  /** The agency that is open and ready. */
  readonly #agency = toObservable(
    computed(() => (this.#session.state() === 'ready' ? this.#session.place()?.database : undefined)),
  );

  /** Makes the account and opens it; a failure comes back in words, and nothing has been made. */
  async open(answers: SignupAnswers, newcomer: Newcomer, created: () => void): Promise<SignupFailure | undefined> {
    // Until the agency is there, nobody is sent away for having none.
    writeChoice(newAccount, 'true');
    try {
      const { database } = await this.#create(answers, newcomer);
      created();
      await this.#enter(database, answers, newcomer);
      return undefined;
    } catch (error) {
      return failureOf(error);
    } finally {
      writeChoice(newAccount, '');
    }
  }

  #create(
    { profile, userPassword, initialConfig }: SignupAnswers,
    { email, token, userProfile }: Newcomer,
  ): Promise<{ database: string }> {
    const { profile_image_url: _later, ...data } = profile;
    const signup = { email, profile: data, ...(token && { token }) };
    return firstValueFrom(
      this.#signup.createAccount(
        signup,
        userPassword,
        !!userProfile,
        token ? undefined : { ...initialConfig, terms_accepted: true },
      ),
    );
  }

  async #enter(
    database: string,
    { profile, userPassword }: SignupAnswers,
    { email, userProfile }: Newcomer,
  ): Promise<void> {
    if (userProfile) {
      await this.#goOver(database);
    } else if (await this.#signIn.signIn(email, userPassword.password)) {
      return this.#navigation.setRoot('login', { email, message: 'signup_account_ready' });
    }
    void this.#keepPicture(profile.profile_image_url).catch(() => undefined);
    // Nobody goes back to a sign-up that is done.
    this.#navigation.forget();
    await this.#navigation.setRoot('home');
  }

  /** From the agency in use to the new one. Should the profile be slow to tell of it, it waits in the menu. */
  async #goOver(database: string): Promise<void> {
    const late = timer(PATIENCE);
    const arrived = this.#accounts.pipe(
      map((accounts) => accounts.find((entry) => entry.database === database)),
      filter((entry) => !!entry),
    );
    const account = await firstValueFrom(arrived.pipe(takeUntil(late)), { defaultValue: undefined });
    if (!account) return;
    void this.#session.changeAccountRealEstate(account);
    await firstValueFrom(
      this.#agency.pipe(
        filter((open) => open === database),
        takeUntil(late),
      ),
      { defaultValue: undefined },
    );
  }

  /** Only who is signed in may store a picture. It appears when it is there. */
  async #keepPicture(picture: string): Promise<void> {
    if (!picture.startsWith('data:')) return;
    const profile_image_url = await firstValueFrom(this.#currentUser.uploadProfileImage(picture, 'base64'));
    const uid = this.#currentUser.authUser?.uid;
    if (uid) await firstValueFrom(this.#users.updateUser({ uid, profile_image_url }));
  }
}

function failureOf(error: unknown): SignupFailure {
  const { status, message } = RequestError.from(error);
  const otherwise = { message: status === 0 ? 'sign_in_no_connection' : 'signup_failed' };
  return findRefusal(message, accountRefusals, REFUSALS, { exact: true }) ?? otherwise;
}
