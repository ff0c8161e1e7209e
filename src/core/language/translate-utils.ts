import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { PluralizeWordUtils } from './pluralize-word-utils';

/** Translations for code; templates use the `translate` pipe. */
@Injectable({ providedIn: 'root' })
export class TranslateUtils {
  readonly #translate = inject(TranslateService);

  /** `language` replaces the user's, for texts that leave the agency (see `TextsService.prepared`). */
  getTranslation(key: string, params?: object, language?: string): string {
    return key ? String(this.#translate.instant(key, params, language)) : '';
  }

  /** For texts that may be the agency's own: returns them unchanged if they are no translation key. */
  translateKnown(words: string): string {
    return words && this.#translate.hasTranslationKey(words) ? this.getTranslation(words) : words;
  }

  /** The singular for 1, otherwise the plural of the key. */
  getTranslationPluralized(count: number, key: string, language?: string): string {
    if (!key) return '';
    const counted = count > 0 && count < 2 ? key : PluralizeWordUtils.getCompoundWordPluralized(key);
    return this.getTranslation(counted, undefined, language);
  }
}
