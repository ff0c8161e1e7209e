import {
  afterRenderEffect,
  computed,
  DestroyRef,
  type ElementRef,
  inject,
  linkedSignal,
  type Signal,
  signal,
  untracked,
} from '@angular/core';
import { beginView, coverView, followRows, type ListPlace, type ListView, sameView, viewAround } from './list-view';
import type { RowKey } from '../paged-list';
import type { RowLayout, RowSizes } from './row-layout';

export interface DrawnRow<T> {
  row: T;
  key: RowKey;
  index: number;
  /** Shown above the row; empty for none. */
  heading: string;
  /**
   * Set for a row outside the drawn part that stays in the page because it has the focus: its distance from the list's
   * top.
   */
  away?: number;
}

interface Parts<T> {
  layout: Signal<RowLayout<T>>;
  sizes: RowSizes;
  /** The scrolling element: the list's own, or one around the list. */
  scroller: () => HTMLElement;
  /** The height of the fixed head and foot, which cover rows. */
  covered: () => [above: number, below: number];
  /** The element around the rows; undefined while there are none. */
  content: Signal<ElementRef<HTMLElement> | undefined>;
  elements: Signal<readonly ElementRef<HTMLElement>[]>;
  /** A row that stays in the page wherever the user scrolls. */
  pinned: Signal<RowKey | undefined>;
  /** How many rows are drawn before their height is known. */
  firstRows: Signal<number>;
  /** How far beyond the visible part rows are drawn, in pixels. */
  drawAhead: Signal<number>;
  /** Where the list starts. */
  place: Signal<ListPlace | undefined>;
}

/** The "back to top" button appears after this many pixels. */
const SCROLLED = 60;
/** Scrolling has ended when no scroll event came for this many milliseconds. */
const REST = 150;

/** Draws only the rows in view, and keeps them in place when other rows are added, removed or resized. */
export class ListWindow<T> {
  readonly #parts: Parts<T>;
  readonly #view;
  readonly #watcher = new ResizeObserver(() => this.#look('resized'));
  readonly #isScrolled = signal(false);
  #scroller?: HTMLElement;
  #content?: HTMLElement;
  /** The last known scroll position. A hidden list may lose its own. */
  #scrolled?: number;
  /** Set while the user is scrolling. */
  #rest?: ReturnType<typeof setTimeout>;
  /** A correction of `above` while the user is scrolling, in pixels. Moves into the scroll position at the end. */
  readonly #slack = signal(0);
  /** The rows and elements of the last rendering. */
  #layout?: RowLayout<T>;
  #drawn: readonly { item: DrawnRow<T>; element: HTMLElement }[] = [];

