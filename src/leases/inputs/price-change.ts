import { signal } from '@angular/core';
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
  /** The agreement before its price was changed; undefined while it has the stored price. */
  readonly before = this.#before.asReadonly();

  constructor(today: () => Day) {
    this.#today = today;
  }

  /** Call it with the edited agreement whenever the price is typed. `differs` tells whether it is another than stored. */
  setPrice(edited: T, differs: boolean): Partial<NewPriceTerms> {
    const before = this.#before();
    this.#before.set(differs ? (before ?? edited) : undefined);
    if (differs) return before ? {} : newPriceTerms(edited, this.#today());
    return before ? { value_from: null, last_annual_readjustment_at: before.last_annual_readjustment_at } : {};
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
