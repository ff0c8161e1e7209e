import { computed, effect, inject, Injectable, Injector, untracked } from '@angular/core';
import { MenuCounters } from '#core/counters/menu-counters.service';
import { Registry } from '#core/navigation/registry';
import { AgencySession } from './agency-session.service';

/** Let the first page load before, in milliseconds. */
const AFTER_FIRST_PAGE = 500;

/** Runs the areas' background work for the current user and agency. */
@Injectable({ providedIn: 'root' })
export class BackgroundRunner {
  readonly #registry = inject(Registry);
  readonly #injector = inject(Injector);
  readonly #counters = inject(MenuCounters);
  readonly #session = inject(AgencySession);
  #pause = AFTER_FIRST_PAGE;
  #ends: ((signingOut: boolean) => void)[] = [];
  /** Increases when all work is stopped. Work that was still loading then doesn't start. */
  #turn = 0;

  readonly #place = computed(() => (this.#session.state() === 'ready' ? this.#session.place() : undefined));

  constructor() {
    effect(() => {
      const place = this.#place();
      this.stop(false);
      if (place) setTimeout(() => void this.#start(this.#turn), this.#pause);
      // Later changes of agency don't need the delay: show the new counts at once.
      if (place) this.#pause = 0;
    });
  }

  /** Ends all work and removes the counts from the menu. */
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
