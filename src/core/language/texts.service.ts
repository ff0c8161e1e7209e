import { computed, inject, Injectable, signal } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { hasProperties } from '#core/agency/has-properties';
import { readChoice } from '#core/choices/local-choices';
import { accountType } from '#core/choices/shared-choices';
import { UserSettingsService } from './user-settings.service';

export type Language = 'en' | 'pt';
type Texts = Record<string, string>;

/** Marks a text's words for firms of services, which have no properties. */
const OF_FIRM = '_of_firm';

/**
 * Loads the texts of the current language. The texts of the sign-in screens are part of the code. The others come from
 * a file, and the screens behind the sign-in wait for it.
 */
@Injectable({ providedIn: 'root' })
export class TextsService {
  readonly #translate = inject(TranslateService);
  readonly #settings = inject(UserSettingsService);
  readonly #language = signal<Language>('en');
  readonly language = this.#language.asReadonly();
  /** The locale for Angular's pipes. */
  readonly locale = computed(() => (this.#language() === 'pt' ? 'pt' : 'en-US'));
  readonly #files = new Map<Language, Promise<void>>();
  /** The language files. As soon as there is one, screens that need it may be open. */
  readonly #loaded = new Map<Language, { texts: Texts; ofFirm?: boolean }>();
  #chosen: Language = 'en';

  start(firstWords: Record<Language, Texts>): void {
    for (const [language, texts] of Object.entries(firstWords)) this.#translate.setTranslation(language, texts);
    this.follow();
  }

  /** Changes to the language of the user's settings, and to the words of the agency's type. */
  follow(): void {
    this.#chosen = languageOf(this.#settings.getLanguage());
    // The sign-in screens have texts in every language and change at once. Others keep the old language until the new
    // file has loaded.
    if (!this.#loaded.size) this.#show(this.#chosen);
    void this.complete();
  }

  /** Resolves when the language file has loaded, or has failed to load. */
  complete(): Promise<void> {
    const language = this.#chosen;
    const locale = this.#settings.registerLocaleData().catch(() => undefined);
    return Promise.all([this.#fileOf(language), locale]).then(() => {
      if (language === this.#chosen && this.#files.has(language)) this.#show(language);
    });
  }

  /** Loads the texts of the agency's language, in which its site is written. The user's language stays. */
  async prepare(locale: string): Promise<void> {
    await this.#fileOf(languageOf(locale));
    this.#chooseWords(languageOf(locale));
  }

  /** The locale's language once its texts have been loaded. Until then undefined, which stands for the user's. */
  prepared(locale: string): Language | undefined {
    const language = languageOf(locale);
    return this.#loaded.has(language) ? language : undefined;
  }

  #fileOf(language: Language): Promise<void> {
    let file = this.#files.get(language);
    if (!file) {
      file = this.#load(language).catch(() => {
        // Try again on the next call. Until then the old language stays.
        this.#files.delete(language);
      });
      this.#files.set(language, file);
    }
    return file;
  }

  #show(language: Language): void {
    this.#chooseWords(language);
    this.#language.set(language);
    this.#translate.use(language);
    document.documentElement.lang = language === 'pt' ? 'pt-BR' : 'en';
  }

  async #load(language: Language): Promise<void> {
    // The build adds a hash of the content to the file's name, so that browsers can cache it for good.
    const mark = document.documentElement.dataset['texts'] ?? '';
    const reply = await fetch(`./assets/i18n/${language}${mark}.json`);
    if (!reply.ok) throw new Error(String(reply.status));
    this.#loaded.set(language, { texts: (await reply.json()) as Texts });
    this.#chooseWords(language);
  }

  #chooseWords(language: Language): void {
    const file = this.#loaded.get(language);
    const ofFirm = !hasProperties(readChoice(accountType));
    if (!file || file.ofFirm === ofFirm) return;
    const { texts } = file;
    const own = Object.keys(texts).flatMap((key) =>
      ofFirm && key.endsWith(OF_FIRM) ? [[key.slice(0, -OF_FIRM.length), texts[key]!]] : [],
    );
    this.#loaded.set(language, { texts, ofFirm });
    this.#translate.setTranslation(language, { ...texts, ...(Object.fromEntries(own) as Texts) }, true);
  }
}

const languageOf = (locale: string): Language => (locale.startsWith('pt') ? 'pt' : 'en');
