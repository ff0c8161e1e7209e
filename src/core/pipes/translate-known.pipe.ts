import { inject, Pipe, type PipeTransform } from '@angular/core';
import { TranslateUtils } from '#core/language/translate-utils';

/**
 * For texts that may be the agency's own, such as tags. Those are shown unchanged and don't count as missing
 * translations.
 */
@Pipe({ name: 'translateKnown', pure: false })
export class TranslateKnownPipe implements PipeTransform {
  readonly #texts = inject(TranslateUtils);

  transform(words: string | null | undefined): string {
    return this.#texts.translateKnown(words ?? '');
  }
}
