import { inject, Injectable } from '@angular/core';
import { readChoice } from '#core/choices/local-choices';
import { userTimezone } from '#core/choices/shared-choices';
import { TextsService } from '#core/language/texts.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { UserSettingsService } from '#core/language/user-settings.service';
import { type DateStyle, formatDate, monthNames, weekdayNames } from './date-format';
import type { Day } from './day';
import { today } from './instant';
import { relativeTime } from './relative-time';

/** Formats dates in the user's language and time zone. Templates that use it are updated when the language changes. */
@Injectable({ providedIn: 'root' })
export class Dates {
  readonly #settings = inject(UserSettingsService);
  readonly #texts = inject(TextsService);
  readonly #translate = inject(TranslateUtils);

  style(): Required<DateStyle> {
    const own = this.#settings.getLanguage();
    // Names of months and weekdays must be in the same language as the texts around them.
    const language = own.startsWith(this.#texts.language()) ? own : 'en-US';
    return { language, timeZone: readChoice(userTimezone) ?? this.#settings.getTimezone() };
  }

  today(): Day {
    return today(this.style().timeZone);
  }

  /** See `formatDate`. */
  format(value: string | number | Date | null | undefined, pattern = 'dd/MM/yyyy'): string {
    return formatDate(value, pattern, this.style());
  }

  /** See `relativeTime`. */
  relative(value: string | number | Date | null | undefined, pattern?: string): string {
    return relativeTime(value, (key) => this.#translate.getTranslation(key), pattern, this.style());
  }

  monthNames(): string[] {
    return monthNames(this.style().language);
  }

  weekdayNames(form: 'EEEE' | 'EEE' = 'EEEE'): string[] {
    return weekdayNames(this.style().language, form);
  }
}
