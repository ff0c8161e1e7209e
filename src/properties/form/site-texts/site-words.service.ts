import { inject, Injectable } from '@angular/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { MasksService } from '#core/masks/masks.service';
import type { Property } from '../../property';
import { asGenerated, buildPriced, pricedFields, type SiteWording } from './automatic-texts';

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
      currency: prefix,
      money: (value) => prefix + this.#masks.maskFloatFormat(value),
    };
  }

  /** The property's generated texts after its price was shown or hidden. Leaves out those that the user has typed. */
  followPrice(property: Property): Partial<Property> {
    const wording = this.wording();
    const before = { ...property, site_publish_price: !property.site_publish_price };
    const fields = pricedFields.filter((field) => property[field] && asGenerated(field, before, wording));
    return Object.fromEntries(fields.map((field) => [field, buildPriced(field, property, wording)]));
  }
}
