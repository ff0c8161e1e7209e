import { inject, Injectable } from '@angular/core';
import { catchError, map, type Observable, of, startWith, switchMap, take } from 'rxjs';
import type { AgencyParameters } from '#core/agency/agency-parameters';
import { ParametersService } from '#core/agency/parameters.service';
import { CurrentUserService } from '#core/user/current-user.service';
import type { Integrations } from './integration';
import { withInsuranceOwner, withOfferedIntegrations } from './integration-lists';
import { IntegrationsService } from './integrations.service';

/** All that an agency can switch on: the server's entries, and those that begin with the agency's own data. */
@Injectable({ providedIn: 'root' })
export class OfferedIntegrations {
  readonly #integrations = inject(IntegrationsService);
  readonly #parameters = inject(ParametersService);
  readonly #users = inject(CurrentUserService);

  /** The server's entries come at once, and again when they are complete. Only their own failure is one. */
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
      // A profile is followed for as long as somebody listens, and a form waits for the last answer.
      take(1),
      map((administrator) => withInsuranceOwner(offered, administrator)),
      catchError(() => of(offered)),
    );
  }
}
