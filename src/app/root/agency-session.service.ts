import { computed, inject, Injectable, signal } from '@angular/core';
import {
  defer,
  EMPTY,
  firstValueFrom,
  type Observable,
  type ObservableInput,
  retry,
  Subject,
  throwError,
  timer,
} from 'rxjs';
import { readChoice, resetLocalChoices, writeChoice } from '#core/choices/local-choices';
import { accountType, agencyCurrency, currentDatabase, newAccount } from '#core/choices/shared-choices';
import { TextsService } from '#core/language/texts.service';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { clearLocalSession } from '#core/requests/clear-local-session';
import { FormWrites } from '#core/requests/form-writes.service';
import { showAgency } from '#core/requests/keep-agency';
import { RequestError } from '#core/requests/request-error';
import { AgencySwitch } from '#core/user/agency-switch.service';
import { CurrentUserService } from '#core/user/current-user.service';
import type { AgencyAccount, CurrentUser } from '#core/user/user-profile';
import { UsersService } from '#core/user/users.service';
import { differ } from '#core/utils/differ';
import { activeAccounts, chooseAccount } from './choose-account';

export type SessionState = 'signed-out' | 'loading' | 'ready' | 'no-account';

/** Cached data and open screens belong to one user in one agency, and must not be used for another. */
export interface UserInAgency {
  uid: string;
  database: string;
}

/**
 * How many milliseconds the first page waits for the agency's settings and the user's rules, without which it would
 * lack buttons. The second value applies after a request has failed.
 */
const PATIENCE = 10_000;
const PATIENCE_AFTER_FAILURE = 4000;
/** Longest pause between attempts, in milliseconds. */
const LONGEST_PAUSE = 30_000;
const PAUSE = 200;

/** The signed-in user's current agency, and the user's rights in it. */
@Injectable({ providedIn: 'root' })
export class AgencySession {
  readonly #users = inject(UsersService);
  readonly #currentUser = inject(CurrentUserService);
  readonly #texts = inject(TextsService);
  readonly #permissions = inject(PermissionStoreService);
  readonly #forms = inject(FormWrites);
  readonly #state = signal<SessionState>('signed-out');
  readonly #place = signal<UserInAgency | undefined>(undefined);
  /** The last choice that the profile has told of. */
  #toldChoice: string | undefined;
  /** How many choices of this window aren't in the profile yet. They may wait for a connection. */
  #choicesToTell = 0;
  /** The user's last choice, in any window and on any device. */
  #lastChoice: string | undefined;

  readonly state = this.#state.asReadonly();
  /** Changes only when the user or the agency changes. */
  readonly place = this.#place.asReadonly();
  /** Emits when the user leaves the agency. Its pages must close. */
  readonly left = new Subject<void>();
  readonly user = this.#currentUser.user;
  readonly accountsRealEstate = computed(() => activeAccounts(this.user()?.profile));
  readonly accountSelected = signal<AgencyAccount | undefined>(undefined);
  readonly userIsAdmin = this.#permissions.isAdmin;
  readonly userRules = this.#permissions.rules;
  /** The type of agency. It decides which menu entries are shown. */
  readonly accountType = computed(() => this.accountSelected()?.account_type ?? '');

  constructor() {
    this.#currentUser.currentUser.subscribe((user) => this.#follow(user));
    // The user has changed the agency in another window. Windows share the stored choices of an agency, so this window
    // changes too.
    addEventListener('storage', ({ key, newValue }) => {
      if (key === currentDatabase.key && newValue) this.#followChoice(newValue);
    });
    inject(AgencySwitch).enter = (database) =>
      this.changeAccountRealEstate(this.accountsRealEstate().find((account) => account.database === database));
  }

