import { registerLocaleData } from '@angular/common';
import { Injectable } from '@angular/core';
import { readChoice } from '#core/choices/local-choices';
import { userLanguage, userLocal } from '#core/choices/shared-choices';

/** The user's language and locale, by default those of the device, and the device's time zone. */
@Injectable({ providedIn: 'root' })
export class UserSettingsService {
  /** Cached: reading it is slow, and every field with a mask needs it. */
  #deviceLocale?: string;
  /** Cached for the same reason, until the device's UTC offset changes. */
  #deviceZone?: { offset: number; name: string };

  getLanguage(): string {
    return readChoice(userLanguage) ?? (this.#deviceLocale ??= deviceLocale());
  }

  getLocal(): string {
    return readChoice(userLocal) ?? (this.#deviceLocale ??= deviceLocale());
  }

  getTimezone(): string {
    const offset = new Date().getTimezoneOffset();
    if (this.#deviceZone?.offset !== offset)
      this.#deviceZone = { offset, name: Intl.DateTimeFormat().resolvedOptions().timeZone || 'America/New_York' };
    return this.#deviceZone.name;
  }

  /** Angular has the data for English built in, but not for Portuguese. */
  async registerLocaleData(): Promise<void> {
    if (!this.getLanguage().startsWith('pt')) return;
    const { default: portuguese } = await import('@angular/common/locales/pt');
    registerLocaleData(portuguese, 'pt');
  }
}

/** `PluralRules` is the fastest formatter to create. A `DateTimeFormat` would delay the sign-in page. */
function deviceLocale(): string {
  return new Intl.PluralRules().resolvedOptions().locale || globalThis.navigator?.language || 'en-US';
}
