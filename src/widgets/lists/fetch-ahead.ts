import { ElementRef, inject } from '@angular/core';
import { Registry } from '#core/navigation/registry';

/**
 * Fetches the code of what a list opens once a pointer is over the component or a key moves within it, so that the first
 * click needn't wait. A finger comes down a moment before it taps.
 */
export function fetchAhead(code: (registry: Registry) => Promise<unknown>[]): void {
  const registry = inject(Registry);
  const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const begun = new AbortController();
  const begin = (): void => {
    begun.abort();
    // A failure is told when somebody opens the details.
    void Promise.allSettled(code(registry));
  };
  for (const sign of ['pointermove', 'pointerdown', 'keydown'])
    host.addEventListener(sign, begin, { signal: begun.signal });
}
