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

/** The partner networks, and the watch on their new posts. */
@Injectable({ providedIn: 'root' })
export class NetworkService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);
  readonly #values = inject(LiveValues);
  readonly #users = inject(CurrentUserService);
  readonly #watched = new BehaviorSubject<ReadonlySet<string>>(new Set());
  readonly #newPosts = new BehaviorSubject(0);

  /** The last published total of posts that the user hasn't seen. */
  readonly newPostsCount = this.#newPosts.asObservable();

  /** The networks of the signed-in user in the current agency, or of the user named. */
  getNetworks(cursor = '', status = '', uid = ''): Observable<NetworkLists> {
    return this.#get<NetworkLists>(
      '/networks',
      toQueryText({ ...(cursor && { cursor }), ...(status && { status }), ...(uid && { uid }) }),
    );
  }

  /** All networks that an agency can join, with the user's part in each. Lists name no other members. */
  getExistingNetworks(): Observable<Network[]> {
    return this.#get('/networks/existing');
  }

  /** By its data set, or by its key as a text. */
  getNetwork(database: string): Observable<Network> {
    return this.#get<Network>(one(database)).pipe(map(fillNetwork));
  }

  /** Fails like `updateNetwork`. */
  createNetwork(network: Network): Observable<Network> {
    return this.#save<Network>('/networks', network).pipe(map(fillNetwork));
  }

  /** Fails with a `NetworkUpdateError` when only an administrator may do it, else with the key of what to tell the user. */
  updateNetwork(network: Network): Observable<unknown> {
    return this.#save(one(network.database), network);
  }

  getInvitations(): Observable<NetworkInvitationList> {
    return this.#get('/networks/invitations');
  }

  /** Answers an invitation or a request, or withdraws a request of one's own. */
  networkInvitationRequest(
    kind: 'accept' | 'cancel',
    user_id: string,
    network_database: string,
    database: string,
  ): Observable<NetworkMembershipChange> {
    return this.#post(`${one(network_database)}/invitation`, { kind, user_id, database });
  }

  /** Joins, alone or with all the agency's users. Fails with the key of what to tell the user. */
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

  /** Opens the network's public web site. Fails with the key of what to tell the user. */
  addNetworkPortal(network_database: string): Observable<unknown> {
    return this.#post(`${one(network_database)}/portal`, {}).pipe(failWith('network_portal_error'));
  }

  /** The members whose names or addresses fit. */
  getUserMemberNetwork(networkDatabase: string, term: string): Observable<NetworkMemberRow[]> {
    return this.#get(`${one(networkDatabase)}/members`, toQueryText({ search_text: term }));
  }

  /** The user of any agency who has this very e-mail address, once for each agency. */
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

  /** Another agency is in use, or nobody is signed in. */
  stopNetworkListeners(): void {
    this.#watched.next(new Set());
  }

  /** The key of each watched network whose unseen posts have become more, or have been seen. `getNetwork` takes it. */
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

  /** How many posts of each watched network the user hasn't seen. */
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

const one = (database: string): string => `/network/${encodeURIComponent(database)}`;
