import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';

@Injectable({ providedIn: 'root' })
export class MigrationService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  /** Transfers one user's records to another. Emits how many records of each area were moved. */
  createMigration(body: object): Observable<{ moved: Record<string, number> }> {
    return this.#requests.new_post(`${this.#api.apiUrl()}/user/migration-data`, JSON.stringify(body));
  }
}
