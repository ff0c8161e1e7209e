import { inject, Pipe, type PipeTransform } from '@angular/core';
import { TextsService } from '#core/language/texts.service';

/** A count or a share, with the separators of the user's language. */
@Pipe({ name: 'count', pure: false })
export class CountPipe implements PipeTransform {
  readonly #locale = inject(TextsService).locale;
  #format?: { locale: string; numbers: Intl.NumberFormat };

  transform(value: number): string {
    const locale = this.#locale();
    if (this.#format?.locale !== locale) this.#format = { locale, numbers: new Intl.NumberFormat(locale) };
    return this.#format.numbers.format(value);
  }
}
