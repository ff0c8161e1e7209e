import { effect, type Signal, signal } from '@angular/core';

/** Debounce in milliseconds. */
const PAUSE = 200;

/** The typed text after a pause; an emptied text counts at once. */
export function settledText(typed: Signal<string>, pause = PAUSE): Signal<string> {
  const settled = signal('');
  effect((onCleanup) => {
    const text = typed().trim();
    if (!text) return settled.set('');
    const timer = setTimeout(() => settled.set(text), pause);
    onCleanup(() => clearTimeout(timer));
  });
  return settled.asReadonly();
}
