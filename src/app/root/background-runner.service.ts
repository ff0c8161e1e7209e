import { computed, effect, inject, Injectable, Injector, untracked } from '@angular/core';
import { MenuCounters } from '#core/counters/menu-counters.service';
import { Registry } from '#core/navigation/registry';
import { AgencySession } from './agency-session.service';

/** The first page has the network and the processor to itself for a moment. */
const AFTER_FIRST_PAGE = 500;

/** Runs the areas' background work for the signed-in user in the agency in use. */
@Injectable({ providedIn: 'root' })
export class BackgroundRunner {
  readonly #registry = inject(Registry);
  readonly #injector = inject(Injector);
  readonly #counters = inject(MenuCounters);
  readonly #session = inject(AgencySession);
  #pause = AFTER_FIRST_PAGE;
  #ends: ((signingOut: boolean) => void)[] = [];
  /** Work that is still loading belongs to a turn; it never starts in a later one. */
  #turn = 0;

  readonly #place = computed(() => (this.#session.state() === 'ready' ? this.#session.place() : undefined));

  constructor() {
    effect(() => {
      const place = this.#place();
      this.stop(false);
      if (place) setTimeout(() => void this.#start(this.#turn), this.#pause);
      // After a switch the new agency's badges come at once.
      if (place) this.#pause = 0;
    });
  }

  /** Ends everything and takes the badges away. */
  stop(signingOut: boolean): void {
    this.#turn++;
    for (const end of this.#ends.splice(0)) end(signingOut);
    this.#counters.clear();
  }

  async #start(turn: number): Promise<void> {
    const works = await this.#registry.background().catch(() => []);
    const user = untracked(this.#session.user);
    const account = untracked(this.#session.accountSelected);
    if (turn !== this.#turn || !user || !account) return;
    for (const work of works) this.#ends.push(this.#injector.get(work).start(user, account));
  }
}
