import { inject, Injectable } from '@angular/core';
import { catchError, map, type Observable, of, startWith, switchMap, take } from 'rxjs';
import type { AgencyParameters } from '#core/agency/agency-parameters';
import { ParametersService } from '#core/agency/parameters.service';
import { CurrentUserService } from '#core/user/current-user.service';
import type { Integrations } from './integration';
import { withInsuranceOwner, withOfferedIntegrations } from './integration-lists';
import { IntegrationsService } from './integrations.service';

/**
 * All integrations that an agency can activate: those of the server, and those that start with the agency's own data.
 */
@Injectable({ providedIn: 'root' })
export class OfferedIntegrations {
  readonly #integrations = inject(IntegrationsService);
  readonly #parameters = inject(ParametersService);
  readonly #users = inject(CurrentUserService);

  /**
   * Emits the server's entries at once, and again with the agency's data. Only an error of the first request is passed
   * on.
   */
  read(): Observable<Integrations> {
    return this.#integrations.getIntegrations().pipe(
      switchMap((stored) =>
        this.#parameters.getParameters().pipe(
          catchError(() => of<AgencyParameters>({})),
          switchMap((parameters) => this.#complete(stored, parameters)),
          startWith(stored),
        ),
      ),
    );
  }

  #complete(stored: Integrations, parameters: AgencyParameters): Observable<Integrations> {
    const offered = withOfferedIntegrations(stored, parameters);
    if (!parameters.namespace_administrator) return of(offered);
    return this.#users.getProfileById(parameters.namespace_administrator).pipe(
      // The profile keeps emitting while it is subscribed to, but forms wait for the stream to complete.
      take(1),
      map((administrator) => withInsuranceOwner(offered, administrator)),
      catchError(() => of(offered)),
    );
  }
}
