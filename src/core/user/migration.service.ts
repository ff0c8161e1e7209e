import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';

@Injectable({ providedIn: 'root' })
export class MigrationService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  /** Asks for one user's records to be handed to another. */
  createMigration(body: object): Observable<unknown> {
    return this.#requests.new_post(`${this.#api.apiUrl()}/user/migration-data`, JSON.stringify(body));
  }
}
