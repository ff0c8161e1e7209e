import { effect, type WritableSignal } from '@angular/core';

/** Raises `made`, the number of rendered items, part by part. Each part follows after the one before was painted. */
export function growInParts(made: WritableSignal<number>, part: number, all: () => number): void {
  effect((onCleanup) => {
    if (made() >= all()) return;
    const frame = requestAnimationFrame(() => setTimeout(() => made.update((count) => count + part)));
    onCleanup(() => cancelAnimationFrame(frame));
  });
}
