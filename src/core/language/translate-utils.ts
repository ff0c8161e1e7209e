import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { PluralizeWordUtils } from './pluralize-word-utils';

/** Texts for code; templates use the `translate` pipe. */
@Injectable({ providedIn: 'root' })
export class TranslateUtils {
  readonly #translate = inject(TranslateService);

  getTranslation(key: string, params?: object): string {
    return key ? String(this.#translate.instant(key, params)) : '';
  }

  /** For words that may be an agency's own: translated where there is a text for them. */
  translateKnown(words: string): string {
    return words && this.#translate.hasTranslationKey(words) ? this.getTranslation(words) : words;
  }

  /** The singular for one, the key's plural for none and for many. */
  getTranslationPluralized(count: number, key: string): string {
    if (!key) return '';
    return this.getTranslation(count > 0 && count < 2 ? key : PluralizeWordUtils.getCompoundWordPluralized(key));
  }
}
