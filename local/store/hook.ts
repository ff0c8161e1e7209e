import type { Services } from '#local/services';
import type { Database } from '#local/store/database';

type Store = Pick<Services, 'db'>;

/** Lets an area call a later one, which it can't import. The later area sets the hook when it registers. */
export class Hook<T> {
  readonly #handlers = new WeakMap<Database, T>();

  set({ db }: Store, handler: T): void {
    this.#handlers.set(db, handler);
  }

  get({ db }: Store): T | undefined {
    return this.#handlers.get(db);
  }
}

/** A hook to which several areas can add a handler. */
export class SharedHook<T> {
  readonly #handlers = new WeakMap<Database, T[]>();

  add({ db }: Store, handler: T): void {
    this.#handlers.set(db, [...this.all({ db }), handler]);
  }

  all({ db }: Store): readonly T[] {
    return this.#handlers.get(db) ?? [];
  }
}
