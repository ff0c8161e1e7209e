/*
 * Requests the list of states from the API's `/states` address and hands the reply on as it comes,
 * with no copy kept in the service.
 */
import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';

export interface State {
  acronym?: string;
  name: string;
}

@Injectable({ providedIn: 'root' })
export class StatesService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  getStates(): Observable<State[]> {
    return this.#requests.read<State[]>(`${this.#api.apiUrl()}/states`);
  }
}
