import { effect, type Injector, untracked } from '@angular/core';

/**
 * Runs whenever what `watched` gives is no longer the same as a text, and not for how it is now. The function that
 * comes back looks at once, for whoever can't wait for the next drawing.
 */
export function onChange(watched: () => unknown, run: () => void, injector: Injector): () => void {
  let last = JSON.stringify(untracked(watched));
  const look = (): void => {
    const now = JSON.stringify(watched());
    if (now === last) return;
    last = now;
    untracked(run);
  };
  effect(look, { injector });
  return look;
}
