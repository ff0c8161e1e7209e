import { inject, Pipe, type PipeTransform } from '@angular/core';
import { TextsService } from '#core/language/texts.service';

/** Creating a format is slow, and each cell of a table has its own pipe. */
const formats = new Map<string, Intl.NumberFormat>();

/** Writes a count or percentage with the separators of the user's language. */
@Pipe({ name: 'count', pure: false })
export class CountPipe implements PipeTransform {
  readonly #locale = inject(TextsService).locale;

  transform(value: number): string {
    const locale = this.#locale();
    if (!formats.has(locale)) formats.set(locale, new Intl.NumberFormat(locale, { maximumFractionDigits: 20 }));
    return formats.get(locale)!.format(value);
  }
}