  readonly #first = computed(() => this.#view().first);
  readonly last = computed(() => this.#view().last);
  /** The scroll position; undefined at the top. */
  readonly place = computed(() => this.#view().held);
  readonly isScrolled = computed(() => this.#isScrolled() && this.#parts.layout().size > 0);

  readonly rows = computed<readonly DrawnRow<T>[]>(() => {
    const layout = this.#parts.layout();
    const [first, last] = [this.#first(), this.last()];
    const inView = Array.from({ length: last - first }, (_, index) => drawnRow(layout, first + index, index === 0));
    const pinned = this.#parts.pinned();
    const away = pinned === undefined ? -1 : layout.indexOf(pinned);
    if (away < 0 || (away >= first && away < last)) return inView;
    const far = { ...drawnRow(layout, away, false), heading: '', away: untracked(() => layout.top(away)) };
    return away < first ? [far, ...inView] : [...inView, far];
  });

  /** The height of the rows above and below that aren't drawn. */
  readonly above = computed(() => {
    const first = this.#first();
    return first ? Math.max(0, this.#parts.layout().headedTop(first) + this.#slack()) : 0;
  });
  readonly below = computed(() => {
    const layout = this.#parts.layout();
    return layout.top(layout.size) - layout.bottom(this.last() - 1);
  });

  constructor(parts: Parts<T>) {
    this.#parts = parts;
    this.#view = linkedSignal<RowLayout<T>, ListView>({
      source: parts.layout,
      computation: (layout, previous) =>
        previous?.source.size
          ? followRows(previous.value, previous.source, layout, untracked(parts.firstRows))
          : beginView(layout, untracked(parts.place), untracked(parts.firstRows)),
      equal: sameView,
    });
    const listening = new AbortController();
    afterRenderEffect(() => {
      const rows = this.rows();
      const elements = parts.elements().map((element) => element.nativeElement);
      this.above();
      this.below();
      // The rows have changed again since this rendering. Wait for the next one.
      if (
        elements.length !== rows.length ||
        elements.some((element, index) => element.dataset['key'] !== String(rows[index]!.key))
      )
        return;
      this.#layout = parts.layout();
      this.#drawn = rows.map((item, index) => ({ item, element: elements[index]! }));
      this.#attach(parts.content()?.nativeElement, listening.signal);
      untracked(() => this.#look('drawn'));
    });
    inject(DestroyRef).onDestroy(() => {
      listening.abort();
      clearTimeout(this.#rest);
      this.#watcher.disconnect();
    });
  }

  /** How many rows Page Up and Page Down move by. */
  page(): number {
    return Math.max(1, Math.floor((this.#scroller?.clientHeight ?? 0) / this.#parts.sizes.estimate) - 1);
  }

  /** The element of a row; undefined if the row isn't drawn, or only because it has the focus. */
  element(key: RowKey): HTMLElement | undefined {
    return this.#drawn.find(({ item }) => item.key === key && item.away === undefined)?.element;
  }

  /** The row that contains an element. */
  itemOf(element: EventTarget | null): DrawnRow<T> | undefined {
    return this.#drawn.find((row) => row.element.contains(element as Node | null))?.item;
  }

  /** Scrolls as little as possible until the whole row is visible. */
  reveal(index: number): void {
    const layout = untracked(this.#parts.layout);
    const scroller = this.#scroller;
    const key = layout.keys[index];
    if (!scroller || key === undefined) return;
    const edge = scroller.getBoundingClientRect().top;
    const [head, foot] = this.#parts.covered();
    const covered = head + (layout.heading(index) ? this.#parts.sizes.heading : 0);
    const room = scroller.clientHeight - foot;
    const element = this.element(key);
    if (element) {
      const { top, bottom } = element.getBoundingClientRect();
      const over = Math.min(0, top - edge - covered) || Math.max(0, bottom - edge - room);
      scroller.scrollTop += over;
    } else {
      const below = index >= untracked(this.last);
      this.#jump(index, below ? room - this.#parts.sizes.estimate : covered);
    }
  }

  bringToTop(index: number): void {
    const covered = untracked(this.#parts.layout).heading(index) ? this.#parts.sizes.heading : 0;
    const element = this.element(untracked(this.#parts.layout).keys[index]!);
    if (!element || !this.#scroller) return this.#jump(index, this.#parts.covered()[0] + covered);
    this.#scroller.scrollTop -= this.#past(this.#scroller, element) + covered;
    this.#look('scrolled');
  }

  toTop(): void {
    if (!this.#scroller || !this.#content) return;
    this.#scroller.scrollTop -= Math.max(0, this.#past(this.#scroller, this.#content));
    // Don't wait for the scroll event: if the rows changed before it, the old position would be restored.
    this.#look('scrolled');
  }

  /** Draws the rows around one that isn't drawn, with its top `top` pixels below the upper edge. */
  #jump(index: number, top: number): void {
    this.#rests();
    this.#scrolled = this.#scroller?.scrollTop;
    this.#view.set(viewAround(untracked(this.#parts.layout), index, top));
  }

  #attach(content: HTMLElement | undefined, signal: AbortSignal): void {
    if (!this.#scroller) {
      this.#scroller = this.#parts.scroller();
      // The browser's scroll anchoring would interfere.
      this.#scroller.style.overflowAnchor = 'none';
      this.#scroller.addEventListener('scroll', () => this.#scrolls(), { passive: true, signal });
    }
    if (content === this.#content) return;
    this.#content = content;
    this.#watcher.disconnect();
    this.#watcher.observe(this.#scroller);
    // In a page, elements above the list may also change their height.
    for (let part = content; part && part !== this.#scroller; part = part.parentElement ?? undefined) {
      for (const beside of part.parentElement?.children ?? []) this.#watcher.observe(beside);
    }
    this.#scrolled = this.#scroller.scrollTop;
  }

  #scrolls(): void {
    clearTimeout(this.#rest);
    this.#rest = setTimeout(() => this.#rests(), REST);
    this.#look('scrolled');
  }

  /** Scrolling has ended: moves the correction of `above` into the scroll position. */
  #rests(): void {
    clearTimeout(this.#rest);
    this.#rest = undefined;
    if (untracked(this.#slack)) this.#slack.set(0);
    else this.#look('scrolled');
  }

  /** Updates the view to what is visible. Unless the user scrolled, first restores the position of the held row. */
  #look(after: 'drawn' | 'resized' | 'scrolled'): void {
    const [scroller, content, layout] = [this.#scroller, this.#content, untracked(this.#parts.layout)];
    if (!scroller?.clientHeight) this.#scrolled = undefined;
    // A hidden list has no position.
    if (!scroller?.clientHeight || !content?.getClientRects().length || layout !== this.#layout) return;
    if (after !== 'scrolled') {
      this.#measure(layout, content);
      if (this.#hold(scroller, after === 'drawn')) return;
    }
    const past = this.#past(scroller, content);
    const from = past - untracked(this.#slack);
    const index = layout.at(from);
    const key = layout.keys[index]!;
    const element = this.element(key);
    const top = element
      ? element.getBoundingClientRect().top - scroller.getBoundingClientRect().top
      : layout.top(index) - from + this.#parts.covered()[0];
    this.#scrolled = scroller.scrollTop;
    this.#isScrolled.set(past > SCROLLED);
    this.#view.update((view) => ({
      ...coverView(
        view,
        layout,
        from,
        from + Math.min(scroller.clientHeight, innerHeight),
        after !== 'scrolled' && !!this.#rest,
        untracked(this.#parts.drawAhead),
      ),
      // At the very top hold no row, so that new rows appear in view.
      ...(past >= 1 && { held: { key, index, top } }),
    }));
  }

  #measure(layout: RowLayout<T>, content: HTMLElement): void {
    layout.learn(
      this.#drawn.map(({ item: { key, index }, element }) => ({
        key,
        index,
        height: element.getBoundingClientRect().height,
      })),
      content.querySelector('.heading')?.getBoundingClientRect().height,
    );
  }

  /** Moves the held row back to its place. Returns true if that needs another rendering. */
  #hold(scroller: HTMLElement, canDraw: boolean): boolean {
    const { held, first } = untracked(this.#view);
    const element = held && this.element(held.key);
    if (!element) return false;
    const stands = element.getBoundingClientRect().top - scroller.getBoundingClientRect().top;
    const off = stands - held.top + scroller.scrollTop - (this.#scrolled ?? scroller.scrollTop);
    if (Math.abs(off) < 1) return false;
    // Setting the scroll position would stop a scroll in progress, so change the height above the rows instead.
    const gives = canDraw && !!this.#rest && first > 0 && untracked(this.above) >= off;
    if (gives) this.#slack.update((slack) => slack - off);
    else scroller.scrollTop += off;
    return gives;
  }

  /** How many pixels of `content` have scrolled out above. */
  #past(scroller: HTMLElement, content: HTMLElement): number {
    return scroller.getBoundingClientRect().top + this.#parts.covered()[0] - content.getBoundingClientRect().top;
  }
}

function drawnRow<T>(layout: RowLayout<T>, index: number, first: boolean): DrawnRow<T> {
  return {
    row: layout.rows[index]!,
    key: layout.keys[index]!,
    index,
    heading: first || layout.startsGroup(index) ? layout.heading(index) : '',
  };
}
