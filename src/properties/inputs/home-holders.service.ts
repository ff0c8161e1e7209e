import { inject, Injectable } from '@angular/core';
import { Dates } from '#core/dates/dates.service';
import { TranslateUtils } from '#core/language/translate-utils';
import type { RequestError } from '#core/requests/request-error';
import type { HomeHolder } from '../home-holder';

/** Writes who holds a property, after the server has refused to sell, let or reserve it. */
@Injectable({ providedIn: 'root' })
export class HomeHolders {
  readonly #texts = inject(TranslateUtils);
  readonly #dates = inject(Dates);

  /** Undefined when the refusal names no holder. */
  tell({ details }: Partial<RequestError>): string | undefined {
    const holder = details?.['held_by'] as HomeHolder | undefined;
    if (!holder) return undefined;
    const known = { ...holder, until: holder.until && this.#dates.format(holder.until) };
    const facts = (['code', 'contact', 'user', 'until'] as const).filter((fact) => known[fact]);
    return [`home_held_${holder.kind}`, ...facts.map((fact) => `home_holder_${fact}`)]
      .map((key) => this.#texts.getTranslation(key, known))
      .join(' ');
  }
}
