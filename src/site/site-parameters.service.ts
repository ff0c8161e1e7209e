import { inject, Injectable } from '@angular/core';
import { firstValueFrom, map, type Observable, Subject } from 'rxjs';
import type { SiteParameters } from '#core/agency/agency-parameters';
import { ParametersService } from '#core/agency/parameters.service';

/**
 * The site's part of the agency's parameters. The server replaces it whole, and several screens edit
 * pieces of it: so each hands over its piece alone, which goes into what is stored at that moment.
 */
@Injectable({ providedIn: 'root' })
export class SiteParametersService {
  readonly #parameters = inject(ParametersService);
  readonly #saved = new Subject<SiteParameters>();

  /** The whole of them after each save. */
  readonly saved = this.#saved.asObservable();

  get(): Observable<SiteParameters> {
    return this.#parameters.getParameters().pipe(map(({ site_params = {} }) => site_params));
  }

  async change(piece: SiteParameters): Promise<void> {
    const site_params = { ...(await firstValueFrom(this.get())), ...piece };
    await firstValueFrom(this.#parameters.updateParameters({ site_params }));
    this.#saved.next(site_params);
  }
}
