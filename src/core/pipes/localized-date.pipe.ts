import { inject, Pipe, type PipeTransform } from '@angular/core';
import { formatDate } from '#core/dates/date-format';
import { Dates } from '#core/dates/dates.service';

/** A date in the user's language and time zone; it takes the patterns of `formatDate`. */
@Pipe({ name: 'localizedDate', pure: false })
export class LocalizedDatePipe implements PipeTransform {
  readonly #dates = inject(Dates);

  /** The third argument is a time zone that templates may still name; a date's own one counts. */
  transform(
    value: string | number | Date | null | undefined,
    dateFormat = 'mediumDate',
    _timeZone?: string,
    locale?: string,
  ): string {
    const style = this.#dates.style();
    return formatDate(value, dateFormat, locale ? { ...style, language: locale } : style);
  }
}
