/*
 * Passes the value and optional format to `Dates`; being impure, the pipe runs at every change
 * detection, even when its input stays the same.
 */
import { inject, Pipe, type PipeTransform } from '@angular/core';
import { Dates } from '#core/dates/dates.service';

/** See `relativeTime`. */
@Pipe({ name: 'relativeTime', pure: false })
export class RelativeTimePipe implements PipeTransform {
  readonly #dates = inject(Dates);

  transform(value: string | number | Date | null | undefined, dateFormat?: string): string {
    return this.#dates.relative(value, dateFormat);
  }
}
