import { computed, effect, inject, Injectable, Injector, untracked } from '@angular/core';
import { Registry } from '#core/navigation/registry';
import type { AgencyAccount, CurrentUser } from '#core/user/user-profile';
import { AgencySession } from './agency-session.service';

/** The first page has the network and the processor to itself for a moment. */
const AFTER_FIRST_PAGE = 500;

/** Runs the areas' background work for the signed-in user in the agency in use. */
@Injectable({ providedIn: 'root' })
export class BackgroundRunner {
  readonly #registry = inject(Registry);
  readonly #injector = inject(Injector);
  readonly #session = inject(AgencySession);

  /** Changes with the agency alone, not with every new copy of its record. */
  readonly #database = computed(() => (this.#session.state() === 'ready' ? this.#session.accountSelected()?.database : undefined));

  constructor() {
    effect((onCleanup) => {
      if (!this.#database()) return;
      const ends: (() => void)[] = [];
      let over = false;
      const timer = setTimeout(() => {
        const user = untracked(this.#session.user);
        const account = untracked(this.#session.accountSelected);
        if (user && account) void this.#start(user, account, (end) => (over ? end() : ends.push(end)));
      }, AFTER_FIRST_PAGE);
      onCleanup(() => {
        over = true;
        clearTimeout(timer);
        for (const end of ends) end();
      });
    });
  }

  async #start(user: CurrentUser, account: AgencyAccount, started: (end: () => void) => void): Promise<void> {
    const works = await this.#registry.background().catch(() => []);
    for (const work of works) started(this.#injector.get(work).start(user, account));
  }
}
