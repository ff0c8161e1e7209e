import { inject, Injectable } from '@angular/core';
import { firstValueFrom, map, type Observable, Subject } from 'rxjs';
import type { SiteParameters } from '#core/agency/agency-parameters';
import { ParametersService } from '#core/agency/parameters.service';
import { keepAgency } from '#core/requests/keep-agency';
import { editedGroups } from '#core/utils/edited-over';
import { writeOnLatest } from './write-on-latest';

/**
 * The site's part of the agency's parameters. Several screens edit pieces of it, but the server replaces it as a whole.
 * So each screen passes only its piece, which is merged into the latest stored state.
 */
@Injectable({ providedIn: 'root' })
export class SiteParametersService {
  readonly #parameters = inject(ParametersService);
  readonly #saved = new Subject<SiteParameters>();
  #last: Promise<void> = Promise.resolve();

  /** Emits the whole site parameters after each save. */
  readonly saved = this.#saved.asObservable();

  get(): Observable<SiteParameters> {
    return this.#parameters.getParameters().pipe(map(({ site_params = {} }) => site_params));
  }

  /**
   * Saves one piece after the other, because each save replaces the whole. With `before`, the piece as it was opened,
   * only the edited parts are changed.
   */
  change(piece: SiteParameters, before?: SiteParameters): Promise<void> {
    const here = keepAgency();
    const change = this.#last.then(() => here(() => this.#change(piece, before)));
    this.#last = change.catch(() => undefined);
    return change;
  }

  async #change(piece: SiteParameters, before?: SiteParameters): Promise<void> {
    const here = keepAgency();
    await writeOnLatest(async () => {
      const now = await here(() => firstValueFrom(this.get()));
      const site_params = { ...now, ...(before ? editedGroups(piece, before, now) : piece) };
      await here(() => firstValueFrom(this.#parameters.updateParameters({ site_params })));
      this.#saved.next(site_params);
    });
  }
}