  /**
   * Changes to another of the user's agencies, also for the next start. Resolves when its pages can open; false if it
   * is the current agency.
   */
  async changeAccountRealEstate(account: AgencyAccount | undefined): Promise<boolean> {
    const place = this.#place();
    if (!account || !place || account.database === place.database) return false;
    const opened = this.#open(place.uid, account);
    this.#choicesToTell++;
    // Only other devices follow this, so it may fail.
    void this.#currentUser
      .setUserCurrentDatabase(account.database)
      .catch(() => undefined)
      .finally(() => this.#choicesToTell--);
    await opened;
    return true;
  }

  /** `chosenHere` is the agency that the user has chosen in another window or on another device. */
  #follow(user: CurrentUser | undefined, chosenHere?: string): void {
    if (this.#place() && this.#place()?.uid !== user?.uid) this.#leave();
    if (!user) {
      this.#state.set('signed-out');
      return;
    }
    const { x_current_database } = user.profile;
    // Until the profile knows what was chosen here, its choice is an older one.
    const isNewChoice = !!this.#place() && !this.#choicesToTell && this.#toldChoice !== x_current_database;
    this.#toldChoice = x_current_database;
    this.#texts.follow();
    const chosen = chooseAccount(user.profile, chosenHere ?? this.#place()?.database ?? readChoice(currentDatabase));
    if (!chosen) {
      if (!readChoice(newAccount)) this.#state.set('no-account');
    } else if (chosen.database === this.#place()?.database) {
      // The user has opened a second agency, so requests must now name theirs.
      if (this.#hasSeveral() && !readChoice(currentDatabase)) {
        writeChoice(currentDatabase, chosen.database);
        showAgency(chosen.database);
      }
      this.#followAccount(chosen);
    } else {
      void this.#open(user.uid, chosen);
    }
    if (isNewChoice) this.#followChoice(x_current_database);
  }

  /** Waits until the forms in this window are saved or closed, because that must happen in the old agency. */
  #followChoice(chosen = this.#lastChoice): void {
    this.#lastChoice = chosen;
    const isActive = this.accountsRealEstate().some(({ database }) => database === chosen);
    if (!this.#place() || !isActive || chosen === this.#place()?.database) return;
    if (this.#forms.holdsText()) setTimeout(() => this.#followChoice(), PAUSE);
    else this.#follow(this.user(), chosen);
  }

  #hasSeveral(): boolean {
    return (this.user()?.profile.databases_config.length ?? 0) > 1;
  }

  #leave(): void {
    this.left.next();
    this.#place.set(undefined);
    this.accountSelected.set(undefined);
    this.#permissions.clear();
    clearLocalSession();
  }

  /** The account also changes when the user's rights do, so read them again. */
  #followAccount(account: AgencyAccount): void {
    const isChanged = differ(account, this.accountSelected());
    this.#use(account);
    if (isChanged) void this.#readRules(this.#place()!);
  }

  #use(account: AgencyAccount): void {
    writeChoice(accountType, account.account_type ?? '');
    this.accountSelected.set(account);
    this.#permissions.learnAdmin(account.admin);
  }

  async #open(uid: string, account: AgencyAccount): Promise<void> {
    const { database } = account;
    this.#lastChoice = database;
    if (this.#place()) this.left.next();
    const last = this.#place()?.database ?? readChoice(currentDatabase) ?? database;
    if (last !== database) resetLocalChoices('agency');
    this.#permissions.enter(database);
    // Requests don't have to name the agency if the user has only one.
    if (this.#hasSeveral()) writeChoice(currentDatabase, database);
    showAgency(readChoice(currentDatabase));
    this.#use(account);
    this.#users.changeDatabase();
    delete this.#currentUser.agencyParameters;
    const place: UserInAgency = { uid, database };
    this.#place.set(place);
    this.#state.set('loading');
    await this.#load(place);
    if (this.#place() === place) this.#state.set('ready');
  }

  /** Reads the agency's settings and the user's rules. */
  async #load(place: UserInAgency): Promise<void> {
    const failed = new Subject<void>();
    const patience = Promise.race([wait(PATIENCE), firstValueFrom(failed).then(() => wait(PATIENCE_AFTER_FAILURE))]);
    const parameters = this.#insist(place, () => this.#currentUser.loadAgencyParameters(), failed);
    const rules = this.#readRules(place, failed);
    // Don't wait if the device has them from the last time.
    const known = this.#permissions.rulesKnown() && !!readChoice(agencyCurrency);
    await Promise.all([this.#texts.complete(), known || Promise.race([Promise.all([parameters, rules]), patience])]);
  }

  async #readRules(place: UserInAgency, failed = new Subject<void>()): Promise<void> {
    const rules = await this.#insist(place, () => this.#users.getUserRules(place.uid), failed);
    if (rules && this.#place() === place) this.#permissions.learnRules(rules);
  }

  /** Tries again while the server fails. Without these answers, menu entries would be missing. */
  #insist<T>(place: UserInAgency, ask: () => ObservableInput<T>, failed: Subject<void>): Promise<T | undefined> {
    const again = (error: unknown, count: number): Observable<unknown> => {
      failed.next();
      if (this.#place() !== place) return EMPTY;
      const passing = error instanceof RequestError && ([0, 401].includes(error.status) || error.status >= 500);
      return passing ? timer(Math.min(1000 * 2 ** count, LONGEST_PAUSE)) : throwError(() => error);
    };
    return firstValueFrom(defer(ask).pipe(retry({ delay: again })), { defaultValue: undefined }).catch(() => undefined);
  }
}

function wait(milliseconds: number): Promise<void> {
  return new Promise((done) => setTimeout(done, milliseconds));
}
