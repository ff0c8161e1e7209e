import { afterNextRender, computed, DestroyRef, ElementRef, inject, type Signal, signal } from '@angular/core';

/** Whether the component that asks is at least so many pixels wide. Beside a list that says more than the window's size. */
export function hasRoom(width: number | Signal<number>): Signal<boolean> {
  const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const room = signal(-1);
  const measure = (): void => room.set(host.offsetWidth);
  const sizes = new ResizeObserver(measure);
  sizes.observe(host);
  // The first time before anything is painted.
  afterNextRender(measure);
  inject(DestroyRef).onDestroy(() => sizes.disconnect());
  return computed(() => room() >= (typeof width === 'number' ? width : width()));
}
