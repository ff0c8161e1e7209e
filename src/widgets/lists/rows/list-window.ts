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
  /** Shown above the row. */
  heading: string;
  /** The row is out of sight, this far from the top, and stays drawn because it has the focus. */
  away?: number;
}

interface Parts<T> {
  layout: Signal<RowLayout<T>>;
  sizes: RowSizes;
  /** The list's own scrolling element, or the one around the list. */
  scroller: () => HTMLElement;
  /** How much of the upper and the lower edge a head and a foot that stay in view cover, in pixels. */
  covered: () => [above: number, below: number];
  /** Holds the rows, when there are any. */
  content: Signal<ElementRef<HTMLElement> | undefined>;
  elements: Signal<readonly ElementRef<HTMLElement>[]>;
  /** A row that stays drawn wherever it is. */
  pinned: Signal<RowKey | undefined>;
  /** How many rows are drawn before anything has been measured. */
  firstRows: Signal<number>;
  /** How far beyond the edges rows are drawn, in pixels. */
  drawAhead: Signal<number>;
  /** Where to begin. */
  place: Signal<ListPlace | undefined>;
}

/** A button that leads back to the top is of use from here on. */
const SCROLLED = 60;
/** Without a scroll event for so many milliseconds, nobody scrolls any more. */
const REST = 150;

/** Draws the rows in view and keeps them in their place while others come, go or change their height. */
export class ListWindow<T> {
  readonly #parts: Parts<T>;
  readonly #view;
  readonly #watcher = new ResizeObserver(() => this.#look('resized'));
  readonly #isScrolled = signal(false);
  #scroller?: HTMLElement;
  #content?: HTMLElement;
  /** The scroll position at the last look; a list that is hidden may lose it. */
  #scrolled?: number;
  /** Runs while somebody scrolls. */
  #rest?: ReturnType<typeof setTimeout>;
  /** How much more room than theirs the rows above take. It goes when the scrolling ends. */
  readonly #slack = signal(0);
  /** What the last rendering has drawn. */
  #layout?: RowLayout<T>;
  #drawn: readonly { item: DrawnRow<T>; element: HTMLElement }[] = [];

  readonly #first = computed(() => this.#view().first);
  readonly last = computed(() => this.#view().last);
  /** Where somebody is; nothing at the top. */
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

  /** The room of the rows above and below that aren't drawn. */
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
      // Something that ran before has changed the rows again: their rendering follows.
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

  /** How many rows fit in view. */
  page(): number {
    return Math.max(1, Math.floor((this.#scroller?.clientHeight ?? 0) / this.#parts.sizes.estimate) - 1);
  }

  /** The row's element, as long as it stands among those in view. */
  element(key: RowKey): HTMLElement | undefined {
    return this.#drawn.find(({ item }) => item.key === key && item.away === undefined)?.element;
  }

  /** The row that an element belongs to. */
  itemOf(element: EventTarget | null): DrawnRow<T> | undefined {
    return this.#drawn.find((row) => row.element.contains(element as Node | null))?.item;
  }

  /** Scrolls as little as it takes to show a whole row. */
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
    // At once: rows that change before the scroll event would be held where they were.
    this.#look('scrolled');
  }

  /** Draws the rows around one that isn't drawn, which then stands so far below the upper edge. */
  #jump(index: number, top: number): void {
    this.#rests();
    this.#scrolled = this.#scroller?.scrollTop;
    this.#view.set(viewAround(untracked(this.#parts.layout), index, top));
  }

  #attach(content: HTMLElement | undefined, signal: AbortSignal): void {
    if (!this.#scroller) {
      this.#scroller = this.#parts.scroller();
      // The browser's own way of holding rows would get in the way of this one.
      this.#scroller.style.overflowAnchor = 'none';
      this.#scroller.addEventListener('scroll', () => this.#scrolls(), { passive: true, signal });
    }
    if (content === this.#content) return;
    this.#content = content;
    this.#watcher.disconnect();
    this.#watcher.observe(this.#scroller);
    // In a page, what stands above the list may grow as well.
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

  /** The scrolling has ended: what the room above took or gave goes into the scroll position. */
  #rests(): void {
    clearTimeout(this.#rest);
    this.#rest = undefined;
    if (untracked(this.#slack)) this.#slack.set(0);
    else this.#look('scrolled');
  }

  /** Takes in what is in view. Unless somebody has scrolled, the held row first goes back to its place. */
  #look(after: 'drawn' | 'resized' | 'scrolled'): void {
    const [scroller, content, layout] = [this.#scroller, this.#content, untracked(this.#parts.layout)];
    if (!scroller?.clientHeight) this.#scrolled = undefined;
    // Nor does a list stand anywhere while its tab is hidden.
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
      // At the very top new rows may push the others down: that is how one sees them.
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

  /** True when the rows have to be drawn again for it. */
  #hold(scroller: HTMLElement, canDraw: boolean): boolean {
    const { held, first } = untracked(this.#view);
    const element = held && this.element(held.key);
    if (!element) return false;
    const stands = element.getBoundingClientRect().top - scroller.getBoundingClientRect().top;
    const off = stands - held.top + scroller.scrollTop - (this.#scrolled ?? scroller.scrollTop);
    if (Math.abs(off) < 1) return false;
    // To set the scroll position would end a fling: until it is over, the room above gives way.
    const gives = canDraw && !!this.#rest && first > 0 && untracked(this.above) >= off;
    if (gives) this.#slack.update((slack) => slack - off);
    else scroller.scrollTop += off;
    return gives;
  }

  /** How much of the list has been scrolled past. */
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
