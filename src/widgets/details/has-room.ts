import { afterNextRender, DestroyRef, ElementRef, inject, type Signal, signal } from '@angular/core';

/** Whether the component that asks is at least so many pixels wide. Beside a list that says more than the window's size. */
export function hasRoom(width: number): Signal<boolean> {
  const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const wide = signal(false);
  const measure = (): void => wide.set(host.offsetWidth >= width);
  const sizes = new ResizeObserver(measure);
  sizes.observe(host);
  // The first time before anything is painted.
  afterNextRender(measure);
  inject(DestroyRef).onDestroy(() => sizes.disconnect());
  return wide.asReadonly();
}
