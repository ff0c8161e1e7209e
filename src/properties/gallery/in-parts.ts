import { effect, type WritableSignal } from '@angular/core';

/** Lets a count of what is made grow up to all there is: the next part follows once the one before is painted. */
export function growInParts(made: WritableSignal<number>, part: number, all: () => number): void {
  effect((onCleanup) => {
    if (made() >= all()) return;
    const frame = requestAnimationFrame(() => setTimeout(() => made.update((count) => count + part)));
    onCleanup(() => cancelAnimationFrame(frame));
  });
}
