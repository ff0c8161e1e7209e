import { inject, Pipe, type PipeTransform } from '@angular/core';
import { formatDate } from '#core/dates/date-format';
import { Dates } from '#core/dates/dates.service';

/** Formats a date in the user's language and time zone, with the patterns of `formatDate`. */
@Pipe({ name: 'localizedDate', pure: false })
export class LocalizedDatePipe implements PipeTransform {
  readonly #dates = inject(Dates);

  /** The third argument, a time zone, is ignored. Some templates still pass it. */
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
