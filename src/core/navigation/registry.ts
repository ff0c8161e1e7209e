import { Injectable, type Type } from '@angular/core';
import { findAddress } from './address';
import type { AddressedPage, Area, BackgroundWork, BlockEntry, KnownScreen } from './area';
import type { BlockName, ScreenName } from './names';

/** The screens, blocks and background work that the areas register. */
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

  /** Registers the areas after the sign-in screens have loaded, so that they don't delay them. */
  registerLater(loadAreas: () => Promise<readonly Area[]>): void {
    this.#loadAreas = loadAreas;
  }

  /** Resolves when all areas are registered. After a failure the next call tries again. */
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

  /** Loads the code of a screen in advance. */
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

  /** The page of a browser address. */
  async byAddress(hash: string): Promise<AddressedPage | undefined> {
    const known = findAddress(this.#screens.values(), hash);
    // An empty address belongs to no area, so don't wait for them.
    if (known || !/\w/.test(hash)) return known;
    await this.complete();
    return findAddress(this.#screens.values(), hash);
  }
}
