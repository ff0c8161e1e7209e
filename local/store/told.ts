import type { Services } from '#local/services';
import type { Database } from '#local/store/database';

/** Something that one area needs to know and a later one tells, since only that one keeps the records. */
export class Told<T> {
  readonly #known = new WeakMap<Database, T>();

  tell({ db }: Pick<Services, 'db'>, answer: T): void {
    this.#known.set(db, answer);
  }

  ask({ db }: Pick<Services, 'db'>): T | undefined {
    return this.#known.get(db);
  }
}
