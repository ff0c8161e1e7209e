import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';
import type { TrainingAccess } from './dashboard-answers';

@Injectable({ providedIn: 'root' })
export class TrainingAccessService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  /** Requests access to the online training. Further calls return the state of the first request. */
  trainovaAccess(): Observable<TrainingAccess> {
    return this.#requests.new_post(`${this.#api.apiUrl()}/trainova/access`, '');
  }
}
