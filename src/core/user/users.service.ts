import { inject, Injectable } from '@angular/core';
import { map, type Observable, of, tap } from 'rxjs';
import { PlatformService } from '#core/environment/platform.service';
import { ApiUrlService } from '#core/requests/api-url.service';
import { toQueryText } from '#core/requests/query-text';
import { RequestError } from '#core/requests/request-error';
import { RequestService } from '#core/requests/request.service';
import type { AgencyAccount, UserProfile } from './user-profile';
import type { UserRules } from './user-rules';

/** A user in the agency's list. */
export interface UserEntry extends Partial<UserProfile> {
  uid: string;
  db_id: string;
  fullname: string;
  created_at?: string;
  active?: boolean;
  admin?: boolean;
}

export interface MailSignature {
  display_signature: boolean;
  signature: string;
  /** Status of the user's mail account. Only an "active" one can send. */
  status?: string;
}

const MENTIONS_FRESH = 300_000;

/** The agency's users, their rules, and the log of their sign-ins. */
@Injectable({ providedIn: 'root' })
export class UsersService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);
  readonly #platform = inject(PlatformService);
  #mentions: UserEntry[] = [];
  #mentionsTurn = 0;

  /** A given `database` is also set on the given user. */
  updateUser(
    user: Partial<UserEntry> & { uid: string },
    emailVerified = false,
    setAdminOrActive = false,
    database?: string,
  ): Observable<unknown> {
    if (database) Object.assign(user, { database });
    const query = setAdminOrActive ? '?set-admin-or-active=true' : '';
    return this.#post(`/user/${user.uid}${query}`, { user, email_verified: emailVerified });
  }

  getUsers(query = ''): Observable<UserEntry[]> {
    return this.#get<UserEntry[]>('/users', query).pipe(map((users) => (Array.isArray(users) ? byName(users) : users)));
  }

  /** All users of the agency, including inactive ones, with their rights in it. */
  getProfileByDatabase(database: string): Observable<UserEntry[]> {
    return this.#get<{ users: UserEntry[] }>('/users', 'all_users=true').pipe(
      map(({ users }) => users.map((user) => ({ ...user, ...rightsIn(user.databases_config, database) }))),
    );
  }

  /**
   * Everyone whose records a filter can show: the active users, then the former ones. Not guests, nor those who haven't
   * accepted their invitation.
   */
  getColleagues(database: string): Observable<UserEntry[]> {
    const worksHere = ({ status, databases_config }: UserEntry): boolean =>
      status !== 'pending' && !databases_config?.some((agency) => agency.database === database && agency.temp_access);
    return this.getProfileByDatabase(database).pipe(
      map((users) => {
        const [colleagues, isFormer] = [byName(users.filter(worksHere)), (one: UserEntry) => one.active === false];
        return [...colleagues.filter((one) => !isFormer(one)), ...colleagues.filter(isFormer)];
      }),
    );
  }

  /** The same list for mentions in notes, which ask for it at every key. It is cached for five minutes. */
  getProfilesToTimelineNote(database: string): Observable<UserEntry[]> {
    if (this.#mentions.length) return of(this.#mentions);
    const turn = this.#mentionsTurn;
    return this.getProfileByDatabase(database).pipe(
      tap((users) => {
        if (turn !== this.#mentionsTurn) return; // the user has changed the agency
        this.#mentions = users;
        setTimeout(() => (this.#mentions = []), MENTIONS_FRESH);
      }),
    );
  }

  /** Logs a sign-in or sign-out. Doesn't wait for the reply. */
  saveAuthStatus(action: 'login' | 'logout'): void {
    this.#requests.post_async(
      `${this.#api.apiUrl()}/user-logs`,
      JSON.stringify({ log_type: 'user', action, device: this.#device(), system: navigator.appVersion }),
    );
  }

  getUsersRanking(dealInterest: 'rent' | 'buy' | 'other', year = '', month = ''): Observable<unknown> {
    return this.#get(
      '/users/ranking',
      toQueryText({ deal_interest: dealInterest, ...(year && { year }), ...(month && { month }) }),
    );
  }

  getUserById(uid: string): Observable<UserEntry> {
    return this.#get(`/user/${uid}`);
  }

  getUserRules(uid: string): Observable<UserRules> {
    return this.#get(`/user/${uid}/rules`);
  }

  getRules(): Observable<Record<string, UserRules>> {
    return this.#get('/rules');
  }

  updateUserRules(uid: string, rules: UserRules): Observable<unknown> {
    return this.#post(`/user/${uid}/rules`, { rules });
  }

  /** Call this when the agency changes: cached lists are outdated. */
  changeDatabase(): void {
    this.#mentions = [];
    this.#mentionsTurn++;
  }

  getAllUsers(searchText = ''): Observable<UserEntry[]> {
    return this.getUsers(searchText ? toQueryText({ search_text: searchText }) : '');
  }

  createUser(user: Record<string, unknown>): Observable<unknown> {
    return this.#post('/users', { user });
  }

  /** Whether the server finds a mail server for the address. */
  validateEmail(email: string): Observable<boolean> {
    return this.#get<{ valid: boolean }>('/user/emailvalid', toQueryText({ email })).pipe(map(({ valid }) => valid));
  }

  /** Emits true if a user has this address; otherwise fails with "user_not_found". */
  emailExists(email: string): Observable<boolean> {
    return this.#get<{ exists: boolean }>('/user/emailvalid/exists', toQueryText({ email })).pipe(
      map(({ exists }) => {
        if (!exists) throw new RequestError(404, 'user_not_found');
        return exists;
      }),
    );
  }

  userProfileGet(): Observable<{ database: string; mail_config?: MailSignature }> {
    return this.#get('/user-profile');
  }

  getUserProperties(uid: string, cursor = ''): Observable<{ properties: unknown[]; cursor: string; count: number }> {
    return this.#get(`/user/${uid}/properties`, toQueryText({ cursor }));
  }

  #device(): string {
    if (this.#platform.is('mobileweb')) return 'Browser mobile';
    if (this.#platform.is('android')) return 'Android';
    if (this.#platform.is('ios')) return 'iOS';
    return this.#platform.type === this.#platform.platformType.Browser ? 'Browser' : 'Mobile';
  }

  #get<T>(path: string, query = ''): Observable<T> {
    return this.#requests.read<T>(this.#api.apiUrl() + path, query);
  }

  #post(path: string, body: object): Observable<unknown> {
    return this.#requests.new_post(this.#api.apiUrl() + path, JSON.stringify(body));
  }
}

/** Sorted by name, ignoring case. */
export function byName<T extends { fullname: string }>(users: readonly T[]): T[] {
  return [...users].sort((a, b) => a.fullname.toLowerCase().localeCompare(b.fullname.toLowerCase()));
}

function rightsIn(
  accounts: readonly AgencyAccount[] | undefined,
  database: string,
): { active?: boolean; admin?: boolean } {
  const account = accounts?.find((entry) => entry.database === database);
  return account ? { active: account.active, admin: account.admin } : {};
}
