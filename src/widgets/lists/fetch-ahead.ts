import { ElementRef, inject } from '@angular/core';
import { Registry } from '#core/navigation/registry';

/**
 * Loads the code of a list's details as soon as the user points at the list or presses a key in it, so that the first
 * click doesn't wait.
 */
export function fetchAhead(code: (registry: Registry) => Promise<unknown>[]): void {
  const registry = inject(Registry);
  const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const begun = new AbortController();
  const begin = (): void => {
    begun.abort();
    // Ignore failures here; opening the details reports them.
    void Promise.allSettled(code(registry));
  };
  for (const sign of ['pointermove', 'pointerdown', 'keydown'])
    host.addEventListener(sign, begin, { signal: begun.signal });
}
