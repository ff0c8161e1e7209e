import { Injectable, type Type } from '@angular/core';
import { findAddress } from './address';
import type { AddressedPage, Area, BackgroundWork, BlockEntry, KnownScreen } from './area';
import type { BlockName, ScreenName } from './names';

/** What the areas have registered. */
@Injectable({ providedIn: 'root' })
export class Registry {
  readonly #screens = new Map<string, KnownScreen>();
  readonly #blocks = new Map<string, BlockEntry>();
  readonly #background: (() => Promise<Type<BackgroundWork>>)[] = [];
  #loadAreas?: () => Promise<readonly Area[]>;
  #loading?: Promise<void>;

  register(...areas: readonly Area[]): void {
    for (const { screens = [], blocks = [], background = [] } of areas) {
      for (const screen of screens) this.#screens.set(screen.name, screen);
      for (const block of blocks) this.#blocks.set(block.name, block);
      this.#background.push(...background);
    }
  }

  /** The areas' registrations come after the sign-in screens, so that these never wait for them. */
  registerLater(loadAreas: () => Promise<readonly Area[]>): void {
    this.#loadAreas = loadAreas;
  }

  /** Resolves when everything is registered; a failed load is tried again at the next call. */
  complete(): Promise<void> {
    const load = this.#loadAreas;
    if (!load) return Promise.resolve();
    this.#loading ??= load().then(
      (areas) => {
        this.register(...areas);
        this.#loadAreas = undefined;
      },
      (error: unknown) => {
        this.#loading = undefined;
        throw error;
      },
    );
    return this.#loading;
  }

  async screen(name: ScreenName): Promise<KnownScreen | undefined> {
    if (!this.#screens.has(name)) await this.complete();
    return this.#screens.get(name);
  }

  /** The code of a screen, for who expects that it opens soon. */
  async code(name: ScreenName): Promise<Type<unknown> | undefined> {
    return (await this.screen(name))?.load();
  }

  async block(name: BlockName): Promise<Type<unknown> | undefined> {
    await this.complete();
    return this.#blocks.get(name)?.load();
  }

  async background(): Promise<Type<BackgroundWork>[]> {
    await this.complete();
    const loaded = await Promise.allSettled(this.#background.map((load) => load()));
    return loaded.flatMap((work) => (work.status === 'fulfilled' ? work.value : []));
  }

  /** The page that a browser address reopens. */
  async byAddress(hash: string): Promise<AddressedPage | undefined> {
    const known = findAddress(this.#screens.values(), hash);
    // An empty address names no page of any area.
    if (known || !/\w/.test(hash)) return known;
    await this.complete();
    return findAddress(this.#screens.values(), hash);
  }
}
