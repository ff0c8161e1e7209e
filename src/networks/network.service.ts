import { inject, Injectable } from '@angular/core';
import {
  BehaviorSubject,
  catchError,
  combineLatest,
  defer,
  distinctUntilChanged,
  map,
  mergeMap,
  type Observable,
  of,
  switchMap,
  throwError,
} from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { toQueryText } from '#core/requests/query-text';
import { failWith, type RequestError } from '#core/requests/request-error';
import { RequestService } from '#core/requests/request.service';
import { getCurrentDatabase } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { LiveValues } from '#platform/live-values/live-values';
import {
  fillNetwork,
  type Network,
  type NetworkInvitationList,
  type NetworkLists,
  type NetworkMemberRow,
  type NetworkMembershipChange,
  type NetworkUpdateError,
} from './network';

type Counts = Record<string, number>;

const NOT_PERMITTED = 'network_not_permitted_create';

/** Reads and changes partner networks, and follows their new posts. */
@Injectable({ providedIn: 'root' })
export class NetworkService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);
  readonly #values = inject(LiveValues);
  readonly #users = inject(CurrentUserService);
  readonly #watched = new BehaviorSubject<ReadonlySet<string>>(new Set());
  readonly #newPosts = new BehaviorSubject(0);

  /** The latest published number of posts that the user hasn't seen. */
  readonly newPostsCount = this.#newPosts.asObservable();

  /** The networks of the given user, or those of the signed-in user in the current agency. */
  getNetworks(cursor = '', status = '', uid = ''): Observable<NetworkLists> {
    return this.#get<NetworkLists>(
      '/networks',
      toQueryText({ ...(cursor && { cursor }), ...(status && { status }), ...(uid && { uid }) }),
    ).pipe(
      map(({ networks_active, networks_pending }) => ({
        networks_active: filled(networks_active),
        ...(networks_pending && { networks_pending: filled(networks_pending) }),
      })),
    );
  }

  /** All networks that an agency can join, with the user's membership in each but without other members. */
  getExistingNetworks(): Observable<Network[]> {
    return this.#get<Network[]>('/networks/existing').pipe(map((networks) => networks.map(fillNetwork)));
  }

  /** Finds a network by its `database`, or by its key as text. */
  getNetwork(database: string): Observable<Network> {
    return this.#get<Network>(one(database)).pipe(map(fillNetwork));
  }

  /** Fails like `updateNetwork`. */
  createNetwork(network: Network): Observable<Network> {
    return this.#save<Network>('/networks', network).pipe(map(fillNetwork));
  }

  /** Fails with a `NetworkUpdateError` if only an administrator may save it, otherwise with a translation key. */
  updateNetwork(network: Network): Observable<unknown> {
    return this.#save(one(network.database), network);
  }

  getInvitations(): Observable<NetworkInvitationList> {
    const profile = this.#users.user()?.profile;
    const here = profile && getCurrentDatabase(profile);
    return this.#get<NetworkInvitationList>('/networks/invitations').pipe(
      map(({ invitations }) => ({
        // If the services don't say which it is: an invitation is for this agency, a request comes from another.
        invitations: (invitations ?? []).map((one) => ({ ...one, invited: one.invited ?? one.database === here })),
      })),
    );
  }

  /** Answers an invitation or a request, or withdraws the user's own request. */
  networkInvitationRequest(
    kind: 'accept' | 'cancel',
    user_id: string,
    network_database: string,
    database: string,
  ): Observable<NetworkMembershipChange> {
    return this.#post(`${one(network_database)}/invitation`, { kind, user_id, database });
  }

  /** Adds the user alone or the whole agency. Fails with a translation key. */
  addNetworkGroupMember(network_database: string, user_id: string, all?: boolean): Observable<NetworkMembershipChange> {
    return this.#post<NetworkMembershipChange>(`${one(network_database)}/members`, { user_id, all: all === true }).pipe(
      failWith('network_join_error'),
    );
  }

  /** Leaves, or removes the member of the agency named. Fails with the key of what to tell the user. */
  removeNetworkGroupMember(network_database: string, user_id: string, member_database: string): Observable<unknown> {
    const path = `${one(network_database)}/member/${encodeURIComponent(user_id)}`;
    return this.#requests
      .new_delete(this.#api.apiUrl() + path, member_database && toQueryText({ member_database }), true)
      .pipe(failWith(member_database ? 'network_remove_member_error' : 'network_leave_error'));
  }

  /** Activates the network's public web site. Fails with a translation key. */
  addNetworkPortal(network_database: string): Observable<unknown> {
    return this.#post(`${one(network_database)}/portal`, {}).pipe(failWith('network_portal_error'));
  }

  /** Finds members by name or e-mail address. */
  getUserMemberNetwork(networkDatabase: string, term: string): Observable<NetworkMemberRow[]> {
    return this.#get(`${one(networkDatabase)}/members`, toQueryText({ search_text: term }));
  }

  /** Finds the user with exactly this e-mail address, with one row for each of their agencies. */
  getUserGlobal(email: string): Observable<NetworkMemberRow[]> {
    return this.#get('/networks/users', toQueryText({ email }));
  }

  addNetworkListener(id: string): void {
    this.#watched.next(new Set([...this.#watched.value, id]));
  }

  removeNetworkListener(id: string): void {
    this.#watched.next(new Set([...this.#watched.value].filter((one) => one !== id)));
  }

  initNetworkListeners(ids: readonly string[]): void {
    this.#watched.next(new Set([...this.#watched.value, ...ids]));
  }

  /** Called when the user changes the agency or signs out. */
  stopNetworkListeners(): void {
    this.#watched.next(new Set());
  }

  /** Emits the key of a watched network when its number of unseen posts changes. Pass the key to `getNetwork`. */
  listenNetworkNewPosts(): Observable<string> {
    return defer(() => {
      let before: Counts = {};
      return this.unseenPosts().pipe(
        mergeMap((counts) => {
          const changed = Object.keys({ ...before, ...counts }).filter((id) => (counts[id] ?? 0) !== (before[id] ?? 0));
          before = counts;
          return changed;
        }),
      );
    });
  }

  /** The number of unseen posts in each watched network. */
  unseenPosts(): Observable<Counts> {
    const counts = this.#users.currentUser.pipe(
      map((user) => user?.uid),
      distinctUntilChanged(),
      switchMap((uid) => (uid ? this.#values.value<Counts>(`network_posts/${uid}`) : of(null))),
    );
    return combineLatest([counts, this.#watched]).pipe(
      map(([all, watched]) => Object.fromEntries(Object.entries(all ?? {}).filter(([id]) => watched.has(id)))),
    );
  }

  setNetworkNewPostsCount(total: number): void {
    this.#newPosts.next(total);
  }

  #save<T>(path: string, network: Network): Observable<T> {
    return this.#post<T>(path, { network }).pipe(
      catchError(({ message }: RequestError) => {
        if (message !== NOT_PERMITTED) return throwError(() => 'network_update_error');
        return this.#get<Omit<NetworkUpdateError, 'message'>>('/networks/administrator').pipe(
          failWith(NOT_PERMITTED),
          switchMap((administrator) => throwError((): NetworkUpdateError => ({ message, ...administrator }))),
        );
      }),
    );
  }

  #get<T>(path: string, query = ''): Observable<T> {
    return this.#requests.read<T>(this.#api.apiUrl() + path, query);
  }

  #post<T>(path: string, body: object): Observable<T> {
    return this.#requests.new_post<T>(this.#api.apiUrl() + path, JSON.stringify(body));
  }
}

const filled = ({ networks }: { networks: Network[] }): { networks: Network[] } => ({
  networks: networks.map(fillNetwork),
});
const one = (database: string): string => `/network/${encodeURIComponent(database)}`;
