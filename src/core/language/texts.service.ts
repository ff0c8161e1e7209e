import { computed, inject, Injectable, signal } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { UserSettingsService } from './user-settings.service';

export type Language = 'en' | 'pt';
type Texts = Record<string, string>;

/**
 * The texts of the current language. The words of the first screens come with the code; the rest of
 * the file follows at once, and screens behind the sign-in open when it is there.
 */
@Injectable({ providedIn: 'root' })
export class TextsService {
  readonly #translate = inject(TranslateService);
  readonly #settings = inject(UserSettingsService);
  readonly #language = signal<Language>('en');
  readonly language = this.#language.asReadonly();
  /** The locale that Angular's pipes format in. */
  readonly locale = computed(() => (this.#language() === 'pt' ? 'pt' : 'en-US'));
  readonly #files = new Map<Language, Promise<void>>();
  #chosen: Language = 'en';
  /** Some language's whole file is there, and screens that need one may be open. */
  #hasFile = false;

  start(firstWords: Record<Language, Texts>): void {
    for (const [language, texts] of Object.entries(firstWords)) this.#translate.setTranslation(language, texts);
    this.follow();
  }

  /** Takes the language that the user's settings name now. */
  follow(): void {
    const [prefix] = this.#settings.getLanguage().split('-');
    this.#chosen = prefix === 'pt' ? 'pt' : 'en';
    // The first screens have their words in every language. Others keep theirs until those of the new one are there.
    if (!this.#hasFile) this.#show(this.#chosen);
    void this.complete();
  }

  /** Resolves when the language's whole file is there, or when it can't be had now. */
  complete(): Promise<void> {
    const language = this.#chosen;
    const locale = this.#settings.registerLocaleData().catch(() => undefined);
    let file = this.#files.get(language);
    if (!file) {
      file = this.#load(language).catch(() => {
        // Without the file the keys would show; the next screen asks again.
        this.#files.delete(language);
      });
      this.#files.set(language, file);
    }
    return Promise.all([file, locale]).then(() => {
      if (language === this.#chosen && this.#files.has(language)) this.#show(language);
    });
  }

  #show(language: Language): void {
    this.#language.set(language);
    this.#translate.use(language);
    document.documentElement.lang = language === 'pt' ? 'pt-BR' : 'en';
  }

  async #load(language: Language): Promise<void> {
    // A build marks the file's name with its content, so that who returns has it at once.
    const mark = document.documentElement.dataset['texts'] ?? '';
    const reply = await fetch(`./assets/i18n/${language}${mark}.json`);
    if (!reply.ok) throw new Error(String(reply.status));
    this.#translate.setTranslation(language, (await reply.json()) as Texts, true);
    this.#hasFile = true;
  }
}
