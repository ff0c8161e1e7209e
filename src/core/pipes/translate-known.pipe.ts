import { inject, Pipe, type PipeTransform } from '@angular/core';
import { TranslateUtils } from '#core/language/translate-utils';

/** For words that are ours or an agency's own, such as tags: ours are translated, and the others are no missing text. */
@Pipe({ name: 'translateKnown', pure: false })
export class TranslateKnownPipe implements PipeTransform {
  readonly #texts = inject(TranslateUtils);

  transform(words: string | null | undefined): string {
    return this.#texts.translateKnown(words ?? '');
  }
}
