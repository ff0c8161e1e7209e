import { inject, Injectable } from '@angular/core';
import { readChoice } from '#core/choices/local-choices';
import { agencyLanguage } from '#core/choices/shared-choices';
import { TextsService } from '#core/language/texts.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { MasksService } from '#core/masks/masks.service';
import type { Property } from '../../property';
import { asGenerated, buildPriced, pricedFields, type SiteWording } from './automatic-texts';

/** Translates and formats the generated texts for the site's visitors. */
@Injectable({ providedIn: 'root' })
export class SiteWords {
  readonly #texts = inject(TranslateUtils);
  readonly #languages = inject(TextsService);
  readonly #masks = inject(MasksService);

  /** The site has the agency's language. `TextsService.prepare` must have loaded it before. */
  in(locale: string): SiteWording {
    const language = this.#languages.prepared(locale);
    const { prefix } = this.#masks.currency();
    return {
      text: (key) => this.#texts.getTranslation(key, undefined, language),
      counted: (count, key) => this.#texts.getTranslationPluralized(count, key, language),
      currency: prefix,
      money: (value) => prefix + this.#masks.maskFloatFormat(value),
    };
  }

  /** The property's generated texts after its price was shown or hidden. Leaves out those that the user has typed. */
  async followPrice(property: Property): Promise<Partial<Property>> {
    const locale = readChoice(agencyLanguage) || 'pt-BR';
    await this.#languages.prepare(locale);
    const wording = this.in(locale);
    const before = { ...property, site_publish_price: !property.site_publish_price };
    const fields = pricedFields.filter((field) => property[field] && asGenerated(field, before, wording));
    return Object.fromEntries(fields.map((field) => [field, buildPriced(field, property, wording)]));
  }
}
