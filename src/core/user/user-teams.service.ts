/*
 * Reads and changes teams over HTTP; each method hands its request's observable to the caller.
 */
import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';
import type { UserTeam } from './user-team';

@Injectable({ providedIn: 'root' })
export class UserTeamsService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  /**
   * Sends the whole team, including `db_id` if it is set, which is why `update` can reuse this
   * request.
   */
  create(team: UserTeam): Observable<UserTeam> {
    return this.#requests.new_post(`${this.#api.apiUrl()}/user-teams`, JSON.stringify(team));
  }

  /** With a key in the record, the server updates the existing team. */
  update(team: UserTeam): Observable<UserTeam> {
    return this.create(team);
  }

  /**
   * The path is singular here, `user-team`, unlike in the other requests.
   */
  delete(id: string): Observable<unknown> {
    return this.#requests.new_delete(`${this.#api.apiUrl()}/user-team/${id}`);
  }

  getAll(): Observable<UserTeam[]> {
    return this.#requests.read<UserTeam[]>(`${this.#api.apiUrl()}/user-teams`);
  }
}
