import { ElementRef, inject } from '@angular/core';

/** Fetches the code of a list's details once a pointer is over the component, so that the first click needn't wait. */
export function fetchAhead(code: () => Promise<unknown>[]): void {
  const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  // A failure is told when somebody opens the details.
  host.addEventListener('pointermove', () => void Promise.allSettled(code()), { once: true });
}
