import { effect, type Signal, signal } from '@angular/core';

/** Typing asks once it pauses this long, in milliseconds. */
const PAUSE = 200;

/** What is typed, once the typing has paused; an emptied box counts at once. */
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
