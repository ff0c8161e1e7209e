/*
 * Holds the drafts in a signal whose map is replaced at each change, so that readers are notified.
 * The key joins user, agency and feed, so another login or agency doesn't bring up these drafts.
 */
import { inject, Injectable, signal } from '@angular/core';
import { keepFromReload } from '#core/environment/reload-for-code';
import { getCurrentDatabase } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { type NetworkPost, newNetworkPost } from '../network-post';

/**
 * One shared object, so that repeated reads without a draft return the same value.
 */
const EMPTY = newNetworkPost();

/** Unfinished posts, one for each feed, so that none is lost or sent to the wrong feed. */
@Injectable({ providedIn: 'root' })
export class PostDrafts {
  readonly #me = inject(CurrentUserService).user;
  readonly #drafts = signal<ReadonlyMap<string, NetworkPost>>(new Map());

  constructor() {
    keepFromReload(() => [...this.#drafts().values()].some((post) => !!post.content.trim()));
  }

  of(networkDatabase: string): NetworkPost {
    return this.#drafts().get(this.#key(networkDatabase)) ?? EMPTY;
  }

  keep(networkDatabase: string, post: NetworkPost): void {
    this.#drafts.update((drafts) => new Map(drafts).set(this.#key(networkDatabase), post));
  }

  /** Called after the post was sent. */
  forget(post: NetworkPost): void {
    // Compares by identity: a draft that was changed after sending began is another object and
    // stays.
    this.#drafts.update((drafts) => new Map([...drafts].filter(([, draft]) => draft !== post)));
  }

  #key(networkDatabase: string): string {
    const me = this.#me();
    return [me?.uid, me && getCurrentDatabase(me.profile), networkDatabase].join('/');
  }
}
