import { inject, Injectable, signal } from '@angular/core';
import { getCurrentDatabase } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { type NetworkPost, newNetworkPost } from '../network-post';

const EMPTY = newNetworkPost();

/** The posts that have been begun. Each waits in its own feed, so that none is lost or sent to other readers. */
@Injectable({ providedIn: 'root' })
export class PostDrafts {
  readonly #me = inject(CurrentUserService).user;
  readonly #drafts = signal<ReadonlyMap<string, NetworkPost>>(new Map());

  of(networkDatabase: string): NetworkPost {
    return this.#drafts().get(this.#key(networkDatabase)) ?? EMPTY;
  }

  keep(networkDatabase: string, post: NetworkPost): void {
    this.#drafts.update((drafts) => new Map(drafts).set(this.#key(networkDatabase), post));
  }

  /** It has been sent. */
  forget(post: NetworkPost): void {
    this.#drafts.update((drafts) => new Map([...drafts].filter(([, draft]) => draft !== post)));
  }

  #key(networkDatabase: string): string {
    const me = this.#me();
    return [me?.uid, me && getCurrentDatabase(me.profile), networkDatabase].join('/');
  }
}
