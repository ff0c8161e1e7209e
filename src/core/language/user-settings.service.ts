import { registerLocaleData } from '@angular/common';
import { Injectable } from '@angular/core';
import { readChoice } from '#core/choices/local-choices';
import { userLanguage, userLocal, userTimezone } from '#core/choices/shared-choices';

/** The user's language, locale and time zone: their own choice, else the device's. */
@Injectable({ providedIn: 'root' })
export class UserSettingsService {
  /** Asking the browser is slow, and every field with a mask wants to know. */
  #deviceLocale?: string;
  /** So does every date and amount of a table. It is asked again when the device's clock has moved. */
  #deviceZone?: { offset: number; name: string };

  getLanguage(): string {
    return readChoice(userLanguage) ?? (this.#deviceLocale ??= deviceLocale());
  }

  getLocal(): string {
    return readChoice(userLocal) ?? (this.#deviceLocale ??= deviceLocale());
  }

  getTimezone(): string {
    const chosen = readChoice(userTimezone);
    if (chosen) return chosen;
    const offset = new Date().getTimezoneOffset();
    if (this.#deviceZone?.offset !== offset)
      this.#deviceZone = { offset, name: Intl.DateTimeFormat().resolvedOptions().timeZone || 'America/New_York' };
    return this.#deviceZone.name;
  }

  /** Dates and numbers in Portuguese need their data; English is built in. */
  async registerLocaleData(): Promise<void> {
    if (!this.getLanguage().startsWith('pt')) return;
    const { default: portuguese } = await import('@angular/common/locales/pt');
    registerLocaleData(portuguese, 'pt');
  }
}

/** Every formatter knows it. This one is ready at once, where a first one for dates takes longer than the sign-in's page. */
function deviceLocale(): string {
  return new Intl.PluralRules().resolvedOptions().locale || globalThis.navigator?.language || 'en-US';
}
