import { inject, Injectable } from '@angular/core';
import { readChoice } from '../choices/local-choices';
import { agencyLanguage } from '../choices/shared-choices';
import { TextsService } from './texts.service';
import { TranslateUtils } from './translate-utils';

/** Translations for customers and for visitors of the site: in the agency's language, whatever the user has chosen. */
@Injectable({ providedIn: 'root' })
export class AgencyTexts {
  readonly #languages = inject(TextsService);
  readonly #texts = inject(TranslateUtils);

  async translator(): Promise<(key: string, params?: object) => string> {
    const locale = readChoice(agencyLanguage);
    if (locale) await this.#languages.prepare(locale);
    const language = locale ? this.#languages.prepared(locale) : undefined;
    return (key, params) => this.#texts.getTranslation(key, params, language);
  }
}
