import { inject, Injectable } from '@angular/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { MasksService } from '#core/masks/masks.service';
import type { Property } from '../../property';
import {
  buildPriced,
  followPrice,
  type PricedField,
  pricedFields,
  type Prices,
  type SiteWording,
} from './automatic-texts';

/** Translates and formats the generated texts of the site, in the user's language. */
@Injectable({ providedIn: 'root' })
export class SiteWords {
  readonly #texts = inject(TranslateUtils);
  readonly #masks = inject(MasksService);

  wording(): SiteWording {
    const { prefix } = this.#masks.currency();
    return {
      text: (key) => this.#texts.getTranslation(key),
      counted: (count, key) => this.#texts.getTranslationPluralized(count, key),
      money: (value) => prefix + this.#masks.maskFloatFormat(value),
    };
  }

  /** Generated texts for those that the property lacks. */
  missing(property: Property): Partial<Pick<Property, PricedField>> {
    const wording = this.wording();
    const lacking = pricedFields.filter((field) => !property[field]);
    return Object.fromEntries(lacking.map((field) => [field, buildPriced(field, property, wording)]));
  }

  /** The property's texts that change because its price was changed, shown or hidden. */
  followPrice(property: Property, now: Prices): Partial<Pick<Property, PricedField>> {
    const wording = this.wording();
    const texts = pricedFields.map((field) => [field, followPrice(field, property, now, wording)] as const);
    return Object.fromEntries(texts.filter(([field, text]) => text !== property[field]));
  }
}
