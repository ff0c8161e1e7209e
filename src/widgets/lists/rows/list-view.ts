import type { RowKey } from '../paged-list';
import type { RowLayout } from './row-layout';

/** A scroll position: the row at the upper edge, and the distance from the edge to its top in pixels. */
export interface ListPlace {
  key: RowKey;
  index: number;
  top: number;
}

/**
 * The drawn rows, from `first` up to but without `last`. `held` keeps its position on screen when other rows change.
 */
export interface ListView {
  first: number;
  last: number;
  held?: ListPlace;
}

/** How far beyond the visible part rows are drawn, in pixels. */
export const MARGIN = 400;
/** The same after a jump: fewer rows, which appear sooner. */
const JUMP_MARGIN = 100;
export const FIRST_ROWS = 20;

/** The first view of a list: its top, or the given place. */
export function beginView<T>(layout: RowLayout<T>, place: ListPlace | undefined, firstRows = FIRST_ROWS): ListView {
  if (!place || !layout.size) return { first: 0, last: Math.min(firstRows, layout.size) };
  const known = layout.indexOf(place.key, place.index);
  return viewAround(layout, known < 0 ? Math.min(place.index, layout.size - 1) : known, place.top);
}

/** Draws the rows around `index`, whose top is then `top` pixels below the upper edge. */
export function viewAround<T>(layout: RowLayout<T>, index: number, top: number): ListView {
  return {
    first: Math.max(0, index - FIRST_ROWS),
    last: Math.min(layout.size, index + FIRST_ROWS),
    held: { key: layout.keys[index]!, index, top },
  };
}

/** Adapts the view to changed rows. If the held row was removed, holds the next remaining one. */
export function followRows<T>(
  view: ListView,
  before: RowLayout<T>,
  after: RowLayout<T>,
  firstRows = FIRST_ROWS,
): ListView {
  const { held } = view;
  const length = view.last - view.first;
  if (!held || !after.size)
    return { first: Math.min(view.first, after.size), last: Math.min(Math.max(view.last, firstRows), after.size) };
  const index = survivor(held.index, before, after);
  if (index < 0) return beginView(after, undefined);
  const first = Math.max(0, index - (held.index - view.first));
  return { first, last: Math.min(after.size, first + length), held: { key: after.keys[index]!, index, top: held.top } };
}

function survivor<T>(from: number, before: RowLayout<T>, after: RowLayout<T>): number {
  for (let index = from; index < before.size; index++) {
    const there = after.indexOf(before.keys[index]!, index);
    if (there >= 0) return there;
  }
  for (let index = from - 1; index >= 0; index--) {
    const there = after.indexOf(before.keys[index]!, index);
    if (there >= 0) return there;
  }
  return -1;
}

/**
 * The rows to draw for the part between `from` and `to`. Returns the same rows as long as they reach far enough beyond
 * it. While the user is still scrolling (`goesOn`), covering the part is enough.
 */
export function coverView<T>(
  { first, last }: ListView,
  layout: RowLayout<T>,
  from: number,
  to: number,
  goesOn: boolean,
  ahead = MARGIN,
): { first: number; last: number } {
  const enough = goesOn ? 0 : ahead / 2;
  const [top, bottom] = [layout.top(first), layout.top(last)];
  const reaches = (first === 0 || top <= from - enough) && (last === layout.size || bottom >= to + enough);
  const wasteful = bottom - top > to - from + 4 * ahead;
  if (reaches && !wasteful) return { first, last };
  const margin = bottom < from || top > to ? JUMP_MARGIN : ahead;
  return { first: layout.at(from - margin), last: Math.min(layout.size, layout.at(to + margin) + 1) };
}

export function sameView(one: ListView, other: ListView): boolean {
  return (
    one.first === other.first &&
    one.last === other.last &&
    one.held?.key === other.held?.key &&
    one.held?.index === other.held?.index &&
    one.held?.top === other.held?.top
  );
}
