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
  /** The code of the invitation, if any. */
  token: string;
  /** The signed-in user who opens another agency, if any. */
  userProfile: UserProfile | undefined;
}

export interface SignupFailure {
  /** The field that the message is about, if any. */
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

/** How many milliseconds to wait until a new agency is in the user's profile. */
const PATIENCE = 15_000;

/** Creates an account with the answers of the wizard, and opens its agency. */
@Injectable({ providedIn: 'root' })
export class AccountOpening {
  readonly #signup = inject(SignupService);
  readonly #signIn = inject(SignInService);
  readonly #session = inject(AgencySession);
  readonly #navigation = inject(Navigation);
  readonly #currentUser = inject(CurrentUserService);
  readonly #users = inject(UsersService);
  readonly #accounts = toObservable(this.#session.accountsRealEstate);
  /** The current agency when its pages can open. */
  readonly #agency = toObservable(
    computed(() => (this.#session.state() === 'ready' ? this.#session.place()?.database : undefined)),
  );

  /** Returns the failure if no account was created. */
  async open(answers: SignupAnswers, newcomer: Newcomer, created: () => void): Promise<SignupFailure | undefined> {
    // While this is set, users without an agency are not signed out.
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
    // "Back" must not lead to the finished sign-up.
    this.#navigation.forget();
    await this.#navigation.setRoot('home');
  }

  /** Changes to the new agency. If the profile isn't updated in time, the user finds it in the menu later. */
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

  /** Uploads the profile photo, which needs a signed-in user. Nothing waits for it. */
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
