import { afterNextRender, computed, DestroyRef, ElementRef, inject, type Signal, signal } from '@angular/core';

/** Whether the calling component is at least `width` pixels wide. Beside a list, the window's width doesn't tell. */
export function hasRoom(width: number | Signal<number>): Signal<boolean> {
  const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const room = signal(-1);
  const measure = (): void => room.set(host.offsetWidth);
  const sizes = new ResizeObserver(measure);
  sizes.observe(host);
  // Measure once before the first paint.
  afterNextRender(measure);
  inject(DestroyRef).onDestroy(() => sizes.disconnect());
  return computed(() => room() >= (typeof width === 'number' ? width : width()));
}
