import { DestroyRef, Directive, effect, ElementRef, inject, input, output, signal } from '@angular/core';
import { LongPress } from '#widgets/lists/rows/long-press';

/** The position of a dragged card: in a stage, before another card or at the end. */
export interface CardDrop {
  key: string;
  stage: string;
  before: string | undefined;
  /** The card's height in pixels. */
  height: number;
}

const CARD = 'deal-item-card';
const COLUMN = 'board-column:not(.other-deals)';
/**
 * In pixels: the movement that turns a click into a drag, the distance from an edge at which lists scroll, and the
 * fastest scrolling per frame.
 */
const [START, EDGE, STEP] = [5, 64, 18];

/**
 * Drags cards marked "movable" between the columns inside: at once with the mouse, after a long press with a finger.
 * Columns render only the visible cards, so the directive computes the position from what is rendered. The cards
 * themselves move after the drop.
 */
@Directive({
  selector: '[cardDrag]',
  exportAs: 'cardDrag',
  host: { '(pointerdown)': 'press($event)', '[class.dragging]': 'over()' },
})
export class CardDragDirective {
  readonly enabled = input.required<boolean>({ alias: 'cardDrag' });
  readonly dropped = output<CardDrop>();
  /** Where the card would be dropped. */
  readonly over = signal<CardDrop | undefined>(undefined, {
    equal: (one, other) => one?.stage === other?.stage && one?.before === other?.before,
  });

  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly #hold = new LongPress();
  #pressed?: AbortController;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.#pressed?.abort());
    // Browsers let a touch listener prevent scrolling only if it was added before the touch began.
    effect((onCleanup) => {
      if (!this.enabled()) return;
      const listen = (): void => undefined;
      this.#host.addEventListener('touchmove', listen, { passive: false });
      onCleanup(() => this.#host.removeEventListener('touchmove', listen));
    });
  }

  protected press(down: PointerEvent): void {
    const target = down.target as HTMLElement;
    const card = target.closest<HTMLElement>(`${CARD}.movable:not([aria-busy=true])`);
    if (!this.enabled() || !card || down.button || !down.isPrimary || target.closest('button')) return;
    this.#pressed?.abort();
    const pressed = (this.#pressed = new AbortController());
    const listen = { signal: pressed.signal, capture: true };
    const byTouch = down.pointerType === 'touch';
    let at = down;
    let carried = false;
    const carry = (): void => {
      if (pressed.signal.aborted) return;
      carried = true;
      this.#carry(card, down, () => at, pressed.signal);
    };
    const move = (event: PointerEvent): void => {
      if (event.pointerId === down.pointerId) at = event;
      if (!carried && !byTouch && Math.hypot(at.x - down.x, at.y - down.y) > START) carry();
    };
    const up = (event: PointerEvent): void => {
      if (event.pointerId !== down.pointerId) return;
      const drop = this.over() && this.#placeAt(event, this.over()!);
      pressed.abort();
      if (carried) swallowClick();
      if (drop) this.dropped.emit(drop);
    };
    const escape = (event: KeyboardEvent): void => {
      if (event.key !== 'Escape') return;
      pressed.abort();
      document.addEventListener('pointerup', swallowClick, { once: true });
    };
    const stay = (event: Event): void => void (carried && event.cancelable && event.preventDefault());

    if (byTouch) this.#hold.begin(down, carry);
    document.addEventListener('pointermove', move, listen);
    document.addEventListener('pointerup', up, listen);
    document.addEventListener('pointercancel', () => pressed.abort(), listen);
    document.addEventListener('keydown', escape, listen);
    document.addEventListener('dragstart', (event) => event.preventDefault(), listen);
    document.addEventListener('contextmenu', (event) => byTouch && event.preventDefault(), listen);
    // Touch events go to the element on which the touch began, even after it has left the page.
    target.addEventListener('touchmove', stay, { ...listen, passive: false });
  }

  /** Moves a copy of the card with the pointer until it is released. */
  #carry(card: HTMLElement, from: PointerEvent, pointer: () => PointerEvent, end: AbortSignal): void {
    const { left, top, width, height } = card.getBoundingClientRect();
    // A focused card would make its column scroll at the drop.
    (document.activeElement as HTMLElement | null)?.blur();
    const copy = this.#host.appendChild(document.createElement('div'));
    copy.className = 'carried';
    copy.inert = true;
    Object.assign(copy.style, { left: `${left}px`, top: `${top}px`, width: `${width}px` });
    copy.appendChild(card.cloneNode(true) as HTMLElement).removeAttribute('id');
    let frame = 0;
    const follow = (): void => {
      const at = pointer();
      this.over.set(this.#placeAt(at, { key: card.id, height }));
      scrollNearEdge(this.#host, at, 'x');
      const cards = this.#columnAt(at).querySelector('.scroller');
      if (cards) scrollNearEdge(cards, at, 'y');
      copy.style.translate = `${at.x - from.x}px ${at.y - from.y}px`;
      frame = requestAnimationFrame(follow);
    };
    follow();
    end.addEventListener('abort', () => {
      cancelAnimationFrame(frame);
      copy.remove();
      this.over.set(undefined);
    });
  }

  #columnAt({ x }: PointerEvent): Element {
    const columns = [...this.#host.querySelectorAll(COLUMN)];
    return columns.find((column) => x < column.getBoundingClientRect().right) ?? columns.at(-1)!;
  }

  #placeAt(at: PointerEvent, { key, height }: Pick<CardDrop, 'key' | 'height'>): CardDrop {
    const column = this.#columnAt(at);
    const list = column.querySelector('.scroller')?.getBoundingClientRect();
    const y = list ? Math.min(Math.max(at.y, list.top), list.bottom) : at.y;
    const below = [...column.querySelectorAll(CARD)].find((card) => {
      const box = card.getBoundingClientRect();
      return card.id !== key && y < box.top + box.height / 2;
    });
    return { key, height, stage: column.id, before: below?.id };
  }
}

function scrollNearEdge(element: Element, at: PointerEvent, axis: 'x' | 'y'): void {
  const { left, right, top, bottom } = element.getBoundingClientRect();
  const [start, end] = axis === 'x' ? [left, right] : [top, bottom];
  const depth = Math.max(0, at[axis] - end + EDGE) - Math.max(0, start + EDGE - at[axis]);
  const step = Math.round(STEP * Math.max(-1, Math.min(1, depth / EDGE)));
  if (step) element.scrollBy(axis === 'x' ? step : 0, axis === 'y' ? step : 0);
}

/** Ignores the click at the end of a drag, which would open the card. */
function swallowClick(): void {
  const swallow = (event: Event): void => event.stopPropagation();
  document.addEventListener('click', swallow, { capture: true, once: true });
  setTimeout(() => document.removeEventListener('click', swallow, true));
}
