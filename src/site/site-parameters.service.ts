import { inject, Injectable } from '@angular/core';
import { firstValueFrom, map, type Observable, Subject } from 'rxjs';
import type { SiteParameters } from '#core/agency/agency-parameters';
import { ParametersService } from '#core/agency/parameters.service';
import { keepAgency } from '#core/requests/keep-agency';
import { editedGroups } from '#core/utils/edited-over';
import { writeOnLatest } from './write-on-latest';

/**
 * The site's part of the agency's parameters. The server replaces it whole, and several screens edit
 * pieces of it: so each hands over its piece alone, which goes into what is stored at that moment.
 */
@Injectable({ providedIn: 'root' })
export class SiteParametersService {
  readonly #parameters = inject(ParametersService);
  readonly #saved = new Subject<SiteParameters>();
  #last: Promise<void> = Promise.resolve();

  /** The whole of them after each save. */
  readonly saved = this.#saved.asObservable();

  get(): Observable<SiteParameters> {
    return this.#parameters.getParameters().pipe(map(({ site_params = {} }) => site_params));
  }

  /**
   * One after the other: a piece that is still on its way would miss in the next one's whole. Whoever tells what the
   * piece was `before` it was edited changes no more of it than that.
   */
  change(piece: SiteParameters, before: SiteParameters = {}): Promise<void> {
    const here = keepAgency();
    const change = this.#last.then(() => here(() => this.#change(piece, before)));
    this.#last = change.catch(() => undefined);
    return change;
  }

  async #change(piece: SiteParameters, before: SiteParameters): Promise<void> {
    const here = keepAgency();
    await writeOnLatest(async () => {
      const now = await here(() => firstValueFrom(this.get()));
      const site_params = { ...now, ...editedGroups(piece, before, now) };
      await here(() => firstValueFrom(this.#parameters.updateParameters({ site_params })));
      this.#saved.next(site_params);
    });
  }
}
