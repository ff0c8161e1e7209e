import { inject, Injectable, type Type } from '@angular/core';
import { reloadForCode } from '#core/environment/reload-for-code';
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
  /** The screens and imports that could not be loaded. */
  readonly #failed = new Set<unknown>();

  constructor() {
    // Many dialogs are imported by the code that opens them. Without this, such a tap would do nothing when the import
    // fails.
    addEventListener('unhandledrejection', (event) => {
      if (!UNFETCHED.test(String(event.reason))) return;
      event.preventDefault();
      void this.#tellMissing(String(event.reason));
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
      void this.#tellMissing(entry);
      return undefined;
    }
  }

  async component(screen: ScreenReference): Promise<Type<unknown> | undefined> {
    if (typeof screen !== 'string') return screen;
    const entry = await this.entry(screen);
    return entry && this.load(entry);
  }

  async #tellMissing(code: unknown): Promise<void> {
    const failedBefore = this.#failed.has(code);
    this.#failed.add(code);
    this.#notices.error((await reloadForCode(failedBefore)) ?? 'page_load_error');
  }
}
