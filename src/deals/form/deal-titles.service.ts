/*
 * Builds a title from translated pieces, leaving out those the deal has no data for. The pipeline
 * group decides between a title from the customer's wish and a plain one with the group's name.
 * Nothing is stored here; the caller gets the text.
 */
import { inject, Injectable } from '@angular/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import type { Deal } from '../deal';
import type { PipelineGroup } from '../pipelines/pipeline';
import { isPresent } from './entries';

/** Creates a title for deals without one: "Comprar apartamento de 2 quartos até R$ 500.000,00". */
@Injectable({ providedIn: 'root' })
export class DealTitles {
  readonly #texts = inject(TranslateUtils);
  readonly #values = new ValueFormatPipe();

  byWish({ interest, profile, value }: Deal): string {
    const text = (key: string): string => this.#texts.getTranslation(key);
    // Takes the first profile that isn't marked for deletion. Without one, the empty type and 0
    // bedrooms drop their parts below, so a deal that also has no value is titled by its interest
    // alone.
    const { type = '', bedroom = 0 } = profile.find(isPresent) ?? {};
    const rooms = this.#texts.getTranslationPluralized(bedroom, 'bedroom').toLowerCase();
    // Replace non-breaking spaces, which searches wouldn't match.
    const amount = String(this.#values.transform(value, 'currency')).replace(/\s/g, ' ');
    return [
      text(interest),
      type && this.#texts.translateKnown(type).toLowerCase(),
      bedroom && `${text('of')} ${bedroom} ${rooms}`,
      value && `${text('up_to')} ${amount}`,
    ]
      .filter(Boolean)
      .join(' ');
  }

  byDefault(deal: Deal, group: PipelineGroup | undefined): string {
    if (!group || group.pipeline_type === 'default') return this.byWish(deal);
    return `${this.#texts.getTranslation('deal')} ${group.name}`;
  }
}
