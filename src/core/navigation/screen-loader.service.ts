import { inject, Injectable, type Type } from '@angular/core';
import { NoticeService } from '#core/notices/notice.service';
import type { KnownScreen } from './area';
import type { ScreenName, ScreenReference } from './names';
import { Registry } from './registry';

/** Finds screens by their names and fetches their code. What can't be had is told to the person; the caller goes no further. */
@Injectable({ providedIn: 'root' })
export class ScreenLoader {
  readonly #registry = inject(Registry);
  readonly #notices = inject(NoticeService);

  async entry(name: ScreenName): Promise<KnownScreen | undefined> {
    const entry = await this.#registry.screen(name).catch(() => undefined);
    if (!entry) this.#notices.error('page_not_available');
    return entry;
  }

  async load(entry: KnownScreen): Promise<Type<unknown> | undefined> {
    try {
      return await entry.load();
    } catch {
      this.#notices.error('page_load_error');
      return undefined;
    }
  }

  async component(screen: ScreenReference): Promise<Type<unknown> | undefined> {
    if (typeof screen !== 'string') return screen;
    const entry = await this.entry(screen);
    return entry && this.load(entry);
  }
}
