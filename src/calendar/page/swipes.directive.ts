import { Directive, output } from '@angular/core';

const LONGEST = 1000;
const SHORTEST = 30;

/** 1 (next) for a swipe to the left, -1 (previous) for one to the right, 0 for any other movement. */
export function swipeDirection(across: number, down: number, milliseconds: number): -1 | 0 | 1 {
  if (milliseconds >= LONGEST || Math.abs(across) <= Math.max(SHORTEST, 3 * Math.abs(down))) return 0;
  return across < 0 ? 1 : -1;
}

/** Emits swipes, which change the page of a calendar. */
@Directive({ selector: '[swiped]', host: { '(touchstart)': 'begin($event)', '(touchend)': 'end($event)' } })
export class SwipesDirective {
  readonly swiped = output<-1 | 1>();
  #start: TouchEvent | undefined;

  protected begin(event: TouchEvent): void {
    this.#start = event;
  }

  protected end({ changedTouches, timeStamp }: TouchEvent): void {
    const [from, to] = [this.#start?.changedTouches[0], changedTouches[0]];
    if (!from || !to) return;
    const direction = swipeDirection(to.pageX - from.pageX, to.pageY - from.pageY, timeStamp - this.#start!.timeStamp);
    if (direction) this.swiped.emit(direction);
  }
}
