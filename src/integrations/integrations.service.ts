import { inject, Injectable } from '@angular/core';
import { type Observable, Subject, tap } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { toQueryText } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import type { Integration, Integrations, OruloDetails } from './integration';
import type { IntegrationKind } from './integration-kinds';
import type { NewThirdPartyApp, ThirdPartyApp } from './third-party-app';

/** Reads and changes the connections to partner services, and the applications that have a key of the agency. */
@Injectable({ providedIn: 'root' })
export class IntegrationsService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);
  /** Emits after an entry was stored. */
  readonly updated = new Subject<void>();

  /**
   * The entries by kind, all of them or one. The insurer, the service invoices and the digital bank are missing until
   * they are set up.
   */
  getIntegrations(kind?: IntegrationKind): Observable<Integrations> {
    return this.#get('/integrations', kind ? toQueryText({ kind }) : '');
  }

  /** Saves a whole entry. The returned message is a translation key. */
  updateIntegration(integration: Integration): Observable<{ message: string }> {
    return this.#requests
      .new_post<{ message: string }>(`${this.#api.apiUrl()}/integrations`, JSON.stringify({ integration }))
      .pipe(tap(() => this.updated.next()));
  }

  getOruloDetails(): Observable<OruloDetails> {
    return this.#get('/orulo/credentials');
  }

  getThirdPartyApps(): Observable<ThirdPartyApp[]> {
    return this.#get('/third-party-apps');
  }

  /** Saves an application. Only the answer to a new one contains its key, which can't be read again. */
  saveThirdPartyApp(app: ThirdPartyApp): Observable<NewThirdPartyApp> {
    const path = app.db_id ? `/third-party-app/${app.db_id}` : '/third-party-apps';
    return this.#requests.new_post(this.#api.apiUrl() + path, JSON.stringify({ third_party_app: app }));
  }

  deleteThirdPartyApp(app: ThirdPartyApp): Observable<unknown> {
    return this.#requests.new_delete(`${this.#api.apiUrl()}/third-party-app/${app.db_id}`);
  }

  #get<T>(path: string, query = ''): Observable<T> {
    return this.#requests.read<T>(this.#api.apiUrl() + path, query);
  }
}
