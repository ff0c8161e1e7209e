import { signal } from '@angular/core';
import type { RowKey } from '../paged-list';

export interface MeasuredRow {
  key: RowKey;
  index: number;
  height: number;
}

/** The measured heights of rows. They stay valid when rows are sorted or edited. */
export class RowSizes {
  readonly known = new Map<RowKey, number>();
  /** The height of rows that haven't been drawn: the average of the first measured ones. */
  estimate = 56;
  heading = 32;
  readonly changes = signal(0);
}

/** The positions of all rows, in pixels from the top of the list. */
export class RowLayout<T> {
  readonly rows: readonly T[];
  readonly keys: readonly RowKey[];
  readonly #headings: readonly string[];
  readonly #sizes: RowSizes;
  /** Zero for rows that haven't been measured. */
  readonly #heights: Float64Array;
  readonly #tops: Float64Array;
  /** The value of `changes` for which `#tops` was computed. */
  #summed = -1;
  #indexes?: Map<RowKey, number>;

  constructor(rows: readonly T[], key: (row: T) => RowKey, heading: ((row: T) => string) | undefined, sizes: RowSizes) {
    this.rows = rows;
    this.keys = rows.map(key);
    this.#headings = heading ? headingsOf(rows, heading) : [];
    this.#sizes = sizes;
    this.#heights = Float64Array.from(this.keys, (known) => sizes.known.get(known) ?? 0);
    this.#tops = new Float64Array(rows.length + 1);
  }

  get size(): number {
    return this.rows.length;
  }

  /** The heading of the row's group. */
  heading(index: number): string {
    return this.#headings[index] ?? '';
  }

  startsGroup(index: number): boolean {
    return !!this.#headings[index] && this.#headings[index] !== this.#headings[index - 1];
  }

  /** The top of a row. For the index after the last row, the height of the list. */
  top(index: number): number {
    if (this.#summed !== this.#sizes.changes()) this.#sum();
    return this.#tops[index] ?? 0;
  }

  bottom(index: number): number {
    return index < 0 ? 0 : this.top(index) + this.#height(index);
  }

  /** The top of a row, or of the heading above it. */
  headedTop(index: number): number {
    return this.top(index) - (this.heading(index) ? this.#sizes.heading : 0);
  }

  /** The row at a distance from the top. A heading belongs to the row below it. */
  at(distance: number): number {
    let low = 0;
    let high = Math.max(this.size - 1, 0);
    while (low < high) {
      const middle = (low + high) >> 1;
      if (this.bottom(middle) > distance) high = middle;
      else low = middle + 1;
    }
    return low;
  }

  /** Returns -1 for a row that was removed. `guess` is tried first. */
  indexOf(key: RowKey, guess = 0): number {
    if (this.keys[guess] === key) return guess;
    this.#indexes ??= new Map(this.keys.map((other, index) => [other, index]));
    return this.#indexes.get(key) ?? -1;
  }

  /** Stores the measured heights of drawn rows, and of a heading if one is drawn. */
  learn(rows: readonly MeasuredRow[], heading?: number): void {
    const sizes = this.#sizes;
    const news = rows.filter(({ index, height }) => height && height !== this.#heights[index]);
    if (!news.length && (!heading || heading === sizes.heading)) return;
    // Rounded, so that sums stay exact.
    if (!sizes.known.size)
      sizes.estimate = Math.round(news.reduce((sum, { height }) => sum + height, 0) / news.length) || sizes.estimate;
    for (const { key, index, height } of news) {
      sizes.known.set(key, height);
      this.#heights[index] = height;
    }
    sizes.heading = heading || sizes.heading;
    sizes.changes.update((changes) => changes + 1);
  }

  #height(index: number): number {
    return this.#heights[index] || this.#sizes.estimate;
  }

  #sum(): void {
    this.#summed = this.#sizes.changes();
    let top = 0;
    for (let index = 0; index < this.size; index++) {
      if (this.startsGroup(index)) top += this.#sizes.heading;
      this.#tops[index] = top;
      top += this.#height(index);
    }
    this.#tops[this.size] = top;
  }
}

/**
 * A single row with another heading doesn't split its group: an edited row stays in place until the list is read again.
 */
function headingsOf<T>(rows: readonly T[], heading: (row: T) => string): string[] {
  const own = rows.map(heading);
  let group = own[0] ?? '';
  return own.map((text, index) => {
    if (own[index + 1] !== group) group = text;
    return group;
  });
}
