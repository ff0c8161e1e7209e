import { inject, Injectable, signal } from '@angular/core';
import {
  BehaviorSubject,
  combineLatest,
  EMPTY,
  filter,
  firstValueFrom,
  from,
  map,
  type Observable,
  of,
  startWith,
  type Subscription,
  switchMap,
  throwError,
} from 'rxjs';
import type { AgencyParameters } from '#core/agency/agency-parameters';
import { ParametersService } from '#core/agency/parameters.service';
import { readChoice, recordChoice, writeChoice } from '#core/choices/local-choices';
import { userLanguage, userLocal, userTimezone } from '#core/choices/shared-choices';
import { DocumentStore, SERVER_TIME } from '#platform/documents/document-store';
import { FileStore } from '#platform/files/file-store';
import { Identity, type IdentityUser } from '#platform/identity/identity';
import { LiveValues } from '#platform/live-values/live-values';
import { getCurrentDatabase, getRegionalSettings, isUserAdmin } from './current-agency';
import type { AppReviewAnswer, CurrentUser, DashboardItem, RegionalSettings, UserProfile } from './user-profile';

/** A copy of the user record, with which the app opens at once, and also offline. */
const lastSeen = recordChoice<CurrentUser>('current_user', 'user');

/** The signed-in user, and the profiles of other users. */
@Injectable({ providedIn: 'root' })
export class CurrentUserService {
  readonly #identity = inject(Identity);
  readonly #documents = inject(DocumentStore);
  readonly #values = inject(LiveValues);
  readonly #files = inject(FileStore);
  readonly #parameters = inject(ParametersService);
  readonly #stream = new BehaviorSubject<CurrentUser | undefined>(undefined);
  readonly #user = signal<CurrentUser | undefined>(undefined);
  #presence?: Subscription;

  /** The same as `currentUser`, for templates. */
  readonly user = this.#user.asReadonly();
  /** Emits the current value, then every change; undefined if no user is signed in. */
  readonly currentUser: Observable<CurrentUser | undefined> = this.#stream.asObservable();
  /** Emits only signed-in users. Most screens want this one. */
  readonly signedInUser: Observable<CurrentUser> = this.currentUser.pipe(filter((user) => user !== undefined));
  agencyParameters?: AgencyParameters;

