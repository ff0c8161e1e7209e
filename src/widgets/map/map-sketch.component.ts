/*
 * Collects the points of one drag in `stroke`, draws them as a line and emits them when the
 * pointer is released. An empty `stroke` means that no line is being drawn. Escape emits
 * undefined, while a cancelled touch only clears the line.
 */
import { afterNextRender, Component, computed, ElementRef, inject, output, signal } from '@angular/core';

export interface Point {
  x: number;
  y: number;
}

/** Distance between two points of the drawn line, in pixels. */
const STEP = 6;
/** Ignore lines that are narrower or lower than this, in pixels. */
const LEAST = 16;

/** A layer over a map on which the user draws an area with one line. */
@Component({
  selector: 'map-sketch',
  template: `<svg aria-hidden="true"><polyline [attr.points]="line()" /></svg>`,
  styles: `
    :host {
      position: absolute;
      inset: 0;
      outline: 2px solid var(--brand-second);
      outline-offset: -2px;
      cursor: crosshair;
      touch-action: none;
      user-select: none;
    }
    svg {
      inline-size: 100%;
      block-size: 100%;
      fill: var(--brand-second);
      fill-opacity: 0.12;
      stroke: var(--brand);
      stroke-linejoin: round;
      stroke-width: 2;
    }
  `,
  host: {
    tabindex: '-1',
    '(pointerdown)': 'begin($event)',
    '(pointermove)': 'extend($event)',
    '(pointerup)': 'end()',
    '(pointercancel)': 'stroke.set([])',
    '(keydown.escape)': '$event.stopPropagation(); finished.emit(undefined)',
  },
})
export class MapSketchComponent {
  /** The points of the area; undefined when the user cancelled. */
  readonly finished = output<readonly Point[] | undefined>();

  protected readonly stroke = signal<readonly Point[]>([]);
  protected readonly line = computed(() =>
    this.stroke()
      .map(({ x, y }) => `${x},${y}`)
      .join(' '),
  );
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  constructor() {
    // Key events reach the layer only while it has the focus, and Escape depends on that.
    afterNextRender(() => this.#host.focus({ preventScroll: true }));
  }

  protected begin(event: PointerEvent): void {
    // Leaves out further fingers and all mouse buttons but the main one, whose number is 0.
    if (!event.isPrimary || event.button) return;
    // Moves and the release still arrive here when the pointer leaves the layer.
    this.#host.setPointerCapture(event.pointerId);
    this.stroke.set([this.#pointOf(event)]);
  }

  protected extend(event: PointerEvent): void {
    const last = this.stroke().at(-1);
    if (!last || !event.isPrimary) return;
    const point = this.#pointOf(event);
    // Measured from the last kept point: a move by 3 and 4 is 5 pixels long and is dropped, but
    // slow moves add up until they reach 6.
    if (Math.hypot(point.x - last.x, point.y - last.y) >= STEP) this.stroke.update((stroke) => [...stroke, point]);
  }

  protected end(): void {
    const stroke = this.stroke();
    this.stroke.set([]);
    const spans = (axis: keyof Point): boolean =>
      stroke.some((point) => Math.abs(point[axis] - stroke[0]![axis]) >= LEAST);
    // A line that is too small emits nothing, so the user can draw again. The length check comes
    // first because `spans` needs a first point.
    if (stroke.length > 2 && spans('x') && spans('y')) this.finished.emit(stroke);
  }

  /**
   * Converts window coordinates to pixels from the layer's top left corner, which the SVG shares.
   */
  #pointOf({ clientX, clientY }: PointerEvent): Point {
    const { left, top } = this.#host.getBoundingClientRect();
    return { x: clientX - left, y: clientY - top };
  }
}
