import { computed, signal } from '@angular/core';
import type { Day } from '#core/dates/day';
import type { ReadjustmentIndex } from '../lease';
import { newPriceTerms, type NewPriceTerms, type Priced, readjustedBefore } from '../readjustment-day';

interface Indexed extends Priced {
  db_id: string | null;
  annual_readjustment: ReadjustmentIndex | null;
}

/** Keeps the terms of the yearly readjustment right while a user edits a lease or contract that is being billed. */
export class PriceChange<T extends Indexed> {
  readonly #before = signal<T | undefined>(undefined);
  readonly #today: () => Day;
  readonly #now: () => Partial<Priced>;
  /** The agreement before its price was changed; undefined while it has the stored price. */
  readonly before = computed(() => {
    const before = this.#before();
    return before && { ...before, ...this.#now() };
  });

  /** `now` returns the fields that may change after the price was typed, such as the term of the agreement. */
  constructor(today: () => Day, now = (): Partial<Priced> => ({})) {
    this.#today = today;
    this.#now = now;
  }

  /** Call it with the edited agreement whenever the price is typed. `differs` tells whether it is another than stored. */
  setPrice(edited: T, differs: boolean): Partial<NewPriceTerms> {
    const before = this.#before();
    this.#before.set(differs ? (before ?? edited) : undefined);
    if (differs) return before ? {} : this.usualTerms();
    return before ? { value_from: null, last_annual_readjustment_at: before.last_annual_readjustment_at } : {};
  }

  /** The usual terms of a changed price. They differ once the agreement is extended. */
  usualTerms(): Partial<NewPriceTerms> {
    const before = this.before();
    return before ? newPriceTerms(before, this.#today()) : {};
  }

  /** An index that is chosen for a running agreement first changes the price on the next anniversary. */
  setIndex(edited: T, index: ReadjustmentIndex): Partial<NewPriceTerms> {
    if (!edited.db_id || edited.annual_readjustment?.db_id || !index.db_id) return {};
    const before = this.#before();
    const { last_annual_readjustment_at: last } = before ?? edited;
    const since = { last_annual_readjustment_at: readjustedBefore(last, this.#today()) };
    if (!before) return since;
    this.#before.set({ ...before, ...since });
    return newPriceTerms({ ...before, ...since }, this.#today());
  }
}