  constructor() {
    this.#identity.authState
      .pipe(switchMap((user) => (user ? this.#follow(user.uid) : of(undefined))))
      .subscribe((user) => {
        if (user) {
          writeChoice(lastSeen, user);
          this.#keepRegionalSettings(user.profile);
        }
        this.#user.set(user);
        this.#stream.next(user);
      });
  }

  get authUser(): IdentityUser | null {
    return this.#identity.currentUser;
  }

  getById(uid: string): Observable<Omit<CurrentUser, 'profile'> | null> {
    return this.#documents.document('users', uid);
  }

  getProfileById(uid: string): Observable<UserProfile> {
    return this.#documents.document<UserProfile>('usersProfile', uid).pipe(switchMap(found));
  }

  getProfileByEmail(email: string): Observable<UserProfile> {
    return this.#find({ email });
  }

  getByNickname(nickname: string): Observable<UserProfile> {
    return this.#find({ nickname });
  }

  /** The users that were created in this agency. */
  getByDatabase(database: string): Observable<CurrentUser[]> {
    return this.#documents
      .query<UserProfile>('usersProfile', { database })
      .pipe(
        switchMap((profiles) =>
          profiles.length
            ? combineLatest(
                profiles.map(({ id, data }) =>
                  this.getById(id).pipe(map((user): CurrentUser => ({ ...user, uid: id, profile: data }))),
                ),
              )
            : of([]),
        ),
      );
  }

  setUserStatus(status: 'online'): void {
    void this.#updateProfile({ status, lastView: SERVER_TIME }).catch(() => undefined);
  }

  /** Shows the user as online. The server sets "offline" when the connection ends. */
  syncUserStatus(): void {
    const uid = this.authUser?.uid;
    if (!uid) return;
    const place = `usersProfile/${uid}`;
    // Closing another window of the same user also sets "offline". Set "online" again.
    const awaited = this.#values.value<string>(`${place}/status`).pipe(filter((status) => status === 'offline'));
    this.#presence?.unsubscribe();
    this.#presence = this.#values.connected
      .pipe(switchMap((connected) => (connected ? awaited.pipe(startWith('')) : EMPTY)))
      .subscribe(() => {
        if (this.authUser?.uid !== uid) return;
        void this.#values
          .updateWhenGone(place, { status: 'offline', last_changed: SERVER_TIME })
          .then(() => this.#values.update(place, { status: 'online', last_changed: SERVER_TIME }))
          .catch(() => undefined);
      });
  }

  setUserCurrentDatabase(database: string): Promise<void> {
    return this.#updateProfile({ x_current_database: database });
  }

  setRegionalSettings(settings: RegionalSettings): Promise<void> {
    return this.#updateProfile({ regional_settings: settings });
  }

  setUserKavoriReview(review: { next_rating_date: string; rating_history: AppReviewAnswer[] }): Promise<void> {
    return this.#updateProfile(review);
  }

  setLastVersionViewed(version: string): Promise<void> {
    return this.#updateProfile({ last_version: version });
  }

  /** The live count of the user's unseen e-mails in the agency. */
  getEmailsNotSeenRef(uid: string, database: string): Observable<number | null> {
    return this.#values.value(`emails/${uid}/${database}`);
  }

  async getDashboardItems(): Promise<DashboardItem[]> {
    const cards = await firstValueFrom(this.#documents.query<{ config?: Record<string, unknown> }>('dashboard'));
    return cards.map(({ id, data }) => ({ name: id, ...(data.config && { config: data.config }) }));
  }

  setDashboardItems(uid: string, items: DashboardItem[]): Promise<void> {
    return this.#documents.update('users', uid, { dashboard: items });
  }

  /** Who may edit a profile may also see its tabs. */
  canShowTabs(profile: UserProfile): Observable<boolean> {
    return this.hasPermissionOverUser(profile);
  }

  /** Users may edit their own profile; administrators also those of their agency's users. */
  hasPermissionOverUser(profile: UserProfile): Observable<boolean> {
    return this.signedInUser.pipe(map((user) => user.uid === profile.uid || manages(user.profile, profile)));
  }

  /** Emits the photo's address when it is uploaded. */
  uploadProfileImage(
    image: Blob | string,
    kind: 'file' | 'base64',
    uid = this.authUser?.uid ?? '',
  ): Observable<string> {
    const picture =
      kind === 'file' ? Promise.resolve(image as Blob) : fetch(image as string).then((reply) => reply.blob());
    return from(picture.then((blob) => this.#files.upload(`users/${uid}/profile-photo`, blob)));
  }

  /** Keeps the parameters in `agencyParameters`, for code that reads them synchronously. */
  async loadAgencyParameters(): Promise<void> {
    this.agencyParameters = await firstValueFrom(this.#parameters.getParameters());
  }

  #follow(uid: string): Observable<CurrentUser | undefined> {
    const known = readChoice(lastSeen);
    const live = combineLatest([this.getById(uid), this.#documents.document<UserProfile>('usersProfile', uid)]).pipe(
      // Wait until both records are there.
      filter((records): records is [Omit<CurrentUser, 'profile'>, UserProfile] => !!records[0] && !!records[1]),
      map(([user, profile]) => ({ ...user, profile })),
    );
    // The copy may be from a time when the user was inactive. It must not refuse a sign-in.
    return known?.uid === uid && isWorking(known.profile) ? live.pipe(startWith(known)) : live;
  }

  /** Former and invited users may have the same address as the account that uses it now. */
  #find(where: Record<string, string>): Observable<UserProfile> {
    return this.#documents.query<UserProfile>('usersProfile', where).pipe(
      map((profiles) => profiles.map(({ data }) => data)),
      switchMap((profiles) => found(profiles.find(isWorking) ?? profiles[0])),
    );
  }

  #updateProfile(changes: object): Promise<void> {
    const uid = this.authUser?.uid;
    return uid ? this.#documents.update('usersProfile', uid, changes) : Promise.reject(new Error('signed_out'));
  }

  #keepRegionalSettings(profile: UserProfile): void {
    const settings = getRegionalSettings(profile);
    if (!settings) return;
    writeChoice(userLanguage, settings.language);
    writeChoice(userLocal, settings.local);
    writeChoice(userTimezone, settings.timezone ?? '');
  }
}

/** Services may leave out a colleague's accounts. */
function isWorking({ status, databases_config }: UserProfile): boolean {
  return status !== 'pending' && (databases_config?.some((agency) => agency.active) ?? true);
}

function found(profile: UserProfile | null | undefined): Observable<UserProfile> {
  return profile ? of(profile) : throwError(() => new Error('user_not_found'));
}

function manages(administrator: UserProfile, profile: UserProfile): boolean {
  const accounts = profile.databases_config?.map(({ database }) => database);
  const databases = accounts ?? [profile.database, ...(profile.databases ?? [])];
  return isUserAdmin(administrator) && databases.includes(getCurrentDatabase(administrator));
}
