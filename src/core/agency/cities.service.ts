import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { toQueryText } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';

export interface City {
  name: string;
  /** With its state: "Santos - SP". */
  fullname: string;
}

@Injectable({ providedIn: 'root' })
export class CitiesService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  /** Cities with a word that starts with the text. */
  getCities(text: string): Observable<{ cities: City[] }> {
    return this.#requests.read<{ cities: City[] }>(`${this.#api.apiUrl()}/cities`, toQueryText({ search_text: text }));
  }
}
