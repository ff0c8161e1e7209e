import { inject, Injectable, type Type } from '@angular/core';
import { reloadAfterRelease } from '#core/environment/new-release';
import { NoticeService } from '#core/notices/notice.service';
import type { KnownScreen } from './area';
import type { ScreenName, ScreenReference } from './names';
import { Registry } from './registry';

/** Error messages of Chromium, Firefox and Safari when a module can't be loaded. */
const UNFETCHED = /dynamically imported module|importing a module script failed/i;

/** Finds screens by name and loads their code. If that fails, it tells the user and returns undefined. */
@Injectable({ providedIn: 'root' })
export class ScreenLoader {
  readonly #registry = inject(Registry);
  readonly #notices = inject(NoticeService);

  constructor() {
    // Many dialogs are imported by the code that opens them. Without this, such a tap would do nothing when the import
    // fails.
    addEventListener('unhandledrejection', (event) => {
      if (!UNFETCHED.test(String(event.reason))) return;
      event.preventDefault();
      void this.#tellMissing();
    });
  }

  async entry(name: ScreenName): Promise<KnownScreen | undefined> {
    const entry = await this.#registry.screen(name).catch(() => undefined);
    if (!entry) this.#notices.error('page_not_available');
    return entry;
  }

  async load(entry: KnownScreen): Promise<Type<unknown> | undefined> {
    try {
      return await entry.load();
    } catch {
      void this.#tellMissing();
      return undefined;
    }
  }

  async component(screen: ScreenReference): Promise<Type<unknown> | undefined> {
    if (typeof screen !== 'string') return screen;
    const entry = await this.entry(screen);
    return entry && this.load(entry);
  }

  async #tellMissing(): Promise<void> {
    this.#notices.error((await reloadAfterRelease()) ? 'new_release' : 'page_load_error');
  }
}
